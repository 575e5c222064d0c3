/*
 * Leads the map scene while a server feeds it, and answers what the map asks about taps, menus,
 * targets and armies. Init opens the view that Update drives and Dispose closes; Enter asks for
 * the map and starts a timer that looks whether it came. The Tell methods build cards and figures
 * from the game data, while TapTile, MeetEvent and Order act: they open menus and panels or hand a
 * march to ArmyOperateUtils. hasWaitedInVain carries the outcome of one wait for the map over to
 * the next.
 */
#include "features/world/ServerLeader.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/LateAnswer.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MapTables.h"
#include "config/SettingTables.h"
#include "engine/base/GlobalValue.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Timer.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/SoldierGameData.h"
#include "features/guide/GuideManager.h"
#include "features/login/ReconnectModule.h"
#include "features/officials/OfficaleRoom.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/MapEventUtils.h"
#include "features/world/MapServerView.h"
#include "features/world/PanelID.h"
#include "features/world/ReconUtils.h"
#include "map/camera/MapCameraController.h"
#include "map/data/GuardsFace.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/menus/MapPopupMenuItems.h"
#include "map/menus/MapPopupMenus.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project {

namespace {

using Game::Meta::MetaInitialNpc;
using Game::Meta::MetaNodeEvent;
using Game::Meta::MetaSetting;

constinit Engine::GlobalValue<bool> hasWaitedInVain{false};  // for a map, since there was one

const MapEventNodeData* EventNodeAt(Engine::Vector2Int tile) {
  return GameData::Instance().MapSceneData->GetMapEventTileDataByPos(tile.x, tile.y);
}
const MetaNodeEvent* EventAt(Engine::Vector2Int tile) {
  const MapEventNodeData* event = EventNodeAt(tile);
  return event ? MetaNodeEvent::Get(event->metaId) : nullptr;
}

// Somebody would fight for it.
bool IsHostile(Engine::Vector2Int tile) {
  const MapLandNodeData* land = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(tile.x, tile.y);
  // A tile with a land entry is judged by its owner; without one, only guards make it hostile.
  return land ? !land->IsSelfOrFriend() : MapEventUtils::GuardsAt(tile) != nullptr;
}

int64_t GoldIn(int32_t rewardId) {
  const auto* reward = Game::Meta::MetaReward::Get(rewardId);
  int64_t gold = 0;
  // type, item and count are columns read at the same index, so the other two must be as long as
  // item. Gold 100, another good 5 and gold 50 give 150; an unknown reward id skips the loop and
  // gives 0.
  for (size_t i = 0; reward && i < reward->item.size(); i++)
    if (reward->type[i] == RewardTypeEnum::REWARD_RESOURCE &&
        reward->item[i] == static_cast<int32_t>(GameCurrencyEnum::CURRENCY_DOLLAR))
      gold += reward->count[i];
  return gold;
}

// Of whoever would have to be beaten there. Of another lord's city only scouts know it, and of one that belongs to
// nobody no one does.
int64_t PowerAt(Engine::Vector2Int tile, const MetaInitialNpc* guards) {
  // 0 means nobody to beat, -1 a strength that is not known. A tile with an event but no guards
  // gives 0; a city without a report, the player's own city and plain land give -1, since ReportOf
  // returns null for them.
  if (guards || EventAt(tile)) return guards ? guards->totalPower : 0;
  auto* land = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(tile.x, tile.y);
  const ReconViewModelPtr report = ReconUtils::ReportOf(land);
  return report ? report->TotalPower : -1;
}

// Also of those that are out of view; and the one below its hall, which the server may leave out.
std::optional<int32_t> LandsOfMainCity() {
  const MapSelfGameData& own = *GameData::Instance().MapSelfData;
  const MapSelfGameData::City& city = own.MainCityData;
  if (!city) return {};
  // The hall's tile is counted up front and left out of the loop, so it counts once whether the
  // server sent it or not: a hall at (10,10) with lands (10,10), (11,10) and (12,10) gives 3, and
  // the last two alone give 3 as well.
  int32_t lands = 1;
  for (const auto& [id, land] : own.LandDataDic)
    if (land->cityId == city->id && (land->x != city->x || land->y != city->y)) lands++;
  return lands;
}

void ShowArmy(FightButtonPopupMenuItemWindow::Target& target, const ArmyGameData::Soldiers& soldiers,
              int64_t power) {
  for (const auto& [id, count] : soldiers)
    if (const auto* kind = Game::Meta::MetaSoldier::Get(id); kind && count > 0)
      target.army.push_back(kind->icon);
  // Needs target.power to be set already; it may be -1 for an unknown strength.
  target.difficulty = MapEventUtils::DifficultyOf(target.power, power);
}
// Who would march: an army that camps goes at once, else the first one at home that has soldiers.
void ShowArmy(FightButtonPopupMenuItemWindow::Target& target) {
  using ArmyConfig::ArmyWorkState;
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  // The first army with soldiers ends the search, so CAMPING has to come before NONE. When no army
  // has any, target keeps its empty list and its default difficulty.
  for (ArmyWorkState state : {ArmyWorkState::CAMPING, ArmyWorkState::NONE})
    for (const ArmyViewModelPtr& army : armies.GetSelfArmyStateList(state))
      if (ArmyGameData::CountSoldiers(army) > 0)
        return ShowArmy(target, army->ArmyData->soldiers->datas, armies.CalculateFightNum(*army, {}));
}

}  // namespace

void ServerLeader::Init() { MapServerView::Open(); }

// A server that never says what is in view leaves the player in the clouds: the link begins anew, and when that was in
// vain, too, he is asked. A new player sees the opening before he sees the map.
void ServerLeader::Enter() {
  constexpr float patience = 15, moment = 2;
  MapManager::Instance().AskServerForMap();
  // A server may tell nothing of lands to a lord who has none.
  Engine::CallAfter(nullptr, moment, [] { MapManager::Instance().SetSelfLandInfoInit(); });
  Engine::CallAfter(nullptr, patience, [] {
    // The timer is not cancelled when the map comes; it fires all the same and looks here whether
    // there is still something to wait for.
    if (!MapManager::Instance().startCloudEffectCtrl) return;
    // First vain wait: false turns true and the link is closed. Second: true turns false and the
    // player is asked, so that a third would begin with the quiet way again.
    hasWaitedInVain = !hasWaitedInVain;
    if (hasWaitedInVain) return Game::Net::NetworkManager::Instance().Close();
    ConnectGameServer(LocalizationManager::GetContent("mapMissing"));
  });
  GuideManager& guide = GuideManager::Instance();
  guide.InitGuideInfo();
  // Who has come back into the hall gets the main screen when he leaves that.
  const Engine::Camera* hall = OfficaleRoomUtils::OfficialCamera();
  // InitGuideInfo has to come first, as IsGuiding decides here. A missing hall camera counts as
  // not being in the hall.
  if (!guide.IsGuiding() && !(hall && hall->IsLive())) PanelUtils::OpenPanel(PanelID::MainUIPanel);
}
void ServerLeader::Begin() {
  // The next wait starts again with the quiet reconnect, before the player is asked.
  hasWaitedInVain = false;
  if (TakeLostAnswer()) NoticeUtils::Refuse("orderLost");
}
// Nobody plays on for long with a server that has gone.
void ServerLeader::Update() {
  if (auto& link = Game::Net::NetworkManager::Instance(); link.IsConnected() && link.HasServerHungUp())
    link.Close();
  if (MapServerView* view = MapServerView::Get()) view->UpdateController();
}
void ServerLeader::Dispose() {
  MapServerView::Close();
  if (GuideManager::Exists()) GuideManager::Instance().Stop();
}

// From where only cities can be told apart a tap leads down to the place.
static bool ComeNearer(Engine::Vector2Int cell) {
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  if (!camera || camera->GetVisionLodId() != GameCameraVision::CameraLodLimitMax().id) return false;
  GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = cell});
  camera->CameraVision().setVisionDistanceXFov = true;  // the usual distance
  // True uses up the tap: TapTile then neither tells the guide nor opens a menu.
  return true;
}

// A castle's walls and towers stand on the lands around its hall: who touches them means the castle.
static const MapCityData* CastleOn(const MapLandNodeData* land) {
  const MapCityData* city = land ? land->CityData() : nullptr;
  // The castle covers three by three tiles: with its hall at (20,20), a land of that city at
  // (21,19) belongs to it, one at (22,20) does not.
  return city && std::abs(land->x - city->X) <= 1 && std::abs(land->y - city->Y) <= 1 ? city : nullptr;
}
static bool OpenCastle(Engine::Vector2Int cell) {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  const MapLandNodeData* land = scene.GetMapLandTileDataByPos(cell.x, cell.y);
  const MapCityData* city = CastleOn(land);
  // The hall itself, a land with an army on it and a tile with an event are not led to the hall,
  // so that their own menus can still be reached.
  if (!city || land->IsCityBase() || !land->ArmyId().empty() || EventNodeAt(cell)) return false;
  const Engine::Vector2Int hall(city->X, city->Y);
  // The menu opens on the hall's tile, and the map may have no data for that one; then the tap
  // stays with the land that was touched.
  if (!scene.GetMapLandTileDataByPos(hall.x, hall.y)) return false;
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(hall.x, hall.y, MapUtils::GetIndexFromGrid(hall));
  return true;
}

bool ServerLeader::TapTile(Engine::Vector2Int cell, int32_t index) {
  if (ComeNearer(cell)) return true;
  // The guide is told of the tile really touched, before a tap on a wall is turned into one on the
  // hall.
  GuideManager::Instance().UpdateGuideInfo(cell, GuideTriggerTypeEnum::GUIDE_CLICK_LAND);
  if (OpenCastle(cell)) return true;
  // Nobody marches to open water, which has no kind, only a depth.
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // All four must hold: no resource type, a resource id above 0, no land entry and no event. An
  // owned tile or one with an event is therefore not taken for water.
  return scene.GetMapTileResType(index) == 0 && scene.GetMapTileResId(index) > 0 &&
         !scene.GetMapLandDataByIndex(index) && !scene.GetMapEventTileDataByIndex(index);
}

// How much the card tells depends on the tile: nothing for what is no land, name and hourly output
// for plain land, name, level and side for a foreign castle, and for the player's own what the
// next level needs.
MapNodeCard ServerLeader::TellNode(IMapTileData& tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(&tile);
  if (!land) return {};
  if (!land->IsCityBase()) {
    const auto* ground = GameData::Instance().MapSceneData->GetMetaResourceByPos(land->x, land->y);
    return {.head = "flag",
            .landName = MapEventUtils::NameOf({land->x, land->y}),
            .power = ground ? ground->PerHourOutputFmtStr() : "",
            .isGold = true};
  }
  const MapCityData* city = land->CityData();
  if (!city) return {.head = "castle"};
  if (!land->IsSelf()) {
    // IsFriend is asked first, as OwnerType alone does not tell a friend from an enemy here.
    const char* whose = city->IsFriend()  ? "castleOfFriend"
                        : city->OwnerType ? "castleOfEnemy"
                                          : "castleOfNobody";
    return {.head = "castle",
            .cityName = city->NameWithAllianceAlias(),
            .cityLv = Engine::Format("Lv.{0}", {city->Level()}),
            .levelUpNeedDes = LocalizationManager::GetContent(whose)};
  }
  const auto* next = Game::Meta::MetaBuilding::GetMetaBuildingByLevel(city->Level() + 1);
  // Points still lacking, not below 0: a need of 500 with 320 in hand gives 180, with 700 in hand
  // 0. Without a row for the next level it is 0 too, and the card is given !next to tell the two
  // apart.
  const int32_t missing =
      next ? std::max(0, next->landPoint - GameData::Instance().MapSceneData->HonorPoint()) : 0;
  return CityHallCard(LocalizationManager::GetContent("ownCastle", city->Name()), city->Level(), !next,
                      Engine::Format("[74EB2D]Lv.{0}[-] ", {city->Level() + 1}) +
                          LocalizationManager::GetContent(
                              "{0}:{1}", LocalizationManager::GetContent("honourMissing"), missing),
                      missing, next && !next->needResource.empty() ? next->needResource[0].b : 0);
}

std::optional<FightButtonPopupMenuItemWindow::Target> ServerLeader::TellTarget(Engine::Vector2Int tile) {
  const MetaInitialNpc* guards = MapEventUtils::GuardsAt(tile);
  const MetaNodeEvent* event = EventAt(tile);
  FightButtonPopupMenuItemWindow::Target target{.name = MapEventUtils::NameOf(tile),
                                                .power = PowerAt(tile, guards)};
  if (guards) target.head = FaceOfGuards(*guards, tile);
  // An event's own picture takes the place of the guards' face set just before.
  if (event && !event->image.empty()) target.head = event->image;
  // An event without battle gets an order text and a story, but no reward; and once order has a
  // text, ShowArmy is left out, since nobody has to fight.
  if (event && !event->IsBattleEvent()) {
    const bool isReward = event->EventType() == MetaNodeEvent::EventTypeEnum::Event_Reward;
    target.order = LocalizationManager::GetContent(isReward ? "eventTake" : "public1241");
    target.story = LocalizationManager::GetContent(event->des);
  } else if (event && event->EventType() == MetaNodeEvent::EventTypeEnum::Event_Drop) {
    // param1 holds the reward's id as text; one that cannot be read as a number is looked up as 0.
    target.reward = GoldIn(Engine::ParseInt32(event->param1).value_or(0));
  } else if (guards && !guards->npcReward.empty()) {
    target.reward = GoldIn(guards->npcReward[0]);
  }
  if (target.order.empty()) ShowArmy(target);
  return target;
}

std::optional<Engine::Vector2Int> ServerLeader::TellMarch(const std::string& armyId) {
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  ArmyViewModelPtr own = armies.GetSelfArmyVM(armyId);
  ArmyDetailVOPtr march = armies.GetMapArmyInfo(armyId);
  constexpr auto camping = static_cast<int32_t>(ArmyConfig::ArmyWorkState::CAMPING);
  // An army without a march on the map, or an own one that camps, has no goal to tell. `own` is
  // null for another lord's army, whose goal is told all the same.
  if (!march || (own && own->ArmyData->state == camping)) return {};
  const Engine::Vector2Int place = MapUtils::WorldPosToGridPos(march->currPos);
  const MapCityData* castle =
      CastleOn(GameData::Instance().MapSceneData->GetMapLandTileDataByPos(place.x, place.y));
  if (own && castle && castle->IsSelf()) return {};  // in its gate the tap is meant for the castle
  return MapUtils::WorldPosToGridPos(march->targetPos);
}

// An army of the player's that has met with a special event is asked what to do.
bool ServerLeader::MeetEvent(const MapLandNodeData& land, MapEventNodeData& event) {
  auto* kind = dynamic_cast<const MetaNodeEvent*>(event.TableMeta());
  if (!kind || kind->EventType() != MetaNodeEvent::EventTypeEnum::Event_Special) return false;
  ArmyViewModelPtr army = GameData::Instance().ArmyData->GetSelfArmyVM(land.ArmyId());
  // The army on the land may be another lord's, for which GetSelfArmyVM finds nothing; the
  // player's own must also carry an eventId, or there is nothing to ask him.
  if (!army || army->ArmyData->eventId.value_or("").empty()) return false;
  PanelUtils::OpenPanel(PanelID::EventSpecialPanel, army);
  return true;
}

std::vector<std::string> ServerLeader::MoreButtons(const MapMenuTarget& target) {
  using ID = PopupMenuAsset;
  if (target.army) {  // another lord's takes no orders
    if (!GameData::Instance().ArmyData->GetSelfMapArmyInfo(target.army->armyID)) return {};
    return {ID::ArmyDetail, ID::Recall, ID::Speedup};
  }
  auto* land = dynamic_cast<MapLandNodeData*>(target.tile.Get());
  if (land && land->Relation() == MapNodeRelation::FRIEND && !land->IsSelf()) return {};  // has them all
  if (target.type != MapPopupMenuType::City) return {ID::Info};
  if (land && land->IsSelf()) return {ID::BuildingUpgrade, ID::Info};
  // A report already there turns Recon into ReconAgain; Order treats both alike.
  return {ReconUtils::ReportOf(land) ? ID::ReconAgain : ID::Recon, ID::Info};
}

// The first branch that fits returns, so their order is part of the rule: special cases stand
// before the general one for the same button, and what no branch takes ends in the refusal at the
// bottom.
void ServerLeader::Order(const std::string& button, const MapMenuTarget& target) {
  using ID = PopupMenuAsset;
  if (button.empty() || button == ID::AllianceProtect) return;  // the menu itself has answered
  if (!target.tile && !target.army) return NoticeUtils::Refuse("goalHasChanged");  // gone below its menu
  const std::string marches[] = {ID::Attack, ID::GotoEvent, ID::TriggerEvent, ID::Despoil, ID::Camping};
  // Only the five buttons listed ask target.goal whether it refuses; Info, Recon or Return go on
  // without it.
  if (std::ranges::find(marches, button) != std::end(marches) && target.goal.Refuses()) return;
  IMapTileData* tile = target.tile;
  auto* land = dynamic_cast<MapLandNodeData*>(tile);
  const bool isCity = target.type == MapPopupMenuType::City;
  if (button == ID::Recon || button == ID::ReconAgain)
    return isCity ? ReconUtils::ReconMapTileData(land) : void();
  const MetaNodeEvent* event = tile ? EventAt({tile->TilePosX(), tile->TilePosZ()}) : nullptr;
  // Has to stand before the general Attack: an event without battle is triggered, not fought,
  // though the button is the same.
  if (event && !event->IsBattleEvent() && button == ID::Attack) return ArmyOperateUtils::TriggetEvent(*tile);
  if (tile && button == ID::Attack) return ArmyOperateUtils::Attack(*tile);
  if (tile && (button == ID::GotoEvent || button == ID::TriggerEvent))
    return ArmyOperateUtils::TriggetEvent(*tile);
  // A scouted city shows its report; without one, the next branch opens the same panel with the
  // tile's coordinates. MapCityInfoPanel can thus be given either a ReconViewModelPtr or a
  // Vector2Int.
  if (ReconViewModelPtr report = isCity && button == ID::Info ? ReconUtils::ReportOf(land) : nullptr)
    return PanelUtils::OpenPanel(PanelID::MapCityInfoPanel, report);
  // A screen may come back when the map is another one, and then its tile is gone.
  if (tile && button == ID::Info)
    return PanelUtils::OpenPanel(isCity ? PanelID::MapCityInfoPanel : PanelID::MapLandInfoPanel,
                                 Engine::Vector2Int(tile->TilePosX(), tile->TilePosZ()));
  if (land && button == ID::BuildingUpgrade)
    return PanelUtils::OpenPanel(PanelID::BuildingUpgradePopupPanel, Engine::Ref<MapLandNodeData>(land));
  if (land && button == ID::Despoil)
    return isCity ? ArmyOperateUtils::DespoilCity(*land) : ArmyOperateUtils::Despoil(*land);
  // For a city, Camping and Return are not taken here and go on to the refusal.
  if (land && !isCity && button == ID::Camping) return ArmyOperateUtils::Camping(*land);
  if (land && !isCity && button == ID::Return) return ArmyOperateUtils::Return(*land);
  if (target.army && button == ID::Speedup) return ArmyOperateUtils::Speedup(*target.army);
  // Nobody can give this order. Its own text says what to do in its place.
  NoticeUtils::Refuse(LocalizationManager::HasContent(button) ? button : "public078");
}

bool ServerLeader::IsBattleNear() const {
  constexpr int64_t near = 15'000;  // milliseconds
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  return std::ranges::any_of(
      armies.GetSelfArmyStateList(ArmyConfig::ArmyWorkState::SETOUT), [&](const ArmyViewModelPtr& army) {
        const ArmyDetailVOPtr march = armies.GetSelfMapArmyInfo(army->ArmyData->id.value_or(""));
        const int64_t left = army->arrivesAt - TheGameConfig().ServerTime();
        // The time left must lie above 0 and below 15,000: an army 12 seconds away counts, one
        // exactly 15 seconds away or already due does not. One that has no march on the map or
        // stands still is left out as well.
        return march && march->isInMove && left > 0 && left < near &&
               IsHostile(MapUtils::WorldPosToGridPos(march->targetPos));
      });
}

std::string ServerLeader::TellEnergyRule() const {
  return LocalizationManager::GetContent("uiMarchStamina", MetaSetting::Inst()->groundEnergyCost);
}

PlayerFigures ServerLeader::TellPlayer() {
  const GameData& data = GameData::Instance();
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // Those who are away count, too.
  int64_t power = data.SoldierData->GetSoldierPower();
  for (const ArmyViewModelPtr& army : data.ArmyData->GetArmyVMList()) {
    // Armies in state NONE are passed over, their soldiers being taken as part of
    // GetSoldierPower() already: 1000 there, an army of 300 in state NONE and a camping one of 200
    // make 1200. A missing state is read as 0.
    if (army->ArmyData->state.value_or(0) == static_cast<int32_t>(ArmyConfig::ArmyWorkState::NONE)) continue;
    if (!army->ArmyData->soldiers) continue;
    for (const auto& [id, count] : army->ArmyData->soldiers->datas)
      power += SoldierGameData::PowerOf(id, count);
  }
  // The level falls back to 1 while the player's data is missing; lands stays empty without a main
  // city, which is not the same as 0.
  return {.power = power,
          .energy = data.CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_STAMINA),
          .level = player && player->playerInfo ? player->playerInfo->level.value_or(1) : 1,
          .lands = LandsOfMainCity()};
}

}  // namespace HotFix_Project
