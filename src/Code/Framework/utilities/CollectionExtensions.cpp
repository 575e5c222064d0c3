/*
 * Turns loosely typed values into one wanted kind by first reading each as a text with an optional
 * number; where there is a number, the numeric and switch conversions use it and do not parse the
 * text.
 */
#include "Code/Framework/utilities/CollectionExtensions.h"

#include "Code/Framework/texts/Parsing.h"

namespace HotFix_Project {

namespace {

template <class... T>
Engine::FormatArgument PlainValue(const std::any& value) {
  // std::any matches exact types alone, so at most one cast succeeds; an empty value or an
  // unlisted type leaves this unset and throws.
  std::optional<Engine::FormatArgument> plain;
  ((plain || !std::any_cast<T>(&value) ? void() : void(plain.emplace(*std::any_cast<T>(&value)))), ...);
  if (!plain) throw std::runtime_error("A value of this kind is neither a number nor a text");
  return *plain;
}

Engine::FormatArgument Read(const std::any& value) {
  if (const bool* isOn = std::any_cast<bool>(&value)) {
    Engine::FormatArgument plain = *isOn;
    // Set by hand so that a switch reads as 1 or 0 where a number is wanted.
    plain.number = *isOn;
    return plain;
  }
  return PlainValue<std::string, const char*, int32_t, int64_t, float, double, int8_t, uint8_t, int16_t,
                    uint16_t, uint32_t, uint64_t>(value);
}

}  // namespace

float ToFloat(const std::any& value) {
  Engine::FormatArgument plain = Read(value);
  return plain.number ? static_cast<float>(*plain.number) : ::Frame::Utils::ParseStrictly<float>(plain.text);
}

int32_t ToInt(const std::any& value) {
  Engine::FormatArgument plain = Read(value);
  if (!plain.number) return ::Frame::Utils::ParseStrictly<int32_t>(plain.text);
  // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  double whole = Engine::RoundHalfToEven(*plain.number);
  int32_t result = Engine::SaturateToInt32(whole);
  // 3e9 saturates to 2147483647, which differs, so a number out of range throws instead of being
  // cut; NaN differs from everything and throws too.
  if (result != whole) throw std::runtime_error(plain.text + " is too large");
  return result;
}

bool ToBool(const std::any& value) {
  Engine::FormatArgument plain = Read(value);
  if (plain.number) return *plain.number != 0;
  std::optional<bool> read = Engine::ParseBool(plain.text);
  if (!read) throw std::runtime_error("\"" + plain.text + "\" is neither true nor false");
  return *read;
}

std::string ToString(const std::any& value) { return Read(value).text; }

}  // namespace HotFix_Project
