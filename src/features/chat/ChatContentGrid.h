// What was said in a chat room: the player's own lines on the right, those of others on the left, each as
// high as its text. A few row objects serve all lines. New lines are followed while the end is in view; a
// reader who has scrolled up stays where he is.
//
// The template has the list's parts, a row object's parts by the names that ChatRow looks for, and where a
// row puts them on either side.
#pragma once

#include <deque>
#include <map>

#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "features/chat/ChatGameData.h"
#include "ui/lists/UIFlexibleWrapContent.h"

namespace HotFix_Project {

class ChatContentGrid : public Engine::Component {
 public:
  int32_t maxChatSave = ChatGameData::MaxChatSave;  // the oldest lines make room for new ones
  ChatRoomType room = ChatRoomType::SYSTEM;         // lines from elsewhere bear a mark

  Engine::Event<> OnScrollAtTheEnd;           // the reader has come back to the newest line
  Engine::Event<int64_t> OnClickChatContent;  // a portrait: whose it is
  Engine::Event<int32_t> OnClickCopy;         // a text: the line's place in the list

  void Refresh(const std::vector<ChatLine>& lines, bool scrollEnd);
  // The newest line, or one that was missed: that stands where it was said.
  void Add(const ChatLine& line, bool scrollEnd, bool wasMissed = false);
  bool IsScrollAtTheEnd();
  bool Has(const ChatLine& line) const { return IndexOf(line) < std::ssize(contents); }
  void ScrollToTheEnd() { wrapContent->ScrollEnd(); }
  // Marks a line as translated.
  void ClickTrans(int32_t index);

  void OnCreate() override;
  void OnDestroy() override;
  void Update() override;
  void Describe(Engine::Fields& fields) override;

 private:
  struct ChatRow;
  using Places = Engine::Vector3;  // of the portrait, the name and the text, from their side of the list

  void MeasureFrom(int32_t index);
  int32_t CalRealDeltaHeight(const std::string& text);
  void Drop();
  void OnInitializItem(Engine::Object& item, int32_t realIndex);
  void OnStartMove() { drag = true; }
  void OnMoving(Engine::DrawPanel& panel);
  int32_t IndexOf(const ChatLine& line) const;

  // From the template
  Engine::Ref<Engine::ScrollView> scrollView;
  Engine::Ref<UIFlexibleWrapContent> wrapContent;
  Engine::Ref<Engine::Label> contentSample;  // measures texts: as wide as a row's, and in its letters
  Engine::Ref<Engine::Object> emptyHint;     // shows while nobody has said anything
  int32_t baseHeight = 150;                  // of a row whose text takes one line
  int32_t baseContentHeight = 0;             // of that line
  Places oppositePosXConfig{0}, minePosXConfig{0};

  std::deque<ChatLine> contents;
  int32_t removeCount = 0;  // lines that have made room since the last Refresh
  std::map<const Engine::Object*, std::shared_ptr<ChatRow>> rows;
  bool drag = false;
  Engine::Vector3 hintPlace{0};
  float viewHeight = 0;
  bool wasAtTheEnd = true;  // before the window was turned
};

}  // namespace HotFix_Project
