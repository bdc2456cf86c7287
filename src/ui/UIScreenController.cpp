#include "ui/UIScreenController.h"

UIScreenController::ScreenInternalData& UIScreenController::Entry(const Ref<IGameScreen>& screen) {
  const std::string id = screen->screenId();
  for (ScreenInternalData& entry : screens) {
    if (entry.id == id) return entry;
  }
  return screens.emplace_back(ScreenInternalData{id, screen});
}

void UIScreenController::RemoveInstance(const std::string& id) {
  if (std::erase_if(screens, [&](const ScreenInternalData& entry) { return entry.id == id; }) > 0) CheckIfAllScreensAreClosed();
}

Ref<IGameScreen> UIScreenController::Find(const std::string& id) const {
  for (const ScreenInternalData& entry : screens) {
    if (entry.id == id) return entry.view;
  }
  return {};
}

bool UIScreenController::ContainAndVisible(const std::string& id) const {
  return std::any_of(screens.begin(), screens.end(), [&](const ScreenInternalData& entry) { return entry.id == id && entry.isActive; });
}

std::vector<std::string> UIScreenController::GetAllScreens() const {
  std::vector<std::string> ids;
  for (const ScreenInternalData& entry : screens) ids.push_back(entry.id);
  return ids;
}

std::vector<std::string> UIScreenController::GetAllActiveScreens() const {
  std::vector<std::string> ids;
  for (const ScreenInternalData& entry : screens) {
    if (entry.view && entry.view->IsScreenVisible()) ids.push_back(entry.id);
  }
  return ids;
}

Ref<IGameScreen> UIScreenController::GetTopActiveScreen() const {
  const ScreenInternalData* top = nullptr;
  for (const ScreenInternalData& entry : screens) {
    if (entry.view && entry.view->IsScreenVisible() && (!top || entry.orderNum > top->orderNum)) top = &entry;
  }
  return top ? top->view : Ref<IGameScreen>();
}

void UIScreenController::OnScreenVisible(const Ref<IGameScreen>& screen) {
  ScreenInternalData& entry = Entry(screen);
  entry.isActive = true;
  entry.orderNum = displayCounter++;
  OnScreenEnableEvent.Invoke(screen);
}

void UIScreenController::OnScreenHide(const Ref<IGameScreen>& screen) {
  Entry(screen).isActive = false;
  OnScreenDisableEvent.Invoke(screen);
  CheckIfAllScreensAreClosed();
}

void UIScreenController::BroadCast_OnIapPurchased(const std::string& localID) {
  // One of them may open another.
  for (const std::string& id : GetAllActiveScreens()) {
    const Ref<IGameScreen> screen = Find(id);
    if (!screen) continue;
    Guard(dynamic_cast<const Entity*>(screen.Get()), "showing what was bought", [&] { screen->OnIapPurchased(localID); });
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
