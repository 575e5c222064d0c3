/*
 * Keeps one account in the preferences, made from the clock on first reading and saved at once, so
 * that later calls return the same one.
 */
#include "gateway/platform/AccountUtils.h"

#include "Code/Framework/core/GamePrefs.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"

namespace HotFix_Project::VQD {

using Frame::Utils::GamePrefs;

void AccountUtils::SaveAccount(const std::string& account) {
  GamePrefs::SetString(SaveAccountKey, account);
  GamePrefs::Save();
}

// Two calls within the same millisecond give the same account.
int64_t AccountUtils::CreateRandomAccount() { return Engine::Time().LocalMilliseconds(); }

std::string AccountUtils::GetSaveAccount() {
  std::string account = GamePrefs::GetString(SaveAccountKey);
  if (account.empty()) {
    account = Engine::ToText(CreateRandomAccount());
    SaveAccount(account);
  }
  return account;
}

}  // namespace HotFix_Project::VQD
