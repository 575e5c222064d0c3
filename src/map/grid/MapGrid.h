// Finds ways over the tiles around a place on the map. It is a component of the map's camera object; whoever
// asks marks the tiles that can't be entered, and reads `path` afterwards.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "map/grid/MapConfig.h"

namespace HotFix_Project {

// A tile as the search sees it.
struct Node {
  Node* parent = nullptr;  // where the best known way comes from
  Engine::Vector2Int pos{0};
  int32_t index = 0;
  int32_t gCost = 0;  // of the best known way from the start
  int32_t hCost = 0;  // estimated, to the end
  bool isObstacle = false;

  int32_t FCost() const { return gCost + hCost; }
};

// How a distance is estimated. With Manhattan, steps go along the four sides only.
enum class EstimateType : int32_t { Manhattan, Euclidian, Diagonal };

class MapGrid : public Engine::Component {
 public:
  EstimateType estimateType = EstimateType::Manhattan;
  std::vector<Node*> path;  // of the last search: from the first step to the end, or empty

  // From 14 tiles before the middle to 15 behind it. A new window takes the place of the old one.
  void GenerateMap(int32_t x, int32_t y) { GenerateMap({{x - 14, y - 14}, {x + 15, y + 15}}); }
  void GenerateMap(GridRange tiles);
  void UpdateNodeState(int32_t index, bool isObstacle);

  // Leaves the path empty when there is none.
  void FindPath(Engine::Vector2Int start, Engine::Vector2Int end);

  int32_t GetDistance(const Node& a, const Node& b) const;
  std::vector<Node*> GetNeighbors(const Node& node);
  Node* Find(Engine::Vector2Int cell);  // none outside the window

 private:
  template <class Visit>
  void VisitNeighbors(const Node& node, Visit visit);

  GridRange window{{0, 0}, {-1, -1}};
  std::vector<Node> nodes;  // of the window, row by row
};

}  // namespace HotFix_Project
