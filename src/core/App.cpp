#include "core/App.h"

void App::OnCreate() { IsPrestigeLevelSwitching = false; }

void App::InvokeWithTryCatch(const std::function<void()>& action) {
  try {
    action();
  } catch (const std::exception& failure) {
    LogError("Error :: {}", failure.what());
  }
}
