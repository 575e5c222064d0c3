// Who holds which post of the city, always as the player's state has it now, and what the levy has gathered.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "features/heroes/HeroGameData.h"
#include "schema/records.h"

namespace Game::Meta {
struct MetaHero;
struct MetaOfficial;
}  // namespace Game::Meta

namespace HotFix_Project {

struct CommonOfficial {
  // The kinds of posts. A post of the city has its kind for its id.
  enum class OfficialFunctionType : int32_t {
    None,
    Build,
    Recruit,
    Train,
    Treatment,
    Collection,
    Expedition91 = 91,
    Expedition92,
    Expedition93,
    Expedition94,
    Expedition = 99
  };
};

class OfficialGameData {
 public:
  using FunctionType = CommonOfficial::OfficialFunctionType;
  using OfficialPtr = std::shared_ptr<Game::Protocols::MOfficialData>;
  using Posts = Engine::OrderedMap<int32_t, OfficialPtr>;
  using PostsOfHeroes = std::map<std::string, int32_t>;

  const Posts* GetOfficialDic() const;  // the state's own, by post; none before there is a state

  // None for a post that nobody has heard of.
  OfficialPtr GetOfficerInfoByOfficialType(FunctionType post) const;
  OfficialPtr GetOfficerInfoByHeroId(const std::string& heroId) const;
  bool SpecificOfficialHasHero(FunctionType post) const;

  // Who holds a post. With isOfficial, only those who serve in the city's hall: not those who build, recruit
  // or lead armies, whom GetExtentionHeros has.
  PostsOfHeroes GetAppointedHeros(bool isOfficial) const;
  PostsOfHeroes GetExtentionHeros() const;
  int32_t GetOfficialAppointedHerosCount() const;                // above 0: somebody could serve in the hall
  std::vector<HeroViewModelPtr> GetAllUnAppointedHeros() const;  // the best one first

  // The server tells what the levy has gathered. From then on it grows by the second, as far as its limit.
  void UpdateCollectionRes(int64_t currCanCollectionRes, int64_t outputPreSecond);
  int64_t CollectionRes() const;
  int64_t OutputPreSecond() const { return _outputPreSecond; }
  int64_t GetCollectionMaxLimit() const;

 private:
  int64_t _currCanCollectionRes = 0, _outputPreSecond = 0;
  double _toldAt = 0;  // in game time
};

// A post as the hall shows it.
struct OfficialeViewModel {
  const Game::Meta::MetaOfficial* OfficialMeta = nullptr;
  std::string HeroID;                              // of who holds it; empty while it is vacant
  const Game::Meta::MetaHero* HeroMeta = nullptr;  // the same one's row, or none
  int32_t SurplusStrength = 0, MaxStrength = 0;

  explicit OfficialeViewModel(const Game::Meta::MetaOfficial& post);
  static std::vector<OfficialeViewModel> OfHall();  // all that work there
  CommonOfficial::OfficialFunctionType OfficialType() const;
  float StrengthPercentage() const;
};

// The rested ones first.
struct OfficialViewModelComparer {
  bool operator()(const OfficialeViewModel& first, const OfficialeViewModel& second) const;
};

}  // namespace HotFix_Project
