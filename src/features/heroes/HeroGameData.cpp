/*
 * Answers questions about the player's heroes from the synchronized player data and the
 * configuration tables. It keeps no copy of the heroes: lookups and lists start at HeroMap and
 * build fresh view models, which the functions for stars, levels and figures then take as input.
 * Heroes without a table row, and a map that has not arrived yet, mostly lead to null, zero or an
 * empty list. The table MetaLevel is read with different keys, by quality less one for the costs
 * of stars and by star for the highest level, so its row number has no single meaning.
 */
#include "features/heroes/HeroGameData.h"

#include <algorithm>
#include <cmath>

#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "config/SettingTables.h"
#include "config/StoryTables.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/officials/OfficialGameData.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"

namespace HotFix_Project {

using namespace Game::Meta;
using Game::Protocols::MHeroData;

namespace {

// Properties of heroes and of the player, by their ids.
constexpr int32_t command = 20000, stamina = 20003;
// Sums of doubles can differ in their last digits with the order of the terms, so another order
// could change a rounded power.
constexpr int32_t attributes[] = {20001, 20002, 20004, 20003, 20005};  // in the order in which they are added
constexpr int32_t soldiersOfHero = 31004, soldiersOfPlayer = 10043, strengthOfHero = 11004;

// Gives nothing while the player data has no hero map; whoever calls it must test the result
// before reading datas.
auto HeroMap() {
  return StateValue(&Game::Protocols::MPlayerData::heroModule, &Game::Protocols::MHeroModuleData::heroMap);
}

OfficialGameData::PostsOfHeroes HeroesWithOffice() {
  return GameData::Instance().OfficialData->GetAppointedHeros(false);
}

}  // namespace

HeroGameData& Heroes() { return *GameData::Instance().HeroData; }

// A hero

HeroViewModel::HeroViewModel(const MHeroData& hero)
    : Id(hero.id.value_or("")),
      MetaID(hero.metaId.value_or(0)),
      Level(hero.level.value_or(0)),
      Star(hero.star.value_or(0)),
      LevelExp(hero.levelExp.value_or(0)),
      StarExp(hero.starExp.value_or(0)),
      BaseCommand(hero.baseCommand.value_or(0)),
      BaseStrength(hero.baseStrength.value_or(0)),
      BaseWisdom(hero.baseWisdom.value_or(0)),
      BaseStamina(hero.baseStamina.value_or(0)),
      BasePhysique(hero.basePhysique.value_or(0)),
      BaseCharm(hero.baseCharm.value_or(0)),
      DefaultSkill(hero.defaultSkill ? hero.defaultSkill->id.value_or(0) : 0),
      DefaultModel(hero.defaultModel.value_or(0)),
      SkillList(hero.skillList),
      PropData(hero.propData ? hero.propData->propMap : nullptr),
      EquipData(hero.equipMap) {}

// A hero known only from the tables. He gets neither an id nor properties of his own, and his
// power comes ready as fightPower instead of being computed by GetAtk.
HeroViewModel::HeroViewModel(const MetaHero& meta, int32_t fightPower, int32_t level, int32_t star)
    : MetaID(meta.id), Level(level), Star(star), FightPower(fightPower) {}

const MetaHero* HeroViewModel::Meta() const { return MetaHero::Get(MetaID); }

// Never below 2, also for a hero without a table row. GetHeroExp relies on this when it subtracts
// 2 to get a place in starValue.
int32_t HeroViewModel::Quality() const {
  constexpr int32_t green = 2;
  return Meta() ? std::max(Meta()->quality, green) : green;
}

// A property that was not sent counts as 0, so the sums below need no tests.
double HeroViewModel::GetHeroProp(int32_t type) const {
  const double* value = PropData ? PropData->datas.Find(type) : nullptr;
  return value ? *value : 0;
}

// Puts heroes without an office first, since false sorts before true. The minus signs turn the
// other keys round: quality 4 gives -4 and comes before quality 3, then the higher level and the
// higher MetaID decide.
bool HeroViewModelOfficialComparer::operator()(const HeroViewModelPtr& first,
                                               const HeroViewModelPtr& second) const {
  auto rank = [](const HeroViewModel& hero) {
    return std::tuple(hero.IsAppointed, -hero.Quality(), -hero.Level, -hero.MetaID);
  };
  return rank(*first) < rank(*second);
}

// Who there is

std::shared_ptr<MHeroData> HeroGameData::GetHeroDataById(const std::string& id) const {
  const auto heroes = HeroMap();
  // Two things can be null here: the entry, when the id is unknown, and the pointer inside it.
  // Both come out as null.
  const auto* hero = heroes ? heroes->datas.Find(id) : nullptr;
  return hero ? *hero : nullptr;
}

// Makes a new object at each call, so the same hero asked for twice must be compared by Id and not
// by pointer.
HeroViewModelPtr HeroGameData::GetHeroById(const std::string& id) const {
  auto hero = GetHeroDataById(id);
  return hero ? std::make_shared<HeroViewModel>(*hero) : nullptr;
}

const MetaHero* HeroGameData::GetMetaHeroByID(const std::string& id) const {
  auto hero = GetHeroById(id);
  return hero ? hero->Meta() : nullptr;
}

// 0 stands for no office.
int32_t HeroGameData::OfficeOf(const std::string& id) {
  const auto offices = HeroesWithOffice();
  auto found = offices.find(id);
  return found == offices.end() ? 0 : found->second;
}

int32_t HeroGameData::GetSelfHeroCount() const {
  const auto heroes = HeroMap();
  return heroes ? static_cast<int32_t>(heroes->datas.Count()) : 0;
}

std::vector<HeroViewModelPtr> HeroGameData::GetHeroList() const {
  std::vector<HeroViewModelPtr> list;
  if (const auto heroes = HeroMap())
    for (const auto& [id, hero] : heroes->datas)
      if (hero) list.push_back(std::make_shared<HeroViewModel>(*hero));
  return list;
}

std::vector<HeroViewModelPtr> HeroGameData::GetOtherHeroListById(const std::string& id) const {
  auto list = GetHeroList();
  std::erase_if(list, [&](const auto& hero) { return hero->Id == id; });
  return list;
}

// The default order keeps every hero. Any other filter stands one above the type that it lets
// through: value 3 keeps type 2. A hero without a table row counts as type 0.
std::vector<HeroViewModelPtr> HeroGameData::GetHeroListInOrder(HeroOrder filter) const {
  // The generated comparison goes through the members from top to bottom, so their order is the
  // order of the sorting.
  struct Rank {
    bool hasOffice;
    int64_t attack;
    int32_t metaId;
    auto operator<=>(const Rank&) const = default;
  };
  const auto appointed = HeroesWithOffice();
  std::vector<std::pair<Rank, HeroViewModelPtr>> ranked;
  for (HeroViewModelPtr& hero : GetHeroList()) {
    int32_t type = hero->Meta() ? hero->Meta()->type : 0;
    if (filter != HeroOrder::Default && type != static_cast<int32_t>(filter) - 1) continue;
    // Built before the hero is moved away in the next line. It also means that the power is
    // computed once for each hero and not at each comparison.
    Rank rank{appointed.contains(hero->Id), GetAtk(*hero), hero->MetaID};
    ranked.emplace_back(rank, std::move(hero));
  }
  // Greatest first: those in office, then the strongest, then the higher metaId. This puts office
  // holders at the front, the opposite of the comparer above. Equal ranks keep their order from
  // the map.
  std::ranges::stable_sort(ranked, std::greater(), [](const auto& entry) { return entry.first; });
  std::vector<HeroViewModelPtr> list;
  for (auto& [rank, hero] : ranked) list.push_back(std::move(hero));
  return list;
}

// The next star

std::vector<HeroViewModelPtr> HeroGameData::GetCanEatHeroById(const std::string& id) const {
  auto chosen = GetHeroById(id);
  if (!chosen) return {};
  const auto appointed = HeroesWithOffice();
  auto list = GetOtherHeroListById(id);
  // Neither a hero of higher quality than the chosen one nor one who holds an office may be used
  // up; the chosen one himself is already out of the list.
  std::erase_if(list, [&](const auto& hero) {
    return hero->Quality() > chosen->Quality() || appointed.contains(hero->Id);
  });
  return list;
}

// What a hero is worth when he is used up for stars: his open experience, the cost of the stars
// that he has climbed, and a base value. With quality 3, star 3, 5 open points, steps of 10 and 20
// and a base of 50 that is 85, or 170 for a hero of the same quality.
int64_t HeroGameData::GetHeroExp(const HeroViewModel& eaten, int32_t quality) const {
  int32_t own = eaten.Quality();
  int64_t sum = eaten.StarExp;
  const MetaLevel* level = MetaLevel::Get(own - 1);
  // Without the row there is no cost to add up, so this throws instead of giving a sum that is too
  // small.
  if (!level) throw std::runtime_error("There are no stars for heroes of quality " + Engine::ToText(own));
  for (int32_t star = 1; star < eaten.Star; star++) sum += level->heroStarExp.at(star - 1);
  sum += MetaSetting::Inst()->starValue.at(own - 2);
  return own == quality ? sum * 2 : sum;
}

int64_t HeroGameData::GetAllEatHeroExp(const HeroViewModel& hero) const {
  int64_t sum = hero.StarExp;
  // An id whose hero is gone adds nothing. The sum starts with the hero's own open experience.
  for (const std::string& id : SelectRankHeroList)
    if (auto eaten = GetHeroById(id)) sum += GetHeroExp(*eaten, hero.Quality());
  return sum;
}

// One more than there are steps, as the first star costs nothing: 4 steps make 5 stars. Without a
// row the present stars count as the most, so he cannot rise.
int32_t HeroGameData::MostStars(const HeroViewModel& hero) {
  const MetaLevel* level = MetaLevel::Get(hero.Quality() - 1);
  return level ? static_cast<int32_t>(level->heroStarExp.size()) + 1 : hero.Star;
}

// Without a row for his stars the present level is the highest, and he cannot learn further.
int32_t HeroGameData::HighestLevel(const HeroViewModel& hero) {
  const MetaLevel* row = MetaLevel::Get(hero.Star);
  return row ? row->heroStarLevel : hero.Level;
}

// Spends the experience step by step. From star 1 with 35 points and steps of 10, 20 and 40, it
// pays 10 and 20 and stops at star 3 with 5 points of 40. Points that match a step exactly pay for
// it.
HeroStars HeroGameData::GetStars(const HeroViewModel& hero, int64_t experience) {
  // At least 1, because the steps are read at count - 1.
  HeroStars stars{std::max(hero.Star, 1), experience};
  const MetaLevel* level = MetaLevel::Get(hero.Quality() - 1);
  if (!level) return stars;
  for (; stars.count <= std::ssize(level->heroStarExp); stars.count++) {
    stars.need = level->heroStarExp[stars.count - 1];
    if (stars.experience < stars.need) return stars;
    stars.experience -= stars.need;
  }
  // All steps are paid: only the count is returned, and what experience is left over is dropped.
  return {stars.count};
}

// In person

HeroGameData::Figure HeroGameData::GetHeroModelByID(const std::string& id, Engine::Object& parent) const {
  auto hero = GetHeroById(id);
  if (!hero) return nullptr;
  const MetaHeroModel* model = MetaHeroModel::Get(hero->DefaultModel);
  if (model) return std::make_shared<HeroAvaterComponent>(*model, parent);
  Debug::LogError("not find MetaHeroModel  heroViewModel.DefaultModel by={0}", hero->DefaultModel);
  return nullptr;
}

HeroGameData::Figure HeroGameData::GetHeroModelByModelID(int32_t id, Engine::Object& parent) const {
  // An id of 0 returns quietly, while any other id without a model is logged as an error.
  if (id == 0) return nullptr;
  if (const MetaHeroModel* model = MetaHeroModel::Get(id))
    return std::make_shared<HeroAvaterComponent>(*model, parent);
  Debug::LogError("拿不到ID为：{0}的模型", id);
  return nullptr;
}

HeroGameData::Figure HeroGameData::GetHeroModelOnGuideDiaLogPanel(const MetaStoryDialogueRole& speaker,
                                                                  Engine::Object& parent) const {
  const MetaHeroModel* model = MetaHeroModel::Get(speaker.talkAsset);
  return model ? std::make_shared<HeroAvaterComponent>(*model, parent) : nullptr;
}

// Figures

int64_t HeroGameData::GetAtk(const HeroViewModel& hero) {
  double others = 0;
  for (int32_t attribute : attributes) others += hero.GetHeroProp(attribute);
  double sum = hero.GetHeroProp(command) + others * MetaSetting::Inst()->heroScoreRatio1;
  // Goes through float, which cannot hold every whole number above 16777216, so very large powers
  // lose their last digits. Halves go to the even number: 202.5 becomes 202.
  return Engine::SaturateToInt64(Engine::RoundHalfToEven(static_cast<float>(sum)));
}

// Adds the rounded powers, so the total agrees with the single figures that GetAtk gives.
int64_t HeroGameData::GetTotalAtk() const {
  int64_t sum = 0;
  for (const HeroViewModelPtr& hero : GetHeroList()) sum += GetAtk(*hero);
  return sum;
}

int32_t HeroGameData::GetHeroSoldierMax(const HeroViewModel& hero) {
  double ofPlayer = GameData::Instance().PropertyData->GetSpecificPlayerData(soldiersOfPlayer);
  double sum = hero.GetHeroProp(soldiersOfHero) +
               (ofPlayer + hero.GetHeroProp(command) * MetaSetting::Inst()->commandRatio);
  // Rounded down, unlike the power: 170.9 makes 170 soldiers.
  return Engine::SaturateToInt32(std::floor(static_cast<float>(sum)));
}

std::string HeroGameData::GetHeroPhy(const HeroViewModel& hero) {
  double sum =
      hero.GetHeroProp(strengthOfHero) + hero.GetHeroProp(stamina) * MetaSetting::Inst()->staminaToEnergy;
  return Engine::ToText(Engine::SaturateToInt64(Engine::RoundHalfToEven(static_cast<float>(sum))));
}

// Grows with the stars: with b 10, c 50 and 3 stars the most is 80. The index is a place in
// heroValueShow, and one beyond its end throws.
float HeroGameData::GetDetailMax(const HeroViewModel& hero, size_t index) {
  const auto& bar = MetaSetting::Inst()->heroValueShow.at(index);
  return static_cast<float>(bar.b * hero.Star + bar.c);
}

}  // namespace HotFix_Project
