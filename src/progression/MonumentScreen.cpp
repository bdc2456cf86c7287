#include "progression/MonumentScreen.h"

#include "economy/DataStructure.h"
#include "engine/Screen.h"
#include "engine/Texts.h"
#include "engine/Tween.h"
#include "ui/UIHandler.h"

// --- Facts

void MonumentDescriptionTab::OnCreate() {
  Thick(0).SetSize({0, 230});
  object->name = "Facts";
  fact = Create<Text>("", Theme::Size("body"));
  fact->Wrap().Align(0.5f).Fill(50, 20, 50, 56);
  paginationDotsHolder = Create<Row>(18);
  onClick.Add(this, [this] { AnimateTextChange(1); });
}

void MonumentDescriptionTab::SetFacts(std::vector<std::string> facts) {
  if (facts == factStringData) return;
  factStringData = std::move(facts);
  for (const Ref<Surface>& dot : std::exchange(activeDots, {})) dot->Destroy();
  for (size_t i = 0; i < factStringData.size(); ++i) {
    activeDots.push_back(paginationDotsHolder->Create<Surface>(Theme::Get("purple"), 9));
    activeDots.back()->SetSize({18, 18});
  }
  const float count = float(activeDots.size());
  paginationDotsHolder->At({0.5f, 1}, {0, -24}, {count * 18 + (count - 1) * 18, 18});
  currentTextIndex = 0;
  UpdateText(0);
}

void MonumentDescriptionTab::OnTouch(const Touch& touch) {
  static constexpr float swipeThreshold = 50;
  const Vec2 way = (touch.position - touch.start) / Screen::Unit();
  const bool isSwipe =
      touch.phase == Touch::Phase::Ended && std::abs(way.x) > std::max(swipeThreshold, std::abs(way.y));
  Touch forButton = touch;
  if (isSwipe) forButton.phase = Touch::Phase::Cancelled;
  Button::OnTouch(forButton);
  if (isSwipe) AnimateTextChange(way.x > 0 ? 1 : -1);
}

// The old fact leaves in the direction of the finger, and the new one follows it.
void MonumentDescriptionTab::AnimateTextChange(int direction) {
  static constexpr float half = 0.25f;
  const Vec3 aside{fact->Size().x * float(direction), 0, 0};
  StopTweens(fact);
  fact->object->SetLocalPosition({});
  MoveLocal(fact, aside, half).Ease(Ease::InOutQuad).On(Clock::Real).Then([this, aside, direction] {
    UpdateText(direction);
    fact->object->SetLocalPosition(aside * -1);
    MoveLocal(fact, {}, half).Ease(Ease::InOutQuad).On(Clock::Real);
  });
}

void MonumentDescriptionTab::UpdateText(int direction) {
  const int count = int(factStringData.size());
  if (count == 0) return;
  currentTextIndex = (currentTextIndex + direction + count) % count;
  fact->Set(Fact());
  for (int i = 0; i < count; ++i) activeDots[size_t(i)]->SetAlpha(i == currentTextIndex ? 1 : 0.25f);
}

// --- The panel

void MonumentScreen::Open(const Ref<Monument>& monument) {
  const Ref<MonumentScreen> screen = Engine::Get().Scene().FindBelow<MonumentScreen>();
  screen->monument = monument;
  UIHandler::Open<MonumentScreen>();
}

void MonumentScreen::Fill() {
  SetHeaderColor(Theme::Get("purple"));
  description = rows->Create<MonumentDescriptionTab>();
  static constexpr const char* names[][2] = {{"cash", "tourists"}, {"gem", "guide"}};
  for (const Monument::Earning earning : {Monument::Tourist, Monument::Guide}) {
    Tab& tab = tabs[earning];
    tab.row = rows->Create<InfoRow>(names[earning][0], " ", " ");
    tab.bar = tab.row->Create<Gauge>();
    tab.bar->At({0, 1}, {128, -26}, {440, 18});
    tab.collect = tab.row->actions->Create<Button>("green");
    tab.collect->object->name = std::string("Collect ") + names[earning][1];
    tab.collect->SetSize({250, 104});
    tab.label = tab.collect->AddLabel("", 38);
    tab.collect->onClick.Add(this, [this, earning] {
      monument->Collect(earning);
      Refresh();
    });
  }
}

void MonumentScreen::Refresh() {
  if (!monument) return;
  SetTitle(monument->Name());
  ShowPicture(monument->details.model);
  description->SetFacts(monument->Facts());
  for (const Monument::Earning earning : {Monument::Tourist, Monument::Guide}) {
    const Tab& tab = tabs[earning];
    const PersistentTimers::Timer timer = monument->Timer(earning);
    const bool isReady = monument->IsReady(earning);
    tab.row->title->Set(
        earning == Monument::Tourist
            ? Tr("monuments", "tourists",
                 DataStructure::Arriving(Currency::Money, monument->details.touristCash).ToShortString())
            : Tr("monuments", "guide",
                 DataStructure::Arriving(Currency::Gems, monument->details.guideGems).ToShortString()));
    tab.bar->Set(timer ? 1 - float(timer->remainTime) / (monument->Minutes(earning) * 60) : 1);
    tab.collect->SetActive(isReady);
    tab.collect->Paint(isReady ? "green" : "grey");
    tab.label->Set(isReady || !timer ? Tr("missions", "collect") : TimerDetails::FormatTimer(timer->remainTime));
  }
}
