// The shop sells what it has for diamonds.
#include "config/ItemTables.h"
#include "config/ShopTables.h"
#include "schema/messages.h"
#include "tools/standins/World.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Game::Meta;

void AddBagRules(World& world) {
  world.Rule<CgItemBuy>([&world](const CgItemBuy& request, World::PlayerData& changes) {
    const MetaShop* offer = MetaShop::Get(request.shopMetaId);
    const MetaItem* item = offer ? MetaItem::Get(offer->itemId) : nullptr;
    if (!item || request.count < 1) throw Refusal("This is not for sale");
    world.Pay(HotFix_Project::GameCurrencyEnum::CURRENCY_GIVE_GOLD, int64_t{item->price} * request.count,
              changes);
    world.Give(item->id, request.count, changes);
    return GcItemBuy{.shopMetaId = request.shopMetaId, .count = request.count};
  });
}

}  // namespace StandIns
