/*
 * Builds the map's controllers, takes them through the map's start and tears them down again.
 * InitMap makes everything and enters the first state; AskServerForMap goes on once the player's
 * lands and cities are both known; ShowMap shows the world, and OnCloudEffectDone opens it for
 * touches. After that OnLateUpdate drives the controllers and the leader each frame. Whether
 * touches count is worked out in one place, UpdateInput, from the clouds and the list of blockers.
 */
#include "map/data/MapManager.h"

#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/log/Debug.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneLandController.h"
#include "map/flow/MapFrameActionController.h"
#include "map/flow/MapLeader.h"
#include "map/flow/MapSceneController.h"
#include "map/flow/MapSceneState.h"
#include "map/flow/MapStartCloudEffectController.h"
#include "map/menus/MapPopupMenuController.h"
#include "model/GameData.h"
#include "schema/messages/session.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

namespace {

MapSceneGameData& SceneData() { return *GameData::Instance().MapSceneData; }

}  // namespace

MapManager::~MapManager() = default;

// The vector owns the controller; the field only points to it and is valid until End.
template <class T>
void MapManager::Make(T*& field) {
  auto controller = std::make_unique<T>();
  field = controller.get();
  controllers.push_back(std::move(controller));
}

// The field is emptied before Dispose runs, so whatever looks there meanwhile finds null. A second
// End does nothing, which the clouds' controller needs: it is ended when they have parted, and
// again with the map.
template <class T>
void MapManager::End(T*& field) {
  IMapController* controller = std::exchange(field, nullptr);
  if (!controller) return;
  controller->Dispose();
  std::erase_if(controllers, [&](auto& owned) { return owned.get() == controller; });
}

// Each may ask for those before it while it is made.
void MapManager::InitController() {
  Make(sceneStateCtrl);
  Make(mapFrameActionCtrl);
  Make(cameraCtrl);
  Make(sceneFrameTickCtrl);
  Make(sceneLandCtrl);
  Make(sceneMoveMsgCtrl);
  Make(sceneCtrl);
  Make(resCtrl);
  Make(startCloudEffectCtrl);
  Make(popupMenuCtrl);
}

void MapManager::DisposeControllers() {
  // InitMap comes through here too, and the first time there is nothing to drop.
  if (controllers.empty()) return;
  haveCloudsParted = false;
  inputBlockers.clear();  // the next map is free, whatever has become of them
  // Must run while the leader and the camera still exist: if touches were on, it tells both that
  // they are off.
  UpdateInput();
  if (leader) std::exchange(leader, nullptr)->Dispose();
  End(startCloudEffectCtrl);
  End(cameraCtrl);
  End(resCtrl);
  End(mapFrameActionCtrl);
  End(sceneCtrl);
  End(sceneMoveMsgCtrl);
  End(sceneLandCtrl);
  End(sceneFrameTickCtrl);
  End(popupMenuCtrl);
  End(sceneStateCtrl);
  UpdateManager::RemoveLateUpdate({this, &MapManager::OnLateUpdate});
}

void MapManager::Dispose() {
  DisposeControllers();
  Singl::Dispose();
}

void MapManager::InitMap() {
  DisposeControllers();
  UIManager* interface = UIManager::GetInst();
  if (interface && !HUDRoot::Get().go) HUDRoot::Create(interface->sceneLayer->object);
  InitController();
  UpdateManager::AddLateUpdate({this, &MapManager::OnLateUpdate});
  sceneStateCtrl->InitStateMachine();
  popupMenuCtrl->InitPopupMenu();
  leader = &TheMapLeader();
  // Goes before sceneCtrl->Init, which reads the position that the leader sets here.
  leader->Init();
  sceneCtrl->Init(SceneData().curPlayerX, SceneData().curPlayerZ);
  sceneStateCtrl->StateMachine().ChangeState<InitMapState>();
}

void MapManager::EnterMap() { leader->Enter(); }

// The two kinds of information may come in either order; the later one sends the request if it was
// already wanted.
void MapManager::SetSelfLandInfoInit() {
  isSelfLandInfoInit = true;
  if (isWaitingForInfo && isSelfCityInfoInit) AskServerForMap();
}
void MapManager::SetSelfCityInfoInit() {
  isSelfCityInfoInit = true;
  if (isWaitingForInfo && isSelfLandInfoInit) AskServerForMap();
}

void MapManager::AskServerForMap() {
  // If only the lands are known, this becomes true and the call ends with the log line.
  // SetSelfCityInfoInit then calls again, it becomes false, and the request goes out.
  isWaitingForInfo = !isSelfLandInfoInit || !isSelfCityInfoInit;
  if (isWaitingForInfo)
    return Debug::LogError(" SendEnterMapMsg error isSelfLandInfoInit={0},isSelfCityInfoInit={1}",
                           isSelfLandInfoInit, isSelfCityInfoInit);
  SceneData().FindHome();  // his cities may have been told of since the map was built
  sceneCtrl->Init(SceneData().curPlayerX, SceneData().curPlayerZ);
  sceneStateCtrl->StateMachine().ChangeState<EnterMapState>();
  NetManager::Instance().Send(
      Game::Protocols::CgEnterMap{.x = SceneData().curPlayerX, .y = SceneData().curPlayerZ});
}

void MapManager::ShowMap() {
  sceneStateCtrl->StateMachine().ChangeState<MapShowState>();
  sceneCtrl->ShowWorldMap();
}

void MapManager::OnCloudEffectDone() {
  // Set before UpdateInput, which allows no touches without it.
  haveCloudsParted = true;
  UpdateInput();
  End(startCloudEffectCtrl);
  sceneStateCtrl->StateMachine().ChangeState<SceneMapState>();
  leader->Begin();
}

void MapManager::SetIsCanInputInteractive(bool value, const Engine::Referable& who) {
  // Erasing first keeps one entry for each blocker. If A blocks twice and B once, there are two
  // entries; A's release leaves B's, and the map stays blocked.
  std::erase(inputBlockers, &who);
  if (!value) inputBlockers.emplace_back(&who);
  UpdateInput();
}

void MapManager::UpdateInput() {
  std::erase(inputBlockers, nullptr);  // who has gone
  const bool isFree = haveCloudsParted && inputBlockers.empty();
  // Goes on only when the answer has changed, so LetGo is called once when touches end and not in
  // each frame.
  if (std::exchange(_isCanInputInteractive, isFree) == isFree) return;
  if (!isFree && leader) leader->LetGo();
  if (cameraCtrl) cameraCtrl->SetInputState(isFree);
}

void MapManager::OnLateUpdate() {
  // Asked each frame because a blocker that has gone doesn't report it; its entry just turns null.
  UpdateInput();
  sceneStateCtrl->UpdateController();
  sceneCtrl->UpdateController();
  mapFrameActionCtrl->FrameTick();
  if (leader) leader->Update();
}

}  // namespace HotFix_Project
