// Explain an item when the player taps it: what it is, what a piece of equipment does, what may lie in a
// treasure box. Each is opened by its id, with the item as open data.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/effects/PanelEffects.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace Game::Meta {
// Declared only, which is enough for the pointers and references below; code that reads an item's
// fields has to include the item tables.
struct MetaItem;
}

namespace HotFix_Project {

// What all of them show at their top.
template <class Window>
class ItemTipWindow : public PanelWindow<Window> {
 public:
  // Declared once here, yet each derived window still lists both in its own bindings.
  Engine::Ref<Engine::SpriteWidget> icon, quality;
  // Has no sprite until InitShow hands it the icon.
  UIAtlasSpriteWrapper spriteWrapper{nullptr};

  // Window is the derived class itself, which lets PanelWindow reach its static bindings. The
  // wrapper takes the icon as it is at this moment, so the base has to run first.
  void InitShow(Engine::Object* object) override {
    PanelWindow<Window>::InitShow(object);
    spriteWrapper.Init(icon, UIAtlasConst::ITEM_QUERY_ATLAS);
  }
  // The reverse of InitShow: the wrapper lets go before the base that provided its icon.
  void Dispose() override {
    spriteWrapper.Dispose();
    PanelWindow<Window>::Dispose();
  }
};

// Open data: const MetaItem*

class TipsItemWindow : public ItemTipWindow<TipsItemWindow> {
 public:
  Engine::Ref<Engine::Label> innerLabel, nameLabel, descLabel, title;
  // Ties each field to a name in the template. A new field needs an entry here, with a number that
  // no other single field of this window uses.
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsItemWindow::innerLabel>("innerLabel", 0),
      Engine::Bind<&TipsItemWindow::nameLabel>("nameLabel", 1),
      Engine::Bind<&TipsItemWindow::descLabel>("descLabel", 2),
      Engine::Bind<&TipsItemWindow::title>("title", 3, Engine::Place::Title),
      Engine::Bind<&TipsItemWindow::icon>("icon", 4),
      Engine::Bind<&TipsItemWindow::quality>("quality", 5),
  };
};
class TipsItemPanel : public UIPanel<PanelID::TipsItemPanel, TipsItemWindow> {
 protected:
  void InitLanguage() override;
  bool UpdatePanelData() override;
};

// Open data: const MetaItem*

class TipsTreasureBoxWindow : public ItemTipWindow<TipsTreasureBoxWindow> {
 public:
  // There is no name label here, because the title carries the name of the box.
  Engine::Ref<Engine::Label> descLabel, title;
  Engine::Ref<UIGridListComponent> grid;
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsTreasureBoxWindow::icon>("icon", 0),
      Engine::Bind<&TipsTreasureBoxWindow::quality>("quality", 1),
      Engine::Bind<&TipsTreasureBoxWindow::descLabel>("descLabel", 2),
      Engine::Bind<&TipsTreasureBoxWindow::title>("title", 3, Engine::Place::Title),
      Engine::Bind<&TipsTreasureBoxWindow::grid>("grid", 4, Engine::Place::List),
  };
};
class TipsTreasureBoxPanel : public UIPanel<PanelID::TipsTreasureBoxPanel, TipsTreasureBoxWindow> {
 protected:
  void InitLanguage() override;
  bool UpdatePanelData() override;
  void AddEvent() override;

 private:
  void OnTeresureBoxItemEvent(IItemData& item, int32_t eventType, const std::any& parameter);
};

// Equipment needs more than the item alone, so this panel is opened with this struct instead of a
// bare pointer. It does not own the item, which must outlive the panel's use of it; with a null
// itemMeta the panel shows nothing.
struct TipsEquipViewModel {
  const Game::Meta::MetaItem* itemMeta = nullptr;
  // Adds the word for the best quality before the name and loads the effect that belongs to the
  // item's colour.
  bool usePerfectShow = false;  // as the best of its kind, in gold
};

class TipsEquipWindow : public ItemTipWindow<TipsEquipWindow> {
 public:
  Engine::Ref<Engine::Label> subPropertyTitle, desc, name, lv, location, title;
  Engine::Ref<UIKeyValue2TextComponent> mainPropertyTitle;
  Engine::Ref<Engine::Object> effectContainer;
  // Its size sets how many additional properties can be seen; rows without a property are hidden.
  // In the bindings it starts at 0 again, apart from the single fields.
  std::vector<Engine::Ref<UIKeyValueTextComponent>> subPropertyItem;  // as many as the template has room for
  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&TipsEquipWindow::subPropertyTitle>("subPropertyTitle", 0),
      Engine::Bind<&TipsEquipWindow::desc>("desc", 1),
      Engine::Bind<&TipsEquipWindow::name>("name", 2),
      Engine::Bind<&TipsEquipWindow::lv>("lv", 3),
      Engine::Bind<&TipsEquipWindow::location>("location", 4),
      Engine::Bind<&TipsEquipWindow::title>("title", 5, Engine::Place::Title),
      Engine::Bind<&TipsEquipWindow::mainPropertyTitle>("mainPropertyTitle", 6),
      Engine::Bind<&TipsEquipWindow::icon>("icon", 7),
      Engine::Bind<&TipsEquipWindow::quality>("quality", 8),
      Engine::Bind<&TipsEquipWindow::effectContainer>("effectContainer", 9, Engine::Place::Hidden),
      Engine::Bind<&TipsEquipWindow::subPropertyItem>("subPropertyItem", 0),
  };
};
class TipsEquipPanel : public UIPanel<PanelID::TipsEquipPanel, TipsEquipWindow> {
 protected:
  void InitLanguage() override;
  bool UpdatePanelData() override;

 private:
  void ShowProperties(const Game::Meta::MetaItem& item);
  void ShowEffect(const std::string& path);
  // Owned here, so the effect's component goes with the panel; ShowEffect replaces it for each
  // item.
  std::unique_ptr<UIPanelEffectLoadComponent> _loadEffectComponent;
};

class TipsItemProcessor : public UIProcessor<TipsItemPanel> {};
class TipsTreasureBoxProcessor : public UIProcessor<TipsTreasureBoxPanel> {};
class TipsEquipProcessor : public UIProcessor<TipsEquipPanel> {};

// Gathers the processors of the three panels. The override is private, so callers reach it through
// Module.
class TipsModule : public Module {
  ProcessorList ListProcessors() override {
    return New<TipsItemProcessor, TipsTreasureBoxProcessor, TipsEquipProcessor>();
  }
};

}  // namespace HotFix_Project
