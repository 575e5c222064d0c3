// What the content build makes. Each rule looks at a source file and plans products; the build makes those
// whose sources have changed, side by side.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Files.h"

namespace Content {

using Engine::Bytes;

struct Source {
  std::string name;  // below content/, such as "Res/Audios/UI_open.sound"
  Bytes bytes;

  std::string Stem() const;    // "Res/Audios/UI_open"
  std::string Ending() const;  // "sound"
  std::string Title() const;   // "UI_open"
  int LineAt(ptrdiff_t offset) const;
};

// A mistake in a source, as "content/Res/Audios/UI_open.sound:3: what is wrong".
class Mistake : public std::runtime_error {
 public:
  Mistake(const Source& source, int line, const std::string& what);
};

struct Product {
  std::string file;                           // below the output folder
  std::vector<const Source*> sources;         // when one of them changes, it is made anew
  std::function<Bytes(const Product&)> make;  // on any thread; throws Mistake
  // Names by which the client loads it; none for a file that only others read.
  std::string kind;
  std::vector<std::string> paths;
};

class Plan {
 public:
  std::map<std::string, Source> sources;  // by name
  std::vector<Product> products;

  const Source* Find(const std::string& name) const;
  // The file as it is, under its own path.
  void Copy(const Source& source, std::string kind);
};

// One for each folder or ending that means something. A rule plans products for the sources that it knows
// and says whether this was one.
using Rule = bool (*)(Plan& plan, const Source& source);

bool PlanArt(Plan& plan, const Source& source);
bool PlanSound(Plan& plan, const Source& source);
bool PlanTexts(Plan& plan, const Source& source);
bool PlanObjects(Plan& plan, const Source& source);

}  // namespace Content
