// A regular expression, with Perl's rules and Unicode letters. Places count bytes of the text. An expression
// that takes forever on some text finds nothing there.
//
//   static const Pattern link("https?://([^/]+)");
//   for (const Pattern::Match& match : link.FindAll(text)) hosts.emplace_back(match[1]);
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

namespace Engine {

class Pattern {
 public:
  struct Match {
    size_t start = 0;
    std::vector<std::string_view> groups;  // the whole match, then each group; one that took no part is empty

    std::string_view operator[](size_t group) const { return groups[group]; }
    size_t End() const { return start + groups[0].size(); }
  };

  // Throws std::runtime_error for what is no expression.
  explicit Pattern(std::string_view expression);
  ~Pattern();

  std::optional<Match> Find(std::string_view text, size_t from = 0) const;
  std::vector<Match> FindAll(std::string_view text) const;

 private:
  struct Code;
  std::unique_ptr<const Code> code;
};

}  // namespace Engine
