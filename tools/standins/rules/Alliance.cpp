// Alliances: the player's own, with members who act by themselves, and all others. Those of the world stand
// in its file, under "alliances", with all times in seconds from the world's beginning; "strangers" have
// none. "crowd" fills every list up to that number with copies.
#include <algorithm>
#include <limits>
#include <set>

#include "config/AllianceTables.h"
#include "config/CityTables.h"
#include "config/ItemTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceUtils.h"
#include "features/armies/SoldierGameData.h"
#include "schema/RecordJson.h"
#include "schema/messages/alliance.h"
#include "schema/messages/lands.h"
#include "schema/messages/map.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using enum HotFix_Project::GameCurrencyEnum;
using Game::Meta::MetaAllianceSetting;
using HotFix_Project::AllianceGameData;
using HotFix_Project::AllianceUtils;
using HotFix_Project::SoldierGameData;
using HotFix_Project::UnionClassAuthority;
using PlayerData = World::PlayerData;
using Member = std::shared_ptr<MAllianceMemberData>;

namespace {

// Keeps the world's alliances in one shared Alliances object and answers the alliance requests
// from it. AddAllianceRules builds it from the world's file and gives a share to the rules, which
// keep it alive. A rule mostly fetches the player's alliance through Own, which refuses whoever
// has none or lacks the right, and changes the records in place. What happens later is queued in
// world.outcomes under a kind's name and must look again whether it still applies. "The player" is
// whoever the world has at that moment: inside world.As it is somebody else.
constexpr int32_t leader = 5, mostMembers = 100;
constexpr size_t pageSize = 10;

int64_t Now() { return Engine::Time().UtcMilliseconds(); }

// Those that stand in the world's file in seconds from its beginning.
template <class Change>
void ChangeTimes(MAllianceData& alliance, Change change) {
  // A missing time is treated as 0, so afterwards these times have a value. Code further down
  // relies on that when it reads an auction's end without asking.
  for (const auto& [id, member] : Part(alliance.members).datas)
    for (auto* time :
         {&member->joinTime, &member->vitalityTime, &member->lastOnlineTime, &member->lastOfflineTime})
      *time = change(time->value_or(0));
  for (const auto& [id, reward] : Part(alliance.rewards).datas)
    reward->expireTime = change(reward->expireTime.value_or(0));
  for (const auto& [id, auction] : Part(alliance.auction).datas) {
    auction->showTime = change(auction->showTime.value_or(0));
    auction->endTime = change(auction->endTime.value_or(0));
  }
}

// Makes new records from the JSON. Together with ListOf this gives a deep copy, which is how
// AsInFile uses the pair.
template <class Record>
std::vector<std::shared_ptr<Record>> RecordsIn(const Engine::Json& list) {
  std::vector<std::shared_ptr<Record>> records;
  for (const Engine::Json& json : list.Items())
    records.push_back(Schema::New(Schema::FromJson<Record>(json)));
  return records;
}
template <class Record>
Engine::Json ListOf(const std::vector<std::shared_ptr<Record>>& records) {
  std::vector<Engine::Json> list;
  for (const auto& record : records) list.push_back(Schema::ToJson(*record));
  return Engine::Json::Array(list);
}
// Pages count from 1, and anything lower is taken for 1. Of 25 entries page 3 has the last five;
// page 4 starts at 25, the end, and is empty instead of running past it.
template <class List>
List PageOf(const List& all, int32_t page) {
  size_t first = std::min(all.size(), static_cast<size_t>(std::max(page, 1) - 1) * pageSize);
  return List(all.begin() + first, all.begin() + std::min(all.size(), first + pageSize));
}

// The constructor gives the world functions that hold this object's address, so it must stay where
// it is and live as long as the world may call them. The records are shared pointers: answers
// point at the same records that the rules change.
class Alliances {
 public:
  explicit Alliances(World& world)
      : world(world),
        all(RecordsIn<MAllianceData>(world.beginning["alliances"])),
        strangers(RecordsIn<AlliancePlayer>(world.beginning["strangers"])) {
    size_t crowd = static_cast<size_t>(world.beginning["crowd"].AsInt64());
    // The list grows while it is copied from, so later copies are copies of copies. With strangers
    // A and B and a crowd of 5, "A 2", "B 3" and then "A 2 4" are added, under the ids 5000 to
    // 5002. An empty list has nothing to copy and would keep the loop running, hence the first
    // condition.
    for (size_t i = 0; !strangers.empty() && strangers.size() < crowd; i++) {
      strangers.push_back(Schema::New(*strangers[i]));
      strangers.back()->id = 5000 + static_cast<int64_t>(i);
      strangers.back()->name += " " + Engine::ToText(i + 2);
    }
    // Before the copying below, so that the copies get finished alliances. They must not go
    // through Complete themselves, which would turn their times once more.
    for (const auto& alliance : all) Complete(*alliance, crowd);
    for (size_t i = 0; !all.empty() && all.size() < crowd; i++) {
      // Goes through JSON to get a deep copy. A plain one would share the members and the summary
      // with the original, and the new name would appear on both.
      all.push_back(Schema::New(Schema::FromJson<MAllianceData>(Schema::ToJson(*all[i]))));
      // The id stands in the alliance and in its summary; Find looks at the first, and clients are
      // shown the second.
      all.back()->simpleInfo->id = all.back()->id = "more" + Engine::ToText(i);
      all.back()->simpleInfo->name = *all[i]->simpleInfo->name + " " + Engine::ToText(i + 2);
    }
    for (const Engine::Json& reward : world.beginning["received"].Items()) received.insert(reward.AsText());
    // Under the names that the constructor reads, so that a world that was kept can begin again
    // from what these functions return.
    world.parts["alliances"] = [this] { return AsInFile(); };
    world.parts["strangers"] = [this] { return ListOf(strangers); };
    world.parts["received"] = [this] { return Engine::Json::Array({received.begin(), received.end()}); };
    world.parts["crowd"] = [] { return 0; };  // all of it stands there
    world.onNewDay.emplace_back([this] { BeginDay(); });
  }

  MAllianceData* Find(const std::string& id) const {
    for (const auto& alliance : all)
      if (alliance->id == id) return alliance.get();
    return nullptr;
  }
  // Null if the player has no alliance, and also if his id names one that has been dissolved in
  // the meantime. Code that runs later and must not throw asks here instead of Own.
  MAllianceData* Joined() const {
    const auto& info = world.player.playerInfo;
    return info ? Find(info->allianceId.value_or("")) : nullptr;
  }
  // Measures the player afresh and then adds up the alliance, so what a rule reads after this call
  // is up to date. Whoever isn't among the members yet is passed over here; Me takes him in.
  MAllianceData& Own() const {
    MAllianceData* own = Joined();
    if (!own) throw Refusal("You have no alliance");
    // Not earlier: a test's client reads the tables after its server has begun.
    if (own->settingInfo->rankPermission->datas.Empty()) SetFirstRights(*own);
    if (Member* me = own->members->datas.Find(MyId())) {
      Measure(**me);
      Count(*own);
    }
    return *own;
  }
  // For what takes a right.
  MAllianceData& Own(UnionClassAuthority right) {
    // The key is made of rank and right by the same KeyOf with which SetFirstRights stores them.
    // Me is asked for the seat, so a newcomer is a member by then.
    MAllianceData& own = Own();
    int32_t key = AllianceGameData::KeyOf(*Me().seat, static_cast<int32_t>(right));
    if (!own.settingInfo->rankPermission->datas.Get(key)) throw Refusal("Your rank doesn't allow that");
    return own;
  }
  MAllianceMemberData& Get(int64_t roleId) const {
    if (Member* member = Own().members->datas.Find(roleId)) return **member;
    throw Refusal("There is no such member");
  }
  // Of the player all know who he is and how he stands now.
  void Measure(MAllianceMemberData& me) const {
    me.name = world.player.playerInfo->name;
    me.head = world.player.playerInfo->head;
    // Added up in 64 bits and then cut to what the field holds: 3000000000 becomes 2147483647 and
    // doesn't turn negative.
    int64_t power = 0;
    if (const auto& held = world.player.soldierModule; held && held->soldierMap)
      for (const auto& [id, soldiers] : held->soldierMap->datas)
        if (soldiers) power += SoldierGameData::PowerOf(id, soldiers->count.value_or(0));
    me.power = std::min<int64_t>(power, std::numeric_limits<int32_t>::max());
    // A message with lands counts in full for the owner of its first land. The eight around the
    // castle are taken off: 11 lands make a size of 3, and 5 make 0.
    int32_t count = 0;
    for (const IMessage& message : world.map)
      if (auto lands = message.As<GcLandInfo>();
          lands && !lands->landList.empty() && lands->landList[0]->playerId == MyId())
        count += static_cast<int32_t>(lands->landList.size());
    constexpr int32_t aroundCastle = 8;
    me.landSize = std::max(count - aroundCastle, 0);
  }
  int64_t MyId() const { return world.player.id.value_or(0); }
  // The name is searched as the player reads it, after InWords. Only ASCII letters match in either
  // case, and an empty keyword finds everything.
  bool IsFound(const std::optional<std::string>& name, const std::string& keyword) const {
    return Engine::ToLowerAscii(world.InWords(name.value_or(""))).find(Engine::ToLowerAscii(keyword)) !=
           std::string::npos;
  }
  // Whoever has joined by a letter is new here.
  MAllianceMemberData& Me() {
    // His player's info names the alliance, but its list of members doesn't have him. He enters at
    // rank 1 with only his id; Get then goes through Own, which fills in his name, power and
    // lands.
    if (!Own().members->datas.Contains(MyId())) Join(Own(), {.roleId = MyId()}, 1);
    return Get(MyId());
  }

  // Replaces whatever stood under the same id, and counts at once, so that the summary has the new
  // number of members. The power and lands are those of the request, and missing ones count as 0.
  void Join(MAllianceData& alliance, const MAllianceRequestData& who, int32_t seat) {
    alliance.members->datas.Set(who.roleId.value_or(0),
                                Schema::New(MAllianceMemberData{.roleId = who.roleId,
                                                                .name = who.name,
                                                                .head = who.head,
                                                                .seat = seat,
                                                                .joinTime = Now(),
                                                                .landSize = who.landSize,
                                                                .power = who.power,
                                                                .vitality = 420,
                                                                .vitalityTime = Now(),
                                                                .lastOnlineTime = Now()}));
    Count(alliance);
  }
  // Measured and counted here, since Join knows only the id and has counted him with no power. Own
  // can't do it yet: the alliance's id goes into the changes first, and Own looks for it in the
  // player's info.
  void JoinMyself(MAllianceData& alliance, int32_t seat, PlayerData& changes) {
    Join(alliance, {.roleId = MyId()}, seat);
    Measure(**alliance.members->datas.Find(MyId()));
    Count(alliance);
    Part(changes.playerInfo).allianceId = *alliance.id;
    ShowFund(alliance.simpleInfo->gold.value_or(0), changes);
    ShowOnHisCastle(*alliance.id, alliance.simpleInfo->aliasName.value_or(""));
  }
  // Undoes for the player what JoinMyself shows him: the alliance, the fund in his purse and the
  // name on his castle. The list of members is the business of Leave.
  void Free(PlayerData& changes) {
    Part(changes.playerInfo).allianceId = "";
    ShowFund(0, changes);
    ShowOnHisCastle("", "");
  }
  // Each member's purse has it, too.
  static void ShowFund(int64_t gold, PlayerData& changes) {
    Part(Part(changes.currencyModule).currencyMap)
        .datas.Set(static_cast<int32_t>(CURRENCY_ALLIANCE_FUND), gold);
  }
  // The castle on the map has its own copy of the alliance's id and alias, so both are written
  // there, too. Those who can see the place are sent the city anew; a player without a castle
  // needs nothing.
  void ShowOnHisCastle(const std::string& alliance, const std::string& alias) {
    MSceneCityData* home = world.Home();
    if (!home) return;
    home->allianceId = alliance;
    home->allianceAliasName = alias;
    world.ForThoseWhoSee({*home->x, *home->y},
                         [&] { world.Push(GcCityEnterEyeshot{.city = Schema::New(MSceneCityData(*home))}); });
  }
  // Who stays has a leader.
  void Leave(MAllianceData& alliance, int64_t roleId) {
    // The alliance may be gone when this returns: with the last member it is erased from the list.
    // Callers must not touch their reference to it afterwards.
    alliance.members->datas.Remove(roleId);
    MAllianceMemberData* next = nullptr;
    for (const auto& [id, member] : alliance.members->datas)
      if (!next || member->seat > next->seat) next = member.get();
    if (!next) {
      std::erase_if(all, [&](const auto& other) { return other.get() == &alliance; });
      return;
    }
    next->seat = leader;
    Count(alliance);
  }
  // Works the summary out anew from the members, so it may be called as often as one likes. It is
  // needed after a change of members, seats, power or lands, or the lists would show old sums and
  // an old leader.
  static void Count(MAllianceData& alliance) {
    MAllianceSimpleInfoData& info = *alliance.simpleInfo;
    info.id = *alliance.id;
    info.curMember = static_cast<int32_t>(alliance.members->datas.Count());
    info.power = 0;
    int64_t lands = 0;
    for (const auto& [id, member] : alliance.members->datas) {
      lands += member->landSize.value_or(0);
      *info.power += member->power.value_or(0);
      if (member->seat == leader) info.leaderName = member->name;
      if (member->seat == leader) info.leaderId = id;
    }
    info.landSize = static_cast<int32_t>(std::min<int64_t>(lands, std::numeric_limits<int32_t>::max()));
  }
  // Gives an alliance from the file, or one just founded, the parts that the rest reaches into
  // without asking. It may be done only once for each, because it turns seconds into clock times.
  void Complete(MAllianceData& alliance, size_t crowd = 0) {
    Part(Part(alliance.settingInfo).rankPermission);
    auto& titles = Part(alliance.settingInfo->rankNames).datas;
    if (titles.Empty())
      titles = {{1, "Recruit"}, {2, "Veteran"}, {3, "Officer"}, {4, "Marshal"}, {5, "Leader"}};
    auto& members = Part(alliance.members).datas;
    // The originals are set aside, because the map grows in the loop below. Three members and a
    // crowd of 7 give ids 1000 to 1003: the first three copies are called "... 2", the fourth
    // begins the next round with "... 3".
    std::vector<Member> first;
    for (const auto& [id, member] : members) first.push_back(member);
    for (size_t i = 0; !first.empty() && members.Count() < crowd; i++) {
      Member copy = Schema::New(*first[i % first.size()]);
      copy->roleId = 1000 + static_cast<int64_t>(i);
      // A copied leader becomes 4, since an alliance has one leader and Count would take the last
      // that it meets.
      copy->seat = std::min(*copy->seat, leader - 1);
      copy->name = *copy->name + " " + Engine::ToText(i / first.size() + 2);
      members.Set(*copy->roleId, copy);
    }
    // From seconds to clock milliseconds: 60 becomes a minute from now, and -3600 an hour ago.
    ChangeTimes(alliance, [](int64_t seconds) { return Now() + 1000 * seconds; });
    // Called only so that these parts exist, even if the file doesn't have them.
    Part(alliance.requestMembers);
    Part(alliance.detailInfo);
    // At least 20, so that a founded alliance, which brings no limit, isn't full from the start.
    Part(alliance.simpleInfo).maxMember =
        std::max(Part(alliance.simpleInfo).maxMember.value_or(0), mostMembers / 5);
    Count(alliance);
  }

  GcAllianceEnter Entered() {
    MAllianceData& own = Own();
    return {.id = *own.id,
            .simpleInfo = own.simpleInfo,
            .rank = *Me().seat,
            .permission = own.settingInfo->rankPermission->datas};
  }

  // Strangers, and whoever plays without an alliance.
  std::vector<std::shared_ptr<AlliancePlayer>> Homeless() const {
    // Copies the list but not the strangers in it, so adding players here doesn't lengthen the
    // kept one. Inside world.As, Joined and Measure speak of the player whose turn it is, and the
    // return there passes over him alone.
    auto homeless = strangers;
    for (int64_t id : world.Played())
      world.As(id, [&] {
        if (Joined()) return;
        MAllianceMemberData now;
        Measure(now);
        homeless.push_back(Schema::New(AlliancePlayer{.id = id,
                                                      .name = now.name.value_or(""),
                                                      .head = now.head.value_or(""),
                                                      .prosperity = now.landSize.value_or(0),
                                                      .power = now.power.value_or(0)}));
      });
    return homeless;
  }

  World& world;
  std::vector<std::shared_ptr<MAllianceData>> all;
  // The order matters: whoever stands last is the next to apply.
  std::vector<std::shared_ptr<AlliancePlayer>> strangers;
  std::set<std::string> received;  // rewards

 private:
  // The chests are full again for whoever is active, and cities that nobody has got come up for auction once more.
  void BeginDay() {
    MAllianceData* own = Joined();
    if (!own) return;
    Me().boxStatus = 0;
    Me().vitality = 0;
    constexpr int64_t hours = 3 * 3600 * 1000;
    // A city whose auction ended without the player on top gets a fresh record for three hours,
    // with no price and no bidder. One that he leads is left alone, for its sale still has to find
    // it. The record is overwritten in place, so pointers to it stay good.
    for (const auto& [id, auction] : own->auction->datas)
      if (auction->endTime <= Now() && auction->roleId != MyId())
        *auction = {.id = auction->id,
                    .metaId = auction->metaId,
                    .cityName = auction->cityName,
                    .x = auction->x,
                    .y = auction->y,
                    .showTime = Now(),
                    .endTime = Now() + hours};
  }
  // Turns times back into seconds from now, the reverse of Complete: an auction that ends in 90
  // seconds is kept as 90, and has 90 left whenever the world goes on. This is done on copies,
  // since the alliances themselves are still in play. One moment serves for all times of an
  // alliance.
  Engine::Json AsInFile() const {
    auto copies = RecordsIn<MAllianceData>(ListOf(all));
    for (const auto& alliance : copies)
      ChangeTimes(*alliance, [now = Now()](int64_t time) { return (time - now) / 1000; });
    return ListOf(copies);
  }
  static void SetFirstRights(MAllianceData& alliance) {
    auto& rights = alliance.settingInfo->rankPermission->datas;
    for (const auto& row : Game::Meta::MetaAllianceRank::GetAll()) {
      const bool ranks[] = {row.rank1, row.rank2, row.rank3, row.rank4, row.rank5};
      // The row has one column for each rank, and the leader's number is also the length of that
      // array.
      for (int32_t rank = 1; rank <= leader; rank++)
        rights.Set(AllianceGameData::KeyOf(rank, row.id), ranks[rank - 1]);
    }
  }
};
using State = std::shared_ptr<Alliances>;

// Somebody looks for a new home, and asks the player's alliance.
void SendApplicant(const State& state) {
  MAllianceData* own = state->Joined();
  if (!own || state->strangers.empty()) return;
  // Taken out of the strangers, so he doesn't apply twice or show up among those without an
  // alliance. If he is turned down, he doesn't come back.
  auto applicant = state->strangers.back();
  state->strangers.pop_back();
  own->requestMembers->datas.Set(applicant->id,
                                 Schema::New(MAllianceRequestData{.roleId = applicant->id,
                                                                  .name = applicant->name,
                                                                  .head = applicant->head,
                                                                  .landSize = applicant->prosperity,
                                                                  .power = applicant->power}));
}

void AddLists(World& world, const State& state) {
  using Summaries = std::vector<std::shared_ptr<MAllianceSimpleInfoData>>;
  // Returns the live summaries of those that the given test accepts, in the order of the list.
  auto summaries = [state](auto accept) {
    Summaries found;
    if (state->Joined()) state->Own();  // as it is now
    for (const auto& alliance : state->all)
      if (accept(*alliance)) found.push_back(alliance->simpleInfo);
    return found;
  };
  world.Rule<CgAllianceList>([=](const CgAllianceList& request, PlayerData&) {
    // Sorted out before the pages are cut; otherwise a page would be short by the alliances left
    // out of it.
    Summaries shown = summaries([&](const MAllianceData& alliance) {
      return request.withNpc || !alliance.npcAlliance.value_or(false);
    });
    return GcAllianceList{.alliances = PageOf(shown, request.page)};
  });
  world.Rule<CgAllianceSearch>([=](const CgAllianceSearch& request, PlayerData&) {
    return GcAllianceSearch{.alliances = summaries([&](const MAllianceData& alliance) {
                              return state->IsFound(alliance.simpleInfo->name, request.keyword) ||
                                     state->IsFound(alliance.simpleInfo->aliasName, request.keyword);
                            })};
  });
  world.Rule<CgAllianceGetInfo>([=](const CgAllianceGetInfo& request, PlayerData&) {
    MAllianceData* alliance = state->Find(request.id);
    if (!alliance) throw Refusal("There is no such alliance");
    return GcAllianceGetInfo{.simpleInfo = alliance->simpleInfo};
  });
  world.Rule<CgAlliancePlayerList>([=](const CgAlliancePlayerList& request, PlayerData&) {
    return GcAlliancePlayerList{.players = PageOf(state->Homeless(), request.page)};
  });
  world.Rule<CgAlliancePlayerSearch>([=](const CgAlliancePlayerSearch& request, PlayerData&) {
    GcAlliancePlayerSearch found;
    for (const auto& player : state->Homeless())
      if (state->IsFound(player->name, request.keyword)) found.players.push_back(player);
    return found;
  });
}

void AddComingAndGoing(World& world, const State& state) {
  world.outcomes.kinds["applicant"] = [=](const Engine::Json&) { SendApplicant(state); };
  world.Rule<CgAllianceEnter>([=](const CgAllianceEnter&, PlayerData&) { return state->Entered(); });
  world.Rule<CgAllianceCreate>([=, &world](const CgAllianceCreate& request, PlayerData& changes) {
    // Everything that can be refused comes before the payment, so a bad name costs nothing.
    if (state->Joined()) throw Refusal("You have an alliance already");
    if (!AllianceUtils::IsName(request.name)) throw Refusal("An alliance can't be called that");
    world.Pay(CURRENCY_GIVE_GOLD, MetaAllianceSetting::Inst()->createConsume, changes);
    // Two or more usable initials make the short name, so "Iron Wolf Guard" gives "IWG" if those
    // letters are allowed. Otherwise the letters of the name itself are tried in turn. One that
    // IsAliasName refuses is left out, which also keeps the result within the length it permits.
    std::string aliasName, initials;
    for (const std::string& word : Engine::Split(request.name, " ", true))
      if (AllianceUtils::IsAliasName(word.substr(0, 1))) initials += word[0];
    for (const char letter : initials.size() > 1 ? initials : request.name)
      if (AllianceUtils::IsAliasName(aliasName + letter)) aliasName += letter;
    if (aliasName.empty()) aliasName = "NEW";  // of Chinese signs and a blank
    auto founded = Schema::New(MAllianceData{.id = "founded" + Engine::ToText(Now())});
    founded->simpleInfo = Schema::New(MAllianceSimpleInfoData{.name = request.name,
                                                              .aliasName = aliasName,
                                                              .banner = "banner1",
                                                              .language = request.language,
                                                              .createTime = Now(),
                                                              .declaration = request.declaration,
                                                              .badge = "badge1"});
    // In this order: Complete makes the members and settings that JoinMyself writes to, and the
    // alliance must be in the list before anything can find it by its id.
    state->Complete(*founded);
    state->all.push_back(founded);
    state->JoinMyself(*founded, leader, changes);
    world.outcomes.Await(8, "applicant");
    return GcAllianceCreate{.id = *founded->id, .simpleInfo = founded->simpleInfo};
  });

  // Those who don't take everybody take their time, but they do take him; and who stays rises.
  world.Rule<CgAllianceApplyJoin>([=, &world](const CgAllianceApplyJoin& request, PlayerData& changes) {
    MAllianceData* alliance = state->Find(request.id);
    if (state->Joined()) throw Refusal("You have an alliance already");
    if (!alliance || alliance->simpleInfo->curMember >= alliance->simpleInfo->maxMember)
      throw Refusal("This alliance takes nobody");
    if (alliance->settingInfo->autoAgree.value_or(false)) {
      state->JoinMyself(*alliance, 1, changes);
      world.outcomes.Await(20, "promotion", request.id);
      return GcAllianceApplyJoin{.simpleInfo = alliance->simpleInfo};
    }
    // The empty answer tells only that the request has been sent; joining comes with "admission".
    world.outcomes.Await(6, "admission", request.id);
    return GcAllianceApplyJoin{};
  });
  // Looks at everything again, because in the meantime the player may have joined elsewhere or the
  // alliance may be gone.
  world.outcomes.kinds["admission"] = [=, &world](const Engine::Json& id) {
    MAllianceData* wanted = state->Find(id.AsText());
    if (!wanted || state->Joined()) return;
    // If a real player leads the alliance, the request goes into its list and waits for
    // CgAllianceApplyCheck. He is measured into a passing record, for he has none among the
    // members.
    if (world.IsPlayed(wanted->simpleInfo->leaderId.value_or(0))) {  // who decides for himself
      MAllianceMemberData me;
      state->Measure(me);
      wanted->requestMembers->datas.Set(state->MyId(),
                                        Schema::New(MAllianceRequestData{.roleId = state->MyId(),
                                                                         .name = me.name,
                                                                         .head = me.head,
                                                                         .landSize = me.landSize,
                                                                         .power = me.power}));
      return;
    }
    // No request is being answered now, so the changes travel as news of their own.
    world.Tell([&](PlayerData& news) { state->JoinMyself(*wanted, 1, news); });
    world.outcomes.Await(20, "promotion", id);
  };
  world.outcomes.kinds["promotion"] = [=, &world](const Engine::Json& id) {
    // The player may have left, or left and joined another, since this was queued. Only the
    // alliance that it was meant for promotes him.
    if (MAllianceData* own = state->Joined(); !own || own->id != id.AsText()) return;
    state->Me().seat = std::min(*state->Me().seat + 1, leader - 1);
    world.Push(state->Entered());
  };
  world.Rule<CgAllianceExit>([=, &world](const CgAllianceExit&, PlayerData& changes) {
    // Leave may erase the alliance, so what follows works on the player only.
    state->Leave(state->Own(UnionClassAuthority::ExitAlliance), state->MyId());
    state->Free(changes);
    return GcAllianceExit{};
  });

  world.onInvited = [=](const std::string& id, PlayerData& changes) {
    if (state->Joined()) throw Refusal("You have an alliance already");
    MAllianceData* alliance = state->Find(id);
    if (!alliance) throw Refusal("There is no such alliance");
    state->JoinMyself(*alliance, 1, changes);
  };
  // Whoever is invited asks to join a moment later.
  world.Rule<CgAllianceInviteJoin>([=, &world](const CgAllianceInviteJoin& request, PlayerData&) {
    state->Own(UnionClassAuthority::InvitationToJoin);
    if (world.IsPlayed(request.roleId)) {
      const auto& info = *state->Own().simpleInfo;
      Engine::Json alliance = Schema::ToJson(info);
      // The letter spells the language out where the summary has a number. The JSON is a copy, and
      // the alliance keeps its number.
      alliance.Set("language", AllianceUtils::LanguageName(info.language.value_or(0)));
      const std::string body =
          Engine::Json::Object({{"body", Engine::Json::Object({{"alliance", alliance}})}}).Write();
      world.As(request.roleId,
               [&] { SendLetter(world, {.type = 2, .subType = 201, .body = body, .metaId = 2001}); });
      return GcAllianceInviteJoin{};
    }
    auto invited = std::ranges::find(state->strangers, request.roleId, &AlliancePlayer::id);
    if (invited == state->strangers.end()) throw Refusal("This player has found another alliance");
    // Puts the invited one last, where SendApplicant takes from, and leaves the others in order: B
    // invited from A, B, C, D gives A, C, D, B.
    std::rotate(invited, invited + 1, state->strangers.end());
    world.outcomes.Await(3, "applicant");
    return GcAllianceInviteJoin{};
  });
  world.Rule<CgAllianceApplyCheck>([=, &world](const CgAllianceApplyCheck& request, PlayerData&) {
    MAllianceData& own = state->Own(UnionClassAuthority::AuditToJoin);
    auto applicant = own.requestMembers->datas.Get(request.roleId);
    if (!applicant) throw Refusal("This player has changed his mind");
    // Removed whether he is taken or not, so a request is decided once. The pointer fetched above
    // keeps the record alive for Join below.
    own.requestMembers->datas.Remove(request.roleId);
    if (request.isAgree && world.IsPlayed(request.roleId)) {
      // The applicant has to be the current player here, because Joined and JoinMyself speak of
      // whoever that is. The alliance was fetched before, while it was still the one who decides.
      world.As(request.roleId, [&] {
        if (state->Joined()) return;  // another one was faster
        world.Tell([&](PlayerData& news) { state->JoinMyself(own, 1, news); });
      });
    } else if (request.isAgree) {
      // A stranger has no castle or purse to tell, so what his request says of him is enough.
      state->Join(own, *applicant, 1);
    }
    return GcAllianceApplyCheck{};
  });
}

void AddMembers(World& world, const State& state) {
  world.Rule<CgAllianceGetMemberList>([=](const CgAllianceGetMemberList&, PlayerData&) {
    MAllianceData& own = state->Own();
    GcAllianceGetMemberList answer{.rankNames = own.settingInfo->rankNames->datas};
    for (const auto& [id, member] : own.members->datas) answer.members.push_back(member);
    return answer;
  });
  world.Rule<CgAllianceGetRequestList>([=](const CgAllianceGetRequestList&, PlayerData&) {
    GcAllianceGetRequestList answer;
    for (const auto& [id, request] : state->Own().requestMembers->datas) answer.requests.push_back(request);
    return answer;
  });
  world.Rule<CgAllianceSetMemberRank>([=](const CgAllianceSetMemberRank& request, PlayerData&) {
    MAllianceMemberData& member = state->Get(request.roleId);
    // Which right it takes depends on the direction; a rank that stays the same counts as
    // lowering.
    state->Own(request.rank > member.seat ? UnionClassAuthority::ImproveClass
                                          : UnionClassAuthority::TheLowerClass);
    // Both the old and the new rank must be below one's own. With rank 4 one can raise a member
    // from 2 to 3, but not from 3 to 4, nor lower another 4. So leadership can't be given away
    // here.
    if (request.rank < 1 || std::max(request.rank, *member.seat) >= state->Me().seat)
      throw Refusal("This rank is not yours to give");
    member.seat = request.rank;
    return GcAllianceSetMemberRank{};
  });
  world.Rule<CgAllianceKick>([=, &world](const CgAllianceKick& request, PlayerData&) {
    MAllianceData& own = state->Own(UnionClassAuthority::PlayLeague);
    // One's own id is asked first; leaving has its own request.
    if (request.roleId == world.player.id || state->Get(request.roleId).seat >= state->Me().seat)
      throw Refusal("You can't expel this member");
    state->Leave(own, request.roleId);
    // Free writes to the current player's castle and purse, so it runs as the one who was
    // expelled.
    world.As(request.roleId, [&] { world.Tell([&](PlayerData& news) { state->Free(news); }); });
    return GcAllianceKick{.roleId = request.roleId};
  });
  // Whoever wins a challenge takes the other one's rank.
  world.Rule<CgAlliancePvp>([=](const CgAlliancePvp& request, PlayerData&) {
    MAllianceMemberData &me = state->Me(), &other = state->Get(request.roleId);
    // Only one rank up: 2 can challenge 3, but not 4. Equal power is enough to win.
    if (*other.seat != *me.seat + 1) throw Refusal("You can only challenge the next rank");
    bool isWon = me.power.value_or(0) >= other.power.value_or(0);
    if (isWon) std::swap(me.seat, other.seat);
    // If a 4 has beaten the leader, the summary must name the new one.
    if (isWon) state->Count(state->Own());
    return GcAlliancePvp{.isSuccess = isWon};
  });

  world.Rule<CgAllianceRankName>([=](const CgAllianceRankName&, PlayerData&) {
    return GcAllianceRankName{.rankNames = state->Own().settingInfo->rankNames->datas};
  });
  world.Rule<CgAllianceUpdateRankName>([=](const CgAllianceUpdateRankName& request, PlayerData&) {
    state->Own(UnionClassAuthority::UpdateAllianceTitle).settingInfo->rankNames->datas = request.rankNames;
    return GcAllianceUpdateRankName{.rankNames = request.rankNames};
  });
  world.Rule<CgAllianceRankPermission>([=](const CgAllianceRankPermission&, PlayerData&) {
    return GcAllianceRankPermission{.rankPermission = state->Own().settingInfo->rankPermission->datas};
  });
  // Every member sends them when he has looked at them; only the leader's count.
  world.Rule<CgAllianceUpdateRankPermission>([=](const CgAllianceUpdateRankPermission& request, PlayerData&) {
    auto& rights = state->Own().settingInfo->rankPermission->datas;
    // The answer has the rights as they stand, so a member whose list was passed over gets the
    // valid one back.
    if (state->Me().seat == leader) rights = request.rankPermission;
    return GcAllianceUpdateRankPermission{.rankPermission = rights};
  });
}

// What an alliance is called, says and looks like.
void AddSettings(World& world, const State& state) {
  world.Rule<CgAllianceRename>([=, &world](const CgAllianceRename& request, PlayerData& changes) {
    MAllianceData& own = state->Own(UnionClassAuthority::UpdateAllianceName);
    if (!AllianceUtils::IsName(request.name)) throw Refusal("An alliance can't be called that");
    // Paid after the right and the name have been checked, and before the name is changed.
    world.Pay(CURRENCY_GIVE_GOLD, MetaAllianceSetting::Inst()->changeNameConsume, changes);
    own.simpleInfo->name = request.name;
    return GcAllianceRename{};
  });
  world.Rule<CgAllianceRenameAliasName>(
      [=, &world](const CgAllianceRenameAliasName& request, PlayerData& changes) {
        MAllianceData& own = state->Own(UnionClassAuthority::UpdateAllianceAlias);
        if (!AllianceUtils::IsAliasName(request.name)) throw Refusal("An alliance can't be called that");
        world.Pay(CURRENCY_GIVE_GOLD, MetaAllianceSetting::Inst()->changeShortNameConsume, changes);
        own.simpleInfo->aliasName = request.name;
        // Cities on the map carry copies of the alias, so those of this alliance are rewritten one
        // by one. Only what the player has in sight is sent to him; the rest is right when he gets
        // there.
        for (const IMessage& message : world.map) {
          auto told = message.As<GcCityEnterEyeshot>();
          if (!told || told->city->allianceId != own.id) continue;
          told->city->allianceAliasName = request.name;
          if (IsInSight(message, world.looksAt[*world.player.id])) world.Push(message);
        }
        return GcAllianceRenameAliasName{};
      });
  world.Rule<CgAllianceUpdateBanner>([=, &world](const CgAllianceUpdateBanner& request, PlayerData& changes) {
    const auto& setting = *MetaAllianceSetting::Inst();
    MAllianceSimpleInfoData& info = *state->Own(UnionClassAuthority::UpdateAllianceFlag).simpleInfo;
    // The present sign is accepted even if it isn't among the initial ones. Otherwise whoever has
    // a special banner could not change his badge, as the request names both.
    auto isThere = [](const std::string& sign, const auto& all, const std::optional<std::string>& now) {
      return sign == now.value_or("") || std::ranges::count(all, sign);
    };
    if (!isThere(request.banner, setting.allianceBannerInitial, info.banner) ||
        !isThere(request.badge, setting.allianceBadgeInitial, info.badge))
      throw Refusal("There is no such banner");
    // Only what changes is charged: a new badge alone costs changeBadge, both cost the sum, and
    // the same pair again costs nothing.
    int32_t price = (info.banner != request.banner ? setting.changeFlagConsume : 0) +
                    (info.badge != request.badge ? setting.changeBadge : 0);
    world.Pay(CURRENCY_GIVE_GOLD, price, changes);
    info.banner = request.banner;
    info.badge = request.badge;
    return GcAllianceUpdateBanner{};
  });
  world.Rule<CgAllianceUpdateAnnouncement>([=](const CgAllianceUpdateAnnouncement& request, PlayerData&) {
    // Own throws before the assignment if the right is missing, so nothing is written then. The
    // other settings below work the same way.
    state->Own(UnionClassAuthority::UpdateAllianceAnnouncement).simpleInfo->announcement =
        request.announcement;
    return GcAllianceUpdateAnnouncement{};
  });
  world.Rule<CgAllianceUpdateDeclaration>([=](const CgAllianceUpdateDeclaration& request, PlayerData&) {
    state->Own(UnionClassAuthority::UpdateAllianceDeclaration).simpleInfo->declaration = request.declaration;
    return GcAllianceUpdateDeclaration{};
  });
  world.Rule<CgAllianceUpdateLanguage>([=](const CgAllianceUpdateLanguage& request, PlayerData&) {
    state->Own(UnionClassAuthority::UpdateAllianceLanguage).simpleInfo->language = request.language;
    return GcAllianceUpdateLanguage{};
  });
  world.Rule<CgAllianceSetAutoAgree>([=](const CgAllianceSetAutoAgree& request, PlayerData&) {
    // CgAllianceApplyJoin reads this: if it is set, a player is in at once, else his request waits
    // for "admission".
    state->Own(UnionClassAuthority::UpdateAllianceAllAdd).settingInfo->autoAgree = request.isAgree;
    return GcAllianceSetAutoAgree{};
  });
}

// Somebody has bid more than the player.
void GiveBack(World& world, int32_t paid, const std::shared_ptr<MAllianceAuctionData>& auction) {
  // A negative price gives the money back. It goes through Tell, because the one who gets it has
  // asked for nothing just now.
  world.Tell([&](PlayerData& changes) { world.Pay(CURRENCY_ALLIANCE_CON, -paid, changes); });
  world.Push(GcAllianceAuctionChange{.auction = auction});
}

// A rival bids a tenth more than the player, as long as the city is worth it to him. He is somebody whom nobody plays: who
// pays nothing must get nothing back.
void Outbid(World& world, const State& state, const std::string& id) {
  constexpr int32_t rival = 12, mostOfRival = 3000;
  MAllianceData* own = state->Joined();
  auto auction = own ? own->auction->datas.Get(id) : nullptr;
  // Time has passed since the bid: the city may be sold, or somebody else may lead by now. The
  // limit is for the bid that he tops, not for his own, so 2999 still becomes 3299.
  if (!auction || auction->roleId != world.player.id || auction->currentPrice >= mostOfRival ||
      auction->endTime <= Now())
    return;
  // Remembered before the price is overwritten, since this is what the player gets back. From 100
  // the price goes to 111; the 1 makes sure that it rises below 10 as well, from 5 to 6.
  const int32_t paid = *auction->currentPrice;
  auction->currentPrice = paid + paid / 10 + 1;
  auction->roleId = rival;
  auction->name = "Perrin";
  GiveBack(world, paid, auction);
}

// The auction is over: who bid the most is told what he has got.
void Sell(World& world, const State& state, const std::string& id) {
  MAllianceData* own = state->Joined();
  auto auction = own ? own->auction->datas.Get(id) : nullptr;
  if (!auction || auction->roleId != world.player.id) return;
  // Too early, so it is queued again for after the end. 30 seconds left at a pace of 10 make 3,
  // and 1 more so that it doesn't come just before.
  if (const double left = static_cast<double>(*auction->endTime - Now()) / 1000; left > 0)
    return void(world.outcomes.Await(left / world.pace + 1, "sale", id));  // it waited while nobody was there
  const auto* city = Game::Meta::MetaInitialCity::Get(auction->metaId.value_or(0));
  // Each bid queues a sale of its own. Once the city is out of the list, those left over find
  // nothing, and it isn't given twice.
  own->auction->datas.Remove(id);
  // Added to what earlier cities bring; a city that the tables don't know brings nothing.
  world.taxes[*world.player.id] += city ? city->output : 0;
  SendLetter(
      world,
      {.content = "My lord, nobody bid more: the city has opened its gates to you. From now on its taxes "
                  "come with your levy.",
       .type = 1,
       .subType = 101,
       .metaId = 1010});
}

void AddAuctions(World& world, const State& state) {
  world.Rule<CgAllianceAuctionList>([=](const CgAllianceAuctionList& request, PlayerData&) -> IMessage {
    if (!request.getList) return {};  // he still looks at his list, and is told of what changes there
    GcAllianceAuctionList answer;
    for (const auto& [id, auction] : state->Own().auction->datas) answer.list.push_back(auction);
    return answer;
  });
  world.Rule<CgAllianceAuctionBid>([=, &world](const CgAllianceAuctionBid& request, PlayerData& changes) {
    auto auction = state->Own().auction->datas.Get(request.id);
    if (!auction || auction->showTime > Now() || auction->endTime <= Now())
      throw Refusal("This city is not up for auction");
    const auto* city = Game::Meta::MetaInitialCity::Get(auction->metaId.value_or(0));
    const auto* terms = city ? Game::Meta::MetaAllianceAuction::Get(city->baseLvel) : nullptr;
    // 0 means that nobody has bid. The first bid must reach the table's least price, and later
    // ones must be higher than the last: after 200, another 200 is not enough.
    int32_t price = auction->currentPrice.value_or(0);
    // Somebody was faster: the answer tells who has the highest bid.
    if (price ? request.price <= price : request.price < (terms ? terms->mapminmoney : 0))
      return GcAllianceAuctionBid{.auction = auction};
    const int64_t outbid = auction->roleId.value_or(0);
    const int32_t paid = outbid == world.player.id ? price : 0;  // who raises his own bid adds to it
    // Raising one's own 200 to 250 costs 50, while 250 against somebody else's 200 costs the whole
    // 250. This comes before the auction is changed, so a payment that throws leaves the old bid
    // standing.
    world.Pay(CURRENCY_ALLIANCE_CON, request.price - paid, changes);
    auction->currentPrice = request.price;
    auction->roleId = world.player.id;
    auction->name = world.player.playerInfo->name;
    // Only somebody who is played has paid, so only he is given his money back. The record has the
    // new bidder by now, and that is what he is shown.
    if (outbid != world.player.id && world.IsPlayed(outbid))
      world.As(outbid, [&] { GiveBack(world, price, auction); });
    world.outcomes.Await(6, "higher bid", request.id);
    const auto left = static_cast<double>(*auction->endTime - Now()) / 1000;
    // Planned for a little after the end, as Sell does when it comes too early.
    world.outcomes.Await(left / world.pace + 1, "sale", request.id);
    return GcAllianceAuctionBid{.auction = auction};
  });
  world.outcomes.kinds["higher bid"] = [=, &world](const Engine::Json& id) {
    Outbid(world, state, id.AsText());
  };
  world.outcomes.kinds["sale"] = [=, &world](const Engine::Json& id) { Sell(world, state, id.AsText()); };
}

// Chests for who was active, and what the alliance has won together.
void AddGifts(World& world, const State& state) {
  // Called when the player has spent vigour: 5 give 50 of the alliance's currency and 50 vitality,
  // which opens chests. The vitality stops at its limit, the currency doesn't.
  world.onWork = [state, &world](int32_t vigour, PlayerData& changes) {
    if (!state->Joined()) return;
    const int32_t worth = 10 * vigour;
    world.Pay(CURRENCY_ALLIANCE_CON, -worth, changes);
    MAllianceMemberData& me = state->Me();
    me.vitality =
        std::min(me.vitality.value_or(0) + worth, 10 * MetaAllianceSetting::Inst()->AllianceActiveMax);
    me.vitalityTime = Now();
  };
  // Rewards are written as type, code and amount: "1-20-300" at a rate of 2 gives 600 of code 20.
  // Entries with fewer than three parts are passed over, and a part that isn't a number counts as
  // 0.
  auto give = [&world](int32_t rewardId, int32_t rate, PlayerData& changes) {
    const auto* reward = Game::Meta::MetaReward::Get(rewardId);
    if (!reward) throw Refusal("There is nothing in it");
    for (const std::string& thing : reward->view) {
      std::vector<std::string> parts = Engine::Split(thing, "-");
      if (parts.size() < 3) continue;
      auto number = [&](size_t part) { return Engine::ParseInt32(parts[part]).value_or(0); };
      world.Reward({.type = number(0), .code = number(1), .amount = rate * number(2)}, changes);
    }
  };
  world.Rule<CgAllianceBox>([=](const CgAllianceBox&, PlayerData&) {
    MAllianceData& own = state->Own();
    GcAllianceBox answer{.rate = own.detailInfo->boxRate.value_or(1),
                         .status = state->Me().boxStatus.value_or(0)};
    for (const auto& [id, member] : own.members->datas) answer.members.push_back(member);
    // The most active first, and among equals whoever got there earlier: the time is negated
    // because the order is descending.
    std::ranges::stable_sort(answer.members, std::greater(), [](const Member& member) {
      return std::pair(member->vitality.value_or(0), -member->vitalityTime.value_or(0));
    });
    return answer;
  });
  world.Rule<CgAllianceBoxReceive>([=](const CgAllianceBoxReceive& request, PlayerData& changes) {
    const auto& setting = *MetaAllianceSetting::Inst();
    MAllianceMemberData& me = state->Me();
    // Asked before the index is used for the table and the shift.
    if (request.index < 0 || request.index >= std::ssize(setting.AllianceRewarditem))
      throw Refusal("There is no such chest");
    auto [reward, share] = setting.AllianceRewarditem[request.index];
    // One bit for each chest: 5 means that the first and the third are open. BeginDay sets it back
    // to 0.
    int32_t status = me.boxStatus.value_or(0), bit = 1 << request.index;
    if (status & bit) throw Refusal("You have opened this chest");
    if (!AllianceUtils::IsChestUnlocked(me.vitality.value_or(0), share))
      throw Refusal("This chest is still locked");
    // Given before the chest is marked, so one whose reward can't be found stays closed.
    give(reward, state->Own().detailInfo->boxRate.value_or(1), changes);
    me.boxStatus = status | bit;
    return GcAllianceBoxReceive{.status = status | bit};
  });
  world.Rule<CgAllianceRewardList>([=](const CgAllianceRewardList&, PlayerData&) {
    GcAllianceRewardList answer;
    for (const auto& [id, reward] : state->Own().rewards->datas)
      answer.list.push_back(
          Schema::New(AllianceReward{.reward = reward, .isReceived = state->received.contains(id)}));
    return answer;
  });
  world.Rule<CgAllianceRewardReceive>([=](const CgAllianceRewardReceive& request, PlayerData& changes) {
    auto reward = state->Own().rewards->datas.Get(request.id);
    if (!reward || reward->expireTime <= Now()) throw Refusal("It is too late for that");
    if (state->received.contains(request.id)) throw Refusal("You already have it");
    // Noted as received only after it was given, for the same reason as with the chests.
    give(reward->metaId.value_or(0), 1, changes);
    state->received.insert(request.id);
    return GcAllianceRewardReceive{.id = request.id};
  });
}

}  // namespace

void AddAllianceRules(World& world) {
  // Shared, because the rules and outcomes keep it long after this function has returned.
  auto state = std::make_shared<Alliances>(world);
  for (auto add : {AddLists, AddComingAndGoing, AddMembers, AddSettings, AddAuctions, AddGifts})
    add(world, state);
}

}  // namespace StandIns
