// Why none of the player's soldiers can march at the moment, and what would help.
#pragma once

#include <string>

namespace HotFix_Project::VQD {

struct AttackAdvice {
  std::string reason;  // in a few words, for the card of a land
  std::string help;    // a sentence

  static AttackAdvice WhyNobodyMarches();
};

}  // namespace HotFix_Project::VQD
