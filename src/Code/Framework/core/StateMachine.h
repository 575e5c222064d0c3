// States that are named by their class and share one context:
//
//   StateMachine<Launcher> machine(launcher);
//   machine.AddState(std::make_shared<LoadConfigState>());      machine.ChangeState<LoadConfigState>();
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <stdexcept>
#include <typeindex>

#include "Code/Framework/core/Names.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/TypeName.h"

namespace Frame::Lib {

// Holds one object for each state class and moves between them: OnExit of the old state, OnEnter
// of the new one, then the stateChange callback. ChangeState finds its target by class and either
// queues it for the next Update or enters it on the spot, depending on changeType. Update works
// off the queue before it calls OnUpdate of the state that is current by then. A state has to be
// added before ChangeState or PeekState names it; both throw otherwise.
template <class CONTEXT>
class StateMachine;

template <class CONTEXT>
class IState {
 public:
  // Both are null until AddState, so a state's constructor can't use them. The state doesn't own
  // what they point to.
  StateMachine<CONTEXT>* machine = nullptr;  // set, like the context, by AddState
  CONTEXT* context = nullptr;

  virtual ~IState() = default;
  virtual void OnEnter() {}
  virtual void OnExecute() {}
  virtual void OnExit() {}
  virtual void OnDestroy() {}
  virtual void OnUpdate() {}
};

enum class StateChangeType : int32_t {
  Default,     // the next Update makes the change
  Immediately  // ChangeState itself makes it
};

template <class CONTEXT>
class StateMachine {
 public:
  using State = std::shared_ptr<IState<CONTEXT>>;

  CONTEXT& context;
  StateChangeType changeType = StateChangeType::Default;
  std::function<void(StateMachine&)> stateChange;  // called after every change

  explicit StateMachine(CONTEXT& context) : context(context) {}
  StateMachine(const StateMachine&) = delete;

  const State& CurrentState() const { return currentState; }

  void AddState(State state) {
    // The class of the object itself, not IState, since that has virtual methods. ChangeState has
    // to name exactly this class; a base class of it isn't found.
    std::type_index type = typeid(*state);
    if (states.Contains(type)) throw std::logic_error("状态已经存在");
    state->machine = this;
    state->context = &context;
    states.Add(type, std::move(state));
  }
  template <class STATE>
  void ChangeState() {
    State state = Find<STATE>("Can't Find State ");
    if (changeType == StateChangeType::Immediately) {
      ChangeTo(std::move(state));
    } else {
      waiting.push_back(std::move(state));
    }
  }
  template <class STATE>
  STATE& PeekState() const {
    return static_cast<STATE&>(*Find<STATE>("Can't Find State:"));
  }

  void Update() {
    // Asked anew each round, because OnEnter may queue a further change, which is then made in
    // this same Update, or may set changeType to Immediately, which leaves the rest waiting.
    while (changeType == StateChangeType::Default && !waiting.empty()) {
      State next = std::move(waiting.front());
      waiting.pop_front();
      // With A current and A, B, B queued, only B is entered, and once. An immediate change has no
      // such test: going to the current state leaves and enters it again.
      if (next != currentState) ChangeTo(std::move(next));
    }
    // The copy keeps the state alive through its own call, even if that changes the state or
    // destroys the machine's table.
    if (State state = currentState) state->OnUpdate();
  }
  void Execute() {
    if (State state = currentState) state->OnExecute();
  }
  // The current state stays current; no other can be entered any more.
  void Destroy() {
    for (auto& [type, state] : states) state->OnDestroy();
    states.Clear();
  }

 private:
  template <class STATE>
  const State& Find(const char* complaint) const {
    const State* found = states.Find(typeid(STATE));
    if (!found) throw std::logic_error(complaint + Engine::FullName<STATE>());
    return *found;
  }
  void ChangeTo(State next) {
    if (State old = currentState) old->OnExit();
    // Set between the two calls, so that OnExit still sees the old state as current and OnEnter
    // already sees the new one.
    currentState = next;
    next->OnEnter();
    // If B's OnEnter goes on to C immediately, that inner change ends first. The callback then
    // runs twice, both times with C current.
    if (stateChange) stateChange(*this);
  }

  State currentState;
  std::deque<State> waiting;
  Engine::OrderedMap<std::type_index, State> states;
};

}  // namespace Frame::Lib

namespace HotFix_Project::Frame {

using ::Frame::Lib::IState;
using ::Frame::Lib::StateChangeType;
using ::Frame::Lib::StateMachine;

}  // namespace HotFix_Project::Frame
