/*
 * Swaps the main panel for the room where army leaders stand, and back. Enter closes the panel and
 * loads the room before it sets the camera; Leave undoes this once no other screen of the group
 * needs the room.
 */
#include "features/armies/ArmyHall.h"

#include "features/armies/PanelID.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

void ArmyHall::Enter(View view) {
  BaseUIPanel* main = PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel);
  if (main && main->IsShown()) PanelUtils::ClosePanel(PanelID::MainUIPanel);
  OfficaleRoomUtils::LoadOfficaleRoom();
  OfficaleRoomUtils::SwitchCamAnimState(view);
}

void ArmyHall::ShowLeader(const HeroViewModelPtr& hero) {
  if (hero) return OfficaleRoomUtils::LoadOfficial3DModel(hero->Id);
  OfficaleRoomUtils::SetOfficaleModelState(false);
}

void ArmyHall::Leave(int32_t panelId) {
  PanelManager& panels = PanelManager::Instance();
  // The leaving screen itself doesn't count. One that is still loading does, so a handover between
  // two screens keeps the room.
  for (int32_t id : {PanelID::ChooseArmyHeroPanel, PanelID::ArmyCreatePanel, PanelID::OfficialListPanel}) {
    BaseUIPanel* other = id == panelId ? nullptr : panels.GetShowPanel(id);
    if (other && (other->IsShown() || other->isLoading)) return;
  }
  OfficaleRoomUtils::HideOfficaleSceneModel();
  if (panels.GetShowPanel(PanelID::MainUIPanel)) PanelUtils::OpenPanel(PanelID::MainUIPanel);
}

}  // namespace HotFix_Project
