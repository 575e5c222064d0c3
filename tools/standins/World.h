// The small world of the stand-in game server: a player who has played for a while, what lies around his
// city, and his neighbours. It stands in content/pages/panel/world.json. Requests are answered by rules,
// which may read the player's state, change it, and push what else there is to tell; rules/ has them, a file
// for each feature:
//
//   world.Rule<CgItemUse>([&world](const CgItemUse& request, MPlayerData& changes) {
//     if (request.count < 1) throw Refusal("Use at least one");
//     world.Pay(GameCurrencyEnum::CURRENCY_DOLLAR, 100, changes);
//     return GcItemUse{};
//   });
//
// The first account that logs in plays the world's player, each further one a neighbour. A rule need not
// care: `player` is whoever asks, and what is pushed reaches him alone unless it is told to all.
//
// Everything here runs on the server's thread.
#pragma once

#include <stdexcept>

#include "config/RewardKinds.h"
#include "engine/base/Json.h"
#include "engine/base/Math.h"
#include "schema/records.h"
#include "tools/standins/GameServer.h"
#include "tools/standins/Outcomes.h"

namespace Game::Meta {
struct MetaItem;
struct MetaResource;
}  // namespace Game::Meta

namespace StandIns {

// The player is shown why.
struct Refusal : std::runtime_error {
  using runtime_error::runtime_error;
};

constexpr int32_t tilesOfTheServer = 4250;  // what the client's map leaves out

class World {
 public:
  using PlayerData = Game::Protocols::MPlayerData;

  // Its rules read the game's tables, which are to be there.
  World(GameServer& server, const Engine::Json& world);

  template <Schema::Described T>
  void Rule(std::function<IMessage(const T& request, PlayerData& changes)> rule) {
    server.Answer<T>([this, rule = std::move(rule)](const T& request) {
      return Take([&](PlayerData& changes) { return rule(request, changes); });
    });
  }

  const Engine::Json beginning;  // what its file says; features find their own part there
  // All that a file has to say of it, so that another world begins as this one is now.
  Engine::Json Now() const;
  // What a feature remembers beyond players and map: how it writes its own part of that.
  std::map<std::string, std::function<Engine::Json()>> parts;
  std::function<void()> onChange = [] {};
  PlayerData player;
  std::vector<IMessage> map;                   // what someone who enters the map is told, in this order
  std::map<std::string, std::string> battles;  // reports as JSON, by their ids

  void Push(const IMessage& message);
  void PushToAll(const IMessage& message);
  void PushToAlliance(const std::string& id, const IMessage& message);
  // Runs an action as if that player asked; nothing happens when he isn't known.
  void As(int64_t id, const std::function<void()>& action);
  // For whoever asks, and then as if each of the others asked who look at that tile.
  void ForThoseWhoSee(Engine::Vector2Int tile, const std::function<void()>& action);
  bool IsPlayed(int64_t id) const;  // by an account, and so speaks and decides for himself
  std::vector<int64_t> Played() const;
  bool LogIn(int64_t account);  // whoever asks; whether he is here for the first time
  // Changes of the player's state that he did not ask for. From any thread.
  void Tell(const std::function<void(PlayerData& changes)>& change);
  // What others do in this world, and need not do when its server or this world ends before.
  void Later(double seconds, std::function<void()> action);
  Outcomes outcomes;
  void GoOn();         // with what was to come when its file was written
  double pace = 1;     // below 1 for whoever can't wait
  bool lives = false;  // whether others do anything by themselves, from the first login on

  // What people know when they are asked: [{"asked": [" gold", "金币"], "context": "..."}]. The first of which any
  // word was said is told; a blank stands for the end of a word.
  Engine::Json answers;

  // The world's people, places and rules speak English. Whoever logs in with another language that stands here
  // hears each text that it has in its words: {"Chinese": {"Well done.": "干得好。"}}.
  Engine::Json words;
  std::string InWords(const std::string& text) const;  // of whoever asks
  void Speak(const std::string& language) { languages[current] = language; }
  // The message of this class that tells of the thing with this id when the map is entered. None: there is no
  // such.
  template <Schema::Described T, class Record>
  Record* Find(std::shared_ptr<Record> T::* thing, std::string_view id) {
    for (const IMessage& message : map)
      if (auto told = message.As<T>(); told && *told.*thing && (*told.*thing)->id == id)
        return (*told.*thing).get();
    return nullptr;
  }

  Game::Protocols::MSceneCityData* Home() const;  // the castle of whoever asks

  int64_t Amount(HotFix_Project::GameCurrencyEnum currency) const;
  // Refuses what the player can't afford. A negative amount is a gain.
  void Pay(HotFix_Project::GameCurrencyEnum currency, int64_t amount, PlayerData& changes) const;
  // Into his bag. A negative count takes them out, and refuses when he has fewer.
  void Give(int32_t item, int32_t count, PlayerData& changes) const;
  void Reward(const Game::Protocols::MRewardData& reward, PlayerData& changes) const;
  // What a row of the table of rewards holds.
  static std::vector<Game::Protocols::MRewardData> ThingsIn(int32_t rewardId);

  std::map<int64_t, Engine::Vector2Int> looksAt;  // the tile, by the player's id
  // What else whoever enters the map is told.
  std::vector<std::function<void()>> onEnter;
  // What is there again for whoever comes back on another day.
  std::vector<std::function<void()>> onNewDay;
  // What things do when they are used out of the bag, by their function in the table of items.
  std::map<int32_t, std::function<void(const Game::Meta::MetaItem& item, int32_t count, PlayerData& changes)>>
      uses;

  // What cities yield that a player has bought, by his id, in thousandths of a coin for each second.
  std::map<int64_t, double> taxes;
  // What the player has spent of his stamina, or his officials of their vigour.
  std::function<void(int32_t points, PlayerData& changes)> onWork = [](int32_t, PlayerData&) {};

  // Whoever asks has accepted this alliance's invitation.
  std::function<void(const std::string& id, PlayerData& changes)> onInvited = [](const std::string&,
                                                                                 PlayerData&) {};

  void Remember(const PlayerData& changes);  // what he is not told
  // What grows there, and so who defends it. None where nobody can settle.
  const Game::Meta::MetaResource* GroundAt(int32_t x, int32_t y) const;
  bool IsWilful() const;  // its server: tools/standins/Manner.h

 private:
  void ReadPeople();
  void Open(const Game::Meta::MetaItem& chest, int32_t count, PlayerData& changes) const;
  void PushTo(const std::function<bool(size_t person)>& isFor, const IMessage& message);
  const Engine::Json& WordsOf(size_t person) const;
  GameServer::Reply Take(const std::function<IMessage(PlayerData& changes)>& rule);
  void Become(size_t person);
  size_t PersonOf(const std::string& sessionId) const;

  std::function<void()> WhileHere(std::function<void()> action) const;

  GameServer& server;
  const std::vector<uint8_t> terrain;
  std::vector<std::shared_ptr<PlayerData>>
      people;  // the world's player first; the current one is in `player`
  size_t current = 0;
  std::vector<int64_t> accounts;           // of the people who play, in their order
  std::vector<int64_t> days;               // since 1970, when each was here last
  std::map<std::string, size_t> sessions;  // and who they are
  std::map<size_t, std::string> languages;
  const std::shared_ptr<bool> here = std::make_shared<bool>();  // as long as the world
};

// The record that a field of a record holds, made when there is none: Part(changes.buildingModule).
template <class Record>
Record& Part(std::shared_ptr<Record>& field) {
  if (!field) field = Schema::New<Record>();
  return *field;
}

}  // namespace StandIns
