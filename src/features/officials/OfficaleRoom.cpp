/*
 * Keeps one hall for the whole program: its scene, its camera, its light and the figures standing
 * in it. Preloading brings in the wall pictures one by one and then furnishes the room; opening
 * the hall furnishes it if that has not happened yet. Showing and hiding swap the light with the
 * map's and switch the main camera, so they must alternate, which isShown sees to. Afterwards the
 * panels only turn the camera and choose who is visible.
 */
#include "features/officials/OfficaleRoom.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameSceneManager.h"
#include "Code/Framework/scene/LevelSetting.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Lighting.h"
#include "engine/scene/Tween.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/officials/OfficialGameData.h"
#include "map/camera/CameraUtils.h"
#include "map/flow/SceneModule.h"
#include "model/GameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float turningTime = 0.7f, fieldOfView = 40, fieldOfViewAtGate = 28;
constexpr float roll = 0.48136f;
// Indexed by the value of OfficialCamMoveEnum, so the order must match the enum. The y angle is
// the one that Turn and SwitchCamAnimState adjust.
constexpr Vector3 views[] = {
    {8.832f, 118.6361f, roll}, {8.832f, 190, roll}, {8.832f, 79.31f, roll}, {8.832f, 155.7463f, roll}};
constexpr Vector3 gate{12, 198, roll}, armysView{7.89f, 155.7463f, roll}, armysHero{7.89f, 75, roll};

// Somebody in the hall.
struct Person {
  std::string heroId;
  HeroGameData::Figure figure;

  // Cheap to call again with the same hero, which happens with each change of view. A figure that
  // could not be made is tried again on the next call. An empty hero or a missing place removes
  // the figure.
  void Become(const std::string& hero, Object* place) {
    if (hero == heroId && figure) return;
    heroId = hero;
    figure = hero.empty() || !place ? nullptr : GameData::Instance().HeroData->GetHeroModelByID(hero, *place);
    if (figure) figure->StandInHall();
  }
  void SetActive(bool active) const {
    if (figure) figure->SetActive(active);
  }
};

struct Hall {
  std::shared_ptr<::Frame::Scene::LightMapTemplateSceneParam> scene;
  Ref<Object> room;
  Ref<Camera> camera;
  Lighting otherLight;  // the hall's while the map is shown, and the other way round
  bool isShown = false;
  Person chosen;
  std::map<int32_t, Person> officials;  // by post
  HeroGameData::Figure secretary;

  void Furnish();
  // Null while the room is not loaded or has no such place; callers have to expect that.
  Object* Place(std::string_view name) const {
    return room ? room->FindChild(Format("Places/{0}", {name})) : nullptr;
  }
  void Turn(Vector3 angles, float zoom = fieldOfView) const;
};
constinit Global<Hall> hall;

std::vector<std::string> Pictures() {
  constexpr int32_t walls = 5;
  std::vector<std::string> paths;
  for (int32_t i = 0; i < walls; i++)
    paths.push_back(Format(SceneConst::OfficaleSceneModelLightMapPath, {i}));
  return paths;
}

void Hall::Furnish() {
  // Both the preloading and the opening come here, and the first one does the work. After a failed
  // load the room stays empty, so the next call tries again.
  if (room) return;
  scene = ::Frame::Entrance::sceneManager->LoadLightMapTemplateScene(
      SceneConst::OfficaleSceneModelPath, SceneConst::OfficaleSceneModelLightDataPath, Pictures());
  room = scene ? scene->sceneInstance : nullptr;
  if (!room) return;
  KeepAcrossScenes(*room);
  if (scene->sceneLightingData)
    ::Frame::SceneLightingDataAssigner::AssignSceneLightingData(room, *scene->sceneLightingData, 0);
  // It stays hidden until LoadOfficaleRoom shows it, since it may be furnished while the map is on
  // screen.
  room->SetActive(false);
  otherLight = {.ambient = Color(126 / 255.0f, 174 / 255.0f, 214 / 255.0f), .lightMaps = scene->ligthMaps};
  camera = room->GetBelow<Camera>(true);
  const LevelSetting& level = LevelSetting::CurrentSetting();
  QualityManager::SetSceneQuality(room, level.m_Scene3DLevel);
  QualityManager::SetCameraScene3DQuality(camera, level.m_CameraScene3DLevel);
  // A hall without this place simply has no secretary, and PlaySecretaryInteractiveAnim then does
  // nothing.
  if (Object* place = Place("Secretary"))
    secretary =
        GameData::Instance().HeroData->GetHeroModelByModelID(OfficaleRoomUtils::SercretaryModelID, *place);
  if (secretary) secretary->StandInHall();
}

void Hall::Turn(Vector3 angles, float zoom) const {
  if (!camera) return;
  // The walls are painted from 39 to 231 degrees. As the camera looks down a little, it sees more at the
  // bottom.
  constexpr float firstWall = 39, lastWall = 231, share = 0.93f;
  // Half the width seen, in degrees. At zoom 40 and 16:9, tan 20 is 0.364, times 1.778 and divided
  // by 0.93 gives 0.696, so the reach is about 34.8 and y stays between 73.8 and 196.2. The reach
  // is below 90 on any screen, so the lower bound of 129 at most cannot pass the upper one of at
  // least 141.
  float reach = glm::degrees(std::atan(std::tan(glm::radians(zoom / 2)) * camera->Aspect() / share));
  angles.y = std::clamp(angles.y, firstWall + reach, lastWall - reach);
  // An earlier turn still under way would pull the camera against the new one. Both tweens below
  // are tied to this object, so this ends the zoom as well.
  KillTweens(&camera->object);
  RotateLocal(camera->object, angles, turningTime).SetEase(Ease::InOutQuad);
  TweenFloat(
      &camera->object, [this] { return camera->fieldOfView; },
      [this](float now) { camera->fieldOfView = now; }, zoom, turningTime)
      .SetEase(Ease::InOutQuad);
}

// One after another on other threads, so that no frame has to wait.
void PreLoadPictures(size_t first) {
  const std::vector<std::string> pictures = Pictures();
  // Ends the chain: with all the pictures loaded once, the room can be built.
  if (first == pictures.size()) return hall->Furnish();
  ResourcesManager::LoadResourceAsync<Texture>(
      pictures[first], [path = pictures[first], first](Texture* picture) {
        ResourcesManager::Unload(path, picture, false);  // it waits in the pool
        PreLoadPictures(first + 1);
      });
}

}  // namespace

void OfficaleRoomUtils::PreLoadOfficaleRoom() {
  ResourcesManager::LoadSceneObjectAsync(SceneConst::OfficaleSceneModelPath, [](Object*) {
    // Asked when the loading is done and not when it was ordered, since the panel or the room may
    // have changed by then.
    bool canBeSeen = BaseUIProcessor::HasPanel(PanelID::OfficialListPanel);
    if (canBeSeen && !hall->room) PreLoadPictures(0);
  });
}

void OfficaleRoomUtils::LoadOfficaleRoom() {
  hall->Furnish();
  // If the hall is already shown, a second swap would give it back the map's light.
  if (!hall->room || hall->isShown) return;
  hall->isShown = true;
  std::swap(SceneLighting(), hall->otherLight);
  hall->room->SetActive(true);
  CameraUtils::ShowMainCameraActive(false);
  UIManager::Hide3DSceneUI();
  ShowOfficials();
}

void OfficaleRoomUtils::HideOfficaleSceneModel() {
  if (!hall->isShown) return;
  hall->isShown = false;
  std::swap(SceneLighting(), hall->otherLight);
  if (hall->room) hall->room->SetActive(false);
  CameraUtils::ShowMainCameraActive(true);
  UIManager::Show3DSceneUI();
}

// The camera

Camera* OfficaleRoomUtils::OfficialCamera() { return hall->camera; }

// The chosen one stands at the same share of the screen's width, whatever its shape.
void OfficaleRoomUtils::SwitchCamAnimState(OfficialCamMoveEnum view) {
  constexpr float placeOfChosen = 103, designAspect = 16.0f / 9;
  Vector3 angles = views[static_cast<size_t>(view)];
  bool showsChosen = view == OfficialCamMoveEnum::LEFT || view == OfficialCamMoveEnum::APPOINT_LEFT;
  // Only the distance from the chosen one's angle is scaled. A y of 118.6361 stays as it is at
  // 16:9; at 4:3 it becomes 103 + 15.6361 * 0.75, about 114.7. Turn still clamps the result to the
  // walls.
  if (showsChosen && hall->camera)
    angles.y = placeOfChosen + (angles.y - placeOfChosen) * hall->camera->Aspect() / designAspect;
  hall->Turn(angles);
}
void OfficaleRoomUtils::SetRecruitSceneState(bool state) {
  // The officials are hidden while the camera is at the gate and return when it turns back. The
  // narrower zoom there also lets Turn keep y at 198, which at zoom 40 would be cut to about 196.2
  // on a 16:9 screen.
  for (const auto& [post, official] : hall->officials) official.SetActive(!state);
  state ? hall->Turn(gate, fieldOfViewAtGate) : SwitchCamAnimState(OfficialCamMoveEnum::RIGHT);
}
void OfficaleRoomUtils::SwitchCamAnimStateByArmy(bool forward) {
  if (!hall->camera) return;
  // The angles are set at once and without Turn's clamping; a turn still running would overwrite
  // them in the next frame.
  KillTweens(&hall->camera->object);
  hall->camera->object.SetLocalAngles(forward ? armysHero : armysView);
}

// Who is there

void OfficaleRoomUtils::LoadOfficial3DModel(const std::string& heroId) {
  hall->chosen.Become(heroId, hall->Place("Chosen"));
  SetOfficaleModelState(true);
}

// He stands there alone: of others a screen would show only the feet.
void OfficaleRoomUtils::SetOfficaleModelState(bool state) {
  hall->chosen.SetActive(state);
  // Either the chosen one is visible or those at the posts, never both.
  for (const auto& [post, official] : hall->officials) official.SetActive(!state);
}

void OfficaleRoomUtils::ShowOfficials() {
  using enum CommonOfficial::OfficialFunctionType;
  for (auto post : {Train, Treatment, Collection}) {
    const auto official = GameData::Instance().OfficialData->GetOfficerInfoByOfficialType(post);
    const std::string hero = official ? official->heroId.value_or("") : "";
    // The places of the posts are named by the number of the post, the same names the panel makes
    // clickable.
    Object* place = hall->Place(ToText(static_cast<int32_t>(post)));
    hall->officials[static_cast<int32_t>(post)].Become(hero, place);
    if (place) place->SetActive(!hero.empty());  // or one could touch nobody
  }
}

void OfficaleRoomUtils::PlaySecretaryInteractiveAnim(std::string_view trigger) {
  if (hall->secretary) hall->secretary->PlayAction(trigger);
}

Object* OfficaleRoomUtils::PlaceOf(std::string_view name) { return hall->Place(name); }

}  // namespace HotFix_Project
