#include "minigame/NodeAndItemSelector.h"

namespace GridMerge {

NodeAndItemSelector::NodeAndItemSelector(Ref<MergeBoard> board, int count, int columns)
    : board(board), count(count), columns(columns) {
  CoverScreen();
}

void NodeAndItemSelector::OnCreate() {
  for (int node = 0; node < count; ++node) {
    marks.push_back(Create<Widget>());
    marks.back()->object->name = fmt::format("cell {} {}", node / columns + 1, node % columns + 1);
  }
  hand = Create<Image>("hand", Vec2{150, 150});
  hand->Hide();
  MoveLocal(hand, {18, 30, 0}, 0.4f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
}

void NodeAndItemSelector::Arrange() {
  const auto place = [&](Vec2 pixel, Vec2 wanted) {
    const Vec2 at = (pixel - Vec2{Area().x, Area().y}) / Zoom();
    return Rect{at.x - wanted.x / 2, at.y - wanted.y / 2, wanted.x, wanted.y};
  };
  for (int node = 0; node < count; ++node) marks[size_t(node)]->PlaceAt(place(board->ToScreen(node), {150, 120}));
  if (!pointed) return;
  const Vec2 tip = pointed->Area().Center();
  Rect at = place(tip, {150, 150});
  // The finger's tip is in the upper left of its picture.
  at.x += 40, at.y += 60;
  hand->PlaceAt(at);
}

void NodeAndItemSelector::PointAt(int node) {
  pointed = node < 0 ? Ref<Widget>() : marks[size_t(node)];
  hand->SetShown(node >= 0);
}

void NodeAndItemSelector::SpawnScoreLable(int node, const std::string& text, float size) {
  const Ref<Text> label = marks[size_t(node)]->Create<Text>(text, size, Theme::Get("text light"));
  label->Bold().Align(0.5f).Outline(7, Theme::Get("text")).At({0.5f, 0.5f}, {0, -70}, {400, 120});
  label->object->SetLocalScale(0.3f);
  Scale(label, 1, 0.2f).Ease(Ease::OutBack);
  MoveLocal(label, {0, -90, 0}, 0.9f).Ease(Ease::OutCubic);
  FadeAway(label, 0.35f).Delay(0.65f);
}

void NodeAndItemSelector::OnTouch(const Touch& touch) {
  const int node = board->NodeAt(touch.position);
  const bool isFree = node >= 0 && canSelect(node);
  if (touch.phase == Touch::Phase::Began) {
    isHolding = node < 0 && canSelect(-1) && board->IsFrontAt(touch.position);
    // A touch that begins on a free cell chooses it at once, and the rest of that touch does nothing.
    isUsedUp = isFree;
    if (isUsedUp) return OnNodeSelect.Raise(node, PlaceMentType::Tap);
  }
  if (isUsedUp) return;
  if (!touch.IsOver()) {
    if (isHolding) board->MoveSelectedItem(touch.position);
    return board->HighLight(isFree ? node : -1);
  }
  board->HighLight(-1);
  const bool isDragged = std::exchange(isHolding, false);
  if (touch.phase == Touch::Phase::Ended && isFree) {
    OnNodeSelect.Raise(node, isDragged ? PlaceMentType::Drag : PlaceMentType::Tap);
  } else if (isDragged) {
    board->ResetItem();
  }
}

}  // namespace GridMerge
