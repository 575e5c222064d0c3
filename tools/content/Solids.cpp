/*
 * Finds where rays meet the shapes of a model, and the colour there. The constructor gives each
 * shape its inverse transform, bounds and sides, sets dabs of paint apart and lets Divide sort the
 * rest into a tree of boxes. Cast walks the tree and leaves the exact meeting to Meet, which works
 * in the shape's own space, from y = 0 to y = 1. A hit names its shape by the place in `solids`
 * after that sorting, not in the recipe; CastOn, ColorAt and PlaceAt expect the same number.
 */
#include "tools/content/Solids.h"

#include <algorithm>
#include <array>

namespace Content {

using namespace Engine;

namespace {

constexpr float nothing = 1e-6f;
constexpr float bevel = 0.014f;  // edges of boxes are that much rounded

// Multiplies by the transposed inverse, which keeps a normal perpendicular to its surface where
// the shape is stretched unevenly: at twice the width, (1, 1, 0) turns towards (0.5, 1, 0).
Vector3 Outward(const std::array<Vector3, 3>& rows, Vector3 normal) {
  return glm::normalize(rows[0] * normal.x + rows[1] * normal.y + rows[2] * normal.z);
}

}  // namespace

Solids::Solids(std::vector<ModelShape> shapes) {
  for (size_t i = 0; i < shapes.size(); i++) {
    Solid solid{std::move(shapes[i]), i};
    const ModelShape& own = solid.shape;
    const Matrix inward = glm::inverse(own.place);
    for (int k = 0; k < 3; k++)
      solid.rows[static_cast<size_t>(k)] = {inward[0][k], inward[1][k], inward[2][k]};
    solid.shift = inward[3];
    const float widest = std::max(1.0f, own.top) / 2;
    for (int k = 0; k < 8; k++) {
      Vector3 corner((k & 1 ? 1 : -1) * widest, k >> 1 & 1, (k & 4 ? 1 : -1) * widest);
      corner = TransformPoint(own.place, corner);
      solid.low = glm::min(solid.low, corner);
      solid.high = glm::max(solid.high, corner);
    }
    if (own.kind == ModelShape::Kind::Dab) {
      dabs.push_back(std::move(solid));
      continue;
    }
    if (own.kind == ModelShape::Kind::Box) {
      const Vector2 wide(0.5f, 0.5f * own.top), deep(0.5f, 0.5f * own.top * own.ridge);
      solid.sides = {{{1, 0, 0}, wide}, {{-1, 0, 0}, wide}, {{0, 0, 1}, deep}, {{0, 0, -1}, deep}};
    } else if (!own.IsSmooth()) {
      // Corners lie 0.5 from the axis, so the middle of a side is nearer: with 6 sides, cos(30°) /
      // 2 = 0.433.
      const float step = 2 * glm::pi<float>() / static_cast<float>(own.sides), near = std::cos(step / 2) / 2;
      for (int k = 0; k < own.sides; k++)
        solid.sides.push_back(
            {{std::sin(step * static_cast<float>(k)), 0, std::cos(step * static_cast<float>(k))},
             {near, near * own.top}});
    }
    solids.push_back(std::move(solid));
  }
  for (Solid& solid : solids)
    for (size_t i = 0; i < dabs.size(); i++) {
      const bool isBeside = glm::any(glm::lessThan(solid.high, dabs[i].low)) ||
                            glm::any(glm::greaterThan(solid.low, dabs[i].high));
      if (dabs[i].number > solid.number && !isBeside) solid.dabs.push_back(i);
    }
  if (!solids.empty()) Divide(0, static_cast<int>(solids.size()));
}

// Returns a number and not a reference, since branches may move when more are added. Each half is
// a run of neighbours in `solids`: 5 become 2 and 3, then 3 become 1 and 2.
int Solids::Divide(int first, int count) {
  const int self = static_cast<int>(branches.size());
  Vector3 low(INFINITY), high(-INFINITY);
  auto begin = solids.begin() + first, end = begin + count;
  for (auto solid = begin; solid != end; solid++) {
    low = glm::min(low, solid->low);
    high = glm::max(high, solid->high);
  }
  branches.push_back({low, high, first, count});
  if (count <= 2) return self;
  const Vector3 size = high - low;
  const int axis = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
  std::nth_element(begin, begin + count / 2, end, [axis](const Solid& a, const Solid& b) {
    return a.low[axis] + a.high[axis] < b.low[axis] + b.high[axis];
  });
  const int left = Divide(first, count / 2), right = Divide(first + count / 2, count - count / 2);
  branches[static_cast<size_t>(self)].left = left;
  branches[static_cast<size_t>(self)].right = right;
  return self;
}

// `way` is not normalized, so a distance in the shape's space is the same number outside it and
// can be compared between shapes. `hit.distance` is the limit on entry, and `hit` changes only
// when something nearer is met.
bool Solids::Meet(const Solid& solid, Vector3 from, Vector3 direction, Hit& hit) {
  const Vector3 start = solid.PointIn(from), way = solid.WayIn(direction);
  // The least distance keeps a ray that starts on a surface from meeting it at once.
  auto isNearer = [&](float distance) { return distance > 1e-4f && distance < hit.distance; };
  auto take = [&](float distance, Vector3 normal) {
    hit.distance = distance;
    hit.normal = Outward(solid.rows, normal);
    return true;
  };
  if (solid.shape.kind == ModelShape::Kind::Ball) {
    const Vector3 middle = start - Vector3(0, 0.5f, 0);
    const float a = glm::dot(way, way), b = glm::dot(middle, way), c = glm::dot(middle, middle) - 0.25f;
    // With b halved, the roots are (-b ± sqrt(root)) / a: from 2 away straight at the middle, b =
    // -2 and c = 3.75 give 1.5 and 2.5. The farther one counts where the ray starts inside.
    const float root = b * b - a * c;
    if (root < 0) return false;
    for (float distance : {(-b - std::sqrt(root)) / a, (-b + std::sqrt(root)) / a})
      if (isNearer(distance)) return take(distance, middle + way * distance);
    return false;
  }
  if (solid.shape.IsSmooth()) {
    // Its radius is 0.5 at the foot and changes by `slope` on the way to the top.
    const float slope = (solid.shape.top - 1) / 2, radius = 0.5f + slope * start.y;
    // Solves for where the distance from the axis equals the radius at that height. With top = 0.5
    // the slope is -0.25. A ray steeper than the mantle makes `a` negative, which swaps the order
    // of the roots, so `offer` has to compare them all.
    const float a = way.x * way.x + way.z * way.z - slope * slope * way.y * way.y,
                b = start.x * way.x + start.z * way.z - slope * way.y * radius,
                c = start.x * start.x + start.z * start.z - radius * radius;
    float nearest = INFINITY;
    Vector3 normal(0);
    auto offer = [&](float distance, Vector3 toOutside) {
      if (isNearer(distance) && distance < nearest) nearest = distance, normal = toOutside;
    };
    if (float root = b * b - a * c; root >= 0 && std::abs(a) > nothing)
      for (float distance : {(-b - std::sqrt(root)) / a, (-b + std::sqrt(root)) / a}) {
        Vector3 point = start + way * distance;
        float width = 0.5f + slope * point.y;
        if (point.y >= 0 && point.y <= 1 && width >= 0) offer(distance, {point.x, -slope * width, point.z});
      }
    if (std::abs(way.y) > nothing)
      for (float height : {0.0f, 1.0f}) {
        float distance = (height - start.y) / way.y, width = 0.5f + slope * height;
        Vector3 point = start + way * distance;
        if (point.x * point.x + point.z * point.z <= width * width) offer(distance, {0, height * 2 - 1, 0});
      }
    return nearest < INFINITY && take(nearest, normal);
  }
  // Within all of its sides.
  std::array<std::pair<Vector3, float>, 8> planes;
  size_t count = 0;
  // A side leans by the difference of its two distances: from 0.5 to 0.25, x + 0.25 y may not
  // exceed 0.5, which leaves 0.25 for x at the top. The array has room for 6 sides besides top and
  // foot.
  for (const auto& [normal, wide] : solid.sides)
    planes[count++] = {normal + Vector3(0, wide.x - wide.y, 0), wide.x};
  planes[count++] = {{0, 1, 0}, 1.0f};
  planes[count++] = {{0, -1, 0}, 0.0f};
  float enter = -INFINITY, leave = INFINITY;
  size_t entered = 0, left = 0;
  for (size_t i = 0; i < count; i++) {
    const float speed = glm::dot(planes[i].first, way),
                gap = planes[i].second - glm::dot(planes[i].first, start);
    if (std::abs(speed) < 1e-9f) {
      if (gap < 0) return false;
      continue;
    }
    const float distance = gap / speed;
    // The ray is inside from the last plane it enters through to the first it leaves by.
    if (speed < 0 && distance > enter) enter = distance, entered = i;
    if (speed > 0 && distance < leave) leave = distance, left = i;
  }
  if (enter > leave) return false;
  const bool isOutside = isNearer(enter);
  if (!isOutside && !isNearer(leave)) return false;
  const float distance = isOutside ? enter : leave;
  const size_t met = isOutside ? entered : left;
  const Vector3 point = start + way * distance;
  Vector3 normal = Outward(solid.rows, planes[met].first);
  for (size_t i = 0; i < count; i++) {
    if (i == met) continue;
    const Vector3& own = planes[i].first;
    Vector3 other = solid.rows[0] * own.x + solid.rows[1] * own.y + solid.rows[2] * own.z;
    // Only the normal bends near an edge, not the surface. Dividing by the length turns the gap
    // into a distance in the model, so the bevel is equally wide on stretched boxes; at 0.007,
    // halfway, the other side has a weight of 0.4.
    float away = (planes[i].second - glm::dot(planes[i].first, point)) / glm::length(other);
    if (away < bevel) normal += glm::normalize(other) * (0.8f * (1 - away / bevel));
  }
  hit.distance = distance;
  hit.normal = glm::normalize(normal);
  return true;
}

Solids::Hit Solids::Cast(Vector3 from, Vector3 direction, float reach) const {
  Hit hit;
  hit.distance = reach;
  if (branches.empty()) return hit;
  const Vector3 inverse = 1.0f / direction;
  // Each step takes one and adds at most two, so the pile grows by at most one for each level; as
  // Divide halves the solids, 64 are enough.
  std::array<int, 64> waiting;
  size_t count = 0;
  waiting[count++] = 0;
  while (count > 0) {
    const Branch& branch = branches[static_cast<size_t>(waiting[--count])];
    const Vector3 a = (branch.low - from) * inverse, b = (branch.high - from) * inverse,
                  near = glm::min(a, b), far = glm::max(a, b);
    if (std::max({near.x, near.y, near.z, 0.0f}) > std::min({far.x, far.y, far.z, hit.distance})) continue;
    if (branch.left >= 0) {
      waiting[count++] = branch.left;
      waiting[count++] = branch.right;
      continue;
    }
    for (int i = branch.first; i < branch.first + branch.count; i++)
      if (Meet(solids[static_cast<size_t>(i)], from, direction, hit)) hit.shape = i;
  }
  return hit;
}

Solids::Hit Solids::CastOn(int shape, Vector3 from, Vector3 direction) const {
  Hit hit;
  hit.distance = INFINITY;
  if (Meet(solids[static_cast<size_t>(shape)], from, direction, hit)) hit.shape = shape;
  return hit;
}

Vector3 Solids::ColorAt(int shape, Vector3 point) const {
  Vector3 color = (*this)[shape].color;
  for (size_t i : solids[static_cast<size_t>(shape)].dabs) {
    const Solid& dab = dabs[i];
    if (glm::any(glm::lessThan(point, dab.low)) || glm::any(glm::greaterThan(point, dab.high))) continue;
    // This is 1 at the rim. A glow fades from 0.55 in its middle to 0 there, with 0.4125 halfway;
    // other paint replaces the colour, and later dabs cover earlier ones.
    const float away = 2 * glm::length(dab.PointIn(point) - Vector3(0, 0.5f, 0));
    if (away < 1)
      color = Mix(color, dab.shape.color, dab.shape.skin == Skin::Glow ? 0.55f * (1 - away * away) : 1);
  }
  return color;
}

Vector2 Solids::PlaceAt(int shape, Vector3 normal, Vector3 point) const {
  const Solid& solid = solids[static_cast<size_t>(shape)];
  if (!solid.shape.IsSmooth()) return PlaceOnSkin(normal, point);
  const Vector3 in = solid.PointIn(point);
  // The angle times the radius is the length around the foot, so a pattern is not stretched on
  // wide shapes: at a width of 2, a quarter turn is 1.57.
  const float width = glm::length(Vector3(solid.shape.place[0])) / 2;
  return {std::atan2(in.x, in.z) * width, in.y * glm::length(Vector3(solid.shape.place[1]))};
}

Vector2 Solids::ReachAlong(Vector3 way) const {
  Vector2 reach(INFINITY, -INFINITY);
  auto include = [&](float middle, float half) {
    reach = {std::min(reach.x, middle - half), std::max(reach.y, middle + half)};
  };
  for (const Solid& solid : solids) {
    const ModelShape& shape = solid.shape;
    const Vector3 own = glm::transpose(glm::mat3(shape.place)) * way;
    auto at = [&](float height) { return glm::dot(TransformPoint(shape.place, {0, height, 0}), way); };
    if (shape.kind == ModelShape::Kind::Ball) {
      include(at(0.5f), glm::length(own) / 2);
      continue;
    }
    const bool isBox = shape.kind == ModelShape::Kind::Box;
    // Between foot and top a shape reaches no farther than at one of them. Edged ones other than
    // boxes count as the circle around their corners, which may be a little more.
    for (float height : {0.0f, 1.0f}) {
      const float wide = height > 0 ? shape.top : 1, deep = isBox && height > 0 ? wide * shape.ridge : wide;
      include(at(height), isBox ? (std::abs(own.x) * wide + std::abs(own.z) * deep) / 2
                                : glm::length(Vector2(own.x, own.z)) * wide / 2);
    }
  }
  return reach;
}

}  // namespace Content
