// A soldier on the island, the player's or a land's: a model in the scene, what the table says of its kind,
// and a mind of its own that stands, walks and fights (SAIController).
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Math.h"
#include "offline/actors/Actor.h"
#include "offline/actors/Footpath.h"

namespace Engine {
class Animator;
class Object;
}  // namespace Engine
namespace Game::Meta {
struct MetaDemo_Soldier;
}

class ActorAnimController;

namespace HotFix_Project {
class MapArmyBattleEffect;
}

namespace HotFix_Project::VQD {

class SAIController;

struct SoldierInfo {
  static int64_t totalPower();  // of the player's soldiers, as the main screen shows it

  const Game::Meta::MetaDemo_Soldier* meta = nullptr;
  int32_t uid = 0;
  int64_t power = 50;  // full
  std::string asset;   // names its model

  std::string ModelPath() const { return ModelPath(asset); }
  static std::string ModelPath(const std::string& asset);
};

struct SoldierParam {
  std::shared_ptr<SoldierInfo> soldierInfo;
  Engine::Object* root = nullptr;  // the model, at its place in the scene
};

class Soldier : public Actor {
 public:
  std::shared_ptr<SoldierInfo> soldierInfo;
  Engine::Ref<Engine::Object> rootTr, dirTr;  // the model, and what turns to where it looks
  Engine::Ref<ActorAnimController> animCtrl;
  int32_t armyMarchCountUID = 0;  // the army that it was last sent with
  std::unique_ptr<SAIController> aiManager;
  bool IsMarch = false;  // on its way to attack
  Footpath way;          // on which it is seen, or was last

  Soldier();
  ~Soldier() override;

  virtual void Init(const SoldierParam& paramData);
  void Dispose() override;
  virtual bool Lossless() const { return CurPower() == Power(); }  // nothing has hurt it
  virtual void Init(const std::shared_ptr<SoldierInfo>& info, Engine::Object* root);
  virtual void RefreshHitEffect(const std::string& hitEffect);
  virtual void RefreshModelLogic(Engine::Object* root);  // it has another model
  virtual void OnAnimEvent(std::string_view) {}          // a blow lands
  virtual void SetBarState(bool) {}
  virtual void RefreshBarPos() {}
  virtual void ToStandState();

  bool CheckIsStandState() const;
  bool CheckIsMoveState() const;
  bool CheckIsAttackState() const;

  Engine::Vector3 Position() const;  // by which the game reckons
  Engine::Vector3 SeenAt() const;    // a little aside of that, on its way around things and in a fight
  void ShowAt(Engine::Vector3 place);
  void PlayAttackEffect(Engine::Vector3 position);
  void PlaySynthesisFialdAnim();
  void UnRegisterAnimEventCallBack();
  void DisposeAI();  // it does nothing more by itself

 protected:
  Engine::Ref<Engine::Animator> _effectAnim;

 private:
  void SetAttackAnim();
  void ShowLevel();

  Engine::Ref<Engine::Object> figureTr;  // what is seen of the model

  std::unique_ptr<MapArmyBattleEffect> _hitEffect;
};

}  // namespace HotFix_Project::VQD
