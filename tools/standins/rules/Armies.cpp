// Armies are formed, march for an order and come home. Those at home are still counted with the soldiers in
// the city; an army that leaves takes its men with it.
#include <algorithm>
#include <cmath>

#include "config/CityTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/OfflineTables.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "schema/RecordJson.h"
#include "schema/messages/armies.h"
#include "schema/messages/battle.h"
#include "schema/messages/lands.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Game::Meta;
using Engine::Json;
using PlayerData = World::PlayerData;

namespace {

enum State : int32_t { AtHome, Going, Returning, Camping = 7 };
enum Order : int32_t { Attack = 1, Camp, Event, Despoil, Gather = 9 };
struct Tile {
  int32_t x = 0, y = 0;
};

// An army's life runs in a circle: SetOut takes its men out of the city, March writes down a Way
// and waits for its end, End hands over to Arrive or Finish, GoHome starts the way back and
// ComeHome returns the men. The army's own record tells its state, while marches tells where it is
// between two places. A camping army has a state but no Way, so it stays until SetOut, Return or
// Choose moves it.
class Armies {
 public:
  explicit Armies(World& world) : world(world) {
    // Ways survive in the saved world, with the number of the outcome they wait for, so a march
    // taken up again can still be called off by EndAfter.
    for (const auto& [id, way] : world.beginning["marches"].Members()) marches[id] = WayIn(way);
    world.parts["marches"] = [this] {
      Json ways = Json::Object();
      for (const auto& [id, way] : marches) ways.Set(id, AsJson(way));
      return ways;
    };
    // The detail is the army's id, just as EndAfter hands it to Await.
    world.outcomes.kinds["march"] = [this](const Json& id) { End(id.AsText()); };
    world.outcomes.kinds["stamina"] = [this](const Json& details) {
      Recover(details["most"].AsInt(), details["since"].AsInt64());
    };
    // The wait for stamina renews itself in Recover. It is begun here only if none is coming, or
    // each entry would add another chain and the points would come back too fast.
    world.onEnter.emplace_back([this] {
      ShowThoseOnTheWay();
      ShowThoseWhoStay();
      if (!this->world.outcomes.IsComing("stamina")) AwaitRecovery(MetaDemo_Setting::Inst()->initialEnergy);
    });
    using Function = MetaItem::ItemFunctionTypeEnum;
    // The item names no army, so OnTheWay picks one and the item then does the same as the
    // request. With no army going out, OnTheWay refuses.
    world.uses[static_cast<int32_t>(Function::Army_SpeedUp)] =
        [this](const MetaItem&, int32_t, PlayerData& changes) { SpeedUp({.armyId = OnTheWay()}, changes); };
    world.uses[static_cast<int32_t>(Function::Army_Recall)] =
        [this](const MetaItem&, int32_t, PlayerData& changes) { Return({.armyId = OnTheWay()}, changes); };
  }

  // The id is made of hero and player, so creating an army with the same hero again speaks of the
  // same army and not of a second one.
  IMessage Create(const CgArmyCreate& request, PlayerData& changes) {
    std::string id = Engine::Format("army of {0} of {1}", {request.heroId, *world.player.id});
    MArmyData& army = ChangeOf(id, changes);
    army.heroMetaId = Hero(request.heroId).metaId;
    army.heroId = request.heroId;
    army.state = AtHome;
    Part(army.soldiers);
    // An army may be formed without an official: a number that is not in the table gives no post,
    // and the rest goes on.
    if (MetaOfficial::Get(request.officialId))
      Part(Part(changes.officialModule).officialMap)
          .datas.Set(request.officialId, Schema::New(MOfficialData{.id = request.officialId,
                                                                   .heroId = request.heroId,
                                                                   .stamina = 100,
                                                                   .staminaLimit = 100,
                                                                   .enable = true}));
    return GcArmyCreate{.armyId = id, .officerId = request.officialId, .heroId = request.heroId};
  }

  // The counts asked for are totals, not additions. This works because men of an army at home are
  // still counted in the city, so each total is measured against the city's number. Once the army
  // is away its men are no longer in that number, hence the refusal.
  IMessage Edit(const CgArmyEdit& request, PlayerData& changes) {
    const MArmyData& army = Find(request.armyId);
    if (army.state.value_or(0) != AtHome) throw Refusal("This army is away");
    MArmyData& changed = ChangeOf(request.armyId, changes);
    // The old leader is still read from the player's record here, while the new one is written to
    // the changes.
    if (const auto& posts = world.player.officialModule; posts && posts->officialMap)
      for (const auto& [post, official] : posts->officialMap->datas)
        if (official && official->heroId == army.heroId &&
            IsMarshal(post))  // the new leader has the post, too
          Part(Part(Part(changes.officialModule).officialMap).datas[post]).heroId = request.heroId;
    changed.heroId = request.heroId;
    changed.heroMetaId = Hero(request.heroId).metaId;
    // All kinds the army has are first marked for removal, and those asked for are then taken off
    // that list. With 50 of kind 1 and 30 of kind 2, a request for 40 of kind 1 and 10 of kind 3
    // leaves kind 2 in delList and sets 1 to 40 and 3 to 10.
    auto& soldiers = Part(changed.soldiers);
    if (army.soldiers)
      for (const auto& [kind, count] : army.soldiers->datas) soldiers.delList.push_back(kind);
    for (const auto& [kind, count] : request.soldier) {
      if (count < 0 || count > InCity(kind)) throw Refusal("There are not so many in the city");
      // A count of zero leaves the kind in delList, so it is removed and not kept as an empty
      // entry.
      if (count == 0) continue;
      std::erase(soldiers.delList, kind);
      soldiers.datas.Set(kind, count);
    }
    return GcArmyEdit{.armyId = request.armyId};
  }

  // An army can set out from home or straight from a camp. The refusals written out here come
  // before stamina is paid, so an order turned down by them costs nothing.
  IMessage SetOut(const CgArmySetout& request, PlayerData& changes) {
    const MArmyData& army = Find(request.armyId);
    int32_t state = army.state.value_or(0);
    if (state != AtHome && state != Camping) throw Refusal("This army is on its way already");
    if (Men(army) < 1) throw Refusal("This army has no soldiers");
    // Either of the two says what is to be done there.
    const int32_t order = request.targetType ? request.targetType : request.setoutType;
    const Tile target{request.x, request.y};
    // The wall is the city's tile and the eight around it. An event standing there may still be
    // attacked.
    if (order == Attack && IsWithinWall(target) && !EventAt(target))
      throw Refusal("A city can't be taken by force");
    world.Pay(HotFix_Project::GameCurrencyEnum::CURRENCY_STAMINA, MetaSetting::Inst()->groundEnergyCost,
              changes);
    // A camping army's men left the city when it first set out; taking them again would count them
    // twice. Its power at the start is fixed at the same moment and kept for later marches.
    if (state == AtHome) {
      MoveMen(army, -1, changes);
      ChangeOf(request.armyId, changes).initPower = ArmyPower(world, army);
    }
    // The place must be read before Leave, which clears the land's armyId by which PlaceOf finds a
    // camp.
    const Tile from = PlaceOf(army);
    Leave(army, changes);
    March(request.armyId, Going, from, target, {.end = Way::End::Arrives, .order = order, .place = target},
          changes);
    return GcArmySetout{.armyId = request.armyId};
  }

  // Works for an army going, camping or already returning. One that is going turns round where it
  // is: sent from 0,0 to 6,0 and called back after 2 seconds, it starts from 2,0. March replaces
  // the old way and calls off its end.
  IMessage Return(const CgArmyReturn& request, PlayerData& changes) {
    const MArmyData& army = Find(request.armyId);
    if (army.state.value_or(0) == AtHome) throw Refusal("This army is at home");
    // During a fight the state is still Going, so only the Way tells that the battle has been
    // decided and its result is yet to be carried out.
    if (const auto march = marches.find(request.armyId);
        march != marches.end() && march->second.end == Way::End::HasFought)
      throw Refusal("This army is in the middle of a fight");
    Tile place = PlaceOf(army);
    Leave(army, changes);
    GoHome(request.armyId, place, changes);
    return GcArmyReturn{};
  }

  // Nothing in the player's record changes, for speed belongs to the Way alone. Each use doubles
  // the present speed, so a second one on the same way makes it four times the first.
  IMessage SpeedUp(const CgArmySpeedUp& request, PlayerData&) {
    constexpr float speedUp = 2;  // as the drum says
    auto march = marches.find(request.armyId);
    if (march == marches.end()) throw Refusal("This army stands still");
    Find(request.armyId);  // it may be another lord's
    Way& way = march->second;
    // The order matters: NowOf needs the old start, time and speed. With the speed doubled first,
    // the tiles already behind the army would be counted twice. After 4 seconds of a way of 10
    // tiles at speed 1, the new start is tile 4, and the 6 left take 3 seconds at speed 2.
    way.shown = NowOf(way);
    way.began = Engine::Time().UtcMilliseconds();
    way.shown.speed = speedUp * *way.shown.speed;
    Show({*way.shown.startX, *way.shown.startY},
         GcSceneArmyUpdateEyeshot{.armyId = request.armyId, .speed = *way.shown.speed, .speedUp = speedUp});
    EndAfter(request.armyId, LengthOf(way.shown) / *way.shown.speed);
    return GcArmySpeedUp{.armyId = request.armyId};
  }

  // What was met there is over, and the army comes home.
  IMessage Choose(const CgEventSelect& request, PlayerData& changes) {
    IMessage answer = StandIns::Choose(world, request, changes);
    const auto& module = world.player.armyModule;
    const auto* army = module && module->armyMap ? module->armyMap->datas.Find(request.armyId) : nullptr;
    if (!army || !*army || (*army)->state.value_or(0) != Camping) return answer;
    // The event has to go before Return is called. Leave takes an event that is still on the map
    // as a question left unanswered and gives up the land; with the event gone the player keeps
    // it.
    RemoveEvent((*army)->eventId.value_or(""));
    constexpr int32_t hermit = 3, sharedBread = 1;
    if (request.eventId == hermit && request.selectId == sharedBread) MarkTreasure();
    Return({.armyId = request.armyId}, changes);
    return answer;
  }

 private:
  // What marches cost the lord comes back with time, also while the server rests.
  void AwaitRecovery(int32_t most) {
    world.outcomes.Await(secondsPerPoint, "stamina",
                         Json::Object({{"most", most}, {"since", Engine::Time().UtcMilliseconds()}}));
  }
  // Points are counted from the time that has really passed, so a long rest of the server is made
  // up for at once: 100 seconds give 100 / 30 = 3 points. An early wake still gives 1, and the sum
  // never goes above what is missing to the most. A negative price is a gain. When nothing is
  // missing the wait starts afresh all the same.
  void Recover(int32_t most, int64_t since) {
    constexpr auto stamina = HotFix_Project::GameCurrencyEnum::CURRENCY_STAMINA;
    const int64_t seconds = (Engine::Time().UtcMilliseconds() - since) / 1000,
                  points =
                      std::min(std::max<int64_t>(seconds / secondsPerPoint, 1), most - world.Amount(stamina));
    if (points > 0) world.Tell([&](PlayerData& changes) { world.Pay(stamina, -points, changes); });
    AwaitRecovery(most);
  }

  // Both the length of one wait and the divisor in Recover, so one wait is worth one point.
  static constexpr int32_t secondsPerPoint = 30;
  static constexpr float speed = 1;  // tiles a second
  // A march and what follows it. Position is never stored as such: it comes from the start,
  // destination and speed in shown together with began, so whoever changes one of them must set
  // the others to match, as SpeedUp does.
  struct Way {
    // What End has to do when the wait is over. The numbers are written to the saved world, so a
    // new order of these names would change the meaning of ways already saved.
    enum class End : int32_t { Arrives, HasFought, IsHome };
    End end = End::Arrives;
    int32_t order = 0;
    Tile place;     // where the order is carried out
    // Filled in by Arrive and read only when end is HasFought.
    Battle battle;  // that has been fought there
    MSceneArmyData shown;
    int64_t began = 0;    // in milliseconds since 1970
    int64_t outcome = 0;  // its number in the world
  };
  // Of the battle only isWon and spoils are kept, which is all that End still needs from it. WayIn
  // reads the same keys, so the two must change together.
  static Json AsJson(const Way& way) {
    return Json::Object({{"end", static_cast<int32_t>(way.end)},
                         {"order", way.order},
                         {"x", way.place.x},
                         {"y", way.place.y},
                         {"isWon", way.battle.isWon},
                         {"spoils", way.battle.spoils},
                         {"shown", Schema::ToJson(way.shown)},
                         {"began", way.began},
                         {"outcome", way.outcome}});
  }
  static Way WayIn(const Json& json) {
    return {.end = static_cast<Way::End>(json["end"].AsInt()),
            .order = json["order"].AsInt(),
            .place = {json["x"].AsInt(), json["y"].AsInt()},
            .battle = {.isWon = json["isWon"].AsBool(), .spoils = json["spoils"].AsInt()},
            .shown = Schema::FromJson<MSceneArmyData>(json["shown"]),
            .began = json["began"].AsInt64(),
            .outcome = json["outcome"].AsInt64()};
  }

  // What there is

  const MArmyData& Find(const std::string& id) const {
    const auto& module = world.player.armyModule;
    const auto* army = module && module->armyMap ? module->armyMap->datas.Find(id) : nullptr;
    if (!army || !*army) throw Refusal("You have no such army");
    return **army;
  }
  const MHeroData& Hero(const std::string& id) const {
    const auto& module = world.player.heroModule;
    const auto* hero = module && module->heroMap ? module->heroMap->datas.Find(id) : nullptr;
    if (!hero || !*hero) throw Refusal("You have no such hero");
    return **hero;
  }
  // Steps of one request share one record per army: the power SetOut writes here is found again by
  // March. The id is filled in when the record is first made.
  static MArmyData& ChangeOf(const std::string& id, PlayerData& changes) {
    auto& army = Part(Part(changes.armyModule).armyMap).datas[id];
    if (!army) army = Schema::New(MArmyData{.id = id});
    return *army;
  }
  static bool IsMarshal(int32_t post) {
    constexpr int32_t expedition = 99;
    const MetaOfficial* row = MetaOfficial::Get(post);
    return row && row->mainType == expedition;
  }
  static int64_t Men(const MArmyData& army) {
    int64_t men = 0;
    if (army.soldiers)
      for (const auto& [kind, count] : army.soldiers->datas) men += count;
    return men;
  }
  int32_t InCity(int32_t kind) const {
    const auto& module = world.player.soldierModule;
    auto held = module && module->soldierMap ? module->soldierMap->datas.Get(kind) : nullptr;
    return held ? held->count.value_or(0) : 0;
  }
  // Sets the new total of each kind, not the difference: with 100 in the city, an army of 30
  // leaves 70 and brings it back to 100. The sum is made in 64 bits before it is cut to the range,
  // so it can't overflow. InCity reads the player's record and not the changes, so two calls on
  // the same changes would not add up.
  void MoveMen(const MArmyData& army, int32_t sign, PlayerData& changes) const {
    if (!army.soldiers) return;
    for (const auto& [kind, count] : army.soldiers->datas) {
      int64_t left = std::clamp<int64_t>(InCity(kind) + int64_t{sign} * count, 0, INT32_MAX);
      Part(Part(changes.soldierModule).soldierMap)
          .datas.Set(kind, Schema::New(MSoldierData{.soldierId = kind, .count = static_cast<int32_t>(left)}));
    }
  }
  Tile Home() const {
    const MSceneCityData* city = world.Home();
    return city ? Tile{city->x.value_or(0), city->y.value_or(0)} : Tile{};
  }
  // Points into the map itself, so writing to the result changes the world. The same holds for
  // LandAt.
  MSceneLandData* LandOf(const std::string& army) const {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcLandEnterEyeshot>(); told && told->land && told->land->armyId == army)
        return told->land.get();
    return nullptr;
  }
  MSceneLandData* LandAt(Tile place) const {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcLandEnterEyeshot>();
          told && told->land && told->land->x == place.x && told->land->y == place.y)
        return told->land.get();
    return nullptr;
  }
  // A way comes first, since an army on the march is somewhere between two places. Next comes the
  // land that names the army, then the place of the event it camps at, and last the city.
  Tile PlaceOf(const MArmyData& army) const {
    if (auto march = marches.find(*army.id); march != marches.end()) {
      const MSceneArmyData now = NowOf(march->second);
      return {*now.startX, *now.startY};
    }
    if (const MSceneLandData* land = LandOf(*army.id)) return {land->x.value_or(0), land->y.value_or(0)};
    return army.state.value_or(0) == Camping ? Tile{army.eventX.value_or(0), army.eventY.value_or(0)}
                                             : Home();
  }

  // Takes the first by id, not the nearest to its goal. The owner is compared before Find is
  // called, because marches holds other lords' armies too and Find would refuse those. Armies
  // coming home don't count.
  std::string OnTheWay() const {
    for (const auto& [id, way] : marches)
      if (way.shown.ownerId == world.player.id && Find(id).state.value_or(0) == Going) return id;
    throw Refusal("None of your armies is on its way");
  }
  const MSceneEventData* EventAt(Tile place) const {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcSceneEventEnterEyeshot>();
          told && told->event && told->event->x == place.x && told->event->y == place.y)
        return told->event.get();
    return nullptr;
  }
  void RemoveEvent(const std::string& id) const {
    MSceneEventData* event = world.Find(&GcSceneEventEnterEyeshot::event, id);
    if (!event) return;
    // The news is made before the event is taken off the map, as the pointer may not outlive its
    // message.
    const GcLeaveEyeshot news{.id = id, .type = 2, .x = event->x.value_or(0), .y = event->y.value_or(0)};
    std::erase_if(world.map, [event](const IMessage& message) {
      auto told = message.As<GcSceneEventEnterEyeshot>();
      return told && told->event.get() == event;
    });
    world.PushToAll(news);
  }

  // The old kings' gold lies on the next land that the player could take.
  void MarkTreasure() const {
    constexpr int32_t treasure = 5, letter = 1011, far = 4;
    const Tile home = Home();
    // The square around the city grows from 2 to 4 tiles each way, and the first fit ends the
    // search, so near places win. Inner tiles are looked at again in each larger square, but they
    // have failed already. If nothing fits, there is neither gold nor letter.
    for (int32_t away = 2; away <= far; away++)
      for (int32_t x = home.x - away; x <= home.x + away; x++)
        for (int32_t y = home.y - away; y <= home.y + away; y++) {
          const Tile place{x, y};
          // The tile must be free of land and event, exist on the map and touch the player's land
          // on one side.
          if (LandAt(place) || EventAt(place) || !world.GroundAt(x, y) || !IsBesideOwn(place)) continue;
          const GcSceneEventEnterEyeshot news{
              .event = Schema::New(MSceneEventData{
                  .id = Engine::Format("gold at {0},{1}", {x, y}), .x = x, .y = y, .metaId = treasure})};
          world.map.push_back(news);
          world.Push(news);
          return SendLetter(world, {.content = "The bread was good, and I keep my word. Where the old kings "
                                               "hid their gold a chest stands now, right beside your lands.",
                                    .type = 1,
                                    .subType = 101,
                                    .metaId = letter});
        }
  }
  // Tiles that touch only at a corner are not beside each other here.
  bool IsBesideOwn(Tile place) const {
    for (const Tile& step : {Tile{1, 0}, Tile{-1, 0}, Tile{0, 1}, Tile{0, -1}}) {
      const MSceneLandData* land = LandAt({place.x + step.x, place.y + step.y});
      if (land && land->ownerId == world.player.id) return true;
    }
    return false;
  }

  // On the way

  // Nobody stands there any more, and what he met there is left behind: who still waits for a word has his land back.
  void Leave(const MArmyData& army, PlayerData& changes) const {
    if (MSceneLandData* land = LandOf(*army.id)) {
      land->armyId = "";
      ShowChange(*land);
      // An event still on the map means that no choice was made. GiveUp takes the land off the
      // map, so land must not be used after this line.
      if (world.Find(&GcSceneEventEnterEyeshot::event, army.eventId.value_or(""))) GiveUp(*land);
    }
    if (army.eventId.value_or("").empty()) return;
    MArmyData& changed = ChangeOf(*army.id, changes);
    changed.eventId = "";
    changed.eventMetaId = 0;
  }

  // Replaces whatever way the army had. The state goes into the changes, while the Way counts at
  // once.
  void March(const std::string& id, State state, Tile from, Tile to, Way way, PlayerData& changes) {
    const MArmyData& army = Find(id);
    MArmyData& changed = ChangeOf(id, changes);
    changed.state = state;
    way.shown = FigureOf(army, state, from, to);
    // The power may have been set a moment ago in the same changes, where FigureOf, reading the
    // stored army, can't see it.
    if (changed.initPower) way.shown.initPower = changed.initPower;
    way.began = Engine::Time().UtcMilliseconds();
    // The number of the old outcome is carried over before the entry is overwritten; without it
    // EndAfter could not call off the former end. An army without a way gets 0 from the fresh
    // entry.
    way.outcome = marches[id].outcome;
    marches[id] = way;
    double seconds = 0;
    // ShowMarch gives the length of the way in seconds, the same for whoever watches, so it may be
    // set more than once.
    world.ForThoseWhoSee({from.x, from.y}, [&] { seconds = ShowMarch(world, way.shown); });
    EndAfter(id, seconds);
  }
  MSceneArmyData FigureOf(const MArmyData& army, int32_t state, Tile from, Tile to) const {
    MSceneArmyData figure{.id = army.id,
                          .ownerType = 1,
                          .ownerId = world.player.id,
                          .startX = from.x,
                          .startY = from.y,
                          .destX = to.x,
                          .destY = to.y,
                          .heroId = army.heroId,
                          .heroMetaId = army.heroMetaId,
                          .state = state,
                          .speed = speed,
                          .initPower = army.initPower};
    if (army.soldiers) Part(figure.soldiers).datas = army.soldiers->datas;
    return figure;
  }
  // As the crow flies: 3 tiles across and 4 down are 5 tiles, or 5 seconds at speed 1.
  static double LengthOf(const MSceneArmyData& way) {
    return std::hypot(*way.destX - *way.startX, *way.destY - *way.startY);
  }
  // As if the army set out where it has come to meanwhile.
  static MSceneArmyData NowOf(const Way& way) {
    MSceneArmyData army = way.shown;
    const double gone =
        static_cast<double>(Engine::Time().UtcMilliseconds() - way.began) / 1000 * *army.speed;
    // The divisor is at least 1, so a way that ends where it starts does not divide by zero, and
    // the share stays at 1 once the time is over. From 0,0 to 6,8 are 10 tiles; after 5 seconds at
    // speed 1 the share is 0.5 and the army is at 3,4. Fractions are cut off towards the start.
    const double share = std::clamp(gone / std::max(LengthOf(army), 1.0), 0.0, 1.0);
    army.startX = *army.startX + static_cast<int32_t>(share * (*army.destX - *army.startX));
    army.startY = *army.startY + static_cast<int32_t>(share * (*army.destY - *army.startY));
    return army;
  }
  // Other lords' armies are shown as well. An own one is left out when the player's record no
  // longer has it.
  void ShowThoseOnTheWay() const {
    const auto& module = world.player.armyModule;
    for (const auto& [id, way] : marches) {
      const bool isOwn = way.shown.ownerId == world.player.id;
      if (isOwn && (!module || !module->armyMap || !module->armyMap->datas.Contains(id))) continue;
      MSceneArmyData army = NowOf(way);
      if (world.IsWilful()) {  // the whole way, and where on it the army is
        // The exchange puts the first start back into the route and hands the present place to x
        // and y in one step.
        army.x = std::exchange(army.startX, way.shown.startX);
        army.y = std::exchange(army.startY, way.shown.startY);
      }
      ShowMarch(world, army);
    }
  }
  // Start and destination are the same tile, so the figure appears there and the way has no
  // length.
  void ShowThoseWhoStay() const {
    const auto& module = world.player.armyModule;
    if (!module || !module->armyMap) return;
    for (const auto& [id, army] : module->armyMap->datas)
      if (army && army->state.value_or(0) == Camping)
        ShowMarch(world, FigureOf(*army, Camping, PlaceOf(*army), PlaceOf(*army)));
  }
  // The end that was meant no longer counts.
  void EndAfter(const std::string& id, double seconds) {
    // The entry must exist already, or at() throws; March and Arrive store it before they call
    // this.
    Way& way = marches.at(id);
    // If the earlier wait were left in place, it would come due later and end the new way too
    // soon.
    world.outcomes.CallOff(way.outcome);
    way.outcome = world.outcomes.Await(seconds, "march", id);
  }
  // The entry is taken out first, so Arrive or Finish can store a new way under the same id, while
  // the extracted node keeps the old one readable until the end. An army without a way is passed
  // over.
  void End(const std::string& id) {
    const auto march = marches.extract(id);
    if (march.empty()) return;
    const Way& way = march.mapped();
    try {
      if (way.end == Way::End::IsHome) return ComeHome(id);
      if (way.end == Way::End::Arrives) return Arrive(id, way);
      if (way.battle.isWon) TakeSpoils(world, way.battle.spoils, way.place.x, way.place.y);
      Finish(id, way.order, way.place, way.battle.isWon);
    } catch (const Refusal&) {
      // The army is gone meanwhile.
    }
  }

  // Decides between camp, talk, fight and an end without fight. The Way is taken as a copy because
  // a fight changes it and puts it back.
  void Arrive(const std::string& id, Way way) {
    const auto [order, place] = std::pair(way.order, way.place);
    if (order == Camp) return MakeCamp(id, place);
    using Kind = MetaNodeEvent::EventTypeEnum;
    const MSceneEventData* event = EventAt(place);
    const MetaNodeEvent* kind = event ? MetaNodeEvent::Get(event->metaId.value_or(0)) : nullptr;
    // Such an event comes before every order but Camp, so even an attack ends in a talk.
    if (kind && kind->EventType() == Kind::Event_Special) return Meet(id, *event);
    const bool isFound = kind && kind->EventType() == Kind::Event_Reward;
    const bool storms = order == Despoil && IsWithinWall(place);  // for what lies in a castle
    // A reward is picked up without a fight. Attack fights even where no event stands, Event only
    // if one with a row in the table is there, and Despoil only within a wall. An Event order to
    // an empty tile therefore just sends the army home.
    const bool fights = !isFound && (order == Attack || storms || (order == Event && kind));
    if (!fights) return Finish(id, order, place, isFound);
    way.battle = Fight(world, Find(id), place.x, place.y);
    way.end = Way::End::HasFought;
    // End has taken the way out, so it is stored again for a second round: when the fight has been
    // watched, End finds HasFought and goes on to Finish.
    marches[id] = way;
    constexpr double fightTime = 2.4;  // in which those who watch see it
    EndAfter(id, fightTime);
  }
  // isTaken is true for a battle won or a reward found. In either case the army turns round at
  // once; only the land stays.
  void Finish(const std::string& id, int32_t order, Tile place, bool isTaken) {
    if (isTaken) {
      const MSceneEventData* event = EventAt(place);
      const MetaNodeEvent* kind = event ? MetaNodeEvent::Get(event->metaId.value_or(0)) : nullptr;
      // For this kind param1 is the number of the spoils; text that is no number counts as 0.
      if (kind && kind->EventType() == MetaNodeEvent::EventTypeEnum::Event_Reward)
        TakeSpoils(world, Engine::ParseInt32(kind->param1).value_or(0), place.x, place.y);
      if (event) RemoveEvent(std::string(event->id.value_or("")));
      Conquer(place);
    }
    world.Tell([&](PlayerData& changes) {
      // A negative price pays out one coin a man, so 120 men bring 120. They are counted now, not
      // when the army set out.
      if (order == Despoil || order == Gather)
        world.Pay(HotFix_Project::GameCurrencyEnum::CURRENCY_DOLLAR, -Men(Find(id)), changes);
      GoHome(id, place, changes);
    });
  }
  // The land bears the army's id from now on, which is how LandOf and PlaceOf find the camp. No
  // new wait is begun.
  void MakeCamp(const std::string& id, Tile place) {
    if (MSceneLandData* land = LandAt(place)) {
      land->armyId = id;
      Show(place, GcLandEnterEyeshot{.land = Schema::New(*land)});
    }
    world.Tell([&](PlayerData& changes) { ChangeOf(id, changes).state = Camping; });
  }
  // Somebody waits there for a word: the army stays until the player has chosen.
  void Meet(const std::string& id, const MSceneEventData& event) {
    const Tile place{event.x.value_or(0), event.y.value_or(0)};
    // The land must be the player's before the camp is made: on a tile nobody held, this puts the
    // land there that MakeCamp then marks with the army.
    Conquer(place);
    world.Tell([&](PlayerData& changes) {
      MArmyData& army = ChangeOf(id, changes);
      army.eventId = event.id;
      army.eventMetaId = event.metaId;
      army.eventX = place.x;
      army.eventY = place.y;
    });
    MakeCamp(id, place);
  }
  // The land is the player's from now on. What lies within a wall holds out with its city.
  void Conquer(Tile place) const {
    MSceneLandData* held = LandAt(place);
    if (held && (held->ownerId == world.player.id || IsWithinWall(place))) return;
    const MSceneCityData* home = world.Home();
    MSceneLandData land{.id = held ? held->id : Engine::Format("land {0},{1}", {place.x, place.y}),
                        .ownerId = world.player.id,
                        .cityId = home ? home->id : "",
                        .type = 1,
                        .x = place.x,
                        .y = place.y,
                        .allianceId = world.player.playerInfo->allianceId};
    if (held) {
      // The loser's number has to be read before the record is overwritten with the new owner's.
      // The overwriting also clears armyId, so no army is stationed there afterwards.
      const int64_t loser = held->ownerId.value_or(0);
      Forget(*held->id);
      *held = land;
      world.As(loser, [&] { world.Push(GcLandRemove{.landId = *land.id}); });
    } else {
      world.map.push_back(GcLandEnterEyeshot{.land = Schema::New(land)});
    }
    const auto* ground = world.GroundAt(place.x, place.y);
    // The player's own list counts tiles from another origin than the map, hence the shift by
    // tilesOfTheServer in both directions.
    auto own = Schema::New(MPlayerLandData{.id = land.id,
                                           .playerId = world.player.id,
                                           .x = place.x + tilesOfTheServer,
                                           .y = place.y + tilesOfTheServer,
                                           .metaId = ground ? ground->id : 0,
                                           .cityId = land.cityId});
    OwnLands().push_back(own);
    world.Push(GcLandAddOrUpdate{.land = own});
    // Land that was on the map already needs only an update; new land has to be announced whole.
    if (held) return ShowChange(land);
    Show(place, GcLandEnterEyeshot{.land = Schema::New(land)});
  }
  // True for any city on the map, the player's own too. A city at 10,10 covers 9 to 11 both ways.
  bool IsWithinWall(Tile place) const {
    return std::ranges::any_of(world.map, [place](const IMessage& message) {
      auto told = message.As<GcCityEnterEyeshot>();
      return told && std::abs(*told->city->x - place.x) <= 1 && std::abs(*told->city->y - place.y) <= 1;
    });
  }
  // A list is known by the owner of its first entry, so a list must hold the land of one player
  // only. An empty one belongs to nobody, and a new one is added instead; Conquer fills it right
  // away.
  std::vector<std::shared_ptr<MPlayerLandData>>& OwnLands() const {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcLandInfo>();
          told && !told->landList.empty() && told->landList[0]->playerId == world.player.id)
        return told->landList;
    world.map.push_back(GcLandInfo{});
    return world.map.back().As<GcLandInfo>()->landList;
  }
  void Forget(const std::string& land) const {
    for (const IMessage& message : world.map)
      if (auto told = message.As<GcLandInfo>())
        std::erase_if(told->landList, [&](const auto& own) { return own->id == land; });
  }
  void Show(Tile place, const IMessage& news) const {
    world.ForThoseWhoSee({place.x, place.y}, [&] { world.Push(news); });
  }
  void ShowChange(const MSceneLandData& land) const {
    Show({land.x.value_or(0), land.y.value_or(0)},
         GcSceneLandUpdate{.landId = land.id.value_or(""),
                           .armyId = land.armyId.value_or(""),
                           .ownerId = land.ownerId.value_or(0),
                           .cityId = land.cityId.value_or(""),
                           .allianceId = land.allianceId.value_or("")});
  }

  // The news copies id and place first, because land may be gone with the message that is erased.
  // After that only the copy is used.
  void GiveUp(const MSceneLandData& land) const {
    const GcLeaveEyeshot news{
        .id = land.id.value_or(""), .type = 1, .x = land.x.value_or(0), .y = land.y.value_or(0)};
    Forget(news.id);
    std::erase_if(world.map, [&](const IMessage& message) {
      auto told = message.As<GcLandEnterEyeshot>();
      return told && told->land->id == news.id;
    });
    world.Push(GcLandRemove{.landId = news.id});
    Show({news.x, news.y}, news);
  }

  void GoHome(const std::string& id, Tile from, PlayerData& changes) {
    March(id, Returning, from, Home(), {.end = Way::End::IsHome}, changes);
  }
  // End has removed the way already, so the army just vanishes from the map, and its men are added
  // to the city's number in the same changes as the new state.
  void ComeHome(const std::string& id) {
    Tile home = Home();
    Show(home, GcLeaveEyeshot{.id = id, .type = 4, .x = home.x, .y = home.y});
    world.Tell([&](PlayerData& changes) {
      ChangeOf(id, changes).state = AtHome;
      MoveMen(Find(id), 1, changes);
    });
  }

  World& world;
  // By army id, for all lords. It holds the armies marching or fighting; those at home or in camp
  // have no entry. Other entries may come and go while a reference to one is in use, as a map
  // leaves them in place.
  std::map<std::string, Way> marches;
};

// The type of the request is taken from the method's signature, so a new rule needs no more than
// its method and one call.
template <class Request>
void Add(World& world, const std::shared_ptr<Armies>& armies,
         IMessage (Armies::*rule)(const Request&, PlayerData&)) {
  world.Rule<Request>([armies, rule](const Request& request, PlayerData& changes) {
    return (armies.get()->*rule)(request, changes);
  });
}

}  // namespace

// Returns the seconds from start to destination, which March uses as the wait. An army without a
// present place is put at its start. The route goes out after the army, or before it if the world
// is wilful.
double ShowMarch(World& world, const MSceneArmyData& army) {
  auto shown = Schema::New(army);
  if (!shown->x) shown->x = army.startX;
  if (!shown->y) shown->y = army.startY;
  shown->startTime = Engine::Time().UtcMilliseconds();
  if (!world.IsWilful()) world.Push(GcSceneArmyEnterEyeshot{.army = shown});
  world.Push(GcSceneRouteEnterEyeshot{.route = Schema::New(MSceneRouteData{.id = "way of " + *army.id,
                                                                           .startX = army.startX,
                                                                           .startY = army.startY,
                                                                           .endX = army.destX,
                                                                           .endY = army.destY,
                                                                           .ownerId = army.ownerId,
                                                                           .armyId = army.id})});
  if (world.IsWilful()) world.Push(GcSceneArmyEnterEyeshot{.army = shown});
  return std::hypot(*army.destX - *army.startX, *army.destY - *army.startY) / army.speed.value_or(1);
}

void AddArmyRules(World& world) {
  // The constructor's handlers hold only a bare pointer to this object. The copies of the shared
  // pointer inside the rules keep it alive for as long as the rules are held.
  auto armies = std::make_shared<Armies>(world);
  Add(world, armies, &Armies::Create);
  Add(world, armies, &Armies::Edit);
  Add(world, armies, &Armies::SetOut);
  Add(world, armies, &Armies::Return);
  Add(world, armies, &Armies::SpeedUp);
  Add(world, armies, &Armies::Choose);
}

}  // namespace StandIns
