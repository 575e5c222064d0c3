// What the player holds on a map that a server feeds: cities, lands, and the honour that they give. The
// server's records are kept as they come, but for their place: it is turned into a tile of the scene.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Game::Protocols {
struct EventParam;
struct MPlayerCityData;
struct MPlayerLandData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapSelfGameData {
 public:
  using City = std::shared_ptr<Game::Protocols::MPlayerCityData>;
  using Land = std::shared_ptr<Game::Protocols::MPlayerLandData>;

  City MainCityData;                                  // or none
  Engine::OrderedMap<std::string, Land> LandDataDic;  // by id
  int32_t OldHonorPoint = 0;                          // before the last change
  int32_t HonorPoint() const { return _honorPoint; }

  // All that he has. It is told at each login: what he has lost since the last one isn't there any more.
  void SelfCityInit(const std::vector<City>& cityList);
  void SelfLandInit(const std::vector<Land>& landList);
  // Finds the main city among what has come, and sums up the honour. None when there is no main city.
  City Init();

  void OnSelfCityAddOrUpdate(City newCityData);
  void OnSelfCityDel(const std::string& cityId);
  void OnSelfLandAddOrUpdate(Land newLandData);
  void OnSelfLandDel(const std::string& landId);

  // The player's level is the main city's.
  void OnCityLvUpdate(const Game::Protocols::EventParam& param);

  const Engine::OrderedMap<std::string, City>& GetSelfAllCityData() const { return _allCityDataDic; }
  int32_t GetSelfCityCount() const { return static_cast<int32_t>(_allCityDataDic.Count()); }
  Land GetMapArmyInLand(const std::string& armyId) const;  // the land that the army is on, or none

 private:
  void SumHonor();

  Engine::OrderedMap<std::string, City> _allCityDataDic;
  int32_t _honorPoint = 0;
};

}  // namespace HotFix_Project
