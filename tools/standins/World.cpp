/*
 * Holds the people and the map of a small game world and answers requests out of them. Take makes
 * whoever asks the current person, lets a rule write its effects into a separate record of
 * changes, merges that into his state and returns it with the reply. The current person lives in
 * `player` and his slot in `people` is stale meanwhile, so every walk over the people has to treat
 * him apart. Messages are translated for each receiver, and postponed actions are dropped once the
 * world is gone.
 */
#include "tools/standins/World.h"

#include <algorithm>
#include <limits>

#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "model/ModelsExtend.h"
#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"
#include "tools/standins/Manner.h"
#include "tools/standins/Script.h"
#include "tools/standins/Words.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using Engine::Json;
using HotFix_Project::GameCurrencyEnum;

namespace {

constexpr int32_t mainBag = 1;

// Without the file the terrain is empty, and GroundAt then finds nothing anywhere.
std::vector<uint8_t> ReadTerrain() {
  const char* path = "Res/WorldMap/Terrain";
  if (!Engine::Resources::Exists(path)) return {};
  const auto* terrain = Engine::Resources::Load<Engine::TextAsset>(path);
  return {terrain->bytes.begin(), terrain->bytes.end()};
}

// Pay looks these texts up among the words before it fills in the number, since only whole texts
// are found there.
const char* WhatIsMissing(GameCurrencyEnum currency) {
  switch (currency) {
    case GameCurrencyEnum::CURRENCY_DOLLAR:
      return "You need {0} more gold. A levy in the hall brings some, and so does every land you win.";
    case GameCurrencyEnum::CURRENCY_GIVE_GOLD:
      return "You need {0} more diamonds. Some letters and chests hold a few.";
    case GameCurrencyEnum::CURRENCY_STAMINA:
      return "You need {0} more stamina. A point comes back each half minute, and bread brings some at once.";
    case GameCurrencyEnum::CURRENCY_ALLIANCE_CON:
      return "You need {0} more contribution. Marches and work in the hall earn some.";
    default:
      return "You can't afford this";
  }
}

// Everybody on the map knows an army by its id. One that is away keeps the id by which it is awaited.
void NameArmies(MPlayerData& neighbour) {
  if (!neighbour.armyModule || !neighbour.armyModule->armyMap) return;
  auto& armies = neighbour.armyModule->armyMap->datas;
  const std::string whose = Engine::Format(" of {0}", {neighbour.id.value_or(0)});
  // The ids are the keys of the map, so it is emptied first and filled anew from its old content.
  for (const auto& [id, army] : std::exchange(armies, {})) {
    // Army "1" of neighbour 7 becomes "1 of 7". The check of the ending keeps a second call, as
    // for a world read again, from adding it twice.
    const bool isNamed = id.ends_with(whose) || army->state.value_or(0) != 0;
    army->id = isNamed ? id : id + whose;
    armies.Set(*army->id, army);
  }
}

std::shared_ptr<MPlayerData> PersonIn(const Json& json) {
  auto person = Schema::New(Schema::FromJson<MPlayerData>(json));
  ModelsExtend::CompleteMaps(person.get(), MPlayerData::schema);
  return person;
}

}  // namespace

World::World(GameServer& server, const Json& world)
    : beginning(world),
      outcomes(*this,
               [this](double seconds, std::function<void()> action) {
                 // `server` and `here` are declared after `outcomes`, so nothing may be scheduled
                 // through this before all members are made. The seconds are not scaled by `pace`,
                 // unlike those of Later.
                 this->server.Later(seconds, WhileHere(std::move(action)));
               }),
      server(server),
      terrain(ReadTerrain()) {
  // Has to come first, as the sum of an older world is filed under the player's id just below.
  ReadPeople();
  for (const Json& account : world["accounts"].Items()) accounts.push_back(account.AsInt64());
  for (const Json& day : world["days"].Items()) days.push_back(day.AsInt64());
  taxes[player.id.value_or(0)] = world["taxes"].AsDouble();  // an older world has one sum
  for (const auto& [id, sum] : world["taxes"].Members())
    taxes[Engine::ParseInt64(id).value_or(0)] = sum.AsDouble();
  outcomes.Read(world["coming"]);
  for (const auto& [id, report] : world["battles"].Members()) battles[id] = report.Write();
  for (const Json& message : world["map"].Items()) map.push_back(MessageIn(message, Schema::Files::messages));
  // Now() writes "people", so a world without them starts from its first file.
  const bool beginsWilfully = IsWilful() && !world.Has("people");
  if (beginsWilfully) AddRowsOfANewerGame(*this);
  AddWorldRules(*this);
  if (beginsWilfully) TellOfCitiesLast(*this);
}

// Those of a world that has gone on are as they were; else the neighbours have what the player has, and what is said of
// them.
void World::ReadPeople() {
  const bool hasGoneOn = beginning.Has("people");
  for (const Json& person : beginning["people"].Items()) people.push_back(PersonIn(person));
  if (!hasGoneOn) people.push_back(PersonIn(beginning["player"]));
  // Person 0 is the current one from the start, so his slot is moved from at once.
  player = std::move(*people.at(0));
  for (size_t neighbour = 1; neighbour < people.size(); neighbour++) NameArmies(*people[neighbour]);
  if (hasGoneOn) return;
  for (const Json& neighbour : beginning["neighbours"].Items()) {
    // The way through JSON makes a deep copy; otherwise the neighbour would share records with the
    // player, and a change to one would reach both.
    people.push_back(Schema::New<PlayerData>(Schema::FromJson<PlayerData>(Schema::ToJson(player))));
    auto own = Schema::FromJson<PlayerData>(neighbour);
    ModelsExtend::SyncDiff(*people.back(), own);
    people.back()->id = own.id;
    NameArmies(*people.back());
  }
}

Json World::Now() const {
  std::vector<Json> persons, messages;
  for (size_t person = 0; person < people.size(); person++)
    persons.push_back(Schema::ToJson(person == current ? player : *people[person]));
  for (const IMessage& message : map) messages.push_back(AsJson(message));
  Json reports = Json::Object(), sums = Json::Object();
  for (const auto& [id, report] : battles) reports.Set(id, Json::Parse(report));
  for (const auto& [id, sum] : taxes) sums.Set(Engine::ToText(id), sum);
  // What nothing below replaces is passed on as the file had it. The features write last, so their
  // part wins over one of the same name.
  Json world = beginning;
  world.Set("people", Json::Array(persons));
  world.Set("accounts", Json::Array({accounts.begin(), accounts.end()}));
  world.Set("days", Json::Array({days.begin(), days.end()}));
  world.Set("battles", reports);
  world.Set("map", Json::Array(messages));
  world.Set("taxes", sums);
  world.Set("coming", outcomes.Now());
  for (const auto& [name, write] : parts) world.Set(name, write());
  return Without(world, &Json::IsNull);
}

bool World::IsWilful() const { return server.manner == GameServer::Manner::Wilful; }

void World::Become(size_t person) {
  if (person == current) return;
  // The one who leaves goes back into his slot before the next is taken out. From person 0 to 2,
  // `player` moves to slot 0, and then slot 2 moves into `player`.
  people[current] = std::make_shared<PlayerData>(std::move(player));
  player = std::move(*people[person]);
  current = person;
}

size_t World::PersonOf(const std::string& sessionId) const {
  auto known = sessions.find(sessionId);
  // A session that has not logged in counts as person 0, both for what it asks and for what is
  // pushed to it.
  return known == sessions.end() ? 0 : known->second;
}

bool World::LogIn(int64_t account) {
  // An unknown account gets the index just past the last one, which is the next free person: with
  // two accounts the third plays person 2. When there is no such person it is refused before
  // anything has changed.
  size_t person = static_cast<size_t>(std::ranges::find(accounts, account) - accounts.begin());
  if (person == people.size()) throw Refusal("This world is full");
  const bool isNew = person == accounts.size();
  if (isNew) accounts.push_back(account);
  // One device at a time.
  std::erase_if(sessions, [&](const auto& other) {
    // Another session of the same person is told to close and then forgotten. The session that
    // asks is spared, so it can log in twice.
    const bool isSame = other.second == person && other.first != server.Asking();
    if (isSame) server.Push(GcClose{}, [&](const std::string& id) { return id == other.first; });
    return isSame;
  });
  sessions[server.Asking()] = person;
  // The renewals below take no argument, so he has to be the current person before they run.
  Become(person);
  // In milliseconds, so a day changes at midnight UTC: 86399999 is still day 0, 86400000 is day 1.
  constexpr int64_t day = 24 * 3600 * 1000;
  const int64_t today = Engine::Time().UtcMilliseconds() / day;
  // Whoever has no day yet gets today, so a first login sets off no renewal.
  days.resize(accounts.size(), today);
  if (std::exchange(days[person], today) != today)
    for (const auto& renew : onNewDay) renew();
  return isNew;
}

std::vector<int64_t> World::Played() const {
  std::vector<int64_t> ids;
  // The account at an index plays the person at the same index.
  for (size_t person = 0; person < accounts.size(); person++)
    ids.push_back((person == current ? player.id : people[person]->id).value_or(0));
  return ids;
}

bool World::IsPlayed(int64_t id) const { return std::ranges::count(Played(), id) > 0; }

void World::As(int64_t id, const std::function<void()>& action) {
  // Each call keeps its own former person, so an action may call As again.
  const size_t before = current;
  for (size_t person = 0; person < people.size(); person++) {
    if ((person == before ? player.id : people[person]->id) != id) continue;
    Become(person);
    action();
    Become(before);
    // Only the first person with this id acts, and the change is reported once the former one is
    // back.
    return onChange();
  }
}

void World::ForThoseWhoSee(Engine::Vector2Int tile, const std::function<void()>& action) {
  // As brings the asking person back each time, so his id can be read after this. The action must
  // not erase from `looksAt`, which is being walked over below.
  action();
  const int64_t asking = player.id.value_or(0);
  for (const auto& [id, looked] : looksAt)
    if (id != asking && IsNear(tile, looked)) As(id, action);
}

// Its server may outlive it, and lead another one.
std::function<void()> World::WhileHere(std::function<void()> action) const {
  // The action may hold a pointer to the world. Only the world owns `here`, so the weak pointer
  // expires with it and the action is skipped.
  return [isThere = std::weak_ptr(here), action = std::move(action)] {
    if (!isThere.expired()) action();
  };
}

void World::Later(double seconds, std::function<void()> action) {
  // With a pace of 0.5, ten seconds take five. The id is kept from now, because somebody else may
  // be current when the time has come.
  server.Later(seconds * pace,
               WhileHere([this, id = player.id.value_or(0), action = std::move(action)] { As(id, action); }));
}

void World::GoOn() {
  server.Run([this] { outcomes.GoOn(); });
}

void World::Push(const IMessage& message) {
  // What changes a record tells its zeros.
  const bool isWhole =
      !message.Is<NotifyDiff>() && message.Description()->name.find("Update") == std::string_view::npos;
  PushTo([this](size_t person) { return person == current; },
         IsWilful() && isWhole ? WithoutZeros(message) : message);
  if (auto told = message.As<GcCityEnterEyeshot>();
      told && told->city->country && told->city->ownerType.value_or(0) != 0)
    Push(NewsOf(*told->city));
}

// Unlike Push, this leaves the zeros in for a wilful server too.
void World::PushToAll(const IMessage& message) {
  PushTo([](size_t) { return true; }, message);
}

void World::PushToAlliance(const std::string& id, const IMessage& message) {
  PushTo(
      [&](size_t person) {
        // Needs a playerInfo for every person, also for those whom no account plays.
        return (person == current ? player : *people[person]).playerInfo->allianceId == id;
      },
      message);
}

void World::PushTo(const std::function<bool(size_t)>& isFor, const IMessage& message) {
  // Translated anew for each person, as each may have another language. For someone without a
  // session the message finds no receiver.
  for (size_t person = 0; person < people.size(); person++)
    if (isFor(person))
      server.Push(Translated(message, WordsOf(person)),
                  [&](const std::string& sessionId) { return PersonOf(sessionId) == person; });
}

const Json& World::WordsOf(size_t person) const {
  auto language = languages.find(person);
  return words[language == languages.end() ? "" : language->second];
}

std::string World::InWords(const std::string& text) const {
  const Json& own = WordsOf(current);
  return own.Has(text) ? own[text].AsText() : text;
}

void World::Remember(const PlayerData& changes) {
  // The state takes over parts of what it is given.
  auto own = Schema::FromJson<PlayerData>(Schema::ToJson(changes));
  ModelsExtend::SyncDiff(player, own);
}

void World::Tell(const std::function<void(PlayerData&)>& change) {
  // The change applies to whoever is current when this runs. It is merged before the maps are
  // completed, so that they are made from his new state.
  server.Run([&] {
    auto changes = Schema::New<PlayerData>();
    change(*changes);
    Remember(*changes);
    if (IsWilful()) TellWholeMaps(*changes, player);
    Push(NotifyDiff{.playerDiffData = changes});
  });
}

GameServer::Reply World::Take(const std::function<IMessage(PlayerData&)>& rule) {
  // Rules write here and not into `player`, so a refusal leaves his state as it was. What a rule
  // has pushed or changed in the map by then stays, so it should refuse before that.
  auto changes = Schema::New<PlayerData>();
  Become(PersonOf(server.Asking()));
  try {
    IMessage reply = rule(*changes);
    Remember(*changes);
    onChange();
    if (IsWilful()) {
      TellWholeMaps(*changes, player);
      if (reply) reply = WithoutZeros(reply);
    }
    // Comes after Remember, so the state keeps its English texts and only the answer is
    // translated.
    if (const Json& own = WordsOf(current); own.Count() > 0) {
      reply = Translated(reply, own);
      changes = Translated(changes, own).As<PlayerData>();
    }
    return {reply, changes};
  } catch (const Refusal& refusal) {
    return {BizReqError{.code = 1, .desc = InWords(refusal.what())}};
  }
}

MSceneCityData* World::Home() const {
  // The city belongs to the message in the map, so a change through this pointer is also what the
  // next one to enter is told.
  for (const IMessage& message : map)
    if (auto told = message.As<GcCityEnterEyeshot>();
        told && told->city->ownerId == player.id && !told->city->subCity.value_or(false))
      return told->city.get();
  return nullptr;
}

int64_t World::Amount(GameCurrencyEnum currency) const {
  const auto& module = player.currencyModule;
  return module && module->currencyMap ? module->currencyMap->datas.Get(static_cast<int32_t>(currency)) : 0;
}

void World::Pay(GameCurrencyEnum currency, int64_t amount, PlayerData& changes) const {
  auto& amounts = Part(Part(changes.currencyModule).currencyMap).datas;
  // The changes hold new totals, not differences. With 100 coins, paying 30 and then 50 in one
  // rule sets 70 first and then goes on from 70 to 20; starting from the player's state would lose
  // the first payment.
  const int64_t* changed = amounts.Find(static_cast<int32_t>(currency));  // by what else happens with it
  const int64_t have = changed ? *changed : Amount(currency);
  if (amount > have) throw Refusal(Engine::Format(InWords(WhatIsMissing(currency)), {amount - have}));
  constexpr int64_t most = std::numeric_limits<int64_t>::max();
  // A gain that would pass the largest number stops there. The comparison adds the negative amount
  // to the largest number, so it can't overflow itself.
  int64_t left = amount < 0 && have > most + amount ? most : have - amount;
  amounts.Set(static_cast<int32_t>(currency), left);
  // Gains of stamina come with a negative amount and don't count as work.
  if (currency == GameCurrencyEnum::CURRENCY_STAMINA && amount > 0)
    onWork(static_cast<int32_t>(amount), changes);
}

// The stack that so many more go to, or come from. A new piece lies by itself, and what comes back in the same answer
// lies where it was.
static std::shared_ptr<MBagItemData> StackOf(int32_t item, int32_t count, bool isPiece,
                                             const MBagData::DMapItems* held,
                                             const MBagData::DMapItems& changed) {
  // Only a piece that is added needs a place of its own; one that is taken out is looked for among
  // those held.
  const bool isNewPiece = isPiece && count > 0;
  const std::string name = "item" + Engine::ToText(item);
  auto stack = Schema::New(MBagItemData{.id = name, .metaId = item, .count = 0, .bagType = mainBag});
  auto isTaken = [&](const std::string& id) {
    return changed.datas.Find(id) || (held && held->datas.Find(id));
  };
  // When "item7" is taken, the next pieces are "item7.2" and "item7.3". Ids given earlier in the
  // same answer count as taken too.
  for (int32_t other = 2; isNewPiece && isTaken(*stack->id); other++)
    stack->id = name + "." + Engine::ToText(other);
  if (held && !isNewPiece)
    for (const auto& [id, one] : held->datas) {
      // A stack used up earlier in this answer is still among those held. It has nothing more to
      // take, but can be filled again from zero under its old id. Of several that fit, the last
      // one found is used.
      const bool isSpent = std::ranges::count(changed.delList, id) > 0;
      if (!one || one->metaId != item || (isSpent && count < 0)) continue;
      stack->id = id;
      stack->count = isSpent ? 0 : one->count;
    }
  // Two in one answer
  if (const auto* before = changed.datas.Find(*stack->id)) stack->count = (*before)->count;
  return stack;
}

void World::Give(int32_t item, int32_t count, PlayerData& changes) const {
  constexpr int32_t manyPieces = 20;  // which make a stack after all
  const auto* row = Game::Meta::MetaItem::Get(item);
  // Five swords that don't stack become five calls with one each and get five ids, while 21 go
  // into one stack. The wider type keeps the smallest int32_t from overflowing in abs.
  const bool isPiece = row && row->maxStack == 1 && std::abs(int64_t{count}) <= manyPieces;
  if (isPiece && std::abs(count) > 1) {
    for (int32_t left = std::abs(count); left > 0; left--) Give(item, count > 0 ? 1 : -1, changes);
    return;
  }
  const auto& bags = player.bagModule;
  const auto* bag = bags && bags->bags ? bags->bags->datas.Find(mainBag) : nullptr;
  auto& changedBag = Part(Part(changes.bagModule).bags).datas[mainBag];
  if (!changedBag) changedBag = Schema::New(MBagData{.bagType = mainBag});
  auto& changed = Part(changedBag->items);
  auto stack = StackOf(item, count, isPiece, bag && *bag ? (*bag)->items.get() : nullptr, changed);
  int64_t left = int64_t{*stack->count} + count;
  // Also reached when he holds none, since StackOf then begins with a count of 0.
  if (left < 0) throw Refusal("You have too few of these");
  stack->count = static_cast<int32_t>(std::min<int64_t>(left, std::numeric_limits<int32_t>::max()));
  // The id leaves both lists before it enters one, so the client is not told to delete and to set
  // the same stack. Of three held, taking three puts the id into `delList`; two more in the same
  // answer take it out again and set a count of 2.
  changed.datas.Remove(*stack->id);
  std::erase(changed.delList, *stack->id);
  if (left == 0) return changed.delList.push_back(*stack->id);
  changed.datas.Set(*stack->id, stack);
}

// "302|1": what the reward 302 says, once
void World::Open(const Game::Meta::MetaItem& chest, int32_t count, PlayerData& changes) const {
  // Reward opens chests by calling this, so a chest within a chest is opened as well. That ends as
  // long as no chest holds itself.
  for (MRewardData thing : ThingsIn(Engine::ParseInt32(Engine::Split(chest.param1, "|")[0]).value_or(0))) {
    // Three chests with 200 each give 600; a product too large for an int32_t is capped.
    thing.amount = Engine::SaturateToInt32(static_cast<double>(*thing.amount) * count);
    Reward(thing, changes);
  }
}

void World::Reward(const MRewardData& reward, PlayerData& changes) const {
  const int32_t code = reward.code.value_or(0), amount = reward.amount.value_or(0);
  switch (static_cast<HotFix_Project::RewardTypeEnum>(reward.type.value_or(0))) {
    case HotFix_Project::RewardTypeEnum::REWARD_RESOURCE:
      // A negative payment is a gain, so the cap in Pay holds for rewards too.
      return Pay(static_cast<GameCurrencyEnum>(code), -amount, changes);
    case HotFix_Project::RewardTypeEnum::REWARD_ITEM:
      if (const auto* item = Game::Meta::MetaItem::Get(code);
          item && item->IsFunctionMatch(Game::Meta::MetaItem::ItemFunctionTypeEnum::TreasureBox))
        return Open(*item, amount, changes);
      return Give(code, amount, changes);
    default:
      return;  // nobody sends heroes and soldiers by post
  }
}

std::vector<MRewardData> World::ThingsIn(int32_t rewardId) {
  std::vector<MRewardData> things;
  const auto* row = Game::Meta::MetaReward::Get(rewardId);
  // The columns belong together by index, so types and counts have to be at least as many as
  // items. An unknown reward gives an empty list.
  for (size_t i = 0; row && i < row->item.size(); i++)
    things.push_back(
        {.type = static_cast<int32_t>(row->type[i]), .code = row->item[i], .amount = row->count[i]});
  return things;
}

const Game::Meta::MetaResource* World::GroundAt(int32_t x, int32_t y) const {
  constexpr int32_t side = 1500, land = 5;
  // Two bytes for each tile, one column of y after the other: tile (2, 3) lies at 2 * (2 * 1500 +
  // 3) = 6006.
  const auto place = static_cast<size_t>(2 * (x * side + y));
  if (std::min(x, y) < 0 || std::max(x, y) >= side || place + 1 >= terrain.size()) return nullptr;
  // The low byte comes first. The lowest four bits tell the kind and the rest is the row: 37 is
  // kind 5, which is land, and row 2.
  const int32_t found = terrain[place] | terrain[place + 1] << 8;
  return (found & 15) == land ? Game::Meta::MetaResource::Get(found >> 4) : nullptr;
}

// Called from the constructor when people, map and outcomes have been read, so a feature can look
// at them while it sets up its rules.
void AddWorldRules(World& world) {
  AddSessionRules(world);
  AddProfileRules(world);
  AddBattleRules(world);
  AddChatRules(world);
  AddCityRules(world);
  AddGuideRules(world);
  AddMapRules(world);
  AddMailRules(world);
  AddOfficialRules(world);
  AddHeroRules(world);
  AddBagRules(world);
  AddArmyRules(world);
  AddAllianceRules(world);
}

}  // namespace StandIns
