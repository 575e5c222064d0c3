// Lets the sprites of one city follow the hour by themselves: each gets a material of its own, with lights
// that go on by night where its mask says so. The masks stand in the SpriteList on the city's root, named
// like the sprite and "_mask".
#pragma once

#include <vector>

#include "engine/base/Ref.h"

namespace Engine {
class Material;
class Object;
class SpriteRenderer;
}  // namespace Engine

namespace HotFix_Project {

class DayNightRenderer;

class DayNightSpriteRenders {
 public:
  DayNightSpriteRenders() = default;
  DayNightSpriteRenders(const DayNightSpriteRenders&) = delete;
  ~DayNightSpriteRenders() { OnDispose(); }

  void Init(Engine::Object* cityRoot);  // once, until it is disposed
  void UpdateDayNight(float daytimeFactor);
  size_t RenderCount() const { return made.size(); }
  void OnDispose();  // the sprites have their old materials again

 private:
  struct Made {
    Engine::Ref<Engine::SpriteRenderer> renderer;
    Engine::Ref<Engine::Material> before, material;
  };
  std::vector<Made> made;
  Engine::Ref<DayNightRenderer> render;
};

}  // namespace HotFix_Project
