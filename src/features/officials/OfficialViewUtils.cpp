#include "features/officials/OfficialViewUtils.h"

#include <iterator>

namespace HotFix_Project {

const char* OfficialViewUtils::GetTypeSpr(int32_t mainType) {
  constexpr const char* ofCity[] = {
      "", "gz_txt_build", "gz_txt_recruit", "gz_txt_train", "gz_txt_remedy", "gz_txt_collect"};
  if (mainType >= 0 && mainType < std::ssize(ofCity)) return ofCity[mainType];
  bool isExpedition = (mainType >= 91 && mainType <= 94) || mainType == 99;
  return isExpedition ? "gz_txt_army" : "";
}

}  // namespace HotFix_Project
