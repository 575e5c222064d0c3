// Lines on the ground along which armies march. They flow from the start to the end.
#pragma once

#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Idle.h"
#include "engine/base/OrderedMap.h"
#include "engine/draw/Mesh.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class LineManager : public Singleton<LineManager> {
 public:
  int32_t sortingLayer = 1;  // that of armies
  int32_t layerOrder = 0;

  // Gives a handle, from 1 on, to be returned with BackLine.
  int32_t DrawLine(Engine::Vector3 start, Engine::Vector3 end, Engine::Color color, float speed);
  void BackLine(int32_t handle);  // one that is not on show is ignored

 private:
  Engine::Object* getFromPool();
  void backToPool(Engine::Object* line);

  Engine::Ref<Engine::Object> m_root;
  Engine::Idle<Engine::Ref<Engine::Object>> m_linePool;
  Engine::OrderedMap<int32_t, Engine::Ref<Engine::Object>> m_drawLines;
  int32_t m_index = 0;
};

// A line between two objects of a template.
class WorldMarchLine : public Engine::Component {
 public:
  static constexpr int32_t ArmyLineSortingOrder = 7000;

  float speed = 0;
  Engine::Ref<Engine::Object> start, target;

  void SetMarch(Engine::Vector3 start, Engine::Vector3 end, float speed, Engine::Color color);

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void Update() override;

 private:
  Engine::Ref<Engine::Mesh> mesh;
  std::vector<Engine::Vector2> animUV, meshUV;
};

}  // namespace HotFix_Project
