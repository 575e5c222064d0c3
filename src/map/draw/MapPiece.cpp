/*
 * Draws a sprite as an upright picture for one fixed direction of view, with a second sprite as
 * its shadow on the ground. Place turns the object's position and scale and the piece's own fields
 * into a matrix. Draw, Hit and WorldBounds all take the picture's matrix from it, so what is seen,
 * touched and measured agrees.
 */
#include "map/draw/MapPiece.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using namespace Engine;

// Unit vectors at right angles to each other: 0.6 * 0.6 + 0.8 * 0.8 = 1, and up times ahead is
// -0.48 + 0.48 = 0.
const Vector3 MapPiece::right(1, 0, 0), MapPiece::up(0, 0.6f, 0.8f), MapPiece::ahead(0, -0.8f, 0.6f);

void MapPiece::AddTo(Mesh& mesh, Sprite& sprite, Vector3 place, float size, bool lies) {
  // Sliding a point along ahead changes nothing for an eye that looks that way, so up is slid
  // until its y is 0. The factor is 0.6 / -0.8 = -0.75, which gives (0, 0, 0.8 + 0.45) = (0, 0,
  // 1.25).
  const Vector3 along = lies ? up - ahead * (up.y / ahead.y) : up;
  // A copy, so the sprite's own mesh stays as it is. It must have at least four vertices.
  std::vector<Vertex> corners = sprite.SceneMesh().vertices;
  for (Vertex& corner : corners)
    corner.position = place + (right * corner.position.x + along * corner.position.y) * size;
  mesh.AddQuad(corners[0], corners[1], corners[2], corners[3]);
}

bool MapPiece::AreShadowsSeen() {
  constexpr float highest = 90;
  const Camera* camera = Camera::Main();
  return !camera || camera->object.Position().y < highest;
}

bool MapPiece::MaySee(Vector3 place, float radius) {
  const Camera* camera = Camera::Main();
  if (!camera) return true;
  const Vector3 seen = camera->WorldToViewport(place);
  // At or behind the eye the sum below has no use, and height could be 0, so the answer is a
  // cautious yes.
  if (seen.z <= 0) return true;
  const float slope = camera->orthographic ? 0 : std::tan(glm::radians(camera->fieldOfView) / 2),
              height = camera->orthographic ? 2 * camera->orthographicSize : 2 * slope * seen.z;
  // What is seen widens with the distance, so that a ball reaches into it from a little farther away.
  auto isInside = [&](float share, float aspect) {
    // The view runs from 0 to 1 around 0.5. For an orthographic camera that sees a height of 10, a
    // radius of 1 adds 0.1, so a y from -0.1 to 1.1 still counts.
    return std::abs(share - 0.5f) <
           0.5f + radius * glm::length(Vector2(1, slope * aspect)) / (height * aspect);
  };
  return isInside(seen.x, camera->Aspect()) && isInside(seen.y, 1);
}

// Bands an eighth of a unit deep: z = 10 gives -80 and z = 10.1 gives -81, so what is farther away
// comes first.
int32_t MapPiece::OrderAt(float z) { return static_cast<int32_t>(std::floor(z * -8)); }

Matrix MapPiece::Place(bool standing) const {
  const Matrix& world = object.ToWorld();
  // Its turn does not count, but for looking to the other side.
  float width = glm::length(Vector3(world[0])) * (object.LocalScale().x < 0 ? -1.0f : 1.0f),
        height = glm::length(Vector3(world[1]));
  Vector3 across = right * width, along = up * height;
  Vector3 place = Vector3(world[3]) + across * push.x + Vector3(0, 0, height) * push.y;
  if (!standing || lies) {
    // On the ground, where it seems to be from there.
    along -= ahead * (along.y / ahead.y);
  } else {
    place.y += lift * height;
    across *= stretch.x;
    along *= stretch.y;
    float angle = glm::radians(lean), cosine = std::cos(angle), sine = std::sin(angle);
    // Kept apart because the next line still needs the old along. With a lean of 90 the cosine is
    // 0 and the sine 1, so the top points to where across did.
    Vector3 leaning = along * cosine + across * sine;
    across = across * cosine - along * sine;
    along = leaning;
  }
  return {Vector4(across, 0), Vector4(along, 0), Vector4(ahead, 0), Vector4(place, 1)};
}

std::optional<MapPiece::Touch> MapPiece::Hit(const Ray& ray) const {
  if (!sprite) return {};
  // In the picture's own space it lies in the plane z = 0. The direction is not normalized after
  // the change, so the distance found there holds for the world's ray, too.
  const Matrix toPicture = glm::inverse(Place(true));
  const Vector3 eye(toPicture * Vector4(ray.origin, 1)), way(toPicture * Vector4(ray.direction, 0));
  const float distance = way.z == 0 ? -1 : -eye.z / way.z;
  const Bounds& picture = sprite->SceneMesh().KnownBounds();
  // Measured in extents, so the touched area is an ellipse: halfway to the side gives 0.5, and a
  // corner of the bounds gives 1.41 and is missed.
  const float aside = glm::length(Vector2(eye + way * distance - picture.center) / Vector2(picture.extents));
  if (distance < 0 || aside > 1) return {};
  return Touch{distance, aside};
}

Bounds MapPiece::WorldBounds() const {
  return (sprite ? sprite->SceneMesh().MeasureBounds() : Bounds()).Moved(Place(true));
}

void MapPiece::Draw(std::vector<DrawItem>& items) {
  for (Sprite* part : {AreShadowsSeen() ? shadow.Get() : nullptr, sprite.Get()}) {
    if (!part || !part->texture) continue;
    const bool isShadow = part == shadow;
    const Mesh& mesh = part->SceneMesh();
    const Matrix place = Place(!isShadow);
    const Bounds bounds = mesh.KnownBounds().Moved(place);
    if (!MaySee(bounds.center, glm::length(bounds.extents))) continue;
    DrawItem& item = items.emplace_back(Item(&mesh));
    item.texture = part->texture;
    // The shadow keeps its own colours and only fades with the piece.
    item.tint = isShadow ? Color(1, 1, 1, color.a) : color;
    item.toWorld = place;
    if (!isShadow) item.solid = solid;
    // A shadow hides nothing.
    if (isShadow && item.material && Shader::Find(item.material->shader).writesDepth) item.material = nullptr;
    item.queue = static_cast<int32_t>(queue) - (isShadow ? 10 : 0);
    if (queue < static_cast<float>(RenderQueue::Transparent)) item.order += OrderAt(item.toWorld[3].z);
  }
}

void MapPiece::Describe(Fields& fields) {
  SpriteRenderer::Describe(fields);
  fields("shadow", shadow);
  fields("lift", lift);
  fields("push", push);
  fields("lean", lean);
  fields("stretch", stretch);
  fields("lies", lies);
  fields("queue", queue);
}

}  // namespace HotFix_Project
