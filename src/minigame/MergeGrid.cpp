#include "minigame/MergeGrid.h"

namespace GridMerge {

MergeGrid::MergeGrid(const MergeConfig& config)
    : columns(config.totalColumn), nodes(size_t(config.totalRow * config.totalColumn)) {
  for (const PlacedItem& place : config.rvNodes) {
    rvNodeList.push_back(config.NodeOf(place));
    nodes[size_t(rvNodeList.back())].state = NodeState::RV;
  }
  for (const PlacedItem& place : config.disabledNodes) nodes[size_t(config.NodeOf(place))].state = NodeState::Disable;
}

bool MergeGrid::IsGameOver() const {
  return std::ranges::none_of(nodes, [](const MergeGridNode& node) { return node.IsFree(); });
}

std::vector<int> MergeGrid::RemoveItems(int count, Random& random) {
  std::vector<int> filled;
  for (int node = 0; node < Count(); ++node) {
    if (!At(node).IsEmpty()) filled.push_back(node);
  }
  random.Shuffle(filled);
  filled.resize(std::min(filled.size(), size_t(std::max(0, count))));
  for (const int node : filled) nodes[size_t(node)].item = MergeItemLevel::None;
  return filled;
}

std::vector<int> MergeGrid::GetConnectedSameLevel(int start, MergeItemLevel level) const {
  std::vector<int> group{start};
  const auto tryAdd = [&](int node) {
    const MergeGridNode& next = At(node);
    if (next.state == NodeState::Available && next.item == level && std::ranges::find(group, node) == group.end())
      group.push_back(node);
  };
  for (size_t i = 0; i < group.size(); ++i) {
    const int node = group[i], column = node % columns;
    if (node + columns < Count()) tryAdd(node + columns);
    if (node >= columns) tryAdd(node - columns);
    if (column + 1 < columns) tryAdd(node + 1);
    if (column > 0) tryAdd(node - 1);
  }
  return group;
}

static constexpr size_t leastGroup = 3;

bool MergeGrid::WouldCauseMerge(int node, MergeItemLevel level) const {
  return At(node).IsFree() && GetConnectedSameLevel(node, level).size() >= leastGroup;
}

std::optional<MergeGrid::Merge> MergeGrid::MergeAt(int node) {
  MergeItemLevel& item = nodes[size_t(node)].item;
  std::vector<int> group = GetConnectedSameLevel(node, item);
  if (group.size() < leastGroup) return {};
  group.erase(group.begin());
  for (const int other : group) nodes[size_t(other)].item = MergeItemLevel::None;
  const MergeItemLevel before = item;
  item = MergeItemLevel(std::min(int(item) + 1, topLevel));
  return Merge{before, item, std::move(group)};
}

int MergeGrid::LockedNodeOnOffer() const {
  return rvNodeCounter < int(rvNodeList.size()) ? rvNodeList[size_t(rvNodeCounter)] : -1;
}

void MergeGrid::UnlockNode() {
  if (LockedNodeOnOffer() < 0) return;
  nodes[size_t(LockedNodeOnOffer())].state = NodeState::Available;
  ++rvNodeCounter;
}

std::vector<std::vector<MergeItemLevel>> MergeGrid::GetItemsOfGrid() const {
  std::vector<std::vector<MergeItemLevel>> rows(nodes.size() / size_t(columns));
  for (size_t i = 0; i < nodes.size(); ++i) rows[i / size_t(columns)].push_back(nodes[i].item);
  return rows;
}

std::vector<NodeState> MergeGrid::GetRvNodeStateList() const {
  std::vector<NodeState> states;
  for (const int node : rvNodeList) states.push_back(At(node).state);
  return states;
}

void MergeGrid::LoadOldGrid(const std::vector<std::vector<MergeItemLevel>>& items, const std::vector<NodeState>& states,
                            int openedCount) {
  const auto hasColumns = [&](const auto& row) { return row.size() == size_t(columns); };
  if (items.size() * size_t(columns) != nodes.size() || !std::ranges::all_of(items, hasColumns))
    throw WrongValue("the board has another size");
  if (states.size() != rvNodeList.size() || openedCount < 0 || openedCount > int(states.size()))
    throw WrongValue("the board has other locked cells");
  MergeGrid next = *this;
  while (next.rvNodeCounter < openedCount) next.UnlockNode();
  if (next.GetRvNodeStateList() != states) throw WrongValue("its locked cells weren't opened one after the other");
  for (size_t i = 0; i < nodes.size(); ++i) {
    MergeGridNode& node = next.nodes[i];
    node.item = items[i / size_t(columns)][i % size_t(columns)];
    if (int(node.item) < 0 || int(node.item) > topLevel) throw WrongValue("an item of no known level");
    if (!node.IsEmpty() && node.state != NodeState::Available) throw WrongValue("an item on a locked cell");
  }
  *this = std::move(next);
}

MergeItemLevel GetRandomLevel(Random& random, MergeItemLevel unlocked) {
  const bool hasBins = unlocked == MergeItemLevel::Level4;
  const int roll = random.Int(0, 100);
  if (roll < (hasBins ? 60 : 65)) return MergeItemLevel::Level1;
  if (roll < (hasBins ? 85 : 90)) return MergeItemLevel::Level2;
  return hasBins && roll >= 95 ? MergeItemLevel::Level4 : MergeItemLevel::Level3;
}

}  // namespace GridMerge
