/*
 * Fills one row of an army's soldier list, with the numbers from the soldiers and the name, level
 * and pictures from their kind.
 */
#include "features/armies/ArmySoldierItemData.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "Code/Framework/utilities/MathUtil.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

void ArmySoldierItemData::Show(SoldierViewModel& soldiers) {
  armyPower->SetText(CommonUtil::GetResourceString(int64_t{MathUtil::RoundToInt(soldiers.power)}));
  armyCount->SetText(Engine::ToText(soldiers.count));
  // Without a kind, its texts and sprites are blanked and not skipped, so nothing from an earlier
  // Show stays in the row.
  const auto* kind = soldiers.meta;
  armyName->SetText(kind ? LocalizationManager::GetContent(kind->name) : "");
  armyLevel->SetText(kind ? CommonUtil::GetRomanNumber(kind->level) : "");
  armyTexture->SetSpriteName(kind ? kind->icon : "");
  typeIcon->SetSpriteName(kind ? SoldierUtils::GetSoldierTypeIcon(static_cast<SoldierCategory>(kind->type))
                               : "");
}

}  // namespace HotFix_Project
