/*
 * Shows the armies on the map and moves them. MapArmyController keeps one ArmyInfoRender for each
 * army id; its update moves them on, reports routes that ended, removes armies that are home and
 * then spreads out their bars. An ArmyInfoRender borrows its objects from MapResController and
 * gives them back in its destructor. Where the army is stays in armyVM->currPos, while the offset
 * aside shifts only what is seen, for fights, events and castle doors.
 */
#include "features/world/MapArmyController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "config/HeroTables.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Object.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroUtils.h"
#include "map/bars/MapBars.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using Engine::Object;
using Engine::Vector2;
using Engine::Vector2Int;
using Engine::Vector3;
using Game::Protocols::MArmyData;
using Game::Protocols::MSceneArmyData;

namespace {

constexpr const char* armyPath = "Res/Prefabs/WorldMap/Soldiers/March_Unit_Car.prefab";
constexpr const char* ferryPath = "Res/Prefabs/WorldMap/Soldiers/Ferry.prefab";
constexpr const char* eventFlagPath = "Res/Prefabs/WorldMap/Others/GanTanHao.prefab";
const Vector3 towardsPlayer(1, 0, -1);

// Null if any part of the player's record is missing or the id isn't his. The pointer leads into
// that record, so use it at once and don't keep it.
const MArmyData* OwnArmy(const std::string& id) {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  if (!player || !player->armyModule || !player->armyModule->armyMap) return nullptr;
  const auto* army = player->armyModule->armyMap->datas.Find(id);
  return army ? army->get() : nullptr;
}

// What its bar tells of an army: by what the server said of it last, or by the player's own record.
template <class Record>
MapArmyInfoWindow::Army Describe(const Record& record, int64_t initPower) {
  // Without a soldiers' record only the full power is filled in, and the rest keeps its defaults.
  MapArmyInfoWindow::Army army{.power = {.full = initPower}};
  if (!record.soldiers) return army;
  const auto& soldiers = record.soldiers->datas;
  // The first entry decides the icon, not the largest. An empty list or an unknown kind shows the
  // archer.
  const MetaSoldier* first = soldiers.Empty() ? nullptr : MetaSoldier::Get(soldiers.begin()->key);
  army.head = SoldierUtils::GetSoldierTypeIconNew(first ? static_cast<SoldierCategory>(first->type)
                                                        : SoldierCategory::Archer);
  army.power.current =
      GameData::Instance().ArmyData->CalculateFightNumByHeroAndSoldier(record.heroId.value_or(""), soldiers);
  return army;
}

// Its leader, and two of those of whom it has the most.
template <class Record>
std::vector<std::string> FiguresOf(const Record& record) {
  std::vector<std::string> figures;
  if (const auto* hero = Game::Meta::MetaHero::Get(record.heroMetaId.value_or(0)))
    figures.push_back(HeroUtils::GetHeroAssetPath(hero));
  const MetaSoldier* most = nullptr;
  int32_t count = 0;
  if (record.soldiers)
    for (const auto& [id, number] : record.soldiers->datas) {
      const MetaSoldier* kind = MetaSoldier::Get(id);
      const bool walks = kind && kind->type != static_cast<int32_t>(SoldierCategory::Instrument);
      // Only a larger number replaces the one before, so of two kinds with 300 each the first
      // stays, and a kind with none is never taken.
      if (walks && number > count) most = kind, count = number;
    }
  // The list may be empty, if neither the hero nor a walking kind is known; at most it has three
  // entries.
  if (most) figures.resize(figures.size() + 2, Company::PieceOf(most->icon));
  return figures;
}

const char* BannerOf(const ArmyDetailVO& army) {
  if (army.isSelfArmy || !army.armyData) return "Res/Atlas/Pieces/bannerOwn";
  // Whether an army is a friend's is read from its owner's city. An owner who has no city in the
  // scene's data gets the enemy's banner.
  for (const auto& [id, city] : GameData::Instance().MapSceneData->GetAllCityData())
    if (city && army.armyData->ownerId == city->OwnerId && city->IsFriend())
      return "Res/Atlas/Pieces/bannerFriend";
  return "Res/Atlas/Pieces/bannerEnemy";
}

// Open water has no kind, only a depth. There is a beach around it.
bool IsAfloat(Vector3 place) {
  constexpr float beach = 0.6f;
  constexpr Vector3 around[] = {{beach, 0, 0}, {-beach, 0, 0}, {0, 0, beach}, {0, 0, -beach}};
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // All four points around the place have to be water, so one dry side keeps the army on foot. A
  // point off the map counts as dry, and its index is tested before it is used for a lookup.
  return std::ranges::all_of(around, [&](Vector3 aside) {
    const int32_t tile = MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(place + aside));
    return tile >= 0 && scene.GetMapTileResType(tile) == 0 && scene.GetMapTileResId(tile) > 0;
  });
}

// Ways are straight, but whoever leaves a castle, or comes home, uses the door on that side.
Vector3 TowardsDoor(Vector3 place) {
  constexpr float wall = 2.9f, free = 4;  // from the hall, in the middle of the city's block
  const Vector2Int tile = MapUtils::WorldPosToGridPos(place),
                   hall = MapUtils::GetrCityCenteGridPos(tile.x, tile.y);
  if (!GameData::Instance().MapSceneData->GetCityData(hall.x, hall.y)) return Vector3(0);
  const Vector3 way = place - MapUtils::GridPosToWorldPos(hall.x, hall.y, true);
  const float east = std::abs(way.x), north = std::abs(way.z), far = std::max(east, north);
  // 0 from a distance of 4 on, 1 at 2.9 and nearer, and even in between: at 3.45 it is 0.5.
  const float share = 1 - std::clamp((far - wall) / (free - wall), 0.0f, 1.0f);
  // The shift goes across the way, towards the middle of the nearer side. At 3.45 east and 2 north
  // of the hall it is -1 along z, half of the way to the door's axis.
  return east > north ? Vector3(0, 0, -way.z * share) : Vector3(-way.x * share, 0, 0);
}

}  // namespace

ArmyInfoRender::ArmyInfoRender(ArmyDetailVOPtr army) { ShowArmyInfo(std::move(army)); }

ArmyInfoRender::~ArmyInfoRender() {
  // Figures, flag and ferry hang below _armyObj, so they are returned before it; otherwise it
  // would go back with them still attached.
  company.Clear();
  MapResController::RecycleMapGameObj(eventFlag, eventFlagPath);
  MapResController::RecycleMapGameObj(ferry, ferryPath);
  MapResController::RecycleMapGameObj(_armyObj, armyPath);
  if (_uiMapArmyInfoBar) MapResController::RecycleArmyInfoWindow(std::move(_uiMapArmyInfoBar));
}

// Serves both a new army and one already shown: the object is kept, and everything on it is set
// again from the given data.
void ArmyInfoRender::ShowArmyInfo(ArmyDetailVOPtr army) {
  armyVM = std::move(army);
  if (!_armyObj) _armyObj = MapResController::GetMapGameObj(armyPath);
  // Without the object banner and figures aren't set, so whoever uses them has to be sure of
  // _armyObj first.
  if (!_armyObj) return;
  banner = _armyObj->FindChild("Banner");
  figures = _armyObj->FindChild("Figures");
  _armyObj->name = armyVM->armyId;
  _armyObj->SetParent(&GameInstance::ArmyRootTran(), false);
  _armyObj->SetActive(true);
  ShowFigures();
  Place();
  RefreshUIArmyInfoBar();
  UpdateEventInfo();
}

void ArmyInfoRender::ShowFigures() {
  // At sea the company stays off the map. BoardOrLand calls again after landing.
  if (ferry) return;
  const MArmyData* own = armyVM->isSelfArmy ? OwnArmy(armyVM->armyId) : nullptr;
  // For his own army the player's record comes first; what the server told of it on the map is
  // used only without one.
  if (own)
    company.Show(FiguresOf(*own), *figures);
  else if (armyVM->armyData)
    company.Show(FiguresOf(*armyVM->armyData), *figures);
  MapPiece* piece = banner->Get<MapPiece>();
  if (piece) piece->sprite = Engine::Resources::Load<Engine::Sprite>(BannerOf(*armyVM));
}

// Nobody walks on water.
void ArmyInfoRender::BoardOrLand() {
  const bool isAtSea = _armyObj && IsAfloat(armyVM->currPos);
  // Goes on only when the army has just crossed the shore, so objects aren't fetched or returned
  // at each update.
  if (isAtSea == (ferry != nullptr)) return;
  if (isAtSea) {
    company.Clear();
    ferry = MapResController::GetMapGameObj(ferryPath);
    if (!ferry) return;
    ferry->SetParent(_armyObj, false);
    ferry->SetActive(true);
  } else {
    MapResController::RecycleMapGameObj(ferry, ferryPath);
    // Must be cleared before ShowFigures, which returns at once while there is a ferry.
    ferry = nullptr;
    ShowFigures();
  }
}

void ArmyInfoRender::Place() {
  if (!_armyObj) return;
  _armyObj->SetLocalPosition(armyVM->currPos + aside);
  // From high above only its banner is large enough to be seen, and nobody walks where nobody looks.
  constexpr float reach = 2, largeBanner = 2.2f;
  const bool isNear = MapPiece::AreShadowsSeen();
  banner->SetLocalScale(isNear ? 1 : largeBanner);
  figures->SetActive(isNear && MapPiece::MaySee(_armyObj->Position(), reach));
  if (figures->IsActive()) Act();
  if (_uiMapArmyInfoBar && _uiMapArmyInfoBar->Anchor())
    _uiMapArmyInfoBar->Anchor()->SetPosition(_armyObj->Position());
}

void ArmyInfoRender::Act() {
  // A fight comes before a march, and a march before standing. The company faces from its own
  // place in the fight towards the enemy.
  if (fightsAt) return company.Act(Company::State::attack, enemy - *fightsAt);
  if (armyVM->isInMove) return company.Act(Company::State::move, armyVM->dir);
  company.Act(Company::State::stand, towardsPlayer);
}

void ArmyInfoRender::UpdateArmyPos(float deltaTime) {
  constexpr float haste = 7;  // units a second
  // Comes before the test for visibility, so that an army goes on along its way while the map is
  // hidden.
  if (armyVM->isInMove) armyVM->UpdateShowPos(deltaTime);
  if (!_armyObj || !_armyObj->IsActiveInScene()) return;  // it is put there when the map is seen again
  BoardOrLand();
  const Vector3 wanted = WantedAside(), way = wanted - aside;
  const float step = haste * deltaTime;
  // At 0.05 seconds a step is 0.35 units. Whatever is nearer than that is reached exactly, which
  // also keeps a way of length zero from being normalized.
  aside = glm::length(way) <= step ? wanted : aside + Engine::Normalized(way) * step;
  Place();
}

// Who has met somebody stands before him.
Vector3 ArmyInfoRender::WantedAside() const {
  const Vector3 beside(-0.75f, 0, -0.35f);
  // A fight outranks an event, and an event the door. For a fight, currPos plus this offset is
  // exactly the place of the fight.
  return fightsAt ? *fightsAt - armyVM->currPos : eventFlag ? beside : TowardsDoor(armyVM->currPos);
}

// Only notes the place. The army glides there in the updates that follow, and back again after
// EndFight.
void ArmyInfoRender::FightAt(Vector3 place, Vector3 newEnemy) {
  fightsAt = place;
  enemy = newEnemy;
}
void ArmyInfoRender::EndFight() { fightsAt.reset(); }

void ArmyInfoRender::UpdateArmyCampingPos(Vector3 position) {
  // The same start and end, with false for moving, make it stand at that place.
  armyVM->UpdateMoveInfo(position, position, false);
  ShowArmyInfo(armyVM);
}

void ArmyInfoRender::RefreshBySelfArmyData(const MArmyData& armyData) {
  // RefreshUIArmyInfoBar prefers armyData to the player's record, so the new soldiers have to be
  // put there first, or the bar would go on telling the old strength.
  if (armyVM->armyData && armyData.soldiers) {
    auto soldiers = std::make_shared<MSceneArmyData::DMapSoldiers>();
    soldiers->datas = armyData.soldiers->datas;
    armyVM->armyData->soldiers = soldiers;
  }
  RefreshUIArmyInfoBar();
  UpdateEventInfo();
}

void ArmyInfoRender::RefreshUIArmyInfoBar() {
  if (!armyVM->isSelfArmy || !_armyObj) return;
  if (!_uiMapArmyInfoBar) _uiMapArmyInfoBar = MapResController::GetArmyInfoWindow();
  if (!_uiMapArmyInfoBar) return;
  MapArmyInfoWindow::Army army;
  if (const auto& told = armyVM->armyData)
    army = Describe(*told, told->initPower.value_or(0));
  else if (const MArmyData* own = OwnArmy(armyVM->armyId))
    army = Describe(*own, own->initPower.value_or(0));
  mostPower = std::max(mostPower, army.power.current);
  // The highest power seen so far stands for the full one: after 500 and then 300 the bar shows
  // 300 of 500.
  if (army.power.full == 0) army.power.full = mostPower;  // nobody has said how strong it set out
  _uiMapArmyInfoBar->SetData(army);
  _uiMapArmyInfoBar->go->SetActive(true);
  // The bar may be new, and Place is what sets its anchor to where the army stands.
  Place();
}

UIFollowTarget* ArmyInfoRender::Bar() const {
  auto* bar = _uiMapArmyInfoBar ? _uiMapArmyInfoBar->go->Get<UIFollowTarget>() : nullptr;
  // A hidden bar counts as none, so that it doesn't push visible ones aside in LayOutBars.
  return bar && bar->Visible() ? bar : nullptr;
}

void ArmyInfoRender::UpdateEventInfo() {
  const MArmyData* own = armyVM->isSelfArmy ? OwnArmy(armyVM->armyId) : nullptr;
  bool hasEvent = own && !own->eventId.value_or("").empty();
  // The flag's presence is the state itself: nothing happens while it agrees with the record.
  // WantedAside reads it too, and moves the army beside its event.
  if (hasEvent == (eventFlag != nullptr)) return;
  if (!hasEvent) {
    MapResController::RecycleMapGameObj(eventFlag, eventFlagPath);
    eventFlag = nullptr;
    return;
  }
  eventFlag = MapResController::GetMapGameObj(eventFlagPath);
  if (!eventFlag) return;
  eventFlag->SetParent(_armyObj, false);
  eventFlag->ResetPose();
  eventFlag->SetActive(true);
}

// Armies of others may go as soon as they leave the view. One of the player's own that has
// armyData stays, unless it is bound for his own castle's land; a missing destination becomes -1.
bool ArmyInfoRender::IsCanRemoveInfo() const {
  if (!armyVM->isSelfArmy || !armyVM->armyData) return true;
  const auto& army = *armyVM->armyData;
  const MapLandNodeData* land = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(
      army.destX.value_or(-1), army.destY.value_or(-1));
  return land && land->IsSelf() && land->IsCityBase();
}

bool ArmyInfoRender::IsHome() const {
  if (!armyVM->isSelfArmy || fightsAt) return false;
  const MArmyData* own = OwnArmy(armyVM->armyId);
  // Without a record it is home only if the list of his armies on the map doesn't have it either.
  if (!own) return !Armies().GetSelfMapArmyInfo(armyVM->armyId);  // else it hasn't been told of yet
  return !armyVM->isInMove && own->state.value_or(0) == static_cast<int32_t>(ArmyConfig::ArmyWorkState::NONE);
}

void MapArmyController::InitMapArmyMoveInfo(ArmyDetailVOPtr army, const std::string& routeId, Vector3 start,
                                            Vector3 end) {
  if (!army) return;
  // Way and route are set before CreateArmyInfo, which places the object by these data at once.
  army->UpdateMoveInfo(start, end, true);
  army->routeId = routeId;
  CreateArmyInfo(std::move(army));
}

ArmyInfoRender& MapArmyController::CreateArmyInfo(ArmyDetailVOPtr army) {
  // A copy, because the army is moved away below while the id is still needed.
  std::string id = army->armyId;
  if (ArmyInfoRender* shown = GetMapArmyInfo(id)) {
    shown->ShowArmyInfo(std::move(army));
    return *shown;
  }
  return *armies.Add(id, std::make_shared<ArmyInfoRender>(std::move(army)));
}

void MapArmyController::CreateMapArmyCampInfo(const std::string& armyId, int32_t gridX, int32_t gridZ) {
  ArmyDetailVOPtr army = GameData::Instance().ArmyData->CreateSelfMapArmyInfo(armyId);
  if (!army) return;
  Vector3 place = MapUtils::GridPosToWorldPos(gridX, gridZ, true);
  army->UpdateMoveInfo(place, place, false);
  CreateArmyInfo(std::move(army));
}

void MapArmyController::UpdateMapArmyCampingPos(const std::string& armyId, int32_t gridX, int32_t gridZ) {
  if (ArmyInfoRender* army = GetMapArmyInfo(armyId))
    army->UpdateArmyCampingPos(MapUtils::GridPosToWorldPos(gridX, gridZ, true));
}

void MapArmyController::UpdateSelfArmyInfo(const MArmyData& selfArmyData) {
  if (ArmyInfoRender* army = GetMapArmyInfo(selfArmyData.id.value_or("")))
    army->RefreshBySelfArmyData(selfArmyData);
}

void MapArmyController::RemoveMapArmyInfo(const Game::Protocols::GcLeaveEyeshot& msg) {
  const ArmyInfoRender* army = GetMapArmyInfo(msg.id);
  if (army && army->IsCanRemoveInfo()) Remove(msg.id);
}

void MapArmyController::Remove(const std::string& armyId) {
  // The id must be that of a shown army; both callers have made sure of it. The route is copied
  // because the army that holds it is gone after the next line.
  const std::string route = GetMapArmyInfo(armyId)->Army().routeId;
  armies.Remove(armyId);
  if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->OnArmyLeaves(armyId);
  if (!route.empty()) OnRouteEnd(route);
}

ArmyInfoRender* MapArmyController::GetMapArmyInfo(const std::string& armyId) const {
  return armies.Get(armyId).get();
}

void MapArmyController::UpdateController() {
  // From high above they go on all at once, by two or three pixels: in between the picture stands still.
  constexpr float pause = 0.06f;  // seconds
  sinceStep += UpdateManager::deltaTime();
  if (!MapPiece::AreShadowsSeen() && sinceStep < pause) return;
  // Takes all the time since the last step, so skipped updates slow nobody down. At 60 pictures a
  // second, seen from high above, three are skipped and the fourth moves by about 0.067 seconds.
  const float deltaTime = std::exchange(sinceStep, 0.0f);
  std::vector<std::string> home;
  for (auto& [id, army] : armies) {
    if (army->IsHome()) {
      // Only noted here, as Remove would change the map of armies while the loop walks through it.
      home.push_back(id);
      continue;
    }
    const bool wasMoving = army->IsMoving();
    army->UpdateArmyPos(deltaTime);
    // Reported only in the update in which the army stops. Its routeId stays, so Remove can report
    // the same route again later.
    if (wasMoving && !army->IsMoving() && !army->Army().routeId.empty()) OnRouteEnd(army->Army().routeId);
  }
  for (const std::string& id : home) Remove(id);
  LayOutBars(deltaTime);
}

namespace {

// Lives for one layout only: from is where the bar would be without any offset, place is where it
// is to go, and room is its size on the screen.
struct Bar {
  UIFollowTarget* follower;
  Vector2 room, from, place;
};

// Of two that would cover each other each gives way by half, to the side where less is covered.
void MakeRoom(std::vector<Bar>& bars) {
  constexpr int32_t rounds = 16;  // whoever gives way may come upon the next one
  for (int32_t round = 0; round < rounds; round++)
    for (size_t i = 0; i < bars.size(); i++)
      for (size_t k = i + 1; k < bars.size(); k++) {
        // With a room of 240 by 80 and a way of (200, 10), 40 by 70 are covered. The smaller is x,
        // so each moves by 20, and they end 240 apart.
        const Vector2 room = bars[k].room, way = bars[k].place - bars[i].place,
                      covered = room - glm::abs(way);
        if (covered.x <= 0 || covered.y <= 0) continue;
        const int side = covered.x <= covered.y ? 0 : 1;
        // Two bars at the very same place have a way of 0, which counts as positive: the first
        // goes down the axis and the second up, so they part as well.
        const float step = (way[side] < 0 ? -covered[side] : covered[side]) / 2;
        bars[i].place[side] -= step;
        bars[k].place[side] += step;
      }
}

}  // namespace

// Armies may stand close together, most of all from afar.
void MapArmyController::LayOutBars(float deltaTime) const {
  constexpr Vector2 size(240, 80);
  constexpr float haste = 300;  // units a second
  std::vector<Bar> bars;
  for (const auto& [id, army] : armies)
    if (UIFollowTarget* follower = army->Bar()) {
      const auto* plate = follower->object.GetBelow<FollowHeight>();
      // The offset of the last layout is taken off first. Otherwise each layout would start from
      // already shifted bars, and the shifts would add up.
      const Vector2 offset(follower->offsetX, follower->offsetY),
          from = Vector2(follower->object.LocalPosition()) - offset;
      const float scale = follower->object.LocalScale().x * (plate ? plate->object.LocalScale().x : 1);
      bars.push_back({follower, size * scale, from, from});
    }
  MakeRoom(bars);
  // Rounded up, because offsets are whole numbers: 0.001 seconds would allow 0.3 units, and the
  // bar would never move.
  const auto most = static_cast<int32_t>(std::ceil(haste * deltaTime));
  auto move = [most](int32_t& offset, float wanted) {
    // With a step of 5 and a wanted offset of 12.4, the offset goes from 0 to 5, 10 and 12, and
    // rests there.
    offset += std::clamp(static_cast<int32_t>(std::lround(wanted)) - offset, -most, most);
  };
  // Bars that cover nobody are moved too: their wanted offset is 0, so they glide back once there
  // is room again.
  for (const Bar& bar : bars) {
    move(bar.follower->offsetX, bar.place.x - bar.from.x);
    move(bar.follower->offsetY, bar.place.y - bar.from.y);
  }
}

}  // namespace HotFix_Project
