#include "progression/MonumentScreen.h"

#include "engine/Texts.h"
#include "ui/UIHandler.h"

void MonumentScreen::Open(const Ref<Monument>& monument) {
  const Ref<MonumentScreen> screen = Engine::Get().Scene().FindBelow<MonumentScreen>();
  screen->monument = monument;
  screen->currentTextIndex = 0;
  UIHandler::Open<MonumentScreen>();
}

void MonumentScreen::Fill() {
  SetHeaderColor(Theme::Get("purple"));
  const Ref<Button> facts = rows->Create<Button>("row", 34);
  facts->object->name = "Facts";
  facts->Thick(0).SetSize({0, 230});
  fact = facts->Create<Text>("", Theme::Size("body"));
  fact->Wrap().Align(0.5f).Fill(50, 20, 50, 60);
  dots = facts->Create<Text>("", 34, Theme::Get("text soft"));
  dots->Align(0.5f).At({0.5f, 1}, {0, -14}, {600, 44});
  facts->onClick.Add(this, [this] { ShowFact(currentTextIndex + 1); });
  static constexpr const char* names[][2] = {{"cash", "tourists"}, {"gem", "guide"}};
  for (const Monument::Earning earning : {Monument::Tourist, Monument::Guide}) {
    Tab& tab = tabs[earning];
    tab.row = rows->Create<InfoRow>(names[earning][0], " ", " ");
    tab.bar = tab.row->Create<Gauge>();
    tab.bar->At({0, 1}, {170, -26}, {420, 18});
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

void MonumentScreen::ShowFact(int next) {
  const std::string name = EnumName(monument->details.monumentType);
  int count = 0;
  while (Texts::Has("monuments", fmt::format("{}_{}", name, count + 1))) ++count;
  currentTextIndex = count > 0 ? next % count : 0;
  fact->Set(Tr("monuments", fmt::format("{}_{}", name, currentTextIndex + 1)));
  dots->Set(fmt::format("{} / {}  <icon=arrow_right>", currentTextIndex + 1, count));
}

void MonumentScreen::Refresh() {
  if (!monument) return;
  SetTitle(monument->Name());
  ShowPicture(monument->details.model);
  ShowFact(currentTextIndex);
  for (const Monument::Earning earning : {Monument::Tourist, Monument::Guide}) {
    const Tab& tab = tabs[earning];
    const PersistentTimers::Timer timer = monument->Timer(earning);
    const bool isReady = monument->IsReady(earning);
    tab.row->title->Set(earning == Monument::Tourist
                            ? Tr("monuments", "tourists", monument->details.touristCash.ToShortString())
                            : Tr("monuments", "guide", monument->details.guideGems));
    tab.bar->Set(timer ? 1 - float(timer->remainTime) / (monument->Minutes(earning) * 60) : 1);
    tab.collect->SetActive(isReady);
    tab.collect->Paint(isReady ? "green" : "grey");
    tab.label->Set(isReady || !timer ? Tr("missions", "collect") : TimerDetails::FormatTimer(timer->remainTime));
  }
}
