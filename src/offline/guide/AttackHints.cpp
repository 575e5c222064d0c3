/*
 * Lends a finger from the map's models to the land that is pointed at, and opens one explanation
 * once for each save key. The finger is fetched when first needed, moved from land to land, and
 * given back when there is none to point at.
 */
#include "offline/guide/AttackHints.h"

#include "Code/Framework/core/GamePrefs.h"
#include "engine/scene/Object.h"
#include "map/draw/MapResController.h"
#include "offline/SimulationDataCenter.h"
#include "offline/actors/NpcLand.h"
#include "offline/guide/GuideStory.h"
#include "offline/save/SGameConfig.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project::VQD {

void AttackHints::PointAt(const NpcLand* land) {
  // Cleared first, so that no early return leaves the menu manager with a finger that is gone.
  PopupMenuManager::Instance().pointedAt = nullptr;
  if (!land) {
    MapResController::RecycleMapGameObj(finger, SMapConst::MapGuideFinger3D);
    finger = nullptr;
    return;
  }
  if (!finger) finger = MapResController::GetMapGameObj(SMapConst::MapGuideFinger3D);
  if (!finger) return;
  finger->SetPosition(land->Center());
  finger->SetActive(true);
  PopupMenuManager::Instance().pointedAt = finger;
}

void AttackHints::ExplainWhoMarches() {
  const std::string key = "KnowsWhoMarches_" + SimulationDataCenter::Instance().playerGameData->saveKey;
  if (GamePrefs::GetBool(key)) return;
  GamePrefs::SetBool(key, true);
  GuideStoryUtils::ShowGuideStory({.story = {"guideFront1"}, .isRemark = true});
}

}  // namespace HotFix_Project::VQD
