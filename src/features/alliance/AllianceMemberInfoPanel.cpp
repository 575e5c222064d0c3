// One member of the player's alliance, and what the player's rank lets him do with that one.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// Shows the member kept in SelectMemberData and offers what may be done with him. The member list
// fills that record before it opens this card; without it the card hides itself. Holds decides
// which buttons are seen, and Allows is asked again at the click. Expelling and changing a rank go
// on to a question panel, which reads the same record, while a challenge is sent from here at
// once. The server's answer to any of the three closes the card.
struct AllianceMemberInfoParts {
  Ref<Object> upBtn, downBtn, outBtn, challengeBtn;
  Ref<Label> upLabel, downLabel, outLabel, challengeLabel, heroName, heroAlliance;
  Ref<SpriteWidget> heroImg;
};

class AllianceMemberInfoPanel
    : public UIPanel<PanelID::AllianceMemberInfoPanel, WindowOf<AllianceMemberInfoParts>> {
  void InitLanguage() override {
    SetTexts({{window->upLabel, "提升阶级"},
              {window->downLabel, "降低阶级"},
              {window->outLabel, "踢出联盟"},
              {window->challengeLabel, "挑战"}});
  }
  void AddEvent() override {
    OnClick(window->upBtn, &AllianceMemberInfoPanel::ClickUpBtn);
    OnClick(window->downBtn, &AllianceMemberInfoPanel::ClickDownBtn);
    OnClick(window->outBtn, [this] {
      if (TheAllianceData().Allows(UnionClassAuthority::PlayLeague))
        OpenOtherPanel(PanelID::AlliancePlayLeaguePanel);
    });
    OnClick(window->challengeBtn, [] {
      NetManager::Instance().SendOrTell(
          CgAlliancePvp{.roleId = TheAllianceData().SelectMemberData.Data->roleId.value_or(0)});
    });
    // This message also refreshes the player's rank and rights in TheAllianceData(), on which the
    // buttons depend.
    OnMessage<GcAllianceEnter>(&AllianceMemberInfoPanel::UpdatePanelData);
    OnMessage<GcAllianceSetMemberRank>(&AllianceMemberInfoPanel::HidePanel);
    OnMessage<GcAllianceKick>(&AllianceMemberInfoPanel::HidePanel);
    OnMessage(&AllianceMemberInfoPanel::OnFought);
  }
  void UpdatePanelData() override {
    const auto& member = TheAllianceData().SelectMemberData.Data;
    if (!member) return HidePanel();
    window->heroImg->SetSpriteName(member->head.value_or(""));
    window->heroName->SetText(member->name.value_or(""));
    window->heroAlliance->SetText(ToText(Seat()));
    window->upBtn->SetActive(TheAllianceData().Holds(UnionClassAuthority::ImproveClass));
    window->downBtn->SetActive(TheAllianceData().Holds(UnionClassAuthority::TheLowerClass));
    window->outBtn->SetActive(TheAllianceData().Holds(UnionClassAuthority::PlayLeague));
    // A challenge goes exactly one rank up: a player of rank 2 sees the button on members of rank
    // 3 and on nobody else.
    window->challengeBtn->SetActive(Seat() == TheAllianceData().Rank + 1);
  }

  // The list behind the card is told anew then: he may have another rank, or have left.
  void OnLoggedInAgain() override {
    UpdatePanelData();
    // Listened to from a new login on. Until then an answer with the list leaves the card as it
    // is.
    OnMessage(&AllianceMemberInfoPanel::OnMembersTold);
  }
  void OnMembersTold(const GcAllianceGetMemberList& answer) {
    // A reference, so the assignment below changes the shared record itself. With the rank
    // question open that would shift its meaning: asked about 2 to 3, a seat that is now 3 would
    // make a yes send 4.
    auto& shown = TheAllianceData().SelectMemberData.Data;
    // A question about the rank that he had is answered first.
    if (!shown || answer.members.empty() ||
        PanelManager::Instance().GetShowPanel(PanelID::AllianceRankPopPanel))
      return;
    const auto now = std::ranges::find(answer.members, shown->roleId, &MAllianceMemberData::roleId);
    if (now == answer.members.end()) return HidePanel();
    shown = Schema::New(**now);
    UpdatePanelData();
  }

  // Needs a chosen member, as it reads Data without a test. UpdatePanelData makes sure of one
  // before it calls this. A missing seat counts as 0.
  static int32_t Seat() { return TheAllianceData().SelectMemberData.Data->seat.value_or(0); }

  // Up to the rank below the player's own, and down only whoever stands below him.
  void ClickUpBtn() {
    // With rank 4 the player can raise seats 1 and 2. Seat 3 is refused, since it would become his
    // equal.
    if (TheAllianceData().Allows(UnionClassAuthority::ImproveClass))
      ChangeRank(true, Seat() < TheAllianceData().Rank - 1, "不能对该玩家进行升级操作");
  }
  void ClickDownBtn() {
    // With rank 4 he can lower seats 3 and 2. Seat 1 has nothing beneath it.
    if (TheAllianceData().Allows(UnionClassAuthority::TheLowerClass))
      ChangeRank(false, Seat() > 1 && Seat() < TheAllianceData().Rank, "不能对该玩家进行降级操作");
  }
  void ChangeRank(bool isUp, bool isPossible, const char* whyNot) {
    if (!isPossible) return NoticeUtils::Refuse(whyNot);
    // Set before the question opens, because its text already works out the new rank from it.
    TheAllianceData().SelectMemberData.UpRank = isUp;
    OpenOtherPanel(PanelID::AllianceRankPopPanel);
  }
  // An answer without a body comes as null: the card then closes with no word on how the fight
  // went.
  void OnFought(const GcAlliancePvp* answer) {
    if (answer) NoticeUtils::Refuse(answer->isSuccess ? "挑战成功" : "挑战失败");
    HidePanel();
  }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceMemberInfoProcessor() {
  return std::make_unique<UIProcessor<AllianceMemberInfoPanel>>();
}

}  // namespace HotFix_Project
