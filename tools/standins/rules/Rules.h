// What a world's features do, a file for each, and what they do for each other.
#pragma once

#include "tools/standins/World.h"

namespace Game::Protocols {
struct CgEventSelect;
struct ChatContent;
struct GcGetChatContentList;
struct GcMailAllList;
struct GcSceneCityUpdate;
}  // namespace Game::Protocols

namespace StandIns {

void AddWorldRules(World& world);  // all below
void AddSessionRules(World& world);
void AddProfileRules(World& world);
void AddBattleRules(World& world);
void AddChatRules(World& world);
void AddCityRules(World& world);
void AddGuideRules(World& world);
void AddMapRules(World& world);
void AddMailRules(World& world);
void AddOfficialRules(World& world);
void AddHeroRules(World& world);
void AddBagRules(World& world);
void AddArmyRules(World& world);
void AddAllianceRules(World& world);

// Others write, send letters and march, as "life" in the world's file says.
void BringToLife(World& world);

// Whoever is in that room hears it.
void Say(World& world, Game::Protocols::ChatContent line);
// What whoever asks may read.
Game::Protocols::GcGetChatContentList TalkFor(World& world);
Game::Protocols::GcMailAllList LettersOf(World& world);
void SendLetter(World& world, Game::Protocols::MMailData letter);

// Whoever looks at that tile is told of it. What has no place on the map he is told anyway.
bool IsInSight(const IMessage& message, Engine::Vector2Int tile);
bool IsNear(Engine::Vector2Int place, Engine::Vector2Int tile);
// What has changed of a city that was told of before. Its flag is told only like this.
Game::Protocols::GcSceneCityUpdate NewsOf(const Game::Protocols::MSceneCityData& city);

// What the cities and lands of whoever asks bring him.
struct Yield {
  double gold = 0;  // in thousandths of a coin for each second
  int32_t honour = 0;
};
Yield YieldOf(const World& world);

// A hero of whom only his kind is said gets the rest: his skill, his model and his figures.
void CompleteHero(Game::Protocols::MHeroData& hero);
void CompleteHeroes(World& world);

// Whoever has met something on the map chooses, pays and gets what was promised.
IMessage Choose(World& world, const Game::Protocols::CgEventSelect& request, World::PlayerData& changes);
// An army has set out: all see it on its way. Returns how many seconds it takes.
double ShowMarch(World& world, const Game::Protocols::MSceneArmyData& army);
struct Battle {
  bool isWon = false;
  int32_t spoils = 0;  // a reward's id
};
// As the client counts it before the march.
int64_t ArmyPower(World& world, const Game::Protocols::MArmyData& army);
// An army has come to what it attacks: whether it wins, and all that is told of the battle.
Battle Fight(World& world, const Game::Protocols::MArmyData& army, int32_t x, int32_t y);
// What lies there is the player's, and he sees it fly to him.
void TakeSpoils(World& world, int32_t rewardId, int32_t x, int32_t y);

}  // namespace StandIns
