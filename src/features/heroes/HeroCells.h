// Heroes and what they carry, as cells of lists. Their templates name the parts.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/heroes/HeroGameData.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/widgets/StarRow.h"

namespace HotFix_Project {

struct UIHeroItemParts {
  Engine::Ref<Engine::Label> levelText, powerLbl;
  Engine::Ref<Engine::SpriteWidget> heroIcon, underIcon, bgKuang, lvBg;
  Engine::Ref<StarRow> starGroup;
};

// A hero with his portrait, level, stars, power and the soldiers that he leads.
class UIHeroItemData : public RowOf<UIHeroItemParts, HeroViewModel> {
 protected:
  void Show(HeroViewModel& hero) override;
};

// A property of a thing, by the id of its MetaProperty, and its value.
struct EquipProperty {
  int32_t id = 0, value = 0;
};
struct EquipDesItemParts {
  Engine::Ref<Engine::Label> itemIcon, itemValue;
};

class EquipDesItemWindow : public RowOf<EquipDesItemParts, EquipProperty> {
 protected:
  void Show(EquipProperty& property) override;
};

struct HeroIconParts {
  Engine::Ref<Engine::SpriteWidget> icon, quality, kind, officaleTypeSpr;
  Engine::Ref<Engine::Label> levelLbl, name;
  Engine::Ref<Engine::Object> selectedObj,
      appointedObj;  // chosen, and busy with another post, which the sprite tells
  Engine::Ref<StarRow> starAreaGrid;
};

// A hero who may be appointed to a post. The stars tell his quality, by which the list is sorted.
class HeroIconDataWindow : public RowOf<HeroIconParts, HeroViewModel> {
 protected:
  void Show(HeroViewModel& hero) override;
  void ShowSelected(bool selected) override { selectedObj->SetActive(selected); }
};

// A hero who may lead an army.
struct ChooseArmyHeroViewModel {
  HeroViewModelPtr heroVO;
  bool select = false;
  bool notShowArmy = false;  // says nothing of the army that he leads already
};
struct HeroIconItemParts {
  Engine::Ref<Engine::Label> levelLabel, name;
  Engine::Ref<Engine::Object> officaleObj, selectBG;
  Engine::Ref<Engine::SpriteWidget> heroTypeIcon, quality, officaleTypeSpr, newIconSprite;
  Engine::Ref<StarRow> stars;
};

class HeroIconItemWindow : public RowOf<HeroIconItemParts, ChooseArmyHeroViewModel> {
 protected:
  void Show(ChooseArmyHeroViewModel& choice) override;

 private:
  void ShowDuty(const ChooseArmyHeroViewModel& choice);
};

struct HeroIconRenderParts {
  Engine::Ref<Engine::SpriteWidget> heroIcon, isSelect, heroBg;
  Engine::Ref<Engine::Label> heroLevel, name;
  Engine::Ref<StarRow> stars;
};

// A hero who may be given up for another one's next star.
class HeroIconRenderWindow : public RowOf<HeroIconRenderParts, HeroViewModel> {
 protected:
  void Show(HeroViewModel& hero) override;
};

}  // namespace HotFix_Project
