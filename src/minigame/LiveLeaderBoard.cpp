#include "minigame/LiveLeaderBoard.h"

#include "engine/Engine.h"
#include "engine/ModelView.h"
#include "engine/Screen.h"
#include "minigame/OpsGameManager.h"

namespace GridMerge {

// --- The lines

LeaderBoardItem::LeaderBoardItem(bool isPlayer)
    : Surface(Theme::Get(isPlayer ? "yellow" : "row"), 24), isPlayer(isPlayer) {
  size = {0, 74};
}

void LeaderBoardItem::OnCreate() {
  _rank_Label = Create<Text>("", 34, Theme::Get(isPlayer ? "text" : "text soft"));
  _rank_Label->Bold().Align(0.5f).At({0, 0.5f}, {10, 0}, {120, 60});
  _playerName_Label = Create<Text>("", 36);
  _playerName_Label->Bold().Align(0).At({0, 0.5f}, {220, 0}, {320, 60});
  _score_Lable = Create<Text>("", 38);
  _score_Lable->Bold().Align(1).At({1, 0.5f}, {-28, 0}, {200, 60});
}

void LeaderBoardItem::SetItem(const LeaderboardRow& row) {
  SetRank(row.Rank);
  SetScroe(row.Score);
  _playerName_Label->Set(isPlayer ? Tr("merge_game", "you") : row.user.Name);
  const std::string picture =
      isPlayer ? "mayor" : UserDataLoaderUtility::LoadSpriteFromResources(row.user.ImageFileName);
  if (picture.empty()) return;
  const Ref<ModelView> portrait = Create<ModelView>(picture, Vec2{68, 68});
  portrait->SetFocus("head", 1.25f);
  portrait->At({0, 0.5f}, {140, 0}, {68, 68});
}

// --- The list

void ClimbingList::Climb(const Neighbours& neighbours, const LeaderboardRow& old, const LeaderboardRow& next,
                         float delay, std::function<void()> done) {
  object->DestroyChildren();
  rows.clear();
  scores.clear();
  for (const LeaderboardRow& row : neighbours.rows) {
    scores.push_back(row.Score);
    rows.push_back(Create<LeaderBoardItem>());
    rows.back()->SetItem(row);
  }
  player = Create<LeaderBoardItem>(true);
  player->SetItem(old);
  player->Shadow(14);
  from = old, to = next;
  end = float(neighbours.above);
  begin = old.Rank == next.Rank ? end : std::min(float(rows.size()), end + 5);
  Step(0);
  Animate(this, 0, 1, old.Rank == next.Rank ? 0.1f : 2.0f, [this](float part) { Step(part); })
      .Ease(Ease::InOutQuart)
      .Delay(delay)
      .Then(std::move(done));
}

void ClimbingList::RemoveFirst(int others, bool isWithPlayer) {
  player->SetShown(!isWithPlayer);
  at -= float(others);
  for (int i = 0; i < others; ++i) rows[size_t(i)]->Destroy();
  rows.erase(rows.begin(), rows.begin() + others);
}

// While the player climbs, the others' ranks change with his, and his score stays between those of his neighbours.
void ClimbingList::Step(float part) {
  at = Lerp(begin, end, part);
  const auto between = [part](int a, int b) { return int(std::lround(Lerp(float(a), float(b), part))); };
  const int above = int(std::lround(at)), count = int(rows.size());
  const int rank = std::max(between(from.Rank, to.Rank), to.Rank + above - int(end));
  player->SetRank(rank);
  for (int i = 0; i < count; ++i) rows[size_t(i)]->SetRank(rank + i - above + (i < above ? 0 : 1));
  const int least = above < count ? scores[size_t(above)] : 0, most = above > 0 ? scores[size_t(above) - 1] : to.Score;
  player->SetScroe(std::clamp(between(from.Score, to.Score), std::min(least, most), most));
}

// The others make room for the player's line, and the list scrolls with it.
void ClimbingList::Arrange() {
  if (!player) return;
  const float width = Area().width / Zoom(), step = rowHeight;
  const float last = std::max(0.0f, float(rows.size()) + 1 - float(visibleRows));
  const float top = player->IsShown() ? std::clamp(at - float(visibleRows - 1) / 2, 0.0f, last) : 0;
  for (size_t i = 0; i < rows.size(); ++i) {
    const float place = float(i) + (player->IsShown() ? Clamp01(float(i) + 1 - at) : 0);
    rows[i]->PlaceAt({0, (place - top) * step, width, step - 10});
  }
  player->PlaceAt({0, (at - top) * step, width, step - 10});
}

// --- During a run

void LiveLeaderBoard::Measure() {
  // The list opens upwards, over what stands there, but downwards in a wide window.
  if (!viewPanel) return;
  _visiblePlayerItem->At({0.5f, 0}, {}, {size.x, 68});
  viewPanel->At({0.5f, Screen::IsWide() ? 0.0f : 1.0f}, {0, Screen::IsWide() ? 84.0f : 20.0f}, {size.x, 240});
}

void LiveLeaderBoard::OnCreate() {
  _visiblePlayerItem = Create<Button>("panel", 32);
  _visiblePlayerItem->Thick(6).Shadow(16);
  _visiblePlayerItem->object->name = "Ranks";
  label = _visiblePlayerItem->AddLabel("", 34, Theme::Get("text"));
  label->Align(0).Fill(34, 0, 230, 6);
  _visiblePlayerItem->onClick.Add(this, [this] { ShowViewPanel(); });
  const Ref<EventTimer> eventTimerTMP = _visiblePlayerItem->Create<EventTimer>("", 30, Theme::Get("text soft"));
  eventTimerTMP->Bold().Align(1).Fill(230, 0, 30, 6);
  viewPanel = Create<Button>("panel", 36);
  viewPanel->Thick(0).Shadow(18);
  list = viewPanel->Create<ClimbingList>(3, 75.0f);
  list->Fill(14, 12, 14, 4);
  viewPanel->Hide();
}

// Any touch closes the list: it covers the board, and its score gets old as soon as the player goes on.
void LiveLeaderBoard::OnFrame() {
  const auto begins = [](const Touch& touch) { return touch.phase == Touch::Phase::Began; };
  if (viewPanel->IsShown() && std::ranges::any_of(Input::Touches(), begins)) HideViewPanel();
}

static int RankOf(int score) { return GetRankFormRange(MergeConfig::Get().ranks, score); }

void LiveLeaderBoard::Open(int score) {
  highScore = score;
  label->Set(Tr("merge_game", "rank", RankOf(highScore)));
  // The list is built once in a visit.
  if (shownScore < 0) IncreaseRank(highScore, 0);
  HideViewPanel();
}

void LiveLeaderBoard::IncreaseRank(int newScore, int lastScore) {
  if (!isAnimationComplate) return;
  isAnimationComplate = false;
  shownScore = newScore;
  const Neighbours neighbours = MakeNeighbours(MergeConfig::Get(), newScore, 4);
  const float difficulty = GetCategoryDifficulty(MergeConfig::Get().ranks, newScore);
  nextLook = neighbours.above > 0 ? newScore + int(120 + 730 * difficulty) : std::numeric_limits<int>::max();
  list->Climb(neighbours, {RankOf(lastScore), lastScore}, {RankOf(newScore), newScore}, 0.3f,
              [this] { isAnimationComplate = true; });
}

void LiveLeaderBoard::OnHighScoreChange(int score) {
  highScore = score;
  label->Set(Tr("merge_game", "rank", RankOf(highScore)));
  if (highScore > nextLook && isAnimationComplate) ShowViewPanel();
}

void LiveLeaderBoard::ShowViewPanel() {
  constexpr float _activeDuration = 5;
  hideRoutine.Stop();
  hideRoutine = After(Clock::Game, _activeDuration, [this] { HideViewPanel(); });
  if (viewPanel->IsShown()) return;
  if (highScore > shownScore) IncreaseRank(highScore, shownScore);
  viewPanel->Show();
  viewPanel->object->SetLocalScale({1, 0.01f, 1});
  Scale(viewPanel, Vec3{1, 1, 1}, 0.3f).Ease(Ease::OutBack);
}

void LiveLeaderBoard::HideViewPanel() {
  hideRoutine.Stop();
  if (!viewPanel->IsShown()) return;
  Scale(viewPanel, Vec3{1, 0.01f, 1}, 0.2f).Then([viewPanel = viewPanel] { viewPanel->Hide(); });
}

// --- At the end

void LeaderboardPanel::Build() {
  const Ref<Column> card = AddCard(Tr("merge_game", "ranks"));
  _score_Label = card->Create<Text>("", 42);
  _score_Label->Bold().Align(0.5f).SetSize({800, 56});
  constexpr float rowHeight = 84;
  const Ref<Widget> top = card->Create<Widget>();
  top->SetSize({820, rowHeight * 3});
  _topThreePlayerList = top->Create<Column>(10);
  _topThreePlayerList->Stretch().Fill();
  list = card->Create<ClimbingList>(6, rowHeight);
  list->SetSize({820, rowHeight * 6});
  _close_Btn = AddButton(card, "go_on", "green", [] { OpsGameManager::Instance()->GameOver(); });
}

void LeaderboardPanel::Open() {
  Panel::Open();
  const OpsDataManager& data = OpsGameManager::Instance()->Run().Data();
  _score_Label->Set(Tr("merge_game", "your_score", data.score));
  _topThreePlayerList->object->DestroyChildren();
  _topThreePlayerList->Create<Image>("trophy", Vec2{0, 230});
  _close_Btn->SetAlpha(0).Hide();
  const Neighbours neighbours = MakeNeighbours(MergeConfig::Get(), data.highScore, 5);
  const LeaderboardRow now{RankOf(data.highScore), data.highScore, {UserData::player}};
  list->Climb(neighbours, {RankOf(0), 0}, now, 1, [this, neighbours, now] {
    std::vector<LeaderboardRow> all = neighbours.rows;
    all.insert(all.begin() + neighbours.above, now);
    ShowTopThree(std::move(all));
    _close_Btn->Show();
    _close_Btn->SetAlpha(1);
    _close_Btn->object->SetLocalScale(0.1f);
    Scale(_close_Btn, 1, 0.15f);
  });
}

// Those who are shown among the three best leave the list below.
void LeaderboardPanel::ShowTopThree(std::vector<LeaderboardRow> rows) {
  _topThreePlayerList->object->DestroyChildren();
  const size_t before = rows.size();
  for (const LeaderboardRow& row : SetTopThreeRank(MergeConfig::Get(), rows)) {
    const Ref<LeaderBoardItem> item = _topThreePlayerList->Create<LeaderBoardItem>(row.user.ID == UserData::player);
    item->SetItem(row);
    item->object->SetLocalScale(0.1f);
    Scale(item, 1, 0.25f).Ease(Ease::OutBack).Delay(0.08f * float(row.Rank));
  }
  const bool isWithPlayer = std::ranges::none_of(rows, [](const auto& row) { return row.user.ID == UserData::player; });
  list->RemoveFirst(int(before - rows.size()) - isWithPlayer, isWithPlayer);
}

}  // namespace GridMerge
