// The chapters of the guide: their steps, in their order, and what the player may not do meanwhile.
#pragma once

#include "features/guide/GuideManager.h"

namespace HotFix_Project {

// From which level of the city on something is open to him, by the level of a land.
class UnlockFunctionInfo {
 public:
  explicit UnlockFunctionInfo(std::vector<int32_t> cityLevels) : _arr(std::move(cityLevels)) {}
  int32_t GetNeedCityLevel(int32_t landLevel) const;  // 0 where it isn't known, and for the highest land
  bool GetNeedCityLevel(int32_t landLevel, int32_t& needCityLevel) const;

 private:
  std::vector<int32_t> _arr;
};

struct GuideConfig {
  static GuideChapter GUIDE_CONFIG_1();
  static GuideChapter GUIDE_CONFIG_2();  // no chapter takes it yet
  static GuideChapter GetGuideChapterInfo(int32_t /*chapterId*/) { return GUIDE_CONFIG_1(); }

  static constexpr int32_t GUIDE_FORBIDDEN_CHAPTER_1 =
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_SHOW_LAND_UI |
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_CAMERA |
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_SHOW_CITY_TOP_UI |
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_SHOW_CITY_INFO;
  static constexpr int32_t GUIDE_FORBIDDEN_CHAPTER_2 =
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_SHOW_LAND_UI |
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_CAMERA |
      GuideForbiddenFunctionType::GUIDE_FORBIDDEN_SHOW_CITY_TOP_UI;
};

}  // namespace HotFix_Project
