// The city's officials at work. Each deed tires whoever does it, and some bring several times as much.
#include <algorithm>
#include <cmath>

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/SettingTables.h"
#include "config/SoldierWork.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "schema/messages/city.h"
#include "schema/messages/soldiers.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Game::Meta;
using enum HotFix_Project::GameCurrencyEnum;
using PlayerData = World::PlayerData;

namespace {

// The values must stay in a row: Appoint takes whatever lies from Training to Levy, that is 3 to
// 5, for a post whose hero may be moved.
enum Post : int32_t { Recruiting = 2, Training, Treatment, Levy };

// During a request the present state is read from world.player, and what is new goes into the
// changes. A method that needs a value just computed, as Work does after Recover, must therefore
// take it from the changes.
class Officials {
 public:
  // Stamina and gold begin to grow now, unless the world says since when.
  explicit Officials(World& world) : world(world) {
    int64_t now = Engine::Time().UtcMilliseconds();
    // Without a time Recover would count from zero and fill the official up at once.
    for (auto& [id, official] : Part(Part(world.player.officialModule).officialMap).datas)
      if (official && !official->lastRecoverTime) official->lastRecoverTime = now;
    if (auto& since = Part(world.player.cityModule).lastTime; !since) since = now;
    deeds = static_cast<size_t>(world.beginning["deeds"].AsInt64());
    recruits = static_cast<size_t>(world.beginning["recruits"].AsInt64());
    // These functions hold this object by its address, as the properties below do, so it must be
    // neither copied nor moved.
    world.parts["deeds"] = [this] { return deeds; };
    world.parts["recruits"] = [this] { return recruits; };
  }

  MOfficialData& ChangeOf(int32_t post, PlayerData& changes) const {
    return Part(Part(Part(changes.officialModule).officialMap).datas[post]);
  }
  // A copy of what the player has, without the changes of the running request. For a post without
  // an official all its fields are unset.
  MOfficialData Now(int32_t post) const {
    const auto& module = world.player.officialModule;
    auto official = module && module->officialMap ? module->officialMap->datas.Get(post) : nullptr;
    return official ? *official : MOfficialData{};
  }
  // An absent property counts as 0, so that a factor such as Property(id) + 1 leaves things as
  // they are.
  double Property(int32_t id) const {
    const auto& module = world.player.propModule;
    return module && module->propMap ? module->propMap->datas.Get(id) : 0;
  }

  // What a deed brings is multiplied by the result.
  int32_t Work(int32_t post, PlayerData& changes) {
    // This has to come first: it brings the stamina in the changes up to date, and the official
    // gets it from there, since Now still returns the older figure.
    Recover(post, changes);
    MOfficialData official = Now(post);
    official.stamina = ChangeOf(post, changes).stamina;
    int32_t cost = MetaOfficial::Get(post)->unitCost;
    if (official.heroId.value_or("").empty()) throw Refusal("Nobody holds this office");
    if (official.stamina.value_or(0) < cost)
      throw Refusal("All work here is done for now: time brings new vigour");
    MOfficialData& change = ChangeOf(post, changes);
    change.stamina = *official.stamina - cost;
    // Recovery begins with the first point that is missing.
    if (official.stamina == official.staminaLimit) change.lastRecoverTime = Engine::Time().UtcMilliseconds();
    world.onWork(cost, changes);
    // One row for all posts together: five deeds bring 1, 2, 1, 1 and 3 times as much. With deeds
    // at 4 the result is 3, and the next deed starts over with 1.
    constexpr int32_t luck[] = {1, 2, 1, 1, 3};
    return luck[deeds++ % std::size(luck)];
  }

  void Appoint(const CgOfficialAppoint& request, PlayerData& changes) const {
    const auto& heroes = world.player.heroModule;
    const MetaOfficial* post = MetaOfficial::Get(request.officialId);
    if (!post || !heroes || !heroes->heroMap || !heroes->heroMap->datas.Contains(request.heroId))
      throw Refusal("You have no such hero");
    // A hero leaves his old office before the new entry is written. So a trainer who is appointed
    // as trainer again is first struck out and then put back.
    for (const auto& [id, official] : Part(Part(world.player.officialModule).officialMap).datas)
      if (official && official->heroId == request.heroId) {
        // The hall appoints nobody to any other post: his would stay vacant.
        if (id < Training || id > Levy) throw Refusal("This hero is needed in another office");
        ChangeOf(id, changes).heroId = "";
      }
    MOfficialData& change = ChangeOf(post->id, changes);
    change.id = post->id;
    change.heroId = request.heroId;
    // An office that has a limit already keeps its stamina and its time, so a change of heroes
    // brings no new vigour. Otherwise it starts full.
    if (Now(post->id).staminaLimit) return;
    change.stamina = change.staminaLimit = post->maxDaily;
    change.lastRecoverTime = Engine::Time().UtcMilliseconds();
  }

  // The client asks for whoever trains soldiers. The others are told when it looks into the hall.
  void RecoverOthers(PlayerData& changes) const {
    for (const auto& [post, official] : Part(Part(world.player.officialModule).officialMap).datas)
      if (official && post != Training && official->stamina.value_or(0) < official->staminaLimit.value_or(0))
        Recover(post, changes);
  }
  // Counts from world.player and overwrites the changes. A second call in the same request adds
  // nothing twice, but a call after Work would undo the cost of the deed.
  void Recover(int32_t post, PlayerData& changes) const {
    constexpr int32_t faster = 11005;
    const MOfficialData official = Now(post);
    int64_t since = official.lastRecoverTime.value_or(0), now = Engine::Time().UtcMilliseconds();
    // The time for one point, from a setting in seconds. With a setting of 60 and a property of
    // 0.5 it is 60000 / 1.5 = 40000.
    double milliseconds = 1000 * MetaSetting::Inst()->staminaGenerateSpeed / (Property(faster) + 1);
    auto points = static_cast<int64_t>(static_cast<double>(now - since) / milliseconds);
    int64_t stamina = official.stamina.value_or(0), limit = official.staminaLimit.value_or(0);
    MOfficialData& change = ChangeOf(post, changes);
    change.id = post;
    // Where nobody was ever appointed the limit is 0, and so is the stamina, however long the
    // time.
    change.stamina = static_cast<int32_t>(std::min(stamina + points, limit));
    // The time moves on by whole points, so that the rest counts at the next call. At 40000 a
    // point, 100 seconds give 2 points: the time moves by 80 seconds, and 20 remain.
    change.lastRecoverTime = since + static_cast<int64_t>(static_cast<double>(points) * milliseconds);
  }

  // As if so much time had passed since his last deed. Hourglasses that are left then go back.
  void Rest(int32_t post, const MetaItem& hourglass, int32_t count, PlayerData& changes) const {
    // Fills in the stamina to which the next line takes a reference, and counts the points that
    // time has brought before any hourglass is turned.
    Recover(post, changes);
    int32_t& stamina = *ChangeOf(post, changes).stamina;
    const int32_t missing = Now(post).staminaLimit.value_or(0) - stamina;
    if (missing <= 0) throw Refusal("Your official is well rested");
    const int32_t perPoint = std::max(1, MetaSetting::Inst()->staminaGenerateSpeed);
    // Seconds of the hourglass by seconds for a point. One that is too short, or has no readable
    // number, still brings a point, which also keeps the division below from meeting a zero.
    const int64_t points = std::max<int64_t>(1, Engine::ParseInt64(hourglass.param1).value_or(0) / perPoint);
    // Rounded up: with 10 missing and 4 points from each, (10 + 3) / 4 = 3 are turned. Of 5
    // hourglasses 2 go back, and the stamina grows by 10, not by 12.
    const auto turned = static_cast<int32_t>(std::min<int64_t>(count, (missing + points - 1) / points));
    if (turned < count) world.Give(hourglass.id, count - turned, changes);
    stamina += static_cast<int32_t>(std::min<int64_t>(missing, turned * points));
  }

  // The levy: all cities and lands of the player yield gold, as long as there is room for it

  double Output() const { return (world.taxes[*world.player.id] + YieldOf(world).gold) / 1000; }
  // Stores nothing: the sum follows from totalMoney, the seconds since lastTime and the present
  // output. Whoever pays it out must reset both fields.
  int64_t Gathered() const {
    constexpr int32_t storage = 10016;
    const auto& city = world.player.cityModule;
    int64_t then = city ? city->totalMoney.value_or(0) : 0, now = Engine::Time().UtcMilliseconds();
    double seconds = static_cast<double>(now - (city ? city->lastTime.value_or(now) : now)) / 1000;
    // levyLimit is in seconds of output. With 2.5 gold a second, a levyLimit of 3600 and a
    // property of 0.2 there is room for 10800.
    double limit = Output() * MetaSetting::Inst()->levyLimit * (Property(storage) + 1);
    // With that room, 10000 and another 600 seconds would make 11500 and are cut to 10800. A sum
    // that is above the limit already, say 12000 after the output fell, is kept.
    return std::max(then,
                    static_cast<int64_t>(std::min(static_cast<double>(then) + seconds * Output(), limit)));
  }

  // Soldiers

  template <class Map>
  static int32_t CountIn(const std::shared_ptr<Map>& soldiers, int32_t id) {
    auto held = soldiers ? soldiers->datas.Get(id) : nullptr;
    return held ? held->count.value_or(0) : 0;
  }
  // The changes get the new total, not the increase, so a second call for the same kind in one
  // request would start from the old count. The sum is made in 64 bits and stops at the largest
  // count that fits.
  void AddSoldiers(int32_t id, int64_t count, PlayerData& changes) const {
    int64_t sum = CountIn(world.player.soldierModule->soldierMap, id) + count;
    Part(Part(changes.soldierModule).soldierMap)
        .datas.Set(id, Schema::New(MSoldierData{.soldierId = id,
                                                .count = static_cast<int32_t>(std::min<int64_t>(
                                                    sum, std::numeric_limits<int32_t>::max()))}));
  }

  int32_t Train(const CgSoldierTrain& request, PlayerData& changes) {
    const MetaSoldier* kind = MetaSoldier::Get(request.soldierId);
    // Asked before Work, so that a refusal here costs no stamina.
    if (!kind || kind->buildingLvLimit > world.player.buildingModule->mainBuilding->level.value_or(0))
      throw Refusal("Your city can't train them yet");
    int32_t luck = Work(Training, changes);
    world.Pay(CURRENCY_DOLLAR, static_cast<int64_t>(kind->needResource1.b), changes);
    // Luck multiplies the soldiers but not the price: where 50 are trained at once, a luck of 3
    // brings 150.
    AddSoldiers(kind->id, int64_t{TrainedAtOnce(*kind, properties)} * luck, changes);
    return luck;
  }

  int32_t Cure(const CgSoldierCure& request, PlayerData& changes) {
    const MetaSoldier* kind = MetaSoldier::Get(request.soldierId);
    int32_t wounded = CountIn(world.player.soldierModule->woundedSoldierMap, request.soldierId);
    if (!kind || wounded < 1) throw Refusal("None of them is wounded");
    int32_t luck = Work(Treatment, changes);
    // The price depends neither on luck nor on how many are wounded.
    world.Pay(CURRENCY_DOLLAR, HealingPrice(*kind, properties), changes);
    auto healed =
        static_cast<int32_t>(std::min<int64_t>(wounded, int64_t{HealedAtOnce(*kind, properties)} * luck));
    auto& change = Part(Part(changes.soldierModule).woundedSoldierMap);
    // With 70 wounded and 50 healed at once, a luck of 1 leaves 20. A luck of 2 heals all 70, and
    // the kind is then struck from the list instead of staying with a count of 0.
    if (healed == wounded) {
      change.delList.push_back(kind->id);
    } else {
      change.datas.Set(kind->id, Schema::New(MSoldierData{.soldierId = kind->id, .count = wounded - healed}));
    }
    AddSoldiers(kind->id, healed, changes);
    return luck;
  }

  // Heroes

  // Somebody whom the player doesn't know yet comes in, every third time only a gift, as when all are here: one that
  // is worth what the call has cost.
  // To a lord whom nobody serves, and who has spent his diamonds, the first one comes for nothing.
  GcRecruit Recruit(PlayerData& changes) {
    const MOfficialData official = Now(Recruiting);
    const bool isFirst = Part(Part(world.player.heroModule).heroMap).datas.Empty();
    const int32_t price = MetaSetting::Inst()->recruitCost;
    // The count becomes 1 below, so that a lord without heroes doesn't meet the gift of the third
    // call.
    if (isFirst) recruits = 0;
    const bool isRested = !official.heroId.value_or("").empty() &&
                          official.stamina.value_or(0) >= MetaOfficial::Get(Recruiting)->unitCost;
    if (isRested) {
      Work(Recruiting, changes);
    } else if (!isFirst || world.Amount(CURRENCY_GIVE_GOLD) >= price) {
      world.Pay(CURRENCY_GIVE_GOLD, price, changes);
    }
    const MetaHero* comer = ++recruits % 3 ? NewHero() : nullptr;
    auto reward = Schema::New<GcRecruit::RecruitReward>();
    if (comer) {
      reward->type = 1;
      // The kind is enough to tell heroes apart, since NewHero returns none that the player has.
      reward->heroId = "recruit " + Engine::ToText(comer->id);
      auto hero = Schema::New(MHeroData{.id = reward->heroId, .metaId = comer->id, .level = 1, .star = 1});
      CompleteHero(*hero);
      Part(Part(changes.heroModule).heroMap).datas.Set(reward->heroId, hero);
    } else {
      struct Gift {
        int32_t item, count;
      };
      static constexpr Gift small[] = {{1001, 2}, {2011, 2}, {1040101, 2}},
                            large[] = {{1002, 5}, {2012, 4}, {1040102, 2}};
      // Both lists need the same length, for the index is taken from the size of the small one.
      const Gift* gifts = isRested ? small : large;
      // At every third call the remainder of recruits alone would be 0. Adding recruits / 3 moves
      // it on: 3, 6 and 9 lead to 1, 2 and 0.
      const Gift& gift = gifts[(recruits + recruits / 3) % std::size(small)];
      *reward = {.type = 3, .amount = gift.count, .itemId = gift.item};
      world.Give(reward->itemId, reward->amount, changes);
    }
    return GcRecruit{.rewards = {reward}};
  }
  const MetaHero* NewHero() const {
    // The first free one in the table's order. Null, when none is left, makes Recruit give a gift.
    for (const MetaHero& row : MetaHero::GetAll()) {
      const auto& heroes = Part(Part(world.player.heroModule).heroMap).datas;
      if (!row.isMonster && std::ranges::none_of(heroes, [&](const auto& hero) {
            return hero.value && hero.value->metaId == row.id;
          }))
        return &row;
    }
    return nullptr;
  }

 private:
  World& world;
  const PropertyById properties = [this](int32_t id) { return Property(id); };
  size_t deeds = 0, recruits = 0;
};

}  // namespace

void AddOfficialRules(World& world) {
  // The rules below share this object, and with it the row of luck, and keep it alive.
  auto officials = std::make_shared<Officials>(world);
  world.Rule<CgOfficialAppoint>([officials](const CgOfficialAppoint& request, PlayerData& changes) {
    officials->Appoint(request, changes);
    return GcOfficialAppoint{};
  });
  world.Rule<CgRecoverStamina>([officials](const CgRecoverStamina& request, PlayerData& changes) {
    officials->Recover(request.officialId, changes);
    return GcRecoverStamina{.officialId = request.officialId};
  });
  world.Rule<CgLevyAppraise>([officials](const CgLevyAppraise&, PlayerData& changes) {
    officials->RecoverOthers(changes);
    return GcLevyAppraise{.currentMoney = officials->Gathered(), .perSecOutput = officials->Output()};
  });
  world.Rule<CgLevy>([officials, &world](const CgLevy&, PlayerData& changes) {
    int64_t gathered = officials->Gathered();
    int32_t luck = officials->Work(Levy, changes);
    // A negative price is a gain. The sum is capped before it is multiplied, so that the product
    // stays within 64 bits.
    world.Pay(CURRENCY_DOLLAR, -std::min(gathered, std::numeric_limits<int64_t>::max() / luck) * luck,
              changes);
    // Both start anew together: with the old lastTime, the seconds already paid for would count
    // again.
    Part(changes.cityModule).totalMoney = 0;
    changes.cityModule->lastTime = Engine::Time().UtcMilliseconds();
    return GcLevy{.critTimes = luck};
  });
  world.Rule<CgSoldierTrain>([officials](const CgSoldierTrain& request, PlayerData& changes) {
    return GcSoldierTrain{.critTimes = officials->Train(request, changes)};
  });
  world.Rule<CgSoldierCure>([officials](const CgSoldierCure& request, PlayerData& changes) {
    return GcSoldierCure{.critTimes = officials->Cure(request, changes)};
  });
  using Function = MetaItem::ItemFunctionTypeEnum;
  // Hourglasses for training and for treatment differ in their function, which is the key here,
  // and each kind refreshes its own post.
  for (auto [function, post] :
       {std::pair(Function::SpeedUp_Train, Training), {Function::SpeedUp_Cure, Treatment}})
    world.uses[static_cast<int32_t>(function)] = [officials, post](const MetaItem& item, int32_t count,
                                                                   PlayerData& changes) {
      officials->Rest(post, item, count, changes);
    };
  world.Rule<CgRecruit>(
      [officials](const CgRecruit&, PlayerData& changes) { return officials->Recruit(changes); });
}

}  // namespace StandIns
