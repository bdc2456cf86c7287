#include "ui/UIScreenController.h"

UIScreenController::ScreenInternalData& UIScreenController::Entry(const Ref<IGameScreen>& screen) {
  for (ScreenInternalData& entry : screens) {
    if (entry.view == screen) return entry;
  }
  return screens.emplace_back(ScreenInternalData{screen->screenId(), screen, screen.Get()});
}

void UIScreenController::RemoveInstance(const Ref<IGameScreen>& screen) {
  if (std::erase_if(screens, [&](const ScreenInternalData& entry) { return entry.view == screen; }) > 0)
    CheckIfAllScreensAreClosed();
}

Ref<IGameScreen> UIScreenController::Find(const std::string& id) const {
  for (const ScreenInternalData& entry : screens) {
    if (entry.id == id) return entry.view;
  }
  return {};
}

bool UIScreenController::ContainAndVisible(const std::string& id) const {
  return std::any_of(screens.begin(), screens.end(),
                     [&](const ScreenInternalData& entry) { return entry.id == id && entry.isActive; });
}

std::vector<std::string> UIScreenController::GetAllScreens() const {
  std::vector<std::string> ids;
  for (const ScreenInternalData& entry : screens) ids.push_back(entry.id);
  return ids;
}

std::vector<UIScreenController::ScreenInternalData> UIScreenController::ActiveEntries() const {
  std::vector<ScreenInternalData> active;
  for (const ScreenInternalData& entry : screens) {
    if (entry.view && entry.screen->IsScreenVisible()) active.push_back(entry);
  }
  return active;
}

std::vector<std::string> UIScreenController::GetAllActiveScreens() const {
  std::vector<std::string> ids;
  for (const ScreenInternalData& entry : screens) {
    if (entry.view && entry.screen->IsScreenVisible()) ids.push_back(entry.id);
  }
  return ids;
}

Ref<IGameScreen> UIScreenController::GetTopActiveScreen() const {
  const ScreenInternalData* top = nullptr;
  for (const ScreenInternalData& entry : screens) {
    if (top && entry.orderNum <= top->orderNum) continue;
    if (entry.view && entry.screen->IsScreenVisible()) top = &entry;
  }
  return top ? top->view : Ref<IGameScreen>();
}

void UIScreenController::OnScreenVisible(const Ref<IGameScreen>& screen) {
  ScreenInternalData& entry = Entry(screen);
  entry.isActive = true;
  entry.orderNum = displayCounter++;
  OnScreenEnableEvent.Raise(screen);
}

void UIScreenController::OnScreenHide(const Ref<IGameScreen>& screen) {
  Entry(screen).isActive = false;
  OnScreenDisableEvent.Raise(screen);
  CheckIfAllScreensAreClosed();
}

void UIScreenController::BroadCast_OnIapPurchased(const std::string& localID) {
  // Goes through a copy, as one of these screens may open another.
  for (const ScreenInternalData& entry : ActiveEntries()) {
    if (!entry.view) continue;
    Guard(dynamic_cast<const Entity*>(entry.view.Get()), "showing what was bought",
          [&] { entry.view->OnIapPurchased(localID); });
  }
}

void UIScreenController::UpdateLoop() {
  if (fired) return;
  timer -= Time::Frame();
  if (timer > 0) return;
  if (!IsAllScreenOff()) return void(timer = 0.3f);
  fired = true;
  onAllScreenClosed.Raise();
}
