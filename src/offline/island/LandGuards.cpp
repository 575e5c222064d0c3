/*
 * Puts a defender's model and a strength plate on the lands that the player could attack next.
 * Look compares all lands with the guards on show, lets Stand and Leave make up the difference,
 * then colours the plates and stirs a few figures. The guards map is the record of what has been
 * taken from the object pool: Stand enters it there and Leave gives it back. Place, size and
 * direction are worked out from the land rather than drawn afresh, so that a defender can be given
 * the same looks as the guard he replaces.
 */
#include "offline/island/LandGuards.h"

#include <algorithm>

#include "Code/Framework/utilities/CommonUtil.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Resources.h"
#include "engine/base/Text.h"
#include "engine/draw/SceneText.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/draw/ActorAnimController.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/grid/Country.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

using Engine::Object;
using Game::Meta::MetaDemo_Npc, Game::Meta::MetaDemo_Soldier;

namespace {

constexpr const char* strengthPath = "Res/Prefabs/WorldMap/Items/Strength.prefab";

// Four signs at most, and none of the tables' digits is lost.
std::string Write(int64_t strength) {
  // 9999 is still written in full; 10000 is the first to go through GetResourceString.
  return strength < 10000 ? Engine::ToText(strength) : CommonUtil::GetResourceString(strength);
}

std::string ModelOf(const NpcLand& land) {
  // Entries without a row in the soldier table are passed over. An empty path tells Stand that
  // there is no model to show.
  for (const auto& [soldierId, count] : land.landNpcMeta->soilder)
    if (const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(soldierId))
      return SoldierInfo::ModelPath(row->Asset());
  return "";
}

// Each question about a land has its own seed, 1 to 6 so far, so that its answers do not hang
// together. A new question should take a new number.
float Chance(const NpcLand& land, uint32_t seed) {
  return Country::Chance(land.landPos.x, land.landPos.y, seed);
}

// The first entry's soldier stands for the whole garrison. Lands without defenders share the kind
// 0.
int32_t KindOf(const MetaDemo_Npc& land) { return land.soilder.empty() ? 0 : land.soilder[0].a; }

// Among all lands that the same kind defends, from 0 for the weakest on.
float StrengthAmongItsKind(const MetaDemo_Npc& land) {
  int64_t weakest = land.power, strongest = land.power;
  for (const MetaDemo_Npc& other : MetaDemo_Npc::GetAll()) {
    if (KindOf(other) != KindOf(land)) continue;
    weakest = std::min(weakest, other.power);
    strongest = std::max(strongest, other.power);
  }
  // Also the case of a land that is alone in its kind; the division below would be by zero.
  if (strongest == weakest) return 0.5f;
  // If a kind ranges from 100 to 500, a land of 200 gets 0.25.
  return static_cast<float>(land.power - weakest) / static_cast<float>(strongest - weakest);
}

// They watch the city, but never turn their backs on the player.
Direction LookOf(const NpcLand& land) {
  const Engine::Vector2Int toCity = SMapManager::Instance().mapCtrl->mainCityPos - land.landPos;
  // The city counts as below when it lies further down than half its distance to the side: with an
  // offset of 4 to the side, 3 down is enough and 2 is not.
  const bool isCityBelow = toCity.y < -std::abs(toCity.x) / 2;
  if (isCityBelow && Chance(land, 1) < 0.45f) return Direction::S;
  // With the city straight above or below, neither side is nearer, so chance picks one.
  const bool looksEast = toCity.x == 0 ? Chance(land, 2) < 0.5f : toCity.x > 0;
  if (!isCityBelow && Chance(land, 3) < 0.3f) return looksEast ? Direction::E : Direction::W;
  return looksEast ? Direction::SE : Direction::SW;
}

}  // namespace

Engine::Vector3 LandGuards::PlaceOn(const NpcLand& land) {
  // For chances from 0 to 1 this shifts by up to 0.2 either way along x and z. Stand uses it for
  // the plate and Pose for the figure, which keeps the two together.
  return land.Center() + Engine::Vector3(Chance(land, 4) - 0.5f, 0, Chance(land, 5) - 0.5f) * 0.4f;
}

void LandGuards::Pose(const NpcLand& land, Object& model) {
  Object* figure = model.FindBelow("Figure");
  if (!figure) return;
  // The model's root stays at the land's centre and only the figure in it is moved, hence the
  // offset instead of the place.
  figure->SetLocalPosition(PlaceOn(land) - land.Center());
  // From 0.76 for the weakest of a kind to 0.96 for the strongest.
  figure->SetLocalScale(Engine::Vector3(0.76f + 0.2f * StrengthAmongItsKind(*land.landNpcMeta)));
}

void LandGuards::LetMove(const Guard& guard, bool isMoving) {
  const auto* body = guard.model ? guard.model->GetBelow<ActorAnimController>(true) : nullptr;
  if (body && body->Anim()) body->Anim()->SetEnabled(isMoving);
}

void LandGuards::Begin() {
  End();
  Engine::CallEvery(&timerOwner, 1, 1, Engine::forever, {this, &LandGuards::Look});
}

// Leave removes the entry it is given, so the first one is taken until none is left, instead of
// walking through a map that changes.
void LandGuards::End() {
  while (guards.Count() > 0) Leave(guards.begin()->key);
}

bool LandGuards::IsSeenOn(NpcLand& land) {
  // Takes both sides: attackers alone leave the guard in place until a real defender is there, and
  // a garrison without attackers still gets its plate.
  const bool isFoughtFor = !land.garrisonSoldierList.empty() && !land.GetAttackerList().empty();
  return !land.IsDead() && !land.LandData() && !isFoughtFor &&
         SMapManager::Instance().CheckCanClick(land.index, land.landPos) &&
         MapCityUtils::CanAttackLand(land.landPos.x, land.landPos.y) &&
         !SMapManager::Instance().fogBlockCtrl->IsUnderCloud(land.landPos);
}

void LandGuards::Look() {
  // Comes before new guards are put down. Those keep their animator running until the next Look
  // and are halted then.
  Rest();
  for (const auto& [index, land] : SMapManager::Instance().actorCtrl->AllNpcLand()) {
    if (!land) continue;
    const bool isThere = guards.Contains(index);
    if (IsSeenOn(*land) == isThere) continue;
    if (isThere) {
      Leave(index);
    } else {
      Stand(*land);
    }
  }
  ShowHowFightsWouldEnd();
  Stir();
}

// In the colours that the lands' cards would have now; in grey while nobody can march.
void LandGuards::ShowHowFightsWouldEnd() {
  // Indexed by BattleDifficulty, so the order must follow that enum's values.
  constexpr const char* plates[] = {"Res/Atlas/MapMarks/strengthEasy", "Res/Atlas/MapMarks/strengthNormal",
                                    "Res/Atlas/MapMarks/strength"};
  constexpr const char* greyPlate = "Res/Atlas/MapMarks/strengthUnknown";
  const SActorController& actors = *SMapManager::Instance().actorCtrl;
  for (auto& [index, guard] : guards) {
    const NpcLand* land = actors.GetNpcLandByIndex(index);
    if (!land) continue;
    const bool canMarch = !actors.GetFormationByPower(*land, land->CurPower()).empty();
    const char* plate = canMarch ? plates[static_cast<int32_t>(actors.Foresee(*land))] : greyPlate;
    // The sprite is loaded only when the plate changes. A new guard has null here and so gets its
    // colour in the same Look that placed it.
    if (std::exchange(guard.plate, plate) == plate || !guard.strength) continue;
    if (auto* piece = guard.strength->GetBelow<MapPiece>(true))
      piece->sprite = Engine::Resources::Load<Engine::Sprite>(plate);
  }
}

void LandGuards::Rest() {
  for (auto& [index, guard] : guards)
    if (!std::exchange(guard.rests, true)) LetMove(guard, false);
}

void LandGuards::Stir() {
  constexpr int32_t atOnce = 3;
  for (int32_t i = 0; i < atOnce && guards.Count() > 0; i++) {
    // Drawn anew each time, so one guard may be picked twice and fewer than three stir.
    const Guard& guard = std::next(guards.begin(), chance.Index(static_cast<int32_t>(guards.Count())))->value;
    const Object* whole = guard.model ? guard.model->FindChild("EffectAnim") : nullptr;
    if (auto* animator = whole ? whole->Get<Engine::Animator>() : nullptr)
      animator->SetTrigger(chance.Share() < 0.6f ? "xuanzhong_tanhao" : "hecheng_shibai");
  }
}

// A defender who has been woken, and has won, stays there himself.
void LandGuards::Stand(NpcLand& land) {
  Guard guard;
  if (land.garrisonSoldierList.empty()) {
    guard.path = ModelOf(land);
    guard.model = guard.path.empty() ? nullptr : MapResController::GetMapGameObj(guard.path);
    // Nothing has been entered in the map yet, so the next Look tries this land again.
    if (!guard.model) return;
    PlaceModel(land, *guard.model);
  }
  guard.strength = MapResController::GetMapGameObj(strengthPath);
  if (guard.strength) {
    guard.strength->SetActive(true);
    guard.strength->SetPosition(PlaceOn(land));
    // Written once, when the guard is placed; later passes change only the plate's sprite.
    for (auto* text : guard.strength->GetAllBelow<Engine::SceneText>(true)) text->text = Write(land.Power());
  }
  guards.Set(land.index, guard);
}

void LandGuards::PlaceModel(const NpcLand& land, Object& model) {
  model.SetActive(true);
  model.SetPosition(land.Center());
  Pose(land, model);
  auto* body = model.GetBelow<ActorAnimController>(true);
  if (!body || !body->Anim()) return;
  // Direction and state are set before CurAnimName is read, so that the animation played fits
  // both. The land's own chance keeps neighbours out of step.
  body->SetAnimDirection(LookOf(land));
  body->SetAnimState(ActorAnimController::State::stand);
  body->Anim()->Play(body->CurAnimName(), Chance(land, 6));
}

Object* LandGuards::FindOn(int32_t landIndex) const {
  const Guard* guard = guards.Find(landIndex);
  // Null also for a guard that has only a plate, because the land's real defender stands there.
  return guard ? guard->model.Get() : nullptr;
}

void LandGuards::Leave(int32_t landIndex) {
  if (!guards.Contains(landIndex)) return;
  // A copy, since the entry is removed before its objects are given back.
  const Guard guard = guards.Get(landIndex);
  guards.Remove(landIndex);
  // Rest may have halted the animator, and the next user of the pooled model would get a frozen
  // figure.
  LetMove(guard, true);
  if (guard.model) MapResController::RecycleMapGameObj(guard.model, guard.path);
  if (guard.strength) MapResController::RecycleMapGameObj(guard.strength, strengthPath);
}

}  // namespace HotFix_Project::VQD
