/*
 * Moves, bears and draws the particles of one system. While it is enabled, the loop's Animators
 * stage calls Simulate, which first ages and moves the living and then lets Emit add new ones
 * along the clock that Play has set. Draw writes the living into a single mesh, anew each time.
 * Positions and velocities are in the world or in the object's space, as `staysInWorld` tells, and
 * PlaceInWorld evens out the difference.
 */
#include "engine/draw/Particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constinit Global<Ref<Texture>> softDot;

Texture& SoftDot() {
  if (*softDot) return **softDot;
  constexpr int32_t side = 64;
  Image image(side, side, {1, 1, 1, 0});
  for (int32_t y = 0; y < side; y++) {
    for (int32_t x = 0; x < side; x++) {
      // Measured from the pixel's centre: 0 in the middle of the picture, 1 at the middle of an
      // edge, and more in the corners, which the clamp makes fully clear.
      float distance = glm::length(Vector2(x + 0.5f, y + 0.5f) / (side / 2.0f) - 1.0f);
      float light = Clamp01(1 - distance);
      image.Set(x, y, {1, 1, 1, light * light * (3 - 2 * light)});
    }
  }
  *softDot = &Texture::Create("Soft dot", std::move(image));
  return **softDot;
}

Color Spread(const std::vector<Color>& colors, float share) {
  if (colors.empty()) return {};
  // With three colours, a share of 0.25 gives place 0.5, halfway from the first to the second. The
  // limits below keep the indices inside the list when the share reaches 1.
  float place = share * (colors.size() - 1);
  size_t before = std::min(static_cast<size_t>(place), colors.size() - 1);
  size_t after = std::min(before + 1, colors.size() - 1);
  return Mix(colors[before], colors[after], place - before);
}

}  // namespace

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  Loop().Add(Stage::Animators, {this, &ParticleSystem::Simulate});
  if (playsAtOnce) Play(false);
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  Loop().Remove(Stage::Animators, {this, &ParticleSystem::Simulate});
  Clear();
  // Play returns early while `emitting` is set, so it has to be off for the system to start anew
  // when enabled again.
  playing = emitting = false;
}

void ParticleSystem::OnDestroy() {
  Renderer::OnDestroy();
  DestroyAsset(mesh);
}

void ParticleSystem::Play(bool withChildren) {
  if (withChildren)
    for (ParticleSystem* child : object.GetAllBelow<ParticleSystem>(true))
      if (child != this) child->Play(false);
  // Comes after the children, so that they are started even when this one already runs; its own
  // round goes on undisturbed.
  if (emitting) return;
  playing = emitting = true;
  // Below 0 for as long as the delay lasts; with a delay of 2, births begin two seconds later.
  clock = -delay;
  owed = 0;
}

void ParticleSystem::Stop(bool withChildren) {
  if (withChildren)
    for (ParticleSystem* child : object.GetAllBelow<ParticleSystem>(true))
      if (child != this) child->Stop(false);
  playing = emitting = false;
}

void ParticleSystem::Clear() { particles.clear(); }

void ParticleSystem::Simulate() {
  float step = Time().delta;
  Vector3 pull = Vector3(0, -gravity, 0) * step;
  // Particles that follow the object live in its turned space, so the pull is turned back to point
  // down in the world.
  if (!staysInWorld) pull = glm::inverse(object.Rotation()) * pull;
  std::erase_if(particles, [&](Particle& particle) {
    particle.age += step;
    particle.velocity += pull;
    // Strong drag in a long step stops a particle rather than sending it back: drag 3 and step 0.5
    // would otherwise give -0.5.
    particle.velocity *= std::max(0.0f, 1 - drag * step);
    particle.position += particle.velocity * step;
    particle.rotation += particle.spin * step;
    return particle.age >= particle.lifetime;
  });
  // A long frame is several rounds of a short system.
  while (emitting && step > 0) {
    // With duration 1, clock 0.8 and a step of 0.5, the first pass takes 0.2 and ends the round,
    // the next takes 0.3 of a new one. The least duration keeps each part above 0, so the loop
    // ends.
    float part = std::min(step, std::max(duration, 0.001f) - clock);
    Emit(clock, part);
    clock += part;
    step -= part;
    if (clock < duration) continue;
    clock = 0;
    emitting = loops;
  }
  if (!emitting && particles.empty()) playing = false;
}

void ParticleSystem::Emit(float time, float step) {
  float end = time + step;
  if (end <= 0) return;
  for (const Vector2& burst : bursts)
    if (burst.x >= time && burst.x < end)
      for (int32_t i = RoomFor(burst.y); i > 0; i--) Add(end - burst.x);
  // Leaves out the part of the step that still falls into the delay.
  float counted = end - std::max(time, 0.0f);
  // Fractions are carried over: at a rate of 10 and steps of 0.016, each adds 0.16, and the
  // seventh brings the first particle.
  owed += rate * counted;
  for (int32_t i = RoomFor(owed); i > 0; i--) Add(chance.Between(0.0f, counted));
  // Whole births are struck off even when there was no room for them, so they don't pile up and
  // burst out later.
  owed -= std::floor(owed);
}

int32_t ParticleSystem::RoomFor(float count) const {
  constexpr int32_t bearable = 20'000;  // whatever a template asks for
  // Below 0 when `most` has been lowered under the living count; the limit in the next line then
  // makes it none. With 990 of 1000 alive, a count of 25 gives 10.
  int32_t room = std::min(most, bearable) - static_cast<int32_t>(particles.size());
  return static_cast<int32_t>(std::clamp(count, 0.0f, static_cast<float>(std::max(room, 0))));
}

void ParticleSystem::Add(float age) {
  Particle particle;
  Vector3 direction(0, 1, 0);
  switch (shape) {
    case Shape::Point:
      particle.position = Vector3(0);
      direction = chance.OnSphere();
      break;
    case Shape::Cone: {
      Vector2 place = chance.InCircle();
      particle.position = Vector3(place.x, 0, place.y) * shapeRadius;
      // The further from the middle, the more a particle leans outwards. The limit of 89 degrees
      // keeps the tangent from running off to infinity.
      Vector2 out = place * std::tan(glm::radians(std::min(shapeAngle, 89.0f)));
      direction = Normalized(Vector3(out.x, 1, out.y));
      break;
    }
    case Shape::Sphere:
      particle.position = chance.InSphere() * shapeRadius;
      // The very centre has no way outwards, so there it keeps flying up.
      direction = particle.position == Vector3(0) ? direction : Normalized(particle.position);
      break;
    case Shape::Circle: {
      Vector3 place = chance.OnSphere();
      direction = Normalized(Vector3(place.x, place.y, 0));
      particle.position = direction * shapeRadius;
      break;
    }
    case Shape::Box:
      particle.position = (Vector3(chance.Share(), chance.Share(), chance.Share()) - 0.5f) * shapeSize;
      break;
  }
  particle.velocity = direction * chance.Between(speed.x, speed.y);
  // Done once, at birth; from then on the object's moves no longer touch the particle.
  if (staysInWorld) {
    particle.position = object.PointToWorld(particle.position);
    particle.velocity = TransformDirection(object.ToWorld(), particle.velocity);
  }
  // Catches up on the time since its birth within the step, so that those born in one frame are
  // spread along their way instead of lying in a clump.
  particle.position += particle.velocity * age;
  particle.age = age;
  // Never 0, as Draw divides the age by it.
  particle.lifetime = std::max(chance.Between(lifetime.x, lifetime.y), 0.001f);
  particle.size = chance.Between(startSize.x, startSize.y);
  particle.rotation = chance.Between(rotation.x, rotation.y);
  particle.spin = chance.Between(spin.x, spin.y);
  particles.push_back(particle);
}

Vector3 ParticleSystem::PlaceInWorld(const Particle& particle) const {
  return staysInWorld ? particle.position : object.PointToWorld(particle.position);
}

Bounds ParticleSystem::WorldBounds() const {
  // The object's own place always counts, so an empty system has a box of no size there.
  Vector3 low = object.Position(), high = low;
  for (const Particle& particle : particles) {
    Vector3 place = PlaceInWorld(particle);
    low = glm::min(low, place - particle.size);
    high = glm::max(high, place + particle.size);
  }
  return {(low + high) / 2.0f, (high - low) / 2.0f};
}

void ParticleSystem::Draw(std::vector<DrawItem>& items) {
  if (particles.empty()) return;
  const Texture* texture = sprite && sprite->texture ? sprite->texture.Get() : &SoftDot();
  const Vector4 on = sprite ? sprite->TextureCoordinates() : Vector4(0, 0, 1, 1);
  const Vector2 columns = glm::max(glm::floor(sheet), Vector2(1));
  const Vector2 picture = Vector2(on.z - on.x, on.w - on.y) / columns;
  // They face the first camera that sees them; it is nearly always the only one.
  Quaternion view(1, 0, 0, 0);
  for (const Camera* camera : Camera::All()) {
    if (!camera->Sees(object.layer)) continue;
    view = camera->object.Rotation();
    break;
  }
  Vector3 right = view * Vector3(1, 0, 0), up = view * Vector3(0, 1, 0);
  const Vector3 ahead = view * Vector3(0, 0, 1), origin = object.Position();
  if (facing == Facing::Ground) {
    right = {1, 0, 0};
    up = {0, 0, 1};
  }
  // One factor for all directions: a scale of (1, 1, 1) has the length root of 3 and gives 1.
  const float scale = glm::length(object.WorldScale()) / std::sqrt(3.0f);

  if (!mesh) mesh = &Mesh::Create("Particles");
  mesh->vertices.clear();
  mesh->triangles.clear();
  for (const Particle& particle : particles) {
    float share = particle.age / particle.lifetime;
    float half = particle.size * sizeOverLife.At(share) * scale / 2;
    Vector3 across, along;
    if (facing == Facing::Flight) {
      Vector3 flight =
          staysInWorld ? particle.velocity : TransformDirection(object.ToWorld(), particle.velocity);
      // Takes out what flies towards or away from the camera, leaving the way as seen on the
      // picture. Where nothing is left, `up` stands in.
      Vector3 way = Normalized(flight - ahead * glm::dot(flight, ahead));
      if (way == Vector3(0)) way = up;
      // Half the length: with half 0.5, lengthScale 1, speed 4 and velocityScale 0.1 it is 0.5 +
      // 0.2 = 0.7.
      along = way * (half * lengthScale + glm::length(flight) * velocityScale / 2);
      across = glm::cross(way, ahead) * half;
    } else {
      float turn = glm::radians(particle.rotation);
      across = (right * std::cos(turn) + up * std::sin(turn)) * half;
      along = (up * std::cos(turn) - right * std::sin(turn)) * half;
    }
    // Pictures count from the top left, row by row. On a sheet of 4 by 2, a share of 0.6 gives
    // number 4, the first of the lower row.
    int32_t number = static_cast<int32_t>(share * columns.x * columns.y);
    Vector2 low(on.x + picture.x * (number % static_cast<int32_t>(columns.x)),
                on.w - picture.y * (1 + number / static_cast<int32_t>(columns.x)));
    Vector2 high = low + picture;
    // Already turned and scaled in the world, so the item's matrix below only moves it by the
    // object's position.
    Vector3 place = PlaceInWorld(particle) - origin;
    Color color = startColor * Spread(colorOverLife, share);
    mesh->AddQuad({place - across - along, low, color}, {place - across + along, {low.x, high.y}, color},
                  {place + across + along, high, color}, {place + across - along, {high.x, low.y}, color});
  }
  // Needed for the bounds, and for LookOfScene, which doesn't read the vertices of large meshes.
  mesh->Changed();

  DrawItem item = Item(mesh);
  if (!item.material && glows) item.material = &Material::Shared("Add");
  item.texture = texture;
  item.toWorld = glm::translate(Matrix(1), origin);
  items.push_back(item);
}

void ParticleSystem::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("duration", duration);
  fields("loops", loops);
  fields("playsAtOnce", playsAtOnce);
  fields("delay", delay);
  fields("rate", rate);
  fields("bursts", bursts);
  fields("most", most);
  // The names stand in the order of the enum's values; keep both in step.
  fields("shape", shape, {"point", "cone", "sphere", "circle", "box"});
  fields("shapeAngle", shapeAngle);
  fields("shapeRadius", shapeRadius);
  fields("shapeSize", shapeSize);
  fields("staysInWorld", staysInWorld);
  fields("lifetime", lifetime);
  fields("speed", speed);
  fields("startSize", startSize);
  fields("rotation", rotation);
  fields("spin", spin);
  fields("startColor", startColor);
  fields("gravity", gravity);
  fields("drag", drag);
  fields("colorOverLife", colorOverLife);
  fields("sizeOverLife", sizeOverLife);
  fields("sprite", sprite);
  fields("sheet", sheet);
  fields("facing", facing, {"camera", "ground", "flight"});
  fields("lengthScale", lengthScale);
  fields("velocityScale", velocityScale);
  fields("glows", glows);
}

}  // namespace Engine
