#include "schema/messages/player.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;

// The client says how far its player is with the guide, in its own words.
void AddGuideRules(World& world) {
  world.Rule<CgUpdateGuideInfo>([](const CgUpdateGuideInfo& request, World::PlayerData& changes) {
    constexpr size_t longest = 1000;
    if (request.info.size() > longest) throw Refusal("That is too much to remember");
    changes.guideInfo = request.info;
    return GcUpdateGuideInfo{};
  });
}

}  // namespace StandIns
