/*
 * Maps message descriptions to their ids, as the schema lists them; Init fills the map that
 * GetMsgId reads.
 */
#include "net/MsgIds.h"

#include <stdexcept>
#include <unordered_map>

#include "engine/base/Global.h"
#include "net/Log.h"
#include "schema/Files.h"

namespace Game::Protocols::MsgIds {
namespace {

// Keyed by address, so a lookup needs the very description object that the schema lists.
constinit Engine::Global<std::unordered_map<const Schema::Description*, int32_t>> ids;

}  // namespace

void Init() {
  for (const Schema::Section& section : Schema::Files::messages.sections) {
    for (const Schema::Description* message : section.records) {
      // Id 0 is left out, so 0 from GetMsgId means a missing entry. A second Init throws here.
      if (message->id && !ids->emplace(message, message->id).second) {
        throw std::logic_error(std::string(message->name) + " is in the table of message ids already");
      }
    }
  }
}

int32_t GetMsgId(const Schema::Description& msgType) {
  auto found = ids->find(&msgType);
  if (found != ids->end()) return found->second;
  ::Net::LogError("[MsgDef.GetMsgId]msgType " + std::string(msgType.fullName) + " has not been register");
  return 0;
}

}  // namespace Game::Protocols::MsgIds
