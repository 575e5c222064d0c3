#include "map/flow/MapMusic.h"

#include <algorithm>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/resources/AudioManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/Timer.h"
#include "map/draw/MapNight.h"
#include "map/flow/MapLeader.h"

namespace HotFix_Project {

namespace {

constexpr const char *night = "Res/Audios/island_night.ogg", *battle = "Res/Audios/island_battle.ogg";

// One soldier who takes a land is no battle: it takes many blows in a short time, and twenty seconds without
// any until the drums go home.
struct Battle {
  static constexpr double begins = 10, most = 30, calming = 1.5;  // blows; blows in a second

  double blows = 0, since = 0;
  bool isNear = false;

  void Step(double more) {
    double now = Engine::Time().unscaledNow;
    blows = std::clamp(blows - calming * (now - since) + more, 0.0, most);
    since = now;
    if (blows >= begins && !std::exchange(isNear, true)) blows = most;
    if (blows == 0) isNear = false;
  }
};

struct State {
  Battle battle;
  double begun = Engine::Time().unscaledNow;  // the piece for the day
  bool isOther = false;
  Engine::TimerHandle watch;  // ends with the scene
};
constinit Engine::Global<State> state;

const char* ChoosePiece() {
  const double now = Engine::Time().unscaledNow;
  const bool isBattle = state->battle.isNear || TheMapLeader().IsBattleNear();
  if (isBattle || MapNight::Factor() > 0.5f) {
    state->begun = now;  // the day begins with a whole piece
    return isBattle ? battle : night;
  }
  // Two pieces take turns, each twice through: both are as long, and end quietly. Each game begins with its
  // own.
  constexpr double turn = 2 * 138.24;
  if (now - state->begun >= turn) {
    state->begun = now;
    state->isOther = !state->isOther;
  }
  const std::string_view own = TheMapLeader().Music();
  return (own == MapMusic::day) != state->isOther ? MapMusic::day : MapMusic::world;
}

void Choose() {
  constexpr float change = 4;  // seconds
  state->battle.Step(0);
  Frame::Entrance::audioManager->ChangeMusic(ChoosePiece(), change);
}

}  // namespace

void MapMusic::Begin() {
  Choose();
  Frame::Entrance::audioManager->SetMusicEnable(Frame::Utils::GamePrefs::GetBool("BG_MUSIC", true));
  constexpr double glance = 2;  // seconds
  if (!state->watch.IsPending())
    state->watch = Engine::CallEvery(nullptr, glance, glance, Engine::forever, {&Choose});
}

void MapMusic::HearBlows(int32_t count) { state->battle.Step(count); }

}  // namespace HotFix_Project
