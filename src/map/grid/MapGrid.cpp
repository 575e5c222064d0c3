/*
 * Finds a way between two tiles by A* within a window of the map. GenerateMap must come first: it
 * lays out the nodes row after row, so that Find can compute a tile's place instead of searching.
 * UpdateNodeState then marks obstacles, and FindPath leaves its result in path as pointers into
 * nodes, which hold until the next GenerateMap. estimateType decides how distance is measured and
 * whether diagonal steps are allowed.
 */
#include "map/grid/MapGrid.h"

#include <algorithm>
#include <cmath>
#include <queue>

#include "Code/Framework/log/Debug.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;

void MapGrid::GenerateMap(GridRange tiles) {
  window = {glm::max(tiles.min, Vector2Int(0)),
            glm::min(tiles.max, Vector2Int(MapConfig::MAP_ROWS - 1, MapConfig::MAP_COLS - 1))};
  path.clear();
  nodes.clear();
  for (int32_t x = window.min.x; x <= window.max.x; x++) {
    for (int32_t z = window.min.y; z <= window.max.y; z++)
      nodes.push_back({.pos = {x, z}, .index = MapUtils::GetIndexFromGrid(x, z)});
  }
}

Node* MapGrid::Find(Vector2Int cell) {
  if (cell.x < window.min.x || cell.y < window.min.y || cell.x > window.max.x || cell.y > window.max.y)
    return nullptr;
  size_t columns = window.max.y - window.min.y + 1;
  // In a window from (10, 20) to (12, 24) a row has 5 tiles, so (11, 22) is at 1 * 5 + 2 = 7.
  size_t place = (cell.x - window.min.x) * columns + (cell.y - window.min.y);
  return place < nodes.size() ? &nodes[place] : nullptr;
}

void MapGrid::UpdateNodeState(int32_t index, bool isObstacle) {
  if (Node* node = Find(MapUtils::GetGridFromIndex(index))) node->isObstacle = isObstacle;
}

// For 3 tiles one way and 4 the other, Manhattan gives 7 and Diagonal 10 * 1 + 14 * 3 = 52.
int32_t MapGrid::GetDistance(const Node& a, const Node& b) const {
  Vector2Int way = glm::abs(a.pos - b.pos);
  switch (estimateType) {
    case EstimateType::Manhattan:
      return way.x + way.y;
    case EstimateType::Euclidian:
      return static_cast<int32_t>(std::sqrt(float(way.x * way.x + way.y * way.y)));
    case EstimateType::Diagonal:
      return 10 * std::abs(way.x - way.y) + 14 * std::min(way.x, way.y);
  }
  return 0;
}

template <class Visit>
void MapGrid::VisitNeighbors(const Node& node, Visit visit) {
  bool goesDiagonally = estimateType != EstimateType::Manhattan;
  for (int32_t x = -1; x <= 1; x++) {
    for (int32_t z = -1; z <= 1; z++) {
      if ((x == 0 && z == 0) || (x != 0 && z != 0 && !goesDiagonally)) continue;
      Node* neighbor = Find(node.pos + Vector2Int(x, z));
      if (neighbor && !neighbor->isObstacle) visit(*neighbor, x != 0 && z != 0);
    }
  }
}

std::vector<Node*> MapGrid::GetNeighbors(const Node& node) {
  std::vector<Node*> neighbors;
  VisitNeighbors(node, [&](Node& neighbor, bool) { neighbors.push_back(&neighbor); });
  return neighbors;
}

void MapGrid::FindPath(Vector2Int start, Vector2Int end) {
  // Cleared first, so that path is empty when a tile is outside the window, both are the same or
  // no way exists.
  path.clear();
  Node *startNode = Find(start), *endNode = Find(end);
  if (!startNode) {
    Debug::LogError("not find index={0},startNode={1}", MapUtils::GetIndexFromGrid(start),
                    MapUtils::GetFormatStrByPos(start.x, start.y));
  }
  if (!endNode) {
    Debug::LogError("not find index={0},endNode={1}", MapUtils::GetIndexFromGrid(end),
                    MapUtils::GetFormatStrByPos(end.x, end.y));
  }
  if (!startNode || !endNode || startNode == endNode) return;
  // A parent marks a node as reached, so those of the last search must go.
  for (Node& node : nodes) {
    node.parent = nullptr;
    node.gCost = node.hCost = 0;
  }

  // The node to go on from has the lowest cost; of equal ones the nearest to the end, then the one found
  // first.
  struct Open {
    int32_t fCost, hCost, order;
    Node* node;
    // Turned round, because a priority_queue hands out its greatest element: cost 40 must count as
    // greater than 50.
    bool operator<(const Open& other) const {
      return std::tie(fCost, hCost, order) > std::tie(other.fCost, other.hCost, other.order);
    }
  };
  std::priority_queue<Open> open;
  int32_t found = 0;
  const int32_t step = GetDistance({.pos = {0, 0}}, {.pos = {1, 0}});
  const int32_t diagonalStep = GetDistance({.pos = {0, 0}}, {.pos = {1, 1}});
  open.push({0, 0, found++, startNode});
  while (!open.empty()) {
    auto [fCost, hCost, order, node] = open.top();
    open.pop();
    // The search doesn't stop when the end is first reached: a cheaper way may turn up while it
    // waits in the queue.
    if (node == endNode) break;
    // A cheaper way to it was found after this one, and has been followed.
    if (node != startNode && fCost > node->FCost()) continue;
    VisitNeighbors(*node, [&, from = node](Node& neighbor, bool isDiagonal) {
      int32_t cost = from->gCost + (isDiagonal ? diagonalStep : step);
      // The start has no parent and would pass for unreached. For other nodes the parent is tested
      // before gCost, which is 0 until they are reached and would turn down every way.
      if (&neighbor == startNode || (neighbor.parent && cost >= neighbor.gCost)) return;
      neighbor.gCost = cost;
      neighbor.hCost = GetDistance(neighbor, *endNode);
      neighbor.parent = from;
      open.push({neighbor.FCost(), neighbor.hCost, found++, &neighbor});
    });
  }
  if (!endNode->parent) return;
  // The start is left out and the end included: from A over B to C this collects C, B, which is
  // then reversed.
  for (Node* node = endNode; node != startNode; node = node->parent) path.push_back(node);
  std::reverse(path.begin(), path.end());
}

}  // namespace HotFix_Project
