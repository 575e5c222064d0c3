/*
 * Gives each sprite below a city's root its own copy of the day and night material, and takes it
 * back later. Init notes every renderer with its old and new material in made, and lists it in the
 * DayNightRenderer on the root. UpdateDayNight only passes the hour's factor to that component.
 * After OnDispose, Init can run again.
 */
#include "map/draw/DayNightSpriteRenders.h"

#include "Code/Framework/resources/SpriteList.h"
#include "Code/Framework/scene/DayNight.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "map/draw/MapResController.h"

namespace HotFix_Project {

using Engine::Color;
using ::Frame::Components::SpriteList;

namespace {

// 111 is as bright as the picture itself.
constexpr Color OfPicture(float red, float green, float blue) {
  return {red / 111, green / 111, blue / 111, 1};
}
constexpr std::pair<const char*, Color> colors[] = {{"_DayColor", OfPicture(111, 111, 111)},
                                                    {"_NightColor", OfPicture(18, 18, 30)},
                                                    {"_LightColor", OfPicture(129, 91, 23)},
                                                    {"_RoofColor", {0, 0, 0, 1}},
                                                    {"_FlagColor", {0, 0, 0, 1}}};

}  // namespace

void DayNightSpriteRenders::Init(Engine::Object* cityRoot) {
  // A second run would note the copies as the old materials, so a living render stops it.
  if (!cityRoot || render) return;
  const auto* nightMasks = cityRoot->Get<SpriteList>();
  render = &cityRoot->GetOrAdd<DayNightRenderer>();
  for (auto* renderer : cityRoot->GetAllBelow<Engine::SpriteRenderer>()) {
    if (!renderer->sprite) continue;
    const Engine::Sprite* mask =
        nightMasks ? nightMasks->GetSprite(renderer->sprite->name + "_mask") : nullptr;
    Engine::Material& material = Engine::Material::Copy(MapResController::DayNightMat());
    // Without a mask the sprite's own texture is set, so the copy does not keep the template's.
    material.values.textures.Set("_MaskTex", mask ? mask->texture : renderer->sprite->texture);
    for (const auto& [name, color] : colors) material.values.SetColor(name, color);
    made.push_back({renderer, renderer->SharedMaterial(), &material});
    renderer->SetSharedMaterial(&material);
    render->renderers.push_back(renderer);
  }
}

void DayNightSpriteRenders::UpdateDayNight(float daytimeFactor) {
  if (render) render->value = daytimeFactor;
}

void DayNightSpriteRenders::OnDispose() {
  for (const Made& one : made) {
    // The old material goes back before the copy is destroyed. A renderer may be gone by now, but
    // its copy must still be destroyed here.
    if (one.renderer) one.renderer->SetSharedMaterial(one.before);
    Engine::DestroyAsset(one.material);
  }
  made.clear();
  Engine::Destroy(render);
  render = nullptr;
}

}  // namespace HotFix_Project
