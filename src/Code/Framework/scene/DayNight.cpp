/*
 * Holds three separate pieces. DayAndNight registers itself as a draw source and hands over a
 * coloured rectangle that fills its camera's view; DayNightRenderer counts fixed steps and now and
 * then writes one shader value to its sprites; BloomConfig reads its entries from data.
 */
#include "Code/Framework/scene/DayNight.h"

#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using namespace Engine;

void DayAndNight::Describe(Fields& fields) { fields("color", m_Color); }

void DayAndNight::OnEnable() {
  m_Material = &Material::Create("Multiply");
  m_Material->queue = 5000;  // after everything
  pane = &Mesh::Create("DayAndNight");
  AddDrawSource(*this);
}

void DayAndNight::OnDisable() {
  // Draw uses the mesh and the material, so it is unregistered before they are destroyed.
  RemoveDrawSource(*this);
  DestroyAsset(m_Material);
  DestroyAsset(pane);
}

void DayAndNight::Draw(std::vector<DrawItem>& items) {
  const Camera* camera = object.Get<Camera>();
  // A mask of 0 has no layer to choose from below.
  if (!camera || camera->cullingMask == 0) return;
  // Right before the camera's eye, in a layer that it sees.
  float depth = camera->nearPlane + (camera->farPlane - camera->nearPlane) * 0.001f;
  auto corner = [&](float x, float y) {
    return Vertex{camera->ViewportToWorld({x, y, depth}), {x, y}, m_Color};
  };
  // The rectangle is built anew on each call, so it follows the camera and a changed colour.
  pane->vertices.clear();
  pane->triangles.clear();
  pane->AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
  pane->Changed();
  DrawItem item;
  item.mesh = pane;
  item.material = m_Material;
  item.queue = m_Material->queue;
  // Takes the lowest layer in the mask: binary 1100 gives layer 2.
  item.layer = std::countr_zero(static_cast<uint32_t>(camera->cullingMask));
  items.push_back(item);
}

void DayNightRenderer::Describe(Fields& fields) {
  fields("frameCount", frameCount);
  fields("renderers", renderers);
  fields("key", key);
  fields("value", value);
}

void DayNightRenderer::FixedUpdate() {
  if (renderers.empty()) return;
  timer += Time().fixedDelta;
  // Waits for 1 / frameCount seconds: with 5 and steps of 0.02, the tenth step writes. The limit
  // is just under 1 because summed steps may fall slightly short. A frameCount of 0 never writes.
  if (timer * static_cast<float>(frameCount) < 0.9999f) return;
  timer = 0;
  for (const Ref<SpriteRenderer>& renderer : renderers) {
    if (!renderer) continue;
    // Changes one key in a copy of the renderer's values and sets it back, so its other values
    // survive.
    PropertyBlock values = renderer->Properties();
    values.floats.Set(key, value);
    renderer->SetProperties(std::move(values));
  }
}

void BloomConfig::Read(const Json& data) {
  for (const Json& entry : data["bloomParamList"].Items()) {
    auto number = [&](const char* name) { return static_cast<float>(entry[name].AsDouble()); };
    bloomParamList.push_back({number("daytimeFactor"), number("intensity"), number("threshold"),
                              number("blurSize"), entry["blurIterations"].AsInt()});
  }
}

}  // namespace HotFix_Project
