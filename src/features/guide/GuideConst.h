// The words of the guide that leads a new player through the game server's world, in chapters of steps.
#pragma once

#include <string>

#include "engine/base/Math.h"

namespace HotFix_Project {

enum class GuideChapterTypeEnum : int32_t {
  GUIDE_CHAPTER_1,
  GUIDE_CHAPTER_2,
  GUIDE_CHAPTER_3,
  GUIDE_CHAPTER_4,
  GUIDE_CHAPTER_5
};

// The kind of a step, and of the events that it waits for.
enum class GuideTriggerTypeEnum : int32_t {
  GUIDE_ENTER_SCENE,
  GUIDE_DIALOGUE,
  GUIDE_GET_RES,
  GUIDE_CONTROL_CAMERA,
  GUIDE_COLLECT_COUNT,
  GUIDE_CLICK_LAND,
  GUIDE_SHOW_TEXTURE,
  GUIDE_OCCUPY_LAND_COUNT,
  GUIDE_UNLOCK_FORBIDDEN_FUNCTION,
  GUIDE_SHOW_UI,
  GUIDE_CLICK_UI,
  GUIDE_TRAIN_COUNT,
  GUIDE_DEFAULT
};

// What the guide keeps from the player for a while, as bits.
struct GuideForbiddenFunctionType {
  enum : int32_t {
    GUIDE_FORBIDDEN_NONE = 0,
    GUIDE_FORBIDDEN_SHOW_LAND_UI = 2,
    GUIDE_FORBIDDEN_CAMERA = 4,
    GUIDE_FORBIDDEN_SHOW_CITY_TOP_UI = 8,
    GUIDE_FORBIDDEN_SHOW_CITY_INFO = 16,
    GUIDE_FORBIDDEN_RECRUIT = 32,
    GUIDE_FORBIDDEN_SHOW_GOTO_WORLD = 64,
    GUIDE_FORBIDDEN_OFFICE_QUEUE = 128
  };
};

// What a row of MetaGuide points at.
enum class GuideClickTypeEnum : int32_t {
  CLICK_UI = 1,
  CLICK_SCROLL_VIEW = 2,
  CLICK_LAND = 3,
  CLICK_CITY = 4,
  CLICK_SECRETARY = 5,
  NONE = 99
};

struct GuideConst {
  static constexpr int32_t GUIDE_CHAPTER_COUNT = 1;
  static constexpr int32_t GUIDE_COLLECT_NUM = 5, GUIDE_TRAIN_NUM = 10;
  static constexpr Engine::Vector3 OFFICIAL_SECRETARY_UI_POSITION{202, 198, 0};  // in the hall

  // Where this device keeps how often the player has done something. The last one counts for all players.
  static std::string GUIDE_SAVE_KEY_COLLECT_COUNT();
  static std::string GUIDE_SAVE_KEY_TRAIN_COUNT();
  static constexpr const char* GUIDE_OCCUPY_LAND_COUNT = "GUIDE_OCCUPY_LAND_COUNT";
};

}  // namespace HotFix_Project
