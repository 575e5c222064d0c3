// The accounts that have been entered here, the latest first.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Text.h"

namespace HotFix_Project {

struct AccountHistory {
  std::vector<std::string> accounts;

  void Choose(const std::string& account) {
    std::erase(accounts, account);
    accounts.insert(accounts.begin(), account);
  }
  // What is worth keeping of it.
  std::string Latest() const {
    constexpr size_t most = 5;
    return Engine::Join(
        {accounts.begin(), accounts.begin() + static_cast<std::ptrdiff_t>(std::min(most, accounts.size()))},
        ",");
  }
};

}  // namespace HotFix_Project
