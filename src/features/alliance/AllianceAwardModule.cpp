// What the alliance has won together, for each member to claim in time.
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Text.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/rewards/RewardRows.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// An award names a single reward id, while the conversion takes a list, so the id is passed as a
// span of one. It points to the local variable and is good only for this call. An award without a
// reward passes 0.
RewardList RewardsOf(const AllianceReward& award) {
  const int32_t id = award.reward ? award.reward->metaId.value_or(0) : 0;
  return RewardUtils::ConvertToRewardList(std::span(&id, 1));
}

struct AwardRowParts {
  Ref<Label> awardNameLabel, awardLabel, timeLabel;
  Ref<UITextImageComponent> receiveBtn;
  RowsOf<RewardItemData> awardItemGrid;
};
// One award with its button and the time left to claim it. Two parts can be renewed alone: the
// time, each second, and the button, after a claim.
class AwardItemWindow : public RowOf<AwardRowParts, AllianceReward> {
 public:
  void ShowTimeLeft() {
    // The panel's timer goes through all rows, also those without an object or a record; these are
    // passed over.
    const AllianceReward* award = go ? ItemRecord() : nullptr;
    if (!award || !award->reward) return;
    // Counted from the server's time, so a wrong clock on the device doesn't matter.
    int64_t left = award->reward->expireTime.value_or(0) - TheGameConfig().ServerTime();
    timeLabel->SetText(TimeUtils::GetMillisecondToStr(left, TimeUtils::TimeStyle::HHMMSS));
  }
  void ShowIsReceived(bool isReceived) {
    receiveBtn->label->SetText(
        LocalizationManager::GetContent(isReceived ? "emailActivityReward002" : "AllianceText002"));
    receiveBtn->SetImageDisable(isReceived);
  }

 private:
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Set once for the row's object. The click reads the record that the row has at that moment.
    TouchEvents::Of(receiveBtn->object).Click.Set([this](Object&) { ClickGetAwardBtn(); });
  }
  void Show(AllianceReward& award) override {
    awardLabel->SetText(AllianceUtils::Fact("AllianceText001", ""));
    awardNameLabel->SetText(LocalizationManager::GetContent("public832"));
    ShowIsReceived(award.isReceived);
    awardItemGrid.Show(RewardsOf(award));
    ShowTimeLeft();
  }
  // Only sends the claim. The row stays as it is until OnReceived hears that the server has
  // agreed.
  void ClickGetAwardBtn() {
    const AllianceReward* award = ItemRecord();
    if (!award || !award->reward) return;
    if (award->isReceived) return NoticeUtils::Refuse("emailRewardClaimded");
    NetManager::Instance().SendOrTell(CgAllianceRewardReceive{.id = award->reward->id.value_or("")});
  }
};

struct AllianceAwardParts {
  Ref<Label> fundsNameLabel, fundsValueLabel, contributionTextLabel, contributionLabel;
  RowsOf<AwardItemWindow> awardItemGrid;
};

// Shows the funds and the player's contribution, then the list of awards when it arrives. A timer
// keeps the times running without asking the server again.
class AllianceAwardPanel : public UIPanel<PanelID::AllianceAwardPanel, WindowOf<AllianceAwardParts>> {
  void InitLanguage() override {
    SetTexts(
        {{window->fundsNameLabel, "lianmengText025"}, {window->contributionTextLabel, "AllianceText030"}});
  }
  void AddEvent() override {
    OnMessage(&AllianceAwardPanel::AllianceRewardList);
    OnMessage(&AllianceAwardPanel::OnReceived);
    // Once a second, as the times are shown to the second.
    Every(1, &AllianceAwardPanel::ShowTimes);
  }
  // The two amounts are known here and shown at once; the awards have to be asked for.
  void UpdatePanelData() override {
    auto have = [](GameCurrencyEnum currency) {
      return ToText(GameData::Instance().CurrencyData->GetCurrencyCount(currency));
    };
    window->contributionLabel->SetText(have(GameCurrencyEnum::CURRENCY_ALLIANCE_CON));
    window->fundsValueLabel->SetText(have(GameCurrencyEnum::CURRENCY_ALLIANCE_FUND));
    Ask(CgAllianceRewardList{});
  }
  void AllianceRewardList(const GcAllianceRewardList* answer) {
    // An answer without a body shows the list of a newly made message, so that no old rows stay.
    window->awardItemGrid.Show(answer ? answer->list : GcAllianceRewardList().list);
  }

  void ShowTimes() {
    for (const ItemDataPtr& row : window->awardItemGrid->ItemList())
      static_cast<AwardItemWindow&>(*row).ShowTimeLeft();
  }

  // Only now it is the player's.
  void OnReceived(const GcAllianceRewardReceive*, const CgAllianceRewardReceive* request) {
    // The answer itself isn't read; the request tells which award was claimed. When it isn't
    // known, everything is loaded again.
    if (!request) return UpdatePanelData();
    for (const ItemDataPtr& row : window->awardItemGrid->ItemList()) {
      auto* award = row->Data().As<AllianceReward>();
      // Rows are found by the award's id, not by their place, because the list may have changed
      // while the claim was on its way.
      if (!award || !award->reward || award->reward->id != request->id) continue;
      static_cast<AwardItemWindow&>(*row).ShowIsReceived(true);
      // The effect starts from the place of the row that was claimed.
      RewardUtils::PlayRewardAnimEffect(RewardsOf(*award), row->Obj()->Position(), true);
    }
  }
};

}  // namespace

ProcessorList AllianceAwardModule::ListProcessors() {
  // The award panel has a processor of its own; the other one comes from
  // MakeAlliancePlannedPanels.
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<AllianceAwardPanel>>()),
             MakeAlliancePlannedPanels());
}

}  // namespace HotFix_Project
