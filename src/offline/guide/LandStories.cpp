/*
 * Decides which story is told for a land, a ship or the call from the tower, and hands it to
 * GuideStoryUtils. Begin goes through the lands that have data and sets up the bubble at the
 * tower; OnLandTaken later does the same check for a single land. What was already told is looked
 * up in the player's cache data, so lands and ships do not repeat themselves.
 */
#include "offline/guide/LandStories.h"

#include <algorithm>

#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "engine/input/Picker.h"
#include "engine/scene/Object.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/draw/MapResController.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

using Engine::Object;

namespace {

// That this save has not heard.
bool HasStoryToTell(const NpcLand& land) {
  // A land counts when its row has lines or a guide number above 0, and its index is not yet in
  // the list.
  const auto& told = SimulationDataCenter::Instance().playerGameData->playerCacheData.guideLandList;
  const MetaDemo_Npc& row = *land.landNpcMeta;
  return (!row.story.empty() || row.guide > 0) && std::ranges::find(told, land.index) == told.end();
}

}  // namespace

void LandStories::Begin() {
  for (const auto& [index, land] : TheIsland().actorCtrl->AllNpcLand())
    if (land->LandData()) CheckGuide(land);
  DevilTowerLogic();
}

void LandStories::OnLandTaken(int32_t index) { CheckGuide(TheIsland().actorCtrl->GetNpcLandByIndex(index)); }

// Lines come first, and the row's guide number goes with them as the type of what follows. Only a
// row without lines can move the camera to the main city here. Null is allowed and does nothing.
void LandStories::CheckGuide(NpcLand* npcLand) {
  if (!npcLand || !HasStoryToTell(*npcLand)) return;
  const MetaDemo_Npc& row = *npcLand->landNpcMeta;
  if (!row.story.empty()) {
    GuideStoryUtils::ShowGuideStory(
        {.story = {row.story.begin(), row.story.end()}, .guideType = static_cast<GuideType>(row.guide)});
  } else if (row.guide == static_cast<int32_t>(GuideType::MainBuildingGuide)) {
    MapManager::Instance().cameraCtrl->MoveToTarget(TheIsland().mapCtrl->mainCityPos, true);
    if (auto* window = MapCityBaseInfoWindow::selfCityWindow()) window->SetGuideState(true);
  }
  // Reached whichever branch ran, also when the row has another guide number and no lines.
  SaveUtils::SaveGuideLand(npcLand->index);
}

// Each ship speaks once: the first one the first line, and so on; the last line is there for all others.
void LandStories::ShipTips(const std::string& shipName) {
  const std::vector<std::string>& lines = MetaDemo_Setting::Inst()->shipDialogue;
  PlayerGameData& game = *SimulationDataCenter::Instance().playerGameData;
  const std::vector<std::string>& visited = game.playerCacheData.shipDialogueList;
  // The check for no lines also protects the size() - 1 below, which would wrap around at 0. With
  // three lines, a ship that comes after one other gets the second line, and one that comes after
  // five gets the third.
  if (lines.empty() || std::find(visited.begin(), visited.end(), shipName) != visited.end()) return;
  GuideStoryUtils::ShowGuideStory({.story = {lines[std::min(visited.size(), lines.size() - 1)]}});
  // Comes after the line is chosen, since the choice counts the ships visited so far.
  game.AddShipDialogueList(shipName);
}

// Somebody up there asks for help.
void LandStories::DevilTowerLogic() {
  // A scene without the tower has no bubble, which is no error.
  Object* tower = Object::FindInScene("DevilTower");
  if (!tower) return;
  Object* window = MapResController::GetMapGameObj(SMapConst::PrincessTalkWindow);
  if (!window) return;
  UIComponentUtils::AddFollowTargetComponent(*window, tower, HUDRoot::Get().infoContainer);
  window->SetActive(true);
  // The handler captures this, so the bubble must not be clicked after this object is gone.
  if (auto* collider = window->GetBelow<Engine::BoxCollider>(true))
    Engine::TouchEvents::Of(collider->object).Click.Set([this](Object&) { OnClickHelp(); });
}

void LandStories::OnClickHelp() {
  // Below which a story would wait.
  MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
  TheIsland().fogBlockCtrl->ClosePrice();
  const auto& stories = MetaDemo_Setting::Inst()->savePricessGuide;
  // Nothing can be drawn from an empty list, so this stands before the random choice.
  if (stories.empty()) return;
  int32_t chosen = Engine::Chance().Index(static_cast<int32_t>(stories.size()));
  GuideStoryUtils::ShowGuideStory({.story = {stories[chosen]}});
}

}  // namespace HotFix_Project::VQD
