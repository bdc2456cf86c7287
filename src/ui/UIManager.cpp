#include "ui/UIManager.h"

#include "engine/Log.h"
#include "ui/BesideBuilding.h"

void BaseScreen::Display(std::function<void()> done) {
  Build();
  BesideBuilding::MakeRoom(*object);
  // A screen beside a building doesn't cover the bar, which shows the balances already.
  if (showsBalances && !BesideBuilding::IsAside(*object)) {
    balances.emplace();
    window->topRoom = 170;
  }
  PrepareForInAnimation();
  Come([this, done = std::move(done)] {
    AfterScreenInAnimationCompleted();
    if (done) done();
  });
}

void BaseScreen::Hide(std::function<void()> done) {
  if (IsShown() && !IsLeaving()) BesideBuilding::GiveBack(*object);
  if (IsShown()) PrepareForOutAnimation();
  balances.reset();
  Leave([this, done = std::move(done)] {
    const Ref<BaseScreen> self = this;
    AfterScreenOutAnimationCompleted();
    if (done) done();
    if (self && isForOnce) Destroy();
  });
}

void BaseScreen::HideAndDestroy() {
  isForOnce = true;
  IsShown() ? Hide() : Destroy();
}

void BaseScreen::AfterScreenInAnimationCompleted() {
  if (onScreenDisplayed) onScreenDisplayed(*this);
}

void BaseScreen::AfterScreenOutAnimationCompleted() {
  if (onScreenHide) onScreenHide(*this);
}

Ref<BaseScreen> UIManager::GetScreen(const std::string& screenType, Maker make) {
  Ref<BaseScreen>& screen = screens[screenType];
  if (screen && !screen->IsGone()) return screen;
  if (inTheMaking == screenType) {
    LogError("the screen {} asks for itself while it is being made", screenType);
    return {};
  }
  if (const auto prefab = prefabs.find(screenType); prefab != prefabs.end()) make = prefab->second;
  if (!make) throw std::invalid_argument("there is no screen " + screenType);
  const std::string outer = std::exchange(inTheMaking, screenType);
  try {
    screen = make(Ui::Root(Layer::Popups));
  } catch (...) {
    inTheMaking = outer;
    throw;
  }
  inTheMaking = outer;
  return screen;
}

void UIManager::Switch(const Ref<BaseScreen>& current, const Ref<BaseScreen>& next, std::function<void()> done,
                       bool removeScreenAfterHide) {
  const auto show = [next, done = std::move(done), block = std::make_shared<InputBlock>()] {
    next->Display([done, block] {
      if (done) done();
    });
  };
  if (!current || !current->IsShown()) return show();
  current->Hide([=] {
    show();
    if (removeScreenAfterHide) current->Destroy();
  });
}

bool UIManager::IsAnyScreenActive() {
  const Ref<UIManager> manager = Instance();
  return manager && std::ranges::any_of(manager->screens, [](const auto& entry) {
           return entry.second && entry.second->IsScreenActive() && !entry.second->IsLeaving();
         });
}

std::vector<std::string> UIManager::GetScreenActiveScreens() {
  std::vector<std::string> active;
  if (const Ref<UIManager> manager = Instance()) {
    for (const auto& [screenType, screen] : manager->screens) {
      if (screen && screen->IsScreenActive()) active.push_back(screenType);
    }
  }
  return active;
}
