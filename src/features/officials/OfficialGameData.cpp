/*
 * Answers who holds which post by reading the player's state afresh at each call, so that no copy
 * of the posts can grow stale here. The lookups start from GetOfficialDic and turn its null,
 * before there is a state, into an empty answer. The levy works the other way: UpdateCollectionRes
 * stores the server's figures with the time, and CollectionRes reckons on from them. A view model
 * copies one post's values when it is built, so it must be built again to show a change.
 */
#include "features/officials/OfficialGameData.h"

#include <algorithm>
#include <cmath>

#include "config/CityTables.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/resources/PropertyGameData.h"
#include "model/GameData.h"
#include "model/StateValue.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using enum CommonOfficial::OfficialFunctionType;

namespace {

// Posts 1, 2, 91 to 94 and 99 give true; 3, 4 and 5, which work in the hall, give false, and so
// does a number that the enum doesn't know.
bool IsExtension(int32_t post) {
  auto kind = static_cast<CommonOfficial::OfficialFunctionType>(post);
  return kind == Build || kind == Recruit || kind == Expedition ||
         (kind >= Expedition91 && kind <= Expedition94);
}

// Of a hero with two posts the first one counts.
template <class Condition>
OfficialGameData::PostsOfHeroes HeroesWhere(const OfficialGameData::Posts* posts, Condition condition) {
  OfficialGameData::PostsOfHeroes heroes;
  if (!posts) return heroes;
  // emplace leaves an entry alone that is already there, which makes the first post count. The
  // condition is asked before that, so a hero with posts 3 and 91 appears under 3 among the hall's
  // and under 91 among the others.
  for (const auto& [post, official] : *posts)
    if (official && !official->heroId.value_or("").empty() && condition(post))
      heroes.emplace(*official->heroId, post);
  return heroes;
}

}  // namespace

// The posts

const OfficialGameData::Posts* OfficialGameData::GetOfficialDic() const {
  auto map = StateValue(&MPlayerData::officialModule, &MOfficialModuleData::officialMap);
  return map ? &map->datas : nullptr;
}

OfficialGameData::OfficialPtr OfficialGameData::GetOfficerInfoByOfficialType(FunctionType post) const {
  const Posts* posts = GetOfficialDic();
  return posts ? posts->Get(static_cast<int32_t>(post)) : nullptr;
}

OfficialGameData::OfficialPtr OfficialGameData::GetOfficerInfoByHeroId(const std::string& heroId) const {
  if (const Posts* posts = GetOfficialDic(); posts && !heroId.empty())
    for (const auto& [post, official] : *posts)
      if (official && official->heroId == heroId) return official;
  return nullptr;
}

// A post can be known and still vacant: its record is there, but the hero's id is absent or empty.
bool OfficialGameData::SpecificOfficialHasHero(FunctionType post) const {
  OfficialPtr official = GetOfficerInfoByOfficialType(post);
  return official && !official->heroId.value_or("").empty();
}

OfficialGameData::PostsOfHeroes OfficialGameData::GetAppointedHeros(bool isOfficial) const {
  return HeroesWhere(GetOfficialDic(), [=](int32_t post) { return !isOfficial || !IsExtension(post); });
}
OfficialGameData::PostsOfHeroes OfficialGameData::GetExtentionHeros() const {
  return HeroesWhere(GetOfficialDic(), IsExtension);
}

// Whoever serves in the hall is counted twice, once as a hero who isn't elsewhere and once as a
// holder. With 5 heroes, 2 of them elsewhere and 1 in the hall, it gives 3 + 1 = 4, so use it as a
// test against 0 and not as a number of heroes.
int32_t OfficialGameData::GetOfficialAppointedHerosCount() const {
  const PostsOfHeroes elsewhere = GetExtentionHeros();
  auto couldServe = std::ranges::count_if(GameData::Instance().HeroData->GetHeroList(),
                                          [&](const auto& hero) { return !elsewhere.contains(hero->Id); });
  return static_cast<int32_t>(couldServe + std::ssize(GetAppointedHeros(true)));
}

std::vector<HeroViewModelPtr> OfficialGameData::GetAllUnAppointedHeros() const {
  const PostsOfHeroes appointed = GetAppointedHeros(false);
  // This is a copy, so erasing and sorting leave the player's own list as it was.
  auto heroes = GameData::Instance().HeroData->GetHeroList();
  std::erase_if(heroes, [&](const auto& hero) { return appointed.contains(hero->Id); });
  std::ranges::stable_sort(heroes, HeroViewModelOfficialComparer());
  return heroes;
}

// The levy

void OfficialGameData::UpdateCollectionRes(int64_t currCanCollectionRes, int64_t outputPreSecond) {
  // The three belong together: growth is counted from _toldAt, so a new amount with an old time
  // would add seconds that it already contains.
  _currCanCollectionRes = currCanCollectionRes;
  _outputPreSecond = outputPreSecond;
  _toldAt = Engine::Time().now;
}

int64_t OfficialGameData::CollectionRes() const {
  // A timer of whole seconds may come a breath too early.
  const double seconds = std::floor(Engine::Time().now - _toldAt + 0.01);
  // Told 100 at second 20 with 5 a second, at 29.995 the sum 9.995 + 0.01 is floored to 10 and
  // gives 150; without the addition it would be 145.
  int64_t limit = GetCollectionMaxLimit();
  // Without a rate the limit is 0, and the minimum below would hide an amount that the server did
  // tell.
  if (limit <= 0) return _currCanCollectionRes;
  const double gathered = seconds * static_cast<double>(_outputPreSecond);
  return std::min(Engine::SaturateToInt64(static_cast<double>(_currCanCollectionRes) + gathered), limit);
}

int64_t OfficialGameData::GetCollectionMaxLimit() const {
  constexpr int32_t storage = 10016;
  double more = GameData::Instance().PropertyData->GetSpecificPlayerData(storage);
  // The rate times levyLimit makes levyLimit the seconds until the levy is full, and the property
  // lengthens them by a fraction. A rate of 10, a levyLimit of 100 and 0.5 more give 10 * 100 *
  // 1.5 = 1500.
  return Engine::SaturateToInt64(static_cast<double>(_outputPreSecond) *
                                 Game::Meta::MetaSetting::Inst()->levyLimit * (more + 1));
}

// A post as the hall shows it

OfficialeViewModel::OfficialeViewModel(const Game::Meta::MetaOfficial& post) : OfficialMeta(&post) {
  const GameData& data = GameData::Instance();
  auto official = data.OfficialData->GetOfficerInfoByOfficialType(OfficialType());
  // The post then looks vacant: no hero, no row, and 0 of 0 strength. OfficialMeta is set already,
  // so the post's name and kind can still be shown.
  if (!official) return;
  HeroID = official->heroId.value_or("");
  HeroMeta = data.HeroData->GetMetaHeroByID(HeroID);
  SurplusStrength = official->stamina.value_or(0);
  MaxStrength = official->staminaLimit.value_or(0);
}

std::vector<OfficialeViewModel> OfficialeViewModel::OfHall() {
  std::vector<OfficialeViewModel> posts;
  for (const auto& row : Game::Meta::MetaOfficial::GetAll())
    if (!OfficialViewUtils::IsSkipedFunction(row.mainType)) posts.emplace_back(row);
  return posts;
}

CommonOfficial::OfficialFunctionType OfficialeViewModel::OfficialType() const {
  return static_cast<CommonOfficial::OfficialFunctionType>(OfficialMeta->id);
}
float OfficialeViewModel::StrengthPercentage() const {
  // A post without a maximum is divided by 1, so 0 of 0 is an empty bar and not NaN.
  return static_cast<float>(SurplusStrength) / static_cast<float>(MaxStrength ? MaxStrength : 1);
}

bool OfficialViewModelComparer::operator()(const OfficialeViewModel& first,
                                           const OfficialeViewModel& second) const {
  auto rank = [](const OfficialeViewModel& post) {
    // The minus puts more stamina first: 80 becomes -80, which is less than -50. Among equals the
    // fixed order of the posts decides, so the column doesn't depend on how the sort treats ties.
    return std::pair(-post.SurplusStrength, OfficialViewUtils::GetOrder(post.OfficialMeta->id));
  };
  return rank(first) < rank(second);
}

}  // namespace HotFix_Project
