/*
 * Plays the show of a scouting order and ends it with the city's screen or, when the order is
 * refused, with the plain map. The steps hand on to each other: ShowStartRecon sends the order and
 * covers the screen, PlayAnim turns the sky, the end of that turn brings the second effect, and a
 * timer then calls OnStopGetReconEffect. `place` is set while a show runs, and both ways out empty
 * it and open the main panel again through ShowMap.
 */
#include "features/world/ReconController.h"

#include <utility>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/scene/Object.h"
#include "features/world/InfoRows.h"
#include "features/world/PanelID.h"
#include "features/world/ReconUtils.h"
#include "map/camera/CameraUtils.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "schema/messages/battle.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::Vector3;

namespace {

constexpr Vector3 _showEffectOffset(0, 5, 0);
constexpr int32_t loops = 3;
constexpr Vector3 twoTurns(0, -720, 0);
constexpr float loopTime = 2.5f, infoTime = 2;
constexpr int32_t cityTarget = 3;

// What the loaded copies are given: their place below the container that moves.
constexpr LoadTemplateComponent::Options inPlace{true, true, true, true, true};

}  // namespace

void ReconController::ShowStartRecon(MapLandNodeData* land) {
  if (!land) return;
  // The order goes out before anything is hidden: when SendOrTell gives false, the screen stays as
  // it was and a show already running goes on.
  if (land->IsCityBase() && !NetManager::Instance().SendOrTell(Game::Protocols::CgRecon{
                                .x = land->TilePosX(), .y = land->TilePosZ(), .targetType = cityTarget}))
    return;
  place = {land->x, land->y};
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  PanelUtils::ClosePanel(PanelID::ResourceBarPanel);
  ShowMask(true);
  CameraUtils::JumpToPos(*place, false);  // the hawk is worth seeing
  GameSounds::Play(AudioConst::SPY);

  Engine::Object& sky = GameInstance::ReconEffectContainerTran();
  // What is left of an earlier show has to stop here, or its timer or its turn would end the new
  // one too soon.
  _handle.Cancel();
  flight.Kill();
  getInfoEffect.SetActive(false);
  startEffect.LoadTemplate(RECON_START_EFFECT_PATH, &sky, inPlace);
  startEffect.SetActive(true);
  PlayAnim();
}

// The sky turns, not the hawk: so the time runs even when there is no picture of it.
void ReconController::PlayAnim() {
  Engine::Object& sky = GameInstance::ReconEffectContainerTran();
  sky.SetPosition(MapUtils::GridPosToWorldPos(place->x, place->y, true) + _showEffectOffset);
  sky.SetLocalAngles(Vector3(0));
  // One loop turns 720 degrees in 2.5 seconds, so three loops make six full turns in 7.5 seconds;
  // with infoTime the whole show lasts 9.5. As -720 degrees face the same way as 0, Beyond360 is
  // asked for.
  flight = Engine::RotateLocal(sky, twoTurns, loopTime, Engine::Turn::Beyond360)
               .SetEase(Engine::Ease::Linear)
               .SetLoops(loops)
               .SetOwner(this)
               .OnComplete({this, &ReconController::OnPlayGetReconEffect});
}

void ReconController::OnPlayGetReconEffect() {
  startEffect.SetActive(false);
  getInfoEffect.LoadTemplate(RECON_GET_EFFECT_INFO_PATH, &GameInstance::ReconEffectContainerTran(), inPlace);
  getInfoEffect.SetActive(true);
  _handle.Call(infoTime, [this] { OnStopGetReconEffect(); });
}

void ReconController::CallBack(int32_t x, int32_t z) {
  // An empty place equals no tile, so a refusal that comes after the end, or for a tile given up
  // for a newer one, changes nothing.
  if (place != Engine::Vector2Int(x, z)) return;
  place.reset();
  flight.Kill();
  _handle.Cancel();
  startEffect.SetActive(false);
  ShowMap();
}

void ReconController::ShowMap() {
  getInfoEffect.SetActive(false);
  PanelUtils::OpenPanel(PanelID::MainUIPanel);  // the resource bar comes with it
  ShowMask(false);
}

void ReconController::OnStopGetReconEffect() {
  ShowMap();
  if (std::string key = GamePrefsConst::FirstRecon(); !GamePrefs::HasKey(key)) GamePrefs::SetBool(key, true);
  // Dereferenced without a check, because CallBack cancels the timer whenever it empties place.
  // Emptied here, it leaves a later refusal nothing to stop.
  const Engine::Vector2Int target = *std::exchange(place, std::nullopt);
  MapLandNodeData* land = Scene().GetMapLandTileDataByPos(target.x, target.y);
  if (!land) return;  // it has left the view meanwhile
  if (!land->IsCityBase()) return Debug::LogError("ReconController 未处理侦查地块!");
  ReconViewModelPtr found = ReconUtils::ReportOf(land);
  if (!found) return;
  PanelUtils::OpenPanel(PanelID::MapCityInfoPanel, found);
  CameraUtils::JumpToPos(target, false);
  PlaceInfo::ShowMenuAgain(target);
}

void ReconController::ShowMask(bool isShown) {
  // The mask is loaded at its first showing and then kept, only switched on and off; hiding one
  // that was never loaded does nothing.
  if (!_waitingObj && isShown) {
    _waitingObj = ResourcesManager::LoadSceneObject(RECON_WAITING_PATH, true);
    if (_waitingObj) UIManager::AddGuideChild(*_waitingObj, false);
  }
  if (_waitingObj) _waitingObj->SetActive(isShown);
}

ReconController::~ReconController() {
  flight.Kill();
  if (_waitingObj) ResourcesManager::Unload(RECON_WAITING_PATH, _waitingObj, true);
}

}  // namespace HotFix_Project
