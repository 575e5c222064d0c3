/*
 * Finds out which parts of a picture have to be drawn again. The picture is divided into squares,
 * and each gets a number mixed from what is drawn on it. Walk projects a mesh and notes the
 * squares that it touches, a Footprint keeps these, and Squares::Add mixes them into the picture's
 * numbers. ChangesSince compares two such pictures and joins the squares that differ into a few
 * rectangles. Things have to be added in the order in which they are drawn, because the mixing
 * depends on it.
 */
#include "engine/draw/Squares.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mesh.h"

namespace Engine {

namespace {

constexpr int32_t side = Squares::side;
// The squares of a larger mesh are those of the box around it.
constexpr size_t largestMesh = 30'000;  // vertices

// The order counts: mixing a and then b gives another number than b and then a. The product may
// overflow, which for unsigned numbers simply wraps round.
uint64_t Mix(uint64_t number, uint64_t value) {
  number = (number ^ value) * 0x9E3779B97F4A7C15;
  return number ^ (number >> 29);
}

template <class T>
uint64_t LookOf(const T& value) {
  // Rounds up to whole words, so 20 bytes take three and the unused end stays zero. The bytes are
  // compared, not the values: 0 and -0 look different, which costs no more than a needless redraw.
  std::array<uint64_t, (sizeof(T) + 7) / 8> words{};
  std::memcpy(words.data(), &value, sizeof value);
  uint64_t look = 1;
  for (uint64_t word : words) look = Mix(look, word);
  return look;
}

PixelArea AreaOf(int32_t x, int32_t y) { return {x * side, y * side, (x + 1) * side, (y + 1) * side}; }

using Triangle = std::array<Vector2, 3>;

// The square lies beyond one of the triangle's edges.
bool IsBeside(const Triangle& triangle, const PixelArea& square) {
  const Vector2 middle = Vector2(square.left + square.right, square.bottom + square.top) / 2.0f;
  for (size_t i = 0; i < 3; i++) {
    const Vector2 start = triangle[i], way = triangle[(i + 1) % 3] - start, last = triangle[(i + 2) % 3];
    Vector2 inwards(-way.y, way.x);
    // Turned towards the third corner, so the test does not depend on which way round the triangle
    // runs.
    if (glm::dot(inwards, last - start) < 0) inwards = -inwards;
    // This is how far the square reaches along that direction, with a pixel to spare. For an edge
    // that runs level, a square is out once its middle lies more than side / 2 + 1 beyond it. A
    // triangle without area rules nothing out by a zero edge.
    const float reach = (std::abs(inwards.x) + std::abs(inwards.y)) * (side / 2 + 1);
    if (glm::dot(inwards, middle - start) + reach < 0) return true;
  }
  return false;
}

// Walks over a mesh as a camera sees it, and notes which squares it touches.
class Walk {
 public:
  Walk(const DrawItem& item, const Matrix& toPicture, const PixelArea& view)
      : item(item), toClip(toPicture * item.toWorld), look(LookOf(item.toWorld)), view(view) {
    first = {view.left / side, view.bottom / side};
    // The far edges are rounded up, so a square that the view only cuts into is counted too.
    count = Vector2Int((view.right + side - 1) / side, (view.top + side - 1) / side) - first;
    shapes.resize(static_cast<size_t>(count.x) * count.y);
    if (item.mesh->vertices.size() <= largestMesh) {
      AddTriangles();
    } else {
      AddBox();
    }
  }
  std::vector<Footprint::Square> Squares() const {
    std::vector<Footprint::Square> squares;
    // Zero marks an untouched square. If nothing was touched, `lowest` still lies above `highest`
    // and the loops do not run.
    for (int32_t y = lowest.y; y < highest.y; y++)
      for (int32_t x = lowest.x; x < highest.x; x++)
        if (const uint64_t shape = shapes[(y - first.y) * count.x + x - first.x])
          squares.push_back({x, y, shape});
    return squares;
  }

 private:
  Vector4 Seen(Vector3 point) const { return toClip * Vector4(point, 1); }
  // Zero where the picture begins before the eye, negative behind that.
  static float Depth(const Vector4& seen) { return seen.z + seen.w; }
  static Vector4 WhereItBegins(const Vector4& a, const Vector4& b) {
    // Depth changes evenly between the two points: with 3 at a and -1 at b, the share is 3 / 4,
    // where it is zero. The depths must lie on different sides, or there is no such point.
    return glm::mix(a, b, Depth(a) / (Depth(a) - Depth(b)));
  }
  Vector2 Place(const Vector4& seen) const {
    const Vector2 size(view.right - view.left, view.top - view.bottom);
    // Dividing by w gives -1 to 1, which is spread over the view: in one from 0 to 200, 0.5 lands
    // on 150. The lower bound keeps w from being zero or negative.
    return Vector2(view.left, view.bottom) + (Vector2(seen) / std::max(seen.w, 1e-6f) * 0.5f + 0.5f) * size;
  }
  void AddTriangles() {
    const std::vector<Vertex>& vertices = item.mesh->vertices;
    struct Corner {
      Vector4 seen;
      Vector2 place;
      uint64_t look;
    };
    // Corners are reckoned once for each vertex, since triangles share them.
    std::vector<Corner> corners(vertices.size());
    for (size_t i = 0; i < vertices.size(); i++) {
      const Vector4 seen = Seen(vertices[i].position);
      corners[i] = {seen, Place(seen), LookOf(vertices[i])};
    }
    const std::span<const uint32_t> part = item.mesh->Part(item.part);
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      const Corner &a = corners[part[i]], &b = corners[part[i + 1]], &c = corners[part[i + 2]];
      const uint64_t shape = Mix(Mix(a.look, b.look), c.look);
      // Only a triangle that lies wholly before the eye can be placed by its corners; the division
      // by w would throw a point behind the eye to a wrong place.
      if (std::min({Depth(a.seen), Depth(b.seen), Depth(c.seen)}) > 0) {
        Touch({a.place, b.place, c.place}, shape);
      } else {
        TouchBeforeEye({a.seen, b.seen, c.seen}, shape);
      }
    }
  }
  // What is left of a triangle has up to four corners.
  void TouchBeforeEye(const std::array<Vector4, 3>& triangle, uint64_t shape) {
    // One corner in front leaves three points, two leave four, which the fan below makes into two
    // triangles. With none in front the list stays empty and nothing is touched.
    std::vector<Vector2> left;
    for (size_t i = 0; i < 3; i++) {
      const Vector4 &a = triangle[i], &b = triangle[(i + 1) % 3];
      if (Depth(a) > 0) left.push_back(Place(a));
      if ((Depth(a) > 0) != (Depth(b) > 0)) left.push_back(Place(WhereItBegins(a, b)));
    }
    for (size_t i = 2; i < left.size(); i++) Touch({left[0], left[i - 1], left[i]}, shape);
  }
  void AddBox() {
    const Bounds& bounds = item.mesh->KnownBounds();
    std::array<Vector4, 8> corners;
    for (size_t i = 0; i < 8; i++)
      corners[i] =
          Seen(bounds.center + bounds.extents * Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1));
    constexpr float far = 1e9f;
    Vector2 low(far), high(-far);
    auto add = [&](const Vector4& seen) {
      low = glm::min(low, Place(seen));
      high = glm::max(high, Place(seen));
    };
    for (size_t i = 0; i < 8; i++) {
      if (Depth(corners[i]) > 0) add(corners[i]);
      // Setting a bit that is already set gives the same corner, whose depths cannot differ. So
      // each of the box's twelve edges is looked at once.
      for (size_t next : {i | 1, i | 2, i | 4})
        if ((Depth(corners[i]) > 0) != (Depth(corners[next]) > 0))
          add(WhereItBegins(corners[i], corners[next]));
    }
    // The vertices are not read here, so a change to the mesh shows only through its version. If
    // the whole box lies behind the eye, `low` is still above `high` and Touch turns it away.
    Touch(low, high, Mix(item.mesh->InstanceId(), item.mesh->Version()));
  }

  void Touch(const Triangle& triangle, uint64_t shape) {
    const auto& [a, b, c] = triangle;
    Touch(glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c)), shape, &triangle);
  }
  void Touch(Vector2 low, Vector2 high, uint64_t shape, const Triangle* triangle = nullptr) {
    // What the chip makes of a place may lie a little beside what is reckoned here.
    low = glm::max(low - 1.0f, Vector2(view.left, view.bottom));
    high = glm::min(high + 1.0f, Vector2(view.right, view.top));
    // Written with a negation so that places that are not numbers are turned away too.
    if (!(low.x < high.x && low.y < high.y)) return;
    const Vector2Int from = Vector2Int(low) / side, to = Vector2Int(glm::ceil(high / float{side}));
    lowest = glm::min(lowest, from);
    highest = glm::max(highest, to);
    for (int32_t y = from.y; y < to.y; y++) {
      for (int32_t x = from.x; x < to.x; x++) {
        if (triangle && IsBeside(*triangle, AreaOf(x, y))) continue;
        uint64_t& mixed = shapes[(y - first.y) * count.x + x - first.x];
        // The thing's own matrix goes in as well, so that moving it changes the number. The last
        // bit is set so that a touched square can never be zero.
        mixed = Mix(mixed, shape ^ look) | 1;
      }
    }
  }

  const DrawItem& item;
  const Matrix toClip;
  const uint64_t look;
  const PixelArea& view;
  Vector2Int first, count;
  Vector2Int lowest{INT32_MAX}, highest{0};  // around all that it touches
  std::vector<uint64_t> shapes;              // none where it does not reach
};

}  // namespace

PixelArea PixelArea::Around(const PixelArea& other) const {
  return {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
          std::max(top, other.top)};
}

// If the two do not meet, an edge ends up beyond its opposite, so callers should ask Meets first.
PixelArea PixelArea::Within(const PixelArea& other) const {
  return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
          std::min(top, other.top)};
}

Footprint::Footprint(const PixelArea& view) {
  // Each square gets the same shape, 1, so only the surface given to Add tells one such footprint
  // from another.
  for (int32_t y = view.bottom / side; y * side < view.top; y++)
    for (int32_t x = view.left / side; x * side < view.right; x++) squares.push_back({x, y, 1});
}

Footprint::Footprint(const DrawItem& item, const Matrix& toPicture, const PixelArea& view)
    : squares(Walk(item, toPicture, view).Squares()) {}

bool Footprint::Meets(const PixelArea& area) const {
  return std::ranges::any_of(squares,
                             [&](const Square& square) { return AreaOf(square.x, square.y).Meets(area); });
}

Squares::Squares(Vector2Int size)
    : size(size), count((size + side - 1) / side), looks(static_cast<size_t>(count.x) * count.y) {}

// The footprint has to come from a view inside this picture, since the squares are not checked
// against its size.
void Squares::Add(const Footprint& footprint, uint64_t surface) {
  for (const auto& [x, y, shape] : footprint.squares) {
    uint64_t& look = looks[y * count.x + x];
    look = Mix(look, shape ^ surface);
  }
}

Squares Squares::Moved(Vector2Int way) const {
  Squares moved(size);
  // The way is counted in squares, not pixels. With 10 squares across and a way of 3, squares 0 to
  // 6 take over 3 to 9, and 7 to 9 stay empty.
  for (int32_t y = std::max(0, -way.y); y < std::min(count.y, count.y - way.y); y++)
    for (int32_t x = std::max(0, -way.x); x < std::min(count.x, count.x - way.x); x++)
      moved.looks[y * count.x + x] = looks[(y + way.y) * count.x + x + way.x];
  return moved;
}

std::vector<PixelArea> Squares::ChangesSince(const Squares& before, int64_t mostAdded) const {
  const PixelArea picture{0, 0, size.x, size.y};
  // Pictures of different sizes have no squares in common, so the whole picture counts as changed.
  if (before.size != size) return {picture};
  std::vector<PixelArea> areas;
  auto add = [&](PixelArea area) {
    // One that has grown may lie over others that it did not touch before.
    for (size_t i = 0; i < areas.size();) {
      const PixelArea both = area.Around(areas[i]);
      // The pixels that joining would add without need. Two single squares with one between them
      // make three, so one square is added, and they are joined if `mostAdded` is at least 1.
      const int64_t more = both.Size() - area.Size() - areas[i].Size();
      if (!area.Meets(areas[i]) && more > mostAdded * side * side) {
        i++;
        continue;
      }
      area = both;
      areas.erase(areas.begin() + static_cast<ptrdiff_t>(i));
      // Starts over, because the larger area may now meet some that were passed before. So no two
      // areas in the list meet.
      i = 0;
    }
    areas.push_back(area);
  };
  for (int32_t i = 0; i < count.x * count.y; i++)
    if (looks[i] != before.looks[i]) add(AreaOf(i % count.x, i / count.x));
  // Squares at the far edges may stick out of the picture and are cut only now, after the joining.
  for (PixelArea& area : areas) area = area.Within(picture);
  return areas;
}

}  // namespace Engine
