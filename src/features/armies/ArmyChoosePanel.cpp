// Which army goes for an order. The card of the one that is ready sends it; where none is, the way leads to
// the screens that form one.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroUtils.h"
#include "features/officials/OfficialGameData.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/StarRow.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using ArmyConfig::ArmyEventData, ArmyConfig::ArmyWorkState;

namespace {

// A place for an army: locked, free or taken.
struct ChooseArmyViewVO {
  HeroViewModelPtr heroVo;  // who leads it, or is to lead the one that is being formed
  // Null while only a hero has been picked: the place then shows his card, with strength 0 and as
  // being at home.
  ArmyViewModelPtr ArmyVM;
  bool unlocked = false;
};

struct ArmyChooseParts {
  Ref<Object> armyContainer, addArmyContainer, unlockSlotContainer, tiliBar;
  Ref<Label> namelabel, heroLevel, statusLabel, powerLabel, labelHeroLeft, labelHeroRight, unlockLabel;
  Ref<SpriteWidget> heroTexture, heroType, quality;
  Ref<StarRow> stars;
};

// One card of the list. Exactly one of the three containers is shown: the lock when the place is
// locked, the army when a hero stands there, the invitation to add one otherwise. Show switches
// all three each time, because a row that is used again still has the look of the place before.
class ArmyChooseItemWindow : public RowOf<ArmyChooseParts, ChooseArmyViewVO> {
  void Show(ChooseArmyViewVO& place) override {
    unlockSlotContainer->SetActive(!place.unlocked);
    armyContainer->SetActive(place.unlocked && place.heroVo);
    addArmyContainer->SetActive(place.unlocked && !place.heroVo);
    unlockLabel->SetText(LocalizationManager::GetContent("uiArmyPlaceLocked"));
    if (place.unlocked && place.heroVo) ShowArmy(*place.heroVo, place.ArmyVM);
  }
  void ShowSelected(bool) override {}

  // Called only for an unlocked place with a hero. The army may still be null, so everything that
  // is read from it has a fallback.
  void ShowArmy(const HeroViewModel& hero, const ArmyViewModelPtr& army) {
    if (const auto* meta = hero.Meta()) {
      heroTexture->SetSpriteName(meta->icon);
      namelabel->SetText(LocalizationManager::GetContent(meta->name));
      heroType->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(meta->type)));
      quality->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
    }
    heroLevel->SetText(Format("Lv.{0}", {hero.Level}));
    stars->Show(hero.Star);
    powerLabel->SetText(ResourceUtils::GetResourceShowStr(army ? Armies().CalculateFightNum(*army, {}) : 0));
    // A missing state counts as 0, which is NONE, and so as at home. Every other state reads as
    // away, camping (7) included.
    bool isHome = !army || army->ArmyData->state.value_or(0) == static_cast<int32_t>(ArmyWorkState::NONE);
    statusLabel->SetText(LocalizationManager::GetContent(isHome ? "uiArmyAtHome" : "uiArmyAway"));
    ShowStamina();
  }

  // Of the office under which armies march. Who is too tired for it is grey.
  void ShowStamina() {
    using Post = CommonOfficial::OfficialFunctionType;
    auto official = GameData::Instance().OfficialData->GetOfficerInfoByOfficialType(Post::Expedition91);
    tiliBar->SetActive(official != nullptr);
    if (!official) return;
    int32_t stamina = official->stamina.value_or(0);
    labelHeroLeft->SetText(ToText(stamina));
    labelHeroRight->SetText(Format("/{0}", {official->staminaLimit.value_or(0)}));
    const auto* post = Game::Meta::MetaOfficial::Get(static_cast<int32_t>(Post::Expedition91));
    // Stamina that just covers the cost is enough: with a unitCost of 10, 9 makes the picture grey
    // and 10 doesn't. Without a row in the table for the office it stays in colour. This changes
    // only the picture; OnPlaceTapped doesn't ask for stamina.
    heroTexture->SetDisabled(post && stamina < post->unitCost);
  }
};

struct ArmyChooseWindowParts {
  Ref<Label> titleLabel;
  RowsOf<ArmyChooseItemWindow> armyGrid;
};

// Holds one order from opening to closing. A tap on a place either sends the first idle army with
// it or hands it on, through the manager's form, to the screens that form an army.
class ArmyChoosePanel : public UIPanel<PanelID::ArmyChoosePanel, WindowOf<ArmyChooseWindowParts>> {
  void InitLanguage() override { SetTexts({{window->titleLabel, "uiArmySelectionTitle"}}); }
  void AddEvent() override {
    OnRow(window->armyGrid, &ArmyChoosePanel::OnPlaceTapped);
    OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any},
            &ArmyChoosePanel::ShowPlaces);
  }
  void UpdatePanelData() override {
    const auto* given = OpenData<ArmyEventData>();
    // An order that comes with the opening wins over the one that waits in the manager's form. The
    // panel keeps its own copy, and OnPlaceTapped and FormArmy work from that.
    order = given ? *given : ArmyManager::Instance().form.armySetoutContext;
    ShowPlaces();
  }

  void ShowPlaces() {
    const ArmyViewModelPtr army = Armies().GetFirstArmyVM();
    const HeroViewModelPtr leader =
        army ? GameData::Instance().HeroData->GetHeroById(army->ArmyData->heroId.value_or(""))
             : ArmyManager::Instance().ArymSelectHeroVo;
    // There are two places: the first is unlocked and holds the first army or the hero picked for
    // it; the second is left at its defaults and is therefore locked.
    std::vector<ChooseArmyViewVO> places{{.heroVo = leader, .ArmyVM = army, .unlocked = true}, {}};
    window->armyGrid->SetDataList(MakeDataList(places));
  }

  // The checks go from the place to the army to the order, and each ends the tap with its own
  // answer. In the message the order's setoutType travels as targetType, so GATHER goes out as 9,
  // while the message's own setoutType is 1 for every order.
  void OnPlaceTapped(ChooseArmyViewVO& place, Object&) {
    if (!place.unlocked) return TellLocked();
    // Whichever army stands there, the first one at home goes.
    const auto idle = Armies().GetSelfArmyStateList(ArmyWorkState::NONE);
    const ArmyViewModelPtr army = idle.empty() ? nullptr : idle[0];
    // CountSoldiers gives 0 for null, so this covers both no idle army and an idle one without
    // soldiers. Below this line army is not null. The check stands before the one for the order,
    // so an army can be formed without any goal.
    if (ArmyGameData::CountSoldiers(army) < 1) return FormArmy();
    if (!order) return NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("uiArmyNeedsGoal"));
    // An order that can't be sent now waits; one whose goal has changed is over.
    if (!order->goal.Refuses() &&
        !NetManager::Instance().SendOrTell(CgArmySetout{.armyId = army->ArmyData->id.value_or(""),
                                                        .x = order->targetX,
                                                        .y = order->targetY,
                                                        .targetType = static_cast<int32_t>(order->setoutType),
                                                        .setoutType = 1}))
      return;
    // Reached after the army was sent, and also, with nothing sent, when the goal refuses. Only a
    // send that failed keeps the panel open with its order.
    ArmyManager::Instance().Forget();
    HidePanel();
  }

  static void TellLocked() {
    ShowDialog<ME_ConfirmPopup>({.content = LocalizationManager::GetContent("keychat042"),
                                 .okBtn = "public001",
                                 .cacelBtn = "commonButtonCancel"});
  }

  // The form is filled before the next panel opens, since ArmyCreatePanel reads the order from it.
  // openFrom is what makes the return button there lead back here. With an army present only its
  // soldiers are to be chosen; without one a leader comes first.
  void FormArmy() {
    NewArmyPanelOpenForm& form = ArmyManager::Instance().form;
    form.openFrom = NewArmyOpenFrom::NewChooseArmy;
    form.armySetoutContext = order;
    if (Armies().GetFirstArmyVM())
      OpenOtherPanel(PanelID::ArmyCreatePanel);
    else
      OpenOtherPanel(PanelID::ChooseArmyHeroPanel, ArmyParamVO{.officaleId = "91"});
    HidePanel();
  }
  void OnClickReturnBtnOrMaskAction() override {
    ArmyManager::Instance().Forget();
    HidePanel();
  }

  // Empty when the panel was opened with no order and none was waiting; a tap on an army that is
  // ready then only gives a notice.
  std::optional<ArmyEventData> order;
};

}  // namespace

ProcessorList ArmyChooseModule::ListProcessors() { return New<UIProcessor<ArmyChoosePanel>>(); }

}  // namespace HotFix_Project
