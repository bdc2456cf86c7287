/*
 * Hands a strength on to HapticTouchManager unless the stored "hapticvalue" is 0.
 */
#include "toolbox/NiceVibrationManager.h"

#include "save/ScopeExtensions.h"
#include "ui/HapticTouchManager.h"

void NiceVibrationManager::Play(float strength) {
  if (PersistentExtension::GetPersistentValue<int>("hapticvalue") != 0) HapticTouchManager::Shake(strength);
}
