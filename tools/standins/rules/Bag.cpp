// The shop sells what it has for diamonds, each day so many of it, and things give what is in them.
#include "config/ItemTables.h"
#include "config/ShopTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "schema/messages/items.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Game::Meta;
using HotFix_Project::GameCurrencyEnum;
using Function = MetaItem::ItemFunctionTypeEnum;

namespace {

// Checks the offer, the count and the daily limit before anything is written to changes, so a
// refusal made here leaves no payment or history behind. The item goes back to the caller, which
// either puts it in the bag or uses it at once.
const MetaItem& Buy(World& world, int32_t shopRow, int32_t count, World::PlayerData& changes) {
  const MetaShop* offer = MetaShop::Get(shopRow);
  const MetaItem* item = offer ? MetaItem::Get(offer->itemId) : nullptr;
  if (!item || count < 1) throw Refusal("This is not for sale");

  const auto& shop = world.player.shopModule;
  const auto* before = shop && shop->histories ? shop->histories->datas.Find(shopRow) : nullptr;
  // The wanted pieces count towards the limit too. With a buyNum of 5 and 3 already bought, 2 more
  // make 5 and pass, while 3 more make 6 and are refused. A buyNum of zero or less sets no limit.
  const int64_t bought = int64_t{before && *before ? (*before)->count.value_or(0) : 0} + count;
  if (item->buyNum > 0 && bought > item->buyNum) throw Refusal("This is sold out");
  world.Pay(GameCurrencyEnum::CURRENCY_GIVE_GOLD, int64_t{item->price} * count, changes);
  // What is stored is the new total, not the size of this purchase, because the next call adds its
  // own count to the number it finds here.
  Part(Part(changes.shopModule).histories)
      .datas.Set(shopRow,
                 Schema::New(MBuyHistoryData{.count = Engine::SaturateToInt32(static_cast<double>(bought))}));
  return *item;
}

// Applies the effect without taking the item from a bag; that is up to the caller. Items that
// stand for a currency are settled first by itemFunction, the others by the handler registered in
// world.uses under their function.
void Use(World& world, const MetaItem& item, int32_t count, World::PlayerData& changes) {
  const std::map<Function, GameCurrencyEnum> currencies{
      {Function::Resource_Gold, GameCurrencyEnum::CURRENCY_DOLLAR},
      {Function::Resource_Diamond, GameCurrencyEnum::CURRENCY_GIVE_GOLD},
      {Function::Stamina, GameCurrencyEnum::CURRENCY_STAMINA}};
  // A negative payment is a gain: a param1 of 500 used 3 times pays -1500. A param1 that can't be
  // read as a number counts as 0.
  if (auto gain = currencies.find(item.itemFunction); gain != currencies.end())
    return world.Pay(gain->second, -Engine::ParseInt64(item.param1).value_or(0) * count, changes);
  if (auto use = world.uses.find(item.function); use != world.uses.end())
    return use->second(item, count, changes);
  throw Refusal("There is nothing to use this for now");
}

}  // namespace

void AddBagRules(World& world) {
  // Buying limits start again from zero, since Buy reads its earlier purchases from these
  // histories.
  world.onNewDay.emplace_back([&world] { Part(Part(world.player.shopModule).histories).datas.Clear(); });
  world.Rule<CgItemBuy>([&world](const CgItemBuy& request, World::PlayerData& changes) {
    const MetaItem& item = Buy(world, request.shopMetaId, request.count, changes);
    world.Give(item.id, request.count, changes);
    return GcItemBuy{.shopMetaId = request.shopMetaId, .count = request.count};
  });
  // The item doesn't pass through the bag here, so unlike CgItemUse there is nothing to take out
  // before Use.
  world.Rule<CgItemBuyAndUse>([&world](const CgItemBuyAndUse& request, World::PlayerData& changes) {
    const MetaItem& item = Buy(world, request.shopMetaId, request.count, changes);
    Use(world, item, request.count, changes);
    return GcItemBuyAndUse{.shopMetaId = request.shopMetaId, .count = request.count};
  });
  world.Rule<CgItemUse>([&world](const CgItemUse& request, World::PlayerData& changes) {
    const auto& bags = world.player.bagModule;
    if (bags && bags->bags && request.count > 0)
      for (const auto& [type, bag] : bags->bags->datas) {
        // The request names a stack and not a kind of item, so every bag is searched until one
        // holds that id, and the stack's metaId then tells what it is.
        const auto* stack = bag && bag->items ? bag->items->datas.Find(request.id) : nullptr;
        const MetaItem* item = stack && *stack ? MetaItem::Get((*stack)->metaId.value_or(0)) : nullptr;
        if (!item) continue;
        world.Give(item->id, -request.count, changes);
        Use(world, *item, request.count, changes);
        return GcItemUse{};
      }
    // Also reached when the count is below 1 or the player has no bags yet.
    throw Refusal("You don't have this");
  });
}

}  // namespace StandIns
