#include "offline/IslandLeader.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/OfflineTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapSceneState.h"
#include "map/flow/MapStartCloudEffectController.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/menus/MapPopupMenuItems.h"
#include "map/menus/MapPopupMenus.h"
#include "model/GameData.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/guide/LandStories.h"
#include "offline/guide/MapGuideController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/guide/NewAccountModeUtils.h"
#include "offline/island/Advice.h"
#include "offline/island/AttackAdvice.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project::VQD {

using Engine::Format, Engine::ToText, Engine::Vector2Int, Engine::Vector3;

namespace {

constexpr double simulationDelay = 0.1;  // the map is in view before the game on it begins

SMapManager& Island() { return SMapManager::Instance(); }
MapSceneGameData& Scene() { return *GameData::Instance().MapSceneData; }
int32_t IndexOf(const IMapTileData& tile) {
  return MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ());
}

// What the first minutes need lies ready in the pools. One thing in a frame, as clouds drift over the screen meanwhile.
Engine::Routine Preload() {
  MapResController::PreloadUILandBar();
  MapResController::PreloadUISoldierBar();
  MapResController::PreloadUIResBar();
  MapResController::PreloadUIFogUnlockWindow();
  ResourcesManager::LoadSceneObjectAsync(SMapConst::MapRootPath, {});
  for (const MetaSoldierEffect& soldier : MetaSoldierEffect::GetAll()) {
    co_await Engine::NextFrame();
    for (int32_t i = 0; i < 2; i++) MapObjResPool::PreloadMapGameObj(SoldierInfo::ModelPath(soldier.asset));
  }
  co_await Engine::NextFrame();
  MapObjResPool::PreloadMapGameObj(SMapConst::MapRootPath);
}

MapNodeCard TellCity() {
  const MapMainBuildingController& hall = *Island().mainBuildingCtrl;
  const int32_t missing = hall.GetLevelUpCount();
  const std::string lack = Format(MetaDemo_Key::GetStrByKey(missing == 1 ? "landMissing" : "landInfo001"),
                                  {missing, hall.curLevel + 1});
  MapNodeCard card = CityHallCard(hall.CurBuildingName(), hall.curLevel, hall.IsMaxLevel(), lack, missing);
  const MetaDemo_Building* next = MetaDemo_Building::Get(hall.curLevel + 1);
  if (next && hall.GetLevelUpCount() == 0) card.raisePrice = next->cost;
  return card;
}

Vector3 WhereHeLooks() {
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  return camera ? camera->GetCameraPos() : Vector3(0);
}

// Who marches, and how that would go: stronger ones may live farther away.
std::string TellOutlook(const NpcLand& land) {
  const SActorController& actors = *Island().actorCtrl;
  const int32_t level = land.landNpcMeta->condition;
  if (!actors.HaveSoldierByLevel(level)) return Format(MetaDemo_Key::GetStrByKey("nearestLevel"), {level});
  if (actors.PreviewArmySoldiers().empty()) return AttackAdvice::WhyNobodyMarches().reason;
  if (SActorController::Foresee(land, actors.StrongestPower()) == BattleDifficulty::Hard) return "";
  if (actors.battleDifficulty == BattleDifficulty::Easy && actors.losses != Losses::None)
    return MetaDemo_Key::GetStrByKey(actors.losses == Losses::Certain ? "nearestFall" : "nearestLuck");
  if (actors.battleDifficulty == BattleDifficulty::Hard && actors.FindStronger(land).stronger)
    return MetaDemo_Key::GetStrByKey("nearestDrag");
  if (actors.battleDifficulty == BattleDifficulty::Hard &&
      actors.ForeseeNearest(land) != BattleDifficulty::Hard)
    return MetaDemo_Key::GetStrByKey("nearestAway");
  const char* const texts[] = {"nearestEasy", "nearestNormal", "nearestHard"};
  return MetaDemo_Key::GetStrByKey(texts[static_cast<int32_t>(actors.battleDifficulty)]);
}

}  // namespace

// The map's life

void IslandLeader::Init() {
  Island().Init();
  auto city = MapDebugUtils::GenerateCityData();
  // The map's store knows the main city by this.
  GameData::Instance().MapSelfData->MainCityData =
      Schema::New(Game::Protocols::MPlayerCityData{.id = city->id});
  Scene().UpdateOrAddSceneCityData(*city);
  Scene().curPlayerX = *city->x;
  Scene().curPlayerZ = *city->y;
  Engine::StartRoutine(&MapObjResPool::Container(), Preload());
}

void IslandLeader::Enter() {
  MapManager& map = MapManager::Instance();
  map.sceneStateCtrl->StateMachine().ChangeState<EnterMapState>();
  map.ShowMap();
  Engine::CallAfter(nullptr, simulationDelay, [] {
    Island().InitCity(Scene().MainCityData);
    if (!Island().mapNewGuideCtrl->IsGuiding()) SCommonUtils::OpenOrCloseMainUI(OpenOrClose::OPEN);
  });
  map.startCloudEffectCtrl->ReversalCloudEffect({&map, &MapManager::OnCloudEffectDone});
}

void IslandLeader::Begin() {
  Island().mapNewGuideCtrl->StartCameraMove();  // it may take the map away from the hand again
  if (Island().armyCtrl->RepayMarches())
    GuideStoryUtils::ShowGuideStory({.story = {"marchCameHome"}, .isRemark = true});
}

void IslandLeader::Dispose() { Island().Dispose(); }

// Touches

// In a crowd a hat covers the feet of the man behind it, or a chest: the finger means him whose middle is nearest.
std::optional<Vector2Int> IslandLeader::FindFigure(const Engine::Ray& ray, const Engine::Pick& hit) {
  const SActorController& actors = *Island().actorCtrl;
  const PlayerSoldier* dragged = Island().synthesisCtrl->DraggedSoldier();
  std::optional<Vector2Int> tile;
  float nearest = INFINITY;
  if (hit.object && hit.object->tag == "DropChest")
    for (const MapPiece* chest : hit.object->GetAllBelow<MapPiece>())
      if (const auto touch = chest->Hit(ray)) nearest = std::min(nearest, touch->aside);
  const float distance = hit.object ? hit.distance : INFINITY;
  for (const auto& [index, land] : actors.AllNpcLand()) {
    const Engine::Object* figure =
        land->ownerSoldier == dragged && dragged ? nullptr : actors.FindFigureOn(*land);
    if (!figure) continue;
    for (const MapPiece* piece : figure->GetAllBelow<MapPiece>()) {  // himself, and the heart of who is hurt
      const auto touch = piece->Hit(ray);
      if (!touch || touch->distance >= distance || touch->aside >= nearest) continue;
      nearest = touch->aside;
      tile = land->landPos;
    }
  }
  return tile;
}

// The hand that points at the recruit in the castle's gate lies on the castle: who taps that means him.
void IslandLeader::TouchInVain(std::optional<Vector2Int> tapped) {
  const auto& guide = Island().mapNewGuideCtrl;
  if (!guide) return;
  const MapLandNodeData* land = tapped ? Scene().GetMapLandTileDataByPos(tapped->x, tapped->y) : nullptr;
  const auto* gate = MapCityBaseInfoWindow::selfCityWindow();
  if (land && land->IsSelf() && land->IsCityBase() && gate && guide->AsksForRecruit())
    return Engine::TouchEvents::Of(*gate->trainingBtn).Click(*gate->trainingBtn);
  guide->TellWhatIsAsked();
}

void IslandLeader::TouchBegins() {
  if (Island().advice) Island().advice->LowerFinger();
}

bool IslandLeader::TapObject(const Engine::Object& object) {
  std::optional<int32_t> id = Engine::ParseInt32(object.name);
  if (object.tag == "FogBlock") {
    MapNewGuideController& guide = *Island().mapNewGuideCtrl;
    if (!guide.CanOptFog())
      guide.TellWhatIsAsked();
    else if (id)
      Island().fogBlockCtrl->ClickFogBlock(*id);
    return true;
  }
  if (object.tag == "DropChest") {
    if (id) Island().dropCtrl->TryOpenChestById(*id);
    return true;
  }
  if (object.tag == "Ship") {
    Island().stories->ShipTips(object.name);
    return true;
  }
  return false;
}

// Whoever has something to say about the tile takes the tap.
bool IslandLeader::TapTile(Vector2Int cell, int32_t index) {
  if (!Island().mapCtrl->CheckHaveNpcMeta(index)) {
    Debug::Log("not have npc meta! gridX={0},gridZ={1}", cell.x, cell.y);
    return true;
  }
  if (!Island().CheckCanClick(index, cell)) {
    NoticeUtils::ShowErrorNotice(MetaDemo_Key::GetStrByKey("tipsLandCantClick"));
    return true;
  }
  MapNewGuideController& guide = *Island().mapNewGuideCtrl;
  if (guide.TrainGuideCount() >= 1 || !guide.CanOptLand(index)) {
    guide.TellWhatIsAsked();
    return true;
  }
  bool isCollected = false;
  Island().resPointCtrl->TryClickResPoint(index, isCollected);
  return isCollected || Island().actorCtrl->TryTreatmentSoldier(index) ||
         Island().resPointCtrl->TryPlayResResPointStory(index, [view = WhereHeLooks()](int32_t land) {
           Vector2Int cell = MapUtils::GetGridFromIndex(land);
           auto* menus = MapManager::Instance().popupMenuCtrl;
           // He may have gone on meanwhile.
           if (menus && view == WhereHeLooks() && !PopupMenuManager::Instance().IsActive())
             menus->ShowMenuLogic(cell.x, cell.y, land);
         });
}

// While the player learns to merge, the map stays where it is, and whatever else he drags has an answer. So has a
// soldier whom he drags to the enemy while he learns to attack.
bool IslandLeader::StartDrag(int32_t index) {
  MapNewGuideController& guide = *Island().mapNewGuideCtrl;
  dragsInVain = false;
  if (guide.IsSynthesisStorying()) {
    const NpcLand* meant = guide.GetSynthesisGuideStartLand(index);
    if (!meant) guide.TellWhatIsAsked();
    return !meant || Island().synthesisCtrl->TryStartDragSoldier(meant->index);
  }
  if (Island().synthesisCtrl->TryStartDragSoldier(index)) return true;
  const NpcLand* land = Island().actorCtrl->GetNpcLandByIndex(index);
  dragsInVain = !guide.CanOptLand(index) && land && land->ownerSoldier;
  if (dragsInVain) guide.TellWhatIsAsked();
  return dragsInVain;
}
bool IslandLeader::Drag(int32_t index, Vector3 place) {
  return Island().synthesisCtrl->TryDragSoldier(index, place) || dragsInVain ||
         Island().mapNewGuideCtrl->IsSynthesisStorying();
}
bool IslandLeader::EndDrag(int32_t index, Vector3 place) {
  const bool isDropped = Island().synthesisCtrl->TryEndDragSoldier(index, place);
  MapNewGuideController& guide = *Island().mapNewGuideCtrl;
  const bool isLearning = guide.IsSynthesisStorying();
  if (isDropped && isLearning) guide.TellWhatIsAsked();
  return isDropped || isLearning || std::exchange(dragsInVain, false);
}
void IslandLeader::LetGo() {
  dragsInVain = false;
  if (const auto& hand = Island().synthesisCtrl) hand->LetGo();
}

// The menu over a tile

void IslandLeader::OnMenuOpens(IMapTileData& tile) {
  if (auto* land = dynamic_cast<MapLandNodeData*>(&tile)) {
    if (land->IsSelf() && land->IsCityBase()) return Island().mainBuildingCtrl->TryPlayClickAnim();
    const NpcLand* home = Island().actorCtrl->GetNpcLandByIndex(IndexOf(tile));
    if (home && home->ownerSoldier) home->ownerSoldier->PlaySelectAnim();
    if (Island().mapNewGuideCtrl->IsSynthesisStorying()) Island().mapNewGuideCtrl->TellWhatIsAsked();
    return;
  }
  // The order sends whom the card shows; it is asked for them right after each of these moments.
  constexpr double moment = 0.4;
  Island().actorCtrl->PreviewArmy(tile.TilePosX(), tile.TilePosZ());
  Engine::CallEvery(&waiting, moment, moment, Engine::forever,
                    [x = tile.TilePosX(), z = tile.TilePosZ()] { Island().actorCtrl->RenewPreview(x, z); });
  Island().TellGuides(&PlayerGuide::OnLandTapped, IndexOf(tile));
}

// Where the lesson leads first; who should change places for a better fight; then the lands from which the best would
// march against this one, soldiers, and whom the player could attack.
std::vector<WantedPlace> IslandLeader::TellWanted(const IMapTileData& tile) const {
  constexpr float goal = 50, change = 15, border = 3, soldier = 1.5f, foe = 1;
  const Vector2Int place(tile.TilePosX(), tile.TilePosZ());
  const NpcLand* asked = Island().mapNewGuideCtrl->GetSynthesisGuideTargetLand();
  const bool isFoesCard = !dynamic_cast<const MapLandNodeData*>(&tile);
  const NpcLand* target = isFoesCard ? Island().actorCtrl->GetNpcLandByIndex(IndexOf(tile)) : nullptr;
  const bool isHard = target && Island().actorCtrl->ForeseeNow(*target) == BattleDifficulty::Hard;
  const ArmyFormation::Change better =
      isHard ? Island().actorCtrl->FindStronger(*target) : ArmyFormation::Change();
  std::vector<WantedPlace> wanted;
  for (const auto& [index, land] : Island().actorCtrl->AllNpcLand()) {
    const Vector2Int way = glm::abs(land->landPos - place);
    float weight = 0;
    if (land == asked)
      weight = goal;
    else if (land->ownerSoldier &&
             (land->ownerSoldier == better.stronger || land->ownerSoldier == better.weaker))
      weight = change;
    else if (land->LandData() && isFoesCard && std::max(way.x, way.y) == 1)
      weight = border;
    else if (land->ownerSoldier)
      weight = soldier;
    else if (!land->LandData() && MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y))
      weight = foe;
    if (weight > 0) wanted.push_back({land->Center(), weight});
    if (weight == change)  // as a whole: the hand goes there
      for (float side : {-0.9f, 0.9f}) wanted.push_back({land->Center() + Vector3(side, 0, 0), weight});
  }
  return wanted;
}

void IslandLeader::OnMenuCloses() {
  Engine::CancelTimers(&waiting);
  if (Island().actorCtrl) Island().actorCtrl->CancelPreviewArmyState();
  Island().TellGuides(&PlayerGuide::OnMenuClosed);
}

bool IslandLeader::KeepsMenuOpen() const {
  const auto& guide = Island().mapNewGuideCtrl;
  if (!guide || guide->BattleGuideStateEnum != BattleGuideState::WaitClickAttackBtn) return false;
  DebugUtils::GuideShieldOptLog("正在引导攻击,无法操作");
  return true;
}

MapNodeCard IslandLeader::TellNode(IMapTileData& tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(&tile);
  if (land && land->IsCityBase()) return TellCity();
  NpcLand* npcLand = Island().actorCtrl->GetNpcLandByIndex(IndexOf(tile));
  PlayerSoldier* soldier = npcLand ? npcLand->ownerSoldier.Get() : nullptr;
  if (!land) {
    if (!npcLand) return {};
    return {.title = soldier ? soldier->soldierInfo->meta->Name() : npcLand->landNpcMeta->Name()};
  }
  if (soldier) {
    const MetaDemo_Soldier& row = *soldier->soldierInfo->meta;
    return {.head = row.Asset(),
            .soldierName = row.Name(),
            .soldierLv = Format("Lv.{0}", {row.level}),
            .power = ResourceUtils::GetResourceShowStr(soldier->CurPower())};
  }
  if (const auto* mine = Island().resPointCtrl->GetResPointMeta(IndexOf(tile)))
    return {.head = "chest",
            .soldierName = MetaDemo_Key::GetStrByKey(mine->name),
            .power = Format(MetaDemo_Key::GetStrByKey("resIncome"), {mine->output}),
            .isGold = true,
            .stock = Island().resPointCtrl->TellStock(IndexOf(tile))};
  return {
      .head = "flag",
      .landName = npcLand ? npcLand->landNpcMeta->Name() : GroundName({land->x, land->y}),
      .power = npcLand && npcLand->CheckIsCanPlaceholder() ? MetaDemo_Key::GetStrByKey("landHasRoom") : "0"};
}

std::optional<FightButtonPopupMenuItemWindow::Target> IslandLeader::TellTarget(Vector2Int tile) {
  const auto& actors = Island().actorCtrl;
  NpcLand* land = actors ? actors->GetNpcLandByIndex(MapUtils::GetIndexFromGrid(tile)) : nullptr;
  if (!land || land->LandData()) return {};
  const MetaDemo_Npc& row = *land->landNpcMeta;
  const auto* defender = row.soilder.empty() ? nullptr : MetaDemo_Soldier::Get(row.soilder[0].a);
  FightButtonPopupMenuItemWindow::Target target{
      .name = row.Name(),
      .power = row.power,
      .reward = row.reward,
      .difficulty = static_cast<int32_t>(actors->battleDifficulty),
      .showsFinger = GuideSwitch::guideTest() ? Island().mapNewGuideCtrl->CheckShowAttackBtnGuide()
                                              : Island().mapGuideCtrl->CheckShowAttackBtnGuide(),
      .head = defender ? defender->Asset() : ""};
  for (const auto& soldier : actors->PreviewArmySoldiers()) {
    if (!soldier) continue;
    target.army.push_back(soldier->soldierInfo->asset);
    target.armyPower += soldier->CurPower();
  }
  const bool isBeside = MapCityUtils::CanAttackLand(tile.x, tile.y);
  target.isOutOfReach = !isBeside || target.army.empty() || !actors->HaveSoldierByLevel(row.condition);
  target.outlook = isBeside ? TellOutlook(*land) : LocalizationManager::GetContent("landOutOfReach");
  if (!isBeside) target.difficulty = static_cast<int32_t>(BattleDifficulty::Normal);
  return target;
}

void IslandLeader::Order(const std::string& button, const MapMenuTarget& target) {
  const IMapTileData* tile = target.tile;
  if (tile && button == PopupMenuAsset::Attack)
    Island().ClickAttackTarget(IndexOf(*tile), {tile->TilePosX(), tile->TilePosZ()});
}

// The player

PlayerFigures IslandLeader::TellPlayer() {
  const auto& save = SimulationDataCenter::Instance().playerGameData;
  return {.power = SoldierInfo::totalPower(),
          .energy = save ? save->GetCurEnergy() : 0,
          .level = save ? save->playerCacheData.cityLevel : 1};
}

std::string IslandLeader::TellEnergyRule() const {
  return Format(MetaDemo_Key::GetStrByKey("tipEnergy"),
                {*SGameConfig::battleEnergeyCost, MetaDemo_Setting::Inst()->energyRecover});
}

bool IslandLeader::TakesTouch(MainButton button) {
  if (button == MainButton::Portrait) return NewAccountModeUtils::OptPlayerHeadBtn();
  if (button == MainButton::Power) {
    NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey("tipPower"));
    return true;
  }
  if (button == MainButton::WorldMap) {
    NewAccountModeUtils::OptWorldMapBtn();
  } else {
    NoticeUtils::ShowSimpleNotice(TellCity().levelUpNeedDes);  // what more of them are good for
    NewAccountModeUtils::OptLandBtn();
  }
  return false;
}

int64_t IslandLeader::TrainingPrice() const { return SGameConfig::trainNeedResCount; }
bool IslandLeader::CanPay(int64_t price) const { return SaveUtils::ShownGold() >= price; }
bool IslandLeader::CheckCanTrain() const { return Island().trainCtrl->CheckCanTrain(); }

bool IslandLeader::IsTapAllowed(bool isPointedAt) const {
  const MapNewGuideController& guide = *Island().mapNewGuideCtrl;
  const bool isLedOn = guide.TrainGuideCount() >= 1 || !MapManager::Instance().IsCanInputInteractive();
  const char* obstacle = guide.IsSynthesisStorying() ? "正在引导合成,无法操作"
                         : isLedOn && !isPointedAt   ? "正在引导训练中,无法操作"
                                                     : nullptr;
  if (obstacle) DebugUtils::GuideShieldOptLog(obstacle);
  return !obstacle;
}

bool IslandLeader::TrainOneSoldier(float& needTime, int32_t& soldierQueueCount,
                                   std::function<void(int32_t)> callBack) {
  return Island().trainCtrl->TrainOneSoldier(needTime, soldierQueueCount, std::move(callBack));
}
void IslandLeader::TryLevelUp() { Island().mainBuildingCtrl->TryLevelUp(); }

}  // namespace HotFix_Project::VQD
