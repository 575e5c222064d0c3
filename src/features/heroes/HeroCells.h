// Heroes and what they carry, as cells of lists. Their templates name the parts.
#pragma once

#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/heroes/HeroGameData.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/widgets/StarRow.h"

namespace HotFix_Project {

// So many of them shine, the others are empty.
void ShowStars(const std::vector<Engine::Ref<Engine::SpriteWidget>>& stars, int32_t count);

// A hero with his portrait, level, stars, power and the soldiers that he leads.
class UIHeroItemData : public ItemRow<UIHeroItemData, HeroViewModel> {
 public:
  Engine::Ref<Engine::Label> levelText, powerLbl;
  Engine::Ref<Engine::SpriteWidget> heroIcon, underIcon, bgKuang, lvBg;
  Engine::Ref<Engine::Grid> starGroup;
  static constexpr auto bindings =
      Engine::Bind<&UIHeroItemData::levelText, &UIHeroItemData::heroIcon, &UIHeroItemData::underIcon,
                   &UIHeroItemData::starGroup, &UIHeroItemData::powerLbl, &UIHeroItemData::bgKuang,
                   &UIHeroItemData::lvBg>();

 protected:
  void Show(HeroViewModel& hero) override;
};

// A property of a thing, by the id of its MetaProperty, and its value.
struct EquipProperty {
  int32_t id = 0, value = 0;
};
class EquipDesItemWindow : public ItemRow<EquipDesItemWindow, EquipProperty> {
 public:
  Engine::Ref<Engine::Label> itemIcon, itemValue;
  static constexpr auto bindings =
      Engine::Bind<&EquipDesItemWindow::itemIcon, &EquipDesItemWindow::itemValue>();

 protected:
  void Show(EquipProperty& property) override;
};

// A hero who may be appointed to an office. The stars tell his quality.
class HeroIconDataWindow : public ItemRow<HeroIconDataWindow, HeroViewModel> {
 public:
  bool IsNotCurrentShowIocn = true;  // false for the one who holds the office now: he needs no mark
  Engine::Ref<Engine::Label> levelLbl;
  Engine::Ref<Engine::Object> selectedObj, appointedObj;
  Engine::Ref<Engine::SpriteWidget> icon, bg;
  Engine::Ref<Engine::Grid> starAreaGrid;
  static constexpr auto bindings =
      Engine::Bind<&HeroIconDataWindow::levelLbl, &HeroIconDataWindow::selectedObj, &HeroIconDataWindow::icon,
                   &HeroIconDataWindow::bg, &HeroIconDataWindow::starAreaGrid,
                   &HeroIconDataWindow::appointedObj>();

 protected:
  void Show(HeroViewModel& hero) override;
  void ShowSelected(bool selected) override;
};

// A hero who may lead an army.
struct ChooseArmyHeroViewModel {
  HeroViewModelPtr heroVO;
  bool select = false;
  bool notShowArmy = false;  // says nothing of the army that he leads already
};
class HeroIconItemWindow : public ItemRow<HeroIconItemWindow, ChooseArmyHeroViewModel> {
 public:
  Engine::Ref<Engine::Label> levelLabel, name;
  Engine::Ref<Engine::Object> officaleObj, selectBG;
  Engine::Ref<Engine::SpriteWidget> heroTypeIcon, quality, officaleTypeSpr, newIconSprite;
  Engine::Ref<StarRow> stars;
  static constexpr auto bindings =
      Engine::Bind<&HeroIconItemWindow::levelLabel, &HeroIconItemWindow::name,
                   &HeroIconItemWindow::heroTypeIcon, &HeroIconItemWindow::quality,
                   &HeroIconItemWindow::stars, &HeroIconItemWindow::selectBG,
                   &HeroIconItemWindow::officaleObj, &HeroIconItemWindow::officaleTypeSpr,
                   &HeroIconItemWindow::newIconSprite>();

 protected:
  void Show(ChooseArmyHeroViewModel& choice) override;

 private:
  void ShowDuty(const ChooseArmyHeroViewModel& choice);
};

// A hero who may be given up for another one's next star.
class HeroIconRenderWindow : public ItemRow<HeroIconRenderWindow, HeroViewModel> {
 public:
  Engine::Ref<Engine::SpriteWidget> heroIcon, isSelect, heroBg;
  Engine::Ref<Engine::Label> heroLevel, name;
  Engine::Ref<StarRow> stars;
  static constexpr auto bindings =
      Engine::Bind<&HeroIconRenderWindow::heroIcon, &HeroIconRenderWindow::heroLevel,
                   &HeroIconRenderWindow::name, &HeroIconRenderWindow::isSelect,
                   &HeroIconRenderWindow::heroBg, &HeroIconRenderWindow::stars>();

 protected:
  void Show(HeroViewModel& hero) override;
};

}  // namespace HotFix_Project
