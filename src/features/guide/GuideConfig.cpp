/*
 * Builds the guide's chapters as lists of steps, and looks up city levels by the level of a land.
 * Each call for a chapter makes new step objects, so nothing a step remembers passes into another
 * run.
 */
#include "features/guide/GuideConfig.h"

#include "features/guide/ClickUIGuideInfo.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/ShowTextureGuideInfo.h"

namespace HotFix_Project {

int32_t UnlockFunctionInfo::GetNeedCityLevel(int32_t landLevel) const {
  int32_t level = 0;
  // With the levels 1, 3, 5, land 2 gives 3, but land 3, the last, gives 0 here, though the other
  // overload gives 5 for it.
  return landLevel < std::ssize(_arr) && GetNeedCityLevel(landLevel, level) ? level : 0;
}
bool UnlockFunctionInfo::GetNeedCityLevel(int32_t landLevel, int32_t& needCityLevel) const {
  // Lands count from 1, the vector from 0. An unknown land still writes needCityLevel, as 0.
  const bool isKnown = landLevel >= 1 && landLevel <= std::ssize(_arr);
  needCityLevel = isKnown ? _arr[static_cast<size_t>(landLevel - 1)] : 0;
  return isKnown;
}

GuideChapter GuideConfig::GUIDE_CONFIG_1() {
  constexpr float delay = 10, slide = 5;
  constexpr Engine::Rect store{0.42f, 0.03f, 0.58f, 0.58f}, chest{0, 0, 0.62f, 0.62f};
  return {std::make_shared<ShowTextureGuideInfo>(
      delay, slide,
      std::vector<ShowTextureGuideInfo::Picture>{
          {"Res/UI/UITexture/Alliance/alliance_ditu.png", "openingLords"},
          {"Res/UI/UITexture/Bag/bj002.png", "openingGold", store},
          {"Res/UI/UITexture/Pay/Bg_img_shop.png", "openingMarket"},
          {"Res/UI/UITexture/Bag/bj002.png", "openingYours", chest}})};
}

GuideChapter GuideConfig::GUIDE_CONFIG_2() {
  return {std::make_shared<DialogueGuideInfo>(21),    std::make_shared<ClickLandGuideInfo>(),
          std::make_shared<ShowUIGuideInfo>(),        std::make_shared<DialogueGuideInfo>(12),
          std::make_shared<ControlCameraGuideInfo>(), std::make_shared<CollectCountGuideInfo>(),
          std::make_shared<DialogueGuideInfo>(13)};
}

}  // namespace HotFix_Project
