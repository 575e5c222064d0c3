// The way into the game, as stages that follow one another: connect, authenticate, log in, play, and play on
// without the link. A stage does its work and fires client events; its handler hears them and puts the next
// stage into the queue. One routine takes the stages up, for as long as the client runs:
//
//   GSGateway  ->  GSAuth  ->  GSAutoLogin  ->  GSGamePlay  <->  GSOfflinePlay
//
// A stage that waits for the gateway gives it ten seconds. Then it takes the link for lost, says so to the
// player, and holds up the queue until it is entered again.
#pragma once

#include <algorithm>
#include <deque>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "gateway/link/EventMgr.h"

namespace GameState {

using Common::Arguments;
using Common::TEventType;

// Hears the events of its stage from the stage's making until it is left.
class GSHandler : public std::enable_shared_from_this<GSHandler> {
 public:
  explicit GSHandler(std::initializer_list<TEventType> types) : eventTypes(types) {}
  virtual ~GSHandler() = default;

  void Listen();
  void Dispose();
  virtual void Handler(TEventType type, const Arguments& args) = 0;

 private:
  std::vector<TEventType> eventTypes;
};

enum class GSStatus : int32_t { Hang, Prepared, Enter, Exit };

class IGState {
 public:
  virtual ~IGState() = default;

  // The work begins. The stage is entered once it says that it is prepared.
  virtual void Prepare() { status = GSStatus::Prepared; }
  virtual void Enter() { status = GSStatus::Enter; }
  // Once a frame while it is the current stage.
  virtual void Update() {}
  virtual void LateUpdate() {}
  // The next stage, or this one again, takes its place.
  virtual void Exit();
  void ResetGS();  // as if newly made
  void Abort() { prepared = true; }

  bool Prepared() const { return prepared; }
  void SetPrepared() { prepared = true; }
  GSStatus Status() const { return status; }

 protected:
  using MakeHandler = std::shared_ptr<GSHandler> (*)();
  explicit IGState(MakeHandler makeHandler) : makeHandler(makeHandler) { Init(); }

 private:
  void Init();

  MakeHandler makeHandler;
  std::shared_ptr<GSHandler> handler;
  bool prepared = false;
  GSStatus status = GSStatus::Hang;
};

// What a stage waits for that somebody else has to do.
class Patience {
 public:
  static constexpr double seconds = 10;
  void Begin() { end = Engine::Time().RealTime() + seconds; }
  bool Ends() {  // once
    if (!end || Engine::Time().RealTime() < *end) return false;
    end.reset();
    return true;
  }

 private:
  std::optional<double> end;
};

// A stage and the class of its handler.
template <class Handler>
class GSBase : public IGState {
 protected:
  GSBase() : IGState([]() -> std::shared_ptr<GSHandler> { return std::make_shared<Handler>(); }) {}
};

struct GSSwitchMgr {
  static void AddStage(std::shared_ptr<IGState> stage);
  static void AddStage(const std::vector<std::shared_ptr<IGState>>& stages);

  // None before the first stage is taken up.
  static IGState* CurrentState();
  template <class Stage>
  static Stage* CurrentStateAs() {
    return dynamic_cast<Stage*>(CurrentState());
  }
  static bool IsChanging();  // another stage waits for its turn
  template <class Stage>
  static bool Awaits() {  // one is queued
    return std::ranges::any_of(Queue(),
                               [](const auto& stage) { return dynamic_cast<const Stage*>(stage.get()); });
  }
  static const std::deque<std::shared_ptr<IGState>>& Queue();
  // From its beginning, as soon as its turn comes. Asked twice, it still happens once.
  static void ReenterCurrentStage();
  static void AbortCurrentStage();

  static bool IsCurrentStageGamePlay();
  // Whether a heartbeat is to find out if the link survived the application's pause.
  static bool IsCurrentStageNeedHandleNetDisconnectByHeartBeat() { return IsCurrentStageGamePlay(); }

  static void Update();
  static void LateUpdate();
};

}  // namespace GameState
