/*
 * Answers the map's questions and touches by handing them to the controllers of TheIsland(); the
 * leader itself holds no data. Init creates those controllers and puts a city into the scene data,
 * Enter shows the map and a moment later lets InitCity set them up, Begin hands the camera to the
 * guide, and Dispose ends them. A touch goes to a figure, an object or a tile, and a menu that
 * opens over a tile starts a preview of the army, which TellTarget reads and OnMenuCloses or an
 * attack cancels. Methods that check a controller for null can run before Init or after Dispose;
 * the others need it to exist.
 */
#include "offline/IslandLeader.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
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
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/LandStories.h"
#include "offline/guide/MapGuideController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/guide/NewAccountModeUtils.h"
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

// The tile's index on the grid is the key by which the controllers find its land.
int32_t IndexOf(const IMapTileData& tile) {
  return MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ());
}

// What the first minutes need lies ready in the pools. One thing in a frame, as clouds drift over the screen meanwhile.
Engine::Routine Preload() {
  MapResController::PreloadUILandBar();
  MapResController::PreloadUISoldierBar();
  MapResController::PreloadUIResBar();
  MapResController::PreloadUIFogUnlockWindow();
  // The load starts here without a callback. The pool asks for the same path only at the end, at
  // least one frame later.
  ResourcesManager::LoadSceneObjectAsync(SMapConst::MapRootPath, {});
  // Each row of the table gets a frame of its own and two calls for its model, so ten rows spread
  // twenty preloads over ten frames.
  for (const MetaSoldierEffect& soldier : MetaSoldierEffect::GetAll()) {
    co_await Engine::NextFrame();
    for (int32_t i = 0; i < 2; i++) MapObjResPool::PreloadMapGameObj(SoldierInfo::ModelPath(soldier.asset));
  }
  co_await Engine::NextFrame();
  MapObjResPool::PreloadMapGameObj(SMapConst::MapRootPath);
}

// The card of the city hall, also used by TakesTouch for one of its texts. At level 3 with 2
// missing, the line reads "Lv.4", the text of landInfo001, then 2. Without a row for the next
// level the cost is 0.
MapNodeCard TellCity() {
  const MapMainBuildingController& hall = *TheIsland().mainBuildingCtrl;
  const auto* next = Game::Meta::MetaDemo_Building::Get(hall.curLevel + 1);
  const int32_t missing = hall.GetLevelUpCount();
  const std::string lack = Format("[74EB2D]Lv.{0}[-] {1}: {2}",
                                  {hall.curLevel + 1, MetaDemo_Key::GetStrByKey("landInfo001"), missing});
  return CityHallCard(hall.CurBuildingName(), hall.curLevel, hall.IsMaxLevel(), lack, missing,
                      next ? next->cost : 0);
}

}  // namespace

// The map's life

void IslandLeader::Init() {
  TheIsland().Init();
  auto city = MapDebugUtils::GenerateCityData();
  // The map's store knows the main city by this.
  GameData::Instance().MapSelfData->MainCityData =
      Schema::New(Game::Protocols::MPlayerCityData{.id = city->id});
  // The id above is stored first, as the main city is recognised by it. Enter later takes
  // Scene().MainCityData for InitCity.
  Scene().UpdateOrAddSceneCityData(*city);
  Scene().curPlayerX = *city->x;
  // The city's y is the scene's z: the map lies flat.
  Scene().curPlayerZ = *city->y;
  // Runs on over the following frames, so Init returns before the pools are full.
  Engine::StartRoutine(&MapObjResPool::Container(), Preload());
}

void IslandLeader::Enter() {
  MapManager& map = MapManager::Instance();
  map.sceneStateCtrl->StateMachine().ChangeState<EnterMapState>();
  map.ShowMap();
  // MainCityData is read when the timer fires, not now. Until then the controllers exist but
  // InitCity has not set them up.
  Engine::CallAfter(nullptr, simulationDelay, [] { TheIsland().InitCity(Scene().MainCityData); });
  map.startCloudEffectCtrl->ReversalCloudEffect({&map, &MapManager::OnCloudEffectDone});
}

void IslandLeader::Begin() {
  TheIsland().mapNewGuideCtrl->StartCameraMove();  // it may take the map away from the hand again
}

void IslandLeader::Update() {
  // The menus are refreshed only in a frame where PreviewLatecomers reports a change, not in each
  // one.
  if (TheIsland().actorCtrl && TheIsland().actorCtrl->PreviewLatecomers())
    PopupMenuManager::Instance().Refresh();
}

void IslandLeader::Dispose() { TheIsland().Dispose(); }

// Touches

// In a crowd a hat covers the feet of the man behind it, or a chest: the finger means him whose middle is nearest.
std::optional<Vector2Int> IslandLeader::FindFigure(const Engine::Ray& ray, const Engine::Pick& hit) {
  const SActorController& actors = *TheIsland().actorCtrl;
  const PlayerSoldier* dragged = TheIsland().synthesisCtrl->DraggedSoldier();
  std::optional<Vector2Int> tile;
  // The smallest distance between the ray and a middle so far. Infinity lets the first figure win
  // when no chest competes.
  float nearest = INFINITY;
  // A chest under the finger sets the mark to beat: with the chest 0.2 aside, a figure 0.3 aside
  // is passed over and one 0.1 aside is taken.
  if (hit.object && hit.object->tag == "DropChest")
    for (const MapPiece* chest : hit.object->GetAllBelow<MapPiece>())
      if (const auto touch = chest->Hit(ray)) nearest = std::min(nearest, touch->aside);
  // What the ray hit hides the figures behind it. If it hit nothing, no figure is too far.
  const float distance = hit.object ? hit.distance : INFINITY;
  for (const auto& [index, land] : actors.AllNpcLand()) {
    // The soldier in the hand is no target for the finger. The test for dragged matters: with an
    // empty hand both pointers are null on a land without a player's soldier, and its figure would
    // be skipped.
    const Engine::Object* figure =
        land->ownerSoldier == dragged && dragged ? nullptr : actors.FindFigureOn(*land);
    if (!figure) continue;
    for (const MapPiece* piece : figure->GetAllBelow<MapPiece>()) {  // himself, and the heart of who is hurt
      const auto touch = piece->Hit(ray);
      // Depth only rules out what is hidden; among the rest the ray's nearness to the middle
      // decides. Of two figures 0.4 and 0.1 aside the second wins, even if it stands farther back.
      // On a tie the first one found stays.
      if (!touch || touch->distance >= distance || touch->aside >= nearest) continue;
      nearest = touch->aside;
      tile = land->landPos;
    }
  }
  return tile;
}

void IslandLeader::TouchInVain() {
  if (const auto& guide = TheIsland().mapNewGuideCtrl) guide->TellWhatIsAsked();
}

// Whoever is led to something else hears to what.
bool IslandLeader::MayTouch(GuidedTouch touch, int32_t index) {
  // Asks the guide and, on a refusal, lets it repeat what it wants, so callers only have to stop.
  const MapNewGuideController& guide = *TheIsland().mapNewGuideCtrl;
  const bool isAllowed = guide.Allows(touch, index);
  if (!isAllowed) guide.TellWhatIsAsked();
  return isAllowed;
}

// True means that the tap is used up, even if the guide refused it or the name gave no id; false
// leaves objects with other tags to the caller.
bool IslandLeader::TapObject(const Engine::Object& object) {
  std::optional<int32_t> id = Engine::ParseInt32(object.name);
  if (object.tag == "FogBlock") {
    // The guide is asked before the id is looked at, so its hint comes even for a name that is no
    // number.
    if (MayTouch(GuidedTouch::Fog) && id) TheIsland().fogBlockCtrl->ClickFogBlock(*id);
    return true;
  }
  if (object.tag == "DropChest") {
    // Chests and ships are open to a tap whatever the guide wants at the moment.
    if (id) TheIsland().dropCtrl->TryOpenChestById(*id);
    return true;
  }
  if (object.tag == "Ship") {
    // The ship's name is passed on as it is, not as a number.
    TheIsland().stories->ShipTips(object.name);
    return true;
  }
  return false;
}

// Whoever has something to say about the tile takes the tap.
bool IslandLeader::TapTile(Vector2Int cell, int32_t index) {
  // The checks go from the general to the particular: a tile without a row in the table, then a
  // land that can't be clicked, then the guide's veto. Each of them uses up the tap, so nothing
  // below it runs.
  if (!TheIsland().mapCtrl->CheckHaveNpcMeta(index)) {
    Debug::Log("not have npc meta! gridX={0},gridZ={1}", cell.x, cell.y);
    TouchInVain();
    return true;
  }
  if (!TheIsland().CheckCanClick(index, cell)) {
    NoticeUtils::ShowErrorNotice(MetaDemo_Key::GetStrByKey("tipsLandCantClick"));
    TheIsland().mapNewGuideCtrl->LeadBack();
    return true;
  }
  if (!MayTouch(GuidedTouch::Land, index)) return true;
  // Filled in by TryClickResPoint. One tap does one thing: after a collection nobody is treated,
  // and after a treatment no story begins. False comes out only if all three had nothing to do.
  bool isCollected = false;
  TheIsland().resPointCtrl->TryClickResPoint(index, isCollected);
  return isCollected || TheIsland().actorCtrl->TryTreatmentSoldier(index) ||
         TheIsland().resPointCtrl->TryPlayResResPointStory(index, [](int32_t land) {
           // The story calls back with the land's index, from which the cell is worked out anew.
           // The menu controller is looked up only then, and may be missing.
           const Vector2Int cell = MapUtils::GetGridFromIndex(land);
           if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->ShowMenuLogic(cell.x, cell.y, land);
         });
}

// The three steps of a drag go straight to the synthesis controller, whose answer is returned;
// MayTouch is not asked here.
bool IslandLeader::StartDrag(int32_t index) { return TheIsland().synthesisCtrl->TryStartDragSoldier(index); }
bool IslandLeader::Drag(int32_t index, Vector3 place) {
  return TheIsland().synthesisCtrl->TryDragSoldier(index, place);
}
bool IslandLeader::EndDrag(int32_t index, Vector3 place) {
  return TheIsland().synthesisCtrl->TryEndDragSoldier(index, place);
}
// Unlike the steps above, this one may come when there is no synthesis controller, and then does
// nothing.
void IslandLeader::LetGo() {
  if (const auto& hand = TheIsland().synthesisCtrl) hand->LetGo();
}

// The menu over a tile

void IslandLeader::OnMenuOpens(IMapTileData& tile) {
  // Land data of this type means a card of the player's own side: the city hall or a soldier
  // answers with an animation, and no army is previewed.
  if (auto* land = dynamic_cast<MapLandNodeData*>(&tile)) {
    if (land->IsSelf() && land->IsCityBase()) return TheIsland().mainBuildingCtrl->TryPlayClickAnim();
    const NpcLand* home = TheIsland().actorCtrl->GetNpcLandByIndex(IndexOf(tile));
    if (home && home->ownerSoldier) home->ownerSoldier->PlaySelectAnim();
    return;
  }
  // For other tiles the army that would attack is previewed. OnMenuCloses takes the preview back,
  // so the two calls belong together.
  TheIsland().actorCtrl->PreviewArmy(tile.TilePosX(), tile.TilePosZ());
  TheIsland().TellGuides(&PlayerGuide::OnLandTapped, IndexOf(tile));
}

// Where the lesson leads first; then the lands from which the best would march against this one, soldiers, and whom the
// player could attack.
std::vector<WantedPlace> IslandLeader::TellWanted(const IMapTileData& tile) const {
  // Weights of the places the view should keep in sight. The tests below run in this order and the
  // first that fits counts: the lesson's land weighs 50 even if a soldier stands on it.
  constexpr float goal = 50, border = 3, soldier = 1.5f, foe = 1;
  const Vector2Int place(tile.TilePosX(), tile.TilePosZ());
  const NpcLand* asked = TheIsland().mapNewGuideCtrl->GetSynthesisGuideTargetLand();
  const bool isFoesCard = !dynamic_cast<const MapLandNodeData*>(&tile);
  std::vector<WantedPlace> wanted;
  for (const auto& [index, land] : TheIsland().actorCtrl->AllNpcLand()) {
    // Steps to the tile along each axis. From (5,5) the land (6,4) gives (1,1), whose larger part
    // is 1: a neighbour, corners included. (7,5) gives 2, and the tile itself 0.
    const Vector2Int way = glm::abs(land->landPos - place);
    float weight = 0;
    if (land == asked)
      weight = goal;
    else if (land->LandData() && isFoesCard && std::max(way.x, way.y) == 1)
      weight = border;
    else if (land->ownerSoldier)
      weight = soldier;
    else if (!land->LandData() && MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y))
      weight = foe;
    // Lands that fit no test keep the weight 0 and are left out.
    if (weight > 0) wanted.push_back({land->Center(), weight});
  }
  return wanted;
}

void IslandLeader::OnMenuCloses() {
  // A menu may close after Dispose, when this controller is gone and the list of guides is empty.
  if (TheIsland().actorCtrl) TheIsland().actorCtrl->CancelPreviewArmyState();
  TheIsland().TellGuides(&PlayerGuide::OnMenuClosed);
}

bool IslandLeader::KeepsMenuOpen() const {
  const auto& guide = TheIsland().mapNewGuideCtrl;
  // Without a guide a tap beside the menu may close it; only a guide that forbids that touch keeps
  // it open.
  return guide && !guide->Allows(GuidedTouch::BesideMenu);
}

// True only when a price was shown and has been closed; otherwise the back key is left to the
// caller.
bool IslandLeader::AnswerBackKey() {
  const auto& clouds = TheIsland().fogBlockCtrl;
  if (!clouds || !clouds->IsPriceShown()) return false;
  clouds->ClosePrice();
  return true;
}

// The city comes first, because its tile is land too and would otherwise get a land's card.
MapNodeCard IslandLeader::TellNode(IMapTileData& tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(&tile);
  if (land && land->IsCityBase()) return TellCity();
  NpcLand* npcLand = TheIsland().actorCtrl->GetNpcLandByIndex(IndexOf(tile));
  PlayerSoldier* soldier = npcLand ? npcLand->ownerSoldier.Get() : nullptr;
  // A tile that is not the player's gets only a title: the soldier on it goes before the row of
  // the land, and without either the card is empty.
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
  // Reached only when no soldier stands here, so a soldier hides the mine beneath him. An output
  // of 5 is shown as "5/s".
  if (const auto* mine = TheIsland().resPointCtrl->GetResPointMeta(IndexOf(tile)))
    return {.head = "chest",
            .soldierName = MetaDemo_Key::GetStrByKey(mine->name),
            .power = Format("{0}/s", {mine->output}),
            .isGold = true};
  // Plain land: its name comes from the table, or from the ground at its position if no NpcLand
  // belongs to it.
  return {.head = "flag",
          .landName = npcLand ? npcLand->landNpcMeta->Name() : GroundName({land->x, land->y}),
          .power = "0"};
}

std::optional<FightButtonPopupMenuItemWindow::Target> IslandLeader::TellTarget(Vector2Int tile) {
  const auto& actors = TheIsland().actorCtrl;
  NpcLand* land = actors ? actors->GetNpcLandByIndex(MapUtils::GetIndexFromGrid(tile)) : nullptr;
  // A land with LandData is no target, and neither is a tile without an NpcLand.
  if (!land || land->LandData()) return {};
  const MetaDemo_Npc& row = *land->landNpcMeta;
  // Only the first entry of the row lends its portrait; with no entry, or no soldier of that id,
  // the head stays empty.
  const auto* defender = row.soilder.empty() ? nullptr : MetaDemo_Soldier::Get(row.soilder[0].a);
  FightButtonPopupMenuItemWindow::Target target{
      .name = row.Name(),
      .power = row.power,
      .reward = row.reward,
      .difficulty = static_cast<int32_t>(actors->battleDifficulty),
      .showsFinger = TheIsland().mapNewGuideCtrl->CheckShowAttackBtnGuide() ||
                     TheIsland().mapGuideCtrl->CheckShowAttackBtnGuide(),
      .head = defender ? defender->Asset() : ""};
  // The army that OnMenuOpens had previewed. Empty places are skipped, so the list may be shorter
  // than the preview.
  for (const auto& soldier : actors->PreviewArmySoldiers())
    if (soldier) target.army.push_back(soldier->soldierInfo->asset);
  return target;
}

void IslandLeader::Order(const std::string& button, const MapMenuTarget& target) {
  // Only the attack button is acted on, and only with a tile; other orders pass without effect.
  const IMapTileData* tile = target.tile;
  if (tile && button == PopupMenuAsset::Attack)
    TheIsland().ClickAttackTarget(IndexOf(*tile), {tile->TilePosX(), tile->TilePosZ()});
}

// The player

PlayerFigures IslandLeader::TellPlayer() {
  // Before there is a save the energy counts as 0 and the level as 1.
  const auto& save = SimulationDataCenter::Instance().playerGameData;
  return {.power = SoldierInfo::totalPower(),
          .energy = save ? save->GetCurEnergy() : 0,
          .level = save ? save->playerCacheData.cityLevel : 1};
}

std::string IslandLeader::TellEnergyRule() const {
  return Format(MetaDemo_Key::GetStrByKey("tipEnergy"),
                {*SGameConfig::battleEnergeyCost, MetaDemo_Setting::Inst()->energyRecover});
}

// True means that the touch is dealt with here. The world map and the last branch, which takes
// every remaining button, do their part and still return false, so the caller goes on.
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
// Exactly the price is enough: 100 gold pay for 100.
bool IslandLeader::CanPay(int64_t price) const { return SaveUtils::ShownGold() >= price; }
bool IslandLeader::CheckCanTrain() const { return TheIsland().trainCtrl->CheckCanTrain(); }

// What the guide's finger points at may be tapped at once; otherwise the guide has to allow the
// training button.
bool IslandLeader::IsTapAllowed(bool isPointedAt) const {
  return isPointedAt || TheIsland().mapNewGuideCtrl->Allows(GuidedTouch::TrainBtn);
}

// needTime and soldierQueueCount are references that the training controller can fill for the
// caller; the callback is handed over to it.
bool IslandLeader::TrainOneSoldier(float& needTime, int32_t& soldierQueueCount,
                                   std::function<void(int32_t)> callBack) {
  return TheIsland().trainCtrl->TrainOneSoldier(needTime, soldierQueueCount, std::move(callBack));
}
void IslandLeader::TryLevelUp() { TheIsland().mainBuildingCtrl->TryLevelUp(); }

}  // namespace HotFix_Project::VQD
