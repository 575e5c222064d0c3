/*
 * Keeps a list of the player's own armies, built from the player's state, and two maps of marches,
 * one for his armies and one for everybody else's. The list and the marches are linked only by the
 * army's id: an army can be in the list without a march, and removing it takes its march along.
 * Messages about what comes into view or leaves it change only the marches. Strength is calculated
 * anew at each call from the hero, the player's properties and the soldier table, and nothing of
 * it is stored here.
 */
#include "features/armies/ArmyGameData.h"

#include <algorithm>

#include "Code/Framework/core/GameConfig.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroGameData.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"
#include "schema/messages/map.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using ArmyConfig::ArmyWorkState;

namespace {

auto ArmyMap() { return StateValue(&MPlayerData::armyModule, &MArmyModuleData::armyMap); }

// An army without an id counts as having an empty one, so an empty armyId is refused first;
// otherwise it would match such an army.
bool Is(const ArmyViewModel& army, const std::string& armyId) {
  return !armyId.empty() && army.ArmyData->id.value_or("") == armyId;
}
// A missing state is taken as 0, so an army that reports none is treated as being at home.
bool IsIn(const ArmyViewModel& army, ArmyWorkState state) {
  return army.ArmyData->state.value_or(0) == static_cast<int32_t>(state);
}

}  // namespace

ArmyGameData& Armies() { return *GameData::Instance().ArmyData; }

// The player's own

void ArmyGameData::InitArmyVM() {
  // Cleared before the state is read: if the state has no armies, the list ends up empty and not
  // outdated.
  _armyViewModelList.clear();
  if (const auto armies = ArmyMap())
    for (const auto& [id, army] : armies->datas) AddArmyData(army);
}

void ArmyGameData::AddArmyData(std::shared_ptr<MArmyData> army) {
  // The view model shares the army's data and doesn't copy it, so changes made to that object show
  // here at once. arrivesAt starts at 0.
  if (army) _armyViewModelList.push_back(std::make_shared<ArmyViewModel>(ArmyViewModel{std::move(army)}));
}

void ArmyGameData::RemoveArmyData(const std::string& armyId) {
  _mapSelfArmyDic.Remove(armyId);
  auto found = std::ranges::find_if(_armyViewModelList, [&](const auto& army) { return Is(*army, armyId); });
  if (found != _armyViewModelList.end()) _armyViewModelList.erase(found);
}

ArmyViewModelPtr ArmyGameData::GetFirstArmyVM() const {
  return _armyViewModelList.empty() ? nullptr : _armyViewModelList[0];
}

ArmyViewModelPtr ArmyGameData::GetSelfArmyVM(const std::string& armyId) const {
  for (const ArmyViewModelPtr& army : _armyViewModelList)
    if (Is(*army, armyId)) return army;
  return nullptr;
}

std::shared_ptr<MArmyData> ArmyGameData::GetSelfArmyData(const std::string& armyId) const {
  // Reads the player's state and not the list above, so the answer doesn't depend on whether the
  // list has been brought up to date.
  const auto armies = ArmyMap();
  const auto* army = armies ? armies->datas.Find(armyId) : nullptr;
  return army ? *army : nullptr;
}

std::vector<ArmyViewModelPtr> ArmyGameData::GetSelfArmyStateList(ArmyWorkState state) const {
  std::vector<ArmyViewModelPtr> list;
  std::ranges::copy_if(_armyViewModelList, std::back_inserter(list),
                       [state](const auto& army) { return IsIn(*army, state); });
  return list;
}

std::vector<ArmyViewModelPtr> ArmyGameData::GetSelfArmyCanGoList() const {
  std::vector<ArmyViewModelPtr> list;
  std::ranges::copy_if(_armyViewModelList, std::back_inserter(list), [](const auto& army) {
    return IsIn(*army, ArmyWorkState::NONE) || IsIn(*army, ArmyWorkState::CAMPING);
  });
  return list;
}

std::vector<std::string> ArmyGameData::GetSelfArmyHeroList() const {
  std::vector<std::string> heroes;
  for (const ArmyViewModelPtr& army : _armyViewModelList)
    if (army->ArmyData->heroId && !army->ArmyData->heroId->empty()) heroes.push_back(*army->ArmyData->heroId);
  return heroes;
}

int64_t ArmyGameData::CountSoldiers(const ArmyViewModelPtr& army) {
  int64_t count = 0;
  if (army && army->ArmyData->soldiers)
    for (const auto& [kind, number] : army->ArmyData->soldiers->datas) count += number;
  return count;
}

ArmyGameData::Soldiers ArmyGameData::GetSoldiersUnder(const HeroViewModel& leader,
                                                      const ArmyViewModel& army) {
  Soldiers soldiers;
  const auto* meta = leader.Meta();
  if (!army.ArmyData->soldiers || !meta) return soldiers;
  int32_t room = HeroGameData::GetHeroSoldierMax(leader);
  for (const auto& [id, count] : army.ArmyData->soldiers->datas) {
    const auto* kind = Game::Meta::MetaSoldier::Get(id);
    // Kinds of another type than the leader's are passed over and use up no room. With room for
    // 100 and 70 and 50 men of fitting kinds, the first gives 70 and the second 30; room is then 0
    // and all later kinds are left out. The order of the kinds thus decides who stays.
    if (!kind || kind->type != meta->type || room < 1) continue;
    soldiers.Set(id, std::min(count, room));
    room -= std::min(count, room);
  }
  return soldiers;
}

void ArmyGameData::UpdateArmyRemainTime(const std::string& armyId, int32_t time) {
  // 90 seconds become the server's time plus 90000 milliseconds. The widening comes before the
  // multiplication, since a 32-bit product would overflow from about 2.1 million seconds on.
  for (const ArmyViewModelPtr& army : _armyViewModelList)
    if (Is(*army, armyId)) army->arrivesAt = TheGameConfig().ServerTime() + int64_t{time} * 1000;
}

// Marches on the map

ArmyDetailVOPtr ArmyGameData::GetMapArmyInfo(const std::string& armyId) const {
  ArmyDetailVOPtr own = GetSelfMapArmyInfo(armyId);
  return own ? own : GetOtherMapArmyInfo(armyId);
}

ArmyDetailVOPtr ArmyGameData::CreateSelfMapArmyInfo(const std::string& armyId) {
  if (armyId.empty()) return nullptr;
  // A reference to the entry itself, which is created empty if the id is new; assigning to march
  // below therefore stores it in the map. The new march has only its id until MapArmyEnterEyeshot
  // brings the army's data.
  ArmyDetailVOPtr& march = _mapSelfArmyDic[armyId];
  if (!march) {
    march = std::make_shared<ArmyDetailVO>();
    march->UpdateArmyInfo(armyId, nullptr, true);
  }
  return march;
}

void ArmyGameData::MapArmyEnterEyeshot(const GcSceneArmyEnterEyeshot& msg) {
  if (!msg.army) return;
  std::string armyId = msg.army->id.value_or("");
  bool isOwn = msg.army->ownerId == StateValue(&MPlayerData::id);
  ArmyDetailVOPtr& march = (isOwn ? _mapSelfArmyDic : _mapOtherArmyDic)[armyId];
  // A march that is already known is updated in place, so whoever holds its pointer sees the new
  // data.
  if (!march) march = std::make_shared<ArmyDetailVO>();
  march->UpdateArmyInfo(armyId, msg.army, isOwn);
}

// Who has come home is no longer on the march, however far his figure had come.
void ArmyGameData::MapArmyLeaveEyeshot(const GcLeaveEyeshot& msg) {
  _mapOtherArmyDic.Remove(msg.id);
  if (ArmyDetailVOPtr own = GetSelfMapArmyInfo(msg.id)) own->StopMove();
}

// Strength

int64_t ArmyGameData::CalculateFightNum(const ArmyViewModel& armyVM, const Soldiers& selectSoldierDic) const {
  const auto& own = armyVM.ArmyData->soldiers;
  // An army without any record of soldiers has strength 0, whatever has been chosen. The chosen
  // ones count only when the record exists and is empty.
  if (!own) return 0;
  return CalculateFightNumByHeroAndSoldier(armyVM.ArmyData->heroId.value_or(""),
                                           own->datas.Empty() ? selectSoldierDic : own->datas);
}

int64_t ArmyGameData::CalculateFightNumByHeroAndSoldier(const std::string& heroId,
                                                        const Soldiers& soldiers) const {
  HeroViewModelPtr hero = GameData::Instance().HeroData->GetHeroById(heroId);
  const PropertyGameData& player = *GameData::Instance().PropertyData;
  // What the player, the hero and the hero's attribute add to a figure of each soldier.
  auto factor = [&](int32_t playerProperty, int32_t heroProperty, int32_t heroAttribute) {
    double ofHero = hero ? hero->GetHeroProp(heroProperty) : 0;
    double ofAttribute = hero ? hero->GetHeroProp(heroAttribute) / 10000 : 0;
    return (1 + player.GetSpecificPlayerData(playerProperty) + ofHero) + ofAttribute;
  };
  double attack = factor(10060, 30100, 20002), defence = factor(10061, 30101, 20001);
  double speed = factor(10062, 30102, 20003), health = factor(10063, 30103, 20004);
  // Only attack and defence are divided again, each by its own property: 0.25 gives a divisor of
  // 1.25. Speed and health go in undivided.
  double attackDivisor = 1 + player.GetSpecificPlayerData(19995);
  double defenceDivisor = 1 + player.GetSpecificPlayerData(19996);

  double sum = 0;
  for (const auto& [id, count] : soldiers) {
    const auto* soldier = Game::Meta::MetaSoldier::Get(id);
    if (!soldier) continue;
    // With all factors and divisors at 1, ten soldiers with atk 5, def 4, spd 3 and hp 20 add 10 *
    // 32 = 320. The sum stays a double until the end, so the fractions of several kinds add up
    // before it becomes a whole number.
    sum += count * ((attack * soldier->atk / attackDivisor + defence * soldier->def / defenceDivisor) +
                    speed * soldier->spd + health * soldier->hp);
  }
  return Engine::SaturateToInt64(sum);
}

}  // namespace HotFix_Project
