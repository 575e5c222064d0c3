// Scouts, and what is met on the map.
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

// Whoever has met something on the map chooses, pays and gets what was promised. The bag stays as it is.
void AddChoices(World& world) {
  using Game::Meta::MetaNodeEvent;
  using Game::Meta::MetaNodeEventSpecial;
  world.Rule<CgEventSelect>([&world](const CgEventSelect& request, PlayerData& changes) {
    const MetaNodeEvent* event = MetaNodeEvent::Get(request.eventId);
    const auto* choices = event ? MetaNodeEventSpecial::GetEventSpecialListByGroupId(
                                      Engine::ParseInt32(event->param1).value_or(0))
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
  });
}

}  // namespace

void AddMapRules(World& world) {
  AddScouts(world);
  AddChoices(world);
}

}  // namespace StandIns
