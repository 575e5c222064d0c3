#include "tools/standins/World.h"

#include <limits>

#include "engine/base/Text.h"
#include "model/ModelsExtend.h"
#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/messages.h"
#include "tools/standins/Script.h"

namespace StandIns {

using namespace Game::Protocols;
using HotFix_Project::GameCurrencyEnum;

World::World(GameServer& server, const Engine::Json& world) : beginning(world), server(server) {
  Schema::FromJson(world["player"], &player, PlayerData::schema);
  ModelsExtend::CompleteMaps(&player, PlayerData::schema);
  for (const Engine::Json& message : world["map"].Items())
    map.push_back(MessageIn(message, Schema::Files::messages));
  AddWorldRules(*this);
}

void World::Remember(const PlayerData& changes) {
  // The state takes over parts of what it is given.
  auto own = Schema::FromJson<PlayerData>(Schema::ToJson(changes));
  ModelsExtend::SyncDiff(player, own);
}

void World::Tell(const std::function<void(PlayerData&)>& change) {
  auto changes = Schema::New<PlayerData>();
  change(*changes);
  Remember(*changes);
  Push(NotifyDiff{.playerDiffData = changes});
}

GameServer::Reply World::Take(const std::function<IMessage(PlayerData&)>& rule) {
  auto changes = Schema::New<PlayerData>();
  try {
    IMessage reply = rule(*changes);
    Remember(*changes);
    return {reply, changes};
  } catch (const Refusal& refusal) {
    return {BizReqError{.code = 1, .desc = refusal.what()}};
  }
}

int64_t World::Amount(GameCurrencyEnum currency) const {
  const auto& module = player.currencyModule;
  return module && module->currencyMap ? module->currencyMap->datas.Get(static_cast<int32_t>(currency)) : 0;
}

void World::Pay(GameCurrencyEnum currency, int64_t amount, PlayerData& changes) const {
  int64_t left = Amount(currency) - amount;
  if (left < 0) throw Refusal("You can't afford this");
  Part(Part(changes.currencyModule).currencyMap).datas.Set(static_cast<int32_t>(currency), left);
}

void World::Give(int32_t item, int32_t count, PlayerData& changes) const {
  constexpr int32_t mainBag = 1;
  const auto& bags = player.bagModule;
  const auto* bag = bags && bags->bags ? bags->bags->datas.Find(mainBag) : nullptr;
  auto stack = Schema::New(
      MBagItemData{.id = "item" + Engine::ToText(item), .metaId = item, .count = 0, .bagType = mainBag});
  if (bag && *bag && (*bag)->items)
    for (const auto& [id, held] : (*bag)->items->datas)
      if (held && held->metaId == item) {
        stack->id = id;
        stack->count = held->count;
      }
  auto& changedBag = Part(Part(changes.bagModule).bags).datas[mainBag];
  if (!changedBag) changedBag = Schema::New(MBagData{.bagType = mainBag});
  auto& changed = Part(changedBag->items);
  // Two in one answer
  if (const auto* before = changed.datas.Find(*stack->id)) stack->count = (*before)->count;
  int64_t left = int64_t{*stack->count} + count;
  if (left < 0) throw Refusal("You have too few of these");
  stack->count = static_cast<int32_t>(std::min<int64_t>(left, std::numeric_limits<int32_t>::max()));
  changed.datas.Remove(*stack->id);
  std::erase(changed.delList, *stack->id);
  if (left == 0) return changed.delList.push_back(*stack->id);
  changed.datas.Set(*stack->id, stack);
}

void AddWorldRules(World& world) {
  AddSessionRules(world);
  AddCityRules(world);
  AddMapRules(world);
  AddOfficialRules(world);
  AddHeroRules(world);
  AddBagRules(world);
  AddArmyRules(world);
  AddAllianceRules(world);
}

}  // namespace StandIns
