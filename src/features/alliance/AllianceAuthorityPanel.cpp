// What each rank of the alliance may do. The leader may change that; leaving the screen tells the server.
#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "schema/messages/envelopes.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaAllianceRank;

namespace {

// One row of the table: a right and the ranks that have it. The panel fills it by position, so the
// order of the first four fields matters.
struct AuthorityData {
  bool CanUpdate = false;
  int32_t PerNum = 0;                     // the right
  AllianceGameData::RankPermissions Dic;  // a rank that it lacks doesn't have the right
  int32_t Num = 0;                        // of the row, from 0
  bool isSwitched = false;                // by the player
};

struct AuthorityRowParts {
  Ref<Label> authorityTextLabel;
  Ref<Object> bg;                    // on every second row
  std::vector<Ref<Object>> btnObj;   // a switch for each rank, the lowest first
  std::vector<Ref<Object>> btnList;  // its mark
};
// A row with a switch for each rank. It works on the panel's own record, so the panel finds there
// what was switched.
class AuthorityItemWindow : public RowOf<AuthorityRowParts, AuthorityData> {
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Ranks count from 1 and the switches from 0: the first switch is rank 1. The record is only
    // looked up at the click, so the handler acts on the one the row shows then.
    for (size_t i = 0; i < btnObj.size(); i++)
      TouchEvents::Of(*btnObj[i]).Click.Set([this, rank = static_cast<int32_t>(i) + 1](Object&) {
        ClickBtn(rank);
      });
  }
  void Show(AuthorityData& right) override {
    const auto* row = MetaAllianceRank::Get(right.PerNum);
    authorityTextLabel->SetText(row ? LocalizationManager::GetContent(row->name) : "");
    bg->SetActive(right.Num % 2 == 1);
    for (size_t i = 0; i < btnList.size(); i++)
      btnList[i]->SetActive(right.Dic.Get(static_cast<int32_t>(i) + 1));
  }
  // Without CanUpdate, that is for anyone but the leader, a click does nothing. Otherwise it
  // changes the record and draws the row again; nothing is sent from here.
  void ClickBtn(int32_t rank) {
    AuthorityData* right = ItemRecord();
    if (!right || !right->CanUpdate) return;
    right->Dic.Set(rank, !right->Dic.Get(rank));
    right->isSwitched = true;
    Show(*right);
  }
};

struct AllianceAuthorityParts {
  Ref<Label> titleTextLabel;
  std::vector<Ref<Label>> rankNames;  // over the columns of switches
  RowsOf<AuthorityItemWindow> authorityGrid;
};

// Asks for the permissions, shows them as rows and sends the whole table back when the player
// leaves. Between the two, his changes are only in rights.
class AllianceAuthorityPanel
    : public UIPanel<PanelID::AllianceAuthorityPanel, WindowOf<AllianceAuthorityParts>> {
  void InitLanguage() override { SetTexts({{window->titleTextLabel, "权限说明"}}); }
  void AddEvent() override {
    OnMessage(&AllianceAuthorityPanel::AllianceRankPermission);
    OnMessage(&AllianceAuthorityPanel::OnRefused);
  }
  void UpdatePanelData() override {
    // Emptied until the answer comes. Who leaves before that has no rights here, and so nothing is
    // sent.
    rights.clear();
    for (size_t i = 0; i < window->rankNames.size(); i++)
      window->rankNames[i]->SetText(TheAllianceData().RankName.Get(static_cast<int32_t>(i) + 1));
    Ask(CgAllianceRankPermission{});
  }
  // What he has switched is only sent when he leaves, and all the rest with it.
  void OnLoggedInAgain() override {
    // Asking again would build the rows anew and lose his switches, so it is done only while there
    // are none.
    if (std::ranges::none_of(rights, [](const auto& right) { return right->isSwitched; })) AskAgain();
  }

  void AllianceRankPermission(const GcAllianceRankPermission& answer) {
    // Stored whole, because the request on leaving starts from it.
    TheAllianceData().Permission = answer.rankPermission;
    bool isLeader = TheAllianceData().Rank == static_cast<int32_t>(MetaAllianceItem::AllianceRank::Leader);
    rights.clear();
    for (const auto& [right, ranks] : TheAllianceData().GetGridPermission()) {
      const auto* row = MetaAllianceRank::Get(right);
      // Only rights with Jurisdiction 1 get a row. The row's number is the count of those before
      // it, so the striped background stays regular when some are left out.
      if (row && row->Jurisdiction == 1)
        rights.push_back(
            std::make_shared<AuthorityData>(isLeader, right, ranks, static_cast<int32_t>(rights.size())));
    }
    window->authorityGrid.Show(rights);
  }

  void OnClickReturnBtnOrMaskAction() override {
    // Begins with everything the server told, so rights without a row go back unchanged. Then each
    // rank of each shown right is written over it, under the key that KeyOf makes of the two.
    CgAllianceUpdateRankPermission request{.rankPermission = TheAllianceData().Permission};
    for (const auto& right : rights)
      for (const auto& [rank, isAllowed] : right->Dic)
        request.rankPermission.Set(AllianceGameData::KeyOf(rank, right->PerNum), isAllowed);
    // If the request is sent, the panel closes with the answer. With nothing to send, or when
    // SendThen returns false, it closes at once.
    if (rights.empty() || !SendThen(request, &AllianceAuthorityPanel::HidePanel)) HidePanel();
  }
  // A refusal closes the panel too, or the player couldn't leave it. His switches are lost then.
  void OnRefused(const BizReqError&, const CgAllianceUpdateRankPermission&) { HidePanel(); }

  std::vector<std::shared_ptr<AuthorityData>> rights;
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceAuthorityProcessor() {
  return std::make_unique<UIProcessor<AllianceAuthorityPanel>>();
}

}  // namespace HotFix_Project
