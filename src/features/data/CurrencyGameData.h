// The player's gold and other currencies. Still to be written.
#pragma once

namespace HotFix_Project {

class CurrencyGameData {};

}  // namespace HotFix_Project
