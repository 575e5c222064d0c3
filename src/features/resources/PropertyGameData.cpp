/*
 * Reads single numbers and the portrait from the current player's state, and turns property values
 * into text. A list entry first settles its rounding in CountStrWithIntFormat, and
 * FormatPropertyValueWithOutSymbol then picks the format by show type.
 */
#include "features/resources/PropertyGameData.h"

#include <cmath>

#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Text.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

double PropertyGameData::GetSpecificPlayerData(int32_t key) const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  if (!player || !player->propModule || !player->propModule->propMap) return 0;
  const double* value = player->propModule->propMap->datas.Find(key);
  return value ? *value : 0;
}

std::string PropertyGameData::PlayerHead() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  return player && player->playerInfo ? player->playerInfo->head.value_or("") : "";
}

std::string PropertyUtils::FormatPropertyValueWithOutSymbol(float value, ShowType showType) {
  if (showType == ShowType::Time) {
    // The value is in seconds. The sign is taken off here and put back as text, so -1.5 becomes
    // 1500 milliseconds behind a "-".
    auto milliseconds = Engine::SaturateToInt64(std::abs(value * 1000));
    return (value < 0 ? "-" : "") + TimeUtils::GetMillisecondToStr(milliseconds);
  }
  bool isShare = showType == ShowType::Percent;
  return Engine::FormatNumber(value, isShare ? "0.##%;-0.##%;+0%" : "0.##;-0.##;+0");
}

std::string PropertyViewModel::CountStrWithIntFormat() const {
  auto showType = PropertyKey.Meta ? PropertyKey.Meta->ShowType() : PropertyUtils::ShowType::None;
  bool isShare = showType == PropertyUtils::ShowType::Percent;
  // Shares stay unrounded, since 0.05 would become 0 instead of "5%". Other amounts go to the
  // nearest whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
  float shown = isShare ? Count : static_cast<float>(Engine::RoundHalfToEven(Count));
  return PropertyUtils::FormatPropertyValueWithOutSymbol(shown, showType);
}

}  // namespace HotFix_Project
