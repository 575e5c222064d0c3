/*
 * Cuts a star out of the sprite's picture by building quads that fan out from its middle. Each
 * corner is a share of the picture from 0 to 1, used for both the position and the texture
 * coordinate, so the picture is cropped and not distorted. Nothing is drawn until there are at
 * least three points and a value for each.
 */
#include "ui/widgets/UIStarSprite.h"

#include "engine/scene/Fields.h"

namespace HotFix_Project {

using Engine::Vector2, Engine::Vector4;

void UIStarSprite::OnFill(std::vector<Engine::Vertex>& vertices) {
  Picture picture;
  if (pointsCount < 3 || normalizedValue.size() < static_cast<size_t>(pointsCount) || !GetPicture(picture))
    return;
  const Vector4 place = DrawingDimensions(), &texture = picture.texture;
  const Engine::Color color = FillColor();
  auto add = [&](Vector2 share) {
    vertices.push_back(
        {{Engine::Mix(place.x, place.z, share.x), Engine::Mix(place.y, place.w, share.y), 0},
         {Engine::Mix(texture.x, texture.z, share.x), Engine::Mix(texture.y, texture.w, share.y)},
         color});
  };
  const float step = 2 * glm::pi<float>() / static_cast<float>(pointsCount);
  // Four points have a step of 90 degrees and start half a step further on.
  const float start = glm::pi<float>() + (pointsCount % 2 == 0 ? step / 2 : 0);  // even stars lie on a side
  auto point = [&](int32_t i) {
    // The index after the last point wraps to point 0, which closes the outline.
    i %= pointsCount;
    float reach = Engine::Clamp01(normalizedValue[i]) / 2, angle = step * static_cast<float>(i) + start;
    return Vector2(0.5f) - reach * Vector2(std::sin(angle), std::cos(angle));
  };
  // Two points' triangles make one quad.
  for (int32_t i = 0; i < pointsCount; i += 2) {
    add(Vector2(0.5f));
    add(point(i));
    add(point(i + 1));
    // With five points the quads take points 0 1 2, then 2 3 4, then 4 0 0. The limit makes the
    // last triangle of an odd star empty instead of letting it run on to point 1.
    add(point(std::min(i + 2, pointsCount)));
  }
}

void UIStarSprite::Describe(Engine::Fields& fields) {
  SpriteWidget::Describe(fields);
  fields("PointsCount", pointsCount);
  fields("NormalizedValue", normalizedValue);
}

}  // namespace HotFix_Project
