#include "ui/UIManager.h"

#include "engine/Log.h"

void BaseScreen::Display() {
  Build();
  if (showsBalances) {
    balances.emplace();
    window->topRoom = 170;
  }
  PrepareForInAnimation();
  Come([this] { AfterScreenInAnimationCompleted(); });
}

void BaseScreen::Close(std::function<void()> done) {
  if (IsShown()) PrepareForOutAnimation();
  balances.reset();
  Leave([this, done = std::move(done)] {
    AfterScreenOutAnimationCompleted();
    done();
  });
}

void BaseScreen::Hide() {
  Close([] {});
}

void BaseScreen::HideAndDestroy() {
  Close([this] { Destroy(); });
}

void BaseScreen::AfterScreenInAnimationCompleted() {
  if (onScreenDisplayed) onScreenDisplayed(*this);
}

void BaseScreen::AfterScreenOutAnimationCompleted() {
  if (onScreenHide) onScreenHide(*this);
}

Ref<BaseScreen> UIManager::GetScreen(const std::type_info& type, const std::function<Ref<BaseScreen>(Object& layer)>& make) {
  Ref<BaseScreen>& screen = screens[type];
  if (screen) return screen;
  if (inTheMaking == type) {
    LogError("the screen {} asks for itself while it is being made", ClassName(type));
    return {};
  }
  const std::optional<std::type_index> outer = std::exchange(inTheMaking, std::type_index(type));
  try {
    screen = make(Ui::Root(Layer::Popups));
  } catch (...) {
    inTheMaking = outer;
    throw;
  }
  inTheMaking = outer;
  return screen;
}

bool UIManager::IsAnyScreenActive() {
  const Ref<UIManager> manager = Instance();
  return manager && std::any_of(manager->screens.begin(), manager->screens.end(), [](const auto& entry) {
    return entry.second && entry.second->IsScreenActive();
  });
}
