/*
 * Turns the server's chat messages into lines and keeps them by room. New messages come in through
 * Hear, older ones through Recall. Both build their lines with LineOf, which leaves the text
 * unmasked, so the masking of content is up to them.
 */
#include "features/chat/ChatGameData.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "Code/Framework/texts/TimeUtils.h"
#include "config/TextTables.h"
#include "model/StateValue.h"
#include "schema/messages/chat.h"

namespace HotFix_Project {

using Said = Game::Protocols::ChatContent;

namespace {

ChatLine LineOf(const Said& said) {
  return std::make_shared<ChatContent>(
      ChatContent{.id = said.playerId,
                  .isMine = said.playerId == StateValue(&Game::Protocols::MPlayerData::id),
                  .avatar = said.head,
                  .name = said.name,
                  .content = said.context,
                  .said = said.context,
                  .time = TimeUtils::GetDateTime(said.timeStamp).Format("HH:mm:ss"),
                  .room = static_cast<ChatRoomType>(said.channel),
                  .timeStamp = said.timeStamp});
}

}  // namespace

void ChatGameData::RemoveChatMessage(ChatRoomType room, const ChatLine& line) {
  std::vector<ChatLine>& lines = rooms[room];
  // Compares pointers, not texts: a line with the same words in another object isn't found, and
  // nothing is removed.
  if (auto found = std::ranges::find(lines, line); found != lines.end()) lines.erase(found);
}

ChatLine ChatGameData::Hear(const Said& said) {
  ChatLine line = LineOf(said);
  if (!line->isMine) line->content = Filter(line->content);
  InsertChatMessage(line->room, line);
  return line;
}

void ChatGameData::Recall(const std::vector<std::shared_ptr<Said>>& past) {
  std::set<ChatLine> recalled;  // who says a thing twice has said two
  for (const auto& said : past) {
    if (!said) continue;
    ChatLine line = LineOf(*said);
    std::vector<ChatLine>& lines = rooms[line->room];
    // Compares the unmasked text, since content may be masked. Each stored line answers for one
    // told line: with "hi" stored once and told twice at the same time, the first finds it and the
    // second goes in as new.
    auto known = std::ranges::find_if(lines, [&](const ChatLine& one) {
      return one->timeStamp == line->timeStamp && one->id == line->id && one->said == line->said &&
             !recalled.contains(one);
    });
    if (known != lines.end()) {
      recalled.insert(*known);
      continue;
    }
    line->content = Filter(line->content);
    recalled.insert(line);
    // Something new may have come before the past was told. A server's clock may go back a little.
    auto before = std::ranges::find_if(
        lines | std::views::reverse, [&](const ChatLine& one) { return one->timeStamp <= line->timeStamp; });
    // Right behind the last line that isn't later: with 10, 20, 30 stored, another 20 lands before
    // 30. If all are later, base() is the beginning.
    lines.insert(before.base(), line);
  }
}

std::string ChatGameData::Filter(std::string_view text, char mask) {
  FilterHelper* words = Words();
  return words ? words->Filter(text, mask) : std::string(text);
}
bool ChatGameData::Contain(std::string_view text) {
  FilterHelper* words = Words();
  return words && words->Contain(text);
}

FilterHelper* ChatGameData::Words() {
  // Null while the table has no rows: Filter then returns the text unchanged and Contain says no.
  // The next call looks again.
  if (fliterEnter || Game::Meta::MetaFilterWord::table.Count() == 0) return fliterEnter.get();
  std::vector<std::string> words;
  for (const auto& row : Game::Meta::MetaFilterWord::GetAll()) words.push_back(row.word);
  fliterEnter = std::make_unique<FilterHelper>(words);
  return fliterEnter.get();
}

}  // namespace HotFix_Project
