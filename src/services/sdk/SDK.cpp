#include "services/sdk/SDK.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace Logic {

void BILog::UserClick(const std::string& controlID, const std::string& fromPageID,
                      const std::string& toPageID, const std::vector<std::string>& args) {
  if (!IsDebug) return;
  std::string list = args.empty() ? "" : Engine::Json::Array({args.begin(), args.end()}).Write();
  Engine::Log("UserClick:ctrlID " + controlID + " FromPageID " + fromPageID + " ToPageID " + toPageID +
              " args " + list);
}

}  // namespace Logic
