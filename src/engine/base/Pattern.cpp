/*
 * Compiles regular expressions with PCRE2 and finds their matches in UTF-8 text. The constructor
 * compiles once or throws with the place of the error; Find runs the compiled code from a given
 * byte, and FindAll repeats Find from the end of each match.
 */
#include "engine/base/Pattern.h"

// Has to come before the include: it makes the plain names, such as pcre2_match, stand for the
// 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <stdexcept>
#include <string>

namespace Engine {

namespace {

template <auto free>
struct Free {
  template <class T>
  void operator()(T* thing) const {
    free(thing);
  }
};

PCRE2_SPTR Letters(std::string_view text) {
  return reinterpret_cast<PCRE2_SPTR>(text.data() ? text.data() : "");  // none would count as an error
}

}  // namespace

struct Pattern::Code {
  std::unique_ptr<pcre2_code, Free<pcre2_code_free_8>> code;
};

Pattern::Pattern(std::string_view expression) {
  int error = 0;
  PCRE2_SIZE place = 0;
  // Texts come from outside: bytes that are no UTF-8 match nothing.
  pcre2_code* compiled =
      pcre2_compile(Letters(expression), expression.size(), PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF,
                    &error, &place, nullptr);
  if (!compiled) {
    PCRE2_UCHAR message[256];
    pcre2_get_error_message(error, message, sizeof message);
    throw std::runtime_error("\"" + std::string(expression) + "\", letter " + std::to_string(place) + ": " +
                             reinterpret_cast<const char*>(message));
  }
  code = std::make_unique<const Code>(decltype(Code::code)(compiled));
}
// Defined here because deleting the code needs the complete type.
Pattern::~Pattern() = default;

std::optional<Pattern::Match> Pattern::Find(std::string_view text, size_t from) const {
  std::unique_ptr<pcre2_match_data, Free<pcre2_match_data_free_8>> data(
      pcre2_match_data_create_from_pattern(code->code.get(), nullptr));
  // The whole text goes in along with the start, not just its rest, so that ^ and lookbehinds see
  // what comes before.
  int count = pcre2_match(code->code.get(), Letters(text), text.size(), from, 0, data.get(), nullptr);
  // Errors while matching are negative as well and count as no match.
  if (count <= 0) return {};
  const PCRE2_SIZE* places = pcre2_get_ovector_pointer(data.get());
  Match match{places[0], {}};
  for (uint32_t i = 0; i < pcre2_get_ovector_count(data.get()); i++) {
    // In (a)|(b) on "a", the second group takes no part. It is given as empty, so that the later
    // groups keep their numbers.
    bool tookPart = places[2 * i] != PCRE2_UNSET;
    match.groups.push_back(tookPart ? text.substr(places[2 * i], places[2 * i + 1] - places[2 * i]) : "");
  }
  return match;
}

std::vector<Pattern::Match> Pattern::FindAll(std::string_view text) const {
  std::vector<Match> all;
  // The end itself is tried too, for an empty match there: a* on "baa" gives an empty one at 0,
  // "aa" at 1 and an empty one at 3.
  for (size_t from = 0; from <= text.size();) {
    std::optional<Match> match = Find(text, from);
    if (!match) break;
    from = match->End();
    if (match->groups[0].empty()) from++;  // else it would be found again and again
    all.push_back(std::move(*match));
  }
  return all;
}

}  // namespace Engine
