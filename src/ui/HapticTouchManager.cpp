#include "ui/HapticTouchManager.h"

#include "engine/Widget.h"
#include "save/ScopeExtensions.h"

void HapticTouchManager::Play(float strength) {
  if (SettingExtension::GetSettingValue<int>("Haptic", 1) != 0) Shake(strength);
}

void HapticTouchManager::Shake(float strength) {
  static constexpr const char* name = "Haptic";
  Object& layer = Ui::Root(Layer::System);
  // A new blow takes the place of the one before it.
  if (const Ref<Object> before = layer.FindNamed(name)) before->Destroy();
  const Ref<Surface> rim = layer.Create<Surface>(Color{0, 0, 0, 0}, 0);
  rim->object->name = name;
  rim->Border(14, Theme::Get("text light")).CoverScreen();
  FadeAway(rim, 0.3f, strength);
}
