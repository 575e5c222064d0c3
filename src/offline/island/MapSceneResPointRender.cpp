/*
 * Counts the seconds a resource point has worked and turns them into gold when the player taps the
 * point or its bar. Init binds the record and, if the land is already held, goes on to UnLock,
 * which fetches the bar and the meta; ResOutput then merges the saved seconds and starts a
 * one-second timer. OnSecond raises the counter up to the meta's limit, and TryCollect sets it
 * back to zero. The counter and the save hold time, not gold, so the output rate is applied only
 * in CalcResOutput.
 */
#include "offline/island/MapSceneResPointRender.h"

#include <functional>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "map/bars/MapBars.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneRenderFactory.h"
#include "model/GameData.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerGameData.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/sdk/SDK.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project {

using namespace Engine;
using namespace VQD;

namespace {
const PlayerGameData& Player() { return *SimulationDataCenter::Instance().playerGameData; }

// What is brought in there, beside the gold that it becomes.
const char* SoundOf(MapResType type) {
  if (type == MapResType::Village) return AudioConst::GET_FOOD;
  if (type == MapResType::GoldMine) return AudioConst::GET_IRON;
  return type == MapResType::Forest ? AudioConst::GET_WOOD : AudioConst::GET_STONE;
}
}  // namespace

void MapSceneResPointRender::Init(const MapResPointData& record) {
  _data = record;
  if (_data.render) _anim = _data.render->GetBelow<Animation>();
  _landData = GameData::Instance().MapSceneData->GetMapLandDataByIndex(_data.index);
  if (!_landData) return;
  // The player held the land when the game was closed.
  curAccumulativeTime = Player().OfficleTotalSeconds();
  if (NpcLand* land = SMapManager::Instance().actorCtrl->GetNpcLandByIndex(_data.index)) UnLock(*land);
}

void MapSceneResPointRender::UnLock(NpcLand& npcLand) {
  const auto* setting = Game::Meta::MetaDemo_Setting::Inst();
  // Seconds after the last collecting, or after the start, before the bar may show. Without a
  // settings row only the base time counts.
  showCollectBtnTime = SGameConfig::showResPointBtnTime + (setting ? setting->gatheringTimeLimit : 0);
  if (!_resBar) _resBar = MapResController::GetResBarWindow();
  _landData = npcLand.LandData();
  if (_resBar) {
    if (_resBar->Anchor() && _data.render) _resBar->Anchor()->SetPosition(_data.render->Position());
    // The bar holds a Ref instead of a bare pointer, so a tap that comes after this render is gone
    // does nothing.
    _resBar->SetData(std::function<void()>([self = Ref(this)] {
      if (self) self->TryCollect();
    }));
  }
  _resMeta = Game::Meta::MetaIslandResource::GetMetaByType(static_cast<int32_t>(_data.type));
  if (_resMeta) ResOutput();
}

void MapSceneResPointRender::ResOutput() {
  // A pending timer means that the saved seconds are already in the counter; a second UnLock would
  // add them again.
  if (timerHandle.IsPending()) return;
  const int64_t most = _resMeta->timeLimit;
  const int64_t saved = std::clamp<int64_t>(Player().GetResPointTime(_data.index), 0, most);
  // With a limit of 3600, 3000 saved and 1000 away, the sum of 4000 is cut to 3600. The time away
  // is capped before the addition, too, so a huge absence cannot overflow it.
  curAccumulativeTime = std::min(std::min(curAccumulativeTime, most) + saved, most);
  // The save already says that the player is back: a killed program must not lose what the time away gave.
  SaveUtils::UpdateResPointTime(_data.index, curAccumulativeTime, true);
  preRefreshTime = Time().RealTime();
  timerHandle = CallEvery(this, 1, 1, forever, {this, &MapSceneResPointRender::OnSecond});
}

void MapSceneResPointRender::Gather(int64_t seconds) {
  // A locked point has no meta and gains nothing. isOutputMax is left as it is: the next OnSecond
  // sees the full counter and sets it.
  if (_resMeta) curAccumulativeTime = std::min<int64_t>(curAccumulativeTime + seconds, _resMeta->timeLimit);
  UpdateResPointTime();  // written together with that time's energy
}

void MapSceneResPointRender::OnSecond() {
  // This comes before the check for a full counter, because the limit may be reached before the
  // bar's waiting time is over.
  if (_resBar && !_resBar->ShowState() && Time().RealTime() - preRefreshTime >= showCollectBtnTime)
    _resBar->SetState(true);
  if (isOutputMax) return;
  curAccumulativeTime = std::min<int64_t>(curAccumulativeTime + 1, _resMeta->timeLimit);
  // Once full, the later ticks leave the save's record alone until TryCollect clears the flag.
  isOutputMax = curAccumulativeTime >= _resMeta->timeLimit;
  UpdateResPointTime();
}

void MapSceneResPointRender::UpdateResPointTime() {
  SaveUtils::UpdateResPointTime(_data.index, curAccumulativeTime, false);
}

int64_t MapSceneResPointRender::CalcResOutput() const {
  // 120 seconds at an output of 2 give 240 gold.
  return _resMeta ? std::max<int64_t>(curAccumulativeTime, 0) * _resMeta->output : 0;
}

bool MapSceneResPointRender::IsUnlock() const { return _landData != nullptr; }

bool MapSceneResPointRender::OnClick() {
  if (_anim) _anim->Play();
  // The result tells whether the bar was up, even if TryCollect then finds nothing to fetch.
  if (!_resBar || !_resBar->ShowState()) return false;
  TryCollect();
  return true;
}

bool MapSceneResPointRender::TryCollect() {
  // The bar's waiting time starts anew even when there turns out to be nothing to fetch.
  preRefreshTime = Time().RealTime();
  const int64_t gold = CalcResOutput();
  if (!_landData || gold <= 0) return false;
  // The counter goes to zero before the gold is handed out, so a second tap right after finds none
  // and returns false.
  curAccumulativeTime = 0;
  isOutputMax = false;
  SaveUtils::UpdateResPointTime(_data.index, 0, true);
  if (_resBar) _resBar->SetState(false);
  SCommonUtils::PlayOneOf(SAudioConst::CoinCollectSoundList);
  GameSounds::Play(SoundOf(_data.type));
  SMapManager::Instance().dropCtrl->CollectGoldByRes(_landData->worldPos, _data.type, gold);
  const NpcLand* land = SMapManager::Instance().actorCtrl->GetNpcLandByIndex(_data.index);
  BILog::UserClick("MapSceneResPointRender.ClickResPoint", "MapSceneResPointRender", "",
                   {Format("index={0}", {land ? land->landListIndex : 0}),
                    Format("ResType={0}", {NameOf(_data.type)}), Format("outPut={0}", {gold})});
  return true;
}

IMapTileData* MapSceneResPointRender::TileData() const { return _landData; }

void MapSceneResPointRender::OnDispose() {
  timerHandle.Cancel();
  // The member is emptied as the bar goes back, since UnLock fetches a new one only when _resBar
  // is null. The render itself goes to its pool last, as it may be handed out again from there.
  MapResController::RecycleResBarWindow(std::exchange(_resBar, nullptr));
  MapObjPool::RecycleMapObj(this, MapObjPoolType::ResPointRender);
}

MapSceneResPointRender* MapSceneRenderFactory::GetMapTileRender(MapResType type) {
  // All resource points share one class and one pool. Any other type is logged and gives null,
  // which the caller has to expect.
  if (IsResourcePoint(type))
    return MapObjPool::GetMapObj<MapSceneResPointRender>(MapObjPoolType::ResPointRender);
  Debug::LogError("GetMapTileRender not find render type ={0}", static_cast<int32_t>(type));
  return nullptr;
}

}  // namespace HotFix_Project
