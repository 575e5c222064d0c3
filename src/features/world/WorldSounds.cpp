/*
 * Turns the game server's news into sounds. The table in ListenModuleEvents leads each class of
 * message either to Hear, which only names its sound, or to HearBattle, which also feeds the map's
 * music and later adds how an own battle ended. Both go through Tell, which spaces the sounds out
 * by the shared field free, so a new sound belongs there too and not straight in GameSounds.
 */
#include "features/world/WorldSounds.h"

#include "Code/Framework/core/GameFrame.h"
#include "engine/base/Clock.h"
#include "engine/scene/Timer.h"
#include "features/armies/ArmyGameData.h"
#include "features/world/MapBattles.h"
#include "map/flow/MapMusic.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/messages/armies.h"
#include "schema/messages/battle.h"
#include "schema/messages/city.h"
#include "schema/messages/heroes.h"
#include "schema/messages/mail.h"
#include "schema/messages/soldiers.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using namespace AudioConst;

namespace {

class WorldSounds : public Processor {
  ListeningTable ListenModuleEvents() override {
    return {On<GcArmySetout, ARMY_RUNNING>(),
            On<GcSoldierTrain, TRAIN_SOLDIER>(),
            On<GcSoldierCure, HEALED>(),
            On<GcMainCityLevelUp, CITY_UPGRADE_COMPLETED>(),
            On<GcHeroAddExp, MISSION_COMPLETE>(),
            On<GcHeroStarAddExp, HERO_STAR_UP>(),
            On<GcLearnSkill, MISSION_CHAPTER_COMPLETE>(),
            On<GcPutOnEquip, HERO_CHANGE_EQUIP>(),
            On<GcTakeOffEquip, HERO_CHANGE_EQUIP>(),
            On<GcRecruit, HERO_GET>(),
            On<GcOfficialAppoint, TRAIN_SOLDIER_FINISH>(),
            On<GcAllianceBoxReceive, TREASURE_BOX_OPEN>(),
            On<GcAllianceRewardReceive, TREASURE_BOX_OPEN>(),
            On<GcMailGetAttachment, TREASURE_BOX_OPEN_ITEM>(),
            On<GcMailGetAttachmentAll, TREASURE_BOX_OPEN_ITEM>(),
            On<GcMailNotice, MAIL>(),
            {this, &WorldSounds::HearBattle}};
  }

  // The sound is a template argument, so each pair of message class and sound has its own Hear,
  // and nothing needs to be looked up when the news comes.
  template <class News, const char* const& sound>
  Frame::Listener On() {
    return {this, &WorldSounds::Hear<News, sound>};
  }
  template <class News, const char* const& sound>
  void Hear(const News&) {
    Tell(sound);
  }

  // What comes at one moment is heard one after another, as a battle, its end and the letter about it.
  void Tell(const char* sound) {
    constexpr double pause = 0.8, longest = 4;  // seconds
    // With free at 0, three sounds at second 10 wait 0, 0.8 and 1.6 seconds and leave free at
    // 12.4. One that would wait longer than 4 is dropped and takes no place in the line.
    const double now = Engine::Time().unscaledNow, wait = std::max(0.0, free - now);
    if (wait > longest) return;
    free = now + wait + pause;
    if (wait == 0) return GameSounds::Play(sound);
    Engine::CallAfter(nullptr, wait, [sound] { GameSounds::Play(sound); });
  }

  // Of others one hears the swords only, and in a war not each of them.
  void HearBattle(const GcBattleStroke& battle) {
    constexpr int32_t ownBlows = 12, otherBlows = 4;
    constexpr double rest = 3;  // seconds
    const bool isOwn = GameData::Instance().ArmyData->GetSelfArmyVM(battle.armyId) != nullptr;
    MapMusic::HearBlows(isOwn ? ownBlows : otherBlows);
    const double now = Engine::Time().unscaledNow;
    // An own battle is heard even during the silence, and renews it: after one at second 20, the
    // battles of others stay quiet until 23. The music has counted their blows by then all the
    // same.
    if (!isOwn && now < silentUntil) return;
    silentUntil = now + rest;
    Tell(LAND_BATTLE);
    if (!isOwn) return;
    const char* end = battle.win ? CITY_ADD_LAND : BATTLE_LOSE;
    // Through Tell again, so that the end queues behind whatever is due by then.
    Engine::CallAfter(nullptr, MapBattles::length, [this, end] { Tell(end); });
  }

  double free = 0;  // from then on the next one may sound
  double silentUntil = 0;
};

}  // namespace

ProcessorList WorldSoundModule::ListProcessors() { return New<WorldSounds>(); }

}  // namespace HotFix_Project
