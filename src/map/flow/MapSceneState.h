// Which phase the map is in. The phases have no work of their own: whoever changes the phase does it.
#pragma once

#include <memory>

#include "Code/Framework/core/StateMachine.h"
#include "map/data/IMapController.h"

namespace HotFix_Project {

class MapSceneStateContext {};

using MapSceneState = Frame::IState<MapSceneStateContext>;
class InitMapState : public MapSceneState {};   // the scene is there
class EnterMapState : public MapSceneState {};  // the map is being entered
class MapVisionDataInitState : public MapSceneState {};
class MapShowState : public MapSceneState {};
class SceneMapState : public MapSceneState {};  // the player's hand is on the map
class SceneAbbreviatedMapState : public MapSceneState {};
class SceneOfficialState : public MapSceneState {};  // the officials' list covers it

class MapSceneStateController : public IMapController {
 public:
  using Machine = Frame::StateMachine<MapSceneStateContext>;

  void InitStateMachine();
  Machine& StateMachine() { return *_stateMachine; }

  void UpdateController() override;
  void Dispose() override;

 private:
  MapSceneStateContext _context;
  std::unique_ptr<Machine> _stateMachine;
};

}  // namespace HotFix_Project
