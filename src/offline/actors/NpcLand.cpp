/*
 * Runs the fight for a land from the defending side. The first attacker to arrive wakes the
 * garrison through AttackState, which has SActorController make a defender or turns those already
 * awake on him. When the garrison's target leaves, another attacker takes his place; when the last
 * one has left, the defenders stand down and the land may heal. Blows land on the land's own
 * power, and the defenders fall together with it. Land, bar and defenders come from pools and go
 * back there, so each must let go of its bar, model or mind first.
 */
#include "offline/actors/NpcLand.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapBars.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "offline/actors/SAIController.h"
#include "offline/actors/SActorController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapManager.h"
#include "schema/save.h"

namespace HotFix_Project::VQD {

using Engine::Vector3;

namespace {

// Does the same to each, whatever happens to the list meanwhile.
template <class T, class Action>
void ForEach(std::vector<Engine::Ref<T>> actors, Action action) {
  // The list comes by value: what an action does to the land's own list cannot upset this loop.
  for (const Engine::Ref<T>& actor : actors)
    if (actor) action(*actor);
}

template <class T>
void AddOnce(std::vector<Engine::Ref<T>>& list, T* actor) {
  if (std::find(list.begin(), list.end(), actor) == list.end()) list.push_back(actor);
}

}  // namespace

void NpcLand::Init(const NpcLandParam& param) {
  uid = param.uid;
  index = param.index;
  landListIndex = param.landListIndex;
  landPos = param.landPos;
  landNpcMeta = param.landNpcMeta;
  _power = landNpcMeta->power;
  _curPower(_power);
  // Counted from the tile's corner; Center asks for the middle by passing true.
  roundPosList = LandUtils::GetLandRoundPos(MapUtils::GridPosToWorldPos(landPos.x, landPos.y));
}

void NpcLand::Dispose() {
  RecycleBar();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::NPCLand);
}

void NpcLand::UpdateOwnerSoldier(PlayerSoldier* soldier) { ownerSoldier = soldier; }

Vector3 NpcLand::Center() const { return MapUtils::GridPosToWorldPos(landPos.x, landPos.y, true); }

// Whose it is

LandCacheData NpcLand::Record() const { return {.metaId = landNpcMeta->id, .landIndex = index}; }

MapLandNodeData* NpcLand::LandData() {
  // Only a record that was found is kept. While there is none, each call asks the map again and so
  // notices when the land becomes the player's.
  if (!_landData) _landData = GameData::Instance().MapSceneData->GetMapLandDataByIndex(index);
  return _landData;
}

void NpcLand::OccupiedState() {
  // Forgets the kept record so that the next line fetches the one the map has now.
  _landData = nullptr;
  LandData();
  _curPower(0);
}

bool NpcLand::CheckIsCanPlaceholder() {
  const MapLandNodeData* land = LandData();
  return land && !land->IsCityBase() && !ownerSoldier;
}

// Its attackers

Vector3 NpcLand::GetTargetPos(Vector3 startPos) {
  // Twelve attackers can hold places at once; for the thirteenth the list is filled again. Without
  // that min_element would return the end, which is read and erased below. From then on two may
  // share a place.
  if (roundPosList.empty()) {
    Debug::LogError("NpcLand GetTargetPos error roundPosList.Count = 0");
    roundPosList = LandUtils::GetLandRoundPos(MapUtils::GridPosToWorldPos(landPos.x, landPos.y));
  }
  auto nearest = std::min_element(roundPosList.begin(), roundPosList.end(), [&](Vector3 a, Vector3 b) {
    return glm::distance(a, startPos) < glm::distance(b, startPos);
  });
  Vector3 position = *nearest;
  // Taken off the list, so nobody else gets it until RecycleTargetPos gives it back.
  roundPosList.erase(nearest);
  return position;
}

void NpcLand::AddAttackSoldier(PlayerSoldier* playerSoldier) { AddOnce(attackSoldierList, playerSoldier); }

void NpcLand::RemoveAttackSoldier(PlayerSoldier* playerSoldier) {
  // Entries whose soldier no longer exists go too, which lets ChooseAttackTarget use each attacker
  // unchecked. It must happen before the choice, or the one who leaves could be chosen again.
  std::erase_if(attackSoldierList, [&](const auto& other) { return !other || other == playerSoldier; });
  if (attackTargetSoldier == playerSoldier || !attackTargetSoldier) {
    attackTargetSoldier = _isAttackState ? ChooseAttackTarget() : nullptr;
    if (attackTargetSoldier) TrySpawnNpcSoldier(attackTargetSoldier);
  }
  // While others still attack, or once the land has fallen, there is nothing to calm down or heal.
  if (!attackSoldierList.empty() || IsDead()) return;
  _isAttackState = false;
  ChangeToStand();
}

// Who is there already, before those on their way.
PlayerSoldier* NpcLand::ChooseAttackTarget() const {
  constexpr float reach = 0.5f;
  const NpcSoldier* defender = garrisonSoldierList.empty() ? nullptr : garrisonSoldierList.front().Get();
  for (const auto& attacker : attackSoldierList) {
    // Without a defender awake, nearness cannot be judged and only those already striking count as
    // present.
    bool isNear = defender && glm::distance(attacker->Position(), defender->Position()) <= reach;
    if (isNear || attacker->CheckIsAttackState()) return attacker;
  }
  return attackSoldierList.empty() ? nullptr : attackSoldierList.front().Get();
}

void NpcLand::RemoveAllAttacker() {
  _isAttackState = false;
  attackTargetSoldier = nullptr;
  attackSoldierList.clear();
  ChangeToStand();
}

// Its defenders

void NpcLand::AttackState(PlayerSoldier* triggerSoldier) {
  // Later arrivals change nothing: the garrison keeps to its first target until
  // RemoveAttackSoldier finds him gone.
  if (_isAttackState) return;
  _isAttackState = true;
  attackTargetSoldier = triggerSoldier;
  TrySpawnNpcSoldier(triggerSoldier);
}

void NpcLand::TrySpawnNpcSoldier(PlayerSoldier* triggerSoldier) {
  // A fallen land or one of the player's has nobody to wake, so what AttackState has just set is
  // taken back.
  if (IsDead() || LandData()) {
    _isAttackState = false;
    attackTargetSoldier = nullptr;
    return;
  }
  if (garrisonSoldierList.empty()) {
    SetBarState(true);
    // The new defender is given his target in there, hence the return.
    SMapManager::Instance().actorCtrl->AddNpcSoldier(*this, *triggerSoldier);
    return;
  }
  ForEach(garrisonSoldierList, [&](NpcSoldier& soldier) { soldier.SetSoldierAttackTarget(triggerSoldier); });
}

void NpcLand::AddGarrisonSoldier(NpcSoldier* npcSoldier) { AddOnce(garrisonSoldierList, npcSoldier); }

void NpcLand::ChangeToStand() {
  constexpr float barTime = 0.5f;  // that the healed land still shows its bar
  ForEach(garrisonSoldierList, [](NpcSoldier& soldier) { soldier.ToStand(); });
  if (IsDead()) return;
  const auto* setting = Game::Meta::MetaDemo_Setting::Inst();
  // In this mode lost power stays lost between attacks, and the bar remains visible until the land
  // is whole. Otherwise the land heals fully at once, below.
  if (setting && setting->landHpMode) {
    if (CurPower() == Power()) SetBarState(false);
    return;
  }
  _curPower(Power());
  RefreshBar();
  Engine::CallAfter(this, barTime, [this] {
    // A new attack within the half second keeps the bar. One already recycled is left alone,
    // because SetBarState would make another just to hide it.
    if (!_isAttackState && _landBar) SetBarState(false);
  });
}

void NpcLand::TakeDamage(int64_t damage) {
  Actor::TakeDamage(damage);
  if (!IsDead()) return RefreshBar();
  RecycleBar();
  GarrisonSoldierDead();
}

void NpcLand::OnDead() {
  Actor::OnDead();
  _isAttackState = false;
}

void NpcLand::GarrisonSoldierDead() {
  attackTargetSoldier = nullptr;
  // The land lets go of its garrison before anybody dies, so whatever a death sets off finds no
  // defenders here.
  std::vector<Engine::Ref<NpcSoldier>> garrison = std::move(garrisonSoldierList);
  garrisonSoldierList.clear();
  ForEach(std::move(garrison), [](NpcSoldier& soldier) { soldier.OnDead(); });
}

// Its bar

MapLandBarWindow* NpcLand::LandBar() {
  if (_landBar) return _landBar.get();
  _landBar = MapResController::GetLandBarWindow();
  if (_landBar && _landBar->Anchor()) _landBar->Anchor()->SetPosition(Center());
  RefreshBar();
  return _landBar.get();
}

void NpcLand::RefreshBar() {
  // Uses the field and not LandBar(), which itself calls this method.
  if (_landBar) _landBar->SetData(BarPower{.current = CurPower(), .full = Power()});
}

void NpcLand::SetBarState(bool state) {
  if (MapLandBarWindow* bar = LandBar(); bar && bar->go) bar->go->SetActive(state);
}

void NpcLand::RecycleBar() {
  if (_landBar) MapResController::RecycleLandInfoWindow(_landBar);
  _landBar = nullptr;
}

// Soldiers that defend

void NpcSoldier::Init(const std::shared_ptr<SoldierInfo>& info, Engine::Object* root) {
  Soldier::Init(info, root);
  RefreshHitEffect(info->meta->NpcHitEffect());
  if (root) root->tag = "NPC";
  PlaySynthesisFialdAnim();
}

bool NpcSoldier::Lossless() const {
  // Blows go to the land, so whether he is unhurt is read from its power.
  return ownerLand ? ownerLand->CurPower() == ownerLand->Power() : Soldier::Lossless();
}

void NpcSoldier::SetBarState(bool state) {
  if (ownerLand) ownerLand->SetBarState(state);
}

void NpcSoldier::OnAnimEvent(std::string_view) {
  SMapManager::Instance().actorCtrl->PlayNpcAttackEffect(this);
}

void NpcSoldier::SetSoldierAttackTarget(PlayerSoldier* target) {
  if (target) aiManager->AttackTarget(*target);
}

void NpcSoldier::OnDead() {
  UnRegisterAnimEventCallBack();
  Soldier::OnDead();
  DisposeAI();
  // Last, because it hands this object to the pool, from which it may be issued again.
  Dispose();
}

void NpcSoldier::Dispose() {
  Soldier::Dispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::NPCSoldier);
}

// Places around a land

std::vector<Vector3> LandUtils::GetLandRoundPos(Vector3 startPos) {
  constexpr float size = 2, offset = 0.3f;
  constexpr int32_t count = 3;  // on each side
  std::vector<Vector3> places;
  for (bool isAlongX : {true, false}) {
    for (float side : {0.0f, size}) {
      for (int32_t i = 1; i <= count; i++) {
        // For i from 1 to 3 this gives about 0.37, 1.03 and 1.7 along a side of 2. Two directions
        // with two sides of three places make the twelve.
        float along = size / count * i - offset;
        places.push_back(startPos + (isAlongX ? Vector3(along, 0, side) : Vector3(side, 0, along)));
      }
    }
  }
  return places;
}

}  // namespace HotFix_Project::VQD
