#include "save/AppStatic.h"

EnhancedScopedDataSystem& AppStatic::DataSystem() {
  static EnhancedScopedDataSystem system;
  return system;
}

Event<>& AppStatic::OnPreSave() {
  static Event<> event;
  return event;
}
