// The steps that a chapter of the guide is made of. Each waits for events of its kind, which the manager
// hands on, and shows meanwhile what the player is to do. The pictures of the opening and the way along
// buttons have files of their own.
#pragma once

#include <any>
#include <memory>
#include <optional>

#include "engine/base/Ref.h"
#include "features/guide/GuideConst.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class BaseGuideInfo : public Engine::Referable, public std::enable_shared_from_this<BaseGuideInfo> {
 public:
  const GuideTriggerTypeEnum guideType;

  explicit BaseGuideInfo(GuideTriggerTypeEnum guideType) : guideType(guideType) {}
  virtual void StartGuide() {}
  virtual void UpdateGuide(const std::any& /*event*/) {}
  // Clears up, and the next step begins. Nothing may follow this call: the step may be gone.
  virtual void EndGuide();
  virtual void Reset() {}
};

// Steps that only hold the place of what is still to be decided: nothing shows, nothing ends them, and
// nothing is kept from the player.
template <GuideTriggerTypeEnum kind>
struct OpenGuideInfo : BaseGuideInfo {
  OpenGuideInfo() : BaseGuideInfo(kind) {}
};
using EnterSceneGuideInfo = OpenGuideInfo<GuideTriggerTypeEnum::GUIDE_ENTER_SCENE>;
using ControlCameraGuideInfo = OpenGuideInfo<GuideTriggerTypeEnum::GUIDE_CONTROL_CAMERA>;
using ShowUIGuideInfo = OpenGuideInfo<GuideTriggerTypeEnum::GUIDE_SHOW_UI>;
using OccupyLandCountGuideInfo = OpenGuideInfo<GuideTriggerTypeEnum::GUIDE_OCCUPY_LAND_COUNT>;

// A talk of MetaStoryDialogue. Its screen tells when the last line has been read.
class DialogueGuideInfo : public BaseGuideInfo {
 public:
  explicit DialogueGuideInfo(int32_t dialogID)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_DIALOGUE), _dialogID(dialogID) {}
  void StartGuide() override;
  void UpdateGuide(const std::any& event) override;
  void Reset() override;

 private:
  int32_t _dialogID;
};

// Something that the player is to do so many times. The device counts, from run to run; the event after the
// last one that counts ends the step.
class CountGuideInfo : public BaseGuideInfo {
 public:
  void UpdateGuide(const std::any& event) override;

 protected:
  using Key = std::string (*)();
  CountGuideInfo(GuideTriggerTypeEnum kind, Key key, int32_t needed)
      : BaseGuideInfo(kind), key(key), needed(needed) {}

 private:
  Key key;
  int32_t needed;
};
struct CollectCountGuideInfo : CountGuideInfo {
  CollectCountGuideInfo()
      : CountGuideInfo(GuideTriggerTypeEnum::GUIDE_COLLECT_COUNT, &GuideConst::GUIDE_SAVE_KEY_COLLECT_COUNT,
                       GuideConst::GUIDE_COLLECT_NUM) {}
};
struct TrainCountGuideInfo : CountGuideInfo {
  TrainCountGuideInfo()
      : CountGuideInfo(GuideTriggerTypeEnum::GUIDE_TRAIN_COUNT, &GuideConst::GUIDE_SAVE_KEY_TRAIN_COUNT,
                       GuideConst::GUIDE_TRAIN_NUM) {}
};

// A place on the map, which its event names: a tile. Without one it is a land beside the player's city.
class LandGuideInfo : public BaseGuideInfo {
 public:
  void StartGuide() override;
  void UpdateGuide(const std::any& event) override;
  void Reset() override;

 protected:
  LandGuideInfo(GuideTriggerTypeEnum kind, std::optional<Engine::Vector2Int> wantedPos)
      : BaseGuideInfo(kind), wantedPos(wantedPos) {}

 private:
  std::optional<Engine::Vector2Int> wantedPos;
};
// He is to touch it.
struct ClickLandGuideInfo : LandGuideInfo {
  explicit ClickLandGuideInfo(std::optional<Engine::Vector2Int> wantedPos = {})
      : LandGuideInfo(GuideTriggerTypeEnum::GUIDE_CLICK_LAND, wantedPos) {}
};
// He is to fetch what lies there.
struct GetResGuideInfo : LandGuideInfo {
  explicit GetResGuideInfo(std::optional<Engine::Vector2Int> wantedPos = {})
      : LandGuideInfo(GuideTriggerTypeEnum::GUIDE_GET_RES, wantedPos) {}
};

// The map is to be moved until it stands at a place.
class SwipLandGuideInfo : public BaseGuideInfo {
 public:
  explicit SwipLandGuideInfo(Engine::Vector3 endPos)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_CLICK_LAND), wantedPos(endPos) {}
  void UpdateGuide(const std::any& event) override;

 private:
  Engine::Vector3 wantedPos;
};

}  // namespace HotFix_Project
