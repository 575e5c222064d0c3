/*
 * Turns module events, touches and server messages into calls on the map's controllers, its leader
 * and the overview. One processor drives the clouds. Another offers each drag to the leader first
 * and gives it to the camera if the leader declines, while taps go to the popup menu. A third
 * moves the camera on request and keeps the map blocked while the officials' list covers it.
 * Controllers are fetched from MapManager at each event and not kept, since they come and go with
 * the map.
 */
#include "map/flow/MapModule.h"

#include <algorithm>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "engine/device/Device.h"
#include "engine/input/Gestures.h"
#include "engine/scene/Timer.h"
#include "map/camera/InputManager.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapLeader.h"
#include "map/flow/MapSceneState.h"
#include "map/flow/MapStartCloudEffectController.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/overview/MapOverview.h"
#include "model/DiffEventHandler.h"
#include "model/GameData.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIManager.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

using Engine::Gesture;

class Map_Effect_Processor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &Map_Effect_Processor::OnHandleStartCloudEffect}};
  }

 private:
  void OnHandleStartCloudEffect(const ME_MapStartCloudEffect& event) {
    MapStartCloudEffectController* clouds = MapManager::Instance().startCloudEffectCtrl;
    if (!clouds) return;  // they have parted for good
    switch (event.state) {
      case StartCloudEffectStateEnum::Play:
        return clouds->PlayCloudEffect();
      case StartCloudEffectStateEnum::Stop:
        return clouds->StopCloudEffect();
      case StartCloudEffectStateEnum::Reversal:
        // The event's callback is used for this state alone.
        return clouds->ReversalCloudEffect(event.callback);
    }
  }
};

// A tap opens a menu. A drag moves the camera, unless the map's leader takes it.
class Map_Input_Processor : public Processor {
 public:
  // On<> names the event for handlers that take no argument to tell it by. All three pinch events
  // share one handler, which passes on only that something has happened.
  ListeningTable ListenModuleEvents() override {
    return {{this, &Map_Input_Processor::OnHandInputSimpleTap},
            {this, &Map_Input_Processor::OnHandInputDragStart},
            {this, &Map_Input_Processor::OnHandInputDrag},
            {this, &Map_Input_Processor::OnHandInputDragEnd},
            On<ME_InputPinchIn>(this, &Map_Input_Processor::OnHandInputPinch),
            On<ME_InputPinchOut>(this, &Map_Input_Processor::OnHandInputPinch),
            {this, &Map_Input_Processor::OnHandInputCancel2Fingers},
            {this, &Map_Input_Processor::OnHandInputTouchStart},
            On<ME_InputPinchEnd>(this, &Map_Input_Processor::OnHandInputPinch)};
  }

 private:
  struct Place {
    Engine::Vector3 worldPos;
    int32_t index;  // of the tile, or -1
  };
  // Of the figure that is seen there, else of the ground. Who was taken by his head isn't put down behind the
  // place that he is seen on.
  Place PlaceUnder(const Gesture& gesture) const {
    const Engine::Camera& eye = *UIManager::GetInst()->MainCamera();
    // The figure's tile gives both position and index here, and grip isn't subtracted.
    if (auto tile = TheMapLeader().FindFigure(eye.ScreenRay(gesture.position)))
      return {MapUtils::GridPosToWorldPos(tile->x, tile->y, true), MapUtils::GetIndexFromGrid(*tile)};
    // If a drag began with the ground at x = 12 under the finger and the figure's tile at x = 10,
    // grip is 2. With the finger over x = 15 the place is then x = 13, so the piece keeps its
    // distance from the finger.
    const Engine::Vector3 worldPos = GroundUnder(gesture) - grip;
    return {worldPos, MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(worldPos))};
  }
  static Engine::Vector3 GroundUnder(const Gesture& gesture) {
    return ::Frame::Utils::GameCameraUtils::GetWorldPos(*UIManager::GetInst()->MainCamera(),
                                                        gesture.position);
  }
  static bool CanInput() { return MapManager::Instance().IsCanInputInteractive(); }
  static Code::Map::InputManager& Camera() { return Code::Map::InputManager::Instance(); }

  void OnHandInputSimpleTap(const ME_InputSimpleTap& event) {
    if (!CanInput()) return TheMapLeader().TouchInVain();
    MapManager::Instance().popupMenuCtrl->OnClickMapNode(*event.gesture);
  }
  void OnHandInputDragStart(const ME_InputDragStart& event) {
    if (!CanInput()) return TheMapLeader().TouchInVain();
    // PlaceUnder subtracts grip, so what the last drag left there would shift this one's start.
    grip = Engine::Vector3(0);
    const Place place = PlaceUnder(*event.gesture);
    // Who took the drag isn't remembered here: Drag and EndDrag ask the leader again. Its answers
    // have to agree through one drag, or the camera would get a swipe whose start it never saw.
    if (TheMapLeader().StartDrag(place.index)) {
      grip = GroundUnder(*event.gesture) - place.worldPos;
      GameSounds::Answer(AudioConst::TAP);
    } else {
      Camera().OnSwipeStart(*event.gesture);
    }
    // Happens whoever has taken the drag.
    MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
  }
  void OnHandInputDrag(const ME_InputDrag& event) {
    // The leader isn't told here: when touches were turned off in the middle of a drag, MapManager
    // has already called LetGo.
    if (!CanInput()) return;
    Gesture& gesture = *event.gesture;
    Engine::Vector2 screen(Engine::TheDevice().screenWidth, Engine::TheDevice().screenHeight);
    // Keeps the finger on the screen: at a width of 1080, an x of 1100 becomes 1080 and one of -15
    // becomes 0. The event's own gesture is changed, so the camera gets the clamped position as
    // well.
    gesture.position = glm::clamp(gesture.position, Engine::Vector2(0), screen);
    Place place = PlaceUnder(gesture);
    // A drag that the leader has taken still goes to the camera, but through MoveByDir instead of
    // as a swipe.
    if (TheMapLeader().Drag(place.index, place.worldPos))
      MapManager::Instance().cameraCtrl->MoveByDir(gesture);
    else
      Camera().OnSwipe(gesture);
  }
  void OnHandInputDragEnd(const ME_InputDragEnd& event) {
    if (!CanInput()) return;
    Place place = PlaceUnder(*event.gesture);
    if (TheMapLeader().EndDrag(place.index, place.worldPos))
      GameSounds::Answer(AudioConst::TAB);  // a piece is set down
    else
      Camera().OnSwipeEnd(*event.gesture);
  }
  void OnHandInputPinch() {
    if (CanInput()) Camera().OnPinch();
  }
  // Also while the map takes no touches: else the next finger would count as a second one.
  void OnHandInputCancel2Fingers(const ME_InputCancel2Fingers& event) {
    Camera().OnCancel2Fingers(*event.gesture);
  }
  void OnHandInputTouchStart(const ME_InputTouchStart& event) {
    if (CanInput()) Camera().OnTouchStart(*event.gesture);
  }

  Engine::Vector3 grip{0};  // where on the ground the finger seems to be, seen from what it drags
};

// Being Referable, it can stand as a blocker of the map's input and own the timer that lifts the
// block.
class Map_WorldMap_Processor : public Processor, public Engine::Referable {
 public:
  ListeningTable ListenModuleEvents() override {
    using namespace Game::Protocols;
    return {
        {this, &Map_WorldMap_Processor::OnMoveCamToGrid},
        {this, &Map_WorldMap_Processor::OnOpenCloseUIEvent},
        On<ME_MapStartCloudEffect>(this, &Map_WorldMap_Processor::OnNewMap),
        {this, &Map_WorldMap_Processor::OnMapPopupMenuState},
    };
  }
  void OnRegister() override {
    using namespace Game::Protocols;
    // Hears only updates of the level inside the player's info, not every change to the player.
    DiffEventHandler::RegisterEventListener(
        {this, &Map_WorldMap_Processor::OnCityLvUpdate}, DiffType::Update,
        {ModelsSchema::Player::playerInfo, ModelsSchema::PlayerInfo::level});
  }

 private:
  void OnMoveCamToGrid(const ME_MoveCamToGrid& event) {
    if (MapCameraController* camera = MapManager::Instance().cameraCtrl)
      camera->MoveToTarget(event.pos, true);
  }

  // The officials' list covers the map. When it is closed the player is back at the own city.
  void OnOpenCloseUIEvent(const ME_OpenCloseUI& event) {
    MapManager& map = MapManager::Instance();
    // Without a sceneStateCtrl there is no map, and so no state to change.
    if (event.panelId != PanelID::OfficialListPanel || !map.sceneStateCtrl) return;
    if (event.operateType == OpenOrClose::OPEN) {
      Engine::CancelTimers(this);  // he is back before the map was free again
      // Blocks in its own name, so other blockers neither lift this nor are lifted by it.
      map.SetIsCanInputInteractive(false, *this);
      if (PopupMenuManager::Instance().IsActive()) map.popupMenuCtrl->HidePopupMenu(false);
      map.sceneStateCtrl->StateMachine().ChangeState<SceneOfficialState>();
      return;
    }
    MapUtils::MoveToSelfCity();
    // The map stays blocked for half a second after the camera is sent home. If the list is closed
    // and opened again after 0.3 seconds, the timer is cancelled above and the block stays.
    Engine::CallAfter(this, 0.5, [this] {
      // Fetched again because the map may have been disposed of while the timer ran.
      MapManager& map = MapManager::Instance();
      if (!map.sceneStateCtrl) return;
      map.SetIsCanInputInteractive(true, *this);
      map.sceneStateCtrl->StateMachine().ChangeState<SceneMapState>();
    });
  }

  // Who has logged in again in the hall is still there.
  void OnNewMap() {
    // Building a map clears all blockers, so an open list has to block the new one again. This
    // runs at each cloud event, whatever its state; repeats do no harm, as a blocker is entered
    // once. A list that is still loading counts as open.
    const BaseUIPanel* hall = PanelManager::Instance().GetShowPanel(PanelID::OfficialListPanel);
    if (hall && (hall->IsShown() || hall->isLoading))
      MapManager::Instance().SetIsCanInputInteractive(false, *this);
  }

  void OnMapPopupMenuState(const ME_PopupMenuState& event) {
    MapPopupMenuController* menus = MapManager::Instance().popupMenuCtrl;
    // When the menu closes, the mark on the selected land goes too. Opening is left alone here.
    if (!event.ShowPopupMenu && menus) menus->SetLandSelectEffectState(false);
  }

  void OnCityLvUpdate(const Game::Protocols::EventParam& param) {
    GameData::Instance().MapSelfData->OnCityLvUpdate(param);
  }
};

class Map_BigWorldMap_Processor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &Map_BigWorldMap_Processor::OnSendScalingCityList}};
  }

 private:
  void OnSendScalingCityList(const Game::Protocols::GcSendScalingCityList& message) {
    MapOverview::Receive(message);
  }
};

ProcessorList MapModule::ListProcessors() {
  // Two of these hear ME_MapStartCloudEffect: Map_Effect_Processor plays the clouds, and
  // Map_WorldMap_Processor renews its input block.
  return New<Map_Effect_Processor, Map_WorldMap_Processor, Map_Input_Processor, Map_BigWorldMap_Processor>();
}

}  // namespace HotFix_Project
