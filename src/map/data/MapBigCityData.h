// The cities of the zoomed-out map, also by alliance; each alliance has a colour of its own.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"

namespace HotFix_Project {

class MapBigCity;

class MapBigCityData {
 public:
  using Cities = Engine::OrderedMap<int32_t, std::shared_ptr<MapBigCity>>;  // by tile index

  const Cities& GetBigCityDic() const { return _bigCityDic; }
  const Engine::OrderedMap<std::string, Cities>& GetBigCityByAllAliance() const {
    return _bigCityByAllianceDic;
  }
  const Engine::OrderedMap<std::string, Engine::Color>& GetBigCityColor() const { return _bigCityColor; }
  std::shared_ptr<MapBigCity> GetBigCityByPos(int32_t x, int32_t y) const;  // or none

  void UpdateBigCity(int32_t index, std::shared_ptr<MapBigCity> city);  // adds it when it is new
  void RemoveBigCity(int32_t index);
  void Dispose();  // the colours stay

 private:
  Cities _bigCityDic;
  Engine::OrderedMap<std::string, Cities> _bigCityByAllianceDic;
  Engine::OrderedMap<std::string, Engine::Color> _bigCityColor;
};

}  // namespace HotFix_Project
