/*
 * Makes the vertices of a picture in one of four ways: as a whole, cut into nine by its borders,
 * repeated, or filled up to a share. OnFill flips the texture first, so none of the ways needs to
 * know of it, and Painting then appends four vertices for each piece. Straight fills cut the
 * rectangle, while radial ones walk along the edge of a unit square and fan out from a middle.
 * Places and texture are cut by the same shares, which keeps the picture from sliding on its
 * rectangle.
 */
#include "engine/kit/SpriteWidget.h"

namespace Engine {

namespace {

constexpr int32_t mostTiles = 64;  // in a row

Vector2 Low(const Vector4& sides) { return {sides.x, sides.y}; }
Vector2 High(const Vector4& sides) { return {sides.z, sides.w}; }
// A share of 0 is the low corner and 1 the high one, for each axis by itself. It works for a
// flipped texture too, where low is greater than high.
Vector2 Between(const Vector4& sides, Vector2 share) {
  return Low(sides) + (High(sides) - Low(sides)) * share;
}

// Puts parts of a picture on parts of a rectangle.
struct Painting {
  std::vector<Vertex>& vertices;
  Color color;

  void AddQuad(const Vector4& place, const Vector4& texture) {
    // Slices that were squeezed to nothing end here, so callers need not look for them. Only the
    // place is tested, as a flipped texture runs backwards by intent.
    if (place.z <= place.x || place.w <= place.y) return;
    vertices.push_back({{place.x, place.y, 0}, {texture.x, texture.y}, color});
    vertices.push_back({{place.x, place.w, 0}, {texture.x, texture.w}, color});
    vertices.push_back({{place.z, place.w, 0}, {texture.z, texture.w}, color});
    vertices.push_back({{place.z, place.y, 0}, {texture.z, texture.y}, color});
  }
  // Corners as shares of the rectangle and of the picture alike.
  void AddCorners(const Vector4& place, const Vector4& texture, std::initializer_list<Vector2> corners) {
    // Four corners have to be given at a time, since the vertices are read as quads.
    for (Vector2 corner : corners)
      vertices.push_back({{Between(place, corner), 0}, Between(texture, corner), color});
  }
};

// Where a ray from inside the unit square, or from its edge, leaves it.
Vector2 Edge(Vector2 from, float angle) {
  Vector2 way(std::cos(angle), std::sin(angle));
  // Longer than any way across the unit square, so the nearest side always replaces it.
  float length = 10;
  for (int axis = 0; axis < 2; axis++) {
    // A way along one axis never meets the sides of the other, and the division would blow up.
    if (std::fabs(way[axis]) < 1e-6f) continue;
    // From (0.5, 0.5) at angle 0 the right side is 0.5 away and the other axis is skipped, which
    // gives (1, 0.5).
    float reach = ((way[axis] > 0 ? 1.0f : 0.0f) - from[axis]) / way[axis];
    length = std::min(length, reach);
  }
  return glm::clamp(from + way * length, Vector2(0), Vector2(1));
}

// A sector of the unit square, clockwise.
std::vector<Vector2> Sector(Vector2 middle, float start, float sweep) {
  std::vector<Vector2> edge{Edge(middle, start)};
  std::vector<float> corners;
  for (Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    // The middle itself may be a corner, and has no direction from there.
    if (corner == middle) continue;
    Vector2 way = corner - middle;
    // How far clockwise the corner lies from the start. The two extra turns keep the number
    // positive, as fmod would keep a minus sign.
    float turned = std::fmod(start - std::atan2(way.y, way.x) + 4 * glm::pi<float>(), 2 * glm::pi<float>());
    // A corner right at the start or the end is already there as that point, and would come twice.
    if (turned > 1e-4f && turned < sweep - 1e-4f) corners.push_back(turned);
  }
  std::ranges::sort(corners);
  for (float turned : corners) edge.push_back(Edge(middle, start - turned));
  edge.push_back(Edge(middle, start - sweep));
  return edge;
}

}  // namespace

void PictureWidget::SetEffect(int32_t newEffect) {
  // Without this, setting the same effect again would take the widget out of its panel for
  // nothing.
  if (effect == newEffect) return;
  effect = newEffect;
  RemoveFromPanel();
}

void PictureWidget::OnFill(std::vector<Vertex>& vertices) {
  Picture picture;
  if (!GetPicture(picture)) return;
  Vector4 texture = picture.texture, border = picture.border;
  if (flip == Flip::Horizontally || flip == Flip::Both) {
    // The borders change sides with the texture, so that each stays with the rim it belongs to.
    std::swap(texture.x, texture.z);
    std::swap(border.x, border.z);
  }
  if (flip == Flip::Vertically || flip == Flip::Both) {
    std::swap(texture.y, texture.w);
    std::swap(border.y, border.w);
  }
  const Vector4 place = DrawingDimensions();
  Painting painting{vertices, FillColor()};
  switch (type) {
    case Type::Simple:
      painting.AddQuad(place, texture);
      break;
    case Type::Sliced: {
      // Where the rectangle is smaller than the borders, they share it.
      Vector2 size = High(place) - Low(place), sum = Low(border) + High(border);
      // Borders of 20 and 20 on a width of 30 give 0.75, so each gets 15 and the middle has no
      // width. The lower limit is for pictures without borders.
      Vector2 fit = glm::min(Vector2(1), size / glm::max(sum, Vector2(1e-3f)));
      Vector2 low = Low(place) + Low(border) * fit, high = High(place) - High(border) * fit;
      Vector2 lowShare = Low(border) / picture.size, highShare = Vector2(1) - High(border) / picture.size;
      // A middle that is squeezed in one direction would be blurred in both, and its rims with it. So it loses what
      // finds no room.
      constexpr float blurredFrom = 1.4f;
      for (int axis = 0; axis < 2 && fillCenter; axis++) {
        // Take a picture 100 wide with borders of 20, on a place of 60. The middle has room for 20
        // but shows 60, so each side grows to 30 and its share to 0.3. Both are then drawn at
        // their own size, and the 40 between them are left out.
        const float half = (high[axis] - low[axis]) / 2, share = half / picture.size[axis];
        if (sum[axis] == 0 || highShare[axis] - lowShare[axis] < 2 * share * blurredFrom) continue;
        low[axis] = high[axis] = low[axis] + half;
        lowShare[axis] += share;
        highShare[axis] -= share;
      }
      Vector2 textureLow = Between(texture, lowShare), textureHigh = Between(texture, highShare);
      const float x[] = {place.x, low.x, high.x, place.z}, y[] = {place.y, low.y, high.y, place.w};
      const float u[] = {texture.x, textureLow.x, textureHigh.x, texture.z};
      const float v[] = {texture.y, textureLow.y, textureHigh.y, texture.w};
      for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
          if (fillCenter || row != 1 || column != 1)
            painting.AddQuad({x[column], y[row], x[column + 1], y[row + 1]},
                             {u[column], v[row], u[column + 1], v[row + 1]});
      break;
    }
    case Type::Tiled: {
      // A picture 4 wide on a place of 512 would need 128 tiles in a row; the step becomes 8, and
      // 64 larger ones do.
      Vector2 step = glm::max(picture.size, (High(place) - Low(place)) / static_cast<float>(mostTiles));
      for (float y = place.y; y < place.w; y += step.y) {
        for (float x = place.x; x < place.z; x += step.x) {
          // The last tile is cut, not squeezed: 20 wide on a place of 50 leaves 10, which show
          // half the texture.
          Vector2 high = glm::min(Vector2(x, y) + step, High(place));
          painting.AddQuad({x, y, high.x, high.y},
                           {Low(texture), Between(texture, (high - Vector2(x, y)) / step)});
        }
      }
      break;
    }
    case Type::Filled:
      FillShare(place, texture, vertices);
      break;
  }
}

void PictureWidget::FillShare(const Vector4& place, const Vector4& texture,
                              std::vector<Vertex>& vertices) const {
  // So little would be an invisible sliver.
  if (fillAmount < 0.001f) return;
  Painting painting{vertices, FillColor()};
  // Counts on the two straight directions being the first of their enum, and on Radial90,
  // Radial180 and Radial360 following each other in the order of the turns below.
  if (fillDirection <= FillDirection::Vertical) {
    int axis = fillDirection == FillDirection::Vertical;
    // A fill of 0.3 runs from 0 to 0.3, or from 0.7 to 1 when inverted.
    Vector2 low(0), high(1);
    (fillInverted ? low[axis] : high[axis]) = fillInverted ? 1 - fillAmount : fillAmount;
    painting.AddQuad({Between(place, low), Between(place, high)},
                     {Between(texture, low), Between(texture, high)});
    return;
  }
  // Clockwise from the top, or from the left, around the middle, the foot or the left bottom corner.
  constexpr float quarter = glm::half_pi<float>();
  struct Turn {
    Vector2 middle;
    float start, sweep;
  };
  constexpr Turn turns[] = {{{0, 0}, quarter, quarter},
                            {{0.5f, 0}, 2 * quarter, 2 * quarter},
                            {{0.5f, 0.5f}, quarter, 4 * quarter}};
  const Turn& turn =
      turns[static_cast<int32_t>(fillDirection) - static_cast<int32_t>(FillDirection::Radial90)];
  std::vector<Vector2> edge = Sector(turn.middle, turn.start, turn.sweep * fillAmount);
  Vector2 middle = turn.middle;
  // Mirrors the shape, not the picture: place and texture are both read at the mirrored shares.
  // The fill then runs anticlockwise.
  if (fillInverted) {
    middle.x = 1 - middle.x;
    for (Vector2& point : edge) point.x = 1 - point.x;
  }
  // Each quad takes the middle and three points of the edge, and the next begins at the last of
  // them. A full circle has six points and gives three quads; the last one repeats its final
  // point, as there is no seventh.
  for (size_t i = 0; i + 1 < edge.size(); i += 2)
    painting.AddCorners(place, texture,
                        {middle, edge[i], edge[i + 1], edge[std::min(i + 2, edge.size() - 1)]});
}

void PictureWidget::Describe(Fields& fields) {
  Widget::Describe(fields);
  fields("type", type, {"Simple", "Sliced", "Tiled", "Filled"});
  fields("flip", flip, {"Nothing", "Horizontally", "Vertically", "Both"});
  fields("fillCenter", fillCenter);
  fields("fillDirection", fillDirection, {"Horizontal", "Vertical", "Radial90", "Radial180", "Radial360"});
  fields("fillAmount", fillAmount);
  fields("fillInverted", fillInverted);
  fields("effect", effect);
}

}  // namespace Engine
