/*
 * Carries a soldier through marching, fighting, wounds and healing. Its current power is its
 * health, so the bar, the saved record and the fitness check all compare CurPower with Power.
 * StartMarch claims a place around a target, which is given back when the soldier turns to another
 * target, walks home or falls. TakeDamage ends either in OnDead, which returns the soldier to its
 * pool, or in StayHurtAtHome, depending on whether treatment is in force. From there Treatment
 * takes the price, TreatmentLogic starts the wait and EndTreatment restores the power, perhaps at
 * a lower level.
 */
#include "offline/island/PlayerSoldier.h"

#include <cmath>

#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapBars.h"
#include "map/data/MapNodeData.h"
#include "map/draw/ActorAnimController.h"
#include "map/draw/ActorUtils.h"
#include "map/draw/MapResController.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SAIController.h"
#include "offline/actors/SActorController.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/island/LineManager.h"
#include "offline/island/MapDropController.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerGameData.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

constexpr float momentAtHome = 0.6f;  // before a soldier that has come home, or was put there, goes on

// A beaten soldier waits for its treatment. Else it dies, as it always does while soldiers attack by
// themselves.
bool IsTreatmentInForce() {
  return SGameConfig::enableTreatmentMode &&
         TheIsland().mapCtrl->LandMode() == MapOccupiedLandMode::Initiative;
}

}  // namespace

void PlayerSoldier::Init(const SoldierParam& paramData) {
  Soldier::Init(paramData);
  if (rootTr) rootTr->tag = "Soldier";
  PlaySpanwAnim();
  TryInitDamageState();
}

void PlayerSoldier::Init(const std::shared_ptr<SoldierInfo>& info, Object* root) {
  Soldier::Init(info, root);
  RefreshHitEffect(info->meta->HitEffect());
}

void PlayerSoldier::Dispose() {
  // What the soldier borrowed or drew is given up first. Its own return to the pool comes last,
  // because from then on the object may serve as another soldier.
  CancelDrawLine();
  DestoryMarchStateModel();
  MapResController::RecycleMapGameObj(_mapDamageStateTr, SMapConst::MapDamageStateEffect);
  MapResController::RecycleMapGameObj(_previewArmyTipsEffect, SMapConst::MapPreviewArmyTipsEffect);
  if (_uiSoldierBar) MapResController::RecycleSoldierInfoWindow(std::exchange(_uiSoldierBar, nullptr));
  Soldier::Dispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::PlayerSoldier);
}

// Its model

void PlayerSoldier::RefreshModelLogic(Object* root) {
  Soldier::RefreshModelLogic(root);
  // The ghost is a copy of the model's child, so a new model needs a new ghost.
  SpawnhMarchStateModel();
}

void PlayerSoldier::UpdateModel(const std::string& newModel) {
  // The place is read now, while the old model is still there to be asked.
  const Vector3 place = Position();
  // What hangs on the old model doesn't wait in the pool with it.
  if (_mapDamageStateTr) _mapDamageStateTr->SetParent(nullptr);
  // The old model goes back under its own path, so asset may change only after this line.
  MapResController::RecycleMapGameObj(rootTr, soldierInfo->ModelPath());
  soldierInfo->asset = newModel;
  Object* root = MapResController::GetMapGameObj(soldierInfo->ModelPath());
  if (!root) return;
  root->SetPosition(place);
  root->tag = "Soldier";
  RefreshModelLogic(root);
  ToStandState();
  // Hangs the wound mark, which was unhooked above, on the new model.
  TryInitDamageState();
  RefreshBarPos();
}

void PlayerSoldier::UpdateSoldierMeta(const MetaDemo_Soldier& newMeta) {
  soldierInfo->meta = &newMeta;
  // Full and current power are set together, so whatever was missing before is filled up.
  soldierInfo->power = _power = newMeta.power;
  _curPower(newMeta.power);
  ShowBar();
  RefreshHitEffect(newMeta.HitEffect());
}

void PlayerSoldier::OnAnimEvent(std::string_view) { TheIsland().actorCtrl->PlaySoldierAttackEffect(this); }

void PlayerSoldier::TriggerEffect(const char* trigger) {
  if (_effectAnim) _effectAnim->SetTrigger(trigger);
}

void PlayerSoldier::ToStandState() {
  Soldier::ToStandState();
  // ResetDir asks again whether the soldier stands, since it may have set off within this tenth of
  // a second.
  Engine::CallAfter(this, 0.1, {this, &PlayerSoldier::ResetDir});
}

// Away from the city, as a guard.
void PlayerSoldier::ResetDir() {
  if (!CheckIsStandState() || !rootTr) return;
  const Vector3 city = TheIsland().mapCtrl->mainCityWorldPos;
  ActorUtils::SetDirState(animCtrl, dirTr, city, Position(), ActorAnimController::State::stand,
                          Engine::Normalized(Position() - city));
}

// Its bar

void PlayerSoldier::ShowBar() {
  if (!_uiSoldierBar) _uiSoldierBar = MapResController::GetSoldierBarWindow();
  RefreshBarPos();
  RefreshBar();
  SetBarState(true);
}

void PlayerSoldier::RefreshBar() {
  if (_uiSoldierBar) _uiSoldierBar->SetData(BarPower{.current = CurPower(), .full = Power()});
}

void PlayerSoldier::SetBarState(bool state) {
  if (!_uiSoldierBar || !_uiSoldierBar->go) return;
  if (state) _uiSoldierBar->go->SetActive(true);
  // A state of false hides only the health display and leaves go active; MoveToLandFinish is where
  // go is switched off. During treatment the display stays even at zero power.
  _uiSoldierBar->SetHPState(state && (treatmenting || !IsDead()));  // an empty one says nothing
}

void PlayerSoldier::RefreshBarPos() {
  Object* anchor = _uiSoldierBar ? _uiSoldierBar->Anchor() : nullptr;
  if (anchor && rootTr) anchor->SetPosition(SeenAt());
}

// Its land

void PlayerSoldier::UpdatePlaceholderLand(NpcLand* npcLand) {
  // The land may be null; the ghost then goes to the soldier's own position.
  placeholderLand = npcLand;
  RefreshBarPos();
  RefreshMarchStateModelPos();
}

void PlayerSoldier::AutoChangePlaceholderLandAndPos() {
  NpcLand* land = TheIsland().actorCtrl->GetWaitPlaceholderNpcLand(this);
  if (!land) return;
  UpdatePlaceholderLand(land);
  // StartMarch sets IsMarch and MoveToNpcLandPlaceholder does not, so moving without it means
  // walking home. It is kept in a variable because ToStandState below ends the moving. A soldier
  // on its way to a fight only gets the new land and keeps marching.
  const bool isWalkingHome = CheckIsMoveState() && !IsMarch;
  if (isWalkingHome) ToStandState();
  if ((isWalkingHome || CheckIsStandState()) && land->LandData()) {
    MoveModel(land->LandData()->worldPos);
    RefreshBarPos();
  }
}

// The caller must pass a land whose LandData is set, as TryAutoMoveToLand checks. The soldier is
// placed there at once, without walking, and placeholderLand is not changed here.
void PlayerSoldier::SetToLand(NpcLand* targetNpcLand) {
  MoveModel(targetNpcLand->LandData()->worldPos);
  ShowBar();
  SpawnhMarchStateModel();
  ToStandState();
  TheIsland().dropCtrl->TryOpenChestById(targetNpcLand->index);
  AutoAttackSoon();
  FloatLabelUtils::ShowPowerLabel(Power(), Position());
  PlaySpanwAnim();
}

void PlayerSoldier::AutoAttackSoon() {
  Engine::CallAfter(this, momentAtHome, [this] {
    // The conditions are tested when the time is up, not when it is set: meanwhile the mode may
    // have changed, the soldier may have left or fallen, or the other marches may have used up the
    // limit.
    if (TheIsland().mapCtrl->LandMode() == MapOccupiedLandMode::Auto && !IsDead() && CheckIsStandState() &&
        TheIsland().armyCtrl->MarchCount() < SGameConfig::maxMarchSoldierCount)
      SArmyUtils::TryAutoMarch(this, AutoTriggetType::LandPlaceholder);
  });
}

// Marching

void PlayerSoldier::StartMarch(NpcLand* target, float armyViewMarchTime) {
  IsMarch = true;
  MarchLandMode = TheIsland().mapCtrl->LandMode();
  // The place at the previous target has to go back while targetLand still names that land; the
  // next line overwrites it.
  TryRecycleTargetPos();
  targetLand = target;
  needRecycleTargetPos = true;
  aiManager->MoveToNpcLandOccupied(*target, armyViewMarchTime);
  RefreshMarchState(true);
  MarchLineDraw(placeholderLand ? placeholderLand->Center() : Position(), target->Center());
}

void PlayerSoldier::MoveToNpcLandPlaceholder(NpcLand* targetNpcLand, float speed) {
  RefreshMarchState(true);
  // This also clears needRecycleTargetPos, and it is not set again: a soldier going home claims no
  // place around its own land.
  TryRecycleTargetPos();
  targetLand = targetNpcLand;
  aiManager->MoveToNpcLandPlaceholder(*targetNpcLand, speed);
  MarchLineDraw(Position(), targetNpcLand->Center());
}

void PlayerSoldier::MoveToLandFinish() {
  CancelDrawLine();
  TheIsland().actorCtrl->RemoveInitiativeSoldierByFinishLogic(this);
  RefreshMarchState(false);
  // With treatment on but injuries off, a survivor is whole again for free: one that comes home
  // with 40 of 100 gets 100. In injury mode it keeps the 40 until it is treated.
  if (!SGameConfig::enableTreatmentMode || MetaDemo_Setting::Inst()->soldierInjuryMode || IsDead()) return;
  _curPower(Power());
  RefreshBar();
  Engine::CallAfter(this, momentAtHome, [this] {
    // The refilled bar is seen for a moment before it goes. If the soldier has set off again by
    // then, the bar stays.
    if (_uiSoldierBar && _uiSoldierBar->go && CheckIsStandState()) _uiSoldierBar->go->SetActive(false);
  });
}

// The place around the target is the next attacker's.
void PlayerSoldier::TryRecycleTargetPos() {
  // The flag is read and cleared in one step, so a place is returned only once however often this
  // is called. The place is taken from the AI's current target, so this has to run before the AI
  // gets a new one.
  if (!std::exchange(needRecycleTargetPos, false) || !targetLand) return;
  targetLand->RecycleTargetPos(aiManager->GetContext().target);
}

void PlayerSoldier::LeaveTarget() {
  // The place first, since giving it back needs targetLand, which is cleared below.
  TryRecycleTargetPos();
  if (targetLand) targetLand->RemoveAttackSoldier(this);
  targetLand = nullptr;
}

// On the side of the city on which he is seen to walk.
void PlayerSoldier::MarchLineDraw(Vector3 start, Vector3 target) {
  if (!SGameConfig::enableMarchLineDraw) return;
  CancelDrawLine();
  std::vector<Vector3> corners = way.Corners();
  // A way without corners still gives one straight line from start to target. The two ends are
  // replaced by the exact points, and a way of four corners gives three lines.
  corners.resize(std::max<size_t>(corners.size(), 2));
  corners.front() = start;
  corners.back() = target;
  for (size_t i = 1; i < corners.size(); i++)
    lineHandles.push_back(LineManager::Instance().DrawLine(corners[i - 1], corners[i], {}, 0.5f));
}

void PlayerSoldier::CancelDrawLine() {
  // The list is emptied as it is taken, so no line is handed back twice.
  for (int32_t handle : std::exchange(lineHandles, {})) LineManager::Instance().BackLine(handle);
}

void PlayerSoldier::SpawnhMarchStateModel() {
  // The ghost stands in for the march line, so it is made only where lines are not drawn, and only
  // if the model has a child to copy.
  if (SGameConfig::enableMarchLineDraw || !_effectAnim || _effectAnim->object.ChildCount() == 0) return;
  DestoryMarchStateModel();
  Object& ghost = Object::Clone(*_effectAnim->object.Child(0));
  ghost.SetPosition(Position());
  for (auto* sprite : ghost.GetAllBelow<Engine::SpriteRenderer>(true)) sprite->color.a = 0.5f;
  marchStateObj = &ghost;
  // It stays hidden until a march begins.
  RefreshMarchState(false);
}

void PlayerSoldier::DestoryMarchStateModel() {
  // The ghost is a clone and not from a pool, so it is destroyed instead of recycled.
  Engine::Destroy(marchStateObj.Get());
  marchStateObj = nullptr;
}

void PlayerSoldier::RefreshMarchState(bool state) {
  if (marchStateObj) marchStateObj->SetActive(state);
}

void PlayerSoldier::RefreshMarchStateModelPos() {
  if (!marchStateObj) return;
  MapLandNodeData* land = placeholderLand ? placeholderLand->LandData() : nullptr;
  marchStateObj->SetPosition(land ? land->worldPos : Position());
}

// Wounds and death

void PlayerSoldier::TakeDamage(int64_t damage) {
  // The base call can lead to OnDead, which puts this object into the pool. This reference shows
  // afterwards whether the members may still be touched.
  const Ref<PlayerSoldier> self = this;
  // The falling sound belongs to the blow that fells the soldier; one that was already down makes
  // none.
  const bool hasStood = !IsDead();
  Soldier::TakeDamage(damage);
  if (hasStood && (!self || IsDead())) SCommonUtils::PlaySound(SAudioConst::SoldierFall);
  if (!self) return;  // dead, and in the pool again
  RefreshBar();
  // A soldier of 100 that is left with 60 goes home in injury mode and otherwise fights on; at
  // zero it goes home in both.
  if (IsTreatmentInForce() && (IsDead() || MetaDemo_Setting::Inst()->soldierInjuryMode)) StayHurtAtHome();
}

// For good, unless it can be treated. Others still need to know what it was and where it stood, so it goes
// back to the pool last of all.
void PlayerSoldier::OnDead() {
  // TakeDamage goes on after this and sends the fallen soldier home, so it must keep its land, its
  // AI and its place among the living objects.
  if (IsTreatmentInForce()) return;
  IsMarch = false;
  UnRegisterAnimEventCallBack();
  Soldier::OnDead();
  LeaveTarget();
  if (NpcLand* land = placeholderLand) {
    // The land loses its owner before it is offered to others as free.
    land->UpdateOwnerSoldier(nullptr);
    TheIsland().actorCtrl->TryAddWaitPlaceholderLand(land);
    placeholderLand = nullptr;
  }
  // LeaveTarget above still asked the AI for the place to give back, so the AI goes only now.
  DisposeAI();
  Dispose();
}

bool PlayerSoldier::IsFit() const {
  // Wounds keep a soldier from fighting only if both settings are on. With 60 of 100 it is fit
  // without injury mode and unfit with it; at zero it is never fit.
  const bool mayBeHurt = !SGameConfig::enableTreatmentMode || !MetaDemo_Setting::Inst()->soldierInjuryMode;
  return !IsDead() && (mayBeHurt || Lossless());
}

bool PlayerSoldier::NeedsTreatment() const { return IsTreatmentInForce() && !IsFit(); }

void PlayerSoldier::StayHurtAtHome() {
  IsMarch = false;
  // Cancels the march timer too, which would otherwise end a march that this soldier has given up.
  TheIsland().armyCtrl->TryRemoveArmyMarchInfo(this);
  LeaveTarget();
  CancelDrawLine();
  PlaySelectAnim();
  RefreshBar();
  // It is put on its land at once, without walking; the bar has to be moved after it.
  if (placeholderLand) MoveModel(placeholderLand->Center());
  RefreshBarPos();
  ToStandState();
  RefreshMarchState(false);
  TheIsland().actorCtrl->PlayerSoldierDeadLogic(this);
  SetDamageState(true);
  SetBarState(true);
  SaveUtils::UpdateSoldierHP(Record(), CurPower());
}

void PlayerSoldier::SetPowerByRestore(int64_t hp) {
  _curPower(hp);
  RefreshBar();
  // A fallen soldier only gets its mark and its bar, while a wounded one takes the whole way
  // through StayHurtAtHome, which also saves it again. A fit one needs nothing more.
  if (IsDead()) {
    ShowBar();
    SetDamageState(true);
  } else if (!IsFit()) {
    StayHurtAtHome();
    ShowBar();
  }
}

void PlayerSoldier::TryInitDamageState() {
  if (!SGameConfig::enableTreatmentMode || !rootTr) return;
  // The mark is fetched once and then only hung on the current model. It starts hidden, and
  // SetDamageState shows it.
  if (!_mapDamageStateTr) {
    _mapDamageStateTr = MapResController::GetMapGameObj(SMapConst::MapDamageStateEffect);
    if (!_mapDamageStateTr) return;
    _mapDamageStateTr->SetActive(false);
  }
  _mapDamageStateTr->SetParent(rootTr, false);
  _mapDamageStateTr->SetLocalPosition({0, 0.3f, 0});
}

void PlayerSoldier::SetDamageState(bool state) {
  if (_mapDamageStateTr) _mapDamageStateTr->SetActive(state);
}

int64_t PlayerSoldier::TreatmentPrice() const {
  // A rate such as 0.3 may be a hair more than that, which must not cost a whole coin.
  constexpr double hair = 1e-6;
  // At a rate of 0.3 a cost of 10 gives 3 coins, even if the product comes out slightly above 3,
  // and a cost of 11 gives 3.3, which is rounded up to 4.
  const double price =
      MetaDemo_Setting::Inst()->soldierHealRate * static_cast<double>(soldierInfo->meta->cost);
  return static_cast<int64_t>(std::ceil(price * (1 - hair)));
}

// One in treatment is well again in the save: that is paid for.
SoldierCacheData PlayerSoldier::Record() const {
  return {.metaId = soldierInfo->meta->id,
          .hp = treatmenting ? Power() : CurPower(),
          .landIndex = placeholderLand ? placeholderLand->index : PlayerGameData::noLand};
}

void PlayerSoldier::Treatment(TreatmentCallback callBack) {
  // A second request during the wait shows the time left and charges nothing.
  if (treatmenting) return TellHowLong();
  const int64_t cost = TreatmentPrice();
  if (SaveUtils::ShownGold() < cost) return SCommonUtils::TipNoGold();
  TreatmentLogic(cost, std::move(callBack));
  SaveUtils::Treatment(cost);
}

void PlayerSoldier::TellHowLong() const {
  // Rounded up, so 0.2 seconds show as 1. At least 1 is shown because the treatment ends a little
  // after curedAt, when the difference is zero or less.
  const int32_t seconds = std::max(1, static_cast<int32_t>(std::ceil(curedAt - Engine::Time().now)));
  constexpr Vector3 aboveBar(0, 2, 0);
  FloatLabelUtils::ShowHealingLabel(seconds, Position() + aboveBar);
}

// It is paid for, so the save has a healthy soldier at once.
void PlayerSoldier::TreatmentLogic(int64_t treatmentCost, TreatmentCallback callBack) {
  // Set before the rest, because SetBarState shows an empty bar and Record reports full power only
  // while this is true.
  treatmenting = true;
  SCommonUtils::PlaySound(SAudioConst::SoldierHealing);
  if (treatmentCost > 0) FloatLabelUtils::ShowGoldLabel1(treatmentCost, Position());
  SetBarState(true);
  if (_uiSoldierBar) _uiSoldierBar->isTreatment = true;
  RefreshBar();
  SaveUtils::UpdateSoldierHP(Record(), Power());
  SetDamageState(false);
  PlaySelectAnim();
  curedAt = Engine::Time().now + MetaDemo_Setting::Inst()->soldierHealTime;
  // The extra tenth lets the healing time run out fully before the treatment ends.
  Engine::CallAfter(this, MetaDemo_Setting::Inst()->soldierHealTime + 0.1,
                    [this, callBack = std::move(callBack)] { EndTreatment(callBack); });
}

void PlayerSoldier::EndTreatment(const TreatmentCallback& callBack) {
  SCommonUtils::PlaySound(SAudioConst::SoldierHealFinished);
  // The power is filled before treatmenting is cleared, so Record gives full health before and
  // after the change.
  _curPower(Power());
  if (_uiSoldierBar) _uiSoldierBar->isTreatment = false;
  SetBarState(false);
  treatmenting = false;
  TheIsland().actorCtrl->ShowCureEffect(this);
  const MetaDemo_Soldier& old = *soldierInfo->meta;
  // Level 5 with a loss of 2 becomes 3, and level 2 with a loss of 3 stops at 1. If the level does
  // not fall, or no row is found for it, the soldier stays what it was.
  const int32_t newLevel = std::max(1, old.level - MetaDemo_Setting::Inst()->soldierHealLevelDown);
  const MetaDemo_Soldier* weaker =
      newLevel < old.level ? MetaDemo_Soldier::GetMetaListByLevel(newLevel, old.type) : nullptr;
  if (weaker) {
    UpdateSoldierMeta(*weaker);
    UpdateModel(weaker->Asset());
    // Saved only after the new meta is in place, since Record takes the id from it.
    SaveUtils::UpdateSoldier(Record());
  } else {
    SaveUtils::UpdateSoldierHP(Record(), Power());  // it may have changed its land meanwhile
  }
  // The callback comes after the saving, so it meets a soldier that is healed and no longer in
  // treatment.
  if (callBack) callBack(this);
  PlaySpanwAnim();
}

void PlayerSoldier::PreviewArmyState(bool isShow) {
  // Asking again while the sign is up must not start its animation anew.
  if (isShow && _previewArmyTipsEffect && _previewArmyTipsEffect->IsActive()) return;
  if (isShow && _effectAnim && rootTr) {
    if (!_previewArmyTipsEffect)
      _previewArmyTipsEffect = MapResController::GetMapGameObj(SMapConst::MapPreviewArmyTipsEffect);
    if (_previewArmyTipsEffect)
      _previewArmyTipsEffect->SetPosition(Position() +
                                          Vector3(0, SMapConst::MapPreviewArmyTipsEffectOffset, 0));
    PlayPreviewArmyAnim();
  }
  if (_previewArmyTipsEffect) _previewArmyTipsEffect->SetActive(isShow);
}

}  // namespace HotFix_Project::VQD
