// The two posts that work with soldiers: one heals the wounded, the other trains new ones. Each has a list in
// the hall, and a tap there opens a window about one kind of soldiers: what the next deed brings, and what it
// costs.
#include <map>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "config/RewardKinds.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/input/TouchRouter.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaSoldier;
using FunctionType = CommonOfficial::OfficialFunctionType;

namespace {

const SoldierGameData& Soldiers() { return *GameData::Instance().SoldierData; }

// One kind of soldiers

struct SoldierWorkParts {
  Ref<Label> soldierNameLbl, soldierLvLbl, soldierCountLbl, soldierCountName;
  Ref<SpriteWidget> soldierAvatarSp;
  std::vector<Ref<UIKevValueSpriteTextComponent>> figureRows;
  Ref<Label> staminaLbl, currDLLbl, costDLLbl;  // the price, and the gold that the player has
  Ref<Label> canTrainLbl, canNotTrainLbl;       // what a deed brings, and why there can be none
  Ref<Label> critEffect;                        // how many times as much, over his portrait
  Ref<UITextImageComponent> trainBtn;
};

template <int32_t panelId>
class SoldierWorkPanel : public UIPanelOf<panelId, WindowOf<SoldierWorkParts>, SoldierViewModel> {
 protected:
  struct Work {
    FunctionType post;
    int32_t count;  // of soldiers, before it
    std::string brings;
    int64_t price;
  };
  virtual const char* NameOfWork() const = 0;
  virtual Work NextWork(const MetaSoldier& kind) const = 0;
  virtual IMessage Order(int32_t soldierId) const = 0;
  virtual void OnOrder(int32_t) {}
  virtual bool CanWork(const SoldierViewModel&) const { return true; }

  void AddEvent() override {
    this->OnClick(this->window->trainBtn, &SoldierWorkPanel::AskOnceMore);
    SetWanted(0);
  }
  void OnPanelAnimHideBefore() override { SetWanted(0); }

  // Each tap is a deed, however fast they come, and the button tells how many are still to be done. Only a double tap
  // means a single one: its second tap counts once a third has followed.
  void AskOnceMore() {
    const bool isInRow = breath.IsTaken() || NetManager::Instance().IsWaiting(NextOrder());
    const double before = std::exchange(tappedAt, Time().unscaledNow);
    taps = isInRow ? taps + 1 : 1;
    const bool isDouble = taps == 2 && tappedAt - before < doubleClickTime;
    if (!isDouble) SetWanted(wanted + (taps == 3 && wasDouble ? 2 : 1));
    wasDouble = isDouble;
    GoOn();
  }
  void GoOn() {
    if (wanted < 1 || NetManager::Instance().IsWaiting(NextOrder())) return;
    breath.Ask([this] {
      if (wanted < 1) return;
      SetWanted(wanted - 1);
      // What one deed is refused for, the next ones lack as well.
      auto hear = [panel = Ref(this)](const Game::Net::Msg::BizMsg& answer) {
        if (panel && answer.IsRefusal()) panel->SetWanted(0);
      };
      if (!NetManager::Instance().SendOrTell(NextOrder(), hear)) return SetWanted(0);
      OnOrder(Shown());
    });
  }
  void Rest() {
    breath.Take();
    GoOn();
  }
  int32_t Shown() const { return this->template OpenData<SoldierViewModel>()->meta->id; }
  IMessage NextOrder() const { return Order(Shown()); }
  void SetWanted(int32_t count) {
    wanted = count;
    if (count < 1) breath.Forget();
    const std::string name = LocalizationManager::GetContent(NameOfWork());
    this->window->trainBtn->label->SetText(
        count < 1 ? name : LocalizationManager::GetContent("workToCome", name, count));
  }

  // How it went, for whoever asked, wherever he is by now.
  void Tell(const std::string& what, int32_t times, bool isHere) const {
    if (times < 2) return NoticeUtils::ShowSimpleNotice(what);
    OfficialViewUtils::TellOfLuck(times, what);
    if (isHere) OfficialViewUtils::PlayOfficialCritEffect(*this->window->critEffect, times);
  }
  // An answer may come when the window has long been opened for others.
  bool IsAbout(int32_t soldierId) const {
    const auto* soldiers = this->template OpenData<SoldierViewModel>();
    return soldiers && soldiers->meta && soldiers->meta->id == soldierId;
  }

  void Show(const SoldierViewModel& soldiers) override {
    if (!soldiers.meta) return this->HidePanel();
    const MetaSoldier& kind = *soldiers.meta;
    const SoldierWorkParts& parts = *this->window;
    parts.soldierNameLbl->SetText(LocalizationManager::GetContent(kind.name));
    parts.soldierLvLbl->SetText(Format("Lv.{0}", {kind.level}));
    parts.soldierAvatarSp->SetSpriteName(kind.icon);
    ShowSoldierFigures(kind, parts.figureRows);

    canWork = CanWork(soldiers);
    parts.canTrainLbl->object.SetActive(canWork);
    parts.canNotTrainLbl->object.SetActive(!canWork);
    parts.canNotTrainLbl->SetText(
        Format("Lv.{0}{1}", {kind.buildingLvLimit, LocalizationManager::GetContent("techUnlock")}));
    parts.trainBtn->SetInteractive(canWork);
    ShowWork(NextWork(kind));
  }
  void ShowWork(const Work& work) {
    const SoldierWorkParts& parts = *this->window;
    int64_t gold = GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
    parts.soldierCountLbl->SetText(ResourceUtils::GetResourceShowStr(work.count));
    parts.canTrainLbl->SetText(work.brings);
    parts.currDLLbl->SetText(ToText(work.price));
    parts.currDLLbl->SetTone(work.price > gold ? Tone::Bad : Tone::Usual);
    parts.costDLLbl->SetText(ResourceUtils::GetResourceShowStr(gold));
    auto official = GameData::Instance().OfficialData->GetOfficerInfoByOfficialType(work.post);
    const int32_t stamina = official ? official->stamina.value_or(0) : 0;
    parts.staminaLbl->SetText(
        Format("{0}/{1}", {stamina, official ? official->staminaLimit.value_or(0) : 0}));
    const bool isTired = stamina < OfficialViewUtils::VigourFor(work.post);
    parts.staminaLbl->SetTone(isTired ? Tone::Bad : Tone::Usual);
    parts.trainBtn->SetImageDisable(!canWork || isTired);  // a touch still hears why
  }

  bool canWork = true;  // the castle is large enough for it

 private:
  Breath breath;
  int32_t wanted = 0;  // deeds that he has asked for, beside the one that is being done
  int32_t taps = 0;    // in a row
  bool wasDouble = false;
  double tappedAt = 0;
};

int32_t WoundedOf(int32_t id) {
  for (const auto& wounded : Soldiers().GetAllWoundSoldier())
    if (wounded->meta && wounded->meta->id == id) return wounded->count;
  return 0;
}

class TreatmentPopupPanel : public SoldierWorkPanel<PanelID::TreatmentPopupPanel> {
  void AddEvent() override {
    SoldierWorkPanel::AddEvent();
    SetTexts({{window->soldierCountName, "emailBattle077"}});
    OnMessage(&TreatmentPopupPanel::OnCured);
  }
  const char* NameOfWork() const override { return "officialName004"; }
  IMessage Order(int32_t soldierId) const override { return CgSoldierCure{.soldierId = soldierId}; }
  void OnOrder(int32_t soldierId) override { before[soldierId] = WoundedOf(soldierId); }
  Work NextWork(const MetaSoldier& kind) const override {
    const TreatmentCardViewModel wounded(kind.id, WoundedOf(kind.id));
    return {FunctionType::Treatment, wounded.count,
            LocalizationManager::GetContent("cureBrings", std::min(wounded.count, wounded.CanHeal()),
                                            OfficialViewUtils::VigourFor(FunctionType::Treatment)),
            wounded.HealCost()};
  }
  void OnCured(const GcSoldierCure& cure, const CgSoldierCure* request) {
    if (!request) return Show(*OpenData<SoldierViewModel>());
    const TreatmentCardViewModel wounded(request->soldierId, WoundedOf(request->soldierId));
    if (!wounded.meta) return;
    // Luck heals nobody who is well.
    const int64_t atOnce = wounded.CanHeal();
    const int64_t healed = std::min<int64_t>(atOnce * cure.critTimes, before[request->soldierId]);
    const bool isHere = IsAbout(request->soldierId);
    Tell(LocalizationManager::GetContent("cureToastComplete", healed,
                                         LocalizationManager::GetContent(wounded.meta->name)),
         healed > atOnce ? cure.critTimes : 1, isHere);
    if (!isHere) return;
    if (wounded.count < 1) return HidePanel();
    ShowWork(NextWork(*wounded.meta));
    Rest();
  }

  std::map<int32_t, int32_t> before;  // the wounded of each kind, when their cure was asked for
};

class SoldierTrainPopupPanel : public SoldierWorkPanel<PanelID::SoldierTrainPopupPanel> {
  void AddEvent() override {
    SoldierWorkPanel::AddEvent();
    SetTexts({{window->soldierCountName, "soldiersOwned"}});
    OnMessage(&SoldierTrainPopupPanel::OnTrained);
  }
  const char* NameOfWork() const override { return "officialName003"; }
  IMessage Order(int32_t soldierId) const override { return CgSoldierTrain{.soldierId = soldierId}; }
  bool CanWork(const SoldierViewModel& soldiers) const override { return soldiers.CanTrained(); }
  Work NextWork(const MetaSoldier& kind) const override {
    auto owned = Soldiers().GetSoldierDataByID(kind.id);
    return {FunctionType::Train, owned ? owned->count.value_or(0) : 0,
            LocalizationManager::GetContent("trainBrings", SoldierViewModel(kind.id).CanTrainNum(),
                                            OfficialViewUtils::VigourFor(FunctionType::Train)),
            static_cast<int64_t>(kind.needResource1.b)};
  }
  void OnTrained(const GcSoldierTrain& training, const CgSoldierTrain* request) {
    if (!request) return Show(*OpenData<SoldierViewModel>());
    const SoldierViewModel soldiers(request->soldierId);
    if (!soldiers.meta) return;
    const bool isHere = IsAbout(request->soldierId);
    Tell(LocalizationManager::GetContent("publicNotice28",
                                         int64_t{soldiers.CanTrainNum()} * training.critTimes,
                                         LocalizationManager::GetContent(soldiers.meta->name)),
         training.critTimes, isHere);
    if (!isHere) return;
    ShowWork(NextWork(*soldiers.meta));
    Rest();
  }
};

// The lists

struct TreatmentParts {
  Ref<Label> woundSoldierLbl, soldierCountLbl;
  RowsOf<TreatmentCardItemDataWindow> dataGrid;
};

class TreatmentSubPanel : public UISubPanel<PanelID::TreatmentSubPanel, WindowOf<TreatmentParts>> {
  void InitLanguage() override { SetTexts({{window->woundSoldierLbl, "officialName004"}}); }
  void AddEvent() override {
    OnRow(window->dataGrid, &TreatmentSubPanel::OpenTreatment);
    OnState({State::Player::soldierModule, State::SoldierModule::woundedSoldierMap, State::Any},
            &TreatmentSubPanel::ShowWounded);
  }
  void UpdatePanelData() override { ShowWounded(); }
  void ShowWounded() {
    int64_t count = Soldiers().GetAllWoundSoldierCount();
    window->soldierCountLbl->SetText(count > 0 ? ResourceUtils::GetResourceShowStr(count) : "");
    window->dataGrid->SetDataList(MakeDataList(Soldiers().GetAllWoundSoldier()));
  }
  void OpenTreatment(TreatmentCardViewModel& wounded, Object&) {
    if (!GameData::Instance().OfficialData->SpecificOfficialHasHero(FunctionType::Treatment))
      return NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("officialNeeded"));
    PanelUtils::OpenPanel(PanelID::TreatmentPopupPanel, std::make_shared<SoldierViewModel>(wounded.meta->id));
  }
};

struct SoldierTraningParts {
  Ref<Label> captionLbl, woundSoldierLbl;  // the latter says how many there are in all
  RowsOf<SoldierTrainingVerticalScrollItemDataWindow> dataGrid;
};

class SoldierTraningSubPanel
    : public UISubPanel<PanelID::ArmyTrainingSubPanel, WindowOf<SoldierTraningParts>> {
  void InitLanguage() override { SetTexts({{window->captionLbl, "officialName003"}}); }
  void AddEvent() override {
    OnRow(window->dataGrid, &SoldierTraningSubPanel::OpenTraining);
    OnState({State::Player::soldierModule, State::SoldierModule::soldierMap, State::Any},
            &SoldierTraningSubPanel::ShowCounts);
  }
  void UpdatePanelData() override {
    window->dataGrid.Show(SoldierTraningVerticalViewModel::All());
    ShowCounts();
  }
  void ShowCounts() {
    window->woundSoldierLbl->SetText(ResourceUtils::GetResourceShowStr(Soldiers().GetAllSoldierCount()));
    window->dataGrid->Refresh(-1);
  }
  // The rows of the levels tell of their cards.
  void OpenTraining(SoldierViewModel& soldiers, Object&) {
    PanelUtils::OpenPanel(PanelID::SoldierTrainPopupPanel,
                          std::make_shared<SoldierViewModel>(soldiers.meta->id));
  }
};

}  // namespace

std::unique_ptr<Processor> MakeSoldierPostsProcessor() {
  return std::make_unique<
      UIProcessor<TreatmentSubPanel, TreatmentPopupPanel, SoldierTraningSubPanel, SoldierTrainPopupPanel>>();
}

}  // namespace HotFix_Project
