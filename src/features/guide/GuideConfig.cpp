#include "features/guide/GuideConfig.h"

#include "features/guide/ClickUIGuideInfo.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/ShowTextureGuideInfo.h"

namespace HotFix_Project {

GuideChapter GuideConfig::GUIDE_CONFIG_1() {
  constexpr float delay = 10, slide = 5;
  return {std::make_shared<ShowTextureGuideInfo>(
      delay, slide,
      std::vector<std::string>{"Res/UI/UITexture/Alliance/alliance_ditu.png",
                               "Res/UI/UITexture/Bag/bj002.png", "Res/UI/UITexture/Pay/Bg_img_shop.png",
                               "Res/UI/UITexture/Bag/bj002.png"})};
}

GuideChapter GuideConfig::FirstSteps() {
  constexpr int32_t welcome = 21, wayToAHero = 3, wayBack = 4;
  return {std::make_shared<DialogueGuideInfo>(welcome), std::make_shared<ClickUIGuideInfo>(wayToAHero),
          std::make_shared<ClickUIGuideInfo>(wayBack)};
}
GuideChapter GuideConfig::FirstLand(Engine::Vector2Int land) {
  constexpr int32_t talk = 22;
  return {std::make_shared<DialogueGuideInfo>(talk), std::make_shared<ClickLandGuideInfo>(land)};
}

GuideChapter GuideConfig::GUIDE_CONFIG_2() {
  return {std::make_shared<DialogueGuideInfo>(21),    std::make_shared<ClickLandGuideInfo>(),
          std::make_shared<ShowUIGuideInfo>(),        std::make_shared<DialogueGuideInfo>(12),
          std::make_shared<ControlCameraGuideInfo>(), std::make_shared<CollectCountGuideInfo>(),
          std::make_shared<DialogueGuideInfo>(13)};
}

}  // namespace HotFix_Project
