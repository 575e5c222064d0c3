// What the city's officials do for soldiers in one deed, and what that costs. The player's properties, by their ids, say
// how much better it goes than at first.
#pragma once

#include <functional>

#include "config/HeroTables.h"

namespace Game::Meta {

using PropertyById = std::function<double(int32_t)>;

int32_t TrainedAtOnce(const MetaSoldier& kind, const PropertyById& property);
int32_t HealedAtOnce(const MetaSoldier& kind, const PropertyById& property);  // at most
// In gold, however many are healed.
int64_t HealingPrice(const MetaSoldier& kind, const PropertyById& property);

}  // namespace Game::Meta
