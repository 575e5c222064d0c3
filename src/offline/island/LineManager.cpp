/*
 * Draws flowing march lines in two ways. LineManager lends out pooled objects by handle: DrawLine
 * stretches one between two points and writes colour, length and speed into its vertices, and
 * BackLine puts it back. WorldMarchLine is a component that shifts the texture of its own mesh in
 * every Update. Both get that mesh from GiveOwnMesh first, as writing to a shared one would change
 * other lines too.
 */
#include "offline/island/LineManager.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Clock.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using Engine::Mesh, Engine::MeshRenderer, Engine::Object, Engine::Vector2, Engine::Vector3;

namespace {

constexpr const char* linePath = "Res/Prefabs/WorldMap/DrawLine/Line";

// Its own, because colour and length stand in its vertices.
Mesh& GiveOwnMesh(MeshRenderer& renderer) {
  const Mesh* shown = renderer.ShownMesh();
  Mesh& own = Mesh::Create("MarchLine");
  if (shown) {
    own.vertices = shown->vertices;
    own.triangles = shown->triangles;
    own.secondTexture = shown->secondTexture;
  }
  renderer.mesh = &own;
  return own;
}

}  // namespace

int32_t LineManager::DrawLine(Vector3 start, Vector3 end, Engine::Color color, float speed) {
  Object* line = getFromPool();
  Object* body = line ? line->Child(0) : nullptr;
  // Counts up even when no line can be drawn, so the caller gets a handle that BackLine will
  // ignore.
  m_index++;
  if (!body) return m_index;  // its template is missing, which has been logged
  float length = glm::distance(start, end);
  // The line is stretched from its middle: from 0 to 10 it sits at 5 with a length of 10.
  line->SetLocalPosition((start + end) / 2.0f);
  line->SetLocalRotation(Engine::LookRotation(Engine::Normalized(end - start)));
  body->SetLocalScale({1, length, 1});
  if (auto* renderer = body->Get<MeshRenderer>()) {
    renderer->sortingLayer = sortingLayer;
    renderer->sortingOrder = layerOrder;
    Mesh& mesh = *renderer->mesh;
    for (Engine::Vertex& vertex : mesh.vertices) vertex.color = color;
    // Length and speed go into each vertex because nothing here touches a line again once it is
    // drawn. The assignment also gives the list the right size if the template had none.
    mesh.secondTexture.assign(mesh.vertices.size(), Vector2(length, speed));
    mesh.Changed();
  }
  m_drawLines.Add(m_index, line);
  return m_index;
}

void LineManager::BackLine(int32_t handle) {
  Object* line = m_drawLines.Get(handle);
  m_drawLines.Remove(handle);
  if (line) backToPool(line);
}

Object* LineManager::getFromPool() {
  // A line from the pool already has its own mesh, and DrawLine overwrites all that differs
  // between lines.
  if (Object* waiting = m_linePool.Take()) {
    waiting->SetActive(true);
    return waiting;
  }
  if (!m_root) m_root = &Object::Create("LineRoot");
  Object* line = ResourcesManager::LoadSceneObject(linePath, true);
  if (!line) return nullptr;
  line->SetParent(m_root, false);
  if (Object* body = line->Child(0))
    if (auto* renderer = body->Get<MeshRenderer>()) GiveOwnMesh(*renderer);
  return line;
}

void LineManager::backToPool(Object* line) {
  line->SetLocalPosition(Vector3(1000));
  line->SetActive(false);  // it flows, so that each picture would differ
  m_linePool.Put(line);
}

void WorldMarchLine::OnCreate() {
  auto* renderer = object.Get<MeshRenderer>();
  if (!renderer) return;
  mesh = &GiveOwnMesh(*renderer);
  // The original places are kept, since SetMarch scales from them each time; scaling its own
  // results would add up with each call.
  for (const Engine::Vertex& vertex : mesh->vertices) meshUV.push_back(vertex.texture);
  renderer->sortingOrder = ArmyLineSortingOrder;
}

void WorldMarchLine::OnStart() {
  if (start && target) SetMarch(start->Position(), target->Position(), 1, {});
}

void WorldMarchLine::SetMarch(Vector3 from, Vector3 to, float newSpeed, Engine::Color) {
  if (!mesh) return;
  constexpr float thickness = 0.32f, pictureLength = 1.28f;
  float length = glm::distance(from, to);
  object.SetLocalScale({length, thickness, 1});
  object.SetPosition((from + to) / 2.0f);
  object.SetAngles({0, 0, glm::degrees(std::atan2(to.y - from.y, to.x - from.x))});
  animUV = meshUV;
  // The picture repeats with the length instead of being stretched: at a length of 6.4, an
  // original place of 1 becomes 6.4 / 1.28 * 2 = 10.
  for (Vector2& place : animUV) place.x = length * (place.x / pictureLength) * 2;
  for (size_t i = 0; i < mesh->vertices.size(); i++) {
    mesh->vertices[i].color = {0, 1, 0, 1};
    mesh->vertices[i].texture = animUV[i];
  }
  mesh->Changed();
  speed = newSpeed;
}

void WorldMarchLine::Update() {
  // Empty until SetMarch has run with a mesh, so this check also covers a missing mesh.
  if (animUV.empty()) return;
  for (size_t i = 0; i < animUV.size(); i++) {
    // Lowering the texture's x lets the picture move towards higher x, which is where the target
    // lies.
    animUV[i].x -= speed * Engine::Time().delta;
    mesh->vertices[i].texture = animUV[i];
  }
  mesh->Changed();
}

void WorldMarchLine::Describe(Engine::Fields& fields) {
  fields("speed", speed);
  fields("start", start);
  fields("target", target);
}

}  // namespace HotFix_Project
