/*
 * Turns the player's state into view models of soldiers, healthy and wounded, and adds up their
 * numbers and power. InCity and Wounded read the state, ForEach walks its records, and List makes
 * a new view model from each. Two calls therefore give different objects with different ids, and a
 * countdown runs only on the one it was started on. The end of the file maps categories and
 * properties to sprites and text keys.
 */
#include "features/armies/SoldierGameData.h"

#include <limits>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/HeroTables.h"
#include "config/SoldierWork.h"
#include "engine/base/Global.h"
#include "features/buildings/BuildingGameData.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"

namespace HotFix_Project {

using Game::Meta::MetaSoldier;
using namespace Game::Protocols;

namespace {

constinit Engine::Global<int64_t> made;  // view models so far

auto InCity() { return StateValue(&MPlayerData::soldierModule, &MSoldierModuleData::soldierMap); }
auto Wounded() { return StateValue(&MPlayerData::soldierModule, &MSoldierModuleData::woundedSoldierMap); }

// Calls for every kind of which the map holds a record.
template <class Map, class Call>
void ForEach(const std::shared_ptr<Map>& map, Call call) {
  // Without a map nothing is called, so lists come out empty and sums 0.
  if (!map) return;
  for (const auto& [id, soldier] : map->datas)
    if (soldier) call(soldier->soldierId.value_or(0), soldier->count.value_or(0));
}

template <class ViewModel, class Map>
std::vector<std::shared_ptr<ViewModel>> List(const std::shared_ptr<Map>& map) {
  std::vector<std::shared_ptr<ViewModel>> list;
  ForEach(map, [&](int32_t id, int32_t count) { list.push_back(std::make_shared<ViewModel>(id, count)); });
  return list;
}

int64_t Sum(const auto& soldiers) {
  int64_t sum = 0;
  for (const auto& soldier : soldiers) sum += soldier->count;
  return sum;
}

double Property(int32_t id) { return GameData::Instance().PropertyData->GetSpecificPlayerData(id); }

}  // namespace

// A number of soldiers

SoldierViewModel::SoldierViewModel(int32_t id, int32_t count) : meta(MetaSoldier::Get(id)), count(count) {
  if (meta) power = static_cast<float>(meta->power);
}

// Counts down from the largest int64: the first view model gets 9223372036854775807, the next one
// less. The wounded draw from the same counter.
int64_t SoldierViewModel::NewUniqueID() { return std::numeric_limits<int64_t>::max() - (*made)++; }

bool SoldierViewModel::CanTrained() const {
  return meta && GameData::Instance().BuildingData->PlayerMainBuildingLevel() >= meta->buildingLvLimit;
}

int32_t SoldierViewModel::CanTrainNum() const {
  return meta ? Game::Meta::TrainedAtOnce(*meta, Property) : 0;
}

void SoldierViewModel::startCounting() {
  // A second call replaces the running timer, so that one timer at a time lowers trainRemainTime.
  _handle.Cancel();
  _handle = Engine::CallEvery(this, 1, 1, Engine::forever, {this, &SoldierViewModel::Counting});
}

void SoldierViewModel::Counting() {
  // From 3 the calls leave 2, 1 and 0, and the third ends it. From 0 the first call already ends
  // it, at -1, so trainRemainTime must be set before the first tick.
  trainRemainTime--;
  Debug::Log("remain time:{0}", trainRemainTime);
  if (trainRemainTime > 0) return;
  // Cancelled before the event goes out, so a listener that calls startCounting again keeps its
  // new timer.
  _handle.Cancel();
  GameFrame::DispatchEvent(ME_MainUI_TrainQueueFinish{.uniqueId = uniqueID});
}

// The wounded

int32_t TreatmentCardViewModel::CanHeal() const {
  return meta ? Game::Meta::HealedAtOnce(*meta, Property) : 0;
}
int64_t TreatmentCardViewModel::HealCost() const {
  return meta ? Game::Meta::HealingPrice(*meta, Property) : 0;
}

// All soldiers

std::shared_ptr<MSoldierData> SoldierGameData::GetSoldierDataByID(int32_t id) const {
  const auto soldiers = InCity();
  if (!soldiers) return nullptr;
  // Compares the record's own soldierId, not the map's key; a record without one matches no id,
  // not even 0. The caller gets the shared record, not a copy of it.
  for (const auto& [key, soldier] : soldiers->datas)
    if (soldier && soldier->soldierId == id) return soldier;
  return nullptr;
}

std::vector<SoldierViewModelPtr> SoldierGameData::GetAllSoldier() const {
  return List<SoldierViewModel>(InCity());
}

std::vector<SoldierViewModelPtr> SoldierGameData::GetSoldierListByType(int32_t type) const {
  auto list = GetAllSoldier();
  // GetAllSoldier keeps kinds that the table lacks; here they go, as they have no type to compare.
  std::erase_if(list, [type](const auto& soldier) { return !soldier->meta || soldier->meta->type != type; });
  return list;
}

std::vector<TreatmentCardViewModelPtr> SoldierGameData::GetAllWoundSoldier() const {
  return List<TreatmentCardViewModel>(Wounded());
}

int64_t SoldierGameData::GetAllSoldierCount() const { return Sum(GetAllSoldier()); }
int64_t SoldierGameData::GetAllWoundSoldierCount() const { return Sum(GetAllWoundSoldier()); }

int64_t SoldierGameData::PowerOf(int32_t kind, int32_t count) {
  const MetaSoldier* row = MetaSoldier::Get(kind);
  // Widened before the product: 50000 soldiers of power 50000 make 2500000000, more than an int32
  // holds.
  return row ? int64_t{row->power} * count : 0;
}

int64_t SoldierGameData::GetSoldierPower() const {
  int64_t sum = 0;
  ForEach(InCity(), [&](int32_t id, int32_t count) { sum += PowerOf(id, count); });
  return sum;
}

std::vector<SoldierViewModelPtr> MetaSoldierExtend::GetSoliderViewModelsByLevel(int32_t level) {
  std::vector<SoldierViewModelPtr> list;
  for (const MetaSoldier& kind : MetaSoldier::GetAll())
    if (kind.level == level) list.push_back(std::make_shared<SoldierViewModel>(kind.id));
  return list;
}

// Looks

namespace {

struct SoldierLook {
  const char *name, *icon, *head, *typeIcon, *texture;
};
constexpr SoldierLook infantry{"heroBtn002", "xj_icon_1", "soilder_common_head_1", "soilder_common_icon_8",
                               "Res/UITexture/Soldier/soldier_infantry_model_RGB.png"};
// The sprite's number does not follow the category's: Cavalry is 2 but has xj_icon_3, Archer is 3
// but has xj_icon_2.
constexpr SoldierLook cavalry{"heroBtn005", "xj_icon_3", "soilder_common_head_3", "soilder_common_icon_9",
                              "Res/UITexture/Soldier/soldier_cavalry_model_RGB.png"};
constexpr SoldierLook archer{"heroBtn003", "xj_icon_2", "soilder_common_head_2", "soilder_common_icon_10",
                             "Res/UITexture/Soldier/solldier_archer_model_RGB.png"};

const SoldierLook& LookOf(SoldierCategory category) {
  // Invalid and Instrument have no look of their own and fall to infantry.
  return category == SoldierCategory::Cavalry  ? cavalry
         : category == SoldierCategory::Archer ? archer
                                               : infantry;
}

}  // namespace

const char* SoldierUtils::GetCategoryName(SoldierCategory category) {
  // LookOf would answer infantry for categories outside 1 to 3, so they are caught here and get an
  // empty key.
  bool hasName = category >= SoldierCategory::Infantry && category <= SoldierCategory::Archer;
  return hasName ? LookOf(category).name : "";
}
const char* SoldierUtils::GetSoldierIconNew(SoldierCategory category) { return LookOf(category).icon; }
const char* SoldierUtils::GetSoldierTypeIcon(SoldierCategory category) { return LookOf(category).head; }
const char* SoldierUtils::GetSoldierTypeIconNew(SoldierCategory category) {
  return LookOf(category).typeIcon;
}
const char* SoldierUtils::GetSoldierTextuer(SoldierCategory category) { return LookOf(category).texture; }

const char* SoldierUtils::GetSoldierPropetyIcon(SoldierPropertyType property) {
  constexpr const char* icons[] = {"xl_icon_sm", "xl_icon_sd", "xl_icon_fy",
                                   "xl_icon_gj", "xl_icon_fz", "xl_icon_cp"};
  // A negative value turns into a huge size_t, so the one comparison catches both ends. The icons
  // stand in the order of SoldierPropertyType, from HP at 0 to Power at 5.
  auto place = static_cast<size_t>(property);
  return place < std::size(icons) ? icons[place] : "";
}

}  // namespace HotFix_Project
