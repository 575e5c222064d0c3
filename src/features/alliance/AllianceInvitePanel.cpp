// Players who might like to join the player's alliance.
#include "Code/Framework/core/NetManager.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PagedListPanel.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "schema/messages/envelopes.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct InviteRowParts {
  Ref<Label> inviteTextLabel, nameLabel, landNumLabel, powerLabel;
  Ref<SpriteWidget> headImg;
  Ref<Object> inviteBtn;
};
// That a player is invited is held only by the label, not by his record, so drawing the row again
// makes it forget.
class InvitePlayerItemWindow : public RowOf<InviteRowParts, AlliancePlayer> {
  // The base comes first, since inviteBtn is dereferenced right after. The handler is set once per
  // row and looks up the record when touched, so it invites whoever the row shows at that moment.
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    TouchEvents::Of(*inviteBtn).Click.Set([this](Object&) { Invite(); });
  }
  void Show(AlliancePlayer& player) override {
    headImg->SetSpriteName(player.head);
    nameLabel->SetText(player.name);
    landNumLabel->SetText(AllianceUtils::Fact("lianmengText012", ToText(player.prosperity)));
    powerLabel->SetText(AllianceUtils::Fact("成员战斗力", ToText(player.power)));
    // Set on every drawing, or a row used again for another player would still say that he is
    // invited.
    inviteTextLabel->SetText(LocalizationManager::GetContent("邀请加入"));
  }
  // The label changes as soon as the request is sent, without waiting for the server. A row
  // without a record does nothing, and a failed sending leaves the label as it was.
  void Invite() {
    if (ItemRecord() && NetManager::Instance().SendOrTell(CgAllianceInviteJoin{.roleId = ItemRecord()->id}))
      inviteTextLabel->SetText(LocalizationManager::GetContent("已邀请"));
  }
};

struct AllianceInviteParts {
  Ref<Label> titleTextLabel, searchTextLabel, hintTextLabel;
  Ref<InputField> inputLabel;
  Ref<Object> searchBtn;
  RowsOf<InvitePlayerItemWindow> playerGrid;
};

// PagedListPanel runs the list and the search; this class only supplies the two requests, the
// parts and the answers.
class AllianceInvitePanel : public PagedListPanel<PanelID::AllianceInvitePanel, AllianceInviteParts> {
  IMessage Page(int32_t page) override { return CgAlliancePlayerList{.page = page}; }
  IMessage Search(const std::string& keyword) override { return CgAlliancePlayerSearch{.keyword = keyword}; }

  void InitLanguage() override {
    SetTexts({{window->titleTextLabel, "邀请玩家"},
              {window->searchTextLabel, "lianmengText007"},
              {window->hintTextLabel, "向上拉取更多"}});
    window->inputLabel->SetDefaultText(LocalizationManager::GetContent("public320"));
  }
  void AddEvent() override {
    // Hands the base the list, the search field and the button, which it needs before any answer
    // arrives.
    Listen(window->playerGrid, window->inputLabel, window->searchBtn);
    OnMessage(&AllianceInvitePanel::OnPage);
    OnMessage(&AllianceInvitePanel::OnFound);
    OnMessage(&AllianceInvitePanel::OnRefused);
  }
  // A missing answer is passed on as null, which the base can tell from an empty page. Otherwise
  // the pointer leads into the message itself and must not be kept after the call.
  void OnPage(const GcAlliancePlayerList* answer) { ShowPage(answer ? &answer->players : nullptr); }
  // As with OnPage, but with a text for a search that finds nobody.
  void OnFound(const GcAlliancePlayerSearch* answer) {
    ShowFound(answer ? &answer->players : nullptr, "您搜索的玩家还不存在");
  }
  // The row said too early that the player is invited.
  void OnRefused(const BizReqError&, const CgAllianceInviteJoin&) { window->playerGrid->Refresh(-1); }
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceInviteProcessor() {
  return std::make_unique<UIProcessor<AllianceInvitePanel>>();
}

}  // namespace HotFix_Project
