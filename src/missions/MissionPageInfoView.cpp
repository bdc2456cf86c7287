#include "missions/MissionPageInfoView.h"

#include "core/GameChapter.h"

// In seconds.
static constexpr float delayStart = 0.2f, delayMid = 0.25f, delayEnd = 0.5f, animTime = 0.45f;

// The page covers even the balances.
void MissionPageInfoView::Open() { Ui::Root(Layer::Tutorial).Create<MissionPageInfoView>(); }

void MissionPageInfoView::OnCreate() {
  ChapterPage::OnCreate();
  Create<Surface>(Theme::Get("purple dark"), 0)->CoverScreen();
  AddText(110, 80, Tr("missions", "info_title"));
  AddCup(*this, GameChapter::CurrentPrestigeLevel(), {430, 430})->At({0.5f, 0}, {0, 330}, {430, 430});
  Start(startAnim());
}

// The cards come one after the other; then the page can be closed.
Routine MissionPageInfoView::startAnim() {
  static constexpr const char* icons[] = {"cash", "chest", "trophy"};
  float delay = delayStart;
  for (size_t i = 0; i < std::size(icons); ++i) {
    const Ref<Surface> card = Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
    card->Shadow().At({0.5f, 0}, {0, 830 + 250 * float(i)}, {940, 220});
    card->Create<Image>(icons[i])->At({0, 0.5f}, {40, 0}, {130, 130});
    card->Create<Text>(Tr("missions", fmt::format("info_{}", i + 1)), Theme::Size("label"))
        ->Wrap()
        .At({0, 0.5f}, {210, 0}, {690, 200});
    card->object->SetLocalScale({0, 0, 1});
    delay += delayMid;
    Scale(card, 1, animTime).Ease(Ease::OutBack).Delay(delay).On(Clock::Real);
  }
  co_await RealSeconds(delay + delayEnd);
  AskForTap("take", [this] { Destroy(); });
}
