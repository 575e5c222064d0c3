/*
 * Each step shows its hint in StartGuide, checks events in UpdateGuide and clears the screen in
 * Reset. EndGuide joins them: it resets the step and has the manager start the next. A step with
 * nothing to show ends while it starts, so the chain goes on without the player.
 */
#include "features/guide/GuideSteps.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideManager.h"
#include "features/guide/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityLandEffectUtils.h"
#include "model/GameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;

void BaseGuideInfo::EndGuide() {
  // The manager drops its pointer during the call below, so this one keeps the step alive until
  // the end. Reset comes first, or it would wipe away what the next step has just put on the
  // screen.
  auto self = shared_from_this();
  Reset();
  GuideManager::Instance().UpdateCurrGuideInfo();
}

// Talks

void DialogueGuideInfo::StartGuide() {
  GuideGameData& data = *GameData::Instance().GuideData;
  data.DiaLogList = GuideGameData::GetDiaLogByGroupId(_dialogID);
  data.DiaIndex = 0;
  if (data.DiaLogList.empty()) return EndGuide();
  PanelUtils::OpenPanel(PanelID::GuideDiaLogPanel);
}

void DialogueGuideInfo::UpdateGuide(const std::any&) {
  // Ends only a talk that has been read past its last line.
  const GuideGameData& data = *GameData::Instance().GuideData;
  if (data.DiaIndex >= std::ssize(data.DiaLogList)) EndGuide();
}

void DialogueGuideInfo::Reset() {
  // The emptied list tells the talk screen that no further talk has begun.
  GameData::Instance().GuideData->DiaLogList.clear();
  PanelUtils::ClosePanel(PanelID::GuideDiaLogPanel);
}

// Counting

void CountGuideInfo::UpdateGuide(const std::any&) {
  // With needed at 3, three events raise the count to 3 and the fourth ends the step. A count
  // already full from an earlier run ends it at the first event.
  const int32_t count = GamePrefs::GetInt(key());
  if (count >= needed) return EndGuide();
  GamePrefs::SetInt(key(), count + 1);
  GamePrefs::Save();
}

// On the map

void LandGuideInfo::StartGuide() {
  // The random land is kept, so a second start of this step points at the same one.
  if (!wantedPos) wantedPos = GameData::Instance().MapSceneData->RandomMainCityAroundLandNodesPos();
  if (*wantedPos == Vector2Int(0)) return EndGuide();  // he has no city
  ME_MoveCamToGrid move;
  move.pos = *wantedPos;
  GameFrame::DispatchEvent(move);
  MapCityAttakLandEffectUtils::ShowGuideAttackLand(wantedPos->x, wantedPos->y);
  guideType == GuideTriggerTypeEnum::GUIDE_GET_RES ? GuideEntity::ShowCollectionAt(*wantedPos)
                                                   : GuideEntity::PointAtTile(*wantedPos);
}

void LandGuideInfo::UpdateGuide(const std::any& event) {
  // The cast gives null for an event of another type. The step that moves the map shares the kind
  // GUIDE_CLICK_LAND but expects a Vector3, so the kind alone is not enough.
  const auto* tile = std::any_cast<Vector2Int>(&event);
  if (tile && wantedPos == *tile) EndGuide();
}

void LandGuideInfo::Reset() {
  // Both hints are hidden, whichever of them StartGuide chose.
  GuideEntity::HideFinger();
  GuideEntity::HideCollection();
  MapCityAttakLandEffectUtils::HideGuideAttackLand();
}

void SwipLandGuideInfo::UpdateGuide(const std::any& event) {
  const auto* place = std::any_cast<Engine::Vector3>(&event);
  if (place && *place == wantedPos) EndGuide();
}

}  // namespace HotFix_Project
