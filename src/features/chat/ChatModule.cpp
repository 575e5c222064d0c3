#include "features/chat/ChatModule.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/kit/InputField.h"
#include "features/GameData.h"
#include "features/chat/ChatContentGrid.h"
#include "features/profile/LordInfoGameData.h"
#include "net/NetManager.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::BizReqError, Game::Protocols::CgSendChatContent;
using Game::Protocols::GcGetChatContentList, Game::Protocols::GcSendMsgToPlayer;

namespace {

ChatGameData& Chat() { return *GameData::Instance().ChatData; }

void Notice(std::string_view text) { NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent(text)); }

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

class ChatPanel : public UIPanel<PanelID::Chat, ChatWindow> {
 public:
  bool IsShown() const { return IsOpen() && isVisiable; }
  void EventSyncChatInfo(const ChatLine& line);
  // The server has told what was said before, or while the link was down.
  void OnPastTold() {
    if (window->mContents->IsScrollAtTheEnd()) RefreshChatContent();
  }

 private:
  void InitLanguage() override {
    window->mSendEditor->SetDefaultText(LocalizationManager::GetContent("chatHint"));
  }
  void AddEvent() override;
  void UpdatePanelData() override {
    window->mTabs->SetOption(0, true);
    Chat().unheard = 0;
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }

  void OnSelectTab(Object& tab, int32_t index, bool isLock);
  void RefreshChatContent() { window->mContents->Refresh(Chat().GetChatInfo(chatPage), true); }
  void OnClickSend();
  void OnSubmit(InputField&) { OnClickSend(); }
  void OnRefused(const BizReqError&, const CgSendChatContent& request);
  void OnScrollAtTheEnd() { SetNewMsgCount(0); }
  void OnClickNewMsg();
  void SetNewMsgCount(int32_t count);

  ChatRoomType chatPage{};
  int32_t newMsgCount = 0;  // they came while the reader was further up
};

void ChatPanel::AddEvent() {
  OnEvent(window->mTabs, &UIToggleGroup::onSelect, &ChatPanel::OnSelectTab);
  OnEvent(window->mContents, &ChatContentGrid::OnScrollAtTheEnd, &ChatPanel::OnScrollAtTheEnd);
  OnClick(window->mSendObj, &ChatPanel::OnClickSend);
  OnEvent(window->mSendEditor, &InputField::onSubmit, &ChatPanel::OnSubmit);
  OnClick(window->mNewMsgBg, &ChatPanel::OnClickNewMsg);
  OnClick(window->mClose, &ChatPanel::HidePanel);
  OnMessage(&ChatPanel::OnRefused);
}

void ChatPanel::OnSelectTab(Object&, int32_t index, bool) {
  if (index == 1 && GameData::Instance().LordInfoData->AllianceId().empty()) {
    window->mTabs->SetOption(0, true);
    return Notice("暂时没有联盟！！！");
  }
  chatPage = index == 1 ? ChatRoomType::ALLIANCE : ChatRoomType::WORLD;
  window->mContents->room = chatPage;
  RefreshChatContent();
  SetNewMsgCount(0);
}

// Whatever room it was said in.
void ChatPanel::EventSyncChatInfo(const ChatLine& line) {
  bool isUnseen = !line->isMine && !window->mContents->IsScrollAtTheEnd();
  window->mContents->Add(line, !isUnseen);
  if (isUnseen) SetNewMsgCount(newMsgCount + 1);
}

void ChatPanel::SetNewMsgCount(int32_t count) {
  newMsgCount = count;
  window->mNewMsgBg->SetActive(count > 0);
  window->mNewMsg->SetText(ToText(count) + LocalizationManager::GetContent("条消息未读"));
}

void ChatPanel::OnClickNewMsg() {
  window->mContents->ScrollToTheEnd();
  SetNewMsgCount(0);
}

// The server tells it to everybody, the player too.
void ChatPanel::OnClickSend() {
  const std::string text = window->mSendEditor->Value();
  if (Trim(text).empty()) return Notice("聊天内容不得未空！！！");
  if (!NetManager::Instance().Send(
          CgSendChatContent{.channel = static_cast<int32_t>(chatPage), .context = text}))
    return Notice("请检查网络后,重试");
  window->mSendEditor->SetValue("");
}

// Nobody has to write it again.
void ChatPanel::OnRefused(const BizReqError&, const CgSendChatContent& request) {
  if (window->mSendEditor->Value().empty()) window->mSendEditor->SetValue(request.context);
}

class ChatProcessor : public UIProcessor<ChatPanel> {
  ListeningTable ListenModuleEvents() override {
    return {{this, &ChatProcessor::OnGcGetChatInfo}, {this, &ChatProcessor::OnGcSyncChatInfo}};
  }
  void OnGcGetChatInfo(const GcGetChatContentList& past) {
    Chat().Recall(past.content);
    if (ChatPanel& panel = Get<ChatPanel>(); panel.IsShown()) panel.OnPastTold();
    GameFrame::DispatchEvent(ME_ChatNotify{});
  }
  void OnGcSyncChatInfo(const GcSendMsgToPlayer& news) {
    if (!news.content) return;
    ChatLine line = Chat().Hear(*news.content);
    if (line->room == ChatRoomType::ALLIANCE) {
      ME_AllianceChat event;
      event.content = line;
      GameFrame::DispatchEvent(event);
    }
    if (ChatPanel& panel = Get<ChatPanel>(); panel.IsShown()) {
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
