/*
 * Looks a message id up among the schema's descriptions and reads the bytes with the one found.
 */
#include "net/MsgParsers.h"

#include <unordered_map>

#include "schema/Codec.h"
#include "schema/Files.h"

namespace Game::Protocols::MsgParsers {

IMessage ParseMsg(int32_t type, std::span<const uint8_t> data) {
  // Built once, on the first call.
  static const auto classes = [] {
    std::unordered_map<int32_t, const Schema::Description*> byId;
    for (const Schema::Section& section : Schema::Files::messages.sections) {
      for (const Schema::Description* message : section.records) {
        // Messages with id 0 are left out; if two share an id, emplace keeps the first.
        if (message->id) byId.emplace(message->id, message);
      }
    }
    return byId;
  }();
  auto found = classes.find(type);
  if (found == classes.end()) return nullptr;
  CodedInputStream reader(data);
  return {Schema::Read(*found->second, reader), *found->second};
}

}  // namespace Game::Protocols::MsgParsers
