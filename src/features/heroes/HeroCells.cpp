/*
 * Fills the cells of hero lists. Each Show reads the row of the hero or property that it is given
 * and writes texts and sprites into the parts of the cell. A hero without a row ends Show at once
 * and leaves the cell as it was. HeroIconItemWindow has a second step, ShowDuty, which settles
 * whether an army, an office or nothing is shown.
 */
#include "features/heroes/HeroCells.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/armies/ArmyGameData.h"
#include "features/heroes/HeroUtils.h"
#include "features/officials/OfficialViewUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

void UIHeroItemData::Show(HeroViewModel& hero) {
  const auto* meta = hero.Meta();
  if (!meta) return;
  heroIcon->SetSpriteName(meta->icon);
  levelText->SetText(Engine::ToText(hero.Level));
  powerLbl->SetText(ResourceUtils::GetResourceShowStr(hero.FightPower));
  underIcon->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
  bgKuang->SetSpriteName(HeroUtils::GetHeroKuangQuality(*meta));
  starGroup->Show(hero.Star);
}

void EquipDesItemWindow::Show(EquipProperty& property) {
  const auto* meta = Game::Meta::MetaProperty::Get(property.id);
  // A property without a row still shows its value, beside a blank name.
  itemIcon->SetText(meta ? meta->Desc() : "");
  itemValue->SetText(Engine::ToText(property.value));
}

void HeroIconDataWindow::Show(HeroViewModel& hero) {
  const auto* meta = hero.Meta();
  if (!meta) return;
  icon->SetSpriteName(meta->icon);
  quality->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
  kind->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
  name->SetText(LocalizationManager::GetContent(meta->name));
  levelLbl->SetText(Engine::ToText(hero.Level));
  starAreaGrid->Show(hero.Quality());
  appointedObj->SetActive(hero.IsAppointed);
  officaleTypeSpr->SetSpriteName(OfficialViewUtils::GetTypeSpr(HeroGameData::OfficeOf(hero.Id)));
}

void HeroIconItemWindow::Show(ChooseArmyHeroViewModel& choice) {
  // A choice may come without a hero; past this check ShowDuty can use heroVO freely.
  const auto* meta = choice.heroVO ? choice.heroVO->Meta() : nullptr;
  if (!meta) return;
  const HeroViewModel& hero = *choice.heroVO;
  bool isOwned = GameData::Instance().HeroData->HasHero(hero.Id);
  name->SetText(LocalizationManager::GetContent(meta->name));
  newIconSprite->SetSpriteName(meta->icon);
  quality->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
  heroTypeIcon->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
  selectBG->SetActive(choice.select);
  // The level is shown only for heroes that the player has.
  levelLabel->object.SetActive(isOwned);
  levelLabel->SetText(Engine::Format("Lv.{0}", {hero.Level}));
  stars->Show(hero.Star);
  ShowDuty(choice);
}

// The army that he leads hides the office that he holds.
void HeroIconItemWindow::ShowDuty(const ChooseArmyHeroViewModel& choice) {
  constexpr int32_t expedition = 99, armyOffice = 91;
  const std::string& hero = choice.heroVO->Id;
  // A chosen hero shows no office, but the sign of an army that he leads can still come below.
  const auto* duty = choice.select ? nullptr : Game::Meta::MetaOfficial::Get(HeroGameData::OfficeOf(hero));
  if (duty && duty->mainType == expedition) duty = nullptr;
  bool leads = !choice.notShowArmy &&
               std::ranges::count(GameData::Instance().ArmyData->GetSelfArmyHeroList(), hero) > 0;
  // Comes after the test for expedition, so that the row of the army is not dropped by it. A hero
  // who leads and holds an office shows row 91; one who only holds an office keeps that; with
  // neither, officaleObj goes off.
  if (leads) duty = Game::Meta::MetaOfficial::Get(armyOffice);
  officaleObj->SetActive(leads || duty);
  if (duty) officaleTypeSpr->SetSpriteName(OfficialViewUtils::GetTypeSpr(duty->mainType));
}

void HeroIconRenderWindow::Show(HeroViewModel& hero) {
  const HeroGameData& heroes = *GameData::Instance().HeroData;
  const auto* meta = hero.Meta();
  if (!meta || !heroes.HasHero(hero.Id)) return;
  heroLevel->SetText(LocalizationManager::GetContent("LV.{0}", hero.Level));
  name->SetText(LocalizationManager::GetContent(meta->name));
  heroIcon->SetSpriteName(meta->icon);
  heroBg->SetSpriteName(HeroUtils::GetEquipQuality(meta->quality));
  stars->Show(hero.Star);
  // The mark is taken from the list of chosen ids at each Show, so it is right again when the cell
  // is filled with another hero.
  isSelect->object.SetActive(std::ranges::count(heroes.SelectRankHeroList, hero.Id) > 0);
}

}  // namespace HotFix_Project
