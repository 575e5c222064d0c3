/*
 * Creates, keeps and removes the actors of the island, and decides who stands on which land. Init
 * fills the tables from the save, or with the first soldiers if it holds none; deaths arrive
 * through the actorDead event, which clears the tables, saves the change and may start the next
 * attack. Lands that can take a soldier wait in one list, sorted from the city outwards, from
 * which new and homeless soldiers are served. A soldier and his land point at each other, and both
 * ends as well as that list must change together.
 */
#include "offline/actors/SActorController.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/island/MapDropController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"

namespace HotFix_Project::VQD {

using Engine::Ref, Engine::Vector2Int, Engine::Vector3;
using Game::Meta::MetaDemo_Npc, Game::Meta::MetaDemo_Setting, Game::Meta::MetaDemo_Soldier;

namespace {

// With a model of its own, at that place.
template <class T>
T* NewSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo, MapObjPoolType type, Vector3 position) {
  Engine::Object* model = MapResController::GetMapGameObj(soldierInfo->ModelPath());
  // Placed before Init, which takes over the model; without a model the soldier exists all the
  // same.
  if (model) model->SetPosition(position);
  T* soldier = MapObjPool::GetMapObj<T>(type);
  soldier->Init(SoldierParam{soldierInfo, model});
  return soldier;
}

}  // namespace

// The base keeps just a reference to this object as its registry and reads nothing from it yet, as
// the object is still being built.
SActorController::SActorController() : ArmyFormation(static_cast<const ActorRegistry&>(*this)) {
  Actor::actorDead().Add({this, &SActorController::OnActorDead});
}

SActorController::~SActorController() { Actor::actorDead().Remove({this, &SActorController::OnActorDead}); }

// The actors go with their island.
void SActorController::Dispose() {
  _guards.End();
  // Before the actors go: a death reported during the clean-up would otherwise count as a loss and
  // strike the soldier from the save.
  Actor::actorDead().Remove({this, &SActorController::OnActorDead});
  // Walks over a copy, as do the loops below, so that the tables may change meanwhile.
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic)) {
    if (!soldier) continue;
    RecycleSoldierModel(*soldier);
    soldier->Dispose();
  }
  for (auto [uid, soldier] : Table<int32_t, NpcSoldier>(_allNpcSoldierDic)) {
    if (!soldier) continue;
    // The model goes first: its path is read from the soldier's info, and Dispose hands the
    // soldier to the pool.
    RecycleSoldierModel(*soldier);
    soldier->Dispose();
  }
  for (auto [index, land] : Table<int32_t, NpcLand>(_npcLandActorDic))
    if (land) land->Dispose();
  _allPlayerSoldierDic.Clear();
  _allNpcSoldierDic.Clear();
  _npcLandActorDic.Clear();
  _waitPlaceholderNpcLandActorList.clear();
}

void SActorController::CalcTotalPower() { GameFrame::DispatchEvent(ME_RefreshPower()); }

// The player's soldiers

void SActorController::Init() {
  // No saved soldier at all is taken as a new game, whatever else the save holds.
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
  // The guides hear of the beginning if they bring the first soldier themselves or if the table
  // names some; with neither, nobody is told.
  if (isGuided || !first.empty()) TheIsland().TellGuides(&PlayerGuide::OnGameBegins);
  if (isGuided) return;  // the guide brings the first one
  for (int32_t id : first) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(id);
    if (!row) continue;
    AddSoldierByMeta(*row);
  }
}

// One whose row or land is gone stays in the save: a later version may know it again.
void SActorController::AddSavedSoldiers() {
  // Copied, so that whatever the restoring sets off may write to the saved list.
  std::vector<SoldierCacheData> saved;
  for (const auto& [land, soldier] :
       SimulationDataCenter::Instance().playerGameData->playerCacheData.soldierList)
    saved.push_back(*soldier);
  for (const SoldierCacheData& record : saved) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(record.metaId);
    NpcLand* land = GetNpcLandByIndex(record.landIndex);
    // A land without the map's record does not belong to the player, so nobody can stand there.
    if (!row || !land || !land->LandData()) {
      Debug::LogError("A saved soldier finds no place: id={0},landIndex={1}", record.metaId,
                      record.landIndex);
      continue;
    }
    PlayerSoldier* soldier = NewPlayerSoldier(GetSoldierInfo(*row));
    // Land, waiting list and soldier change together. Were the land still waiting, the next
    // soldier could be sent to it as well.
    land->ownerSoldier = soldier;
    TryRemoveWaitPlaceholderLand(land);
    soldier->UpdatePlaceholderLand(land);
    soldier->SetToLand(land);
    // The table may have changed since the save: a saved 120 becomes 100 if his full power is now
    // 100, and a negative value becomes 0.
    soldier->SetPowerByRestore(std::clamp<int64_t>(record.hp, 0, soldier->Power()));
    if (record.hp < 1) CheckIsAutoAttackLand();
    OnActorSpawn(*soldier);
  }
  // Where a village has been founded since, there is no room for them.
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic))
    if (TheIsland().mapCtrl->IsMapResPoint(soldier->GetPlaceholderLand()->index) &&
        !_waitPlaceholderNpcLandActorList.empty())
      PutOnLand(*soldier, *_waitPlaceholderNpcLandActorList.front());
}

std::shared_ptr<SoldierInfo> SActorController::GetSoldierInfo(const MetaDemo_Soldier& metaSoldier) const {
  auto info = std::make_shared<SoldierInfo>();
  info->meta = &metaSoldier;
  // Drawn anew on each call, for restored soldiers too. What ties a soldier to his saved record is
  // his row and his land, not this number.
  info->uid = UniqueIDUtils::GetSoldierUID();
  info->power = metaSoldier.power;
  info->asset = metaSoldier.Asset();
  return info;
}

PlayerSoldier* SActorController::NewPlayerSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo) {
  // He appears at the city; whoever calls this moves him on.
  auto* soldier = NewSoldier<PlayerSoldier>(soldierInfo, MapObjPoolType::PlayerSoldier,
                                            TheIsland().mapCtrl->mainCityWorldPos);
  _allPlayerSoldierDic.Set(soldier->uid, soldier);
  return soldier;
}

PlayerSoldier* SActorController::AddSoldier(std::shared_ptr<SoldierInfo> soldierInfo) {
  PlayerSoldier* soldier = NewPlayerSoldier(soldierInfo);
  // Comes before saving, because the record names the land he was given.
  SArmyUtils::TryAutoMoveToLand(soldier, true);
  CalcTotalPower();
  OnActorSpawn(*soldier);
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
  // In the table before the guides hear of it, so they can already look it up.
  _npcLandActorDic.Set(index, land);
  TheIsland().TellGuides(&PlayerGuide::OnLandMade, index);
  const auto& savedPoints = SimulationDataCenter::Instance().playerGameData->playerCacheData.resList;
  // Tiles saved as resource points are not offered to soldiers. Their keys are texts, hence the
  // conversion.
  if (land->CheckIsCanPlaceholder() && !savedPoints.Contains(Engine::ToText(index)))
    TryAddWaitPlaceholderLand(land);
  return land;
}

// Of the soldiers that the table lists only the first one comes.
void SActorController::AddNpcSoldier(NpcLand& npcLand, PlayerSoldier& target) {
  // The sleeping guards leave first, so that they and the waking defender are not seen together.
  _guards.Leave(npcLand.index);
  for (const auto& [soldierMetaId, count] : npcLand.landNpcMeta->soilder) {
    const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(soldierMetaId);
    if (!row) {
      Debug::LogError("not find metaSoldier soldierMetaId={0}", soldierMetaId);
      // A row that does not exist is passed over and the next is tried; if none exists, nobody
      // comes.
      continue;
    }
    auto* soldier =
        NewSoldier<NpcSoldier>(GetSoldierInfo(*row), MapObjPoolType::NPCSoldier, npcLand.Center());
    _allNpcSoldierDic.Set(soldier->uid, soldier);
    if (soldier->rootTr) LandGuards::Pose(npcLand, *soldier->rootTr);
    soldier->SetSoldierAttackTarget(&target);
    OnActorSpawn(*soldier);
    // From now on the land's garrison is not empty, and a change of target reaches this soldier
    // instead of making another one.
    npcLand.AddGarrisonSoldier(soldier);
    return;
  }
}

// Who goes

void SActorController::RecycleSoldierModel(Soldier& soldier) {
  if (soldier.rootTr) MapResController::RecycleMapGameObj(soldier.rootTr, soldier.soldierInfo->ModelPath());
  // Makes a second call harmless: a model given back twice could end up with two soldiers.
  soldier.rootTr = nullptr;
}

void SActorController::RemovePlayerSoldier(Soldier* soldier) {
  if (!soldier) return;
  // Leaves the army first, so that it does not wait for somebody who never returns. Unlike a
  // death, this removal touches neither the save nor the next attack.
  if (auto* own = dynamic_cast<PlayerSoldier*>(soldier)) RemoveInitiativeSoldierByFinishLogic(own);
  RecycleSoldierModel(*soldier);
  _allPlayerSoldierDic.Remove(soldier->uid);
  CalcTotalPower();
}

// Runs inside the blow that killed the actor.
void SActorController::OnActorDead(Actor* actor) {
  if (auto* land = dynamic_cast<NpcLand*>(actor)) {
    // Written as soon as the land falls, before anybody is sent to stand on it.
    SaveUtils::SaveLand(land->Record());
    return TryAddWaitPlaceholderLand(land);
  }
  auto* soldier = dynamic_cast<Soldier*>(actor);
  if (!soldier) return;
  // While the model is still there, since the next step takes it away.
  OnActorFalls(*soldier);
  RecycleSoldierModel(*soldier);
  if (auto* own = dynamic_cast<PlayerSoldier*>(soldier)) {
    // Out of the table before the logic below, which looks for the next attackers and must not
    // find him among them.
    _allPlayerSoldierDic.Remove(own->uid);
    PlayerSoldierDeadLogic(own);
    SaveUtils::RemoveSoldier(own->Record());
  } else {
    _allNpcSoldierDic.Remove(soldier->uid);
  }
}

void SActorController::PlayerSoldierDeadLogic(PlayerSoldier* soldier) {
  RemoveInitiativeSoldierByFinishLogic(soldier);
  CalcTotalPower();
  // His loss may leave room for another march, so the idle ones are asked again.
  CheckIsAutoAttackLand();
}

// Lands on which nobody stands

void SActorController::TryAddWaitPlaceholderLand(NpcLand* npcLand) {
  auto& waiting = _waitPlaceholderNpcLandActorList;
  if (!npcLand || TheIsland().mapCtrl->IsMapResPoint(npcLand->index) ||
      std::find(waiting.begin(), waiting.end(), npcLand) != waiting.end())
    return;
  // Keeps the list sorted: with 2, 5 and 9 waiting, 7 goes in before 9. Without a farther one the
  // land goes to the end.
  auto behind = std::find_if(waiting.begin(), waiting.end(), [&](const Ref<NpcLand>& other) {
    return other->landListIndex > npcLand->landListIndex;
  });
  waiting.insert(behind, npcLand);
  // Put off, because this can run inside the blow that felled the land or while the lands are
  // still being made. Several such calls do no harm: the later ones find nobody homeless or no
  // land left.
  Engine::CallAfter(&timerOwner, 0, {this, &SActorController::PlaceHomelessSoldiers});
}

// A soldier for whom there was no land waits at the city.
void SActorController::PlaceHomelessSoldiers() {
  for (auto [uid, soldier] : Table<int32_t, PlayerSoldier>(_allPlayerSoldierDic)) {
    // Asked anew for each soldier, since each one placed uses up a land.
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
  // The front is the nearest to the city. The land leaves the list and belongs to the soldier at
  // once, so whoever asks must really send him there.
  NpcLand* land = waiting.front();
  waiting.erase(waiting.begin());
  land->ownerSoldier = soldier;
  soldier->UpdatePlaceholderLand(land);
  return land;
}

void SActorController::PutOnLand(PlayerSoldier& soldier, NpcLand& land) {
  NpcLand* oldLand = soldier.GetPlaceholderLand();
  // Already his; going on would set the land free and list it as waiting while he stands on it.
  if (oldLand == &land) return;
  auto settle = [](PlayerSoldier& who, NpcLand& where) {
    where.UpdateOwnerSoldier(&who);
    // Somebody who is walking or fighting keeps his place in the scene; only the land he belongs
    // to changes.
    if (who.CheckIsStandState()) who.MoveModel(where.Center());
    who.UpdatePlaceholderLand(&where);
    TheIsland().dropCtrl->TryOpenChestById(where.index);
  };
  // Read before settle, which overwrites the land's owner.
  PlayerSoldier* other = land.ownerSoldier;
  settle(soldier, land);
  // Two soldiers swap. With A on land 3 and B on land 8, putting A on 8 brings B to 3; both lands
  // stay taken, so the waiting list is untouched and one save covers both.
  if (other && oldLand) {
    settle(*other, *oldLand);
    SaveUtils::UpdateSoldierByExchangeSoldier(soldier.Record(), other->Record());
    return SaveUtils::ForceSave();
  }
  TryRemoveWaitPlaceholderLand(&land);
  // He had no land before, so there is none to set free.
  if (!oldLand) return SaveUtils::SaveSoldier(soldier.Record());
  // The owner is cleared before the land is offered again. Its index goes into the save call, so
  // that his record moves from the old land to the new one.
  oldLand->UpdateOwnerSoldier(nullptr);
  TryAddWaitPlaceholderLand(oldLand);
  SaveUtils::UpdateSoldierByExchangeLand(soldier.Record(), oldLand->index);
}

bool SActorController::TryTreatmentSoldier(int32_t landIndex) {
  NpcLand* land = GetNpcLandByIndex(landIndex);
  PlayerSoldier* soldier = land ? land->ownerSoldier.Get() : nullptr;
  // False tells the caller that nothing was begun: no such land, nobody on it, or no need.
  if (!soldier || !soldier->NeedsTreatment()) return false;
  // The total is reckoned again when the treatment reports back, not when it is begun.
  soldier->Treatment([this](PlayerSoldier*) { CalcTotalPower(); });
  return true;
}

Engine::Object* SActorController::FindFigureOn(const NpcLand& land) const {
  // The owner of a land may be away on a march; then no figure is on it, and the guards are not
  // asked.
  if (const PlayerSoldier* soldier = land.ownerSoldier)
    return soldier->CheckIsStandState() ? soldier->rootTr.Get() : nullptr;
  const auto& awake = land.garrisonSoldierList;
  // A defender who is awake comes before the sleeping guards, who left when he was made.
  return awake.empty() || !awake.front() ? _guards.FindOn(land.index) : awake.front()->rootTr.Get();
}

}  // namespace HotFix_Project::VQD
