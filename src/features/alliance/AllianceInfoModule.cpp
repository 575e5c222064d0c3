// The player's alliance at a glance: how it does, and what its leaders announce. Asking for it also tells the
// player's rank and rights, on which every other screen of the alliance relies.
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "features/chat/TalkPanel.h"
#include "schema/messages/alliance.h"
#include "schema/messages/envelopes.h"
#include "schema/records.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct AllianceInfoParts {
  Ref<Label> unionNameLabel, leaderNameLabel, powerTextLabel, powerLabel, growthTextLabel, growthLabel,
      languageTextLabel, languageLabel, moneyTextLabel, moneyLabel, noticeTextLabel, giftLabel;
  Ref<SpriteWidget> unionHeadImg, unionHeadIcon;
  Ref<InputField> noticeInput;
  Ref<SpriteWidget> noticeEditBtn;
  Ref<Object> giftBtn;
  Ref<ChatContentGrid> mContents;  // what the members say
  Ref<Label> mNewMsg, sendLabel;
  Ref<Object> mNewMsgBg, mSendObj;
  Ref<InputField> mSendEditor;
};

// Two things share this window: the alliance's summary with its announcement, handled here, and
// the members' talk, which comes from TalkPanel. The summary is filled only by ShowAlliance, so
// every change of it goes through a new request.
class AllianceInfoPanel : public TalkPanel<PanelID::AllianceInfoPanel, WindowOf<AllianceInfoParts>> {
  void InitLanguage() override {
    SetTexts({{window->powerTextLabel, "联盟战斗力"},
              {window->growthTextLabel, "lianmengText012"},
              {window->languageTextLabel, "lianmengText013"},
              {window->moneyTextLabel, "lianmengText025"},
              {window->noticeTextLabel, "联盟公告"},
              {window->giftLabel, "联盟宝箱"},
              {window->sendLabel, "public321"}});
  }
  void AddEvent() override {
    HearTalk();
    OnMessage(&AllianceInfoPanel::OnSaid);
    OnClick(window->noticeEditBtn, &AllianceInfoPanel::EditNotice);
    OnClick(window->giftBtn, [this] { OpenOtherPanel(PanelID::AllianceTreasureChestPanel); });
    // These five answers are used only as a signal. Their content is not read; the whole summary
    // is asked for again, and ShowAlliance stays the one place that fills the labels.
    OnMessage<GcAllianceUpdateBanner>(&AllianceInfoPanel::AskForAlliance);
    OnMessage<GcAllianceRename>(&AllianceInfoPanel::AskForAlliance);
    OnMessage<GcAllianceRenameAliasName>(&AllianceInfoPanel::AskForAlliance);
    OnMessage<GcAllianceUpdateLanguage>(&AllianceInfoPanel::AskForAlliance);
    OnMessage<GcAllianceUpdateDeclaration>(&AllianceInfoPanel::AskForAlliance);
    OnMessage(&AllianceInfoPanel::ShowAlliance);
    OnMessage(&AllianceInfoPanel::OnAnnounced);
    OnMessage(&AllianceInfoPanel::OnNotAnnounced);
  }
  // Editing is ended before the request goes out. An edit left open from the last visit would
  // otherwise make ShowAlliance skip the announcement.
  void UpdatePanelData() override {
    ShowRoom(ChatRoomType::ALLIANCE);
    SetEditing(false);
    window->noticeEditBtn->object.SetActive(false);  // until the announcement is known
    AskForAlliance();
  }
  void AskForAlliance() { Ask(CgAllianceEnter{}); }

  // Without a summary the labels keep what they show, but the edit button is still decided anew,
  // since rank and rights come with every such answer.
  void ShowAlliance(const GcAllianceEnter& answer) {
    if (answer.simpleInfo) {
      const MAllianceSimpleInfoData& alliance = *answer.simpleInfo;
      window->unionNameLabel->SetText(alliance.aliasName.value_or("") + "\n" + alliance.name.value_or(""));
      window->unionHeadImg->SetSpriteName(alliance.banner.value_or(""));
      window->unionHeadIcon->SetSpriteName(alliance.badge.value_or(""));
      window->leaderNameLabel->SetText(alliance.leaderName.value_or(""));
      window->powerLabel->SetText(ToText(alliance.power.value_or(0)));
      window->growthLabel->SetText(ToText(alliance.landSize.value_or(0)));
      window->moneyLabel->SetText(ToText(alliance.gold.value_or(0)));
      window->languageLabel->SetText(AllianceUtils::LanguageName(alliance.language.value_or(0)));
      window->noticeInput->SetDefaultText(LocalizationManager::GetContent("allianceNoNotice"));
      // An answer can arrive while the player writes, for instance after a change of the banner;
      // it must not overwrite his text.
      if (!isEditing) window->noticeInput->SetValue(alliance.announcement.value_or(""));
    }
    // Holds and not Allows, because Allows would show a notice to each member without the right
    // just for opening the screen. The right is read from TheAllianceData, so that must have taken
    // this answer before the button is set.
    bool mayEdit = TheAllianceData().Holds(UnionClassAuthority::UpdateAllianceAnnouncement);
    window->noticeEditBtn->object.SetActive(mayEdit && TheAllianceData().SelectAlliance);
  }

  void OnSaid(const ME_AllianceChat& event) { AddLine(event.content); }

  // The announcement

  void EditNotice() {
    // The same button starts and ends the editing. When nothing is being edited, the first test
    // fails, nothing is sent and editing begins. When it is, the text is sent, and if that fails
    // the input stays open. If it succeeds the input closes at once, before the server has
    // answered; OnNotAnnounced opens it again on a refusal.
    if (isEditing && !NetManager::Instance().SendOrTell(
                         CgAllianceUpdateAnnouncement{.announcement = window->noticeInput->Value()}))
      return;
    SetEditing(!isEditing);
  }
  // The only place that changes isEditing, so that the flag, the button's sprite and the input
  // always agree. Setting the same state twice does no harm, which UpdatePanelData and
  // OnNotAnnounced rely on.
  void SetEditing(bool editing) {
    isEditing = editing;
    window->noticeEditBtn->SetSpriteName(editing ? "gou001" : "setting_common_btn_2");
    window->noticeInput->SetSelected(editing);
    window->noticeInput->SetEnabled(editing);
  }
  // Late, he may be writing the next one.
  void OnAnnounced(const GcAllianceUpdateAnnouncement&) {
    // Shows the text as the server has it now. Editing isn't ended here, and if a new edit has
    // begun, ShowAlliance leaves the input alone.
    AskForAlliance();
    NoticeUtils::Refuse("修改联盟公告成功");
  }
  // What was written is still there, for another try.
  void OnNotAnnounced(const BizReqError&, const CgAllianceUpdateAnnouncement&) { SetEditing(true); }

  // While true, the input belongs to the player: ShowAlliance doesn't fill it, and the next touch
  // of the button sends it.
  bool isEditing = false;
};

}  // namespace

// The chest screen is listed here too, as the gift button of this panel opens it. The first
// processor is turned into a pointer to the base, so both arguments have the same type.
ProcessorList AllianceInfoModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<AllianceInfoPanel>>()),
             MakeAllianceTreasureChestProcessor());
}

}  // namespace HotFix_Project
