/*
 * Fills the widgets of three sorts of list rows from their view models: a figure of a soldier, a
 * kind with its number, and a titled block. The block hands its kinds to an inner grid, whose rows
 * ArmyInfoItemDataWindow draws.
 */
#include "features/armies/SoldierRows.h"

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

void SoldierPropertyItemDataWindow::Show(SoldierPropertyViewModel& property) {
  fxDes->SetText(property.key);
  fxVal->SetText(Engine::ToText(property.val));
  icon->SetSpriteName(SoldierUtils::GetSoldierPropetyIcon(property._propertyType));
  // Every other line gets the background, beginning with the first, at index 0.
  bgLine->SetActive(Index() % 2 == 0);
}

void ArmyInfoItemDataWindow::Show(ArmyInfoViewModel& army) {
  const auto* kind = army.soldier ? army.soldier->meta : nullptr;
  // A kind that the table lacks has no meta, and all that follows reads from it.
  if (!kind) return;
  auto category = static_cast<SoldierCategory>(kind->type);
  armyPower->SetText(ResourceUtils::GetResourceShowStr(kind->power));
  // A negative number shows as x0.
  armyCount->SetText(LocalizationManager::GetContent("x{0}", std::max(army.soldier->count, 0)));
  armyLevel->SetText(StringUtils::GetRomanNumber(kind->level));
  armyName->SetText(LocalizationManager::GetContent(SoldierUtils::GetCategoryName(category)));
  armyTexture->SetSpriteName(kind->icon);
  typeIcon->SetSpriteName(SoldierUtils::GetSoldierTypeIcon(category));
  for (const auto& lock : lockState) lock->SetActive(!army.unlock);
}

void ArmyInfoBlockItemDataWindow::Show(BattleInfoBlockItemViewModel& block) {
  infoArea->SetActive(true);
  titleOnTop->SetText(block.blockTitle);
  heroAndSoldierGrid.Show(block.itemViewModels);
}

}  // namespace HotFix_Project
