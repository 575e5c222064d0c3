/*
 * Fills soldier cards, the list of a kind's figures, and the training list that is grouped by
 * level. All() makes an entry for each level; the row for such an entry looks up the kinds of that
 * level and hands them to its own grid of cards. Each of those cards then reads from GameData how
 * many the player owns.
 */
#include "features/armies/SoldierCard.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Game::Meta::MetaSoldier;

namespace {

// The pointer to member ties an icon and a text key to the field they describe, so a new figure
// needs just one more line in the table.
struct Figure {
  SoldierPropertyType icon;
  const char* name;
  int32_t MetaSoldier::* value;
};
// The order here is the order of the widgets: rows[0] gets attack, rows[4] speed.
constexpr Figure figures[] = {{SoldierPropertyType::Attack, "training009", &MetaSoldier::atk},
                              {SoldierPropertyType::HP, "training007", &MetaSoldier::healNum},
                              {SoldierPropertyType::Def, "training010", &MetaSoldier::def},
                              {SoldierPropertyType::Carry, "training011", &MetaSoldier::carry},
                              {SoldierPropertyType::Speed, "training008", &MetaSoldier::spd}};

}  // namespace

void ShowSoldierFigures(const MetaSoldier& kind,
                        const std::vector<Engine::Ref<UIKevValueSpriteTextComponent>>& rows) {
  // The shorter side sets the limit: three widgets show attack, HP and defence, and a sixth widget
  // would be left untouched.
  for (size_t i = 0; i < std::min(std::size(figures), rows.size()); i++)
    rows[i]->UpdateShowSpriteText(SoldierUtils::GetSoldierPropetyIcon(figures[i].icon),
                                  LocalizationManager::GetContent(figures[i].name),
                                  Engine::ToText(kind.*figures[i].value));
}

// The count is passed in because callers mean different numbers: training cards give those owned,
// treatment cards the wounded.
void SoldierCardParts::ShowSoldiers(const SoldierViewModel& soldiers, int32_t count, bool isLocked) const {
  if (!soldiers.meta) return;
  auto category = static_cast<SoldierCategory>(soldiers.meta->type);
  icon->SetSpriteName(soldiers.meta->icon);
  iconSP->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(category));
  nameLbl->SetText(LocalizationManager::GetContent(soldiers.meta->name));
  countLbl->SetText(Engine::ToText(count));
  lockedObj->SetActive(isLocked);
  unlockedObj->SetActive(!isLocked);
}

void SoldierCardItemDataWindow::Show(SoldierViewModel& soldiers) {
  auto owned =
      soldiers.meta ? GameData::Instance().SoldierData->GetSoldierDataByID(soldiers.meta->id) : nullptr;
  // No record for this kind means that the player has none, and the card shows 0.
  ShowSoldiers(soldiers, owned ? owned->count.value_or(0) : 0, !soldiers.CanTrained());
}

std::vector<SoldierTraningVerticalViewModel> SoldierTraningVerticalViewModel::All() {
  std::vector<SoldierTraningVerticalViewModel> levels;
  // Both ends are included, so levels 1 to 10 give ten entries.
  for (int32_t level = 1; level <= MaxLevelPerSoldier; level++) levels.push_back({level});
  return levels;
}

void SoldierTrainingVerticalScrollItemDataWindow::Show(SoldierTraningVerticalViewModel& shown) {
  soldierLvLbl->SetText(LocalizationManager::GetContent("Level : {0}", shown.Level));
  const auto kinds = MetaSoldierExtend::GetSoliderViewModelsByLevel(shown.Level);
  // The label and the grid exclude each other: a level without kinds shows the text, any other the
  // cards.
  noneLbl->object.SetActive(kinds.empty());
  noneLbl->SetText(LocalizationManager::GetContent("soldierLevelNone"));
  dataGrid->object.SetActive(!kinds.empty());
  dataGrid->SetDataList(MakeDataList(kinds));
}

}  // namespace HotFix_Project
