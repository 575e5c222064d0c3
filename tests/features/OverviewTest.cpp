#include <set>

#include "Code/Framework/texts/Localization.h"
#include "engine/draw/DrawList.h"
#include "map/data/MapBigCityData.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapBigCity.h"
#include "map/overview/MapBigCityController.h"
#include "map/overview/MapBigGroundController.h"
#include "map/overview/MapOverview.h"
#include "model/GameData.h"
#include "tests/features/ServerMap.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using Engine::Object;
using Engine::Vector2Int;
using City = GcSendScalingCityList::ScalingCity;

// The change between the two maps lies between these distances: at 700 the near map's container is
// active, at 12000 it rests.
constexpr float nearby = 700, farAway = 12000;

class Overview : public ServerMap {
 protected:
  static void LookFrom(float distance) {
    auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
    // The zoom step is the distance still to go divided by the zoom speed, so the camera's earlier
    // distance does not matter. With a speed of 100, going from 700 to 12000 would take a step of
    // 113.
    vision.OnZoom((distance - vision.visionDistanceXFov) / vision.zommSpeed);
    vision.CameraPosChange();
  }
  static std::shared_ptr<MapBigCity> At(int32_t x, int32_t y) {
    return GameData::Instance().MapBigData->GetBigCityByPos(x, y);
  }
  // How many are laid out, and how many of them are on the picture.
  static Vector2Int Cities() {
    // Collecting comes first, so that the shown count is read after a drawing pass for the
    // camera's present place. Without a controller the pair is (0, 0), which lets a test poll
    // before the far view is there.
    Engine::CollectDrawItems();
    const MapBigCityController* cities = MapManager::Instance().bigCityContorller;
    return cities ? Vector2Int(cities->CityViewInfo().Count(), cities->ShownCount()) : Vector2Int(0);
  }
};

TEST_F(Overview, ShowsWhatTheServerTellsOfWhileItIsLookedAt) {
  // Atomic because the handler that counts may run on another thread than the test that reads.
  std::atomic<int32_t> blocks = 0;
  auto list = [](std::vector<City> cities) {
    GcSendScalingCityList message;
    for (City& city : cities) message.cityList.push_back(std::make_shared<City>(city));
    return message;
  };
  // Both answers are set before Connect, so that the first request already finds them. The cities
  // travel in a pushed message of their own; the reply itself is left empty.
  server.Answer<CgScalingEnterEyeshot>([&](const CgScalingEnterEyeshot& request) {
    EXPECT_EQ(Vector2Int(request.destX, request.destY), Vector2Int(734, 744));
    // Five cities are sent, yet four are awaited below: the one at (9000, -4) must not be laid
    // out.
    server.Push(list({{.x = 734, .y = 744, .allianceId = "lions"},
                      {.x = 744, .y = 744, .allianceId = "lions"},
                      {.x = 734, .y = 764, .allianceId = "wolves", .isLeaderCity = true},
                      {.x = 734, .y = 774, .allianceId = "wolves", .isSubCity = true},
                      {.x = 9000, .y = -4, .allianceId = "wolves"}}));
    return StandIns::GameServer::Reply{GcScalingEnterEyeshot{}};
  });
  server.Answer<CgScalingMoveEyeshot>([&](const CgScalingMoveEyeshot& request) {
    blocks++;
    EXPECT_EQ(request.srcX, 734);
    // One new tile and one already known. The known one must be replaced rather than added, so
    // four cities become five, not six.
    server.Push(list({{.x = 984, .y = 744, .allianceId = "ravens"},
                      {.x = 734, .y = 764, .allianceId = "lions"}}));  // it has changed sides
    return StandIns::GameServer::Reply{GcScalingMoveEyeshot{}};
  });
  Connect();
  LookFrom(farAway);
  ASSERT_TRUE(Until([] { return Cities() == Vector2Int(4, 4); }));
  EXPECT_FALSE(MapResController::CityContainer().IsActiveInScene()) << "the near map rests";

  struct Row {
    Vector2Int tile;
    PlanColorType kind;
    const char* model;
    bool openUpwards;
  };
  // The lions' city on the player's own tile is Mine, the other lions' city a Friend, and the
  // wolves are Other. The wolves at y 764 have a city of their alliance ten tiles further up, at y
  // 774, so their border is open on that side.
  const Row rows[] = {{{734, 744}, PlanColorType::Mine, "build_den_001", false},
                      {{744, 744}, PlanColorType::Friend, "build_high_001", false},
                      {{734, 764}, PlanColorType::Other, "build_high_002", true},
                      {{734, 774}, PlanColorType::Other, "", false}};
  for (const Row& row : rows) {
    auto city = At(row.tile.x, row.tile.y);
    ASSERT_TRUE(city) << row.tile.x;
    EXPECT_EQ(city->PlanType, row.kind) << row.tile.x << " " << row.tile.y;
    EXPECT_NE(city->CityTemplatePath.find(row.model), std::string::npos) << city->CityTemplatePath;
    // The upper right corner shows whether a border is joined: an open one takes the Portrait
    // piece, a closed one the Inward piece.
    Engine::Vector4 corner = GenerateBlockTool::TryGetColor(row.openUpwards ? BlockDirRenderType::Portrait
                                                                            : BlockDirRenderType::Inward);
    EXPECT_EQ(city->PlanBorders.rightUp, corner) << row.tile.x << " " << row.tile.y;
  }

  // To the next block, and not again within it.
  auto& camera = *MapManager::Instance().cameraCtrl;
  // Setting the position alone is not enough; the frames let the map notice the move and ask for
  // the next block.
  auto moveTo = [&](int32_t x) {
    camera.SetCameraToPos(x, 744);
    Frame(3);
  };
  moveTo(970);
  ASSERT_TRUE(Until([] { return Cities() == Vector2Int(5, 1); }))
      << "one more, and the others are out of view";
  EXPECT_EQ(At(734, 764)->PlanType, PlanColorType::Friend);
  // Ten tiles on from 970 is still the same block, so the count must stay at one.
  moveTo(980);
  EXPECT_EQ(blocks, 1);
  const auto& slices = MapManager::Instance().bigGroundController->TerrainList();
  // The slice with offset (0, 0) is the one under the camera. At two units a tile, tile 980 lies
  // at 1960, so its centre may be anywhere from 1860 to 2060.
  auto middle = std::ranges::find(slices, Vector2Int(0), &MapBigGroundController::TerrainInfo::dic);
  EXPECT_LE(std::abs(middle->GetCenterPosByCamera().x - 2 * 980), 100) << "the ground has come along";

  LookFrom(nearby);
  Frame(2);
  EXPECT_FALSE(MapResController::CityBigContainer().IsActiveInScene());
  EXPECT_TRUE(MapResController::CityContainer().IsActiveInScene());
}

TEST_F(Overview, LosesItsCitiesAndItsGroundToTheDevelopersSwitches) {
  LookFrom(nearby);
  Frame(2);
  auto drawn = [] { return Engine::CollectDrawItems().size(); };
  for (auto* turn : {MapDebugUtils::SwitchMapCityState, MapDebugUtils::SwitchMapGroundState}) {
    // Counted anew for each switch. The first turn must take something away and the second must
    // bring back exactly as much, which also leaves the switch as the next test expects it.
    const size_t all = drawn();
    turn();
    EXPECT_LT(drawn(), all);
    turn();
    EXPECT_EQ(drawn(), all);
  }
}

TEST_F(Overview, SaysWhoseTheCastlesAre) {
  HUDRoot::Create(UIManager::GetInst()->sceneLayer->object);
  // The near map has never been where the second city lies.
  const Vector2Int second = MapUtils::SceneGridPosToWorldGridPos(764, 744);
  // The player's data holds world grid positions while the lists below use scene grid ones, hence
  // the conversion of (764, 744) above.
  GameData::Instance().MapSelfData->SelfCityInit(
      {Schema::New(MPlayerCityData{.id = "second", .x = second.x, .y = second.y, .subCity = true})});
  auto show = [](const char* name, Vector2Int place) {
    MapServerView::Receive(GcCityEnterEyeshot{.city = Schema::New(MSceneCityData{.id = name,
                                                                                 .name = name,
                                                                                 .ownerType = 1,
                                                                                 .ownerId = 7,
                                                                                 .level = 3,
                                                                                 .x = place.x,
                                                                                 .y = place.y,
                                                                                 .allianceId = "wolves",
                                                                                 .metaId = 1})});
  };
  show("Ashford", {734, 754});  // right behind the own castle
  GcSendScalingCityList list;
  for (const City& city : {City{.x = 734, .y = 744, .allianceId = "lions"},
                           City{.x = 764, .y = 744, .allianceId = "lions", .isSubCity = true},
                           City{.x = 704, .y = 744, .allianceId = "wolves", .isLeaderCity = true},
                           City{.x = 734, .y = 754, .allianceId = "wolves", .isLeaderCity = true},
                           City{.x = 734, .y = 774, .allianceId = "ravens", .isLeaderCity = true}})
    list.cityList.push_back(std::make_shared<City>(city));
  // Handed over before the far view has been opened, so the cities must be kept until it is.
  MapOverview::Receive(list);
  Connect();
  LookFrom(farAway);
  Frame(2);
  show("Grimwater", {704, 744});  // the near map hears of it only now

  auto names = [] {
    // A set, because the order of the plates does not matter. It is also empty when there is no
    // CityNames object at all.
    std::set<std::string> shown;
    if (const Object* plates = Object::FindInScene("CityNames"))
      for (const Engine::Label* label : plates->GetAllBelow<Engine::Label>()) shown.insert(label->Text());
    return shown;
  };
  // Five castles but three names: the two lions' castles carry localized texts, and Grimwater's
  // name comes from the near map's late message. The ravens' castle has no known name, and
  // Ashford, ten tiles from the player's own castle, has to wait for a closer look.
  const std::set<std::string> all{LocalizationManager::GetContent("public2004"),
                                  LocalizationManager::GetContent("ViceCity01"), "Grimwater"};
  EXPECT_TRUE(Until([&] { return names() == all; })) << names().size();
  LookFrom(4500);
  EXPECT_TRUE(Until([&] { return names().contains("Ashford"); })) << "there is room between the castles";
  LookFrom(nearby);
  EXPECT_TRUE(Until([&] { return names().empty(); }));
}

}  // namespace
}  // namespace HotFix_Project
