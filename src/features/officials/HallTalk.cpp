/*
 * Picks the next sentence for the scribe or an official from the present state of the game. NewsOf
 * gathers what is worth telling about a post, and NextOf adds the fixed thoughts behind it and
 * takes the first line whose key has not been said at that post. The lines are built anew at each
 * call, so only the remembered keys carry over from one call to the next. When every line has been
 * said, the round starts again from the top.
 */
#include "features/officials/HallTalk.h"

#include <algorithm>

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/buildings/BuildingGameData.h"
#include "features/guide/GuideManager.h"
#include "features/officials/OfficialViewUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using enum CommonOfficial::OfficialFunctionType;
using FunctionType = CommonOfficial::OfficialFunctionType;

namespace {

const OfficialGameData& Officials() { return *GameData::Instance().OfficialData; }
int64_t Wounded() { return GameData::Instance().SoldierData->GetAllWoundSoldierCount(); }

// The key is remembered as a string_view in HallTalk::said, which outlives the Line, so it has to
// point to a string literal or something else that lasts as long.
struct Line {
  const char* key;
  std::string words;
};
using Lines = std::vector<Line>;
template <class... Values>
Line Say(const char* key, const Values&... values) {
  return {key, LocalizationManager::GetContent(key, values...)};
}

// Empty for a hero the table does not know, which NewsOfScribe takes as nobody holding the post.
std::string NameOf(const std::string& heroId) {
  const auto* hero = GameData::Instance().HeroData->GetMetaHeroByID(heroId);
  return hero ? LocalizationManager::GetContent(hero->name) : "";
}

bool IsLevyFull() {
  // Without a known limit the chest does not count as full, or 0 of 0 would.
  const int64_t limit = Officials().GetCollectionMaxLimit();
  return limit > 0 && Officials().CollectionRes() >= limit;
}

// Until he has vigour for his next deed; 0 when he has.
int64_t MillisecondsOfRest(FunctionType post) {
  auto official = Officials().GetOfficerInfoByOfficialType(post);
  // A vacant post counts as having no vigour here, but the next line returns 0 for it. A caller
  // who needs a holder must check for one separately.
  const int32_t missing = OfficialViewUtils::VigourFor(post) - (official ? official->stamina.value_or(0) : 0);
  if (!official || missing <= 0) return 0;
  const int64_t rested = TheGameConfig().ServerTime() - official->lastRecoverTime.value_or(0);
  // With 2 points missing at 300 seconds each, 600000 ms are needed; after 45000 ms of rest,
  // 555000 remain. At least one second is returned, because 0 would mean that he can work already.
  const auto needed = Engine::SaturateToInt64(1000 * missing * OfficialGameData::SecondsForVigour());
  return std::max<int64_t>(needed - rested, 1000);
}

bool IsRested(FunctionType post) {
  // This asks for the full limit, while MillisecondsOfRest asks only for enough vigour for the
  // next deed.
  auto official = Officials().GetOfficerInfoByOfficialType(post);
  return official && official->stamina.value_or(0) >= official->staminaLimit.value_or(0);
}

bool HasHourglassFor(FunctionType post) {
  using Thing = ItemFunctionTypeEnum;
  const BagGameData& bag = *GameData::Instance().BagData;
  return (post == Train && bag.GetItemCount(Thing::SpeedUp_Train) > 0) ||
         (post == Treatment && bag.GetItemCount(Thing::SpeedUp_Cure) > 0);
}

// The order of the checks is the order of telling, since NextOf takes the first unsaid line.
Lines NewsOfScribe() {
  Lines news;
  if (const GuideGoal& goal = GuideManager::Instance().Goal(); !goal.title.empty())
    news.push_back(Say("talkScribeGoal", goal.title, goal.reason));
  if (auto free = Officials().GetAllUnAppointedHeros(); !free.empty())
    for (FunctionType post : {Train, Treatment, Collection})
      if (!Officials().SpecificOfficialHasHero(post)) {
        news.push_back(Say("talkScribeVacant", OfficialViewUtils::GetTypeName(static_cast<int32_t>(post)),
                           NameOf(free[0]->Id)));
        // Only the first vacant post is named, and the first free hero is proposed for it.
        break;
      }
  auto holderOf = [](FunctionType post) {
    auto official = Officials().GetOfficerInfoByOfficialType(post);
    return official ? NameOf(official->heroId.value_or("")) : "";
  };
  // The holder is checked as well because MillisecondsOfRest also gives 0 for a vacant post.
  if (Wounded() > 0 && !holderOf(Treatment).empty() && MillisecondsOfRest(Treatment) == 0)
    news.push_back(Say("talkScribeWounded", Wounded(), holderOf(Treatment)));
  if (IsLevyFull()) news.push_back(Say("talkScribeLevy"));
  if (NextCastle().CanRise()) news.push_back(Say("talkScribeCastle"));
  if (!holderOf(Train).empty() && IsRested(Train)) news.push_back(Say("talkScribeRested", holderOf(Train)));
  return news;
}

Lines NewsOf(FunctionType post) {
  if (post == None) return NewsOfScribe();
  // It is the post that tires: whoever comes next has no more work there.
  if (const int64_t rest = MillisecondsOfRest(post))
    return {Say(HasHourglassFor(post) ? "talkTiredHelp" : "talkTired", TimeUtils::GetMillisecondToStr(rest))};
  if (post == Train) return IsRested(Train) ? Lines{Say("talkTrainRested")} : Lines();
  if (post == Treatment) return {Wounded() > 0 ? Say("talkHealSome", Wounded()) : Say("talkHealNone")};
  if (post != Collection) return {};
  if (IsLevyFull()) return {Say("talkLevyFull")};
  const int64_t gathered = Officials().CollectionRes();  // none until the server has counted it
  return gathered > 0 ? Lines{Say("talkLevySome", ResourceUtils::GetResourceShowStr(gathered))} : Lines();
}

constexpr struct {
  FunctionType who;
  const char* words;
} thoughts[] = {
    {None, "talkScribe1"},     {None, "talkScribe2"},     {None, "talkScribe3"},    {Train, "talkTrain1"},
    {Train, "talkTrain2"},     {Train, "talkTrain3"},     {Treatment, "talkHeal1"}, {Treatment, "talkHeal2"},
    {Collection, "talkLevy1"}, {Collection, "talkLevy2"},
};

}  // namespace

// An official at Train who is neither tired nor fully rested has just his three thoughts: three
// calls tell them in turn, and the fourth clears the set and starts with talkTrain1 again. Keys
// are compared and not words, so a changed number of wounded does not make the same news new
// within a round.
std::string HallTalk::NextOf(FunctionType post) {
  Lines lines = NewsOf(post);
  for (const auto& thought : thoughts)
    if (thought.who == post) lines.push_back(Say(thought.words));
  std::set<std::string_view>& known = said[post];
  auto next = std::ranges::find_if(lines, [&](const Line& line) { return !known.contains(line.key); });
  if (next == lines.end()) {
    known.clear();
    next = lines.begin();
  }
  // Reached by a post that has neither news nor thoughts.
  if (next == lines.end()) return "";
  known.insert(next->key);
  return next->words;
}

// The count goes on through BeginAnew, so somebody who returns hears the next greeting and not the
// first one again.
std::string HallTalk::Greeting() {
  constexpr const char* words[] = {"talkGreet1", "talkGreet2", "talkGreet3"};
  return LocalizationManager::GetContent(words[greetings++ % std::size(words)]);
}

}  // namespace HotFix_Project
