// What a land or a city yields in an hour, as its panel shows it: "4 / h", in the language in which it was
// first asked for.
#pragma once

#include <cstdint>
#include <string>

namespace Game::Meta {

class PerHourOutput {
 public:
  const std::string& Text(int32_t thousandthsPerSecond) const;

 private:
  mutable std::string text;
};

}  // namespace Game::Meta
