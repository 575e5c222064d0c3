/*
 * Files each city twice, by tile index and again under its alliance, and changes both together. An
 * alliance gets its colour with its first city and keeps it when the cities are cleared.
 */
#include "map/data/MapBigCityData.h"

#include <numeric>

#include "Code/Framework/texts/ColorUtil.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapBigCity.h"

namespace HotFix_Project {

using Engine::Color;

namespace {

// The palette's, in the order in which alliances are met. Whoever finds none left shares one, always the
// same.
Color ColorOfAlliance(const std::string& id, size_t index) {
  static constexpr int32_t tones[] = {0x1F5F63, 0xDB6048, 0xF0B93A, 0x7FB0B0, 0x3A2A1E, 0x6B8E3B,
                                      0x95A3A6, 0xF8EBCB, 0x7E4C88, 0x47797D, 0x472652};
  constexpr int32_t nobodys = 0xCDB082;
  constexpr float alpha = 20 / 255.0f;
  if (id.empty()) return ColorOf(nobodys, alpha);
  // The eleven tones go to indexes 0 to 10. After that the characters of the id are summed: "12"
  // gives 49 + 50 = 99, and 99 % 11 = 0 is the first tone.
  if (index >= std::size(tones)) index = std::accumulate(id.begin(), id.end(), size_t{0}) % std::size(tones);
  return ColorOf(tones[index], alpha);
}

}  // namespace

std::shared_ptr<MapBigCity> MapBigCityData::GetBigCityByPos(int32_t x, int32_t y) const {
  return _bigCityDic.Get(MapUtils::GetIndexFromGrid(x, y));
}

void MapBigCityData::UpdateBigCity(int32_t index, std::shared_ptr<MapBigCity> city) {
  // The city that stood here may belong to another alliance, whose list would otherwise keep it.
  RemoveBigCity(index);
  if (!_bigCityColor.Contains(city->AlianceID))
    _bigCityColor.Add(city->AlianceID, ColorOfAlliance(city->AlianceID, _bigCityColor.Count()));
  _bigCityByAllianceDic[city->AlianceID].Set(index, city);
  _bigCityDic.Set(index, std::move(city));
}

void MapBigCityData::RemoveBigCity(int32_t index) {
  std::shared_ptr<MapBigCity> city = _bigCityDic.Get(index);
  if (!city) return;
  _bigCityDic.Remove(index);
  // The list is found by the city's present AlianceID, so that must not change while the city is
  // stored.
  _bigCityByAllianceDic[city->AlianceID].Remove(index);
}

void MapBigCityData::Dispose() {
  _bigCityDic.Clear();
  _bigCityByAllianceDic.Clear();
}

}  // namespace HotFix_Project
