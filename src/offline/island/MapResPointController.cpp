/*
 * Finds the resource points among the markers of the scenery, keeps one render for each by tile
 * index, and turns taps on them into gold or stories. Init adds points directly or through the
 * queue of frame actions, and both ways end in Add. Taking a land leads from OnLandTaken to
 * UnlockResPoint, which changes the render and then the save. TryPlayResResPointStory builds on
 * TryClickResPoint and goes on to a story only if all its conditions hold. Gather and
 * SaveAllResPointTime pass over points that are still locked.
 */
#include "offline/island/MapResPointController.h"

#include <algorithm>

#include "Code/Framework/core/ModuleEvents.h"
#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapSceneRenderFactory.h"
#include "map/flow/MapFrameActionController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/island/MapSceneResPointRender.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/sdk/SDK.h"

namespace HotFix_Project::VQD {

namespace {

// Also of one that doesn't work for the player yet.
const MetaIslandResource* MetaOf(const MapSceneResPointRender& render) {
  return MetaIslandResource::GetMetaByType(static_cast<int32_t>(render.ResType()));
}

// The next line that is told once, then any of the others; none when there is none.
std::string ChooseStory(const MetaIslandResource& meta, MapResType type) {
  PlayerGameData& save = *SimulationDataCenter::Instance().playerGameData;
  // The count belongs to the type, so all points of one type share their row of lines. It is read
  // before it is saved anew: with three solid lines, counts 0 to 2 pick those in order, and from 3
  // on the choice is random.
  const int32_t told = save.GetResPointCount(type);
  if (told < static_cast<int32_t>(meta.solidDialogue.size())) {
    save.SaveResPointCount(type);
    return meta.solidDialogue[told];
  }
  if (meta.randDialogue.empty()) return "";
  return meta.randDialogue[Engine::Chance().Index(static_cast<int32_t>(meta.randDialogue.size()))];
}

}  // namespace

// Takes its own queue from the frame action controller, which has to exist by then.
MapResPointController::MapResPointController()
    : resPointLayer(MapManager::Instance().mapFrameActionCtrl->AddQueue()) {}

void MapResPointController::Init() {
  for (MapResTypeCom* marker : TheIsland().mapCtrl->mapResTypeComList) {
    // The scenery's list may hold empty entries and markers of other types; neither becomes a
    // point.
    if (!marker || !IsResourcePoint(marker->type)) continue;
    const int32_t index = MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(marker->object.Position()));
    const MapResPointData point{index, marker->type, &marker->object};
    // A tile that already has a land record is noted in the save and added at once. The others
    // wait for their turn in the queue.
    if (GameData::Instance().MapSceneData->GetMapLandDataByIndex(index)) {
      SaveUtils::AddResPoint(index, static_cast<int32_t>(marker->type), false);
      Add(point);  // now, as this frame's save says that the player is back
    } else {
      ResPointDataChange(point, MapSceneDataChangeType::Add);
    }
  }
  // Once after the loop, rather than for each point.
  SaveUtils::ForceSave();
}

void MapResPointController::ResPointDataChange(const MapResPointData& data, MapSceneDataChangeType type) {
  // Other changes are ignored here; a point is taken away by calling Del directly.
  if (type != MapSceneDataChangeType::Add) return;
  // The action runs later, when the caller's data may be gone, so the lambda holds a copy. It also
  // holds this object, which has to live until the action has run.
  MapManager::Instance().mapFrameActionCtrl->AddAction(
      resPointLayer, MapFrameAction::Get(data.index, MapFrameActionType::AddResPointTile,
                                         [this, data](MapFrameAction&) { Add(data); }));
}

void MapResPointController::Add(const MapResPointData& data) {
  // Indices start at 1, so a tile without a valid index gets no render.
  if (data.index < 1) return;
  _activeResPointDic.Add(data.index, data,
                         [&] { return MapSceneRenderFactory::GetMapTileRender(data.type); });
}

void MapResPointController::Del(int32_t id) { _activeResPointDic.Del(id); }
void MapResPointController::Dispose() { _activeResPointDic.Dispose(); }
void MapResPointController::SwitchShowState() { _activeResPointDic.SwitchShowState(); }

const MetaIslandResource* MapResPointController::GetResPointMeta(int32_t index) const {
  const MapSceneResPointRender* render = _activeResPointDic.Find(index);
  // None can mean two things: no render on that tile, or no row in the table for its type.
  return render ? MetaOf(*render) : nullptr;
}

void MapResPointController::OnLandTaken(int32_t index) {
  // An index without a land gives null, which UnlockResPoint accepts.
  UnlockResPoint(TheIsland().actorCtrl->GetNpcLandByIndex(index));
}

void MapResPointController::UnlockResPoint(NpcLand* npcLand) {
  // Most lands have no resource point, so finding none is the normal case and ends quietly,
  // without touching the save.
  MapSceneResPointRender* render = npcLand ? _activeResPointDic.Find(npcLand->index) : nullptr;
  if (!render) return;
  render->UnLock(*npcLand);
  SaveUtils::UnlockResPoint(npcLand->index);
}

MapSceneResPointRender* MapResPointController::TryClickResPoint(int32_t index, bool& isCollect) {
  MapSceneResPointRender* render = _activeResPointDic.Find(index);
  // Set on every path, so the caller needn't prepare it. A render together with false means that a
  // point is there but the tap collected nothing; no render means there is no point.
  isCollect = render && render->OnClick();
  if (isCollect)
    BILog::UserClick("MapResPointController.ClickResPoint", "MapSceneResPointRender", "",
                     {"index=" + Engine::ToText(index), std::string("ResType=") + NameOf(render->ResType()),
                      "isCollect=True"});
  return render;
}

bool MapResPointController::TryPlayResResPointStory(int32_t landIndex,
                                                    std::function<void(int32_t)> callBack) {
  // Whenever this returns false the callback has not been taken and won't be called, so the caller
  // has to go on by itself.
  NpcLand* land = TheIsland().actorCtrl->GetNpcLandByIndex(landIndex);
  if (!land || land->LandData()) return false;
  if (TheIsland().mapCtrl->mapCityData->Level() >= MetaDemo_Setting::Inst()->resourceDialogueLevelLimit)
    return false;
  bool isCollect = false;
  // The tap reaches the point before it is settled whether a story follows, so OnClick has run
  // even if the answer is false. The checks above come earlier and leave the point untouched.
  MapSceneResPointRender* render = TryClickResPoint(landIndex, isCollect);
  const MetaIslandResource* meta = render ? MetaOf(*render) : nullptr;
  if (!meta || Engine::Chance().Between(-1, 100) < meta->popRate) return false;
  std::string story = ChooseStory(*meta, render->ResType());
  if (story.empty()) return false;
  // The callback moves into the closure and the index is copied, since the story closes long after
  // this call has returned. An empty callback is allowed.
  GuideStoryUtils::ShowGuideStory({.story = {std::move(story)},
                                   .guideType = GuideType::ResPoint,
                                   .closeCallBack = [callBack = std::move(callBack), landIndex] {
                                     if (callBack) callBack(landIndex);
                                   }});
  return true;
}

void MapResPointController::Gather(int64_t seconds) {
  // Locked points gain nothing for the time away.
  for (const auto& [index, render] : _activeResPointDic)
    if (render && render->IsUnlock()) render->Gather(seconds);
}

void MapResPointController::SaveAllResPointTime() {
  for (const auto& [index, render] : _activeResPointDic)
    if (render && render->IsUnlock()) render->UpdateResPointTime();
}

}  // namespace HotFix_Project::VQD
