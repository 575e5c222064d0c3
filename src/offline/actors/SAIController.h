// A soldier's mind: it stands, walks or fights, and is in one of these states at a time. It works once in
// every late frame while its soldier lives.
#pragma once

#include "Code/Framework/core/StateMachine.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;
class Soldier;

enum class MoveToTargetType : int32_t {
  LandPlaceholder,  // to the land on which it will stand
  LandOccupied      // to a land that it attacks
};

// What the states of one soldier share.
struct ActorStateContext {
  Engine::Vector3 target{0};        // where it walks to
  Engine::Vector3 attackTarget{0};  // where it strikes
  Engine::Ref<PlayerSoldier> npcAckSoldier;
  Engine::Ref<NpcLand> soldierAckTarget;
  MoveToTargetType moveToTargetType = MoveToTargetType::LandPlaceholder;
  Engine::Ref<NpcLand> targetLand;
  float placeholderSpeed = 1;   // in the scene's units, home
  float armyViewMarchTime = 1;  // seconds, to an attack
  Soldier* owner = nullptr;
};

class SAIController : public Engine::Referable {
 public:
  using State = Frame::IState<ActorStateContext>;

  explicit SAIController(Soldier& soldier);
  ~SAIController() override;

  void Stop() { inited = false; }

  void ChangeToStand();
  void AttackTarget(PlayerSoldier& attackTarget);
  void MoveToNpcLandOccupied(NpcLand& targetNpcLand, float armyViewMarchTime);
  void MoveToNpcLandPlaceholder(NpcLand& targetNpcLand, float speed);

  State* GetCurState() const { return stateMachine.CurrentState().get(); }  // none before the first one
  ActorStateContext& GetContext() { return _context; }

 private:
  void LateUpdate();

  // A soldier may go while the others take their turns, which must not reach it any more.
  const Engine::Callback<> lateUpdate = [self = Engine::Ref(this)] {
    if (self) self->LateUpdate();
  };
  ActorStateContext _context;
  Frame::StateMachine<ActorStateContext> stateMachine;
  bool inited = true;
};

}  // namespace HotFix_Project::VQD
