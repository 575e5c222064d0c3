#include "offline/actors/SActorController.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapMusic.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/SAIController.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/island/MapDropController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix_Project::VQD {

using Engine::Ref, Engine::Vector2Int, Engine::Vector3;
using Game::Meta::MetaDemo_Npc, Game::Meta::MetaDemo_Setting, Game::Meta::MetaDemo_Soldier;

namespace {

SMapManager& Island() { return SMapManager::Instance(); }

std::string ModelPath(const Soldier& soldier) {
  return Engine::Format(SMapConst::SoldierModelPath, {soldier.soldierInfo->asset});
}

// With a model of its own, at that place.
template <class T>
T* NewSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo, MapObjPoolType type, Vector3 position) {
  Engine::Object* model =
      MapResController::GetMapGameObj(Engine::Format(SMapConst::SoldierModelPath, {soldierInfo->asset}));
  if (model) model->SetPosition(position);
  T* soldier = MapObjPool::GetMapObj<T>(type);
  soldier->Init(SoldierParam{soldierInfo, model});
  return soldier;
}

bool MustBeUnhurtToFight() {
  return SGameConfig::enableTreatmentMode && MetaDemo_Setting::Inst()->soldierInjuryMode;
}

int32_t FreeMarches() { return SGameConfig::maxMarchSoldierCount - Island().armyCtrl->MarchCount(); }

}  // namespace

SActorController::SActorController()
    : _soldierSpawnEffect(SMapConst::MapSoldierSpawnEffect, SMapConst::MapSoldierSpawnEffectTime),
      _npcSpawnEffect(SMapConst::MapNpcSpawnEffect, SMapConst::MapSoldierSpawnEffectTime),
      _soldierDeadEffect(SMapConst::MapSoldierDeadEffect, SMapConst::MapSoldierDeadEffectTime),
      _npcDeadEffect(SMapConst::MapNpcDeadEffect, SMapConst::MapSoldierDeadEffectTime),
      _soldierAckEffect(SMapConst::MapSoldierAckEffect, SMapConst::MapSoldierAckEffectTime),
      _npcAckEffect(SMapConst::MapNpcAckEffect, SMapConst::MapNpcAckEffectTime),
      _cureEffect(SMapConst::MapCureEffect, SMapConst::MapSoldierSpawnEffectTime) {
  Actor::actorDead().Add({this, &SActorController::OnActorDead});
}

SActorController::~SActorController() { Actor::actorDead().Remove({this, &SActorController::OnActorDead}); }

// The actors go with their island.
void SActorController::Dispose() {
  _guards.End();
  Actor::actorDead().Remove({this, &SActorController::OnActorDead});
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic)) {
    if (!soldier) continue;
    RecycleSoldierModel(*soldier);
    soldier->Dispose();
  }
  for (auto [uid, soldier] : Table<int32_t, NpcSoldier>(_allNpcSoldierDic)) {
    if (!soldier) continue;
    RecycleSoldierModel(*soldier);
    soldier->Dispose();
  }
  for (auto [index, land] : Table<int32_t, NpcLand>(_npcLandActorDic))
    if (land) land->Dispose();
  _allActorDic.Clear();
  _allPlayerSoldierDic.Clear();
  _allNpcSoldierDic.Clear();
  _npcLandActorDic.Clear();
  _waitPlaceholderNpcLandActorList.clear();
}

// Who there is

NpcLand* SActorController::GetUnoccupiedNpcLandByPos(Vector2Int pos) const {
  NpcLand* land = GetNpcLandByIndex(MapUtils::GetIndexFromGrid(pos));
  if (!land || !land->LandData()) return land;
  Debug::LogError("try GetUnoccupiedNpcLandByPos Error pos=({0}, {1}) LandData not null!", pos.x, pos.y);
  return nullptr;
}

std::vector<NpcLand*> SActorController::GetNpcLandDataList() const {
  std::vector<NpcLand*> lands;
  for (const auto& [index, land] : _npcLandActorDic) {
    if (lands.size() == 2) break;
    const MapLandNodeData* data = land ? land->LandData() : nullptr;
    if (data && !data->IsCityBase()) lands.push_back(land);
  }
  return lands;
}

bool SActorController::HaveSoldierByLevel(int32_t level) const {
  return std::any_of(_allPlayerSoldierDic.begin(), _allPlayerSoldierDic.end(), [&](const auto& entry) {
    return entry.second && entry.second->soldierInfo->meta->level >= level;
  });
}

std::vector<PlayerSoldier*> SActorController::CheckIsContainsSameSoldier(int32_t level) const {
  Engine::OrderedMap<int32_t, PlayerSoldier*> firstOfKind;
  for (const auto& [uid, soldier] : _allPlayerSoldierDic) {
    if (!soldier || soldier->IsDead() || !soldier->Lossless() || !soldier->CheckIsStandState()) continue;
    const MetaDemo_Soldier& meta = *soldier->soldierInfo->meta;
    if (level >= 1 && meta.level != level) continue;
    if (PlayerSoldier* first = firstOfKind.Get(meta.id)) return {first, soldier};
    firstOfKind.Add(meta.id, soldier);
  }
  return {};
}

bool SActorController::CheckMarchingSoldierCountOutMax(int32_t curTrainQueueCount) const {
  if (Island().mapCtrl->LandMode() == MapOccupiedLandMode::Initiative) return false;
  int32_t soldiers = static_cast<int32_t>(_allPlayerSoldierDic.Count());
  Debug::LogWarning(
      "this._allPlayerSoldierDic.Count={0},curTrainQueueCount={1},SGameConfig.maxMarchSoldierCount={2}",
      soldiers, curTrainQueueCount, *SGameConfig::maxMarchSoldierCount);
  return std::max(soldiers, curTrainQueueCount) >= SGameConfig::maxMarchSoldierCount;
}

int64_t SActorController::TotalPower() const {
  int64_t power = 0;
  for (const auto& [uid, soldier] : _allPlayerSoldierDic)
    if (soldier && !soldier->IsDead()) power += soldier->Power();
  return power;
}

void SActorController::CalcTotalPower() { GameFrame::DispatchEvent(ME_RefreshPower()); }

// The player's soldiers

void SActorController::Init() {
  if (SimulationDataCenter::Instance().playerGameData->playerCacheData.soldierList.Empty()) {
    AddFirstSoldiers();
  } else {
    AddSavedSoldiers();
  }
  CalcTotalPower();
  _guards.Begin();
}

void SActorController::AddFirstSoldiers() {
  const std::vector<int32_t>& first = MetaDemo_Setting::Inst()->initialSoldier;
  const bool isGuided = GuideSwitch::guidePlan1();
  if (isGuided || !first.empty()) Island().TellGuides(&PlayerGuide::OnGameBegins);
  if (isGuided) return;
  for (int32_t id : first) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(id);
    if (!row) continue;
    AddSoldierByMeta(*row);
  }
}

// One whose row or land is gone stays in the save: a later version may know it again.
void SActorController::AddSavedSoldiers() {
  std::vector<SoldierCacheData> saved;
  for (const auto& [land, soldier] :
       SimulationDataCenter::Instance().playerGameData->playerCacheData.soldierList)
    saved.push_back(*soldier);
  for (const SoldierCacheData& record : saved) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(record.metaId);
    NpcLand* land = GetNpcLandByIndex(record.landIndex);
    if (!row || !land || !land->LandData()) {
      Debug::LogError("A saved soldier finds no place: id={0},landIndex={1}", record.metaId,
                      record.landIndex);
      continue;
    }
    PlayerSoldier* soldier = NewPlayerSoldier(GetSoldierInfo(*row));
    land->ownerSoldier = soldier;
    TryRemoveWaitPlaceholderLand(land);
    soldier->UpdatePlaceholderLand(land);
    soldier->SetToLand(land);
    soldier->SetPowerByRestore(std::clamp<int64_t>(record.hp, 0, soldier->Power()));
    if (record.hp < 1) CheckIsAutoAttackLand();
    _soldierSpawnEffect.ShowEffect(soldier->Position());
  }
  // Where a village has been founded since, there is no room for them.
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic))
    if (Island().mapCtrl->IsMapResPoint(soldier->GetPlaceholderLand()->index) &&
        !_waitPlaceholderNpcLandActorList.empty())
      PutOnLand(*soldier, *_waitPlaceholderNpcLandActorList.front());
}

std::shared_ptr<SoldierInfo> SActorController::GetSoldierInfo(const MetaDemo_Soldier& metaSoldier) const {
  auto info = std::make_shared<SoldierInfo>();
  info->meta = &metaSoldier;
  info->uid = UniqueIDUtils::GetSoldierUID();
  info->power = metaSoldier.power;
  info->asset = metaSoldier.Asset();
  return info;
}

PlayerSoldier* SActorController::NewPlayerSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo) {
  auto* soldier = NewSoldier<PlayerSoldier>(soldierInfo, MapObjPoolType::PlayerSoldier,
                                            Island().mapCtrl->mainCityWorldPos);
  _allActorDic.Set(soldier->uid, soldier);
  _allPlayerSoldierDic.Set(soldier->uid, soldier);
  return soldier;
}

PlayerSoldier* SActorController::AddSoldier(std::shared_ptr<SoldierInfo> soldierInfo) {
  PlayerSoldier* soldier = NewPlayerSoldier(soldierInfo);
  SArmyUtils::TryAutoMoveToLand(soldier, true);
  CalcTotalPower();
  _soldierSpawnEffect.ShowEffect(soldier->Position());
  SaveUtils::SaveSoldier(soldier->Record());
  return soldier;
}

PlayerSoldier* SActorController::AddSoldierByMeta(const MetaDemo_Soldier& metaSoldier) {
  return AddSoldier(GetSoldierInfo(metaSoldier));
}

// Lands and their defenders

NpcLand* SActorController::AddNpcLand(int32_t landListIndex, int32_t index, Vector2Int pos,
                                      const MetaDemo_Npc& meta) {
  NpcLand* land = MapObjPool::GetMapObj<NpcLand>(MapObjPoolType::NPCLand);
  land->Init({.uid = UniqueIDUtils::GetNpcLandUID(),
              .index = index,
              .landListIndex = landListIndex,
              .landPos = pos,
              .landNpcMeta = &meta});
  _allActorDic.Set(land->uid, land);
  _npcLandActorDic.Set(index, land);
  Island().TellGuides(&PlayerGuide::OnLandMade, index);
  const auto& savedPoints = SimulationDataCenter::Instance().playerGameData->playerCacheData.resList;
  if (land->CheckIsCanPlaceholder() && !savedPoints.Contains(Engine::ToText(index)))
    TryAddWaitPlaceholderLand(land);
  return land;
}

// Of the soldiers that the table lists only the first one comes.
void SActorController::AddNpcSoldier(NpcLand& npcLand, PlayerSoldier& target) {
  _guards.Leave(npcLand.index);
  for (const auto& [soldierMetaId, count] : npcLand.landNpcMeta->soilder) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(soldierMetaId);
    if (!row) {
      Debug::LogError("not find metaSoldier soldierMetaId={0}", soldierMetaId);
      continue;
    }
    auto* soldier =
        NewSoldier<NpcSoldier>(GetSoldierInfo(*row), MapObjPoolType::NPCSoldier, npcLand.Center());
    _allActorDic.Set(soldier->uid, soldier);
    _allNpcSoldierDic.Set(soldier->uid, soldier);
    if (soldier->rootTr) LandGuards::Pose(npcLand, *soldier->rootTr);
    soldier->SetSoldierAttackTarget(&target);
    _npcSpawnEffect.ShowEffect(soldier->Position());
    npcLand.AddGarrisonSoldier(soldier);
    return;
  }
}

// Who goes

void SActorController::RecycleSoldierModel(Soldier& soldier) {
  if (soldier.rootTr) MapResController::RecycleMapGameObj(soldier.rootTr, ModelPath(soldier));
  soldier.rootTr = nullptr;
}

void SActorController::RemovePlayerSoldier(Soldier* soldier) {
  if (!soldier) return;
  if (auto* own = dynamic_cast<PlayerSoldier*>(soldier)) RemoveInitiativeSoldierByFinishLogic(own);
  RecycleSoldierModel(*soldier);
  _allActorDic.Remove(soldier->uid);
  _allPlayerSoldierDic.Remove(soldier->uid);
  CalcTotalPower();
}

// Runs inside the blow that killed the actor.
void SActorController::OnActorDead(Actor* actor) {
  _allActorDic.Remove(actor->uid);
  if (auto* land = dynamic_cast<NpcLand*>(actor)) {
    SaveUtils::SaveLand(land->Record());
    return TryAddWaitPlaceholderLand(land);
  }
  auto* soldier = dynamic_cast<Soldier*>(actor);
  if (!soldier) return;
  Vector3 position = soldier->Position();
  RecycleSoldierModel(*soldier);
  if (auto* own = dynamic_cast<PlayerSoldier*>(soldier)) {
    _allPlayerSoldierDic.Remove(own->uid);
    _soldierDeadEffect.ShowEffect(position);
    PlayerSoldierDeadLogic(own);
    SaveUtils::RemoveSoldier(own->Record());
  } else {
    _allNpcSoldierDic.Remove(soldier->uid);
    _npcDeadEffect.ShowEffect(position);
  }
}

void SActorController::PlayerSoldierDeadLogic(PlayerSoldier* soldier) {
  RemoveInitiativeSoldierByFinishLogic(soldier);
  CalcTotalPower();
  CheckIsAutoAttackLand();
}

// Lands on which nobody stands

void SActorController::TryAddWaitPlaceholderLand(NpcLand* npcLand) {
  auto& waiting = _waitPlaceholderNpcLandActorList;
  if (!npcLand || Island().mapCtrl->IsMapResPoint(npcLand->index) ||
      std::find(waiting.begin(), waiting.end(), npcLand) != waiting.end())
    return;
  auto behind = std::find_if(waiting.begin(), waiting.end(), [&](const Ref<NpcLand>& other) {
    return other->landListIndex > npcLand->landListIndex;
  });
  waiting.insert(behind, npcLand);
  Engine::CallAfter(&timerOwner, 0, {this, &SActorController::PlaceHomelessSoldiers});
}

// A soldier for whom there was no land waits at the city.
void SActorController::PlaceHomelessSoldiers() {
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic)) {
    if (_waitPlaceholderNpcLandActorList.empty()) return;
    if (!soldier || soldier->GetPlaceholderLand()) continue;
    SArmyUtils::TryAutoMoveToLand(soldier, true);
    SaveUtils::SaveSoldier(soldier->Record());
  }
}

void SActorController::TryRemoveWaitPlaceholderLand(NpcLand* npcLand) {
  std::erase(_waitPlaceholderNpcLandActorList, npcLand);
}

int32_t SActorController::GetWaitPlaceholderNpcLandCount() const {
  return static_cast<int32_t>(_waitPlaceholderNpcLandActorList.size());
}

NpcLand* SActorController::GetWaitPlaceholderNpcLand(PlayerSoldier* soldier) {
  auto& waiting = _waitPlaceholderNpcLandActorList;
  if (waiting.empty()) return nullptr;
  NpcLand* land = waiting.front();
  waiting.erase(waiting.begin());
  land->ownerSoldier = soldier;
  soldier->UpdatePlaceholderLand(land);
  return land;
}

void SActorController::PutOnLand(PlayerSoldier& soldier, NpcLand& land) {
  NpcLand* oldLand = soldier.GetPlaceholderLand();
  if (oldLand == &land) return;
  auto settle = [](PlayerSoldier& who, NpcLand& where) {
    where.UpdateOwnerSoldier(&who);
    if (who.CheckIsStandState()) who.MoveModel(where.Center());
    who.UpdatePlaceholderLand(&where);
    Island().dropCtrl->TryOpenChestById(where.index);
  };
  PlayerSoldier* other = land.ownerSoldier;
  settle(soldier, land);
  if (other && oldLand) {
    settle(*other, *oldLand);
    SaveUtils::UpdateSoldierByExchangeSoldier(soldier.Record(), other->Record());
    return SaveUtils::ForceSave();
  }
  TryRemoveWaitPlaceholderLand(&land);
  if (!oldLand) return SaveUtils::SaveSoldier(soldier.Record());
  oldLand->UpdateOwnerSoldier(nullptr);
  TryAddWaitPlaceholderLand(oldLand);
  SaveUtils::UpdateSoldierByExchangeLand(soldier.Record(), oldLand->index);
}

// Armies

void SActorController::PreviewArmy(int32_t x, int32_t z) {
  NpcLand* land = GetNpcLandByIndex(MapUtils::GetIndexFromGrid(x, z));
  if (!land) return Debug::LogError("PreviewArmy land is null");
  if (land->LandData() || Island().mapCtrl->LandMode() != MapOccupiedLandMode::Initiative ||
      !SGameConfig::enableMultiArmyMarch)
    return;
  CancelPreviewArmyState();
  const std::vector<PlayerSoldier*> army = GetFormationByPower(*land, land->CurPower());
  previewArmySoldiers.assign(army.begin(), army.end());
  int64_t power = 0;
  for (PlayerSoldier* soldier : army) {
    soldier->PreviewArmyState(true);
    power += soldier->CurPower();
  }
  battleDifficulty = Foresee(*land, power);
}

BattleDifficulty SActorController::Foresee(const NpcLand& land, int64_t attackers) {
  const MetaDemo_Setting& setting = *MetaDemo_Setting::Inst();
  const float ratio = static_cast<float>(attackers) / static_cast<float>(land.CurPower());
  if (ratio > setting.powerLevel1) return BattleDifficulty::Easy;
  return ratio <= setting.powerLevel2 ? BattleDifficulty::Hard : BattleDifficulty::Normal;
}

int64_t SActorController::StrongestPower() const {
  std::vector<int64_t> powers;
  for (const auto& [uid, soldier] : _allPlayerSoldierDic)
    if (soldier) powers.push_back(soldier->Power());
  std::ranges::sort(powers, std::greater());
  powers.resize(
      std::min(powers.size(), static_cast<size_t>(std::max(*SGameConfig::maxMarchSoldierCount, 0))));
  return std::accumulate(powers.begin(), powers.end(), int64_t{0});
}

void SActorController::CancelPreviewArmyState() {
  for (const Ref<PlayerSoldier>& soldier : previewArmySoldiers)
    if (soldier) soldier->PreviewArmyState(false);
}

std::vector<PlayerSoldier*> SActorController::GetFormationByPower(const NpcLand& npcLand,
                                                                  int64_t targetPower) const {
  struct Candidate {
    PlayerSoldier* soldier;
    float distance;  // in tiles
  };
  std::vector<Candidate> candidates;
  for (const auto& [uid, soldier] : _allPlayerSoldierDic) {
    if (!soldier || soldier->IsDead() || !soldier->CheckIsStandState() ||
        (MustBeUnhurtToFight() && !soldier->Lossless()))
      continue;
    const NpcLand* home = soldier->GetPlaceholderLand();
    if (!home) Debug::LogError("SActorController OrderList soldier1 GetPlaceholderLand is null");
    candidates.push_back(
        {soldier,
         home ? glm::distance(Engine::Vector2(home->landPos), Engine::Vector2(npcLand.landPos)) : -1});
  }
  std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate& a, const Candidate& b) {
    return a.distance != b.distance ? a.distance < b.distance : a.soldier->Power() > b.soldier->Power();
  });
  const size_t most = std::min(candidates.size(), static_cast<size_t>(std::max(FreeMarches(), 0)));
  std::vector<PlayerSoldier*> army;
  for (int64_t power = 0; army.size() < most && (army.empty() || power < targetPower);
       power += army.back()->Power())
    army.push_back(candidates[army.size()].soldier);
  return army;
}

// Those who have left since are not sent.
std::vector<PlayerSoldier*> SActorController::FormationByNpcLand() {
  std::vector<PlayerSoldier*> army;
  for (const Ref<PlayerSoldier>& soldier : previewArmySoldiers)
    if (soldier && !soldier->IsDead() && soldier->CheckIsStandState()) army.push_back(soldier);
  if (!SGameConfig::enableMultiArmyMarch || army.empty()) return army;
  const int32_t armyId = UniqueIDUtils::GetArmyUID();
  for (PlayerSoldier* soldier : army) {
    RemoveInitiativeSoldierByFinishLogic(soldier);  // from an army that it was with before
    soldier->armyMarchCountUID = armyId;
    initiativeSoldierDic[armyId].push_back(soldier);
  }
  return army;
}

void SActorController::RemoveInitiativeSoldierByFinishLogic(PlayerSoldier* soldier) {
  auto* army = soldier ? initiativeSoldierDic.Find(soldier->armyMarchCountUID) : nullptr;
  if (!army) return;
  std::erase_if(*army, [&](const Ref<PlayerSoldier>& other) { return !other || other == soldier; });
  if (army->empty()) initiativeSoldierDic.Remove(soldier->armyMarchCountUID);
}

void SActorController::CheckIsAutoAttackLand() {
  if (Island().mapCtrl->LandMode() != MapOccupiedLandMode::Auto) return;
  int32_t free = FreeMarches();
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic)) {
    if (free <= 0) return;
    if (!soldier || soldier->IsDead() || Island().armyCtrl->GetArmyMarchData().Contains(uid)) continue;
    SArmyUtils::TryAutoMarch(soldier, AutoTriggetType::LandOccupied);
    free--;
  }
}

// Who has fallen, and who is hurt where that keeps him from fighting.
bool SActorController::NeedsTreatment(const PlayerSoldier& soldier) {
  return SGameConfig::enableTreatmentMode &&
         Island().mapCtrl->LandMode() == MapOccupiedLandMode::Initiative &&
         (soldier.IsDead() || (MustBeUnhurtToFight() && !soldier.Lossless()));
}

bool SActorController::TryTreatmentSoldier(int32_t landIndex) {
  NpcLand* land = GetNpcLandByIndex(landIndex);
  PlayerSoldier* soldier = land ? land->ownerSoldier.Get() : nullptr;
  if (!soldier || !NeedsTreatment(*soldier)) return false;
  soldier->Treatment([this](PlayerSoldier*) { CalcTotalPower(); });
  return true;
}

// Looks and sounds

Engine::Object* SActorController::FindFigureOn(const NpcLand& land) const {
  const PlayerSoldier* soldier = land.ownerSoldier;
  return soldier ? soldier->CheckIsStandState() ? soldier->rootTr.Get() : nullptr
                 : _guards.FindOn(land.index);
}

void SActorController::PlayAttackSound(const Soldier& soldier) {
  SCommonUtils::PlayOneOf(SAudioConst::AttackSoundsList);
  MapMusic::HearBlows();
  const MetaDemo_Soldier* meta = soldier.soldierInfo ? soldier.soldierInfo->meta : nullptr;
  if (!meta) return;
  constexpr int32_t infantry = 1, cavalry = 2, archers = 3, lastWithForks = 2;  // types, a level
  if (meta->type == archers) return SCommonUtils::PlayOneOf(SAudioConst::BowSoundsList);
  if (meta->type == infantry && meta->level <= lastWithForks)
    return SCommonUtils::PlayOneOf(SAudioConst::StaffSoundsList);
  if (meta->type == infantry || meta->type == cavalry) SCommonUtils::PlayOneOf(SAudioConst::BladeSoundsList);
}

void SActorController::PlaySoldierAttackEffect(PlayerSoldier* soldier) {
  Vector3 point = soldier->aiManager->GetContext().attackTarget;
  if (MetaDemo_Setting::Inst()->soldierHitEffectMode) {
    soldier->PlayAttackEffect(point);
  } else {
    _soldierAckEffect.ShowEffect(point);
  }
  PlayAttackSound(*soldier);
}

void SActorController::PlayNpcAttackEffect(NpcSoldier* npcSoldier) {
  const ActorStateContext& context = npcSoldier->aiManager->GetContext();
  Vector3 point = context.npcAckSoldier ? context.npcAckSoldier->SeenAt() : context.attackTarget;
  if (MetaDemo_Setting::Inst()->soldierHitEffectMode) {
    npcSoldier->PlayAttackEffect(point);
  } else {
    _npcAckEffect.ShowEffect(point);
  }
  PlayAttackSound(*npcSoldier);
}

void SActorController::ShowCureEffect(PlayerSoldier* playerSoldier) {
  _cureEffect.ShowEffect(playerSoldier->Position());
}

}  // namespace HotFix_Project::VQD
