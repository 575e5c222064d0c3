/*
 * Lays coloured blocks on the lands of a city and puts marks on lands that may be attacked. Both
 * reuse their objects: they hide what was shown, then go through their list from the front and add
 * to it when it is too short. The caller keeps the list of blocks, while the marks are one list
 * shared by the functions for attacks. UpdateAttackLand and the guide choose cells and pass them
 * to ShowAttackLand; HideGuideAttackLand and Unlod empty the list.
 */
#include "map/draw/MapCityLandEffectUtils.h"

#include "Code/Framework/log/Debug.h"
#include "config/SettingTables.h"
#include "engine/base/Global.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr float tintAlpha = 20.0f / 255;
constexpr int32_t attackReach = 4;  // lands around the city

// No value means that the relation has no tint of its own, and the callers differ in what they
// take then: GetLandColor an opaque green, UpdateLandFX the tint of the land before.
std::optional<Color> TintOf(MapNodeRelation relation) {
  switch (relation) {
    case MapNodeRelation::FRIEND:
      return Color(0, 0, 1, tintAlpha);
    case MapNodeRelation::ENEMY:
    case MapNodeRelation::NPC:
      return Color(1, 0, 0, tintAlpha);
    case MapNodeRelation::SELF:
      return Color(0, 1, 0, tintAlpha);
    default:
      return std::nullopt;
  }
}

void PutOnLand(Object& object, int32_t x, int32_t y) {
  object.SetParent(&MapResController::CityContainer(), false);
  object.SetLocalPosition(MapUtils::GridPosToWorldPos(x, y, true));
}

struct AttackMarks {
  std::vector<Ref<Object>> objects;
};
constinit Global<AttackMarks> marks;

bool MayAttack(Vector2Int cell) {
  MapFakeNodeData node;
  node.x = cell.x;
  node.y = cell.y;
  return MapCityUtils::CheckAttackLand(node, MapUtils::GetIndexFromGrid(cell));
}

}  // namespace

void MapCityLandEffectUtils::GetLandColor(const MapLandNodeData& land, LandDirectionColor& directionColor,
                                          Color& color) {
  color = TintOf(land.Relation()).value_or(Color(0, 1, 0, 1));
  directionColor = GenerateBlockTool::GetColor(MapCityUtils::GetLandDirByRelation(land));
}

void MapCityLandEffectUtils::UpdateLandFX(std::vector<Ref<LandBlock>>& cityLandEffectList,
                                          const MapCityData* cityVo) {
  if (!cityVo) return Debug::LogError("cityVo is null!");
  if (cityVo->AllLandDic.Count() == 0) return;
  // Hiding comes first because the city may have fewer lands than last time: with five blocks and
  // three lands, two stay hidden and ready.
  for (LandBlock* block : cityLandEffectList)
    if (block) block->object.SetActive(false);
  size_t next = 0;
  Color tint(0, 1, 0, tintAlpha);
  for (const auto& [id, land] : cityVo->AllLandDic) {
    if (!land) continue;
    // The tint lives outside the loop, so a land without one takes that of the land before it, and
    // the first takes green.
    tint = TintOf(land->Relation()).value_or(tint);
    if (next == cityLandEffectList.size()) {
      Object* object = MapResController::BlockEffect();
      if (!object) return;
      cityLandEffectList.push_back(object->GetBelow<LandBlock>(true));
    }
    LandBlock* block = cityLandEffectList[next++];
    if (!block) continue;
    block->SetRelation(land->Relation());
    block->borders = GenerateBlockTool::GetColor(MapCityUtils::GetLandDirByRelation(*land));
    // Must follow SetRelation, which writes fill too and would replace the tint.
    block->fill = tint;
    block->object.SetActive(true);
    PutOnLand(block->object, land->TilePosX(), land->TilePosZ());
  }
}

void MapCityAttakLandEffectUtils::ShowAttackLand(const std::vector<Vector2Int>& cells) {
  Debug::LogWarning("ShowAttackLand  canAttackList.Count ={0}", cells.size());
  std::vector<Ref<Object>>& shown = marks->objects;
  for (Object* mark : shown)
    if (mark) mark->SetActive(false);
  for (size_t i = 0; i < cells.size(); i++) {
    // The index grows by one each time, so a single new slot is enough. A slot whose mark has gone
    // is filled again below.
    if (i == shown.size()) shown.push_back(nullptr);
    if (!shown[i]) shown[i] = MapResController::CityAttackLandFX();
    if (!shown[i]) return;
    shown[i]->SetActive(true);
    if (Object* ground = shown[i]->FindChild("dikuai"))
      if (auto* tween = ground->Get<ColorTweener>()) {
        // A mark used before may have its tween anywhere along its course, so it is set back
        // before it plays.
        tween->ResetToBeginning();
        tween->PlayForward();
      }
    PutOnLand(*shown[i], cells[i].x, cells[i].y);
    shown[i]->SetLocalScale(1);
  }
}

void MapCityAttakLandEffectUtils::ShowGuideAttackLand(int32_t gridX, int32_t gridY) {
  Vector2Int cell(gridX, gridY);
  // An empty list is passed on as well, since that hides the marks shown before.
  ShowAttackLand(MayAttack(cell) ? std::vector{cell} : std::vector<Vector2Int>());
}

void MapCityAttakLandEffectUtils::HideGuideAttackLand() {
  MapResController::UnLoadAllAttackLandFX(std::exchange(marks->objects, {}));
}

// True means that the marks were brought up to date, even if no cell was found. Points equal to
// the limit still show them; without settings the limit is 0, so a single point hides them.
bool MapCityAttakLandEffectUtils::UpdateAttackLand(const MapCityData* city) {
  if (!city || !city->IsSelf()) return false;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  const Game::Meta::MetaSetting* setting = Game::Meta::MetaSetting::Inst();
  int32_t limit = setting ? setting->HideLandCondition6Value() : 0;
  Debug::Log("UpdateAttackLand CityVo.LandPoint ={0},inviReachableLandPoint={1}", scene.HonorPoint(), limit);
  if (scene.HonorPoint() > limit) {
    Debug::Log("===UnLoadAllAttackLandFX===");
    HideGuideAttackLand();
    return false;
  }
  std::vector<Vector2Int> cells;
  for (int32_t x = -attackReach; x <= attackReach; x++)
    for (int32_t y = -attackReach; y <= attackReach; y++) {
      Vector2Int cell(city->X + x, city->Y + y);
      // A reach of 4 gives 9 by 9 cells, and without the city's own there are 80 to look at. Cells
      // for which the scene already has land data are left out.
      if ((x || y) && !scene.GetMapLandTileDataByPos(cell.x, cell.y) && MayAttack(cell))
        cells.push_back(cell);
    }
  ShowAttackLand(cells);
  return true;
}

void MapCityAttakLandEffectUtils::Unlod() {
  for (Object* mark : std::exchange(marks->objects, {})) MapResController::RecycleCityAttackLandFX(mark);
}

}  // namespace HotFix_Project
