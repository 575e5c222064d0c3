// Letters in words: those of the game and of the alliance, with what lies in them, and an alliance's
// invitation.
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/kit/Label.h"
#include "engine/kit/Markup.h"
#include "engine/kit/SpriteWidget.h"
#include "features/mail/MailScreens.h"
#include "features/mail/MailViews.h"
#include "features/profile/LordInfoGameData.h"
#include "features/rewards/RewardRows.h"
#include "schema/client.h"
#include "schema/messages/mail.h"
#include "ui/lists/RowsOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/text/UITextSuperLink.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct MailSystemDetailParts {
  Ref<Label> title, sender, time, content;
  Ref<Object> rewardArea;
  Ref<Label> rewardAreaLabel;
  RowsOf<RewardItemData> grid;
  Ref<UITextImageScaleComponent> getButton;
};

class MailSystemDetailPanel : public MailBaseDetailPanel,
                              private WindowOf<MailSystemDetailParts, BasePanelWindow> {
 public:
  // InitShow has to come first, because the lines after it already use the parts of the window.
  // What is the same for each letter is set here once, the rest in UpdatePanelData.
  explicit MailSystemDetailPanel(Object& place) {
    InitShow(&place);
    SetTexts({{rewardAreaLabel, "public832"}});
    superLink = std::make_unique<UITextSingleSuperLink>(content);
    superLink->AddLinkMatchAction(LinkMatchTypeEnum::URI_MATCH,
                                  [](const std::string& address) { OpenAddress(address); });
    OnTap(*getButton, [this] { OnClickGetBtn(); });
  }

  // May be called again for the same letter, as after a claim. With two rewards and MAIL_OPENED
  // the button is live and reads emailActivityReward001. Once the status is MAIL_RECEIVED_REWARD
  // both rewards are still listed, but HasReward is false, so the button is dead and reads
  // emailActivityReward002.
  void UpdatePanelData(const MailPtr& mail) override {
    _vm = mail;
    title->SetText(mail->previewTitle);
    sender->SetText(mail->Sender);
    time->SetText(mail->MailTime());
    superLink->UpdateShowText(TameMarkup(mail->Content));
    rewardArea->SetActive(!mail->RewardList.empty());
    grid.Show(mail->RewardList);
    getButton->SetInteractive(mail->HasReward());
    getButton->label->SetText(LocalizationManager::GetContent(mail->HasReward() ? "emailActivityReward001"
                                                                                : "emailActivityReward002"));
  }

 private:
  // Only asks the server: the letter keeps its status here, so the button stays live until
  // UpdatePanelData runs again with the changed letter. CanGetReward refuses just the letters of
  // the ALLIANCE box whose canReward is not set; for these no request goes out.
  void OnClickGetBtn() {
    if (!_vm->CanGetReward()) return NoticeUtils::Tell("public1321");
    Order(CgMailGetAttachment{.id = _vm->Id});
  }

  // Shared and not copied, so a tap reads the letter's present state. Empty until the first
  // UpdatePanelData, which must come before any tap.
  MailPtr _vm;
  std::unique_ptr<UITextSuperLink> superLink;
};

struct MailAllianceDetailParts {
  Ref<Label> titleLabel, time, allianceName, allianceLeaderName, inviteConstLabel;
  Ref<SpriteWidget> allianceBanner;
  Ref<Label> onBanner;  // the short name, as letters tell of no badge
  Ref<UIKeyValueTextComponent> alliancNumber, alliancFight, alliancLanguage;
  Ref<Object> buttonContain;
  Ref<UITextImageScaleComponent> joinBtn, refuseBtn;
};

class MailAllianceDetailPanel : public MailBaseDetailPanel,
                                private WindowOf<MailAllianceDetailParts, BasePanelWindow> {
 public:
  explicit MailAllianceDetailPanel(Object& place) {
    InitShow(&place);
    SetTexts({{joinBtn->label, "public349"},
              {refuseBtn->label, "public350"},
              {alliancFight->keyText, "public805"},
              {alliancLanguage->keyText, "public352"},
              {alliancNumber->keyText, "public353"}});
    OnTap(*joinBtn, [this] { DoSendMailMsg(true); });
    OnTap(*refuseBtn, [this] { DoSendMailMsg(false); });
  }

  // Only for letters whose Alliance is set, since it is read at once.
  void UpdatePanelData(const MailPtr& mail) override {
    const Client::AllianceJsonAlliance& alliance = *mail->Alliance;
    const bool isInvitation = mail->SubType == MailSubMetaTypeEnum::ALLIANCE_INVITE;
    _mailId = mail->Id;
    titleLabel->SetText(mail->previewTitle);
    time->SetText(mail->MailTime());
    allianceBanner->SetSpriteName(alliance.banner.empty() ? "banner1" : alliance.banner);
    onBanner->SetText(alliance.aliasName);
    allianceName->SetText(LocalizationManager::GetContent("[{0}]{1}", alliance.aliasName, alliance.name));
    allianceLeaderName->object.SetActive(!alliance.leaderName.empty());
    allianceLeaderName->SetText(LocalizationManager::GetContent("public328", alliance.leaderName));
    const bool isFree = GameData::Instance().LordInfoData->AllianceId().empty();
    // A player who is in an alliance already gets another text for an invitation, and no buttons
    // below it. Letters of other kinds show their preview text here.
    inviteConstLabel->SetText(
        isInvitation ? LocalizationManager::GetContent(isFree ? "public1170" : "invitationToMember")
                     : mail->PreviewText);
    alliancFight->valueText->SetText(ToText(alliance.landSize));
    alliancLanguage->valueText->SetText(alliance.language);
    alliancNumber->valueText->SetText(ToText(alliance.curMember));

    // The buttons need all three. They go once the invitation is answered or the player has an
    // alliance, so that no further reply can be sent.
    buttonContain->SetActive(isInvitation && isFree && !mail->canReward);
  }

 private:
  // Both buttons send the same message and differ only in isAgree. The view itself does not change
  // until it is filled again.
  void DoSendMailMsg(bool isAgree) { Order(CgAllianceInviteReply{.mailId = _mailId, .isAgree = isAgree}); }

  std::string _mailId;
};

}  // namespace

// The button's handler keeps the action. Those given above capture their view as a bare pointer,
// so a view must live as long as its buttons can be tapped.
void OnTap(UITextImageComponent& button, std::function<void()> action) {
  TouchEvents::Of(button.object).Click.Set([action = std::move(action)](Object&) { action(); });
}

// Callers know the views only as MailBaseDetailPanel. Neither of these two overrides UpdateMail,
// so a battle report that comes leaves them as they are.
std::unique_ptr<MailBaseDetailPanel> MakeMailSystemDetailPanel(Object& place) {
  return std::make_unique<MailSystemDetailPanel>(place);
}
std::unique_ptr<MailBaseDetailPanel> MakeMailAllianceDetailPanel(Object& place) {
  return std::make_unique<MailAllianceDetailPanel>(place);
}

}  // namespace HotFix_Project
