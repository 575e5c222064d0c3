#include "features/armies/ArmyHall.h"

#include "features/armies/PanelID.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

void ArmyHall::Enter(View view) {
  BaseUIPanel* main = PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel);
  if (main && main->isVisiable) PanelUtils::ClosePanel(PanelID::MainUIPanel);
  OfficaleRoomUtils::LoadOfficaleRoom();
  OfficaleRoomUtils::SwitchCamAnimState(view);
}

void ArmyHall::ShowLeader(const HeroViewModelPtr& hero) {
  if (hero) return OfficaleRoomUtils::LoadOfficial3DModel(hero->Id);
  OfficaleRoomUtils::SetOfficaleModelState(false);
}

void ArmyHall::Leave(int32_t panelId) {
  PanelManager& panels = PanelManager::Instance();
  for (int32_t id : {PanelID::ChooseArmyHeroPanel, PanelID::ArmyCreatePanel, PanelID::OfficialListPanel}) {
    BaseUIPanel* other = id == panelId ? nullptr : panels.GetShowPanel(id);
    // The hall's own screen stays loaded when it is hidden, and isn't seen yet when it comes for the first time.
    const bool isHidden =
        other && id == PanelID::OfficialListPanel && !other->isVisiable && !other->isLoading;
    if (other && other->isOpen && !isHidden) return;
  }
  OfficaleRoomUtils::HideOfficaleSceneModel();
  if (panels.GetShowPanel(PanelID::MainUIPanel)) PanelUtils::OpenPanel(PanelID::MainUIPanel);
}

}  // namespace HotFix_Project
