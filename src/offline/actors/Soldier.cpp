/*
 * Ties a soldier's data to a model in the scene. Init stores the data, makes the mind and sets the
 * power, then RefreshModelLogic finds the parts of the model that the later calls work on; it can
 * run again when the model changes. The game reckons with the root's position, while the figure
 * below it may be shown a little aside. Most calls do nothing when the part they need is not
 * there.
 */
#include "offline/actors/Soldier.h"

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Resources.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "map/draw/ActorAnimController.h"
#include "map/draw/MapArmyBattleEffect.h"
#include "offline/actors/ActorStates.h"
#include "offline/actors/SActorController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

namespace {

constexpr float blowHeight = 0.4f;

bool HaveSoldiersOwnHitEffects() {
  const auto* setting = Game::Meta::MetaDemo_Setting::Inst();
  return setting && setting->soldierHitEffectMode;
}

// Casting a null state gives null, so a soldier with no mind or no present state is in none of
// them.
template <class State>
bool IsIn(const std::unique_ptr<SAIController>& ai) {
  return ai && dynamic_cast<State*>(ai->GetCurState());
}

}  // namespace

int64_t SoldierInfo::totalPower() {
  const auto& actors = SMapManager::Instance().actorCtrl;
  return actors ? actors->TotalPower() : 0;
}

std::string SoldierInfo::ModelPath(const std::string& asset) {
  return Engine::Format(SMapConst::SoldierModelPath, {asset});
}

Soldier::Soldier() = default;
Soldier::~Soldier() = default;

void Soldier::Init(const SoldierParam& paramData) { Init(paramData.soldierInfo, paramData.root); }

// The info must not be null, as it is read at once. The model comes last, because its level badge
// is chosen from soldierInfo.
void Soldier::Init(const std::shared_ptr<SoldierInfo>& info, Engine::Object* root) {
  soldierInfo = info;
  uid = info->uid;
  aiManager = std::make_unique<SAIController>(*this);
  _power = info->power;
  _curPower(info->power);
  RefreshModelLogic(root);
}

void Soldier::Dispose() {
  _hitEffect = nullptr;
  Actor::Dispose();
}

Engine::Vector3 Soldier::Position() const { return rootTr ? rootTr->Position() : Engine::Vector3(0); }
// Adds the figure's local offset as it stands, which ShowAt reverses. With the root at (3, 0, 2)
// and an offset of (0.5, 0, 0) the soldier is seen at (3.5, 0, 2).
Engine::Vector3 Soldier::SeenAt() const {
  return rootTr && figureTr ? rootTr->Position() + figureTr->LocalPosition() : Position();
}
void Soldier::ShowAt(Engine::Vector3 place) {
  if (rootTr && figureTr) figureTr->SetLocalPosition(place - rootTr->Position());
}

// The model

void Soldier::RefreshModelLogic(Engine::Object* root) {
  // Set even when the root is null; Position() then gives zero.
  rootTr = root;
  if (!root) return;
  root->SetActive(true);
  dirTr = root->FindChild("Dir");
  figureTr = root->FindBelow("Figure");
  // Place minus root position is zero here, so the figure goes back to the root and keeps no
  // offset from before.
  ShowAt(Position());
  animCtrl = root->GetBelow<ActorAnimController>(true);
  const Engine::Object* effect = root->FindChild("EffectAnim");
  _effectAnim = effect ? effect->Get<Engine::Animator>() : nullptr;
  // Both calls at the end need this check: SetAttackAnim uses animCtrl without asking again, and a
  // model without it gets no badge either.
  if (!animCtrl) {
    Debug::LogError("{0},not find animController!!!!!!!!!", root->name);
    return;
  }
  if (auto* sprite = animCtrl->object.Get<Engine::SpriteRenderer>()) sprite->color = {};
  SetAttackAnim();
  ShowLevel();
}

// What defends the lands has none.
void Soldier::ShowLevel() {
  Engine::Object* badge = rootTr->FindBelow("Level");
  if (!badge) return;
  // Without a table row the level counts as 0 and the badge is hidden; level 3 loads the sprite
  // "level3".
  const int32_t level = soldierInfo->meta ? soldierInfo->meta->level : 0;
  badge->SetActive(level > 0);
  if (level > 0)
    badge->Get<Engine::SpriteRenderer>()->sprite =
        Engine::Resources::Load<Engine::Sprite>(Engine::Format("Res/Atlas/MapMarks/level{0}", {level}));
}

// Each blow of an attack is told to the soldier. All models of a kind share their clips, so whoever comes
// first marks the blow in them.
void Soldier::SetAttackAnim() {
  constexpr float blowTime = 0.02f;
  // The callback captures this, so it must not outlive the soldier; UnRegisterAnimEventCallBack
  // takes it off the model.
  animCtrl->RegisterAnimEventCallBack([this](std::string_view text) { OnAnimEvent(text); });
  Engine::Animator* animator = animCtrl->Anim();
  if (!animator || !animator->animations) return;
  // Clips that already have events are left alone. Otherwise every further soldier of the kind
  // would add another mark, and one blow would be told several times.
  for (Engine::AnimationClip& clip : animator->animations->clips)
    if (clip.name.ends_with("_attack") && clip.events.empty())
      clip.events.push_back({blowTime, "AnimEvent", clip.name});
}

void Soldier::UnRegisterAnimEventCallBack() {
  if (animCtrl) animCtrl->UnRegisterAnimEventCallBack();
}

void Soldier::PlaySynthesisFialdAnim() {
  if (_effectAnim) _effectAnim->SetTrigger("hecheng_shibai");
}

// An empty name removes the effect. While the setting is off, the call changes nothing.
void Soldier::RefreshHitEffect(const std::string& hitEffect) {
  if (!HaveSoldiersOwnHitEffects()) return;
  _hitEffect = nullptr;
  if (!hitEffect.empty())
    _hitEffect = std::make_unique<MapArmyBattleEffect>(
        Engine::Format(SMapConst::MapRoleHitEffect, {hitEffect}), SMapConst::MapSoldierAckEffectTime);
}

// The setting is asked again here, so an effect made earlier stays unseen once it is off.
void Soldier::PlayAttackEffect(Engine::Vector3 position) {
  if (HaveSoldiersOwnHitEffects() && _hitEffect)
    _hitEffect->ShowEffect(position + Engine::Vector3(0, blowHeight, 0));
}

// What it does

void Soldier::ToStandState() {
  if (aiManager) aiManager->ChangeToStand();
}

void Soldier::DisposeAI() {
  if (aiManager) aiManager->Stop();
}

bool Soldier::CheckIsStandState() const { return IsIn<StandState>(aiManager); }
bool Soldier::CheckIsMoveState() const { return IsIn<MoveState>(aiManager); }
bool Soldier::CheckIsAttackState() const { return IsIn<AttackState>(aiManager); }

}  // namespace HotFix_Project::VQD
