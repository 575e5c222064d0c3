/*
 * Searches a text for banned words from its start on. The constructor groups the words by their
 * first unit. Filter and Contain make one table of next letters for the text, with which
 * EndOfWordAt steps over whatever stands between a word's characters. Filter goes on behind each
 * find, Contain stops at the first.
 */
#include "features/chat/FilterHelper.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace HotFix_Project {

namespace {

bool IsLetter(char16_t unit) {
  return (unit >= u'一' && unit <= u'龥') || (unit >= u'0' && unit <= u'9') ||
         (unit >= u'A' && unit <= u'Z') || (unit >= u'a' && unit <= u'z');
}

// For each place the next letter from there on; the text's length when there is none.
std::vector<size_t> NextLetters(const std::u16string& text) {
  // One entry more than the text has, so that its last place can look at the one behind. "a-b"
  // gives 0, 2, 2, 3.
  std::vector<size_t> next(text.size() + 1, text.size());
  for (size_t i = text.size(); i-- > 0;) next[i] = IsLetter(text[i]) ? i : next[i + 1];
  return next;
}

}  // namespace

FilterHelper::FilterHelper(std::vector<std::string>& words) {
  words.erase(std::ranges::unique(words).begin(), words.end());
  for (const std::string& word : words)
    if (std::u16string units = Engine::ToUtf16(word); !units.empty())
      groups[units[0]].push_back(units.substr(1));
}

char16_t FilterHelper::ToDBC(char16_t unit) {
  if (unit == u'\u3000') return u' ';
  // Width goes before case, so that U+FF21 becomes 'A' and then 'a'. The sign × is no capital: 32
  // further on stands ÷.
  if (unit >= u'！' && unit <= u'～') unit -= u'！' - u'!';
  bool isCapital = (unit >= u'A' && unit <= u'Z') || (unit >= u'À' && unit <= u'Þ' && unit != u'×');
  return isCapital ? unit + 32 : unit;
}

size_t FilterHelper::EndOfWordAt(size_t begin, const std::u16string& text,
                                 const std::vector<size_t>& nextLetter) const {
  auto group = groups.find(ToDBC(text[begin]));
  if (group == groups.end()) return begin;
  for (const std::u16string& rest : group->second) {
    // With the rest "b" and the text "a-b", end starts at 1, the next letter is at 2, and the word
    // ends at 3. A miss stops all_of, so an end beyond the table is never looked up.
    size_t end = begin + 1;
    bool fits = std::ranges::all_of(rest, [&](char16_t unit) {
      size_t letter = nextLetter[end];
      end = letter + 1;
      return letter < text.size() && text[letter] == unit;
    });
    if (fits) return end;
  }
  return begin;
}

std::string FilterHelper::Filter(std::string_view text, char mask) {
  std::u16string units = Engine::ToUtf16(text);
  const std::vector<size_t> nextLetter = NextLetters(units);
  bool isClean = true;
  for (size_t i = 0; i < units.size(); i++) {
    size_t end = EndOfWordAt(i, units, nextLetter);
    if (end == i) continue;
    isClean = false;
    illegalWords.push_back(Engine::FromUtf16(std::u16string_view(units).substr(i, end - i)));
    std::fill(units.begin() + static_cast<ptrdiff_t>(i), units.begin() + static_cast<ptrdiff_t>(end), mask);
    // The table was made before the masking, but it still holds from end on, and that is where the
    // loop continues.
    i = end - 1;
  }
  return isClean ? std::string(text) : Engine::FromUtf16(units);
}

bool FilterHelper::Contain(std::string_view text) const {
  const std::u16string units = Engine::ToUtf16(text);
  const std::vector<size_t> nextLetter = NextLetters(units);
  for (size_t i = 0; i < units.size(); i++)
    if (EndOfWordAt(i, units, nextLetter) != i) return true;
  return false;
}

}  // namespace HotFix_Project
