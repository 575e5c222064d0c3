// How many soldiers of each kind the army takes. When that is settled it leaves for the order that waits.
#include <map>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/StringUtils.h"
#include "Code/Framework/utilities/MathUtil.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "features/armies/ArmyHall.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierGameData.h"
#include "features/officials/OfficialModules.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/MapEventUtils.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapLeader.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "schema/messages.h"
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

ArmyGameData& Armies() { return *GameData::Instance().ArmyData; }

struct ChooseSoldierParts {
  Ref<Label> nameLabel, ownNum, levelLabel;
  Ref<SpriteWidget> icon, type;
  Ref<UIKeyValue2TextComponent> powerProp;
  Ref<UIIntInputComponent> sliderCpt;
};

class ChooseSoldierItemWindow : public RowOf<ChooseSoldierParts, ChooseSoldierViewVO> {
 public:
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    sliderCpt->OnValueChangeAction.Add({this, &ChooseSoldierItemWindow::OnSoldierSliderValueChange});
  }

 private:
  void Show(ChooseSoldierViewVO& choice) override {
    const auto& kind = *choice.meta;
    icon->SetSpriteName(kind.icon);
    type->SetSpriteName(SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(kind.type)));
    nameLabel->SetText(LocalizationManager::GetContent(kind.name));
    levelLabel->SetText(StringUtils::GetRomanNumber(kind.level));
    ownNum->SetText(ResourceUtils::GetResourceShowStr(choice.ownNum));
    float gain = kind.power > 0 ? choice.power / static_cast<float>(kind.power) - 1 : 0;
    powerProp->object.SetActive(gain > 0);
    powerProp->value2Text->SetText(FormatNumber(gain, "+0.##%;-0.##%;+0%"));
    // The whole way of the slider is of use, however many there are.
    const int32_t* capacity = ItemHost() ? std::any_cast<int32_t>(&ItemHost()->ItemContext()) : nullptr;
    sliderCpt->SetMaxNum(capacity ? std::min(choice.ownNum, *capacity) : choice.ownNum);
    sliderCpt->UpdateVaule(choice.selectedNum, true, true, false);
  }
  void ShowSelected(bool) override {}

  void OnSoldierSliderValueChange(int32_t value) {
    ChooseSoldierViewVO* choice = ItemRecord();
    if (!choice) return;
    if (value > choice->maxNum()) sliderCpt->UpdateVaule(choice->maxNum(), true, true, false);
    int32_t count = std::min(value, choice->maxNum());
    if (std::exchange(choice->selectedNum, count) != count) Tell(ItemDataConst::ITEM_EVENT_CLICK);
  }
};

struct ArmyCreateParts {
  RowsOf<ChooseSoldierItemWindow> soldierGrid;
  Ref<Object> topLeft;  // all that is said of the leader
  Ref<UIKevValueSpriteTextComponent> nameLv, armySizeProp, exploitProp, setoutTimeProp;
  Ref<UITextImageScaleComponent> selectHero, clearHeroBtn, clearSoldierBtn, fastChooseSoldierBtn,
      saveSoldierBtn;
  Ref<Label> title, noHeroInfo, noSoldierTips, othersStay, powerValue, staminaLabel;
  Ref<Object> staminaIcon;
  Ref<Object> foe;       // whom the army would fight, and how that would end
  Ref<Object> fillMark;  // with all who could go it would end better
  Ref<SpriteWidget> foeIcon;
  Ref<Label> foePower, foeOutlook;
};

class ArmyCreatePanel : public UIPanel<PanelID::ArmyCreatePanel, WindowOf<ArmyCreateParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "uiCreateArmyTitle"},
              {window->noHeroInfo, "troopToastOfficial"},
              {window->clearHeroBtn->label, "uiCreateArmyBtnCleanHero"},
              {window->clearSoldierBtn->label, "uiCreateArmyBtnCleanSoldier"}});
  }
  void AddEvent() override {
    OnRow(window->soldierGrid, &ArmyCreatePanel::OnCountChanged);
    OnClick(window->fastChooseSoldierBtn, [this] { Fill(true); });
    OnClick(window->clearSoldierBtn, [this] { Fill(false); });
    OnClick(window->selectHero, &ArmyCreatePanel::ChangeHero);
    OnClick(window->saveSoldierBtn, &ArmyCreatePanel::Confirm);
    OnClick(window->clearHeroBtn, [this] {
      isWithoutHero = true;
      ShowArmy();
    });
    for (const auto& [figure, meaning] : {std::pair(window->armySizeProp, "armySelectTip01"),
                                          {window->exploitProp, "armySelectTip02"},
                                          {window->setoutTimeProp, "armySelectTip03"}})
      OnClick(figure->icon, [meaning = meaning] {
        NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent(meaning));
      });
    OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any}, &ArmyCreatePanel::ShowArmy);
    OnMessage(&ArmyCreatePanel::OnCreationRefused);
  }
  void UpdatePanelData() override {
    ArmyManager& manager = ArmyManager::Instance();
    if (auto* order = OpenData<ArmyConfig::ArmyEventData>()) manager.form.armySetoutContext = *order;
    ArmyHall::Enter(ArmyHall::View::LEFT);
    shown.reset();
    isWithoutHero = isSettled = false;
    ShowArmy();
    ShowOrder();
  }
  void OnPanelAnimHideAfter() override {
    UIPanel::OnPanelAnimHideAfter();
    ArmyHall::Leave(id);
  }

  // Who leads, and whom

  // The sliders begin anew only when this changes: armies that come and go leave them alone.
  struct Subject {
    std::string heroId;
    std::map<int32_t, int32_t> soldiers;
    bool operator==(const Subject&) const = default;
  };

  void ShowArmy() {
    ArmyManager& manager = ArmyManager::Instance();
    army = Armies().GetFirstArmyVM();
    if (army && std::exchange(isSettled, false)) return Confirm();
    leader = army ? GameData::Instance().HeroData->GetHeroById(army->ArmyData->heroId.value_or(""))
                  : manager.ArymSelectHeroVo;
    if (isWithoutHero) leader = nullptr;
    ArmyGameData::Soldiers soldiers;
    if (army && army->ArmyData->soldiers) soldiers = army->ArmyData->soldiers->datas;
    Subject now{.heroId = leader ? leader->Id : ""};
    for (const auto& [kind, count] : soldiers) now.soldiers[kind] = count;
    if (shown == now) return;
    shown = now;

    ShowLeader();
    const auto* hero = leader ? leader->Meta() : nullptr;
    const auto inCity = Armies().GetSoldiersInCity(army ? army->ArmyData->id.value_or("") : "");
    choice.Begin(soldiers, inCity, hero ? hero->type : 0,
                 leader ? HeroGameData::GetHeroSoldierMax(*leader) : 0);
    TellWhoStays(hero, inCity);
    for (const auto& row : choice.rows) row->power = Armies().PowerUnder(now.heroId, *row->meta);
    strongest = StrongestArmy(leader).power;
    const int64_t gain = leader ? StrongestArmy(true).power - strongest : 0;
    window->selectHero->label->SetText(LocalizationManager::GetContent("uiCreateArmyTip002") +
                                       (gain > 0 ? " +" + ResourceUtils::GetResourceShowStr(gain) : ""));
    if (choice.Total() == 0) choice.Recall(manager.SoldierViewVOList);
    if (choice.Total() == 0) choice.Fill(true);
    window->fastChooseSoldierBtn->object.SetActive(!choice.rows.empty());
    window->soldierGrid->SetItemContext(choice.Capacity());
    window->soldierGrid.Show(choice.rows);
    SetTexts({{window->noSoldierTips, leader ? "uiCreateArmyTip001" : "toast005"}});
    ShowFigures();
  }

  void ShowLeader() {
    const auto* hero = leader ? leader->Meta() : nullptr;
    window->topLeft->SetActive(hero != nullptr);
    window->armySizeProp->object.SetActive(hero != nullptr);
    window->noHeroInfo->object.SetActive(!hero);
    window->clearHeroBtn->object.SetActive(hero);
    ArmyHall::ShowLeader(leader);
    if (!hero) return;
    window->nameLv->UpdateShowSpriteText(
        SoldierUtils::GetSoldierTypeIconNew(static_cast<SoldierCategory>(hero->type)),
        LocalizationManager::GetContent(hero->name), Format("Lv.{0}", {leader->Level}));
  }

  // He leads only his own kind.
  void TellWhoStays(const Game::Meta::MetaHero* hero, const ArmyGameData::Soldiers& inCity) {
    int64_t others = 0;
    for (const auto& [id, count] : inCity)
      if (const auto* kind = Game::Meta::MetaSoldier::Get(id); kind && hero && kind->type != hero->type)
        others += count;
    window->othersStay->object.SetActive(others > 0 && !choice.rows.empty());
    if (others > 0)
      window->othersStay->SetText(LocalizationManager::GetContent(
          "othersStay",
          LocalizationManager::GetContent(
              SoldierUtils::GetCategoryName(static_cast<SoldierCategory>(hero->type))),
          ResourceUtils::GetResourceShowStr(others)));
  }

  void ShowStamina(int32_t cost) {
    window->staminaIcon->SetActive(cost > 0);
    window->staminaLabel->object.SetActive(cost > 0);
    window->staminaLabel->SetText(ToText(cost));
    const int64_t held =
        GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_STAMINA);
    window->staminaLabel->SetTone(held < cost ? Tone::Bad : Tone::Usual);
  }
  // What the army is wanted for, and how far that is.
  void ShowOrder() {
    const auto& order = ArmyManager::Instance().form.armySetoutContext;
    window->exploitProp->object.SetActive(order && order->setoutType == ArmyConfig::ArmySetoutType::CAMPING);
    window->setoutTimeProp->object.SetActive(order.has_value());
    if (!order) return;
    const MapSceneGameData& map = *GameData::Instance().MapSceneData;
    auto place = [](int32_t x, int32_t y) { return MapUtils::GridPosToWorldPos(x, y, true); };
    const float way =
        MathUtil::DistanceXZ(place(map.curPlayerX, map.curPlayerZ), place(order->targetX, order->targetY));
    window->setoutTimeProp->valueLable->SetText(
        LocalizationManager::GetContent("{0} KM", static_cast<int32_t>(way)));
  }
  void ShowFoe(int64_t power) {
    const auto& order = ArmyManager::Instance().form.armySetoutContext;
    std::optional<FightButtonPopupMenuItemWindow::Target> target;
    if (order && order->setoutType == ArmyConfig::ArmySetoutType::ATTACK)
      target = TheMapLeader().TellTarget({order->targetX, order->targetY});
    const bool isFight = target && target->power > 0;
    window->foe->SetActive(isFight);
    const int32_t outlook = isFight ? MapEventUtils::DifficultyOf(target->power, power) : 0;
    window->fillMark->SetActive(isFight && MapEventUtils::DifficultyOf(target->power, strongest) < outlook);
    if (!isFight) return;
    constexpr std::pair<const char*, Tone> outlooks[] = {{"uiCommonTextBattleICanWin", Tone::Good},
                                                         {"uiCommonTextBattleHardcore", Tone::Usual},
                                                         {"uiCommonTextBattleNightmare", Tone::Bad}};
    const auto [words, tone] = outlooks[outlook];
    window->foeIcon->SetSpriteName(target->head);
    window->foePower->SetText(ResourceUtils::GetResourceShowStr(target->power));
    window->foeOutlook->SetText(LocalizationManager::GetContent(words));
    window->foeOutlook->SetTone(tone);
  }

  // How many

  void OnCountChanged(ChooseSoldierViewVO&, Object&) {
    choice.ShareRest();
    ShowFigures();
  }
  void Fill(bool toMaximum) {
    choice.Fill(toMaximum);
    window->soldierGrid->Refresh(-1);
    ShowFigures();
  }
  void ShowFigures() {
    const int32_t total = choice.Total();
    int64_t atHome = 0;
    for (const auto& row : choice.rows) atHome += row->ownNum;
    window->armySizeProp->keyLabel->SetText(ToText(total));
    window->armySizeProp->valueLable->SetText(Format("/ {0}", {choice.Capacity()}));
    // Of those who are chosen now, whomever the army has had.
    const int64_t power =
        Armies().CalculateFightNumByHeroAndSoldier(leader ? leader->Id : "", choice.Chosen());
    window->powerValue->SetText(ResourceUtils::GetResourceShowStr(power));
    ShowFoe(power);
    window->clearSoldierBtn->object.SetActive(total > 0);
    const int64_t more = std::min<int64_t>(choice.Capacity(), atHome) - total;
    // An army keeps whom it has, though better soldiers may have been trained since.
    const bool hasBetter = more <= 0 && total > 0 && strongest > power;
    window->fastChooseSoldierBtn->label->SetText(
        hasBetter ? LocalizationManager::GetContent("armyStronger",
                                                    ResourceUtils::GetResourceShowStr(strongest - power))
                  : LocalizationManager::GetContent("curing003") + (more > 0 ? " +" + ToText(more) : ""));
    hasNobodyToLead = leader && atHome == 0;
    ShowNextStep(total > 0);
    ArmyManager::Instance().SoldierViewVOList = choice.rows;
  }
  // Where nobody could march the way leads to where soldiers are trained.
  void ShowNextStep(bool isReady) {
    const bool willMarch = !hasNobodyToLead && ArmyManager::Instance().form.armySetoutContext;
    SetTexts({{window->saveSoldierBtn->label, hasNobodyToLead ? "leadersToTheHall"
                                              : willMarch     ? "uiCreateArmyBtnCreat"
                                                              : "troopBtnConfirm"}});
    ShowStamina(willMarch ? Game::Meta::MetaSetting::Inst()->groundEnergyCost : 0);
    window->saveSoldierBtn->SetImageDisable(!isReady && !hasNobodyToLead);
  }

  // Ways out

  void Confirm() {
    if (hasNobodyToLead) return GoToTraining();
    if (!leader) return NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent("troopToastOfficial"));
    if (choice.Total() == 0)
      return NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("BattleBtnError001"));
    // A new army that the server has not made yet goes when it is there.
    army = Armies().GetFirstArmyVM();
    isSettled = !army;
    window->saveSoldierBtn->SetImageDisable(isSettled);
    if (isSettled) return;
    if (!NetManager::Instance().SendOnce(CgArmyEdit{.armyId = army->ArmyData->id.value_or(""),
                                                    .heroId = army->ArmyData->heroId.value_or(""),
                                                    .soldier = choice.Chosen()}))
      return;
    ArmyManager& manager = ArmyManager::Instance();
    auto order = manager.form.armySetoutContext;
    manager.Forget();
    manager.form.armySetoutContext = order;
    manager.isSpecialNeed = order.has_value();
    HidePanel();
  }
  void GoToTraining() {
    ArmyManager::Instance().Forget();
    OpenOtherPanel(PanelID::OfficialListPanel,
                   OfficialPanelOpenData{CommonOfficial::OfficialFunctionType::Train}, true);
  }
  void OnClickReturnBtnOrMaskAction() override {
    ArmyManager& manager = ArmyManager::Instance();
    auto order = manager.form.armySetoutContext;
    bool cameFromChoice = manager.form.openFrom == NewArmyOpenFrom::NewChooseArmy;
    manager.Forget();
    if (cameFromChoice && order) OpenOtherPanel(PanelID::ArmyChoosePanel, *order);
    HidePanel();
  }
  void ChangeHero() {
    OpenOtherPanel(PanelID::ChooseArmyHeroPanel,
                   ArmyParamVO{.armyId = army ? army->ArmyData->id.value_or("") : "", .officaleId = "91"},
                   true);
  }
  // The new army is not to be: somebody else may lead it.
  void OnCreationRefused(const BizReqError&, const CgArmyCreate&) {
    ArmyManager::Instance().ArymSelectHeroVo = nullptr;
    isSettled = false;
    ShowArmy();
  }

  ArmyViewModelPtr army;
  HeroViewModelPtr leader;
  bool isWithoutHero = false;  // the player has taken him out, and may choose another
  std::optional<Subject> shown;
  SoldierChoice choice;
  int64_t strongest = 0;   // of all that he could choose
  bool isSettled = false;  // the player has confirmed it
  bool hasNobodyToLead = false;
};

}  // namespace

ProcessorList ArmyCreateModule::ListProcessors() { return New<UIProcessor<ArmyCreatePanel>>(); }

}  // namespace HotFix_Project
