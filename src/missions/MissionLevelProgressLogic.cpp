#include "missions/MissionLevelProgressLogic.h"

#include "core/GameChapter.h"
#include "missions/MissionHandler.h"
#include "platform/RemoteValues.h"
#include "ui/ChapterPage.h"
#include "widgets/SmallWidgets.h"

static constexpr float height = 230;
// How much room the next chapter has behind the road's end.
static constexpr float farView = 290;
// Which mission has a star of its own, counted through all chapters.
static constexpr int targeted_mission_for_real_tree = 100;

class MissionLevelProgressLogic::Road : public Widget {
 public:
  explicit Road(int missions) : missions(float(missions)) {}
  // In units, from the beginning of the chapter.
  static Vec2 PointAt(float mission) {
    const float x = 100 + 40 * mission;
    return {x, 138 + 26 * std::sin(x / 92)};
  }
  Vec2 Wanted() override { return {PointAt(missions).x + 110 + farView, height}; }
  void Draw(Canvas& canvas) override {
    const float end = missions + 3;
    Pave(canvas, -3, end, 34, Theme::Get("shadow"));
    Pave(canvas, -3, end, 30, Theme::Get("text soft"));
    Pave(canvas, -3, driven, 30, Theme::Get("green"));
    for (float at = -2.5f; at < end; at += 0.8f) Pave(canvas, at, at + 0.3f, 3, Theme::Get("text light"));
  }

  // As far as the truck has come, in missions.
  float driven = 0;

 private:
  void Pave(Canvas& canvas, float from, float to, float radius, Color color) const {
    for (float at = from; at <= to; at += 0.12f) {
      const Vec2 point = Vec2{Area().x, Area().y} + PointAt(at) * Zoom();
      if (point.x < canvas.clip.x - radius * Zoom()) continue;
      if (point.x > canvas.clip.x + canvas.clip.width + radius * Zoom()) break;
      canvas.FillCircle(point, radius * Zoom(), color);
    }
  }

  const float missions;
};

void MissionLevelProgressLogic::OnCreate() {
  SetSize({900, height});
  const Missions::MissionController& missions = MissionHandler::Instance()->missionController;
  road = Create<Road>(missions.GetAllMissionsCount());
  int before = 0;
  for (const Missions::MissionPackModel& pack : missions.packs) {
    before += int(pack.missionModels.size());
    const bool isLast = &pack == &missions.packs.back();
    const Vec2 place = Road::PointAt(float(before));
    const Ref<Image> stone = road->Create<Image>(isLast ? "trophy" : "chest");
    stone->At({0, 0}, {place.x - 39, place.y - 112}, {78, 78});
    listOfMileStone.push_back(stone);
  }
  const Ref<MissionHandler> handler = MissionHandler::Instance();
  special = targeted_mission_for_real_tree -
            (handler->GetTotalMissionCompleted_CombineAllPrestige() - handler->totalMission_Completed());
  struct {
    bool echo_dots_functionality_enabled = false;
    LOCAL_FIELDS(echo_dots_functionality_enabled)
  } partner;
  RemoteValues::Read(partner, "real_tree_remote_value");
  if (partner.echo_dots_functionality_enabled && special > 0 && special <= missions.GetAllMissionsCount())
    AddSpecialPoint();
  if (GameChapter::CurrentPrestigeLevel() < GameChapter::PRESTIGE_MAX_LEVEL) AddNextChapter();
  truck = road->Create<Image>("truck");
}

// Marks the hundredth mission with a star, where a partner gives something for it. A chest may stand beside it.
void MissionLevelProgressLogic::AddSpecialPoint() {
  const Vec2 place = Road::PointAt(float(special) - 1.9f);
  specialPoint = road->Create<Image>("star");
  specialPoint->At({0, 0}, {place.x - 42, place.y - 116}, {84, 84});
  specialPoint->Create<Text>(std::to_string(targeted_mission_for_real_tree), 24)->Bold().Align(0.5f).Fill(0, 8, 0, 0);
}

void MissionLevelProgressLogic::AddNextChapter() {
  const int next = GameChapter::CurrentPrestigeLevel() + 1;
  const float end = road->Wanted().x;
  const Ref<Widget> view = road->Create<Widget>();
  view->At({0, 0}, {end - farView, -16}, {farView, height - 20});
  ChapterPage::ShowQuarter(*view, next);
  const Ref<Text> name = road->Create<Text>(Tr("prestige", fmt::format("quarter_{}", next + 1)), Theme::Size("small"));
  name->Bold().Align(0.5f).At({0, 0}, {end - farView, height - 42}, {farView, 44});
  FitText(name, Theme::Size("small"), farView - 20);
}

void MissionLevelProgressLogic::UpdateTruckPosition(int totalMissionClaimed, bool isInstant) {
  if (std::exchange(claimed, totalMissionClaimed) == totalMissionClaimed && !isInstant) return;
  ShowChests();
  StopTweens(truck);
  // The picture of the next chapter is seen whole or not at all.
  const float left = Road::PointAt(float(claimed)).x - 400, end = road->Wanted().x;
  const float goal = left + Size().x > end - farView ? end : left;
  Animate(truck, road->driven, float(totalMissionClaimed), isInstant ? 0.01f : 0.5f,
          [this](float at) {
            road->driven = at;
            const Vec2 place = Road::PointAt(at);
            truck->At({0, 0}, {place.x - 46, place.y - 66}, {92, 92});
          })
      .On(Clock::Real)
      .Then([this, goal, isInstant] { ScrollTo(goal, isInstant ? 0 : 0.3f); });
}

// Opened chests are pale.
void MissionLevelProgressLogic::ShowChests() {
  const auto& packs = MissionHandler::Instance()->missionController.packs;
  for (size_t i = 0; i < packs.size(); ++i) listOfMileStone[i]->SetAlpha(packs[i].IsClosed() ? 0.3f : 1);
  if (specialPoint) specialPoint->SetAlpha(claimed >= special ? 0.3f : 1);
}
