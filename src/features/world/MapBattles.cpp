#include "features/world/MapBattles.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/guide/GuideWay.h"
#include "features/mail/MailGameData.h"
#include "features/mail/PanelID.h"
#include "features/rewards/RewardUtils.h"
#include "features/world/Company.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapEventUtils.h"
#include "features/world/MapServerView.h"
#include "map/bars/MapBars.h"
#include "map/camera/MapCameraController.h"
#include "map/data/GuardsFace.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelUtils.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::Object, Engine::Vector2Int, Engine::Vector3;

namespace {

double Now() { return Engine::Time().now; }
Vector3 PlaceOf(Vector2Int tile) { return MapUtils::GridPosToWorldPos(tile.x, tile.y, true); }
ArmyInfoRender* ArmyOnMap(const std::string& id) {
  const MapServerView* view = MapServerView::Get();
  return view ? view->armyCtrl->GetMapArmyInfo(id) : nullptr;
}
int64_t CountMen(const std::string& army) {
  return ArmyGameData::CountSoldiers(GameData::Instance().ArmyData->GetSelfArmyVM(army));
}
int64_t CountWounded() { return GameData::Instance().SoldierData->GetAllWoundSoldierCount(); }

// From high above nobody sees a fight.
bool IsSeen(Vector3 place) {
  return Engine::Camera::Main() && MapPiece::AreShadowsSeen() && MapPiece::MaySee(place, 0);
}

// The place itself, or what lies in its direction where the card above it is still in the picture, and beside the list of
// armies at the left.
Vector3 SeenPlaceFor(Vector3 place) {
  constexpr Engine::Vector2 low(0.28f, 0.25f), high(0.8f, 0.56f);
  const Engine::Camera* camera = Engine::Camera::Main();
  const MapManager& map = MapManager::Instance();
  if (!camera || !map.cameraCtrl) return place;
  const Vector3 middle = map.cameraCtrl->GetVisionCenterPos();
  Vector3 seen = place;
  for (int32_t step = 0; step < 40; step++) {
    const Vector3 at = camera->WorldToViewport(seen);
    if (at.z > 0 && at.x > low.x && at.x < high.x && at.y > low.y && at.y < high.y) break;
    seen = middle + (seen - middle) * 0.8f;
  }
  return seen;
}

std::vector<std::string> DefendersOf(Vector2Int tile) {
  constexpr size_t many = 3;
  const MapLandNodeData* land = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(tile.x, tile.y);
  const auto* guards = land && land->CityData() ? nullptr : MapEventUtils::GuardsAt(tile);
  const char* soldier = land && land->IsSelfOrFriend() ? "infantry2" : "raider";
  return std::vector(many, Company::PieceOf(guards ? FaceOfGuards(*guards, tile) : soldier));
}

// The letter about a fight may come late: until then its box opens, and no report of another one.
void OpenReport(int64_t toldAt) {
  constexpr int64_t atMostEarlier = 5000;  // that it was written, in milliseconds
  const auto& letters = GameData::Instance().MailData->GetMailListFromCategary(MailMainMetaTypeEnum::FIGHT);
  if (letters.empty() || letters.front()->mailTime < toldAt - atMostEarlier)
    PanelUtils::OpenPanel(PanelID::MailCategaryPanel, MailMainMetaTypeEnum::FIGHT);
  else
    PanelUtils::OpenPanel(PanelID::MailCategaryDetailPanel, letters.front());
}

}  // namespace

struct MapBattles::Fight {
  GcBattleStroke stroke;
  Vector2Int tile{0};
  double began = 0;
  int64_t toldAt = 0;  // by the server's time
  int32_t blows = 0;
  std::optional<int64_t> menBefore;  // of the player's army
  int64_t woundedBefore = 0;
  Engine::Ref<Object> ground;
  Company defenders;
  Vector3 attackers{0}, defence{0};  // where they stand
  std::vector<GcMapDrop> spoils;

  ~Fight() {
    defenders.Clear();
    Engine::Destroy(ground);
  }
};

struct MapBattles::Outcome {
  Vector2Int tile{0};
  double until = 0;
  MapOutcome told;
  std::shared_ptr<MapOutcomeWindow> window;
};

MapBattles::MapBattles() = default;
MapBattles::~MapBattles() = default;

void MapBattles::Begin(const GcBattleStroke& stroke) {
  constexpr float apart = 0.7f;
  auto fight = std::make_unique<Fight>();
  fight->stroke = stroke;
  fight->tile = {stroke.x, stroke.y};
  fight->began = Now();
  fight->toldAt = TheGameConfig().ServerTime();
  const Vector3 place = PlaceOf(fight->tile);
  ArmyInfoRender* army = ArmyOnMap(stroke.armyId);
  if (army && army->Army().isSelfArmy) {
    fight->menBefore = army->MenAtStart();
    fight->woundedBefore = army->WoundedAtStart();
  }
  if (!army || !IsSeen(place)) return End(*fight);

  const Vector3 side(army->Army().dir.x < 0 ? apart : -apart, 0, 0);
  fight->attackers = place + side;
  fight->defence = place - side;
  fight->ground = &Object::Create("Defenders", &MapResController::MapEventContainerTran());
  fight->ground->SetPosition(fight->defence);
  fight->defenders.Show(DefendersOf(fight->tile), *fight->ground);
  fight->defenders.Act(Company::State::attack, side);
  army->FightAt(fight->attackers, fight->defence);
  if (const auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(stroke.x, stroke.y))
    MapManager::Instance().sceneEventCtrl->SetShown(event->id, false);
  dust.ShowEffect(place);
  fights.push_back(std::move(fight));
}

bool MapBattles::IsFoughtFor(Vector2Int tile) const {
  return std::ranges::any_of(fights, [&](const auto& fight) { return fight && fight->tile == tile; });
}

void MapBattles::UpdateController() {
  for (const auto& fight : fights) StrikeBlows(*fight);
  std::vector<std::unique_ptr<Fight>> over;
  for (auto& fight : fights)
    if (Now() - fight->began >= length) over.push_back(std::move(fight));
  std::erase(fights, nullptr);
  for (const auto& fight : over) End(*fight);
  std::erase_if(outcomes, [](const std::unique_ptr<Outcome>& outcome) {
    if (Now() < outcome->until) return false;
    MapResController::RecycleOutcomeWindow(std::move(outcome->window));
    return true;
  });
}

// In turn; and those who lose grow fewer.
void MapBattles::StrikeBlows(Fight& fight) {
  constexpr double pause = 0.35;
  const double gone = Now() - fight.began;
  if (gone < pause * (fight.blows + 1)) return;
  const bool isBack = fight.blows++ % 2 == 1;
  (isBack ? hitBack : hit).ShowEffect(isBack ? fight.attackers : fight.defence);
  if (fight.stroke.win && !isBack && gone > length / 4 && !fight.defenders.Empty())
    fall.ShowEffect(fight.defenders.Fall());
}

void MapBattles::End(Fight& fight) {
  const GcBattleStroke& stroke = fight.stroke;
  if (ArmyInfoRender* army = ArmyOnMap(stroke.armyId)) army->EndFight();
  fight.defenders.Clear();
  if (const auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(stroke.x, stroke.y))
    MapManager::Instance().sceneEventCtrl->SetShown(event->id, true);
  if (const MapServerView* view = MapServerView::Get()) view->battleCtrl->ShowBattleResultEffect(&stroke);
  if (GameData::Instance().ArmyData->GetSelfArmyVM(stroke.armyId)) {
    Outcome& outcome = OutcomeAt(fight.tile, stroke.win,
                                 LocalizationManager::GetContent(stroke.win ? "outcomeWon" : "outcomeLost"));
    if (fight.menBefore) {
      const int64_t lost = std::max<int64_t>(0, *fight.menBefore - CountMen(stroke.armyId));
      outcome.told.wounded = std::clamp<int64_t>(CountWounded() - fight.woundedBefore, 0, lost);
      outcome.told.fallen = lost - outcome.told.wounded;
    }
    outcome.told.tellMore = [toldAt = fight.toldAt] { OpenReport(toldAt); };
    Show(outcome);
    if (!GuideWay::IsMapFree())
      NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent(stroke.win ? "battleWon" : "battleLost"));
  }
  for (const GcMapDrop& spoils : fight.spoils) TakeSpoils(spoils);
}

// They fly from where they lie on the ground.
void MapBattles::TakeSpoils(const GcMapDrop& spoils) {
  const Vector2Int tile(spoils.x, spoils.y);
  auto fight =
      std::ranges::find(fights, tile, [](const auto& fight) { return fight ? fight->tile : Vector2Int(-1); });
  if (fight != fights.end()) return (*fight)->spoils.push_back(spoils);

  const Vector3 place = PlaceOf(tile);
  const RewardList rewards = RewardUtils::GetRewardList(spoils.currency, spoils.item, spoils.soldier);
  auto known = std::ranges::find(outcomes, tile, &Outcome::tile);
  Outcome& outcome = known != outcomes.end()
                         ? **known
                         : OutcomeAt(tile, true, LocalizationManager::GetContent("outcomeFound"));
  if (known == outcomes.end()) chest.ShowEffect(place);
  for (const RewardPtr& reward : rewards) {
    const auto* money = dynamic_cast<const ResourceRewardInfo*>(reward.get());
    if (money && money->ResourceType == GameCurrencyEnum::CURRENCY_DOLLAR) {
      outcome.told.gold += reward->Count;
      continue;
    }
    if (!outcome.told.things.empty()) outcome.told.things += "\n";
    outcome.told.things += reward->Name() + " " + LocalizationManager::GetContent("x{0}", reward->Count);
  }
  Show(outcome);
  if (MapManager::Instance().cameraCtrl)
    RewardUtils::PlayRewardAnimEffect(rewards, UIUtil::GetUIRootPosition(place));
}

// What has come of it

MapBattles::Outcome& MapBattles::OutcomeAt(Vector2Int tile, bool isGood, const std::string& title) {
  auto outcome = std::make_unique<Outcome>();
  outcome->tile = tile;
  outcome->told = {.title = title, .isGood = isGood};
  outcomes.push_back(std::move(outcome));
  return *outcomes.back();
}

void MapBattles::Show(Outcome& outcome) {
  constexpr double moment = 4.5;
  outcome.until = Now() + moment;
  const bool isNew = !outcome.window;
  if (isNew) outcome.window = MapResController::GetOutcomeWindow();
  if (!outcome.window) return;
  if (isNew) outcome.window->Anchor()->SetPosition(SeenPlaceFor(PlaceOf(outcome.tile)));
  outcome.window->SetData(outcome.told);
  outcome.window->go->SetActive(true);
}

void MapBattles::Dispose() {
  fights.clear();
  for (const auto& outcome : outcomes) MapResController::RecycleOutcomeWindow(std::move(outcome->window));
  outcomes.clear();
  for (MapArmyBattleEffect* effect : {&hit, &hitBack, &fall, &dust, &chest}) effect->Dispose();
}

}  // namespace HotFix_Project
