// A letter, with what can be done to it. Answers name the letter that was meant, which need not be the one on
// the screen any more.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "features/mail/BattleReport.h"
#include "features/mail/MailScreens.h"
#include "features/mail/MailViews.h"
#include "features/mail/PanelID.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages/battle.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/mail.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Status = MailBaseViewModel::MailStatusTypeEnum;

namespace {

// The five views at the end share one window. ChooseView shows the one that fits the letter's type
// and hides the others.
struct MailDetailParts {
  Ref<ScrollView> scrollView;
  Ref<UITextImageScaleComponent> deleteBtn, lockBtn;
  Ref<Label> title;
  Ref<Object> textView, allianceView, battleView, scoutedView, failureView;
};

// Shows one letter at a time. UpdatePanelData sets the letter and ChooseView its view, and the
// other methods rely on both. Clicks only send requests; the letter itself changes when the
// processor below gets the answer, which then calls Refresh or Leave.
class MailCategaryDetailPanel : public UIPanel<PanelID::MailCategaryDetailPanel, WindowOf<MailDetailParts>> {
 public:
  const MailPtr& ShowMail() const { return _showMailVM; }
  // Null while the panel is closed, so that an answer that comes too late has no view to go to.
  MailBaseDetailPanel* ShowDetail() const { return IsOpen() ? _showDetailPanel : nullptr; }
  // Compares the letter object itself, so an answer about another letter leaves the screen as it
  // is.
  void Refresh(const MailPtr& mail) {
    if (!IsOpen() || mail != _showMailVM) return;
    UpdateBtnStatus();
    // A battle's report has come by itself, and stays.
    if (mail->MailType != MailTypeEnum::Battle) _showDetailPanel->UpdatePanelData(mail);
  }
  // Goes the way of the return button, back to the list of the letter's category, and only if that
  // letter is still the one shown.
  void Leave(const MailPtr& mail) {
    if (IsOpen() && mail == _showMailVM) OnClickReturnBtnOrMaskAction();
  }

 private:
  void AddEvent() override {
    OnClick(window->deleteBtn, &MailCategaryDetailPanel::OnClickDelete);
    // Sends the state the letter has now, not the one wanted: for an unlocked letter locked is
    // false, and OnReciveMailLock turns that into true. The letter is looked up at the click, so
    // it is the one shown then.
    OnClick(window->lockBtn,
            [this] { Order(CgMailLock{.id = _showMailVM->Id, .locked = _showMailVM->IsLock}); });
  }
  void UpdatePanelData() override;
  void OnLoggedInAgain() override { AskAgain(); }  // he reads on where he was; the letter itself is told anew
  void OnClickDelete();
  void ChooseView();
  // Comes after ChooseView, since a request that can't be sent is told to the view at once, as a
  // null report. A report that is refused or can't be read ends the same way.
  void AskForReport() {
    if (_showMailVM->MailType != MailTypeEnum::Battle) return;
    if (!Ask(CgBattleReport{.reportId = _showMailVM->BattleReportID})) _showDetailPanel->UpdateMail(nullptr);
  }
  void UpdateBtnStatus();
  void OnClickReturnBtnOrMaskAction() override {
    // Without a letter there is no category to go back to.
    if (!_showMailVM) return HidePanel();
    OpenOtherPanel(PanelID::MailCategaryPanel, _showMailVM->MainMalType, true);
  }
  // The views were made on objects of this window, so they go before the base class tears it down.
  // The bare pointer leads into the map and must not outlast it.
  void Destory() override {
    _detailPanelDic.clear();
    _showDetailPanel = nullptr;
    UIPanel::Destory();
  }

  // Set in UpdatePanelData and not cleared on closing, so it can name a letter that is no longer
  // on the screen. Hence the checks of IsOpen beside it.
  MailPtr _showMailVM;
  std::map<MailTypeEnum, std::unique_ptr<MailBaseDetailPanel>> _detailPanelDic;  // those of this window
  MailBaseDetailPanel* _showDetailPanel = nullptr;
};

void MailCategaryDetailPanel::UpdatePanelData() {
  // Gives null instead of throwing when the panel was opened with something other than a letter.
  auto* mail = std::any_cast<MailPtr>(&openData);
  if (!mail || !*mail) {
    Debug::LogError("There is no letter to show");
    return HidePanel();
  }
  _showMailVM = *mail;
  // The letter stays new until the server has answered; OnReciveReadMail then marks it as opened.
  if (_showMailVM->IsNew()) NetManager::Instance().Send(CgMailRead{.id = _showMailVM->Id});
  window->title->SetText(
      LocalizationManager::GetContent(MailUtils::GetMailCategaryTypeEnumKey(_showMailVM->MainMalType)));
  ChooseView();
  _showDetailPanel->UpdatePanelData(_showMailVM);
  window->scrollView->ResetPosition();
  UpdateBtnStatus();
  AskForReport();
}

// Its presents are asked about as those of all letters are.
void MailCategaryDetailPanel::OnClickDelete() {
  // The dialog keeps its own copy of the request, so a late confirmation deletes the letter that
  // was asked about, even if another one is shown by then.
  const CgMailDelete request{.id = _showMailVM->Id};
  if (!_showMailVM->HasReward()) return Order(request);
  ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("mailDeleteOne"),
                               .content = LocalizationManager::GetContent("mailDeleteItsGifts"),
                               .okBtn = "mailDeleteOne",
                               .isDangerous = true,
                               .OnOkAction = [request](const std::any&) { Order(request); }});
}

void MailCategaryDetailPanel::ChooseView() {
  struct View {
    MailTypeEnum type;
    Ref<Object> MailDetailParts::* place;
    std::unique_ptr<MailBaseDetailPanel> (*make)(Object& place);
  };
  // A new type of letter needs a row here. Without one all the places are hidden and
  // _showDetailPanel keeps its former value, which is null if no letter was shown before.
  constexpr View views[] = {
      {MailTypeEnum::Text, &MailDetailParts::textView, &MakeMailSystemDetailPanel},
      {MailTypeEnum::Alliance, &MailDetailParts::allianceView, &MakeMailAllianceDetailPanel},
      {MailTypeEnum::Battle, &MailDetailParts::battleView, &MakeMailFightDetailPanel},
      {MailTypeEnum::Scouted, &MailDetailParts::scoutedView, &MakeMailFightDetailByInvestigationPanel},
      {MailTypeEnum::Failure, &MailDetailParts::failureView, &MakeMailFightDetailFightFailurePanel},
  };
  // Runs through to the end even after a match, because the remaining places still have to be
  // hidden.
  for (const View& view : views) {
    Object& place = *((*window).*view.place);
    const bool isShown = view.type == _showMailVM->MailType;
    place.SetActive(isShown);
    if (!isShown) continue;
    // Made when the first letter of its type is shown, then reused for later ones until Destory.
    auto& made = _detailPanelDic[view.type];
    if (!made) made = view.make(place);
    _showDetailPanel = made.get();
  }
}

void MailCategaryDetailPanel::UpdateBtnStatus() {
  // A locked letter can't be deleted from here until it is unlocked.
  window->deleteBtn->object.SetActive(!_showMailVM->IsLock);
  window->lockBtn->image->SetSpriteName(_showMailVM->IsLock ? "buttonRoundRed" : "buttonRoundTeal");
}

// Matches each answer to its letter through the request it belongs to, as the screen may have
// moved on. Handlers change the letter first and tell the screen and the other listeners
// afterwards, so that these find the new state.
class MailCategaryDetailProcessor : public UIProcessor<MailCategaryDetailPanel> {
  ListeningTable ListenModuleEvents() override {
    using This = MailCategaryDetailProcessor;
    return {{this, &This::OnReciveReadMail},    {this, &This::OnReciveMailLock},
            {this, &This::OnReciveMailDelete},  {this, &This::OnReciveAttachment},
            {this, &This::OnReciveInviteReply}, {this, &This::OnReciveBattleReport},
            {this, &This::OnReportRefused},     {this, &This::OnReciveAllMails}};
  }
  MailCategaryDetailPanel& Screen() { return Get<MailCategaryDetailPanel>(); }

  // None when it has gone meanwhile, or the server tells of one that nobody asked about.
  template <class Request>
  static MailPtr Meant(const Request* request) {
    return request ? Mails().Find(request->id) : nullptr;
  }

  void OnReciveReadMail(const GcMailRead&, const CgMailRead* request) {
    MailPtr mail = Meant(request);
    // An answer that comes late, when the presents have already been taken for instance, must not
    // set the status back to opened.
    if (!mail || !mail->IsNew()) return;
    mail->MailStatus = Status::MAIL_OPENED;
    TellMailsChanged();
  }
  // The request tells how it was.
  void OnReciveMailLock(const GcMailLock&, const CgMailLock* request) {
    MailPtr mail = Meant(request);
    if (!mail) return;
    // Computed from the request rather than by flipping the letter: two quick clicks that both
    // sent false both end in true.
    mail->IsLock = !request->locked;
    NoticeUtils::Tell(mail->IsLock ? "mailLock" : "mailUnlock");
    Screen().Refresh(mail);
  }
  void OnReciveMailDelete(const GcMailDelete&, const CgMailDelete* request) {
    // Also gets the answer to the deletion that OnReciveInviteReply sends. A letter that is
    // already gone causes no second notice.
    if (!Meant(request)) return;
    NoticeUtils::Tell("mailDelete");
    Remove(request->id);
  }
  void Remove(const std::string& id) {
    // Held here because Leave compares the object after the list has dropped it. Deleting comes
    // first, so that the list which Leave opens no longer has the letter.
    const MailPtr mail = Mails().Find(id);
    if (!mail) return;
    Mails().DeleteMail(id);
    Screen().Leave(mail);
    TellMailsChanged();
  }
  // They have been read anew by now.
  void OnReciveAllMails(const GcMailAllList&) {
    const MailPtr mail = Screen().ShowMail();
    // A letter that is missing from the new list is left; one that is still there has its buttons
    // and view brought up to date.
    mail && !Mails().Find(mail->Id) ? Screen().Leave(mail) : Screen().Refresh(mail);
  }

  void OnReciveAttachment(const GcMailGetAttachment& gain, const CgMailGetAttachment* request) {
    MailPtr mail = Meant(request);
    if (!mail) return;
    mail->MailStatus = Status::MAIL_RECEIVED_REWARD;
    NoticeUtils::Tell("emailActivityReward002");
    RewardUtils::PlayRewardAnimEffect(MailUtils::GenerateRewards(gain.rewards), Vector3(0), true);
    Screen().Refresh(mail);
    TellMailsChanged();
  }

  // The letter has done its duty either way. The server has no more of one that has become void.
  void OnReciveInviteReply(const GcAllianceInviteReply* answer, const CgAllianceInviteReply* request) {
    if (!request) return;
    // Agreed or declined, the letter is not removed here but when the server confirms its
    // deletion. Without simpleInfo the reply counts as failed, and the letter is removed at once,
    // without a request.
    if (answer && answer->simpleInfo) {
      if (request->isAgree) NoticeUtils::Tell("AllianceText064");
      NetManager::Instance().Send(CgMailDelete{.id = request->mailId});
      return;
    }
    NoticeUtils::Tell("allianceJoinFail");
    Remove(request->mailId);
  }

  void OnReciveBattleReport(const GcBattleReport* answer, const CgBattleReport* request) {
    if (!request || !IsAwaited(*request)) return;
    // Whatever fails in parsing, in building the report or in showing it ends in the catch, and
    // the view is told that there is none.
    try {
      const BattleReport report(
          Schema::FromJson<Client::BattleJsonObject>(Json::Parse(answer ? answer->report : "")));
      // The report lives only until the end of this block, so the view must take what it needs
      // during the call and not keep the pointer.
      Screen().ShowDetail()->UpdateMail(&report);
    } catch (const std::exception& trouble) {
      Debug::LogError("json转换失败！ {0}", trouble.what());
      Screen().ShowDetail()->UpdateMail(nullptr);
    }
  }
  void OnReportRefused(const BizReqError&, const CgBattleReport& request) {
    if (IsAwaited(request)) Screen().ShowDetail()->UpdateMail(nullptr);
  }
  // Compares the report's id, so a report for a letter opened earlier is dropped. The check for a
  // view comes first: it means the panel is open, and so that there is a letter to ask.
  bool IsAwaited(const CgBattleReport& request) {
    return Screen().ShowDetail() && Screen().ShowMail()->BattleReportID == request.reportId;
  }
};

}  // namespace

// The only way to the processor from outside, as its class is local to these lines.
std::unique_ptr<Processor> MakeMailCategaryDetailProcessor() {
  return std::make_unique<MailCategaryDetailProcessor>();
}

}  // namespace HotFix_Project
