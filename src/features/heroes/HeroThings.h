// What heroes wear and know: each thing as a cell among others, and with all that there is to say of it.
#pragma once

#include <string>
#include <vector>

#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

struct HeroThing {
  struct Property {
    std::string icon, name, value;
  };
  std::string icon, name, kind, text;
  int32_t quality = 0;
  std::vector<Property> properties;

  HeroThing() = default;
  explicit HeroThing(const Game::Meta::MetaItem& item);
  explicit HeroThing(const Game::Meta::MetaHeroSkill& skill);
};

// A place for one of them. While it is free, its icon says so, or shows palely what belongs there.
struct HeroThingPlace {
  std::string icon;
  const char* frame = "";
  std::string label, name;
  bool isSelect = false, isPale = false;
};
struct HeroThingCellParts {
  Engine::Ref<Engine::SpriteWidget> icon, iconBg;
  Engine::Ref<Engine::Label> level, name;  // the name only where there is room
  Engine::Ref<Engine::Object> Select;
};
class HeroThingCell : public RowOf<HeroThingCellParts, HeroThingPlace> {
 public:
  void Dispose() override;

 private:
  void Show(HeroThingPlace& place) override;
  void ShowSelected(bool) override {}  // the screen says which one is chosen
  UIAtlasSpriteWrapper picture{nullptr};
};

struct HeroPropertyParts {
  Engine::Ref<Engine::SpriteWidget> icon;
  Engine::Ref<Engine::Label> name, value;
};
class HeroPropertyRow : public RowOf<HeroPropertyParts, HeroThing::Property> {
  void Show(HeroThing::Property& property) override;
  void ShowSelected(bool) override {}
};

// The part of a screen that describes one.
struct HeroThingParts {
  Engine::Ref<Engine::SpriteWidget> icon, quality;
  Engine::Ref<Engine::Label> name, kind, text;
  Engine::Ref<Engine::Label> defaultLabel, addProLabel;  // above the main attribute, and above the others
  RowsOf<HeroPropertyRow> defaultPro, addAttGrid;
};
class HeroThingWindow : public WindowOf<HeroThingParts, BasePanelWindow> {
 public:
  void Show(const HeroThing& thing);
  void Dispose() override;

 private:
  static void ShowProperties(Engine::Label* caption, const char* words, const RowsOf<HeroPropertyRow>& rows,
                             const std::vector<HeroThing::Property>& properties);
  UIAtlasSpriteWrapper picture{nullptr};
};

}  // namespace HotFix_Project
