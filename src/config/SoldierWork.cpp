/*
 * Computes from a soldier kind and the player's properties how many are trained or healed at once
 * and what healing costs. A property is a fraction added to 1, so 0 changes nothing and 0.5 means
 * half as much again; the results saturate instead of overflowing.
 */
#include "config/SoldierWork.h"

#include "config/SettingTables.h"
#include "engine/base/Text.h"

namespace Game::Meta {

int32_t TrainedAtOnce(const MetaSoldier& kind, const PropertyById& property) {
  constexpr int32_t more = 10100, slower = 19993;
  return Engine::SaturateToInt32((property(more) + 1) * kind.needTime / (property(slower) + 1));
}

int32_t HealedAtOnce(const MetaSoldier& kind, const PropertyById& property) {
  constexpr int32_t more = 10171, slower = 19997;
  return Engine::SaturateToInt32((property(more) + 1) / (property(slower) + 1) * kind.healNum);
}

// A share of what training costs, which grows as the soldiers do: each of their figures by its own bonus.
int64_t HealingPrice(const MetaSoldier& kind, const PropertyById& property) {
  constexpr int32_t attack = 10060, defence = 10061, speed = 10062, health = 10063, strengthDiscount = 11020,
                    discount = 11021;
  const double share = (property(strengthDiscount) + 1) * (kind.atk + kind.def + kind.spd + kind.hp);
  // Avoids the division by zero below; the price is then 0.
  if (share == 0) return 0;
  const double grown = (property(attack) + 1) * kind.atk + (property(defence) + 1) * kind.def +
                       (property(speed) + 1) * kind.spd + (property(health) + 1) * kind.hp;
  // Attack 100 with a bonus of 0.5, the other figures and the strength discount 0, and
  // needResource1.b 20 give 150 * 20 / 100 = 30.
  const auto price = Engine::SaturateToInt64(grown * kind.needResource1.b / share);
  const float healing = MetaSetting::Inst()->healPercent * static_cast<float>(price);
  return Engine::SaturateToInt64(healing / (property(discount) + 1));
}

}  // namespace Game::Meta
