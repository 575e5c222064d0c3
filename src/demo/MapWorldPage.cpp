/*
 * Runs the real map modules without a server by playing the server's part itself. OnStart logs a
 * sample player in, prepares the map, feeds it cities, lands, events and armies as the messages a
 * server would send, and only then shows it. The name in part picks the world and the view, so it
 * must be told before OnStart. Each march that was sent is kept in marches, and LateUpdate sends
 * the army back once it has arrived.
 */
#include "demo/MapWorldPage.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "demo/SampleGame.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Timer.h"
#include "features/main/MainUIModule.h"
#include "features/main/ResourceBarModule.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapServerView.h"
#include "features/world/ReconController.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapDayNightController.h"
#include "map/flow/InputModule.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapModule.h"
#include "map/overview/MapOverview.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::ToText;
using Engine::Vector2Int;

namespace {

// The player's number must match the "id" in LogIn, because SendLands and SendMarch tell by it
// what is the player's own. An owner of 0 means nobody, as SendCity shows.
constexpr int64_t player = 42, friendly = 7, hostile = 8;

class MapPageModules : public GameFrame {
  Modules ListModules() override {
    return New<InputModule, MapModule, NoticeModule, ResourceBarModule, AlertModule, MainUIModule>();
  }
};

// The army ids are used again elsewhere: "scouts" and "guards" march in SendWorld and count as the
// player's in SendMarch, and "camp" holds the campsite set up in OnStart.
void LogIn() {
  SampleGame::UpdateState(R"({
    "id": 42, "playerInfo": {"name": "Aldwin", "allianceId": "lions", "level": 5},
    "currencyModule": {"currencyMap": {"datas": {"1": 1280, "10": 24650}}},
    "armyModule": {"armyMap": {"datas": {
      "scouts": {"id": "scouts", "heroMetaId": 1001, "state": 1, "soldiers": {"datas": {"101": 400}}},
      "guards": {"id": "guards", "heroMetaId": 1002, "state": 1, "soldiers": {"datas": {"201": 400}}},
      "camp": {"id": "camp", "heroMetaId": 1004, "state": 7, "soldiers": {"datas": {"302": 400}}}
    }}}})");
}

}  // namespace

MapWorldPage::MapWorldPage() = default;
MapWorldPage::~MapWorldPage() = default;

void MapWorldPage::OnStart() {
  UseLocalResources();
  LocalizationManager::Init();
  MetaManager::Init("Config");
  GameFrame::Create<MapPageModules>();
  LogIn();
  // Static, so it would outlast the page; OnDestroy sets it back to true.
  MapDebugUtils::enabelLocalMode = false;
  MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  scene.UpdateMapData(ResourcesManager::LoadTextBytes("Res/WorldMap/Terrain.bytes"));
  auto home = std::make_shared<MPlayerCityData>();
  home->id = "home";
  // Both coordinates are 4250 more than the tile (734, 744) on which SendWorld and SendCrowd place
  // the same city. Whoever moves one has to move the other.
  home->x = 4984;  // in the server's world: the map opens there
  home->y = 4994;
  GameData::Instance().MapSelfData->SelfCityInit({home});
  auto campsite = std::make_shared<MPlayerLandData>();
  campsite->id = "campsite";
  campsite->armyId = "camp";
  campsite->x = 4985;
  campsite->y = 4992;
  GameData::Instance().MapSelfData->SelfLandInit({campsite});
  scene.InitMapData();
  MapManager& map = MapManager::Instance();
  map.InitMap();
  // Sent after InitMap and before ShowMap, so the map has its contents when it appears.
  part == "crowd" ? SendCrowd() : SendWorld();
  map.ShowMap();
  map.OnCloudEffectDone();
  GameFrame::DispatchEvent(ME_SetInputInteractive{.enable = true});
  ShowPart();
}

void MapWorldPage::OnDestroy() {
  scouts.reset();
  MapDebugUtils::enabelLocalMode = true;
}

void MapWorldPage::LateUpdate() {
  // TurnHome uses the view without a check of its own, so nothing may run before there is one.
  if (!MapServerView::Get()) return;
  UpdateManager::LateUpdate();
  TurnHome();
}

void MapWorldPage::OnMessage(std::string_view method, std::string_view text) {
  if (method == "Show") part = text;
}

// Needs the map to be shown already, as it works on its controllers. "crowd" has no branch here,
// since it only chooses the world in OnStart; a name that is not known leaves the ordinary view.
void MapWorldPage::ShowPart() {
  MapManager& map = MapManager::Instance();
  if (part == "night" || part == "day") {
    map.dayNightController->ChangeDayNight(part == "night" ? MapDayNightController::NightTime
                                                           : MapDayNightController::Daytime);
    map.dayNightController->ChangeEnableState(false);
  }
  auto lookFrom = [&](float distance) {
    auto& vision = map.cameraCtrl->CameraVision();
    vision.targetVisionDistanceXFov = distance;
    vision.setVisionDistanceXFov = true;
  };
  if (part == "far") lookFrom(2600);
  if (part == "main") {
    TheNoticeData().ShowNotice = true;
    PanelUtils::OpenPanel(PanelID::NoticePanel);
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
  }
  if (part == "scouts") {
    scouts = std::make_unique<ReconController>();
    // Two tiles beside the middle of the player's city, on one of the lands SendLands gave it.
    scouts->ShowStartRecon(GameData::Instance().MapSceneData->GetMapLandTileDataByPos(736, 744));
  }
  if (part == "middle" || part == "overview") {
    // The overview gets its cities before the camera is sent out to where they matter.
    SendOverview();
    map.cameraCtrl->CameraVision().zommSpeed = -4000;
    lookFrom(part == "middle" ? 4200 : 12000);
  }
}

// What the server says

void MapWorldPage::SendWorld() {
  struct CityRow {
    const char *id, *name;
    Vector2Int middle;
    int64_t owner;
    int32_t level, lands;
    const char* alliance;
  };
  // The cities lie ten tiles apart and their lands reach four tiles at most, less where two are
  // direct neighbours, so no tile is given to two owners. The last city belongs to nobody, and its
  // radius of 0 leaves it one land, its middle.
  const CityRow cities[] = {{"home", "Ravenhold", {734, 744}, player, 7, 3, "lions"},
                            {"friend", "Oakbridge", {734, 754}, friendly, 4, 2, "lions"},
                            {"enemy", "Grimwater", {744, 744}, hostile, 12, 3, "wolves"},
                            {"post", "Ashford", {724, 744}, hostile, 2, 2, "wolves"},
                            {"town", "Millbrook", {744, 734}, friendly, 17, 4, "lions"},
                            {"crown", "cityName17", {754, 754}, 0, 14, 0, ""}};
  for (const CityRow& city : cities) {
    SendCity(city.id, city.name, city.middle, city.owner, city.level, city.alliance);
    SendLands(city.id, city.middle, city.owner, city.lands);
  }
  const Vector2Int events[] = {{729, 741}, {738, 749}, {731, 738}, {740, 739}};
  for (size_t i = 0; i < std::size(events); i++) SendEvent(static_cast<int32_t>(i) + 1, events[i]);
  // SendMarch finds the owner by the army's name, so a new name here would march as hostile.
  marches = {{"scouts", {734, 744}, {742, 750}},
             {"raiders", {744, 744}, {735, 741}},
             {"caravan", {734, 754}, {733, 746}},
             {"guards", {734, 744}, {727, 747}}};
  for (March& march : marches) SendMarch(march);
}

// A world of 5,000 cities at war: 500 armies march between those around the view.
void MapWorldPage::SendCrowd() {
  // 71 in a row makes 5,000 cities nearly a square. City 2520, at column 35 and row 35, has an
  // offset of zero and becomes the player's home; the others lie around it in steps of ten tiles.
  constexpr int32_t cities = 5000, citiesInRow = 71, armies = 500;
  constexpr const char* alliances[] = {"lions", "wolves", "ravens", "stags", "boars", ""};
  constexpr Vector2Int home{734, 744};
  GcSendScalingCityList overview;
  for (int32_t i = 0; i < cities; i++) {
    const Vector2Int place(i % citiesInRow, i / citiesInRow), away = (place - citiesInRow / 2) * 10;
    const bool isHome = away == Vector2Int(0);
    const std::string id = "city" + ToText(i);
    // Whole-number division gives blocks of five by four cities to the same alliance. The city
    // right of home, at (36, 35), gets 7 * 7 + 8 * 3 = 73, and 73 % 6 = 1, the wolves.
    const std::string alliance =
        isHome ? "lions"
               : alliances[static_cast<size_t>(place.x / 5 * 7 + place.y / 4 * 3) % std::size(alliances)];
    // From 1000 on, so no number meets those of the player, the friend or the enemy.
    const int64_t owner = isHome ? player : 1000 + i;
    SendCity(id, "Hold " + ToText(i), home + away, owner, 1 + i % 17, alliance);
    // The server tells of lands only around the view.
    if (std::abs(away.x) <= 60 && std::abs(away.y) <= 40) SendLands(id, home + away, owner, 1 + i % 3);
    overview.cityList.push_back(std::make_shared<GcSendScalingCityList::ScalingCity>(
        GcSendScalingCityList::ScalingCity{.x = home.x + away.x,
                                           .y = home.y + away.y,
                                           .allianceId = alliance,
                                           .isSubCity = i % 3 != 0,
                                           .isLeaderCity = i % 20 == 0}));
  }
  MapOverview::Receive(overview);
  Engine::Random chance;
  // A fixed seed, so the same armies march on every run.
  chance.Seed(7);
  // Picks among the 13 by 9 cities that also got lands above, up to 60 tiles to the side and 40 up
  // or down.
  auto city = [&] { return home + Vector2Int(chance.Index(13) - 6, chance.Index(9) - 4) * 10; };
  for (int32_t i = 0; i < armies; i++) {
    // Start and end are drawn anew until they differ, as an army needs a way to go.
    March march{"army" + ToText(i), city(), city()};
    while (march.from == march.to) march.to = city();
    marches.push_back(march);
    SendMarch(march);
  }
}

void MapWorldPage::SendCity(const std::string& id, const std::string& name, Vector2Int middle, int64_t owner,
                            int32_t level, const std::string& alliance) {
  auto city = std::make_shared<MSceneCityData>();
  city->id = id;
  city->name = name;
  city->ownerType = owner == 0 ? 0 : 1;
  city->ownerId = owner;
  city->level = level;
  city->x = middle.x;
  city->y = middle.y;
  city->metaId = 1;
  city->subCity = false;
  city->allianceId = alliance;
  MapServerView::Receive(GcCityEnterEyeshot{.city = city});
}

// Fills a square with its corners cut off: radius 1 keeps all 9 tiles, radius 2 has 21 of 25,
// radius 3 has 37 of 49. For the player one less is sent.
void MapWorldPage::SendLands(const std::string& city, Vector2Int middle, int64_t owner, int32_t radius) {
  for (int32_t x = -radius; x <= radius; x++) {
    for (int32_t z = -radius; z <= radius; z++) {
      bool isMade = owner == player && x == 0 && z == 0;  // the player's city brings its middle along
      if (isMade || std::abs(x) + std::abs(z) > radius + 1) continue;
      auto land = std::make_shared<MSceneLandData>();
      // The id stays unique as long as x has a single digit, which the radii used here ensure.
      land->id = city + ToText(x) + "/" + ToText(z);
      land->ownerId = owner;
      land->cityId = city;
      land->type = 1;
      land->x = middle.x + x;
      land->y = middle.y + z;
      MapServerView::Receive(GcLandEnterEyeshot{.land = land});
    }
  }
}

// The kind serves as id and as metaId, so each kind can stand on the map once.
void MapWorldPage::SendEvent(int32_t kind, Vector2Int tile) {
  auto event = std::make_shared<MSceneEventData>();
  event->id = "event" + ToText(kind);
  event->x = tile.x;
  event->y = tile.y;
  event->metaId = kind;
  event->npcMetaId = 30001;
  MapServerView::Receive(GcSceneEventEnterEyeshot{.event = event});
}

// Sends the army first and then the route that refers to it by armyId. TurnHome calls this again
// with the same ids for the way back, so an army keeps its name and its route.
void MapWorldPage::SendMarch(March& march) {
  auto army = std::make_shared<MSceneArmyData>();
  army->id = march.army;
  const bool isOwn = march.army == "scouts" || march.army == "guards";
  // Armies of the crowd have none of these names and are all hostile.
  army->ownerId = isOwn ? player : march.army == "caravan" ? friendly : hostile;
  army->x = march.from.x;
  army->y = march.from.y;
  army->destX = march.to.x;
  army->destY = march.to.y;
  army->speed = 0.7f;
  army->initPower = 60000;
  army->soldiers = std::make_shared<MSceneArmyData::DMapSoldiers>();
  army->soldiers->datas.Add(101, 400);
  MapServerView::Receive(GcSceneArmyEnterEyeshot{.army = army});

  auto route = std::make_shared<MSceneRouteData>();
  route->id = "way of " + march.army;
  route->armyId = march.army;
  route->startX = march.from.x;
  route->startY = march.from.y;
  route->endX = march.to.x;
  route->endY = march.to.y;
  MapServerView::Receive(GcSceneRouteEnterEyeshot{.route = route});
}

// Realms that have grown around the capitals of four alliances, and cities of nobody's between them.
void MapWorldPage::SendOverview() {
  struct Realm {
    const char* alliance;
    Vector2Int capital;
    int32_t radius;
  };
  constexpr Realm realms[] = {{"lions", {734, 744}, 3}, {"wolves", {784, 754}, 3}, {"ravens", {694, 784}, 2},
                              {"stags", {764, 804}, 2}, {"boars", {684, 714}, 2},  {"", {724, 694}, 0},
                              {"", {664, 754}, 0},      {"", {734, 814}, 0},       {"", {804, 704}, 1}};
  GcSendScalingCityList list;
  for (const Realm& realm : realms) {
    for (int32_t x = -realm.radius; x <= realm.radius; x++) {
      for (int32_t z = -realm.radius; z <= realm.radius; z++) {
        // Keeps a diamond of cities ten tiles apart: radius 3 makes 25, radius 2 makes 13, radius
        // 0 just the capital.
        if (std::abs(x) + std::abs(z) > realm.radius) continue;
        auto city = std::make_shared<GcSendScalingCityList::ScalingCity>();
        city->x = realm.capital.x + 10 * x;
        city->y = realm.capital.y + 10 * z;
        city->allianceId = realm.alliance;
        // Makes one city in three a main city, in slanting lines through the capital: (1, 1) gives
        // 3 and is one, (1, 0) gives 1 and is not. Comparing with 0 also works for negative
        // remainders.
        city->isSubCity = (x + 2 * z) % 3 != 0;
        city->isLeaderCity = x == 0 && z == 0;
        list.cityList.push_back(city);
      }
    }
  }
  MapOverview::Receive(list);
}

// Who has arrived goes back.
void MapWorldPage::TurnHome() {
  for (March& march : marches) {
    const ArmyInfoRender* army = MapServerView::Get()->armyCtrl->GetMapArmyInfo(march.army);
    // An army the controller doesn't know is left for a later frame. For one that stands still,
    // the ends are swapped in the stored march itself, so the next arrival turns it round again.
    if (!army || army->IsMoving()) continue;
    std::swap(march.from, march.to);
    SendMarch(march);
  }
}

}  // namespace HotFix_Project
