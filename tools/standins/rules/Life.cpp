// What others do while the player looks on: they write, send letters and march, and things happen on the map.
// "life" in the world's file lists it, each with the seconds after the first login; what has "every" comes
// again and again.
#include "schema/RecordJson.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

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

void Plan(World& world, const Json& deed, double seconds) {
  world.Later(seconds, [&world, deed] {
    for (const Kind& kind : kinds)
      if (deed.Has(kind.name)) kind.act(world, deed[kind.name]);
    if (deed.Has("every")) Plan(world, deed, deed["every"].AsDouble());
  });
}

}  // namespace

void BringToLife(World& world) {
  for (const Json& deed : world.beginning["life"].Items()) Plan(world, deed, deed["after"].AsDouble());
}

}  // namespace StandIns
