#pragma once

#include "engine/Camera.h"
#include "engine/Model.h"
#include "minigame/MergeRun.h"

namespace GridMerge {

// An item of the board as the player sees it: it flies, lands heavily, and turns into the next higher one.
class MergeItem : public Component {
 public:
  explicit MergeItem(MergeItemLevel level) : level(level) {}
  void OnCreate() override;
  MergeItemLevel ItemLevel() const { return level; }
  void SetLevel(MergeItemLevel next);

  // Flies in an arc of that height to a place relative to its parent.
  Tween CurveMove(Vec3 to, float height, float seconds);
  // Gives way under its own weight and springs back.
  void Squeeze(float strength);
  void PopDown(float height, float seconds);

  static std::string ModelOf(MergeItemLevel level) { return fmt::format("merge_{}", int(level)); }

 private:
  MergeItemLevel level;
  Ref<Model> look;
  Tween spring;
};

// The board as it stands in its meadow, with the queue before it. It only shows what happened; the rules are
// MergeRun's.
class MergeBoard : public Component {
 public:
  explicit MergeBoard(const MergeConfig& config) : config(config) {}
  void OnCreate() override;
  void OnFrame() override { FitIntoWindow(); }

  // The free room at each of its sides in a wide window, in units: how far its middle is from the window's, and how
  // wide it is. None in a narrow window, where everything stands above and below the board.
  struct Side {
    float middle, width;
  };
  std::optional<Side> RoomBeside() const;

  Vec3 PlaceOf(int node) const;
  // Where an item rests on the cell.
  Vec3 GetSpawnPoint(int node) const;
  // The cell at that pixel; -1 beside the board.
  int NodeAt(Vec2 pixel) const;
  Vec2 ToScreen(int node) const { return camera->ToScreen(PlaceOf(node)); }

  // Shows the cells; new ones come up in a wave. Of the locked cells only the next one to open is shown, or none.
  void ShowNodes(const MergeGrid& grid, bool withLocked);
  // Fill drops the items with which a new run begins, SetOldGridSequence those of a saved one. Both only refer to what
  // they are given: the caller keeps it until they are over.
  Routine Fill(const MergeRun::Steps& steps);
  Routine SetOldGridSequence(const MergeGrid& grid);
  void ShowQueue(const std::array<MergeItemLevel, 3>& queue);
  // Shows a drop and all that came of it. The item flies from the queue, or slides from where the finger left it.
  Routine Play(const MergeRun::Steps& steps, MergeItemLevel nextInQueue, bool isDragged);
  void RemoveItem(int node);
  // Removes all items and hides the cells.
  void Clear();

  // Marks the cell under the finger; -1 for none.
  void HighLight(int node) { SetMarks(node, onlyNode); }
  // All cells but this one look as if they were asleep; -1 wakes them.
  void SetInteractable(int node) { SetMarks(highlighted, node); }
  // The next item of the queue: whether the finger is on it, how it follows the finger, and how it goes back.
  bool IsFrontAt(Vec2 pixel) const;
  void MoveSelectedItem(Vec2 pixel);
  void ResetItem();

  // Raised when the player sees the step happen: then the numbers change, and points rise from the cell.
  Event<MergeRun::Step> onStep;

 private:
  void FitIntoWindow();
  float Width() const;
  Ref<MergeItem> MakeItem(MergeItemLevel level, Vec3 at);
  void AddToQueue(size_t place, MergeItemLevel level);
  Routine Land(const MergeRun::Step& step, bool isDragged);
  Routine Merge(const MergeRun::Step& step);
  void Shiver(float strength);
  void SetMarks(int finger, int only);

  const MergeConfig& config;
  Ref<Camera> camera;
  // All that shakes when many items merge.
  Ref<Component> ground;
  std::vector<Ref<Model>> tiles;
  std::vector<Ref<MergeItem>> items;
  std::array<Ref<MergeItem>, 3> queue;
  int highlighted = -1, onlyNode = -1;
};

}  // namespace GridMerge
