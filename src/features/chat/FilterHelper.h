// Finds banned words in a text, and masks them. Characters are UTF-16 units. A word's first one is found in
// any case and width, the others as they are written; whatever is neither a Chinese character nor an ASCII
// letter or digit may stand between them. Of the words with the same first character the earliest one in the
// list that fits counts, not the longest.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace HotFix_Project {

class FilterHelper {
 public:
  // Words that repeat the one before them leave the list.
  explicit FilterHelper(std::vector<std::string>& words);

  // Each banned span, with what stands within it, becomes as many mask characters.
  std::string Filter(std::string_view text, char mask);
  bool Contain(std::string_view text) const;
  const std::vector<std::string>& IllegalWords() const { return illegalWords; }  // found by Filter

  static char16_t ToDBC(char16_t unit);  // of the common width, and small

 private:
  // Where a banned word that begins there ends; the same place when none does.
  size_t EndOfWordAt(size_t begin, const std::u16string& text, const std::vector<size_t>& nextLetter) const;

  std::unordered_map<char16_t, std::vector<std::u16string>>
      groups;  // the rest of each word, by its first one
  std::vector<std::string> illegalWords;
};

}  // namespace HotFix_Project
