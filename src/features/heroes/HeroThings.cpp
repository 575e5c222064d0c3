/*
 * Turns rows of the item and skill tables into a HeroThing, a set of ready texts, icon names and
 * properties, and puts such things on screen. The constructors do the looking up and formatting,
 * so the Show methods mostly hand finished strings to widgets. The cell and the window each own a
 * picture, which is tied to the icon widget by Show and given up in Dispose.
 */
#include "features/heroes/HeroThings.h"

#include "Code/Framework/texts/Localization.h"
#include "config/HeroLearning.h"
#include "engine/base/Text.h"
#include "features/bag/BagUtils.h"
#include "features/heroes/HeroUtils.h"

namespace HotFix_Project {

using Engine::FormatNumber;
using Game::Meta::MetaHeroSkill, Game::Meta::MetaItem, Game::Meta::MetaProperty;

namespace {

// The showType of a property whose value is printed with a percent sign.
constexpr int32_t percentage = 2;
constexpr float paleness = 0.3f;
constexpr const char* atlases[] = {UIAtlasConst::SKILL1, UIAtlasConst::SKILL2,     UIAtlasConst::ITEM1,
                                   UIAtlasConst::ITEM2,  UIAtlasConst::HEROCOMMON, UIAtlasConst::CHUZHENG};

}  // namespace

HeroThing::HeroThing(const MetaItem& item)
    : icon(item.icon),
      name(LocalizationManager::GetContent(item.name)),
      text(DescOf(item)),
      quality(item.color) {
  if (item.itemFunction == MetaItem::ItemFunctionTypeEnum::Hero_Skill)
    kind = BagUtils::GetItemType(static_cast<BagUtils::Quality>(quality));
  // A comparison of enum values: the kinds of equipment must stay together between helmet and
  // ring, or others would be described as equipment.
  if (item.itemFunction >= MetaItem::ItemFunctionTypeEnum::Hero_Equip_Helmet &&
      item.itemFunction <= MetaItem::ItemFunctionTypeEnum::Hero_Equip_Ring)
    kind = LocalizationManager::GetContent("heroThingFrom", HeroUtils::GetEquipLocationName(item.function),
                                           item.param1);
  // The order of param2 is kept, and it matters: HeroThingWindow sets the first property apart
  // from the rest. An id without a MetaProperty is left out, so the one after it may become the
  // first.
  for (const auto& [id, value] : item.param2) {
    const MetaProperty* property = MetaProperty::Get(id);
    if (!property) continue;
    properties.push_back({property->icon, property->Desc(),
                          FormatNumber(value, property->showType == percentage ? "0.##%" : "0.##")});
  }
}

HeroThing::HeroThing(const MetaHeroSkill& skill)
    : icon(skill.icon),
      name(LocalizationManager::GetContent(skill.name)),
      kind(BagUtils::GetItemType(static_cast<BagUtils::Quality>(skill.quality))),
      quality(skill.quality) {
  // A skill gets no properties, so the window hides both of their captions.
  text = Game::Meta::EffectOf(skill);
}

void HeroThingCell::Show(HeroThingPlace& place) {
  // Tied only when the widget is another than before, so repeated calls for the same cell just
  // change the sprite.
  if (picture.Sprite() != icon) picture.Init(icon, atlases);
  picture.SetSpriteName(place.icon);
  icon->SetAlpha(place.isPale ? paleness : 1);
  iconBg->SetSpriteName(place.frame);
  level->SetText(place.label);
  // The one part that a template may lack; the others are used unchecked.
  if (name) name->SetText(place.name);
  Select->SetActive(place.isSelect);
}
void HeroThingCell::Dispose() {
  // The picture is given up before the base disposes of the row whose icon it uses.
  picture.Dispose();
  RowOf::Dispose();
}

void HeroPropertyRow::Show(HeroThing::Property& property) {
  icon->SetSpriteName(property.icon);
  name->SetText(property.name);
  value->SetText(property.value);
}

void HeroThingWindow::Show(const HeroThing& thing) {
  if (picture.Sprite() != icon) picture.Init(icon, atlases);
  picture.SetSpriteName(thing.icon);
  quality->SetSpriteName(HeroUtils::GetSkillQualityOnResolvePanel(thing.quality));
  name->SetText(thing.name);
  kind->SetText(thing.kind);
  text->SetText(thing.text);
  const auto& all = thing.properties;
  // Splits the list after its first entry: three properties give one and two. An empty list gives
  // its end for both parts, as begin() + 1 would lie beyond it.
  const auto second = all.empty() ? all.end() : all.begin() + 1;
  ShowProperties(defaultLabel, "heroText025", defaultPro, {all.begin(), second});
  ShowProperties(addProLabel, "heroText026", addAttGrid, {second, all.end()});
}
void HeroThingWindow::ShowProperties(Engine::Label* caption, const char* words,
                                     const RowsOf<HeroPropertyRow>& rows,
                                     const std::vector<HeroThing::Property>& properties) {
  // The caption goes with its rows. They are handed the list even when it is empty, so they follow
  // the present thing and not the one before.
  caption->object.SetActive(!properties.empty());
  caption->SetText(LocalizationManager::GetContent(words));
  rows.Show(properties);
}
void HeroThingWindow::Dispose() {
  picture.Dispose();
  WindowOf::Dispose();
}

}  // namespace HotFix_Project
