// The shapes of a model as what a ray of light meets. What is round stays round, however near one looks.
#pragma once

#include <array>

#include "tools/content/Model.h"

namespace Content {

class Solids {
 public:
  struct Hit {
    float distance = 0;
    int shape = -1;  // none
    Engine::Vector3 normal{0};
    explicit operator bool() const { return shape >= 0; }
  };

  explicit Solids(std::vector<ModelShape> shapes);

  // What is met first, in steps of the direction's length.
  Hit Cast(Engine::Vector3 from, Engine::Vector3 direction, float reach) const;
  // The same, where it is known which shape that is.
  Hit CastOn(int shape, Engine::Vector3 from, Engine::Vector3 direction) const;
  // The colour there: dabs of paint lie on the shapes.
  Engine::Vector3 ColorAt(int shape, Engine::Vector3 point) const;
  // How a skin lies on the shape.
  Engine::Vector2 PlaceAt(int shape, Engine::Vector3 normal, Engine::Vector3 point) const;

  // How far the shapes reach along a way, from the first to the last.
  Engine::Vector2 ReachAlong(Engine::Vector3 way) const;

  const ModelShape& operator[](int shape) const { return solids[static_cast<size_t>(shape)].shape; }
  size_t Count() const { return solids.size(); }

 private:
  struct Solid {
    ModelShape shape;
    size_t number;  // in the recipe: dabs lie on what stands before them
    // Into the shape's own space: where a point lies there, and where a direction leads.
    std::array<Engine::Vector3, 3> rows{};
    Engine::Vector3 shift{0};
    Engine::Vector3 PointIn(Engine::Vector3 point) const { return WayIn(point) + shift; }
    Engine::Vector3 WayIn(Engine::Vector3 way) const {
      auto along = [&](const Engine::Vector3& row) { return row.x * way.x + row.y * way.y + row.z * way.z; };
      return {along(rows[0]), along(rows[1]), along(rows[2])};
    }
    std::vector<std::pair<Engine::Vector3, Engine::Vector2>>
        sides;                 // of an edged one: normal; distance at the foot, at the top
    std::vector<size_t> dabs;  // that lie on it
    Engine::Vector3 low{INFINITY}, high{-INFINITY};
  };
  struct Branch {
    Engine::Vector3 low, high;
    int first, count;  // solids, where it is the last one
    int left = -1, right = -1;
  };
  int Divide(int first, int count);
  static bool Meet(const Solid& solid, Engine::Vector3 from, Engine::Vector3 direction, Hit& hit);

  std::vector<Solid> solids;
  std::vector<Solid> dabs;
  std::vector<Branch> branches;
};

}  // namespace Content
