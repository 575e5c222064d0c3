// The player's armies at the game server, the marches that the map shows, and how strong an army is.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "features/armies/ArmyConfig.h"
#include "map/data/ArmyDetailVO.h"

namespace Game::Protocols {
struct GcLeaveEyeshot;
struct GcSceneArmyEnterEyeshot;
struct MArmyData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class HeroViewModel;

struct ArmyViewModel {
  std::shared_ptr<Game::Protocols::MArmyData> ArmyData;
  int64_t arrivesAt = 0;  // the end of its march, in the server's milliseconds
  int32_t CurrPower = 0;
};
using ArmyViewModelPtr = std::shared_ptr<ArmyViewModel>;

class ArmyGameData {
 public:
  using Soldiers = Engine::OrderedMap<int32_t, int32_t>;  // how many, by kind

  // The player's own, in the order in which they came. The army's processor keeps them up to date.
  void InitArmyVM();  // all anew, from the player's state
  void AddArmyData(std::shared_ptr<Game::Protocols::MArmyData> army);
  void RemoveArmyData(const std::string& armyId);  // with its march
  const std::vector<ArmyViewModelPtr>& GetArmyVMList() const { return _armyViewModelList; }
  ArmyViewModelPtr GetFirstArmyVM() const;
  ArmyViewModelPtr GetSelfArmyVM(const std::string& armyId) const;
  std::shared_ptr<Game::Protocols::MArmyData> GetSelfArmyData(const std::string& armyId) const;
  std::vector<ArmyViewModelPtr> GetSelfArmyStateList(ArmyConfig::ArmyWorkState state) const;
  std::vector<ArmyViewModelPtr> GetSelfArmyCanGoList() const;  // at home or camping
  std::vector<std::string> GetSelfArmyHeroList() const;        // who leads them
  static int64_t CountSoldiers(const ArmyViewModelPtr& army);  // none has none
  // Of the men that the army has, those who stay under this leader: whom he can lead.
  static Soldiers GetSoldiersUnder(const HeroViewModel& leader, const ArmyViewModel& army);
  void UpdateArmyRemainTime(const std::string& armyId, int32_t time);  // whole seconds from now on

  // Marches on the map, by army; none for one that it doesn't show
  ArmyDetailVOPtr GetSelfMapArmyInfo(const std::string& armyId) const { return _mapSelfArmyDic.Get(armyId); }
  ArmyDetailVOPtr GetOtherMapArmyInfo(const std::string& armyId) const {
    return _mapOtherArmyDic.Get(armyId);
  }
  ArmyDetailVOPtr GetMapArmyInfo(const std::string& armyId) const;
  ArmyDetailVOPtr CreateSelfMapArmyInfo(const std::string& armyId);  // or the one that is there
  void MapArmyEnterEyeshot(const Game::Protocols::GcSceneArmyEnterEyeshot& msg);
  void MapArmyLeaveEyeshot(const Game::Protocols::GcLeaveEyeshot& msg);  // only other players' are forgotten

  // An army's strength: of its soldiers, or, while it has none, of those chosen for it.
  int64_t CalculateFightNum(const ArmyViewModel& armyVM, const Soldiers& selectSoldierDic) const;
  int64_t CalculateFightNumByHeroAndSoldier(const std::string& heroId, const Soldiers& soldiers) const;

 private:
  std::vector<ArmyViewModelPtr> _armyViewModelList;
  Engine::OrderedMap<std::string, ArmyDetailVOPtr> _mapSelfArmyDic, _mapOtherArmyDic;
};

ArmyGameData& Armies();  // GameData's

}  // namespace HotFix_Project
