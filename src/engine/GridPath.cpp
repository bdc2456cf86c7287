#include "engine/GridPath.h"

#include <queue>

GridPath::GridPath(Vec3 corner, float cellSize, int columns, int rows)
    : corner(corner - Vec3{cellSize, 0, cellSize}),
      cellSize(cellSize),
      columns(columns + 2),
      rows(rows + 2),
      cells(size_t(columns + 2) * size_t(rows + 2)) {}

Vec3 GridPath::Middle(int cell) const {
  return corner + Vec3{(float(cell % columns) + 0.5f) * cellSize, 0, (float(cell / columns) + 0.5f) * cellSize};
}

int GridPath::CellAt(Vec3 point) const {
  const int column = int(std::floor((point.x - corner.x) / cellSize)),
            row = int(std::floor((point.z - corner.z) / cellSize));
  return column < 0 || row < 0 || column >= columns || row >= rows ? -1 : row * columns + column;
}

template <class Change>
void GridPath::ChangeCells(const GroundBox& box, Change change) {
  const float radius = box.Radius();
  const int left = std::max(1, int((box.center.x - radius - corner.x) / cellSize));
  const int top = std::max(1, int((box.center.z - radius - corner.z) / cellSize));
  const int right = std::min(columns - 2, int((box.center.x + radius - corner.x) / cellSize));
  const int bottom = std::min(rows - 2, int((box.center.z + radius - corner.z) / cellSize));
  for (int row = top; row <= bottom; ++row) {
    uint8_t* line = &cells[size_t(row) * size_t(columns)];
    for (int column = left; column <= right; ++column) {
      const Vec3 middle = corner + Vec3{(float(column) + 0.5f) * cellSize, 0, (float(row) + 0.5f) * cellSize};
      if (box.Contains(middle)) change(line[column]);
    }
  }
}

void GridPath::Open(const GroundBox& box, uint32_t kinds) {
  ChangeCells(box, [kinds](uint8_t& cell) { cell |= uint8_t(kinds); });
}
void GridPath::Close(const GroundBox& box, uint32_t kinds) {
  ChangeCells(box, [kinds](uint8_t& cell) { cell &= uint8_t(~kinds); });
}

void GridPath::CloseIslands(Vec3 mainland, uint32_t kind) {
  std::vector<char> isReached(cells.size());
  std::vector<int> next{std::max(0, NearestOpen(mainland, kind))};
  while (!next.empty()) {
    const int cell = next.back();
    next.pop_back();
    if (!(cells[size_t(cell)] & kind) || std::exchange(isReached[size_t(cell)], true)) continue;
    for (const int step : {-columns, -1, 1, columns}) next.push_back(cell + step);
  }
  for (size_t i = 0; i < cells.size(); ++i) {
    if (!isReached[i]) cells[i] &= uint8_t(~kind);
  }
}

bool GridPath::IsOpen(Vec3 point, uint32_t kinds) const {
  const int cell = CellAt(point);
  return cell >= 0 && cells[size_t(cell)] & kinds;
}

int GridPath::NearestOpen(Vec3 point, uint32_t kinds) const {
  if (IsOpen(point, kinds)) return CellAt(point);
  int nearest = -1;
  float best = 1e30f;
  // Looks row by row away from the point, until no cell farther on can be nearer.
  const int middle = std::clamp(int((point.z - corner.z) / cellSize), 0, rows - 1);
  for (int away = 0; away < rows && (float(away) - 0.5f) * cellSize < best; ++away) {
    for (const int row : {middle - away, middle + away}) {
      if (row < 0 || row >= rows) continue;
      for (int cell = row * columns; cell < (row + 1) * columns; ++cell) {
        if (!(cells[size_t(cell)] & kinds)) continue;
        const Vec3 way = Middle(cell) - point;
        const float distance = std::hypot(way.x, way.z);
        if (distance < best) best = distance, nearest = cell;
      }
    }
  }
  return nearest;
}

bool GridPath::SeesStraight(Vec3 from, Vec3 to, uint32_t kinds) const {
  const Vec3 way = to - from;
  const int steps = int(way.Length() / (cellSize * 0.25f)) + 1;
  for (int i = 0; i <= steps; ++i) {
    if (!IsOpen(from + way * (float(i) / float(steps)), kinds)) return false;
  }
  return true;
}

std::vector<Vec3> GridPath::FindPath(Vec3 from, Vec3 to, uint32_t kinds) const {
  const int start = NearestOpen(from, kinds), end = NearestOpen(to, kinds);
  if (start < 0 || end < 0) return {};

  struct Reached {
    float length = 1e30f;
    int before = -1;
  };
  // Kept from search to search. Each sees only a small part of the ground, so the next one just clears that.
  static thread_local std::vector<Reached> reached;
  static thread_local std::vector<int> seen;
  for (const int cell : seen) reached[size_t(cell)] = {};
  seen = {start};
  reached.resize(std::max(reached.size(), cells.size()));
  // The cells to go on from, the most promising first.
  using Open = std::pair<float, int>;
  std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
  const auto rest = [&](int cell) {
    const int dx = std::abs(cell % columns - end % columns), dz = std::abs(cell / columns - end / columns);
    // The rest of the way is reckoned longer than it is: so a search through a town with many equal ways ends six times
    // sooner, even if the way that it finds is sometimes a little longer.
    return 1.3f * (float(std::max(dx, dz)) + 0.41421f * float(std::min(dx, dz)));
  };
  reached[size_t(start)].length = 0;
  open.push({rest(start), start});
  while (!open.empty() && open.top().second != end) {
    const int cell = open.top().second;
    open.pop();
    // From now on this cell is done: to come back to it would take twice as long and hardly ever shorten a way.
    const float length = std::exchange(reached[size_t(cell)].length, -1.0f);
    if (length < 0) continue;
    const auto isOpen = [&](int step) { return cells[size_t(cell + step)] & kinds; };
    for (const int down : {-columns, 0, columns}) {
      for (const int across : {-1, 0, 1}) {
        const int nextCell = cell + down + across;
        Reached& next = reached[size_t(nextCell)];
        const float total = length + (down && across ? 1.41421f : 1);
        // A diagonal step mustn't cut a closed corner.
        if (total >= next.length || !isOpen(down + across) || !isOpen(down) || !isOpen(across)) continue;
        if (next.before < 0) seen.push_back(nextCell);
        next = {total, cell};
        open.push({total + rest(nextCell), nextCell});
      }
    }
  }
  if (open.empty()) return {};

  std::vector<Vec3> way;
  if (CellAt(to) == end) way.push_back(to);
  // The way only needs points where it turns.
  for (int cell = end, step = 0; cell >= 0; cell = reached[size_t(cell)].before) {
    const int next = reached[size_t(cell)].before - cell;
    if (next != step) way.push_back(Middle(cell));
    step = next;
  }
  way.push_back(from);
  std::reverse(way.begin(), way.end());

  // Leaves out points: from each one the way goes straight on to the last one in sight.
  std::vector<Vec3> straight{way.front()};
  for (size_t i = 0; i + 1 < way.size();) {
    size_t next = i + 1;
    while (next + 1 < way.size() && SeesStraight(way[i], way[next + 1], kinds)) ++next;
    straight.push_back(way[next]);
    i = next;
  }
  return straight;
}
