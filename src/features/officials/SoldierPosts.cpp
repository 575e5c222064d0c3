// The two posts that work with soldiers: one heals the wounded, the other trains new ones. Each has a list in
// the hall, and a tap there opens a window about one kind of soldiers: what the next deed brings, and what it
// costs.
#include <algorithm>

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "config/RewardKinds.h"
#include "engine/base/Text.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/soldiers.h"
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

// Lists the wounded and the soldiers in training, opens a window for the kind that is tapped, and
// sends an order for each accepted tap on its button. SoldierWorkPanel does what both windows
// share, and asks the derived class for the post, the order to send and the numbers of the next
// deed. An answer goes through OnCured or OnTrained to OnDone, which starts the pause, tells the
// result and redraws the numbers. These are worked out anew from the kind's id each time, so the
// model with which a window was opened may be out of date.
const SoldierGameData& Soldiers() { return *GameData::Instance().SoldierData; }

// One kind of soldiers

struct SoldierWorkParts {
  Ref<Label> soldierNameLbl, soldierLvLbl, soldierCountLbl, soldierCountName;
  Ref<SpriteWidget> soldierAvatarSp;
  std::vector<Ref<UIKevValueSpriteTextComponent>> figureRows;
  Ref<UIKevValueSpriteTextComponent> payRow;
  Ref<Label> staminaLbl, currDLLbl, costDLLbl;  // the price, and the gold that the player has
  Ref<Label> canTrainLbl, canNotTrainLbl;       // what a deed brings, and why there can be none
  Ref<Object> canTrainObj;                      // all that a deed takes
  Ref<UITextImageComponent> trainBtn;
};

// The window keeps nothing of its own but the pause. From the model with which it was opened,
// later steps take only the kind's id; the counts come from NextWork.
template <int32_t panelId>
class SoldierWorkPanel : public UIPanelOf<panelId, WindowOf<SoldierWorkParts>, SoldierViewModel> {
 protected:
  // What ShowWork needs for the numbers that a deed changes. The gold is text, because the two
  // windows format it differently.
  struct Work {
    int32_t count;  // of soldiers, before it
    std::string brings;
    int64_t price;
    std::string gold;  // that the player has
  };
  virtual FunctionType Post() const = 0;
  virtual Work NextWork(const MetaSoldier& kind) const = 0;
  virtual IMessage Order(int32_t soldierId) const = 0;
  // Healing asks for nothing here; training overrides this for kinds that are still locked.
  virtual bool CanWork(const SoldierViewModel&) const { return true; }

  // Only the pause after the first answer can differ; from the second on it is one second.
  explicit SoldierWorkPanel(float firstPause = 1) : pause(firstPause, 1) {}

  void InitLanguage() override {
    this->window->trainBtn->label->SetText(OfficialViewUtils::GetOfficialString(Post()));
  }
  void AddEvent() override {
    this->OnClick(this->window->trainBtn, [this] {
      // The order is built at the tap, so it names the kind that is shown at that moment.
      if (pause.IsOver()) NetManager::Instance().SendOrTell(Order(Shown()));
    });
    // Before the map is there he would pay again for what was done.
    this->template OnMessage<ME_PlayerDataInitFinish>(&SoldierWorkPanel::GoOnAfterLogin);
  }
  // Needs an opened window whose soldiers have a row in the table, as it reads through meta
  // without a check.
  int32_t Shown() const { return this->template OpenData<SoldierViewModel>()->meta->id; }
  static int64_t Gold() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  }

  void Show(const SoldierViewModel& soldiers) override {
    // All below reads the row, so soldiers without one close the window before anything is drawn.
    if (!soldiers.meta) return this->HidePanel();
    const MetaSoldier& kind = *soldiers.meta;
    const SoldierWorkParts& parts = *this->window;
    parts.soldierNameLbl->SetText(LocalizationManager::GetContent(kind.name));
    parts.soldierLvLbl->SetText(Format("Lv.{0}", {kind.level}));
    parts.soldierAvatarSp->SetSpriteName(kind.icon);
    ShowSoldierFigures(kind, parts.figureRows);
    parts.payRow->UpdateShowSpriteText("gold", LocalizationManager::GetContent("trainingTextCost"),
                                       ToText(static_cast<int64_t>(kind.needResource1.b)));
    const bool canWork = CanWork(soldiers);
    // Either the gain and all that a deed takes are shown, or the reason why there can be none,
    // never both.
    parts.canTrainLbl->object.SetActive(canWork);
    parts.canTrainObj->SetActive(canWork);
    parts.canNotTrainLbl->object.SetActive(!canWork);
    // Written also while hidden. With a limit of 7 it reads "Lv.7", followed by the text about
    // unlocking.
    parts.canNotTrainLbl->SetText(
        Format("Lv.{0}{1}", {kind.buildingLvLimit, LocalizationManager::GetContent("techUnlock")}));
    ShowWork(kind);
  }
  // Draws only what a deed changes, so OnDone can call it without touching the name, picture and
  // figures that Show has set.
  void ShowWork(const MetaSoldier& kind) {
    const SoldierWorkParts& parts = *this->window;
    const Work work = NextWork(kind);
    parts.soldierCountLbl->SetText(ToText(work.count));
    parts.canTrainLbl->SetText(work.brings);
    parts.currDLLbl->SetText(ToText(work.price));
    // Gold equal to the price will do: for a price of 300, 300 keeps the usual tone and 299 turns
    // it bad. Only the tone changes; the button can still be tapped.
    parts.currDLLbl->SetTone(work.price > Gold() ? Tone::Bad : Tone::Usual);
    parts.costDLLbl->SetText(work.gold);
    // Without an official the label keeps its last text; a number that the server hasn't sent
    // counts as 0.
    if (auto official = GameData::Instance().OfficialData->GetOfficerInfoByOfficialType(Post()))
      parts.staminaLbl->SetText(
          Format("{0}/{1}", {official->stamina.value_or(0), official->staminaLimit.value_or(0)}));
  }

  // An answer may be about soldiers for whom the window was opened before. Without a body it names no number.
  template <class Answer>
  void OnDone(const Answer* answer, const char* notice, int64_t count, int32_t soldierId) {
    // Begun before the checks below, so that an answer about an unknown kind or without a body
    // holds the button, too.
    pause.Begin();
    const MetaSoldier* kind = MetaSoldier::Get(soldierId);
    if (!kind) return;
    // The count is that of a plain deed, and a lucky one multiplies it: 40 soldiers with critTimes
    // of 3 are told as 120.
    if (answer)
      NoticeUtils::Tell(notice, count * answer->critTimes, LocalizationManager::GetContent(kind->name));
    // ShowWork doesn't write the name, so for another kind it would put that one's count and price
    // beneath the soldiers on show.
    if (soldierId == Shown()) ShowWork(*kind);
  }

 private:
  Pause pause;
};

// Gives 0 for a kind that isn't among the wounded, which is what lets the treatment window close
// itself.
int32_t WoundedOf(int32_t id) {
  for (const auto& wounded : Soldiers().GetAllWoundSoldier())
    if (wounded->meta && wounded->meta->id == id) return wounded->count;
  return 0;
}

class TreatmentPopupPanel : public SoldierWorkPanel<PanelID::TreatmentPopupPanel> {
 public:
  TreatmentPopupPanel() : SoldierWorkPanel(1.5f) {}

 private:
  FunctionType Post() const override { return FunctionType::Treatment; }
  IMessage Order(int32_t soldierId) const override { return CgSoldierCure{.soldierId = soldierId}; }

  void AddEvent() override {
    SoldierWorkPanel::AddEvent();
    SetTexts({{window->soldierCountName, "emailBattle077"}});
    OnMessage(&TreatmentPopupPanel::OnCured);
  }
  Work NextWork(const MetaSoldier& kind) const override {
    // One model with the present count gives both the gain and the price of the next deed.
    const TreatmentCardViewModel wounded(kind.id, WoundedOf(kind.id));
    // No more are healed than are wounded: if CanHeal gives 50, 12 wounded show "-12" and 80 show
    // "-50".
    return {wounded.count, Format("-{0}", {std::min(wounded.count, wounded.CanHeal())}), wounded.HealCost(),
            ResourceUtils::GetResourceShowStr(Gold())};
  }
  void OnCured(const GcSoldierCure* cure, const CgSoldierCure* request) {
    // The request names the kind for which the order was sent, which needn't be the one on show.
    // Without a request the shown kind has to do.
    const int32_t id = request ? request->soldierId : Shown();
    OnDone(cure, "cureToastComplete", TreatmentCardViewModel(id).CanHeal(), id);
    // Comes after OnDone, so that the result is told before the window may close.
    LeaveWhenAllAreWell();
  }
  // The last wounded may have been healed by an order whose answer never came, so the login has to
  // check as well.
  void OnLoggedInAgain() override {
    SoldierWorkPanel::OnLoggedInAgain();
    LeaveWhenAllAreWell();
  }
  void LeaveWhenAllAreWell() {
    // Asks about the kind on show, not the one in the answer: healing others doesn't close the
    // window.
    if (WoundedOf(Shown()) < 1) HidePanel();
  }
};

class SoldierTrainPopupPanel : public SoldierWorkPanel<PanelID::SoldierTrainPopupPanel> {
  FunctionType Post() const override { return FunctionType::Train; }
  IMessage Order(int32_t soldierId) const override { return CgSoldierTrain{.soldierId = soldierId}; }
  bool CanWork(const SoldierViewModel& soldiers) const override { return soldiers.CanTrained(); }

  void AddEvent() override {
    SoldierWorkPanel::AddEvent();
    SetTexts({{window->soldierCountName, "soldiersOwned"}});
    OnMessage(&SoldierTrainPopupPanel::OnTrained);
  }
  Work NextWork(const MetaSoldier& kind) const override {
    auto owned = Soldiers().GetSoldierDataByID(kind.id);
    // A kind of which the player has none may lack an entry, or an entry its count; both are shown
    // as 0. The price is the same field that Show writes into the pay row.
    return {owned ? owned->count.value_or(0) : 0, Format("+{0}", {SoldierViewModel(kind.id).CanTrainNum()}),
            static_cast<int64_t>(kind.needResource1.b), ToText(Gold())};
  }
  void OnTrained(const GcSoldierTrain* training, const CgSoldierTrain* request) {
    const int32_t id = request ? request->soldierId : Shown();
    OnDone(training, "publicNotice28", SoldierViewModel(id).CanTrainNum(), id);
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
    // The treatment window opens from this list, so the rows must follow each change of the
    // wounded that it brings about.
    OnState({State::Player::soldierModule, State::SoldierModule::woundedSoldierMap, State::Any},
            &TreatmentSubPanel::ShowWounded);
  }
  void UpdatePanelData() override { ShowWounded(); }
  void ShowWounded() {
    int64_t count = Soldiers().GetAllWoundSoldierCount();
    // With nobody wounded the label is empty, not "0".
    window->soldierCountLbl->SetText(count > 0 ? ToText(count) : "");
    window->dataGrid->SetDataList(MakeDataList(Soldiers().GetAllWoundSoldier()));
  }
  void OpenTreatment(TreatmentCardViewModel& wounded, Object&) {
    // The window itself doesn't ask whether the post is held, so the check has to be made before
    // it opens.
    if (!GameData::Instance().OfficialData->SpecificOfficialHasHero(FunctionType::Treatment))
      return NoticeUtils::Tell("officialNeeded");
    // The window takes a SoldierViewModel, while the row holds a treatment card, so a new model is
    // made from the id.
    PanelUtils::OpenPanel(PanelID::TreatmentPopupPanel, std::make_shared<SoldierViewModel>(wounded.meta->id));
  }
};

struct SoldierTraningParts {
  Ref<Label> captionLbl, woundSoldierLbl;  // the latter says how many there are in all
  Ref<Object> allBtn;                      // leads to them
  RowsOf<SoldierTrainingVerticalScrollItemDataWindow> dataGrid;
};

class SoldierTraningSubPanel
    : public UISubPanel<PanelID::ArmyTrainingSubPanel, WindowOf<SoldierTraningParts>> {
  void InitLanguage() override { SetTexts({{window->captionLbl, "officialName003"}}); }
  void AddEvent() override {
    OnRow(window->dataGrid, &SoldierTraningSubPanel::OpenTraining);
    OnClick(window->allBtn, [] { PanelUtils::OpenPanel(PanelID::ArmyListPanel); });
    OnState({State::Player::soldierModule, State::SoldierModule::soldierMap, State::Any},
            &SoldierTraningSubPanel::ShowCounts);
  }
  // The rows are built here, when the panel is filled. A change in the number of soldiers goes to
  // ShowCounts alone, which refreshes the rows that are there.
  void UpdatePanelData() override {
    window->dataGrid.Show(SoldierTraningVerticalViewModel::All());
    ShowCounts();
  }
  void ShowCounts() {
    window->woundSoldierLbl->SetText(ToText(Soldiers().GetAllSoldierCount()));
    window->dataGrid->Refresh(-1);
  }
  // The rows of the levels tell of their cards.
  void OpenTraining(SoldierViewModel& soldiers, Object&) {
    // The window gets a model of its own and doesn't share the card's.
    PanelUtils::OpenPanel(PanelID::SoldierTrainPopupPanel,
                          std::make_shared<SoldierViewModel>(soldiers.meta->id));
  }
};

}  // namespace

// One processor serves both lists and both windows.
std::unique_ptr<Processor> MakeSoldierPostsProcessor() {
  return std::make_unique<
      UIProcessor<TreatmentSubPanel, TreatmentPopupPanel, SoldierTraningSubPanel, SoldierTrainPopupPanel>>();
}

}  // namespace HotFix_Project
