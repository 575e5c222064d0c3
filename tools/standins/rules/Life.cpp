// What others do while the player looks on: they write, send letters and march, and things happen on the map.
// "life" in the world's file lists it, each with the seconds after the first login; what has "every" comes
// again and again. What comes once doesn't come anew when the world goes on after its server's end. Whoever is played by
// an account does nothing of it.
#include <list>

#include "engine/base/Clock.h"
#include "schema/RecordJson.h"
#include "schema/messages/chat.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using Engine::Json;

namespace {

// Back and forth between two places.
void March(World& world, const Json& deed, bool isBack = false) {
  auto army = Schema::FromJson<MSceneArmyData>(deed);
  if (isBack) {
    std::swap(army.startX, army.destX);
    std::swap(army.startY, army.destY);
  }
  const double seconds = ShowMarch(world, army);
  world.Later(seconds, [&world, deed, army, isBack] {
    world.Push(GcLeaveEyeshot{.id = *army.id, .type = 4, .x = *army.destX, .y = *army.destY});
    if (!isBack) world.Later(3, [&world, deed] { March(world, deed, true); });
  });
}

void Happen(World& world, const Json& deed) {
  const GcSceneEventEnterEyeshot news{.event = Schema::New(Schema::FromJson<MSceneEventData>(deed))};
  if (world.Find(&GcSceneEventEnterEyeshot::event, *news.event->id)) return;
  world.map.push_back(news);
  world.Push(news);
}

struct Kind {
  const char* name;
  void (*act)(World& world, const Json& deed);
};
constexpr Kind kinds[] = {
    {"chat", [](World& world, const Json& deed) { Say(world, Schema::FromJson<ChatContent>(deed)); }},
    {"letter", [](World& world, const Json& deed) { SendLetter(world, Schema::FromJson<MMailData>(deed)); }},
    {"march", [](World& world, const Json& deed) { March(world, deed); }},
    {"event", &Happen}};

// What is still to come, and when, in milliseconds since 1970.
struct Plan {
  Json deed;
  int64_t due;
};
using Plans = std::shared_ptr<std::list<Plan>>;

void Await(World& world, const Plans& plans, const Json& deed, double seconds) {
  const int64_t due = Engine::Time().UtcMilliseconds() + static_cast<int64_t>(1000 * seconds * world.pace);
  plans->push_back({deed, due});
  world.Later(seconds, [&world, plans, plan = std::prev(plans->end())] {
    const Json deed = plan->deed;
    plans->erase(plan);
    const int64_t speaker = deed["chat"]["playerId"].AsInt64(), lord = deed["march"]["ownerId"].AsInt64();
    for (const Kind& kind : kinds)
      if (deed.Has(kind.name) && !world.IsPlayed(speaker) && !world.IsPlayed(lord))
        kind.act(world, deed[kind.name]);
    if (deed.Has("every")) Await(world, plans, deed, deed["every"].AsDouble());
  });
}

}  // namespace

void BringToLife(World& world) {
  auto plans = std::make_shared<std::list<Plan>>();
  for (const Json& deed : world.beginning["life"].Items())
    Await(world, plans, deed, deed["after"].AsDouble());
  world.parts["life"] = [plans] {
    std::vector<Json> life;
    for (const Plan& plan : *plans) {
      Json deed = plan.deed;
      const int64_t left = plan.due - Engine::Time().UtcMilliseconds();
      deed.Set("after", std::max(0.0, static_cast<double>(left) / 1000));
      life.push_back(deed);
    }
    return Json::Array(life);
  };
}

}  // namespace StandIns
