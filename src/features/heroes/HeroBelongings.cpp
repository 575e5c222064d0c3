// What a hero wears and what he knows: two pages of places, of which one is chosen, described and changed.
#include <algorithm>
#include <functional>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "features/bag/BagGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/heroes/HeroTabs.h"
#include "features/heroes/HeroThings.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/heroes.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelUtils.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Function = Game::Meta::MetaItem::ItemFunctionTypeEnum;
using Game::Meta::MetaHeroSkill, Game::Meta::MetaItem, Game::Meta::MetaSetting;

namespace {

// Only untouched may be missing from a page; the other parts are used without a check.
struct BelongingsParts {
  RowsOf<HeroThingCell> grid;
  Ref<Object> thing;  // described by a HeroThingWindow
  Ref<Label> hint;    // or what a free place is for
  Ref<UITextImageScaleComponent> action;
  Ref<Object> untouched;  // stands there until a place is chosen
};

// What both pages share. Show asks Places for the cells, Choose marks one of them and calls Tell,
// and Tell fills the rest of the page by Describe and Offer. Show sets hero before it asks for the
// places, and Choose stops without one, so Places and Tell may use hero unchecked.
class HeroBelongings : public HeroTab {
 public:
  void Init(Object* page) override {
    window.InitShow(page);
    thing.InitShow(window.thing);
    window.grid->OnItemEventAction.Add([this](IItemData& cell, int32_t event, const std::any&) {
      if (event == ItemDataConst::ITEM_EVENT_CLICK) Choose(static_cast<size_t>(cell.Index()));
    });
    TouchEvents::Of(window.action->object).Click.Add([this](Object&) {
      // The listener is added once and runs whatever Offer stored last, so a new choice replaces
      // the action instead of adding one.
      if (change) change();
    });
  }
  void Show() override {
    hero = Heroes().SelectHero();
    places = hero ? Places() : std::vector<HeroThingPlace>();
    window.grid.Show(places);
    window.thing->SetActive(false);
    if (window.untouched) window.untouched->SetActive(true);
    // Drops the action of an earlier choice, which may belong to another hero.
    Offer("", "", nullptr);
    if (!places.empty()) ShowFirst();
  }
  void ShowAgain() override {
    // Has to be read before Show builds the places anew. If none of 6 was chosen this is 6, and
    // Choose turns it away as out of range.
    const auto chosen = std::ranges::find(places, true, &HeroThingPlace::isSelect) - places.begin();
    Show();
    Choose(static_cast<size_t>(chosen));
  }

 protected:
  virtual std::vector<HeroThingPlace> Places() const = 0;
  virtual void ShowFirst() {}
  virtual void Tell(size_t place) = 0;
  virtual bool CanChoose(size_t) { return true; }

  void Choose(size_t place) {
    if (!hero || place >= places.size() || !CanChoose(place)) return;
    for (size_t i = 0; i < places.size(); i++) places[i].isSelect = i == place;
    window.grid->SetDataList(MakeDataList(places));
    if (window.untouched) window.untouched->SetActive(false);
    Tell(place);
  }
  void Describe(const HeroThing& described) {
    window.thing->SetActive(true);
    thing.Show(described);
  }
  // Texts by their keys; without a caption there is nothing to do.
  void Offer(const char* hint, const char* caption, std::function<void()> action) {
    // A hint takes the place of the description. Without one the window is left as it is, for
    // Describe to open.
    if (*hint) window.thing->SetActive(false);
    window.hint->SetText(*hint ? LocalizationManager::GetContent(hint) : "");
    window.action->object.SetActive(*caption);
    if (*caption) window.action->label->SetText(LocalizationManager::GetContent(caption));
    change = std::move(action);
  }

  HeroViewModelPtr hero;

 private:
  WindowOf<BelongingsParts, BasePanelWindow> window;
  HeroThingWindow thing;
  std::vector<HeroThingPlace> places;
  std::function<void()> change;
};

// What he wears

class HeroEquipment : public HeroBelongings {
  static constexpr int32_t firstSlot = static_cast<int32_t>(Function::Hero_Equip_Helmet);
  static constexpr int32_t lastSlot = static_cast<int32_t>(Function::Hero_Equip_Ring);

  // Null if the hero has no equipment data, nothing lies in the slot, or the item has no row; the
  // slot then counts as free.
  const MetaItem* WornIn(int32_t slot) const {
    const auto* worn = hero->EquipData ? hero->EquipData->datas.Find(slot) : nullptr;
    return worn && *worn ? MetaItem::Get((*worn)->id.value_or(0)) : nullptr;
  }
  std::vector<HeroThingPlace> Places() const override {
    std::vector<HeroThingPlace> places;
    // Places follow the slots without a gap, since Tell gets the slot back from the index: place 2
    // is firstSlot + 2.
    for (int32_t slot = firstSlot; slot <= lastSlot; slot++) {
      const MetaItem* worn = WornIn(slot);
      places.push_back(worn ? HeroThingPlace{.icon = worn->icon,
                                             .frame = HeroUtils::GetEquipQuality(worn->color),
                                             .label = "Lv." + worn->param1}
                            : HeroThingPlace{.icon = HeroUtils::GetEquipLocationIcon(slot),
                                             .frame = "slotEmpty",
                                             .label = HeroUtils::GetEquipLocationName(slot),
                                             .isPale = true});
    }
    return places;
  }
  void Tell(size_t place) override {
    int32_t slot = firstSlot + static_cast<int32_t>(place);
    Heroes().equipType = static_cast<Function>(slot);
    if (const MetaItem* worn = WornIn(slot)) {
      // The item is fixed now, but the hero is looked up when the button is pressed.
      Offer("", "lianmengText023", [id = worn->id] {
        NetManager::Instance().SendOrTell(
            Game::Protocols::CgTakeOffEquip{.equipId = id, .heroId = Heroes().selectHeroID});
      });
      return Describe(HeroThing(*worn));
    }
    // The bag decides between two hints, one for a slot that he could fill and one for a slot for
    // which there is nothing.
    bool hasOne = GameData::Instance().BagData->HasItem(Heroes().equipType);
    Offer(hasOne ? "heroText038" : "heroText039", hasOne ? "heroBtn009" : "",
          [] { PanelUtils::OpenPanel(PanelID::HeroEquipPop); });
  }
};

// What he knows: his own skill, and places that open with his stars

class HeroSkills : public HeroBelongings {
  const MetaHeroSkill* SkillIn(size_t place) const {
    // Place 0 is his own skill. The others read the list at their own index, so its entry 0 is not
    // used here: with two entries place 1 can have a skill and place 2 has none.
    if (place == 0) return MetaHeroSkill::Get(hero->DefaultSkill);
    const auto* skills = hero->SkillList ? &hero->SkillList->datas : nullptr;
    bool isThere = skills && place < skills->size() && (*skills)[place];
    return isThere ? MetaHeroSkill::Get((*skills)[place]->id.value_or(0)) : nullptr;
  }
  // Only for places from 1 on, as the first entry belongs to place 1. With entries 1, 3 and 5,
  // place 2 opens at 3 stars.
  bool IsOpen(size_t place) const { return hero->Star >= MetaSetting::Inst()->heroStarlattice.at(place - 1); }

  std::vector<HeroThingPlace> Places() const override {
    std::vector<HeroThingPlace> places;
    // One place more than there are entries, for his own skill: three entries make four places.
    for (size_t i = 0; i <= MetaSetting::Inst()->heroStarlattice.size(); i++) {
      const MetaHeroSkill* skill = SkillIn(i);
      if (skill)
        places.push_back(
            {.icon = skill->icon, .frame = HeroUtils::GetSkillQualityOnResolvePanel(skill->quality)});
      else
        places.push_back(
            {.icon = i > 0 && IsOpen(i) ? "items_common_btn_add" : "cz_img_4", .frame = "slotEmpty"});
    }
    return places;
  }
  void ShowFirst() override {
    // Asked first, because Choose would greet the player with a refusal if the skill is missing.
    if (SkillIn(0)) Choose(0);
  }
  bool CanChoose(size_t place) override {
    // A skill that is there can be chosen whatever his stars are. The test for place > 0 keeps
    // IsOpen from reading before the first entry.
    if (SkillIn(place) || (place > 0 && IsOpen(place))) return true;
    NoticeUtils::Refuse("heroText004");
    return false;
  }
  void Tell(size_t place) override {
    if (const MetaHeroSkill* skill = SkillIn(place)) {
      Offer("", "", nullptr);
      return Describe(HeroThing(*skill));
    }
    // Only an open, free place gets here, as CanChoose has refused the others. The bag is asked at
    // the press and not at the choice, so the answer is current.
    Offer("heroText032", "heroText011", [] {
      if (GameData::Instance().BagData->HasItem(Function::Hero_Skill))
        PanelUtils::OpenPanel(PanelID::HeroSkillPop);
      else
        NoticeUtils::Refuse("heroText018");
    });
  }
};

}  // namespace

std::unique_ptr<HeroTab> MakeHeroEquipment() { return std::make_unique<HeroEquipment>(); }
std::unique_ptr<HeroTab> MakeHeroSkills() { return std::make_unique<HeroSkills>(); }

}  // namespace HotFix_Project
