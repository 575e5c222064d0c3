// How many soldiers of each kind the army takes. When that is settled it leaves for the order that waits.
#include <algorithm>
#include <map>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "features/armies/ArmyHall.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/AttackEnemyStaminaCache.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierGameData.h"
#include "map/data/MapNodeData.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "schema/messages/envelopes.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct ChooseSoldierParts {
  Ref<Label> nameLabel, ownNum, levelLabel;
  Ref<SpriteWidget> icon, type;
  Ref<UIKeyValue2TextComponent> powerProp;
  Ref<UIIntInputComponent> sliderCpt;
};

// One kind of soldier with its slider. The handler writes the number straight into the row's
// record and then reports a click, which reaches the panel as OnCountChanged; the panel reads the
// numbers from the records, not from the sliders.
class ChooseSoldierItemWindow : public RowOf<ChooseSoldierParts, ChooseSoldierViewVO> {
 public:
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Added here and not in Show, which runs for each record that the row displays and would add
    // one more handler every time.
    sliderCpt->OnValueChangeAction.Add({this, &ChooseSoldierItemWindow::OnSoldierSliderValueChange});
  }

 private:
  void Show(ChooseSoldierViewVO& choice) override {
    const auto& kind = *choice.meta;
    icon->SetSpriteName(kind.icon);
    type->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(kind.type)));
    nameLabel->SetText(LocalizationManager::GetContent(kind.name));
    levelLabel->SetText(StringUtils::GetRomanNumber(kind.level));
    ownNum->SetText(ToText(choice.ownNum));
    // The share by which the power exceeds that of the table: 120 against 100 gives 0.2. A power
    // of 0 in the table would divide by zero, so it counts as no gain, and without a gain the
    // figure is hidden.
    float gain = kind.power > 0 ? choice.power / static_cast<float>(kind.power) - 1 : 0;
    powerProp->object.SetActive(gain > 0);
    powerProp->value2Text->SetText(FormatNumber(gain, "+0.##%;-0.##%;+0%"));
    // The slider runs up to all that are owned, though maxNum() may allow fewer; the handler below
    // holds the number to that limit. The range is set before the value so that the value is
    // measured against this record's range and not the last one's.
    sliderCpt->SetMaxNum(choice.ownNum);
    sliderCpt->UpdateVaule(choice.selectedNum, true, true, false);
  }
  void ShowSelected(bool) override {}

  void OnSoldierSliderValueChange(int32_t value) {
    ChooseSoldierViewVO* choice = ItemRecord();
    if (!choice) return;
    // With 500 owned and a maxNum() of 200, a pull to 350 puts the slider back to 200, and 200 is
    // also what is stored.
    if (value > choice->maxNum()) sliderCpt->UpdateVaule(choice->maxNum(), true, true, false);
    int32_t count = std::min(value, choice->maxNum());
    // Stores the new number and compares the old one in a single step. A report of the number that
    // is already stored stays silent, so setting a slider from its own record doesn't start
    // another round of OnCountChanged.
    if (std::exchange(choice->selectedNum, count) != count) Tell(ItemDataConst::ITEM_EVENT_CLICK);
  }
};

struct ArmyCreateParts {
  RowsOf<ChooseSoldierItemWindow> soldierGrid;
  Ref<Object> topLeft, fastbtn;  // all that is said of the leader; what chooses all soldiers or none
  Ref<UIKevValueSpriteTextComponent> nameLv, armySizeProp, exploitProp, setoutTimeProp, totalPowerProp;
  Ref<UITextImageScaleComponent> selectHero, chooseHeroBtn, fastChooseHeroBtn, clearHeroBtn, clearSoldierBtn,
      fastChooseSoldierBtn, saveSoldierBtn;
  Ref<Label> title, noHeroInfo, listHint, noSoldierTips, powerValue, staminaLabel;
  Ref<Object> staminaIcon;
};

// ShowArmy finds the army and its leader and, when they differ from what is shown, has ShowChoice
// rebuild the rows. Changes by slider or button go into choice, and ShowFigures derives the totals
// from it and saves the rows in the manager. Confirm sends the choice, while the order stays in
// the manager's form throughout.
class ArmyCreatePanel : public UIPanel<PanelID::ArmyCreatePanel, WindowOf<ArmyCreateParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "uiCreateArmyBtnCreat"},
              {window->noHeroInfo, "troopToastOfficial"},
              {window->noSoldierTips, "uiCreateArmyTip001"},
              {window->chooseHeroBtn->label, "uiCreateArmyTip002"},
              {window->fastChooseHeroBtn->label, "curing003"},
              {window->clearHeroBtn->label, "uiCreateArmyBtnCleanHero"},
              {window->fastChooseSoldierBtn->label, "curing003"},
              {window->clearSoldierBtn->label, "uiCreateArmyBtnCleanSoldier"},
              {window->totalPowerProp->keyLabel, "training012"},
              {window->saveSoldierBtn->label, "troopBtnConfirm"}});
  }
  void AddEvent() override {
    OnRow(window->soldierGrid, &ArmyCreatePanel::OnCountChanged);
    OnClick(window->fastChooseSoldierBtn, [this] { Fill(true); });
    OnClick(window->clearSoldierBtn, [this] { Fill(false); });
    OnClick(window->selectHero, &ArmyCreatePanel::ChangeHero);
    OnClick(window->chooseHeroBtn, &ArmyCreatePanel::ChangeHero);
    OnClick(window->fastChooseHeroBtn, [this] { ShowChoice(true); });
    OnClick(window->clearHeroBtn, [this] { ShowChoice(false); });
    OnClick(window->saveSoldierBtn, &ArmyCreatePanel::Confirm);
    // The texts are copied into the handlers, because the pair that they come from is gone when
    // the loop ends and the clicks come later.
    for (const auto& [figure, meaning] : {std::pair(window->armySizeProp, "armySelectTip01"),
                                          {window->exploitProp, "armySelectTip02"},
                                          {window->setoutTimeProp, "armySelectTip03"}})
      OnClick(figure->icon, [meaning = meaning] { NoticeUtils::Tell(meaning); });
    OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any}, &ArmyCreatePanel::ShowArmy);
    OnMessage(&ArmyCreatePanel::OnRefused<CgArmyCreate>);
    OnMessage(&ArmyCreatePanel::OnRefused<CgArmyEdit>);
  }
  void UpdatePanelData() override {
    ArmyManager& manager = ArmyManager::Instance();
    // Without an order in the opening data the one already in the form stays, such as the one that
    // ArmyChoosePanel left there.
    if (auto* order = OpenData<ArmyConfig::ArmyEventData>()) manager.form.armySetoutContext = *order;
    ArmyHall::Enter(ArmyHall::View::LEFT);
    // Forgets what was shown last time, so that ShowArmy rebuilds leader and rows even for the
    // same army.
    shown.reset();
    ShowArmy();
    ShowOrder();
  }
  // Those who are chosen stay so, as far as they are still there.
  void OnLoggedInAgain() override {
    ShowArmy();
    // If ShowArmy has just rebuilt the rows, city is already up to date and nothing is left to do.
    // Otherwise army and leader are the same but the stock may have changed, and the rows have to
    // be made again from the new numbers.
    if (city == SoldiersInCity()) return;
    // Copied first, because ShowChoice begins the choice anew and replaces the rows.
    const auto chosen = choice.rows;
    // The button to take out the leader is active exactly while the choice has one, so it tells
    // whether he had been taken out before.
    ShowChoice(window->clearHeroBtn->object.IsActive());
    choice.Recall(chosen);
    window->soldierGrid->Refresh(-1);
    ShowFigures();
  }
  void OnPanelAnimHideAfter() override {
    UIPanel::OnPanelAnimHideAfter();
    ArmyHall::Leave(id);
  }

  // Who leads, and whom

  // The sliders begin anew only when this changes: armies that come and go leave them alone.
  struct Subject {
    std::string armyId, heroId;
    std::map<int32_t, int32_t> soldiers;
    bool operator==(const Subject&) const = default;
  };

  // Whoever has just been picked leads, also before the server has answered.
  void ShowArmy() {
    army = Armies().GetFirstArmyVM();
    const HeroGameData& heroes = *GameData::Instance().HeroData;
    const HeroViewModelPtr& picked = ArmyManager::Instance().ArymSelectHeroVo;
    // The picked hero is looked up again by his id, which gives the current record. If he is no
    // longer found, the army's own leader takes his place.
    leader = picked ? heroes.GetHeroById(picked->Id) : nullptr;
    if (!leader && army) leader = heroes.GetHeroById(army->ArmyData->heroId.value_or(""));
    Subject now{.armyId = army ? army->ArmyData->id.value_or("") : "", .heroId = leader ? leader->Id : ""};
    // The soldiers belong to the comparison too: if the army's 300 of a kind become 250, the rows
    // are built anew.
    for (const auto& [kind, count] : Soldiers()) now.soldiers[kind] = count;
    // Even with the same army and leader the strength may have changed, so the figures are
    // refreshed while the sliders keep their positions.
    if (shown == now) return ShowFigures();
    shown = now;
    ShowLeader();
    ShowChoice(true);
  }
  ArmyGameData::Soldiers Soldiers() const {
    return army && leader ? ArmyGameData::GetSoldiersUnder(*leader, *army) : ArmyGameData::Soldiers();
  }

  void ShowLeader() {
    // Null both without a leader and for one who has no row in the hero table; either way the
    // panel says that nobody leads.
    const auto* hero = leader ? leader->Meta() : nullptr;
    window->topLeft->SetActive(hero != nullptr);
    window->fastbtn->SetActive(hero != nullptr);
    window->noHeroInfo->object.SetActive(!hero);
    ArmyHall::ShowLeader(leader);
    if (!hero) return;
    window->nameLv->UpdateShowSpriteText(
        SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(hero->type)),
        LocalizationManager::GetContent(hero->name), Format("Lv.{0}", {leader->Level}));
  }

  // Soldiers can be chosen for an army that is there, and while its leader has not been taken out.
  void ShowChoice(bool withLeader) {
    // Taking the leader out changes only the choice: leader itself stays set, so the quick button
    // can bring him back. Meanwhile the choice begins with type 0 instead of his, but still with
    // his capacity.
    const auto* hero = army && leader ? leader->Meta() : nullptr;
    const bool isLed = hero && withLeader;
    window->chooseHeroBtn->object.SetActive(!isLed);
    window->fastChooseHeroBtn->object.SetActive(hero && !isLed);
    window->clearHeroBtn->object.SetActive(isLed);

    const ArmyGameData::Soldiers soldiers = Soldiers();
    ArmyGameData::Soldiers inCity;
    // The stock is kept in city in the same step, for OnLoggedInAgain to compare with later.
    for (const auto& [kind, count] : city = SoldiersInCity()) inCity.Set(kind, count);
    choice.Begin(soldiers, inCity, isLed ? hero->type : 0,
                 hero ? HeroGameData::GetHeroSoldierMax(*leader) : 0);
    // The rows start from the first source that has something: the army's own soldiers, then the
    // choice saved in the manager, then as many as fit. The saved list has to be read before
    // ShowFigures, which overwrites it at the end of this method.
    if (soldiers.Empty()) choice.Recall(ArmyManager::Instance().SoldierViewVOList);
    if (soldiers.Empty() && choice.Total() == 0) choice.Fill(true);
    window->soldierGrid.Show(choice.rows);
    // A leader has been picked but his army has not arrived yet; the hint stays blank until it
    // has.
    const bool isBeingMade = leader && !army;
    window->listHint->SetText(
        isBeingMade ? "" : LocalizationManager::GetContent(isLed ? "uiCreateArmyTip001" : "toast005"));
    // An empty list says it itself.
    window->noSoldierTips->object.SetActive(
        !choice.rows.empty() &&
        std::ranges::none_of(choice.rows, [](const auto& row) { return row->ownNum; }));
    ShowFigures();
  }

  // How many of each kind
  using Counts = std::vector<std::pair<int32_t, int32_t>>;
  // Pairs of kind and number in the order of the player's list. Two results are equal only if that
  // order agrees as well.
  static Counts SoldiersInCity() {
    Counts counts;
    for (const SoldierViewModelPtr& held : GameData::Instance().SoldierData->GetAllSoldier())
      if (held->meta) counts.emplace_back(held->meta->id, held->count);
    return counts;
  }

  // What the army is wanted for.
  void ShowOrder() {
    using Type = ArmyConfig::ArmySetoutType;
    const auto& order = ArmyManager::Instance().form.armySetoutContext;
    const Type type = order ? order->setoutType : Type::NONE;
    window->exploitProp->object.SetActive(type == Type::CAMPING);
    // Only gathering and despoiling show a price here. For other orders, or without one, it is 0,
    // and icon and label are hidden.
    const int32_t cost = type == Type::GATHER || type == Type::DESPOIL ? StaminaFor(order->data) : 0;
    window->staminaIcon->SetActive(cost > 0);
    window->staminaLabel->object.SetActive(cost > 0);
    window->staminaLabel->SetText(ToText(cost));
  }
  // None while nobody has told it.
  int32_t StaminaFor(IMapTileData* tile) const {
    // The cast gives null for no tile as well as for one that isn't land. Both are looked up among
    // the lands with owner 0.
    const auto* land = dynamic_cast<MapLandNodeData*>(tile);
    const AttackEnemyStaminaCache& costs = land && land->IsCityBase() ? ofCities : ofLands;
    return costs.TryGetStamina(land ? land->OwnerId() : 0).value_or(0);
  }

  // How many

  void OnCountChanged(ChooseSoldierViewVO&, Object&) {
    choice.ShareRest();
    ShowFigures();
  }
  void Fill(bool toMaximum) {
    // When Fill returns false the rows are not drawn again and the player gets the notice instead.
    // After a success the sliders must be refreshed, because only their records have changed.
    if (!choice.Fill(toMaximum)) return NoticeUtils::Tell("armyIsFull");
    window->soldierGrid->Refresh(-1);
    ShowFigures();
  }
  void ShowFigures() {
    const int32_t total = choice.Total();
    window->armySizeProp->keyLabel->SetText(ToText(total));
    window->armySizeProp->valueLable->SetText(Format("/{0}", {choice.Capacity()}));
    // The army as it is, and with those who are chosen now.
    window->powerValue->SetText(
        ResourceUtils::GetResourceShowStr(army ? Armies().CalculateFightNum(*army, choice.Chosen()) : 0));
    window->totalPowerProp->valueLable->SetText(ResourceUtils::GetResourceShowStr(
        Armies().CalculateFightNumByHeroAndSoldier(leader ? leader->Id : "", choice.Chosen())));
    window->clearSoldierBtn->object.SetActive(total > 0);
    // Only the look changes. The button still takes taps, and Confirm then explains why nothing is
    // saved.
    window->saveSoldierBtn->SetImageDisable(total == 0);
    // Every change passes through here, so the manager holds the latest choice when another panel
    // opens on top or this one is rebuilt.
    ArmyManager::Instance().SoldierViewVOList = choice.rows;
  }

  // Ways out

  void Confirm() {
    if (choice.Total() == 0) return NoticeUtils::Tell("BattleBtnError001");
    if (!NetManager::Instance().SendOrTell(CgArmyEdit{
            .armyId = army->ArmyData->id.value_or(""), .heroId = leader->Id, .soldier = choice.Chosen()}))
      return;
    ArmyManager& manager = ArmyManager::Instance();
    // Forget clears the manager's form too, so the order is copied out and put back; otherwise the
    // army would be saved and its errand lost. isSpecialNeed is set only if there is such an
    // order.
    auto order = manager.form.armySetoutContext;
    manager.Forget();
    manager.form.armySetoutContext = order;
    manager.isSpecialNeed = order.has_value();
    HidePanel();
  }
  void OnClickReturnBtnOrMaskAction() override {
    ArmyManager& manager = ArmyManager::Instance();
    // A copy and not a reference, since Forget comes before openFrom and the order are read. The
    // order goes along as opening data because the form no longer has it; an empty one makes
    // ArmyChoosePanel open without a goal.
    const NewArmyPanelOpenForm form = manager.form;
    manager.Forget();
    if (form.openFrom == NewArmyOpenFrom::NewChooseArmy)
      OpenOtherPanel(PanelID::ArmyChoosePanel,
                     form.armySetoutContext ? std::any(*form.armySetoutContext) : std::any());
    HidePanel();
  }
  void ChangeHero() {
    OpenOtherPanel(PanelID::ChooseArmyHeroPanel,
                   ArmyParamVO{.armyId = army ? army->ArmyData->id.value_or("") : "", .officaleId = "91"},
                   true);
  }
  // The army has another leader again, or none.
  template <class Request>
  void OnRefused(const BizReqError&, const Request&) {
    // If the refusal brings back another leader or other soldiers, ShowArmy sees the difference
    // and rebuilds the rows; if not, it only refreshes the figures.
    ShowArmy();
  }

  ArmyViewModelPtr army;
  HeroViewModelPtr leader;
  // What the rows were last built for; empty makes the next ShowArmy build them.
  std::optional<Subject> shown;
  Counts city;  // as the choice began
  SoldierChoice choice;
  AttackEnemyStaminaCache ofCities, ofLands;
};

}  // namespace

ProcessorList ArmyCreateModule::ListProcessors() { return New<UIProcessor<ArmyCreatePanel>>(); }

}  // namespace HotFix_Project
