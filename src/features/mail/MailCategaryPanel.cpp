// The letters of one box, newest first.
#include "engine/kit/Label.h"
#include "engine/kit/Markup.h"
#include "engine/kit/SpriteWidget.h"
#include "features/mail/MailScreens.h"
#include "features/mail/PanelID.h"
#include "map/camera/CameraUtils.h"
#include "schema/messages/mail.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/text/SetTexts.h"
#include "ui/text/UITextSuperLink.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// Show sets each of these for every letter, so a row that is used again keeps nothing of the
// letter before.
struct MailRowParts {
  Ref<SpriteWidget> icon;
  Ref<Label> previewTitle, timeLabel, previewContent, senderLbl;
  Ref<Object> newSprite, rewardIcon;
  Ref<Label> expireTimeLabel;  // of what is still in the letter
};

// One row of the list. InitShow wraps the title in a link text, Show fills the row for a letter,
// and ItemUpdate keeps the time until expiry current.
class MailTypeListItemData : public RowOf<MailRowParts, MailBaseViewModel> {
  // A place that the title names leads there; the rest of it opens the letter.
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Follows the base call because it wraps previewTitle, one of the row's parts.
    title = std::make_unique<UITextSuperLink>(previewTitle);
    // A tap beside a link becomes the row's click event, which the panel takes up with OnRow. The
    // action may hold this, since the row owns the title.
    title->OnClickAction = [this](Object&) { Tell(ItemDataConst::ITEM_EVENT_CLICK); };
    title->AddLinkMatchAction(LinkMatchTypeEnum::POS_MATCH,
                              [](const std::string& place) { CameraUtils::JumpToPos(place); });
  }
  void Dispose() override {
    // The title goes before the base class disposes of the row: it refers to the row's label and
    // its action to the row.
    title.reset();
    RowOf::Dispose();
  }
  void Show(MailBaseViewModel& mail) override;
  void ItemUpdate() override {
    auto* mail = Data().As<MailBaseViewModel>();
    // Whether the label is active doubles as the condition: Show switches it on just for letters
    // with a time to count down.
    if (mail && expireTimeLabel->object.IsActive())
      UIComponentUtils::UpdateShowRemainTime(mail->ValidTime, _lastShowTime, expireTimeLabel,
                                             TimeUtils::TimeStyle::DDHHMM);
  }

  std::unique_ptr<UITextSuperLink> title;
  // Handed to UpdateShowRemainTime together with the expiry time. Show puts it back to -1, so that
  // the next letter in this row starts afresh.
  int64_t _lastShowTime = -1;
};

void MailTypeListItemData::Show(MailBaseViewModel& mail) {
  // The layout is the index, so a new value of MailTypeEnum needs its icon here.
  constexpr const char* icons[] = {"mail", "alliance", "attack", "eye", "eye"};  // by MailTypeEnum
  icon->SetSpriteName(icons[static_cast<size_t>(mail.MailType)]);
  title->UpdateShowText(TameMarkup(mail.previewTitle));
  // The server's own titles have no text to go with them: such a letter says whether it was read.
  const bool isBare = mail.MainMalType == MailMainMetaTypeEnum::SYSTEM &&
                      LocalizationManager::IsLanguageString(mail.previewTitle);
  // For example, a bare letter shows keyEmail1134 while it is new and keyEmail037 after that,
  // while an alliance letter shows its PreviewText either way.
  previewContent->SetText(isBare
                              ? LocalizationManager::GetContent(mail.IsNew() ? "keyEmail1134" : "keyEmail037")
                              : mail.PreviewText);
  senderLbl->SetText(mail.Sender);
  timeLabel->SetText(TimeUtils::GetMillisecondToStr(mail.mailTime, TimeUtils::TimeStyle::YYYYMDDHHMMSS));
  newSprite->SetActive(mail.IsNew());
  rewardIcon->SetActive(mail.HasReward());
  // ValidTime is 0 when the server sent no expiry. Once the reward is taken the time no longer
  // matters, and hiding the label also stops ItemUpdate.
  expireTimeLabel->object.SetActive(mail.HasReward() && mail.ValidTime > 0);
  _lastShowTime = -1;
}

// What arrives in a box, by its number.
constexpr const char* hints[] = {"", "mailNoneSystem", "mailNoneAlliance", "mailNoneBattles"};

struct MailListParts {
  Ref<Label> titleLbl, noneLabel;
  RowsOf<MailTypeListItemData, UIReuseGridListComponent> mailGrid;
  Ref<UITextImageScaleComponent> removeButton, openButton;  // delete all; read all and take what is in them
};

// Shows the box in _showMailCategary. The letters stay in MailGameData, and the grid has its own
// list of them, which may lag behind. The difference between the two tells which letters the
// player hasn't seen yet.
class MailCategaryPanel : public UIPanel<PanelID::MailCategaryPanel, WindowOf<MailListParts>> {
 public:
  // The same letters look different now. New ones come with the next opening: nothing moves under a finger. An empty
  // box shows them at once.
  void OnMailsChanged() {
    // The processor calls this on every change, also while the panel is closed.
    if (!IsOpen()) return;
    // Either the box was emptied or the first letters came into an empty one. Both change the hint
    // and the buttons, which RefreshShowItem doesn't touch.
    if (Shown().empty() || window->mailGrid->DataList()->empty()) return ShowWhatIsLeft();
    window->mailGrid->RefreshShowItem();
  }
  void OnMailsDeleted() {
    if (IsOpen()) ShowWhatIsLeft();
  }

 private:
  // The live list, not a copy: it changes as letters come and go. What the player saw is taken
  // from the grid instead.
  const MailGameData::Mails& Shown() const { return Mails().GetMailListFromCategary(_showMailCategary); }

  void InitLanguage() override {
    SetTexts({{window->removeButton->label, "mailDeleteAll"}, {window->openButton->label, "mailClaimAll"}});
  }
  void AddEvent() override {
    OnRow(window->mailGrid, &MailCategaryPanel::OnClickItemEvent);
    OnClick(window->removeButton, &MailCategaryPanel::OnClickRemove);
    OnClick(window->openButton, &MailCategaryPanel::OnClickOpen);
  }
  void UpdatePanelData() override;
  // The hint and the buttons depend on whether the box is empty, so they are updated whenever the
  // list is replaced here.
  void ShowWhatIsLeft() {
    window->mailGrid->SetDataList(MakeDataList(Shown()));
    UpdateAround();
  }
  void UpdateAround();
  void OnClickReturnBtnOrMaskAction() override { OpenOtherPanel(PanelID::MailPanel, {}, true); }

  void OnClickItemEvent(MailBaseViewModel& mail, Object&) {
    // The row may still show a letter that was deleted meanwhile, so the letter is looked up again
    // by its id. The next panel is opened with the MailPtr found.
    if (MailPtr letter = Mails().Find(mail.Id))
      return OpenOtherPanel(PanelID::MailCategaryDetailPanel, letter, true);
    NoticeUtils::Tell("mailGone");
    ShowWhatIsLeft();
  }
  void OnClickRemove();
  // Reached directly or from the dialog. The order names just the box and no letters, so a letter
  // that came in between would be deleted unseen. If there is one, it is shown and nothing is
  // ordered: the player has to press again.
  void RemoveAll(const ItemDataList& seen) {
    if (!ShowNewOnes(seen)) Order(CgMailDeleteAll{.type = static_cast<int32_t>(_showMailCategary)});
  }
  // Those that have come since the player saw this list; false without any.
  bool ShowNewOnes(const ItemDataList& seen) {
    // If A and B were seen and the box now has C, A and B, then C makes this return true. If it
    // has just A, or nothing, the result is false: letters that went away don't count.
    auto isSeen = [&](const MailPtr& mail) { return std::ranges::find(*seen, Datum(mail)) != seen->end(); };
    if (std::ranges::all_of(Shown(), isSeen)) return false;
    window->mailGrid.Show(Shown());
    return true;
  }
  void OnClickOpen() {
    // No letter changes here. The processor marks them when the answer comes, and takes the box
    // from this request.
    Order(CgMailGetAttachmentAll{.type = static_cast<int32_t>(_showMailCategary), .isRead = true});
  }

  MailMainMetaTypeEnum _showMailCategary = MailMainMetaTypeEnum::SYSTEM;
};

void MailCategaryPanel::UpdatePanelData() {
  // Opened without a box, the panel stays with the one it showed last, at first SYSTEM.
  if (auto* type = OpenData<MailMainMetaTypeEnum>()) _showMailCategary = *type;
  window->titleLbl->SetText(
      LocalizationManager::GetContent(MailUtils::GetMailCategaryTypeEnumKey(_showMailCategary)));
  // The box's number is the index: 3 gives mailNoneBattles, whose text is then handed to
  // emailNone.
  const char* hint = hints[static_cast<size_t>(_showMailCategary)];
  window->noneLabel->SetText(
      LocalizationManager::GetContent("emailNone", LocalizationManager::GetContent(hint)));
  window->mailGrid.Show(Shown());
  UpdateAround();
}

// Goes by the box itself and not by the grid: the hint shows when it is empty, the two buttons
// when it isn't.
void MailCategaryPanel::UpdateAround() {
  window->noneLabel->object.SetActive(Shown().empty());
  for (UITextImageComponent* button : {window->openButton.Get(), window->removeButton.Get()})
    button->object.SetActive(!Shown().empty());
}

// Nobody throws presents away by accident, nor a letter that he hasn't seen: it may also come while he is asked, and
// a new login lists it behind the question.
void MailCategaryPanel::OnClickRemove() {
  // Taken before any check, as the measure for both: the one on the next line and the one in
  // RemoveAll after the question.
  const ItemDataList seen = window->mailGrid->DataList();
  if (ShowNewOnes(seen)) return;
  // A locked letter with a reward doesn't bring up the question.
  auto isGift = [](const MailPtr& mail) { return mail->HasReward() && !mail->IsLock; };
  if (std::ranges::none_of(Shown(), isGift)) return RemoveAll(seen);
  ShowDialog<ME_ConfirmPopup>({.title = LocalizationManager::GetContent("mailDeleteAll"),
                               .content = LocalizationManager::GetContent("mailDeleteGifts"),
                               .okBtn = "mailDeleteAll",
                               .isDangerous = true,
                               .OnOkAction = [panel = Ref(this), seen](const std::any&) {
                                 // The dialog may outlast the panel, hence the test. The seen list
                                 // is captured by value, since OnClickRemove has long returned by
                                 // then.
                                 if (panel) panel->RemoveAll(seen);
                               }});
}

// Brings the server's answers into MailGameData. The data changes before TellMailsChanged, so that
// whoever listens finds the new state.
class MailCategaryProcessor : public UIProcessor<MailCategaryPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &MailCategaryProcessor::OnReciveMailList},
            {this, &MailCategaryProcessor::OnReciveAllMailDelete},
            {this, &MailCategaryProcessor::OnReciveAllMailReadAndGetAttachment},
            {this, &MailCategaryProcessor::OnMailsChanged}};
  }
  void OnReciveMailList(const GcMailList& page) {
    Mails().DealMails(page.mails);
    TellMailsChanged();
  }
  // Without a body nothing is left.
  void OnReciveAllMailDelete(const GcMailDeleteAll* rest, const CgMailDeleteAll* request) {
    // The answer doesn't say which box it is about. Only the request does, so without it nothing
    // can be deleted.
    if (!request) return;
    Mails().DeleteSpecificAllMails(rest ? rest->mails : GcMailDeleteAll().mails,
                                   static_cast<MailMainMetaTypeEnum>(request->type));
    // Comes before TellMailsChanged: OnMailsChanged may merely redraw the rows in place, and those
    // of deleted letters have to be gone by then.
    Get<MailCategaryPanel>().OnMailsDeleted();
    TellMailsChanged();
  }
  void OnReciveAllMailReadAndGetAttachment(const GcMailGetAttachmentAll*,
                                           const CgMailGetAttachmentAll* request) {
    // The letters are marked from the request alone; the answer's body isn't used.
    if (request) Mails().ReadSpecificAllMails(static_cast<MailMainMetaTypeEnum>(request->type));
    TellMailsChanged();
  }
  void OnMailsChanged(const ME_MainUI_UpdateCount&) { Get<MailCategaryPanel>().OnMailsChanged(); }
};

}  // namespace

// The class is hidden in the unnamed namespace, so MailModule gets it through this function.
std::unique_ptr<Processor> MakeMailCategaryProcessor() { return std::make_unique<MailCategaryProcessor>(); }

}  // namespace HotFix_Project
