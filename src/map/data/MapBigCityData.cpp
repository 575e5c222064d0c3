#include "map/data/MapBigCityData.h"

#include "engine/base/Random.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapBigCity.h"

namespace HotFix_Project {

using Engine::Color;

namespace {

// The alliances that come first get the clearest colours, but for the very first.
Color ColorOfAlliance(size_t index) {
  struct Row {
    size_t index;
    float r, g, b;
  };
  static constexpr Row rows[] = {{1, 1, 0, 0},
                                 {2, 1, 0.92156863f, 0.015686275f},
                                 {3, 0, 1, 1},
                                 {4, 0, 0, 0},
                                 {6, 0.5, 0.5, 0.5},
                                 {7, 1, 1, 1},
                                 {8, 1, 0, 1},
                                 {9, 0, 1, 1},
                                 {10, 60 / 255.0f, 0, 60 / 255.0f}};
  constexpr float alpha = 20 / 255.0f;
  for (const Row& row : rows)
    if (row.index == index) return {row.r, row.g, row.b, alpha};
  auto& chance = Engine::Chance();
  int32_t red = chance.Index(255), green = chance.Index(255);
  int32_t blue = red + green > 400 ? red + green - 400 : chance.Index(255);
  return Color::FromBytes(red, green, std::min(blue, 255)).WithAlpha(alpha);
}

}  // namespace

std::shared_ptr<MapBigCity> MapBigCityData::GetBigCityByPos(int32_t x, int32_t y) const {
  return _bigCityDic.Get(MapUtils::GetIndexFromGrid(x, y));
}

void MapBigCityData::UpdateBigCity(int32_t index, std::shared_ptr<MapBigCity> city) {
  RemoveBigCity(index);
  if (!_bigCityColor.Contains(city->AlianceID))
    _bigCityColor.Add(city->AlianceID, ColorOfAlliance(_bigCityColor.Count()));
  _bigCityByAllianceDic[city->AlianceID].Set(index, city);
  _bigCityDic.Set(index, std::move(city));
}

void MapBigCityData::RemoveBigCity(int32_t index) {
  std::shared_ptr<MapBigCity> city = _bigCityDic.Get(index);
  if (!city) return;
  _bigCityDic.Remove(index);
  _bigCityByAllianceDic[city->AlianceID].Remove(index);
}

void MapBigCityData::Dispose() {
  _bigCityDic.Clear();
  _bigCityByAllianceDic.Clear();
}

}  // namespace HotFix_Project
