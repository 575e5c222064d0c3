/*
 * Builds the state machine of the map's phases, one state object for each, and passes updates and
 * disposal on to it.
 */
#include "map/flow/MapSceneState.h"

namespace HotFix_Project {

namespace {

template <class... States>
void AddStates(MapSceneStateController::Machine& machine) {
  (machine.AddState(std::make_shared<States>()), ...);
}

}  // namespace

void MapSceneStateController::InitStateMachine() {
  _stateMachine = std::make_unique<Machine>(_context);
  _stateMachine->changeType = Frame::StateChangeType::Immediately;
  AddStates<InitMapState, EnterMapState, MapVisionDataInitState, MapShowState, SceneMapState,
            SceneAbbreviatedMapState, SceneOfficialState>(*_stateMachine);
}

void MapSceneStateController::UpdateController() { _stateMachine->Update(); }
void MapSceneStateController::Dispose() {
  // Disposal may come before InitStateMachine; UpdateController and StateMachine() may not, as
  // they use the machine unchecked.
  if (_stateMachine) _stateMachine->Destroy();
}

}  // namespace HotFix_Project
