// Heroes grow, learn, dress and leave. What they are worth follows from the tables, their level and stars,
// and what they wear.
#include <algorithm>

#include "config/CityTables.h"
#include "config/HeroLearning.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "schema/messages/heroes.h"
#include "tools/standins/rules/Rules.h"

namespace StandIns {

using namespace Game::Protocols;
using namespace Game::Meta;
using PlayerData = World::PlayerData;
using Function = MetaItem::ItemFunctionTypeEnum;
using HeroPtr = std::shared_ptr<MHeroData>;

namespace {

// Only the heroes of the player at hand are searched, so somebody else's id is refused like an
// unknown one. The result is never null.
HeroPtr FindHero(const World& world, const std::string& id) {
  const auto& module = world.player.heroModule;
  const HeroPtr* hero = module && module->heroMap ? module->heroMap->datas.Find(id) : nullptr;
  if (!hero || !*hero) throw Refusal("You have no such hero");
  return *hero;
}

// What param1 of an item means depends on its function: experience for Hero_EXP, a skill's id for
// Hero_Skill. So the function is checked before a rule reads it.
const MetaItem& ItemRow(int32_t id, Function function) {
  const MetaItem* item = MetaItem::Get(id);
  if (!item || item->function != static_cast<int32_t>(function)) throw Refusal("This is of no use here");
  return *item;
}

// His attributes, of which each level and each star adds a share of those that he was born with, and what his things
// and his skills add.
void Reckon(const MHeroData& hero, MPropHolderData& figures) {
  const MetaHero* born = MetaHero::Get(hero.metaId.value_or(0));
  if (!born) return;
  auto& values = Part(figures.propMap).datas;
  // Level 11 with star 3 gives 1 + 0.2 + 0.2 = 1.4, and an attribute of 52 then becomes 72.8, set
  // down as 72. At level 1 and star 1 he has just what he was born with.
  double growth = 1 + 0.02 * (hero.level.value_or(1) - 1) + 0.1 * (hero.star.value_or(1) - 1);
  // The order is the numbering: command gets 20000, strength 20001, and so on to charm with 20005.
  const int32_t attributes[] = {born->command,  born->strength, born->wisdom,
                                born->physique, born->stamina,  born->charm};
  constexpr int32_t firstAttribute = 20000;
  for (int32_t i = 0; i < std::ssize(attributes); i++)
    values.Set(firstAttribute + i, std::floor(attributes[i] * growth));
  // Things and skills may add to the same property, so they are summed up here before anything is
  // set.
  std::map<int32_t, double> more;
  if (hero.equipMap)
    for (const auto& [slot, worn] : hero.equipMap->datas)
      if (const MetaItem* item = worn ? MetaItem::Get(worn->id.value_or(0)) : nullptr)
        for (const auto& property : item->param2) more[property.a] += property.b;
  if (hero.skillList)
    for (const auto& known : hero.skillList->datas)
      if (const MetaHeroSkill* skill = known ? MetaHeroSkill::Get(known->id.value_or(0)) : nullptr)
        if (const MetaFightEffect* effect = MetaFightEffect::Get(skill->param1))
          more[effect->param1] += effect->param2;
  constexpr int32_t afterAttributes = firstAttribute + 6;
  for (const auto& [id, value] : more) {
    // Attributes were set afresh above, so the extra goes on top: 72 and 5 make 77. Any other
    // property is replaced, since the holder may still have its value from an earlier reckoning,
    // which would be counted twice.
    const bool isAttribute = id >= firstAttribute && id < afterAttributes;
    values.Set(id, value + (isAttribute ? values.Get(id) : 0));
  }
}

// The hero as he is from now on, with the figures that follow from it.
MHeroData& Change(const MHeroData& hero, PlayerData& changes) {
  // There is one entry for each hero, made with nothing but his id. A second change within the
  // same request finds the first one and adds to it.
  HeroPtr& changed = Part(Part(changes.heroModule).heroMap).datas[*hero.id];
  if (!changed) changed = Schema::New(MHeroData{.id = hero.id});
  return *changed;
}
// The figures must follow from the hero as he will be, so the changed fields are laid over a copy
// of him first. Call it last, when level, stars, skills and equipment are already in the change.
void Reckon(const MHeroData& now, MHeroData& changed) {
  MHeroData hero = now;
  if (changed.level) hero.level = changed.level;
  if (changed.star) hero.star = changed.star;
  if (changed.skillList) hero.skillList = changed.skillList;
  // The copy still shares its equipment with the player's own hero. It gets a map of its own here,
  // or the lines below would dress and undress the real one.
  hero.equipMap = Schema::New<MHeroData::DMapEquipMap>();
  if (now.equipMap) hero.equipMap->datas = now.equipMap->datas;
  if (changed.equipMap) {
    // Removals go first, so a slot that is both emptied and filled ends up with the new thing.
    for (int32_t slot : changed.equipMap->delList) hero.equipMap->datas.Remove(slot);
    for (const auto& [slot, worn] : changed.equipMap->datas) hero.equipMap->datas.Set(slot, worn);
  }
  Reckon(hero, Part(changed.propData));
}

// What he can become

int32_t HighestLevel(const MHeroData& hero) {
  // MetaLevel is read by star here, by level for the experience of a step, and by quality less one
  // for the steps between stars. Without a row for his star a hero can't rise above the level he
  // has.
  const MetaLevel* row = MetaLevel::Get(hero.star.value_or(1));
  return row ? row->heroStarLevel : hero.level.value_or(1);
}
// How many books of a kind lead him there: more than that would be lost on him.
int32_t Enough(const MHeroData& hero, const MetaItem& book) {
  // The experience he already has counts towards the way, so it starts as a credit.
  int64_t missing = -hero.levelExp.value_or(0);
  for (int32_t level = hero.level.value_or(1); level < HighestLevel(hero); level++)
    if (const MetaLevel* step = MetaLevel::Get(level)) missing += step->heroLvlExp;
  // A book without a readable worth counts as 1, which keeps the division possible. The division
  // rounds up: with 250 missing and 100 a book, 349 / 100 gives 3 books. At the highest level
  // nothing is missing and the result is 0.
  const int64_t each = std::max<int64_t>(Engine::ParseInt64(book.param1).value_or(0), 1);
  return static_cast<int32_t>(std::clamp<int64_t>((missing + each - 1) / each, 0, INT32_MAX));
}

// The bag isn't touched here: ReadBooks takes the books itself, and the rule for using them from
// the bag gives back what is left over.
void Study(const MHeroData& hero, const MetaItem& book, int32_t count, PlayerData& changes) {
  int32_t level = hero.level.value_or(1);
  const int32_t highest = HighestLevel(hero);
  int64_t experience = hero.levelExp.value_or(0) + Engine::ParseInt64(book.param1).value_or(0) * count;
  // Each step is paid from the experience and the rest is carried on. With 250 at level 5 and
  // steps of 100 and 120 he reaches level 7 and keeps 30, if his stars allow it. A step that costs
  // nothing ends the climb.
  for (const MetaLevel* step = MetaLevel::Get(level);
       step && level < highest && step->heroLvlExp > 0 && experience >= step->heroLvlExp;
       step = MetaLevel::Get(++level))
    experience -= step->heroLvlExp;
  MHeroData& grown = Change(hero, changes);
  grown.level = level;
  // At the highest level the rest is dropped, which is why Enough limits the books beforehand.
  grown.levelExp = level < highest ? experience : 0;
  Reckon(hero, grown);
}

IMessage ReadBooks(World& world, const CgHeroAddExp& request, PlayerData& changes) {
  HeroPtr hero = FindHero(world, request.heroId);
  const MetaItem& book = ItemRow(request.itemMetaId, Function::Hero_EXP);
  const int32_t count = std::min(request.count, Enough(*hero, book));
  // This also stops requests for none or fewer. A negative count would turn the line below into a
  // gift of books.
  if (count < 1) throw Refusal("This hero has learnt all that he can for now");
  world.Give(book.id, -count, changes);
  Study(*hero, book, count, changes);
  return GcHeroAddExp{};
}

// As much as the client's own preview says: twice for those of the same quality.
int64_t WorthOf(const MHeroData& eaten, int32_t quality) {
  const MetaHero* born = MetaHero::Get(eaten.metaId.value_or(0));
  const MetaLevel* steps = born ? MetaLevel::Get(born->quality - 1) : nullptr;
  if (!steps) return 0;
  // With 10 of his own experience, a base of 50 and three stars that took 20 and 40, he is worth
  // 120, or 240 to a hero of the same quality.
  int64_t worth = eaten.starExp.value_or(0) + MetaSetting::Inst()->starValue.at(born->quality - 2);
  for (int32_t star = 1; star < eaten.star.value_or(1); star++) worth += steps->heroStarExp.at(star - 1);
  return born->quality == quality ? 2 * worth : worth;
}

// What he wears stays here.
void Leave(World& world, const MHeroData& hero, PlayerData& changes) {
  // The player's own map of heroes isn't changed here; the hero is only put on the list of those
  // to delete.
  if (hero.equipMap)
    for (const auto& [slot, worn] : hero.equipMap->datas)
      if (worn) world.Give(worn->id.value_or(0), 1, changes);
  Part(Part(changes.heroModule).heroMap).delList.push_back(*hero.id);
}

IMessage RaiseStars(World& world, const CgHeroStarAddExp& request, PlayerData& changes) {
  HeroPtr hero = FindHero(world, request.heroId);
  const MetaHero* born = MetaHero::Get(hero->metaId.value_or(0));
  const MetaLevel* steps = born ? MetaLevel::Get(born->quality - 1) : nullptr;
  if (!steps || request.costHeroId.empty()) throw Refusal("Nobody is given up for this hero");
  int64_t experience = hero->starExp.value_or(0);
  for (const std::string& id : request.costHeroId) {
    // He would otherwise be on the delete list and in the changed heroes at once.
    if (id == request.heroId) throw Refusal("Nobody can be given up for himself");
    HeroPtr eaten = FindHero(world, id);
    experience += WorthOf(*eaten, born->quality);
    Leave(world, *eaten, changes);
  }
  size_t star = hero->star.value_or(1);
  // Entry star - 1 is the price of the step from that star to the next. With prices of 20 and 40,
  // a hero of one star and 70 experience comes to three stars with 10 left. The length of the list
  // sets the limit: four prices mean five stars at most.
  while (star <= steps->heroStarExp.size() && experience >= steps->heroStarExp[star - 1])
    experience -= steps->heroStarExp[star++ - 1];
  MHeroData& raised = Change(*hero, changes);
  raised.star = static_cast<int32_t>(star);
  raised.starExp = star <= steps->heroStarExp.size() ? experience : 0;
  Reckon(*hero, raised);
  return GcHeroStarAddExp{};
}

IMessage Dismiss(World& world, const CgDecomposeHero& request, PlayerData& changes) {
  for (const std::string& id : request.heroId) {
    HeroPtr hero = FindHero(world, id);
    // The whole request is held against all his fellows, as Leave takes nobody out of this map:
    // with three heroes, naming three is refused and naming two is not.
    if (world.player.heroModule->heroMap->datas.Count() <= request.heroId.size())
      throw Refusal("Your last hero stays with you");
    // The skill he came with is handed back as a book, if there is an item for it. Skills learnt
    // later are lost with him.
    const MetaHeroSkill* skill =
        MetaHeroSkill::Get(hero->defaultSkill ? hero->defaultSkill->id.value_or(0) : 0);
    if (skill && skill->itemId) world.Give(skill->itemId, 1, changes);
    Leave(world, *hero, changes);
  }
  return GcDecomposeHero{};
}

// What he knows and wears

IMessage Learn(World& world, const CgLearnSkill& request, PlayerData& changes) {
  HeroPtr hero = FindHero(world, request.heroId);
  const MetaItem& book = ItemRow(request.itemId, Function::Hero_Skill);
  int32_t skill = Engine::ParseInt32(book.param1).value_or(0);
  std::vector<std::shared_ptr<MSkillData>> known;
  if (hero->skillList) known = hero->skillList->datas;
  // Each entry is the star from which one more place is open: with 1, 3 and 5, a hero of three
  // stars has 2 places.
  auto places = std::ranges::count_if(MetaSetting::Inst()->heroStarlattice,
                                      [&](int32_t star) { return hero->star.value_or(1) >= star; });
  // The skill that he came with takes none of the places, so equality still passes: with 2 places
  // he may know 2 skills and learn a third.
  if (std::ssize(known) > places) throw Refusal("This hero has no room for another skill");
  if (std::ranges::any_of(known, [skill](const auto& one) { return one && one->id == skill; }))
    throw Refusal("This hero knows that already");
  world.Give(book.id, -1, changes);
  known.push_back(Schema::New(MSkillData{.id = skill}));
  MHeroData& taught = Change(*hero, changes);
  // The list goes out whole, old skills and new, because a changed list replaces the old one when
  // the figures are reckoned.
  Part(taught.skillList).datas = known;
  Reckon(*hero, taught);
  return GcLearnSkill{};
}

IMessage PutOn(World& world, const CgPutOnEquip& request, PlayerData& changes) {
  HeroPtr hero = FindHero(world, request.heroId);
  const MetaItem* item = MetaItem::Get(request.equipId);
  // The kinds of equipment lie side by side in the enum, from helmet to ring. The same number
  // serves as the slot, so a hero wears one thing of each kind.
  if (!item || item->function < static_cast<int32_t>(Function::Hero_Equip_Helmet) ||
      item->function > static_cast<int32_t>(Function::Hero_Equip_Ring))
    throw Refusal("Nobody can wear this");
  world.Give(item->id, -1, changes);
  const auto* worn = hero->equipMap ? hero->equipMap->datas.Find(item->function) : nullptr;
  // What was in the slot goes back into the bag, or it would be lost when the new thing takes its
  // place.
  if (worn && *worn) world.Give((*worn)->id.value_or(0), 1, changes);
  MHeroData& dressed = Change(*hero, changes);
  Part(dressed.equipMap).datas.Set(item->function, Schema::New(MEquipData{.id = item->id}));
  Reckon(*hero, dressed);
  return GcPutOnEquip{};
}

IMessage TakeOff(World& world, const CgTakeOffEquip& request, PlayerData& changes) {
  HeroPtr hero = FindHero(world, request.heroId);
  const MetaItem* item = MetaItem::Get(request.equipId);
  const auto* worn = item && hero->equipMap ? hero->equipMap->datas.Find(item->function) : nullptr;
  // The slot alone isn't enough: he may wear another thing of the same kind, and the bag would
  // then get one that he never had on.
  if (!worn || !*worn || (*worn)->id != item->id) throw Refusal("This hero wears no such thing");
  world.Give(item->id, 1, changes);
  MHeroData& left = Change(*hero, changes);
  Part(left.equipMap).delList.push_back(item->function);
  Reckon(*hero, left);
  return GcTakeOffEquip{};
}

// The request's type is taken from the rule's own signature, so a rule can't be put down for the
// wrong message. The world is held by reference and must outlive its rules.
template <class Request>
void Add(World& world, IMessage (*rule)(World&, const Request&, PlayerData&)) {
  world.Rule<Request>(
      [&world, rule](const Request& request, PlayerData& changes) { return rule(world, request, changes); });
}

}  // namespace

void CompleteHero(MHeroData& hero) {
  const MetaHero* born = MetaHero::Get(hero.metaId.value_or(0));
  if (!born) return;
  // A model or skill that is already there is kept, while the base attributes below are taken from
  // the table each time.
  if (!hero.defaultModel && !born->model.empty()) hero.defaultModel = born->model[0];
  if (!hero.defaultSkill) hero.defaultSkill = Schema::New(MSkillData{.id = born->skill});
  hero.baseCommand = born->command;
  hero.baseStrength = born->strength;
  hero.baseWisdom = born->wisdom;
  hero.baseStamina = born->stamina;
  hero.basePhysique = born->physique;
  hero.baseCharm = born->charm;
  auto& skills = Part(hero.skillList).datas;
  // This needs the default skill from above. The list then holds the very same object, not a copy
  // of it.
  if (skills.empty()) skills.push_back(hero.defaultSkill);
  Reckon(hero, Part(hero.propData));
}

void CompleteHeroes(World& world) {
  if (!world.player.heroModule || !world.player.heroModule->heroMap) return;
  for (const auto& [id, hero] : world.player.heroModule->heroMap->datas)
    if (hero) CompleteHero(*hero);
}

void AddHeroRules(World& world) {
  Add(world, &ReadBooks);
  Add(world, &RaiseStars);
  Add(world, &Dismiss);
  Add(world, &Learn);
  Add(world, &PutOn);
  Add(world, &TakeOff);
  // Out of the bag books go to the best one who can still learn from them, then to the next. What is left then
  // goes back.
  world.uses[static_cast<int32_t>(Function::Hero_EXP)] = [&world](const MetaItem& book, int32_t count,
                                                                  PlayerData& changes) {
    std::vector<HeroPtr> readers;
    if (const auto& module = world.player.heroModule; module && module->heroMap)
      for (const auto& [id, hero] : module->heroMap->datas)
        if (hero && Enough(*hero, book) > 0) readers.push_back(hero);
    if (readers.empty()) throw Refusal("Your heroes have learnt all that they can for now");
    // The highest level comes first; heroes of the same level stay in the order of the map.
    std::ranges::stable_sort(readers, std::greater(),
                             [](const HeroPtr& hero) { return hero->level.value_or(1); });
    for (const HeroPtr& reader : readers) {
      // With 10 books and two readers who need 4 and 3, both get all they need and 3 books go
      // back. When the books run out, those further down get none.
      const int32_t read = std::min(count, Enough(*reader, book));
      if (read > 0) Study(*reader, book, read, changes);
      count -= read;
    }
    if (count > 0) world.Give(book.id, count, changes);
  };
}

}  // namespace StandIns
