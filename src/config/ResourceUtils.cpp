/*
 * Passes the amount on to CommonUtil::GetResourceString, which does all the formatting.
 */
#include "config/ResourceUtils.h"

#include "Code/Framework/utilities/CommonUtil.h"

namespace HotFix_Project {

std::string ResourceUtils::GetResourceShowStr(int64_t count) { return CommonUtil::GetResourceString(count); }

}  // namespace HotFix_Project
