// The player's heroes: looked up, listed, ordered and counted, always as the player's state has them now.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/RewardKinds.h"
#include "schema/records.h"

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaHero;
struct MetaStoryDialogueRole;
}  // namespace Game::Meta

namespace HotFix_Project {

class HeroAvaterComponent;

// A hero as screens show him, taken from his record at one moment. Lists and maps are the record's own.
class HeroViewModel {
 public:
  std::string Id;  // the hero's own, none of another player's
  int32_t MetaID = 0;
  int32_t Level = 0, Star = 0;
  int64_t LevelExp = 0, StarExp = 0;
  int32_t BaseCommand = 0, BaseStrength = 0, BaseWisdom = 0, BaseStamina = 0, BasePhysique = 0, BaseCharm = 0;
  int32_t DefaultSkill = 0, DefaultModel = 0;
  int32_t FightPower = 0;    // only of heroes in other players' reports
  bool IsAppointed = false;  // to an office; its screens say so
  std::shared_ptr<Game::Protocols::MHeroData::DListSkillList> SkillList;
  std::shared_ptr<Game::Protocols::MPropHolderData::DMapPropMap> PropData;
  std::shared_ptr<Game::Protocols::MHeroData::DMapEquipMap> EquipData;

  explicit HeroViewModel(const Game::Protocols::MHeroData& hero);
  HeroViewModel(const Game::Meta::MetaHero& meta, int32_t fightPower, int32_t level, int32_t star);

  const Game::Meta::MetaHero* Meta() const;  // or none
  int32_t Quality() const;                   // 2 green to 6 orange
  double GetHeroProp(int32_t type) const;    // by the id of its MetaProperty; 0 without it
};
using HeroViewModelPtr = std::shared_ptr<HeroViewModel>;

// Who is offered first for an office: those without one, and then the better ones.
struct HeroViewModelOfficialComparer {
  bool operator()(const HeroViewModelPtr& first, const HeroViewModelPtr& second) const;
};

// Which of a hero's pages have news, until he has been looked at.
struct HeroRedPointViewModel {
  enum class RedPointTypeEnum : int32_t { NO_RED_POINT = 1, HAVE_RED_POINT };
  using enum RedPointTypeEnum;
  RedPointTypeEnum equipTabRedPointShowType = NO_RED_POINT, skillTabRedPointShowType = NO_RED_POINT,
                   levelUpTabRedPointShowType = NO_RED_POINT, starTabRedPointShowType = NO_RED_POINT;
  bool hasClick = false;

  // That he could learn from books is none.
  bool IsNeedShowRedPoint() const {
    return !hasClick &&
           (equipTabRedPointShowType == HAVE_RED_POINT || skillTabRedPointShowType == HAVE_RED_POINT ||
            starTabRedPointShowType == HAVE_RED_POINT);
  }
};

// How far an amount of star experience leads a hero.
struct HeroStars {
  int32_t count = 0;
  int64_t experience = 0, need = 0;  // on the way to the next star; no need: there is none
  float Share() const { return need > 0 ? static_cast<float>(experience) / static_cast<float>(need) : 1; }
};

class HeroGameData {
 public:
  enum class HeroOrder : int32_t { Default = 1, Bosozoku, The_Wild_One, Killer };  // all, or a type of hero

  // What the hero screens have chosen
  HeroOrder order = HeroOrder::Default;
  std::string selectHeroID;
  std::vector<std::string> SelectRankHeroList;  // given up for the chosen one's next star
  ItemFunctionTypeEnum equipType = ItemFunctionTypeEnum::Hero_Equip_Helmet;
  int32_t expId = 0;  // the experience item to buy

  // None, or an empty list, where there is no such hero
  HeroViewModelPtr GetHeroById(const std::string& id) const;
  HeroViewModelPtr SelectHero() const { return GetHeroById(selectHeroID); }
  std::shared_ptr<Game::Protocols::MHeroData> GetHeroDataById(const std::string& id) const;
  const Game::Meta::MetaHero* GetMetaHeroByID(const std::string& id) const;
  bool HasHero(const std::string& id) const { return GetHeroDataById(id) != nullptr; }
  static int32_t OfficeOf(const std::string& id);  // the post that he holds, or 0
  int32_t GetSelfHeroCount() const;
  std::vector<HeroViewModelPtr> GetHeroList() const;
  std::vector<HeroViewModelPtr> GetOtherHeroListById(const std::string& id) const;
  // Those with an office first, then the strongest.
  std::vector<HeroViewModelPtr> GetHeroListInOrder(HeroOrder filter) const;

  // The next star
  std::vector<HeroViewModelPtr> GetCanEatHeroById(const std::string& id) const;  // who may be given up for it
  int64_t GetHeroExp(const HeroViewModel& eaten,
                     int32_t quality) const;  // what he is worth to a hero of this quality
  int64_t GetAllEatHeroExp(const HeroViewModel& hero) const;
  static int32_t MostStars(const HeroViewModel& hero);
  static int32_t HighestLevel(const HeroViewModel& hero);  // with his stars
  static HeroStars GetStars(const HeroViewModel& hero, int64_t experience);

  // In person, below a parent (HeroAvaterComponent.h); none, and an error line, where the tables lack him.
  using Figure = std::shared_ptr<HeroAvaterComponent>;
  Figure GetHeroModelByID(const std::string& id, Engine::Object& parent) const;
  Figure GetHeroModelByModelID(int32_t id, Engine::Object& parent) const;
  Figure GetHeroModelOnGuideDiaLogPanel(const Game::Meta::MetaStoryDialogueRole& speaker,
                                        Engine::Object& parent) const;

  // Figures
  static int64_t GetAtk(const HeroViewModel& hero);
  int64_t GetTotalAtk() const;
  static int32_t GetHeroSoldierMax(const HeroViewModel& hero);         // how many soldiers he can lead
  static std::string GetHeroPhy(const HeroViewModel& hero);            // physical strength
  static float GetDetailMax(const HeroViewModel& hero, size_t index);  // at which the bar is full
};

HeroGameData& Heroes();  // GameData's

}  // namespace HotFix_Project
