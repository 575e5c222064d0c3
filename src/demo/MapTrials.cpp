/*
 * Small helpers that work on the object they are attached to. Three act in every Update: one draws
 * a cone of debug lines, one turns a soldier to its target, one forces a drawing order. The last
 * waits for messages and passes them on to the world, the server link or the save.
 */
#include "demo/MapTrials.h"

#include "Code/Framework/log/DebugDraw.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "map/draw/ActorAnimController.h"
#include "map/draw/ActorUtils.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix_Project {

using Engine::Vector2;
using Engine::Vector3;

void ColliderTest::Describe(Engine::Fields& fields) { fields("distance", distance); }

Vector3 ColliderTest::Corner(float degrees) const {
  return object.Position() + Engine::AngleAxis(degrees, {0, 1, 0}) * object.Forward() * distance;
}

void ColliderTest::Update() {
  constexpr Engine::Color red{1, 0, 0, 1};
  Vector3 eye = object.Position(), left = Corner(-30), ahead = Corner(0), right = Corner(30);
  for (const auto& [from, to] :
       {std::pair(eye, left), {eye, ahead}, {eye, right}, {ahead, left}, {ahead, right}})
    DebugDrawUtil::DrawLine(from, to, red);
}

// A point is inside a triangle when the three triangles it forms with the corners add up to the
// whole area, give or take 0.01. Only x and z count. The cone is two flat-ended triangles, as
// Update draws them, so at 15 degrees a distance of 1.2 reaches just 1.16.
bool ColliderTest::Test(Vector3 point) const {
  auto area = [](Vector3 a, Vector3 b, Vector3 c) {
    return std::abs((b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z)) / 2;
  };
  auto isIn = [&](Vector3 a, Vector3 b, Vector3 c) {
    return std::abs(area(a, b, c) - area(a, b, point) - area(a, point, c) - area(point, b, c)) <= 0.01f;
  };
  Vector3 eye = object.Position(), ahead = Corner(0);
  return isIn(eye, Corner(-30), ahead) || isIn(eye, Corner(30), ahead);
}

void SoldierDirTest::Describe(Engine::Fields& fields) {
  fields("actorAnim", actorAnim);
  fields("target", target);
}

void SoldierDirTest::Update() {
  if (!target || !actorAnim) return;
  VQD::ActorUtils::SetDirState(actorAnim, nullptr, object.Position(), target->Position(),
                               actorAnim->AnimState(), Vector3(0));
}

void SortTest::Describe(Engine::Fields& fields) {
  fields("order", order);
  fields("layer", layer);
}

// Written anew each time, so renderers that join later get the order too.
void SortTest::Update() {
  for (auto* renderer : object.GetAllBelow<Engine::Renderer>()) {
    renderer->sortingOrder = order;
    renderer->sortingLayer = layer;
  }
}

void TestOp::OnMessage(std::string_view method, std::string_view) {
  // Pause and focus are opposites: "Pause" tells the world it is paused and out of focus, "Resume"
  // the reverse.
  auto background = [](bool enters) {
    Engine::TheWorld().TellPause(enters);
    Engine::TheWorld().TellFocus(!enters);
  };
  if (method == "Pause") background(true);
  if (method == "Resume") background(false);
  if (method == "Disconnect") ::Common::GameServer::Disconnect();
  if (method == "Reconnect") ::Common::EventMgr::FireEvent(::Common::TEventType::TryReconnect);
  if (method == "Save") VQD::SimulationDataCenter::Instance().SaveSer().TrySave(true);
}

}  // namespace HotFix_Project
