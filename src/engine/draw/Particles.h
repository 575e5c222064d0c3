// Many small pictures that are born, fly and fade: smoke, sparks, fire, coins. Templates describe them:
//
//   <ParticleSystem rate="30" lifetime="0.6 1.2" speed="1 2" startSize="0.3 0.5" shape="cone" shapeAngle="20"
//                   colorOverLife="#FFE08000; #FFB040FF; #A0301000" sizeOverLife="0 0.4, 1 1.5"
//                   glows="true"/>
//
// Ranges are the least and the most; chance picks between. A system starts when it becomes active, and
// anew each time that it does.
#pragma once

#include "engine/base/Random.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Curve.h"

namespace Engine {

class ParticleSystem : public Renderer {
 public:
  enum class Shape : int32_t { Point, Cone, Sphere, Circle, Box };
  enum class Facing : int32_t { Camera, Ground, Flight };  // Flight: stretched along the way it flies

  // Emission

  float duration = 5;  // of one round
  bool loops = true;
  bool playsAtOnce = true;
  float delay = 0;
  float rate = 10;              // a second
  std::vector<Vector2> bursts;  // each a time in the round and a count
  int32_t most = 1000;          // at a time
  Shape shape = Shape::Cone;    // a cone opens upwards; out of the others they fly outwards, in a box upwards
  float shapeAngle = 25;
  float shapeRadius = 0.1f;
  Vector3 shapeSize{1};
  bool staysInWorld = false;  // once born, they do not follow the object

  // At birth

  Vector2 lifetime{1, 1};
  Vector2 speed{1, 1};
  Vector2 startSize{1, 1};
  Vector2 rotation{0, 0}, spin{0, 0};  // degrees, and degrees a second
  Color startColor;

  // Over their life

  float gravity = 0;                 // what they gain downwards, a second
  float drag = 0;                    // the share of their speed that they lose in a second
  std::vector<Color> colorOverLife;  // evenly spread
  Curve sizeOverLife{std::vector<CurveKey>{{0, 1}}};

  // Look

  Ref<Sprite> sprite;   // none: a soft dot
  Vector2 sheet{1, 1};  // columns and rows of pictures on the sprite, shown one after the other
  Facing facing = Facing::Camera;
  float lengthScale = 1, velocityScale = 0;  // of those that face their flight: by size, and by speed
  bool glows = false;                        // adds its light to what is behind, when it has no material

  void Play(bool withChildren = true);
  // No more are born; those that live fly on.
  void Stop(bool withChildren = true);
  void Clear();
  bool IsPlaying() const { return playing; }  // until it is stopped, or over and empty
  size_t Count() const { return particles.size(); }

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  struct Particle {
    Vector3 position, velocity;
    float age = 0, lifetime = 1, size = 1, rotation = 0, spin = 0;
  };
  void Simulate();
  void Emit(float time, float step);
  int32_t RoomFor(float count) const;  // of so many, those that may live
  void Add(float age);
  Vector3 PlaceInWorld(const Particle& particle) const;

  std::vector<Particle> particles;
  Ref<Mesh> mesh;
  Random chance;
  float clock = 0;  // of this round; below 0 while it is delayed
  float owed = 0;   // a part of a particle, from the last step
  bool playing = false, emitting = false;
};

}  // namespace Engine
