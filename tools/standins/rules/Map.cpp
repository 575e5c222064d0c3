// Scouts, what is met on the map, and the map from far away.
#include <cstdlib>

#include "config/CityTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

namespace {

// Scouts find out all there is to know of a city, and are paid by its level.
void AddScouts(World& world) {
  world.Rule<CgRecon>([&world](const CgRecon& request, PlayerData& changes) {
    for (const IMessage& message : world.map) {
      auto told = message.As<GcCityEnterEyeshot>();
      if (!told || told->city->x != request.x || told->city->y != request.y) continue;
      const MSceneCityData& city = *told->city;
      int32_t level = city.level.value_or(1);
      world.Pay(CURRENCY_DOLLAR, level * Game::Meta::MetaSetting::Inst()->scoutCost, changes);
      auto found = Schema::New(MReconData{.targetId = city.id,
                                          .targetType = request.targetType,
                                          .x = request.x,
                                          .y = request.y,
                                          .time = Engine::Time().UtcMilliseconds(),
                                          .infantryPower = 4200 * level,
                                          .cavalryPower = 900 * level,
                                          .archerPower = 1500 * level,
                                          .defenceHeroPower = 700 * level,
                                          .maxCityDefence = 2000,
                                          .curCityDefence = 1340});
      Part(found->currency).datas.Set(static_cast<int32_t>(CURRENCY_DOLLAR), 3100 * level);
      Part(Part(changes.reconModule).history).datas.Set(*city.id, found);
      return GcRecon{.x = request.x, .y = request.y, .targetType = request.targetType, .targetId = *city.id};
    }
    throw Refusal("Nobody lives there");
  });
}

// The whole world from far away: the cities that are known, those of nobody, and the realms of the alliances,
// a city in each block of lands.
GcSendScalingCityList Cities(const World& world) {
  GcSendScalingCityList list;
  auto add = [&list](int32_t x, int32_t y, const std::string& alliance, bool isSub, bool isLeader) {
    for (const auto& known : list.cityList)
      if (known->x == x && known->y == y) return;
    list.cityList.push_back(Schema::New(GcSendScalingCityList::ScalingCity{
        .x = x, .y = y, .allianceId = alliance, .isSubCity = isSub, .isLeaderCity = isLeader}));
  };
  for (const IMessage& message : world.map)
    if (auto told = message.As<GcCityEnterEyeshot>())
      add(told->city->x.value_or(0), told->city->y.value_or(0), told->city->allianceId.value_or(""),
          told->city->subCity.value_or(false), true);
  for (const auto& city : Game::Meta::MetaInitialCity::GetAll())
    add(city.position.a, city.position.b, "", false, true);
  constexpr int32_t block = 10;
  for (const Engine::Json& realm : world.beginning["realms"].Items()) {
    const int32_t radius = realm["radius"].AsInt();
    for (int32_t x = -radius; x <= radius; x++)
      for (int32_t y = -radius; y <= radius; y++)
        if (std::abs(x) + std::abs(y) <= radius)
          add(realm["x"].AsInt() + block * x, realm["y"].AsInt() + block * y, realm["allianceId"].AsText(),
              (x + 2 * y) % 3 != 0, x == 0 && y == 0);
  }
  return list;
}

void AddOverview(World& world) {
  world.Rule<CgScalingEnterEyeshot>([&world](const CgScalingEnterEyeshot&, PlayerData&) {
    world.Push(Cities(world));
    return GcScalingEnterEyeshot{};
  });
  world.Rule<CgScalingMoveEyeshot>(
      [](const CgScalingMoveEyeshot&, PlayerData&) { return GcScalingMoveEyeshot{}; });
}

}  // namespace

IMessage Choose(World& world, const CgEventSelect& request, PlayerData& changes) {
  using Game::Meta::MetaNodeEvent;
  using Game::Meta::MetaNodeEventSpecial;
  const MetaNodeEvent* event = MetaNodeEvent::Get(request.eventId);
  const auto* choices =
      event
          ? MetaNodeEventSpecial::GetEventSpecialListByGroupId(Engine::ParseInt32(event->param1).value_or(0))
          : nullptr;
  const MetaNodeEventSpecial* chosen = nullptr;
  if (choices)
    for (const MetaNodeEventSpecial* choice : *choices)
      if (choice->optionId == request.selectId) chosen = choice;
  if (!chosen) throw Refusal("There is no such choice");
  if (chosen->ExchangeType == HotFix_Project::RewardTypeEnum::REWARD_RESOURCE &&
      chosen->ExchangeEventNeedItemCount > 0)
    world.Pay(static_cast<HotFix_Project::GameCurrencyEnum>(chosen->ExchangeEventNeedItemId),
              chosen->ExchangeEventNeedItemCount, changes);
  GcSpecialAward award{.specialEventId = chosen->id};
  if (auto reward = chosen->GetPreviewReward()) {
    int32_t count = static_cast<int32_t>(reward->count);
    if (reward->type == HotFix_Project::RewardTypeEnum::REWARD_RESOURCE) {
      award.currency.Set(reward->item, count);
      world.Pay(static_cast<HotFix_Project::GameCurrencyEnum>(reward->item), -count, changes);
    } else {
      award.item.Set(reward->item, count);
    }
  }
  world.Push(award);
  return GcEventSelect{.eventId = request.eventId, .selectId = request.selectId};
}

void AddMapRules(World& world) {
  AddScouts(world);
  AddOverview(world);
}

}  // namespace StandIns
