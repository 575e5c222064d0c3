// A screen on which people talk in a room of the chat: its lines, how many have come while the reader was
// further up, and a field to say something. Its window names the parts:
//
//   struct ChatParts { Ref<ChatContentGrid> mContents; Ref<Label> mNewMsg; Ref<Object> mNewMsgBg, mSendObj;
//                      Ref<InputField> mSendEditor; ... };
//   class ChatPanel : public TalkPanel<PanelID::Chat, WindowOf<ChatParts>> {
//     void AddEvent() override { HearTalk(); }
//     void UpdatePanelData() override { ShowRoom(ChatRoomType::WORLD); }
//   };
#pragma once

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Text.h"
#include "engine/kit/InputField.h"
#include "features/chat/ChatContentGrid.h"
#include "model/GameData.h"
#include "schema/messages/chat.h"
#include "schema/messages/envelopes.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIPanel.h"

namespace HotFix_Project {

template <int32_t panelId, class Window>
class TalkPanel : public UIPanel<panelId, Window> {
 protected:
  void HearTalk() {
    this->OnEvent(this->window->mContents, &ChatContentGrid::OnScrollAtTheEnd, &TalkPanel::OnScrollAtTheEnd);
    this->OnClick(this->window->mSendObj, &TalkPanel::OnClickSend);
    this->OnClick(this->window->mNewMsgBg, &TalkPanel::OnClickNewMsg);
    this->OnEvent(this->window->mSendEditor, &Engine::InputField::onSubmit, &TalkPanel::OnSubmit);
    this->OnMessage(&TalkPanel::OnRefused);
    this->template OnMessage<Game::Protocols::GcGetChatContentList>(&TalkPanel::OnPastTold);
    this->window->mSendEditor->SetDefaultText(LocalizationManager::GetContent("chatHint"));
  }
  void ShowRoom(ChatRoomType newRoom) {
    room = newRoom;
    this->window->mContents->room = room;
    this->window->mContents->Refresh(GameData::Instance().ChatData->GetChatInfo(room), true);
    SetNewMsgCount(0);
  }
  void AddLine(const ChatLine& line) {
    bool isUnseen = !line->isMine && !this->window->mContents->IsScrollAtTheEnd();
    this->window->mContents->Add(line, !isUnseen);
    if (isUnseen) SetNewMsgCount(newMsgCount + 1);
  }

 private:
  void SetNewMsgCount(int32_t count) {
    newMsgCount = count;
    this->window->mNewMsgBg->SetActive(count > 0);
    this->window->mNewMsg->SetText(Engine::ToText(count) + LocalizationManager::GetContent("条消息未读"));
  }
  // The server has told what was said before, or while the link was down. A reader further up finds that below.
  void OnPastTold() {
    ChatContentGrid& contents = *this->window->mContents;
    if (contents.IsScrollAtTheEnd()) return ShowRoom(room);
    bool isLater = false;  // than one that he has
    for (const ChatLine& line : GameData::Instance().ChatData->GetChatInfo(room)) {
      if (contents.Has(line)) {
        isLater = true;
      } else if (isLater) {
        contents.Add(line, false, true);
        if (!line->isMine) SetNewMsgCount(newMsgCount + 1);
      }
    }
  }
  void OnSubmit(Engine::InputField&) { OnClickSend(); }
  void OnScrollAtTheEnd() { SetNewMsgCount(0); }
  void OnClickNewMsg() {
    this->window->mContents->ScrollToTheEnd();
    SetNewMsgCount(0);
  }
  // The server tells it to everybody, the player too.
  void OnClickSend() {
    const std::string text = this->window->mSendEditor->Value();
    if (text.empty()) return NoticeUtils::Tell("聊天内容不得未空！！！");
    if (NetManager::Instance().SendOrTell(
            Game::Protocols::CgSendChatContent{.channel = static_cast<int32_t>(room), .context = text}))
      this->window->mSendEditor->SetValue("");
  }
  // Nobody has to write it again.
  void OnRefused(const Game::Protocols::BizReqError&, const Game::Protocols::CgSendChatContent& request) {
    if (this->window->mSendEditor->Value().empty()) this->window->mSendEditor->SetValue(request.context);
  }

  ChatRoomType room{};
  int32_t newMsgCount = 0;  // they came while the reader was further up
};

}  // namespace HotFix_Project
