#include "features/armies/SoldierCard.h"

#include "Code/Framework/texts/Localization.h"
#include "features/GameData.h"
#include "features/resources/ResourceUtils.h"

namespace HotFix_Project {

void SoldierCardParts::ShowSoldiers(const SoldierViewModel& soldiers, int32_t count, bool isLocked) const {
  if (!soldiers.meta) return;
  auto category = static_cast<SoldierCategory>(soldiers.meta->type);
  icon->SetSpriteName(soldiers.meta->icon);
  iconSP->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(category));
  nameLbl->SetText(LocalizationManager::GetContent(soldiers.meta->name));
  countLbl->SetText(ResourceUtils::GetResourceShowStr(count));
  lockedObj->SetActive(isLocked);
  unlockedObj->SetActive(!isLocked);
}

void SoldierCardItemDataWindow::Show(SoldierViewModel& soldiers) {
  auto owned =
      soldiers.meta ? GameData::Instance().SoldierData->GetSoldierDataByID(soldiers.meta->id) : nullptr;
  ShowSoldiers(soldiers, owned ? owned->count.value_or(0) : 0, !soldiers.CanTrained());
}

std::vector<SoldierTraningVerticalViewModel> SoldierTraningVerticalViewModel::All() {
  std::vector<SoldierTraningVerticalViewModel> levels;
  for (int32_t level = 1; level <= MaxLevelPerSoldier; level++)
    if (!MetaSoldierExtend::GetSoliderViewModelsByLevel(level).empty()) levels.push_back({level});
  return levels;
}

void SoldierTrainingVerticalScrollItemDataWindow::Show(SoldierTraningVerticalViewModel& shown) {
  soldierLvLbl->SetText(LocalizationManager::GetContent("Level : {0}", shown.Level));
  dataGrid->SetDataList(MakeDataList(MetaSoldierExtend::GetSoliderViewModelsByLevel(shown.Level)));
}

}  // namespace HotFix_Project
