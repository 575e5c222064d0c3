/*
 * Pays out gold that falls on the map and looks after the chests lying there. Chests, blows and
 * resource points all end in SpawnGold, which hands the whole sum to SaveUtils::Drop at once and
 * then sends coins to the counter for show. goldInFlight holds the part whose coins are still on
 * their way; each arrival lowers it and calls ShowGold. A chest waits in _chestData and in the
 * save until TryOpenChestById pays it. Timers that change this object's state belong to
 * timerOwner, so that Dispose can stop them.
 */
#include "offline/island/MapDropController.h"

#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"
#include "features/main/MoneyCounter.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapResTypeCom.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/sdk/SDK.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

constexpr int32_t preloadedChests = 10, mostFlashes = 40;
// Together 1.4 seconds from a coin's appearance to its arrival.
constexpr float coinRestTime = 0.8f, coinFlightTime = 0.6f;

}  // namespace

MapDropController::MapDropController()
    : _chestSpawnEffect(SMapConst::MapChestSpawnEffect, SMapConst::MapChestSpawnEffectTime),
      _chestOpenEffect(SMapConst::MapChestOpenEffect, SMapConst::MapChestOpenEffectTime) {}

void MapDropController::InitController() {
  for (int32_t i = 0; i < preloadedChests; i++)
    MapObjResPool::PreloadMapGameObj(SMapConst::MapChestLoopEffect);
  // A copy, because AddChestDrop calls SaveChest while this loop is still running.
  const auto saved = SimulationDataCenter::Instance().playerGameData->playerCacheData.chestList;
  for (const auto& [key, chest] : saved) {
    Engine::Vector2Int pos = MapUtils::GetGridFromIndex(chest->landIndex);
    AddChestDrop(chest->landIndex, MapUtils::GridPosToWorldPos(pos.x, pos.y, true), chest->reward);
  }
}

// Coins that are on their way arrive at once; chests stay in the save.
void MapDropController::Dispose() {
  // Routines and timers are stopped before goldInFlight is cleared, or a late coin would take its
  // share off again and bring it below zero.
  Engine::StopRoutines(&timerOwner);
  Engine::CancelTimers(&timerOwner);
  if (std::exchange(goldInFlight, 0) > 0) SaveUtils::ShowGold();
  _chestSpawnEffect.Dispose();
  _chestOpenEffect.Dispose();
  for (auto& [index, chest] : _chestData)
    MapObjResPool::RecycleMapGameObj(chest.chest, SMapConst::MapChestLoopEffect);
  _chestData.Clear();
}

// It lies there when its effect is over, but belongs to the player from now on.
void MapDropController::AddChestDrop(int32_t landIndex, Vector3 orginPos, int64_t reward) {
  // One chest to a land: a further one is dropped together with its reward while the first still
  // lies there.
  if (_chestData.Contains(landIndex)) return;
  _chestData.Add(landIndex, {.landIndex = landIndex, .worldPos = orginPos, .reward = reward});
  // Saved before the effect starts, so the chest is not lost if the game ends while it plays.
  SaveUtils::SaveChest({.reward = reward, .landIndex = landIndex});
  _chestSpawnEffect.ShowEffect(orginPos);
  Engine::CallAfter(&timerOwner, SMapConst::MapChestSpawnEffectTime, [this, landIndex] {
    // Looked up again by index, as the chest may have been opened during the effect.
    if (DropData* chest = _chestData.Find(landIndex)) SpawnChest(*chest);
  });
}

void MapDropController::SpawnChest(DropData& data) {
  Object* chest = MapResController::GetMapGameObj(SMapConst::MapChestLoopEffect);
  // The entry then stays without an object, and the chest can still be opened by its id.
  if (!chest) return;
  if (!_chestContainer) _chestContainer = &Object::Create("ChestContainer");
  chest->SetParent(_chestContainer);
  chest->SetPosition(data.worldPos);
  chest->SetLocalRotation({1, 0, 0, 0});
  chest->name = Engine::ToText(data.landIndex);
  chest->SetActive(true);
  data.chest = chest;
}

void MapDropController::TryOpenChestById(int32_t chestId) {
  const DropData* found = _chestData.Find(chestId);
  if (!found) return;
  // Copied because Remove ends what found points to. The entry goes before anything is paid, so a
  // second call for the same chest finds nothing.
  const DropData data = *found;
  _chestData.Remove(chestId);
  MapObjResPool::RecycleMapGameObj(data.chest, SMapConst::MapChestLoopEffect);
  SCommonUtils::PlaySound(SAudioConst::GoldChestOpen);
  _chestOpenEffect.ShowEffect(data.worldPos);
  FloatLabelUtils::ShowGoldLabel(data.reward, data.worldPos);
  SpawnGold(data.reward, data.worldPos, true);
  SaveUtils::RemoveChest(chestId);
  BILog::UserClick("MapDropController.OpenChestById", "MapDropController", "",
                   {"chestId=" + Engine::ToText(chestId), "reward=" + Engine::ToText(data.reward)});
}

void MapDropController::DropGold(Vector3 place, int64_t reward) {
  const Vector3 belowTheBlow(0, 0, -1);  // whose damage is still to be read
  FloatLabelUtils::ShowGoldLabel(reward, place + belowTheBlow);
  SpawnGold(reward, place, false);
}

void MapDropController::CollectGoldByRes(Vector3 worldPos, MapResType, int64_t gold) {
  FloatLabelUtils::ShowGoldLabel(gold, worldPos);
  SpawnGold(gold, worldPos, false);
}

void MapDropController::SpawnGold(int64_t reward, Vector3 worldPos, bool isCirt) {
  const int32_t count = isCirt ? Engine::Chance().Between(4, 9) : Engine::Chance().Between(1, 3);
  // Clamped before it is booked and shared out, so that the save, goldInFlight and the coins work
  // with the same sum. A negative reward becomes 0.
  reward = std::clamp<int64_t>(reward, 0, SaveUtils::mostGold);
  SaveUtils::Drop(reward);
  goldInFlight += reward;
  Engine::StartRoutine(&timerOwner, DelaySpawnGold(this, reward, worldPos, count));
}

Engine::Routine MapDropController::DelaySpawnGold(MapDropController* self, int64_t reward, Vector3 worldPos,
                                                  int32_t count) {
  // Rounded down, and the last coin takes the rest: 100 in three coins gives 33, 33 and 34. If
  // there are more coins than gold, the share is 0 and the last one carries it all.
  const int64_t share = reward / count;
  for (int32_t i = 0; i < count; i++) {
    bool isLast = i == count - 1;
    self->SpawnCoin(isLast ? reward - share * i : share, worldPos);
    const Engine::Wait untilNext = Engine::Seconds(Engine::Chance().Between(0.1f, 0.4f));
    if (!isLast) co_await untilNext;
  }
}

// It is counted when it would arrive, whether there is a counter to be seen or not.
void MapDropController::SpawnCoin(int64_t share, Vector3 worldPos) {
  constexpr float scatter = 0.2f;
  // Up to 0.2 to either side, but only 0.06 up or down.
  const float scatterX = Engine::Chance().Between(-1.0f, 1.0f) * scatter;
  const float scatterY = Engine::Chance().Between(-0.3f, 0.3f) * scatter;
  // Stays null without a template; the share is then counted by the timer below all the same.
  Ref<Object> coin;
  if (Object* original = MoneyCounter::Get().moneyEffectTemplate()) {
    coin = &Object::Clone(*original, original->Parent());
    Vector3 place = UIUtil::GetScreenWorldPosition(worldPos);
    coin->SetPosition({place.x + scatterX, place.y + scatterY, original->Position().z});
    coin->SetActive(true);
    // Owned by the coin, since it only moves it. Without a target the coin stays where it is until
    // the timer below removes it.
    Engine::CallAfter(coin, coinRestTime, [coin] {
      const Object* target = MoneyCounter::Get().moneyFlyTarget;
      if (!target || !coin->Parent()) return;
      // The target hangs elsewhere in the scene, so its position is turned into the space of the
      // coin's parent, in which MoveLocal works.
      Engine::MoveLocal(*coin, coin->Parent()->PointToLocal(target->Position()), coinFlightTime)
          .SetEase(Engine::Ease::Linear);
    });
  }
  // Owned by timerOwner and not by the coin, so the share is counted even if the coin has been
  // destroyed on the way.
  Engine::CallAfter(&timerOwner, coinRestTime + coinFlightTime, [this, share, coin] {
    if (coin) {
      Engine::Destroy(coin.Get());
      SCommonUtils::PlayOneOf(SAudioConst::CoinCollectSoundList);
      PlayMoneyFlyHitEffect();
    }
    goldInFlight -= share;
    SaveUtils::ShowGold();
  });
}

void MapDropController::PlayMoneyFlyHitEffect() {
  constexpr float flashTime = 0.5f;
  Object* target = MoneyCounter::Get().moneyFlyTarget;
  Object* original = target ? target->FindChild("fx") : nullptr;
  if (!original) return;
  Ref<Object> flash = moneyFlyHitEffectPool.Take();
  // Flashes that wait in the pool are used first; the limit only stops new ones from being made.
  // Beyond it the bar's animation is left out too.
  if (!flash && flashesInUse >= mostFlashes) return;
  if (!flash) flash = &Object::Clone(*original, original->Parent());
  flashesInUse++;
  if (auto* animator = target->Parent() ? target->Parent()->Get<Engine::Animator>() : nullptr)
    animator->Play("jinbi_bar", 0);
  flash->SetActive(true);
  Engine::CallAfter(&timerOwner, flashTime, [this, flash] {
    // Lowered before the check, so that a flash destroyed meanwhile still frees its place under
    // the limit.
    flashesInUse--;
    if (!flash) return;
    flash->SetActive(false);
    moneyFlyHitEffectPool.Put(flash);
  });
}

}  // namespace HotFix_Project::VQD
