#include "features/rewards/RewardInfo.h"

#include "engine/base/Text.h"
#include "features/resources/CurrencyUtils.h"
#include "features/resources/ResourceUtils.h"
#include "ui/effects/TemplateConfig.h"

namespace HotFix_Project {

std::string BaseRewardInfo::GetShowCountStr() const { return "+ " + Engine::ToText(Count); }

const std::string& BaseRewardInfo::CountStr() const {
  if (countStr.empty()) countStr = GetShowCountStr();
  return countStr;
}

std::string ResourceRewardInfo::Icon() const { return CurrencyUtils::GetCurrencyIcon(ResourceType); }
std::string ResourceRewardInfo::Name() const { return CurrencyUtils::GetCurrencyShowName(ResourceType); }
std::string ResourceRewardInfo::Desc() const { return CurrencyUtils::GetCurrencyShowDesc(ResourceType); }
std::string ResourceRewardInfo::GetShowCountStr() const {
  return "+ " + ResourceUtils::GetResourceShowStr(Count);
}
std::shared_ptr<BaseTemplateConfig> ResourceRewardInfo::GetFlyToTargetObject() const {
  auto flying = std::make_shared<IconBottomTextTemplateConfig>();
  flying->Init(Icon(), CountStr(), 128, 128);
  return flying;
}

}  // namespace HotFix_Project
