#include "minigame/GamePanel.h"

#include "economy/DataStructure.h"
#include "engine/Screen.h"
#include "minigame/OpsGameManager.h"

namespace GridMerge {

// --- Items for stars

void JokerShopBtn::OnCreate() {
  Button::OnCreate();
  object->name = EnumName(offer.level);
  SetSize({230, 200});
  _icon_Img = Create<ModelView>(MergeItem::ModelOf(offer.level), Vec2{124, 124}, 162);
  _icon_Img->At({0.5f, 0}, {0, 8}, {124, 124});
  _cost_Label = Create<Text>("", 40, Theme::Get("text light"));
  _cost_Label->Bold().Align(0.5f).Outline(4, Theme::Get("text")).At({0.5f, 1}, {0, -18}, {210, 52});
  onClick.Add(this, &JokerShopBtn::OnBtnClick);
}

void JokerShopBtn::HandleState(const OpsDataManager& data) {
  isLocked = data.unlockedItemLevel < offer.level;
  isForStars = !offer.isAlwaysRv && data.joker >= offer.cost;
  // Only items that the player can pay with stars have a bright button: four bright ones for adverts would be too much.
  Paint(isLocked ? "grey" : isForStars ? "teal" : "quiet");
  _icon_Img->SetLocked(isLocked);
  const bool hasTicket = DataStructure::Instance()->IsTicketAvailable();
  _cost_Label->Set(isLocked     ? "<icon=lock>"
                   : isForStars ? fmt::format("{} <icon=star>", offer.cost)
                   : hasTicket  ? "<sprite=3>"
                                : "<sprite=5>");
}

void JokerShopBtn::OnBtnClick() {
  if (!isLocked) OpsGameManager::Instance()->ChangeBlock(offer, this, isForStars);
}

// --- The next chest

void RewardWidgets::OnCreate() {
  Shadow(16);
  _stage_Label = Create<Text>("", 32, Theme::Get("text soft"));
  _stage_Label->Bold().Align(0).Fill(34, 10, 148, 62);
  _score_Label = Create<Text>("", 32);
  _score_Label->Bold().Align(1).At({1, 0}, {-140, 10}, {300, 44});
  _fill_Img = Create<Gauge>(Theme::Get("yellow"));
  _fill_Img->Fill(30, 66, 160, 20);
  chest = Create<Image>("chest");
  chest->At({1, 0.5f}, {-8, -6}, {128, 128});
}

void RewardWidgets::Set(const OpsDataManager& data) {
  const std::vector<OpsRewardChest>& chests = MergeConfig::Get().chests;
  const int stage = data.activeRewardIndex;
  const bool isOver = stage >= int(chests.size());
  const int score = data.StageScore(chests), target = isOver ? 0 : chests[size_t(stage)].requiredScore;
  _stage_Label->Set(isOver ? Tr("merge_game", "all_chests") : Tr("merge_game", "stage", stage + 1));
  _score_Label->Set(isOver ? "" : fmt::format("{}/{}", std::min(score, target), target));
  _fill_Img->Set(isOver ? 1 : float(score) / float(target));
  if (std::exchange(shownStage, stage) < stage) Scale(chest, 1.3f, 0.15f).Repeat(2, true);
}

// --- The whole panel

// The buttons of the items for stars: side by side, or two above two where they stand beside the board.
struct StarShop : Widget {
  void Arrange() override {
    const size_t columns = Screen::IsWide() ? 2 : 4;
    constexpr Vec2 button{230, 200}, step{250, 220};
    const std::vector<Ref<Widget>> all = WidgetsBelow();
    for (size_t i = 0; i < all.size(); ++i)
      all[i]->PlaceAt({float(i % columns) * step.x, float(i / columns) * step.y, button.x, button.y});
  }
};

void GamePanel::Measure() {
  if (!back) return;
  const auto side = OpsGameManager::Instance()->RoomBesideBoard();
  const bool hasBest = _bestScore_Label->IsShown();
  if (!side) {
    scorePlate->At({0.5f, 0}, {0, 14}, {440, hasBest ? 172.0f : 124.0f});
    back->At({0.5f, 0}, {-456, 30}, {112, 112});
    _score_Lable->At({0.5f, 0}, {0, 14}, {520, 120});
    _bestScore_Label->At({0.5f, 0}, {0, 130}, {520, 50});
    _starContainer->At({0.5f, 0}, {436, 40}, {160, 88});
    _rewardWidgets->At({0.5f, 0}, {0, 196}, {780, 116});
    _liveLeaderBoard->At({0.5f, 0}, {0, 328}, {780, 68});
    _starBtnHadler->At({0.5f, 1}, {0, -28}, {980, 200});
    return;
  }
  const float width = std::min(780.0f, side->width - 80);
  scorePlate->At({0.5f, 0.5f}, {-side->middle, hasBest ? -280.0f : -320.0f},
                 {std::min(480.0f, width), hasBest ? 230.0f : 140.0f});
  back->At({0.5f, 0}, {90 - side->middle - side->width / 2, 30}, {112, 112});
  _score_Lable->At({0.5f, 0.5f}, {-side->middle, -320}, {520, 120});
  _bestScore_Label->At({0.5f, 0.5f}, {-side->middle, -220}, {520, 50});
  _rewardWidgets->At({0.5f, 0.5f}, {-side->middle, -90}, {width, 116});
  _liveLeaderBoard->At({0.5f, 0.5f}, {-side->middle, 40}, {width, 68});
  _starContainer->At({0.5f, 0.5f}, {side->middle, -290}, {160, 88});
  _starBtnHadler->At({0.5f, 0.5f}, {side->middle, 0}, {480, 420});
}

void GamePanel::Build() {
  back = content->Create<Button>("blue", 54);
  back->object->name = "Close";
  back->Thick(8);
  back->Create<Image>("arrow_left")->At({0.5f, 0.45f}, {}, {64, 64});
  back->onClick.Add(this, [] { OpsGameManager::Instance()->AskToLeave(); });

  // A dark plate behind the score, whose white letters would be lost on a tree in blossom.
  scorePlate = content->Create<Surface>(Theme::Get("text").WithAlpha(0.4f), 60);
  _score_Lable = content->Create<Text>("0", 108, Theme::Get("text light"));
  _score_Lable->Bold().Align(0.5f).Outline(9, Theme::Get("text"));
  _bestScore_Label = content->Create<Text>("", 38, Theme::Get("text light"));
  _bestScore_Label->Bold().Align(0.5f).Outline(5, Theme::Get("text"));
  _starContainer = content->Create<Surface>(Theme::Get("panel"), 44);
  _starContainer->Shadow(12);
  _starContainer->Create<Image>("star")->At({0, 0.5f}, {14, 0}, {64, 64});
  starTxt = _starContainer->Create<Text>("0", 50);
  starTxt->Bold().Align(0.5f).At({1, 0.5f}, {-10, 0}, {74, 70});

  _rewardWidgets = content->Create<RewardWidgets>();
  _starBtnHadler = content->Create<StarShop>();
  for (const StarOffer& offer : MergeConfig::Get().starOffers)
    buttons.push_back(_starBtnHadler->Create<JokerShopBtn>(offer));
  // The ranks are created last, so that their list opens over everything else on the panel.
  _liveLeaderBoard = content->Create<LiveLeaderBoard>();
  DataStructure::Instance()->Ticket.onChanged.Add(this, [this] { UpdateButtons(); });
}

void GamePanel::Open() {
  Panel::Open();
  const OpsDataManager& data = OpsGameManager::Instance()->Run().Data();
  shownStars = data.joker;
  shownScore = data.score;
  ShowNumbers(data);
  _liveLeaderBoard->Open(data.highScore);
  const bool isLesson = OpsGameManager::Instance()->IsLesson();
  for (Widget* widget :
       std::initializer_list<Widget*>{_bestScore_Label.Get(), _starContainer.Get(), _starBtnHadler.Get(),
                                      _rewardWidgets.Get(), _liveLeaderBoard.Get()})
    widget->SetShown(!isLesson);
}

void GamePanel::UpdateButtons() {
  for (const Ref<JokerShopBtn>& button : buttons) button->HandleState(OpsGameManager::Instance()->Run().Data());
}

void GamePanel::ShowNumbers(const OpsDataManager& data) {
  _score_Lable->Set(Format(data.score, "0"));
  if (data.score > shownScore) ShowGain(data.score - shownScore);
  shownScore = data.score;
  _bestScore_Label->Set("<icon=trophy> " + Format(data.highScore, "0"));
  _rewardWidgets->Set(data);
  if (data.joker > shownStars) PlayStarAnimation();
  shownStars = data.joker;
  starTxt->Set(Format(data.joker, "0"));
  for (const Ref<JokerShopBtn>& button : buttons) button->HandleState(data);
  _liveLeaderBoard->OnHighScoreChange(data.highScore);
}

void GamePanel::ShowGain(int points) {
  Scale(_score_Lable, 1.14f, 0.09f).Repeat(2, true);
  const float aside = 40 + _score_Lable->Wanted().x / 2;
  // The points of one chain add up.
  gained = gain ? gained + points : points;
  if (gain) gain->Destroy();
  gain = _score_Lable->Create<Text>("+" + Format(gained, "0"), 56, Theme::Get("yellow"));
  gain->Bold().Align(0).Outline(6, Theme::Get("text")).At({0.5f, 0.5f}, {aside + 100, 0}, {200, 70});
  MoveLocal(gain, {0, -40, 0}, 1.1f).Ease(Ease::OutCubic);
  FadeAway(gain, 0.4f).Delay(0.9f);
}

// A new star bursts out of the middle and flies to the number of stars.
void GamePanel::PlayStarAnimation() {
  OpsSoundManager::Instance()->PlayStarSfx();
  const Ref<Image> _startObj = content->Create<Image>("star", Vec2{320, 320});
  _startObj->At({0.5f, 0.5f}, {}, {320, 320});
  _startObj->object->SetLocalScale(2);
  Scale(_startObj, 1, 0.15f);
  After(Clock::Game, 0.35f, [this, _startObj] {
    const Vec2 way = (_starContainer->Area().Center() - _startObj->Area().Center()) / Zoom();
    Scale(_startObj, 0.2f, 0.3f);
    MoveLocal(_startObj, {way.x, way.y, 0}, 0.3f).Ease(Ease::InQuad).Then([this, _startObj] {
      _startObj->Destroy();
      Scale(_starContainer, 1.2f, 0.1f).Repeat(2, true);
    });
  });
}

}  // namespace GridMerge
