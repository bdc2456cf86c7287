#pragma once

#include "engine/GroundBox.h"

// Ground on which walkers and boats find their way: cells of one size, each open to some kinds of traffic, which are
// the lower eight bits of a mask. Everything is closed until something opens it.
class GridPath {
 public:
  GridPath(Vec3 corner, float cellSize, int columns, int rows);

  // Every cell whose middle lies in the box.
  void Open(const GroundBox& box, uint32_t kinds);
  void Close(const GroundBox& box, uint32_t kinds = ~0u);
  // Closes all ground that this kind can't reach from the mainland: looking for a way there would take a search of
  // everything.
  void CloseIslands(Vec3 mainland, uint32_t kind);
  bool IsOpen(Vec3 point, uint32_t kinds) const;

  // A short way, if not always the shortest, in straight pieces over cells that are open to any of the kinds; nothing
  // when there is none. Who stands on closed ground first goes to the nearest open cell.
  std::vector<Vec3> FindPath(Vec3 from, Vec3 to, uint32_t kinds) const;

 private:
  template <class Change>
  void ChangeCells(const GroundBox& box, Change change);
  int CellAt(Vec3 point) const;
  int NearestOpen(Vec3 point, uint32_t kinds) const;
  Vec3 Middle(int cell) const;
  bool SeesStraight(Vec3 from, Vec3 to, uint32_t kinds) const;

  Vec3 corner;
  float cellSize;
  // A closed border lies round the ground, so that a search needn't ask where it ends.
  int columns, rows;
  std::vector<uint8_t> cells;
};
