// What is said in the chat rooms. Only the chat's processor fills it (ChatModule.cpp); whoever shows lines
// reads a room's list, and hears ME_ChatNotify after each new line and ME_AllianceChat with those of the
// alliance.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "features/chat/FilterHelper.h"

namespace Game::Protocols {
struct ChatContent;
}

namespace HotFix_Project {

enum class ChatRoomType : int32_t { SYSTEM, WORLD, ALLIANCE };  // as the server's messages number them

// A line as it is shown. Lists and grids share it.
struct ChatContent {
  int64_t id = 0;  // who said it
  bool isMine = false;
  std::string avatar, name;
  std::string content;  // without banned words
  std::string said;     // as it was written
  std::string time;     // "HH:mm:ss", where the player is
  bool isTranslate = false;
  ChatRoomType room{};
  int64_t timeStamp = 0;
};
using ChatLine = std::shared_ptr<ChatContent>;

class ChatGameData {
 public:
  static constexpr int32_t MaxChatSave = 100;  // how many lines a grid keeps while new ones come
  // The rooms whose past the player is told after the login.
  static constexpr ChatRoomType typeList[] = {ChatRoomType::WORLD, ChatRoomType::ALLIANCE};

  // In the order in which they came.
  const std::vector<ChatLine>& GetChatInfo(ChatRoomType room) { return rooms[room]; }
  void RemoveChatInfo(ChatRoomType room) { rooms.erase(room); }
  void InsertChatMessage(ChatRoomType room, ChatLine line) { rooms[room].push_back(std::move(line)); }
  void RemoveChatMessage(ChatRoomType room, const ChatLine& line);

  // Something new, stored under its own room. The player sees his own words as he wrote them.
  ChatLine Hear(const Game::Protocols::ChatContent& said);
  // The past of a room, told again after each login: what is known already is passed over.
  void Recall(const std::vector<std::shared_ptr<Game::Protocols::ChatContent>>& past);

  int32_t unheard = 0;  // lines of others since the chat was open last

  std::string Filter(std::string_view text, char mask = '*');
  bool Contain(std::string_view text);  // a banned word

  void Dispose() { rooms.clear(); }

 private:
  FilterHelper* Words();

  std::map<ChatRoomType, std::vector<ChatLine>> rooms;
  std::unique_ptr<FilterHelper> fliterEnter;  // once the tables are there
};

}  // namespace HotFix_Project
