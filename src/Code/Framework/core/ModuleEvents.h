// The module events that features share. An event of one feature alone stands in that feature's folder.
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "Code/Framework/core/ModuleEvent.h"
#include "engine/base/Math.h"

namespace Engine {
struct Gesture;
}

namespace HotFix_Project {

// Names are enough here, since the events hold only pointers to these classes. Who follows such a
// pointer includes the definition.
struct ChatContent;  // a line of the chat grid
class MapArmyNodeData;
class MapCityData;
class MapEventNodeData;
class MapLandNodeData;
namespace ArmyConfig {
struct ArmyEventData;
}

// The program

struct ME_NetConnectStateChange : ModuleEvent {  // of the game server's link
  int32_t connectState = 0;                      // one of NetConst
  std::string msg;
};
// Carries no values, like the other events without fields: a listener must read what it needs
// elsewhere.
struct ME_PlayerDataInitFinish : ModuleEvent {};
struct ME_SceneSwitch : ModuleEvent {
  std::string sceneName, assetPath;
  bool isAsync = false;
};
struct ME_SetInputInteractive : ModuleEvent {
  bool enable = false;
};

// Touches on the map

struct ME_InputGesture : ModuleEvent {
  // Not owned by the event, and null unless the raiser sets it.
  Engine::Gesture* gesture = nullptr;  // what one listener changes, the next one reads
};
// Each of these travels under the key of its own class. A listener to ME_InputDrag doesn't hear
// ME_InputPinch, and one to ME_InputGesture hears none of them, unless the raiser sets a key.
struct ME_InputTouchStart : ME_InputGesture {};
struct ME_InputSimpleTap : ME_InputGesture {};
struct ME_InputDragStart : ME_InputGesture {};
struct ME_InputDrag : ME_InputGesture {};
struct ME_InputDragEnd : ME_InputGesture {};
struct ME_InputPinch : ME_InputGesture {};
struct ME_InputPinchIn : ME_InputGesture {};
struct ME_InputPinchOut : ME_InputGesture {};
struct ME_InputPinchEnd : ME_InputGesture {};
struct ME_InputCancel2Fingers : ME_InputGesture {};

// The map

enum class StartCloudEffectStateEnum : int32_t { Play, Stop, Reversal };
struct ME_MapStartCloudEffect : ModuleEvent {
  StartCloudEffectStateEnum state = StartCloudEffectStateEnum::Play;
  // Empty unless the raiser sets it, and calling an empty one throws, so test it first.
  std::function<void()> callback;  // when the effect is over
};
struct ME_MoveCamToGrid : ModuleEvent {
  // Whole tile numbers, where ME_MoveCamToPos takes a point with fractions.
  Engine::Vector2Int pos{0};  // a tile
};
struct ME_MoveCamToPos : ModuleEvent {
  Engine::Vector3 pos{0};
};
struct ME_CameraWorldPosChange : ModuleEvent {
  Engine::Vector3 pos{0};
};
struct ME_CameraZoomChange : ModuleEvent {};
struct ME_VisionGridPosChange : ModuleEvent {  // the tile in the middle of the view
  int32_t gridX = 0, gridZ = 0;
};
struct ME_StartRecon : ModuleEvent {
  // A listener must cast it to exactly the type that the raiser put in; std::any converts nothing.
  std::any tileData;
};

// Update is the default in the four events below, so who raises an Add or a Del must say so.
enum class MapSceneDataChangeType : int32_t { Update, Add, Del };
struct ME_SceneArmyDataChange : ModuleEvent {
  // A plain pointer, null by default. Events are heard at once, so it need only be valid during
  // the dispatch; a listener that keeps it must know how long the data lives.
  MapArmyNodeData* armyData = nullptr;
  MapSceneDataChangeType state = MapSceneDataChangeType::Update;
};
struct ME_SceneCityDataChange : ModuleEvent {
  MapCityData* cityData = nullptr;
  MapSceneDataChangeType state = MapSceneDataChangeType::Update;
};
struct ME_SceneEventDataChange : ModuleEvent {
  MapEventNodeData* eventData = nullptr;
  MapSceneDataChangeType state = MapSceneDataChangeType::Update;
};
struct ME_SceneLandDataChange : ModuleEvent {
  MapLandNodeData* landData = nullptr;
  MapSceneDataChangeType state = MapSceneDataChangeType::Update;
};

// Armies and soldiers

struct ME_Armymgr_Init : ModuleEvent {};
struct ME_ArmyStateUpdate_Event : ModuleEvent {};
struct ME_Army_ActionState : ModuleEvent {
  // Shared: a listener may copy the pointer and use the data after the dispatch. It is null if the
  // raiser sets nothing.
  std::shared_ptr<ArmyConfig::ArmyEventData> data;
};
struct ME_Army_ItemClick : ModuleEvent {
  std::shared_ptr<ArmyConfig::ArmyEventData> data;
};
// No name stands for 0, so a zeroed value is not NONE.
enum class TrainQueueOperateTypeEnum : int32_t { ADD = 1, DELETE = 2, NONE = 99 };
struct ME_MainUI_TrainQueueOperate : ModuleEvent {
  TrainQueueOperateTypeEnum type = TrainQueueOperateTypeEnum::NONE;
  int32_t soliderId = 0;
  float duration = 0;
};
struct ME_MainUI_TrainQueueFinish : ModuleEvent {
  int64_t uniqueId = 0;
};
struct ME_UpdateSoldierCountInfo : ModuleEvent {};
struct ME_UpdateTreatmentCountInfo : ModuleEvent {};

// The player

struct ME_PlayerDataFlush : ModuleEvent {};  // name or avatar were edited
struct ME_PlayerFlag : ModuleEvent {
  std::string flagData;
};
struct ME_PlayerCityLevelChange : ModuleEvent {
  // Both levels come along, so a listener can tell a rise from a fall: 4 and 5 is one level up.
  int32_t preCityLevel = 0, curCityLevel = 0;
};
struct ME_PlayerTotalPowerChange : ModuleEvent {
  // Take differences in 64 bits too, as a total may exceed 2147483647.
  int64_t preTotalPower = 0, curTotalPower = 0;
};
struct ME_HonorPointChange : ModuleEvent {
  // The new value stands first here, unlike in the two events above. Designated initializers must
  // follow this order.
  int32_t honorPoint = 0, oldHonorPoint = 0;
};
struct ME_RefreshPhysicalStrength : ModuleEvent {
  int32_t curPhysicalStrength = 0, maxPhysicalStrength = 0;
};
struct ME_RefreshPower : ModuleEvent {};
struct ME_RefreshResource : ModuleEvent {};

// The main screen

struct ME_MainUIHead : ModuleEvent {};
struct ME_MainUI_UpdateCount : ModuleEvent {};  // of what is unread
struct ME_MainUI_UpdateRedPoint : ModuleEvent {};
struct ME_ResourceControl : ModuleEvent {
  bool isShow = false;
};
struct ME_ChatNotify : ModuleEvent {};
struct ME_AllianceChat : ModuleEvent {
  std::shared_ptr<ChatContent> content;
};

// The officials

enum class OpenState : int32_t {
  RecruitPanel = 3,
  RecruitSubPanel = 4,
  LeftToggles = 5,
  LeftTogglesOpen = 6,
  OpenAppointment = 7,
  None = 99
};
struct ME_UpdateOfficialPanelOpenState : ModuleEvent {
  // Left unset it is 0, which differs from None and from the other names above.
  OpenState state = OpenState{};
};
struct ME_OpenOfficialModel : ModuleEvent {
  int32_t panelIdToOpen = 0;
};
struct ME_UpdateOfficialModel : ModuleEvent {
  std::string heroId;
};
struct ME_SyncCollectionNumToOfficial : ModuleEvent {
  int64_t num = 0;
};
struct ME_UpdateOfficialToggleStamina : ModuleEvent {};
struct ME_UpdateOfficialToggleTreatment : ModuleEvent {};

}  // namespace HotFix_Project
