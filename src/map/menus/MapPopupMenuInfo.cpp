/*
 * Gives the sprites behind titles and buttons by type, and the places of the buttons. The first
 * layer stands in a row, with one place on a circle for numbers that don't fit; the second layer
 * is left to PopupMenuAsset.
 */
#include "map/menus/MapPopupMenuInfo.h"

#include <array>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

using Engine::Vector3;

namespace {

struct SpriteInfo {
  const char *titleBg, *buttonBg, *decoBg;
};
constexpr std::array<SpriteInfo, 4> sprites{
    {{"common_di095", MapPopupMenuItemBgInfo::DefalutButtonBg, "zjm011"},
     {"common_di095", "zjm013", "zjm011"},
     {"common_di095", "zjm013", "zjm011"},
     {"common_di095", "zjm013", "zjm011"}}};
// A negative type becomes a huge size_t, so at() throws for it just as it does from 4 up.
const SpriteInfo& Sprites(int32_t type) { return sprites.at(static_cast<size_t>(type)); }

}  // namespace

const char* MapPopupMenuItemBgInfo::GetTitleBg(int32_t type) { return Sprites(type).titleBg; }
const char* MapPopupMenuItemBgInfo::GetButtonBg(int32_t type) { return Sprites(type).buttonBg; }
const char* MapPopupMenuItemBgInfo::GetDecoBg(int32_t type) { return Sprites(type).decoBg; }

BtnItemPattern MapPopupMenuInfo::GetLayerOneMenuButtonStyle(int32_t index, int32_t totalCount) {
  constexpr int32_t most = 7;
  constexpr float apart = 180;
  if (index >= 0 && index < totalCount && totalCount <= most)
    return GenerateButtonPopupMenuItemHorizontalStyle(index, totalCount, apart);
  Engine::LogError(Engine::Format("GetLayerOneMenuButtonStyle wrong: {0}/{1}", {index, totalCount}));
  // -90 turns into 180 from above, so the stray button stands at about (0, -400), straight below.
  return GenerateButtonPopupMenuItemStyle(radius, -90);
}

BtnItemPattern MapPopupMenuInfo::GetLayerTwoMenuButtonStyle(int32_t index, int32_t totalCount) {
  return PopupMenuAsset::GetLayerTwoMenuButtonStyle(index, totalCount);
}

BtnItemPattern MapPopupMenuInfo::GenerateButtonPopupMenuItemHorizontalStyle(int32_t index, int32_t totalCount,
                                                                            float range) {
  // Centres the row on x = 0: at 180 apart, three buttons stand at -180, 0 and 180, and two at -90
  // and 90.
  const float place = static_cast<float>(index) - static_cast<float>(totalCount - 1) * 0.5f;
  return {.bgPos = {place * range, -280, 0}, .lblPosition = {0, -62, 0}};
}

BtnItemPattern MapPopupMenuInfo::GenerateButtonPopupMenuItemStyle(float r, float angle) {
  return {.bgPos = GetLocalPositionAtCircle(r, 90 - angle), .lblPosition = {69, -13, 0}};
}

Vector3 MapPopupMenuInfo::GetLocalPositionAtCircle(float r, float angleDegree) {
  // Sine goes to x and cosine to y, so that 0 points up and 90 to the right.
  const float angle = glm::radians(angleDegree);
  return {std::sin(angle) * r, std::cos(angle) * r, 0};
}

}  // namespace HotFix_Project
