// What the content build makes. Each rule looks at the source files that it knows and plans products; the
// build makes those whose sources have changed, side by side.
//
// A new kind of source is a new rule: a function that plans, named in the list in main.cpp.
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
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

// Shown as "content/Res/Audios/UI_open.sound:3: what is wrong".
class Mistake : public std::runtime_error {
 public:
  Mistake(const Source& source, int line, const std::string& what);
  Mistake(const Source& source, int line, int column, const std::string& what);  // ...:3:14: ...

 private:
  Mistake(const Source& source, const std::string& place, const std::string& what);
};

struct Product {
  std::string file;                                // below the output folder
  std::vector<const Source*> sources;              // when one of them changes, it is made anew
  std::function<Bytes(const Product& self)> make;  // on any thread; throws Mistake
  // By which the client loads it; no paths for a file that is found by its name alone.
  std::string kind;
  std::vector<std::string> paths;
  std::string form;  // what its bytes follow besides the sources; when it changes, it is made anew, too
};

class Plan {
 public:
  std::map<std::string, Source> sources;  // by name
  std::vector<Product> products;

  const Source* Find(const std::string& name) const;
  // The file as it is, under its own path.
  void Copy(const Source& source, std::string kind);
};

// Says whether it knows the source.
using Rule = bool (*)(Plan& plan, const Source& source);

bool PlanArt(Plan& plan, const Source& source);
bool PlanFilm(Plan& plan, const Source& source);
bool PlanSound(Plan& plan, const Source& source);
bool PlanModel(Plan& plan, const Source& source);
bool PlanTexts(Plan& plan, const Source& source);
bool PlanTable(Plan& plan, const Source& source);
bool PlanObjects(Plan& plan, const Source& source);
bool PlanIsland(Plan& plan, const Source& source);

// The bytes of an editable table.
Bytes CompileTable(const Source& source, bool isChinese = false);

// What follows from many sources together.
void PlanAtlases(Plan& plan);
void PlanTerrain(Plan& plan);
void PlanPieces(Plan& plan);

// The client reads all of its tables or none. Throws when there are tables, but not all.
void RequireAllTables(Plan& plan);

// Makes what has changed, and the catalogues. Says how many mistakes there were.
int Build(const Plan& plan, const std::string& output);
// Reads everything as the client will: fields and references that lead nowhere show here.
int Check(const std::string& output);

// Calls for every index up to the count, on all processors. The first exception comes out of it.
void InParallel(size_t count, const std::function<void(size_t index)>& work);

}  // namespace Content
