/*
 * Runs the queue of stages in one routine: it takes a stage from the front, lets it prepare, waits
 * until its prepared flag is set, enters it and looks at the queue again a frame later. Handlers
 * push the next stage from events, so the queue and m_NowStage are the state shared by all of it.
 */
#include "gateway/login/GSSwitchMgr.h"

#include <algorithm>
#include <deque>

#include "Code/Framework/core/RoutineMgr.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "gateway/login/LoginStages.h"

namespace GameState {

using Common::EventMgr;

void GSHandler::Listen() {
  for (TEventType type : eventTypes) {
    // The callback holds the handler itself, so it lives as long as it is registered. Only
    // Dispose, called by Exit, ends that.
    auto heard = [self = shared_from_this(), type](const Arguments& args) {
      Engine::LogWarning("GSHandler:" + Schema::NameOf(type));
      self->Handler(type, args);
    };
    EventMgr::RegisterEvent(type, heard, this);
  }
}

void GSHandler::Dispose() { EventMgr::UnregisterEvent(this); }

// Runs from the constructor, so a stage hears its events while it is still queued and the one
// before it is still current.
void IGState::Init() {
  prepared = false;
  status = GSStatus::Hang;
  handler = makeHandler();
  handler->Listen();
}

void IGState::Exit() {
  status = GSStatus::Exit;
  handler->Dispose();
}

// TakeUp has already left the stage by the time it comes here; the check keeps Exit from running
// twice.
void IGState::ResetGS() {
  if (status != GSStatus::Exit) Exit();
  Init();
}

namespace {

using Stage = std::shared_ptr<IGState>;

struct State {
  std::deque<Stage> m_Stage;
  Stage m_NowStage;
};
constinit Engine::Global<State> state;
constexpr const char* iteration = "IterationStages";

void LogStep(const char* step, const IGState& stage) {
  // Keeps what follows the last dot. A name without one stays whole, as npos + 1 is 0.
  std::string name = Engine::NameOf(typeid(stage));
  Engine::LogWarning(std::string("GSStage-") + step + ":" + name.substr(name.rfind('.') + 1));
}

void TakeUp(Stage next) {
  Stage& now = state->m_NowStage;
  if (now) {
    LogStep("Exit", *now);
    now->Exit();
  }
  if (next == now)
    now->ResetGS();
  else
    now = std::move(next);
  LogStep("Prepare", *now);
  // This may merely begin the work. The routine waits for the prepared flag, which is separate
  // from the status of the same name.
  now->Prepare();
}

Engine::Routine IterationStages() {
  for (;;) {
    while (state->m_Stage.empty()) co_await Engine::NextFrame();
    Stage next = std::move(state->m_Stage.front());
    // Off the queue before it is taken up, so IsChanging speaks only of the stages after it.
    state->m_Stage.pop_front();
    if (!next) {
      Engine::LogError("IterationStages, current top stage is null");
      continue;
    }
    TakeUp(std::move(next));
    while (!state->m_NowStage->Prepared()) co_await Engine::NextFrame();
    LogStep("Enter", *state->m_NowStage);
    // An aborted stage is entered too, since Abort only sets the flag waited for above; its
    // successor follows a frame later.
    state->m_NowStage->Enter();
    co_await Engine::NextFrame();
  }
}

}  // namespace

void GSSwitchMgr::AddStage(Stage stage) {
  if (!QVW::RoutineMgr::HasRoutine(iteration)) QVW::RoutineMgr::StartRoutine(IterationStages(), iteration);
  state->m_Stage.push_back(std::move(stage));
}
void GSSwitchMgr::AddStage(const std::vector<Stage>& stages) {
  for (const Stage& stage : stages) AddStage(stage);
}

IGState* GSSwitchMgr::CurrentState() { return state->m_NowStage.get(); }

const std::deque<std::shared_ptr<IGState>>& GSSwitchMgr::Queue() { return state->m_Stage; }

bool GSSwitchMgr::IsChanging() { return !state->m_Stage.empty(); }

void GSSwitchMgr::ReenterCurrentStage() {
  const Stage& now = state->m_NowStage;
  // Already in the queue means already asked for, so a second call adds nothing.
  if (!now || std::ranges::count(state->m_Stage, now) > 0) return;
  now->Abort();  // an answer that never came must not hold it up
  AddStage(now);
}

void GSSwitchMgr::AbortCurrentStage() {
  if (state->m_NowStage) state->m_NowStage->Abort();
}

bool GSSwitchMgr::IsCurrentStageGamePlay() { return CurrentStateAs<GSGamePlay>() != nullptr; }

void GSSwitchMgr::Update() {
  // The copy keeps the stage alive through its own Update, even if another becomes current
  // meanwhile.
  if (Stage now = state->m_NowStage) now->Update();
}
void GSSwitchMgr::LateUpdate() {
  if (Stage now = state->m_NowStage) now->LateUpdate();
}

}  // namespace GameState
