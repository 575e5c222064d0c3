/*
 * Takes in the server's chat messages and shows them on a screen with two tabs. ChatProcessor
 * first stores what comes, then passes a new line to ChatPanel if that is shown, or else counts it
 * as unheard unless it is the player's own. ME_ChatNotify goes out last, so that its listeners
 * find the finished state. The panel reads a room's list anew whenever ShowRoom runs.
 */
#include "features/chat/ChatModule.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/chat/TalkPanel.h"
#include "features/profile/LordInfoGameData.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::DiffEventHandler, Game::Protocols::EventParam;
using Game::Protocols::GcGetChatContentList, Game::Protocols::GcSendMsgToPlayer;

namespace {

ChatGameData& Chat() { return *GameData::Instance().ChatData; }

struct ChatParts {
  Ref<UIToggleGroup> mTabs;  // the world, the alliance
  Ref<ChatContentGrid> mContents;
  Ref<Label> mNewMsg;
  Ref<Object> mSendObj;
  Ref<InputField> mSendEditor;
  Ref<Object> mNewMsgBg, mClose;
};

// It slides in from the left, and leaves the map in view.
class ChatWindow : public WindowOf<ChatParts> {
  std::unique_ptr<BasePanelAnimation> MakePanelAnim() const override {
    return std::make_unique<PanelPosAnimation>(Vector3(-1920, 0, 0), Vector3(0),
                                               PanelAnimationTypeEnum::OpenAndClose, 0.3f);
  }
};

class ChatPanel : public TalkPanel<PanelID::Chat, ChatWindow> {
 public:
  // Whatever room it was said in.
  void EventSyncChatInfo(const ChatLine& line) { AddLine(line); }
  // What he is writing isn't for the world: the tab stays.
  void OnAllianceChanged() {
    // On the other tab nothing has to be done: choosing this one later runs ShowRoom, which reads
    // the list again.
    if (window->mTabs->Current() == 1) ShowRoom(ChatRoomType::ALLIANCE);
  }

 private:
  void AddEvent() override {
    HearTalk();
    OnEvent(window->mTabs, &UIToggleGroup::onSelect, &ChatPanel::OnSelectTab);
    OnClick(window->mClose, &ChatPanel::HidePanel);
  }
  void UpdatePanelData() override {
    window->mTabs->SetOption(0, true);
    // Zero before the event goes out, so that whoever hears it reads the new count.
    Chat().unheard = 0;
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }
  void OnSelectTab(Object&, int32_t index, bool) {
    // Without an alliance the choice goes back to the first tab, and this call ends before it
    // reaches ShowRoom.
    if (index == 1 && GameData::Instance().LordInfoData->AllianceId().empty()) {
      window->mTabs->SetOption(0, true);
      return NoticeUtils::Tell("暂时没有联盟！！！");
    }
    ShowRoom(index == 1 ? ChatRoomType::ALLIANCE : ChatRoomType::WORLD);
  }
};

class ChatProcessor : public UIProcessor<ChatPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &ChatProcessor::OnGcGetChatInfo}, {this, &ChatProcessor::OnGcSyncChatInfo}};
  }
  void InitDiffEvents() override {
    DiffEventHandler::RegisterEventListener({this, &ChatProcessor::OnAllianceChanged}, DiffType::Update,
                                            {State::Player::playerInfo, State::PlayerInfo::allianceId});
  }
  // In another one others talk. A new login tells of the same one again.
  void OnAllianceChanged(const EventParam& change) {
    // A former value that is no string counts as empty. From "" to "a" or from "a" to "a" nothing
    // is cleared; from "a" to "b" or to "" the old alliance's lines go.
    const std::string former = change.OldValue.As<std::string>().value_or("");
    if (former.empty() || former == change.NewValue.As<std::string>()) return;
    // Comes before the panel's turn, as ShowRoom fills the screen from this list; GetChatInfo then
    // makes an empty one.
    Chat().RemoveChatInfo(ChatRoomType::ALLIANCE);
    if (Get<ChatPanel>().IsShown()) Get<ChatPanel>().OnAllianceChanged();
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }
  void OnGcGetChatInfo(const GcGetChatContentList& past) {
    Chat().Recall(past.content);
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }
  void OnGcSyncChatInfo(const GcSendMsgToPlayer& news) {
    if (!news.content) return;
    // Stored before anybody is told. From here on the list, the event and the panel share this one
    // object.
    ChatLine line = Chat().Hear(*news.content);
    if (line->room == ChatRoomType::ALLIANCE) {
      ME_AllianceChat event;
      event.content = line;
      GameFrame::DispatchEvent(event);
    }
    // While the screen is closed, another's line in the world is silent but adds one to unheard;
    // one in the alliance also sounds. The player's own does neither.
    ChatPanel& panel = Get<ChatPanel>();
    // The whole world talks all day long: that is heard only by who listens.
    if (!line->isMine && (panel.IsShown() || line->room == ChatRoomType::ALLIANCE))
      GameSounds::Play(AudioConst::CHAT);
    if (panel.IsShown()) {
      panel.EventSyncChatInfo(line);
    } else if (!line->isMine) {
      Chat().unheard++;
    }
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }
};

}  // namespace

ProcessorList ChatModule::ListProcessors() { return New<ChatProcessor>(); }

}  // namespace HotFix_Project
