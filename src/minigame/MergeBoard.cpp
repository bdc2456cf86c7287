#include "minigame/MergeBoard.h"

#include "engine/Particles.h"
#include "engine/Screen.h"
#include "engine/Theme.h"
#include "minigame/OpsServices.h"

namespace GridMerge {

// The size of a cell, in metres. The camera looks down at a slant, so that only a deeper cell looks square.
static constexpr float cellWidth = 4, cellDepth = 5.8f;
// Items look at the player, a little aside.
static constexpr Vec3 towardsPlayer{0, 162, 0};
// The places of the queue, the next item's first, and how far they are from the board's front edge.
static constexpr struct { float x, scale; } queuePlaces[] = {{0, 1.12f}, {5.1f, 0.8f}, {9, 0.62f}};
static constexpr float queueDistance = 5.4f;

void MergeItem::OnCreate() {
  look = object->CreateChild("look").Add<Model>(ModelOf(level));
  look->object->SetLocalTurn(towardsPlayer);
}

void MergeItem::SetLevel(MergeItemLevel next) {
  level = next;
  look->SetModel(ModelOf(next));
}

Tween MergeItem::CurveMove(Vec3 to, float height, float seconds) {
  const Vec3 from = object->LocalPosition();
  return Animate(this, 0, 1, seconds,
                 [self = Ref<MergeItem>(this), from, to, height](float part) {
                   Vec3 at = Lerp(from, to, part);
                   at.y += height * 4 * part * (1 - part);
                   self->object->SetLocalPosition(at);
                 })
      .Ease(Ease::Linear);
}

void MergeItem::Squeeze(float strength) {
  spring.Stop();
  // The item is squashed flat and wide, and springs back and forth until it has its shape again.
  spring = Animate(look, 0, 1, 0.5f, [look = look, strength](float part) {
             const float bend = strength * std::cos(part * 15) * (1 - part) * (1 - part);
             look->object->SetLocalScale({1 + bend * 0.6f, 1 - bend, 1 + bend * 0.6f});
           }).Ease(Ease::Linear);
}

void MergeItem::PopDown(float height, float seconds) {
  look->object->SetLocalPosition({0, height, 0});
  MoveLocal(look, {0, 0, 0}, seconds).Ease(Ease::InQuad).Then([self = Ref<MergeItem>(this)] { self->Squeeze(0.3f); });
}

void MergeBoard::OnCreate() {
  ground = object->CreateChild("ground").Add<Component>();
  const float depth = float(config.totalRow) * cellDepth;
  const Ref<Model> tray = ground->Create<Model>("merge_tray");
  tray->object->SetLocalScale({Width(), 1, depth + 1.9f});
  // The tray lies a little to the back, as the tiles hide some of its edge there.
  tray->object->SetLocalPosition({0, 0, 0.4f});
  for (int node = 0; node < config.totalRow * config.totalColumn; ++node) {
    tiles.push_back(ground->Create<Model>("merge_tile"));
    tiles.back()->object->SetPosition(PlaceOf(node));
  }
  items.resize(tiles.size());
  for (const auto& place : queuePlaces) {
    const Ref<Model> stand = Create<Model>("merge_stand");
    stand->object->SetLocalPosition({place.x, 0, -depth / 2 - queueDistance});
    stand->object->SetLocalScale({place.scale, 1, place.scale});
  }
  Create<Model>("merge_meadow");
  // Items like the next one in the queue twitch now and then.
  Every(Clock::Game, 4, 4, [this] {
    for (const Ref<MergeItem>& item : items) {
      if (item && queue[0] && item->ItemLevel() == queue[0]->ItemLevel()) item->Squeeze(0.12f);
    }
  });

  camera = Create<Camera>();
  camera->background = SolidModel::PaletteColor("meadow");
  FitIntoWindow();
  camera->object->SetLocalPosition({0, 60, 0});
  camera->SetPosition(camera->StandFor(Position() + Vec3{0, 0, -4.2f}));
}

// In metres, with the rim.
float MergeBoard::Width() const { return float(config.totalColumn) * cellWidth + 1.1f; }

// Units from the middle of the window to its upper edge.
static constexpr float halfHeight = 960;

static float WindowWidth() { return Screen::SafeArea().width / Screen::Unit(); }

// In a wide window the board fills the height, as far as that leaves room for the panels at its sides.
void MergeBoard::FitIntoWindow() {
  const float depth = float(config.totalRow) * cellDepth, tall = std::max(0.95f * Width(), 0.6f * (depth + 6));
  constexpr float leastRoom = 620;
  const float wide = std::max(0.37f * (depth + 6), Width() * halfHeight / (WindowWidth() - 2 * leastRoom));
  camera->size = Screen::IsWide() ? std::min(tall, wide) : tall;
}

std::optional<MergeBoard::Side> MergeBoard::RoomBeside() const {
  if (!Screen::IsWide()) return {};
  const float edge = WindowWidth() / 2, board = Width() / 2 * halfHeight / camera->size;
  return Side{(edge + board) / 2, edge - board};
}

Vec3 MergeBoard::PlaceOf(int node) const {
  const float row = float(node / config.totalColumn), column = float(node % config.totalColumn);
  return Position() + Vec3{(column - float(config.totalColumn - 1) / 2) * cellWidth, 0,
                           (float(config.totalRow - 1) / 2 - row) * cellDepth};
}

// A little in front of the cell's middle, as items are higher than they are deep.
Vec3 MergeBoard::GetSpawnPoint(int node) const { return PlaceOf(node) - Vec3{0, 0, 0.8f}; }

int MergeBoard::NodeAt(Vec2 pixel) const {
  const Vec3 at = camera->ToGround(pixel) - PlaceOf(0);
  const int column = int(std::floor(at.x / cellWidth + 0.5f)), row = int(std::floor(0.5f - at.z / cellDepth));
  const bool isInside = column >= 0 && column < config.totalColumn && row >= 0 && row < config.totalRow;
  return isInside ? row * config.totalColumn + column : -1;
}

void MergeBoard::ShowNodes(const MergeGrid& grid, bool withLocked) {
  for (int node = 0; node < grid.Count(); ++node) {
    const Ref<Model> tile = tiles[size_t(node)];
    const bool isLocked = grid.At(node).state != NodeState::Available;
    tile->SetPaint("tile", SolidModel::PaletteColor(isLocked ? "lavender" : node % 2 ? "cream" : "tile"));
    if (isLocked && (!withLocked || node != grid.LockedNodeOnOffer())) {
      tile->Hide();
    } else if (!tile->IsShown()) {
      tile->Show();
      tile->object->SetLocalScale(0);
      const float wave = float(node / grid.TotalColumn() + node % grid.TotalColumn()) * 0.035f;
      Scale(tile, 1, 0.3f).Ease(Ease::OutBack).Delay(wave);
    }
  }
}

Ref<MergeItem> MergeBoard::MakeItem(MergeItemLevel level, Vec3 at) {
  const Ref<MergeItem> item = ground->Create<MergeItem>(level);
  item->object->SetPosition(at);
  return item;
}

Routine MergeBoard::Fill(const MergeRun::Steps& steps) {
  for (const MergeRun::Step& step : steps) {
    const Ref<MergeItem> item = items[size_t(step.node)] = MakeItem(step.level, GetSpawnPoint(step.node));
    item->PopDown(9, 0.24f);
    co_await GameSeconds(0.24f);
    OpsSoundManager::Instance()->PlayGoToNodeSfx();
    OpsSoundManager::Instance()->MediumHapticTouch();
    Puff("dust", GetSpawnPoint(step.node), 0.34f);
    onStep.Raise(step);
    co_await GameSeconds(0.14f);
  }
}

Routine MergeBoard::SetOldGridSequence(const MergeGrid& grid) {
  for (int node = 0; node < grid.Count(); ++node) {
    if (grid.At(node).IsEmpty()) continue;
    items[size_t(node)] = MakeItem(grid.At(node).item, GetSpawnPoint(node));
    items[size_t(node)]->PopDown(7, 0.2f);
    co_await GameSeconds(0.05f);
  }
  co_await GameSeconds(0.25f);
}

void MergeBoard::AddToQueue(size_t place, MergeItemLevel level) {
  const float front = -float(config.totalRow) * cellDepth / 2 - queueDistance;
  queue[place] = MakeItem(level, Position() + Vec3{queuePlaces[place].x, 0, front});
  queue[place]->object->SetLocalScale(queuePlaces[place].scale);
  queue[place]->PopDown(2.5f, 0.2f);
}

void MergeBoard::ShowQueue(const std::array<MergeItemLevel, 3>& levels) {
  for (size_t i = 0; i < queue.size(); ++i) {
    if (queue[i] && queue[i]->ItemLevel() == levels[i]) continue;
    if (queue[i]) queue[i]->Destroy();
    AddToQueue(i, levels[i]);
  }
}

Routine MergeBoard::Play(const MergeRun::Steps& steps, MergeItemLevel nextInQueue, bool isDragged) {
  items[size_t(steps.front().node)] = queue[0];
  for (size_t i = 0; i + 1 < queue.size(); ++i) {
    queue[i] = queue[i + 1];
    const Vec3 place = queue[i]->object->LocalPosition();
    MoveLocal(queue[i], {queuePlaces[i].x, place.y, place.z}, 0.3f).Ease(Ease::OutBack);
    Scale(queue[i], queuePlaces[i].scale, 0.3f);
  }
  AddToQueue(queue.size() - 1, nextInQueue);
  for (const MergeRun::Step& step : steps) {
    if (step.combo == 0) {
      co_await Land(step, isDragged);
    } else {
      co_await Merge(step);
    }
  }
}

Routine MergeBoard::Land(const MergeRun::Step& step, bool isDragged) {
  const Ref<MergeItem> item = items[size_t(step.node)];
  StopTweens(item);
  const float seconds = isDragged ? 0.12f : 0.3f;
  Scale(item, 1, seconds);
  const Tween flight = item->CurveMove(GetSpawnPoint(step.node) - ground->Position(), isDragged ? 0 : 5.0f, seconds);
  co_await flight;
  item->Squeeze(0.34f);
  OpsSoundManager::Instance()->PlayGoToNodeSfx();
  OpsSoundManager::Instance()->MediumHapticTouch();
  Puff("dust", GetSpawnPoint(step.node), 0.34f);
  // The cell sinks under the item for a moment.
  const Ref<Model> tile = tiles[size_t(step.node)];
  const Vec3 rest = PlaceOf(step.node) - ground->Position();
  tile->object->SetLocalPosition(rest - Vec3{0, 0.35f, 0});
  MoveLocal(tile, rest, 0.25f).Ease(Ease::OutBack);
  onStep.Raise(step);
  co_await GameSeconds(0.1f);
}

Routine MergeBoard::Merge(const MergeRun::Step& step) {
  const Ref<MergeItem> main = items[size_t(step.node)];
  constexpr float seconds = 0.24f;
  for (const int other : step.others) {
    const Ref<MergeItem> item = std::exchange(items[size_t(other)], {});
    item->CurveMove(main->object->LocalPosition(), 2.5f, seconds).Ease(Ease::InQuad).Then([item] { item->Destroy(); });
    Scale(item, 0.6f, seconds);
  }
  co_await GameSeconds(seconds);
  main->SetLevel(step.level);
  main->Squeeze(0.42f);
  const Vec3 place = GetSpawnPoint(step.node);
  Puff("merge_ring", place, 0.9f + 0.1f * float(step.combo));
  // A longer chain throws more sparks, and farther.
  Puff("merge_sparks", place + Vec3{0, 1.5f, 0}, 0.9f + 0.15f * float(step.combo), 0.8f + 0.2f * float(step.combo));
  OpsSoundManager::Instance()->PlayMergeSfx(step.combo);
  OpsSoundManager::Instance()->MediumHapticTouch();
  if (step.combo > 1 || step.others.size() > 3) Shiver(0.12f * float(step.combo + int(step.others.size()) / 3));
  onStep.Raise(step);
  co_await GameSeconds(0.26f);
}

void MergeBoard::Shiver(float strength) {
  Animate(ground, 0, 1, 0.4f,
          [ground = ground, strength](float part) {
            const float left = strength * (1 - part);
            ground->object->SetLocalPosition({left * std::sin(part * 50), left * std::cos(part * 41) - left, 0});
          })
      .Ease(Ease::Linear)
      .Then([ground = ground] { ground->object->SetLocalPosition({}); });
}

void MergeBoard::RemoveItem(int node) {
  if (const Ref<MergeItem> item = std::exchange(items[size_t(node)], {}))
    Scale(item, 0, 0.25f).Ease(Ease::InBack).Then([item] { item->Destroy(); });
}

void MergeBoard::Clear() {
  const auto drop = [](auto& list) {
    for (Ref<MergeItem>& item : list) {
      if (item) std::exchange(item, {})->Destroy();
    }
  };
  drop(items);
  drop(queue);
  for (const Ref<Model>& tile : tiles) tile->Hide();
}

void MergeBoard::SetMarks(int finger, int only) {
  if (finger == highlighted && only == onlyNode) return;
  highlighted = finger, onlyNode = only;
  for (int node = 0; node < int(tiles.size()); ++node) {
    const bool isAsleep = only >= 0 && node != only;
    const Color tint = node == finger || node == only ? Theme::Get("yellow").WithAlpha(0.75f)
                       : isAsleep                     ? SolidModel::PaletteColor("trash4").WithAlpha(0.35f)
                                                      : Color{255, 255, 255, 0};
    tiles[size_t(node)]->SetTint(tint);
  }
}

bool MergeBoard::IsFrontAt(Vec2 pixel) const {
  if (!queue[0]) return false;
  const Vec2 distance = camera->ToScreen(queue[0]->Position() + Vec3{0, 1.2f, 0}) - pixel;
  return distance.Length() < 150 * Screen::Unit();
}

// The item is a little above the finger, so that one sees it.
void MergeBoard::MoveSelectedItem(Vec2 pixel) {
  if (!queue[0]) return;
  queue[0]->object->SetPosition(camera->ToGround(pixel, 1.5f) + Vec3{0, 0, 0.8f});
}

void MergeBoard::ResetItem() {
  if (!queue[0]) return;
  const float front = -float(config.totalRow) * cellDepth / 2 - queueDistance;
  MoveLocal(queue[0], {queuePlaces[0].x, 0, front}, 0.2f).Ease(Ease::OutBack);
}

}  // namespace GridMerge
