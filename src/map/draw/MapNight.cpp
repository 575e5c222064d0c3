/*
 * Holds one factor for the whole map and draws by it: by day the mask and the lights add nothing,
 * and towards night the mask's tint and the lights' alpha grow with it.
 */
#include "map/draw/MapNight.h"

#include "engine/base/Global.h"

namespace HotFix_Project {

using namespace Engine;

namespace {
struct Hour {
  float factor = 0;
};
constinit Global<Hour> hour;
}  // namespace

float MapNight::Factor() { return hour->factor; }
void MapNight::Set(float factor) { hour->factor = Clamp01(factor); }

void NightMask::Draw(std::vector<DrawItem>& items) {
  const float night = MapNight::Factor();
  if (night <= 0) return;
  const size_t before = items.size();
  MeshRenderer::Draw(items);
  // Begins at before, so that what others have put in the list keeps its tint.
  for (size_t i = before; i < items.size(); i++) items[i].tint = Mix(Color(), color, night);
}

void NightLight::Draw(std::vector<DrawItem>& items) {
  const float night = MapNight::Factor();
  if (night <= 0) return;
  const size_t before = items.size();
  SpriteRenderer::Draw(items);
  for (size_t i = before; i < items.size(); i++) items[i].tint.a *= night;
}

}  // namespace HotFix_Project
