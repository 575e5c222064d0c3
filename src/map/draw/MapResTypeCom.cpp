/*
 * Names the kinds of region and turns a box collider into a polygon on the ground that points can
 * be tested against. RefreshPloygon has to run first, since an empty polygon contains no point,
 * and again after the object has moved, because the corners are stored in world coordinates.
 */
#include "map/draw/MapResTypeCom.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using namespace Engine;

namespace {
constexpr const char* names[] = {"Forest", "Lake",    "Mountain",      "Hill",
                                 "Cave",   "Village", "TreasureChest", "GoldMine"};
// This compares only the counts; the order must follow MapResType by hand, as the number is the
// index.
static_assert(std::size(names) == mapResNames.size());
}  // namespace

const char* NameOf(MapResType type) {
  // A negative number becomes a huge one here, so the single comparison below catches both ends.
  auto number = static_cast<size_t>(type);
  return number < std::size(names) ? names[number] : "";
}

bool IsResourcePoint(MapResType type) {
  return type == MapResType::Cave || type == MapResType::Village || type == MapResType::GoldMine;
}

void MapResTypeCom::Describe(Fields& fields) {
  fields("type", type, mapResNames);
  fields("boxCollider", boxCollider);
}

std::vector<Vector3> MapResTypeCom::GetBoxColliderVertexPositions(const BoxCollider& box) {
  // Around the bottom, then around the top.
  constexpr Vector2 corners[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  std::vector<Vector3> positions;
  for (float height : {-1.0f, 1.0f})
    for (Vector2 corner : corners)
      positions.push_back(
          box.object.PointToWorld(box.center + box.size / 2.0f * Vector3(corner.x, height, corner.y)));
  return positions;
}

void MapResTypeCom::RefreshPloygon() {
  if (!boxCollider) boxCollider = object.Get<BoxCollider>();
  if (!boxCollider) return;
  std::vector<Vector3> corners = GetBoxColliderVertexPositions(*boxCollider);
  ploygon.clear();
  // The first four corners are the bottom ones, already in order around the box, as the edges of
  // the polygon need them.
  for (size_t i = 0; i < 4; i++) ploygon.emplace_back(corners[i].x, corners[i].z);
  boxCollider->SetEnabled(false);
}

bool MapResTypeCom::IsPointInPolygon(Vector2 p, const std::vector<Vector2>& vertexs) {
  bool isInside = false;
  for (size_t i = 0; i < vertexs.size(); i++) {
    Vector2 a = vertexs[i], b = vertexs[(i + 1) % vertexs.size()];
    // Only edges that pass the height of p count, which also keeps level edges out of the division
    // below. In a square from (0, 0) to (2, 2), the point (1, 1) has one such edge to its right
    // and is inside; (-1, 1) has two and is outside.
    if ((p.y >= a.y) == (p.y >= b.y)) continue;
    if (p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
  }
  return isInside;
}

}  // namespace HotFix_Project
