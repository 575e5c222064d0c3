/*
 * Carries a soldier under the player's finger from one land to another and settles what the drop
 * does. Picking up stores the soldier; each move then judges the land below from scratch and
 * leaves the verdict in two flags, beside the land and the partner for a merge. The drop reads
 * that verdict, not the position it is given, and ends in a merge, a change of place or the way
 * home. Time passes between the last move and the drop, so merging and exchanging check their
 * partner again before they change anything.
 */
#include "offline/island/SynthesisController.h"

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/island/MapDropController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/screens/PanelID.h"
#include "services/sdk/SDK.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

// Where soldiers may be put: the player's, not the city's own ground, and nothing stands there.
bool IsRoomForSoldiers(NpcLand& land) {
  MapLandNodeData* record = land.LandData();
  return record && !record->IsCityBase() && !TheIsland().mapCtrl->IsMapResPoint(land.index);
}

// Both must have the same table row, stand below the highest level and be unhurt. Whether he
// stands is asked of the other one alone: TryStartDragSoldier has already asked it of the dragged
// one. With a highest level of 10, two of level 9 pass and two of level 10 do not.
bool CanMerge(const PlayerSoldier& dragged, const PlayerSoldier& other) {
  return dragged.soldierInfo->meta == other.soldierInfo->meta &&
         other.soldierInfo->meta->level < MetaDemo_Soldier::MaxLevel() && other.CheckIsStandState() &&
         other.Lossless() && dragged.Lossless();
}

// Two of a kind that only change places look as if nothing had happened.
void TellWhyNotMerged(const PlayerSoldier& dragged, const PlayerSoldier* other) {
  // Silent for an empty land and for another kind, where nobody expects a merge. The tests go from
  // the reason that lasts to those that pass; what is left over is told as being hurt.
  if (!other || other->soldierInfo->meta != dragged.soldierInfo->meta) return;
  if (dragged.soldierInfo->meta->level >= MetaDemo_Soldier::MaxLevel())
    return SCommonUtils::Refuse("tipsMerge002");
  if (dragged.IsTreatmenting() || other->IsTreatmenting()) return SCommonUtils::Refuse("tipMergeTreated");
  SCommonUtils::Refuse("tipMergeHurt");
}

// Any one of the level, or none.
const MetaDemo_Soldier* Draw(int32_t level, int32_t type) {
  // Without a list for the level, the whole table is filtered by type instead. The caller must be
  // ready for null, which comes when no row of the type is found.
  const auto* ofLevel = MetaDemo_Soldier::GetMetaListByLevel(level);
  const auto candidates =
      MetaDemo_Soldier::FilterListByType(ofLevel ? *ofLevel : MetaDemo_Soldier::List(), type);
  if (!candidates.empty()) return candidates[Engine::Chance().Index(static_cast<int32_t>(candidates.size()))];
  Debug::LogError("SynthesisController Synthesis error soldierList.Count =0 !");
  return nullptr;
}

// Called for a drop that neither flag allowed and that was not over his own land. A land with room
// can then have been refused for one reason: its soldier is not standing there. That is why room
// is tested before the rest.
const char* WhyNotThere(NpcLand* land) {
  if (!land || !land->LandData()) return "tipCantStandThere";
  if (IsRoomForSoldiers(*land)) return "tipOwnerIsOut";
  return TheIsland().mapCtrl->IsMapResPoint(land->index) ? "tipStandsNobodyThere" : "tipCantStandThere";
}

// He has become part of another: his land is free for somebody else.
void TakeFromIsland(PlayerSoldier& soldier, NpcLand& land) {
  // The links between soldier and land are cut on both sides before the land is handed to those
  // who wait for one, so that they find it empty. Disposing comes last, because the steps before
  // it still use him.
  TheIsland().armyCtrl->TryRemoveArmyMarchInfo(&soldier);
  soldier.LeaveTarget();
  land.UpdateOwnerSoldier(nullptr);
  soldier.UpdatePlaceholderLand(nullptr);
  TheIsland().actorCtrl->TryAddWaitPlaceholderLand(&land);
  TheIsland().actorCtrl->RemovePlayerSoldier(&soldier);
  soldier.Dispose();
}

// Expects the new row to be set already, as the label shows its level. Both labels start from the
// same place, and the height keeps the level above the power.
void ShowRise(PlayerSoldier& risen, int64_t gainedPower) {
  constexpr float levelLabelHeight = 2.66f;
  const Vector3 place = risen.Position();
  risen.PlaySpanwAnim();
  FloatLabelUtils::ShowLevelUpLabel(Engine::Format("Lv.{0}", {risen.soldierInfo->meta->level}),
                                    place + Vector3(0, levelLabelHeight, 0));
  FloatLabelUtils::ShowPowerLabel(gainedPower, place);
}

}  // namespace

SynthesisController::SynthesisController()
    : _mapSoldierComposeEffect(SMapConst::MapSoldierComposeEffect, SMapConst::MapSoldierComposeEffectTime),
      _mapFangZhiDustEffect(SMapConst::MapFangZhiDustEffect, SMapConst::MapFangZhiDustEffectTime) {}

void SynthesisController::Init() {
  // Set before the marker is looked for: without a marker, dragging still works and merely shows
  // no colours.
  enableDrag = SGameConfig::isEnableSynthesis;
  _mapSynthesisStateTr = MapResController::GetMapGameObj(SMapConst::MapSynthesisStateEffect);
  if (!_mapSynthesisStateTr) return;
  _conditionsNoMeetEffect = _mapSynthesisStateTr->FindChild("red");
  _conditionsMeetEffect = _mapSynthesisStateTr->FindChild("green");
  if (_conditionsMeetEffect)
    for (auto* animator : _conditionsMeetEffect->GetAllBelow<Engine::Animator>(true))
      _conditionsMeetEffectAnim.push_back(animator);
  // The remembered state starts as true, so this first call gets past the early return and really
  // stops the animators.
  SetSynthesisStateAnim(false);
  _mapSynthesisStateTr->SetActive(false);
}

void SynthesisController::Dispose() {
  _mapSoldierComposeEffect.Dispose();
  _mapFangZhiDustEffect.Dispose();
  MapResController::RecycleMapGameObj(_mapSynthesisStateTr, SMapConst::MapSynthesisStateEffect);
  _mapSynthesisStateTr = nullptr;
}

PlayerSoldier* SynthesisController::DraggedSoldier() const { return curDragPlayerSoldier; }

// Nothing moves yet. His land stays his during the whole drag, which is how PutBack knows where
// home is.
bool SynthesisController::TryStartDragSoldier(int32_t index) {
  if (!enableDrag || !TheIsland().mapNewGuideCtrl->Allows(GuidedTouch::Land, index)) return false;
  NpcLand* land = TheIsland().actorCtrl->GetNpcLandByIndex(index);
  if (!land || !land->ownerSoldier || !land->ownerSoldier->CheckIsStandState()) return false;
  curDragPlayerSoldier = land->ownerSoldier;
  return true;
}

bool SynthesisController::TryDragSoldier(int32_t, Vector3 pos) {
  if (!enableDrag || !curDragPlayerSoldier) return false;
  curDragPlayerSoldier->MoveModel(pos);
  CheckCanSynthesis(*curDragPlayerSoldier, pos);
  return true;
}

void SynthesisController::CheckCanSynthesis(PlayerSoldier& soldier, Vector3 pos) {
  // Both are cleared at every move, so a partner over whom the finger has passed no longer counts
  // once it is over another land, even though curDragEnterPlayerSoldier still names him.
  _synthesisState = _exchangeState = false;
  soldier.RefreshBarPos();
  NpcLand* land =
      TheIsland().actorCtrl->GetNpcLandByIndex(MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(pos)));
  const NpcLand* asked = TheIsland().mapNewGuideCtrl->GetSynthesisGuideTargetLand();
  // While a guide asks for a certain land, every other one counts as no land at all: the marker
  // turns red and a drop there leads home.
  if (asked && land != asked) land = nullptr;
  curDragEnterLand = land;
  if (!land) return SetMapSynthesisState(false, pos, false);

  PlayerSoldier* owner = land->ownerSoldier;
  const bool isHome = owner == &soldier;
  const bool isRoom = IsRoomForSoldiers(*land);
  // A change of place needs room and either nobody there or somebody who is standing. A merge may
  // be possible on the same land; then both flags are set, and the drop looks at the merge first.
  _exchangeState = isRoom && !isHome && (!owner || owner->CheckIsStandState());
  if (owner && !isHome && CanMerge(soldier, *owner)) {
    _synthesisState = true;
    curDragEnterPlayerSoldier = owner;
  }
  // His own land shows green as well, though no flag is set for it: dropping him there just puts
  // him back.
  SetMapSynthesisState(_synthesisState || _exchangeState || (isHome && isRoom), pos, _synthesisState);
}

// Green or red, and moving when two soldiers would merge.
void SynthesisController::SetMapSynthesisState(bool isGood, Vector3 pos, bool isPlayAnim) {
  if (!_mapSynthesisStateTr) return;
  _mapSynthesisStateTr->SetPosition(pos);
  _mapSynthesisStateTr->SetActive(true);
  if (_conditionsMeetEffect) _conditionsMeetEffect->SetActive(isGood);
  if (_conditionsNoMeetEffect) _conditionsNoMeetEffect->SetActive(!isGood);
  SetSynthesisStateAnim(isPlayAnim);
}

void SynthesisController::SetSynthesisStateAnim(bool state) {
  // This is asked at every move of the finger, so the animators are touched when the state changes
  // and not otherwise.
  if (state == preSynthesisState) return;
  preSynthesisState = state;
  for (Engine::Animator* animator : _conditionsMeetEffectAnim)
    if (animator) animator->SetEnabled(state);
}

bool SynthesisController::TryEndDragSoldier(int32_t, Vector3) {
  if (!enableDrag || !curDragPlayerSoldier) return false;
  // Guides that hear of it may take the map from the hand, which is empty by then.
  const Ref<PlayerSoldier> soldier = std::exchange(curDragPlayerSoldier, nullptr);
  if (_mapSynthesisStateTr) _mapSynthesisStateTr->SetActive(false);
  bool isInVain = false;
  // The merge goes first because both flags may be set. If it fails he goes home; he does not
  // change places instead.
  if (_synthesisState) {
    if (!Synthesis(*soldier)) PutBack(*soldier);
  } else if (_exchangeState) {
    Exchange(*soldier);
  } else {
    PutBack(*soldier);
    // A drop over his own land is a change of mind and needs no explanation. Any other land, or
    // none, does.
    isInVain = curDragEnterLand != soldier->GetPlaceholderLand();
  }
  // The drag is wiped before the guides are told, so that whatever they start finds no trace of
  // it. The land is kept aside for the message below.
  _synthesisState = _exchangeState = false;
  curDragEnterPlayerSoldier = nullptr;
  NpcLand* land = std::exchange(curDragEnterLand, nullptr);
  TheIsland().TellGuides(&PlayerGuide::OnSoldierDropped);
  if (isInVain && !TheIsland().mapNewGuideCtrl->IsGuiding()) SCommonUtils::Refuse(WhyNotThere(land));
  // It has missed its turn while it was in the player's hand.
  if (soldier) soldier->AutoAttackSoon();
  return true;
}

// As if he had been put down at home.
void SynthesisController::LetGo() {
  // Without flags the drop takes the way home, and with his own land entered as the target it does
  // not count as in vain, so no message appears. With an empty hand the call below does nothing.
  _synthesisState = _exchangeState = false;
  if (curDragPlayerSoldier) curDragEnterLand = curDragPlayerSoldier->GetPlaceholderLand();
  TryEndDragSoldier(-1, {});
}

void SynthesisController::PutBack(PlayerSoldier& soldier) {
  soldier.PlaySynthesisFialdAnim();
  NpcLand* home = soldier.GetPlaceholderLand();
  // Without a land he stays where the finger left him.
  if (!home) return;
  soldier.MoveModel(home->Center());
  soldier.RefreshBarPos();
  _mapFangZhiDustEffect.ShowEffect(home->Center());
}

// Every return of false comes before the first change, so the caller can still put the dragged
// soldier back whole.
bool SynthesisController::Synthesis(PlayerSoldier& dragged) {
  PlayerSoldier* target = curDragEnterPlayerSoldier;
  // The target may have marched off, or been hurt, since the finger came over it.
  if (!target || !CanMerge(dragged, *target)) return false;
  // Both lands are fetched now, because TakeFromIsland clears the one of the dragged soldier.
  NpcLand* freedLand = dragged.GetPlaceholderLand();
  NpcLand* targetLand = target->GetPlaceholderLand();
  if (!freedLand || !targetLand) return false;

  const int32_t level = dragged.soldierInfo->meta->level + 1;
  // With a mergeLevel of 5, two of level 4 become one of level 5, while two of level 5 would make
  // 6 and are refused.
  if (level > SGameConfig::mergeLevel) {
    SCommonUtils::Refuse("tipsMerge001");
    return false;
  }
  // Drawn before anybody is taken away: when the draw finds nothing, no soldier is lost.
  const MetaDemo_Soldier* next = Draw(level, dragged.soldierInfo->meta->type);
  if (!next) return false;

  TakeFromIsland(dragged, *freedLand);
  const MetaDemo_Soldier& row = *next;
  // Read before the new row replaces the old one. A target that rises from 120 to 300 shows a gain
  // of 180; the power of the soldier who was merged into him is not set against it.
  const int64_t oldPower = target->Power();
  target->UpdateSoldierMeta(row);
  target->UpdateModel(row.Asset());
  TheIsland().actorCtrl->CalcTotalPower();

  _mapSoldierComposeEffect.ShowEffect(targetLand->Center());
  ShowRise(*target, row.power - oldPower);
  SaveUtils::UpdateSoldierBySynthesis(target->Record(), freedLand->index);
  BILog::UserClick("SynthesisController.Synthesis", "", "",
                   {"id=" + Engine::ToText(row.id), "level=" + Engine::ToText(row.level)});
  // The insertion succeeds for a row that was not known yet, which makes this both the test and
  // the note for next time. Rows entered through AddSoldierMetaId count as known.
  if (!soldierSynthesisList.insert(row.id).second) {
    SCommonUtils::PlaySound(SAudioConst::SoldierMergeLevelUp);
  } else {  // with a fanfare of its own
    SGameConfig::isFirstMergeSoldier = false;
    ScreenTurns::Open(PanelID::FirstSynthesisPanel, Ref<PlayerSoldier>(target));
  }
  // What a guide says to it comes after the soldier has been looked at.
  TheIsland().TellGuides(&PlayerGuide::OnSoldiersMerged);
  return true;
}

void SynthesisController::Exchange(PlayerSoldier& soldier) {
  NpcLand* land = curDragEnterLand;
  PlayerSoldier* other = land ? land->ownerSoldier.Get() : nullptr;
  // Who stood there may have marched off meanwhile.
  if (!land || !land->LandData() || (other && !other->CheckIsStandState())) return PutBack(soldier);
  // Told before the places change; a pair that could not merge still changes places.
  TellWhyNotMerged(soldier, other);
  TheIsland().actorCtrl->PutOnLand(soldier, *land);
  _mapFangZhiDustEffect.ShowEffect(land->Center());
  soldier.PlaySynthesisFialdAnim();
}

bool SynthesisController::PutPairOnLands(PlayerSoldier* first, PlayerSoldier* second, NpcLand& firstLand,
                                         NpcLand& secondLand) {
  // Both lands are checked before either soldier moves, so false leaves everything as it was.
  // Neither soldier may be null. Who gets which land is open: if the second already stands on the
  // first land, the two swap roles and he is put where he is.
  if (!firstLand.LandData() || !secondLand.LandData()) return false;
  // Who stands there already stays.
  if (firstLand.ownerSoldier == second || secondLand.ownerSoldier == first) std::swap(first, second);
  TheIsland().actorCtrl->PutOnLand(*first, firstLand);
  TheIsland().actorCtrl->PutOnLand(*second, secondLand);
  return true;
}

}  // namespace HotFix_Project::VQD
