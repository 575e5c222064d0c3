// Draws the flags of art/Flags.txt as pictures of the atlas "Flags". After a flag's name stand its layers, in
// units of 120 by 80, places being those of the middle:
//
//   rows, columns    COLOUR[*SHARE]...          cross, nordic, saltire   COLOUR WIDTH
//   disc, half       COLOUR X Y RADIUS          ring                     COLOUR X Y RADIUS WIDTH
//   star             COLOUR X Y RADIUS [POINTS] hoist                    COLOUR REACH
//   box              COLOUR LEFT TOP WIDTH HEIGHT       union            LEFT TOP WIDTH HEIGHT
//   poly             COLOUR X,Y X,Y...          bird, leaf, tree, shield COLOUR X Y SIZE
#include "engine/base/Text.h"
#include "tools/content/Art.h"

namespace Content {

using namespace Engine;

namespace {

// Softer than cloth is, to stand beside the other pictures.
const std::map<std::string, std::string> colors{
    {"red", "#BC3A30"},    {"blue", "#2D4F87"},  {"lightblue", "#6CA6CC"}, {"green", "#3F7F47"},
    {"yellow", "#F0BE3E"}, {"white", "#FBF3E0"}, {"black", "#33291F"},     {"orange", "#DF8637"},
    {"maroon", "#7D2433"}, {"brown", "#7A4E2C"}};

// Around 0 0, about 30 high.
const std::map<std::string, std::string> charges{
    {"bird",
     "M0-15c3 0 4 3 3 6 4-1 8-6 15-5-2 3-1 5-2 8 2 0 0 5-2 6 0 3-4 6-9 6l4 7-5-2-4 5-4-5-5 2 4-7c-5 "
     "0-9-3-9-6-2-1-4-6-2-6"
     "-1-3 0-5-2-8 7-1 11 4 15 5-1-3 0-6 3-6z"},
    {"leaf",
     "M0-17l4 7 4-2-1 9 5-5 2 4 5-1-2 6 3 2-9 7 1 4-10-2v7h-4v-7l-10 2 1-4-9-7 3-2-2-6 5 1 2-4 5 5-1-9 4 2z"},
    {"tree", "M0-16l8 9-4-1 9 9-5-1 8 10H3v6h-6v-6h-13l8-10-5 1 9-9-4 1z"},
    {"shield", "M-11-14h22v13c0 8-5 12-11 15-6-3-11-7-11-15z"}};

// Gathers the layers of one flag as SVG text, in the order of their calls, so a later layer covers
// an earlier one. The list and the line number serve only the messages of mistakes. The list is
// held by reference and must outlive the flag.
class Flag {
 public:
  Flag(const Source& list, int line) : list(list), line(line) {}

  void Add(const std::vector<std::string>& words) {
    const std::string& kind = words[0];
    // The order of these checks matters: a union has no colour of its own, and stripes may carry a
    // share, as in "red*2", which ColorOf would refuse as a name.
    if (kind == "union") return AddUnion(NumbersOf(words, 1, 4));
    if (words.size() < 2) throw Mistake(list, line, "a colour is missing");
    if (kind == "rows" || kind == "columns") return AddStripes(words);
    const std::string color = ColorOf(words[1]);
    if (kind == "poly") {
      // The corners already have the form that SVG wants, X,Y with spaces between, so they are put
      // together again as they stand.
      std::string corners = Join({words.begin() + 2, words.end()}, " ");
      svg += "<polygon fill='" + color + "' points='" + corners + "'/>";
    } else if (auto charge = charges.find(kind); charge != charges.end()) {
      // The last number is a factor and not a length: as a charge is about 30 high, 0.5 makes it
      // about 15. The shift stands before the scaling, so the place itself isn't scaled.
      std::vector<float> at = NumbersOf(words, 2, 3);
      svg += "<path fill='" + color + "' transform='translate(" + ToText(at[0]) + " " + ToText(at[1]) +
             ") scale(" + ToText(at[2]) + ")' d='" + charge->second + "'/>";
    } else if (kind == "disc") {
      std::vector<float> at = NumbersOf(words, 2, 3);
      AddCircle("fill='" + color + "'", at);
    } else if (kind == "ring") {
      std::vector<float> at = NumbersOf(words, 2, 4);
      AddCircle("fill='none' stroke='" + color + "' stroke-width='" + ToText(at[3]) + "'", at);
    } else if (kind == "half") {
      // The lower half of a disc: the arc runs from the left end through the bottom to the right
      // end, and z closes it along the middle. For 60 40 20 the path is "M40 40a20 20 0 0 0 40
      // 0z".
      std::vector<float> at = NumbersOf(words, 2, 3);
      AddPath(color, "M" + ToText(at[0] - at[2]) + " " + ToText(at[1]) + "a" + ToText(at[2]) + " " +
                         ToText(at[2]) + " 0 0 0 " + ToText(2 * at[2]) + " 0z");
    } else if (kind == "box") {
      AddBox(color, NumbersOf(words, 2, 4));
    } else if (kind == "star") {
      // A star without POINTS has five words, so a sixth means that four numbers are wanted.
      AddStar(color, NumbersOf(words, 2, words.size() > 5 ? 4 : 3));
    } else if (kind == "hoist") {
      AddPath(color, "M0 0L" + words.at(2) + " 40 0 80z");
    } else if (kind == "cross" || kind == "nordic") {
      // The upright bar of a nordic cross stands nearer to the hoist. With a width of 16 it covers
      // 36 to 52 there, and 52 to 68 in a plain cross, while the level bar covers 32 to 48 in
      // both.
      float wide = NumbersOf(words, 2, 1)[0], middle = kind == "cross" ? 60 : 44;
      AddBox(color, {middle - wide / 2, 0, wide, 80});
      AddBox(color, {0, 40 - wide / 2, 120, wide});
    } else if (kind == "saltire") {
      AddLines(color, NumbersOf(words, 2, 1)[0], "M0 0l120 80M0 80L120 0");
    } else {
      throw Mistake(list, line, "\"" + kind + "\" is no layer of a flag");
    }
  }

  // With round corners and an ink line, like everything that one holds.
  std::string Draw() const {
    // Layers may reach over the edges, as the cloth's clip path cuts them to the round corners.
    // The ink line comes after the clipped group, because inside it the outer half of the line
    // would be cut away.
    return "<svg xmlns='http://www.w3.org/2000/svg' width='120' height='80'><clipPath id='cloth'>"
           "<rect x='3' y='3' width='114' height='74' rx='8'/></clipPath><g clip-path='url(#cloth)'>" +
           svg +
           "<path class='shine' d='M0 0h120v10H0z' opacity='.5'/><path class='shade' d='M0 72h120v8H0z' "
           "opacity='.6'/></g>" +
           "<rect class='hollow ink' x='3' y='3' width='114' height='74' rx='8'/></svg>";
  }

 private:
  std::string ColorOf(const std::string& name) const {
    auto color = colors.find(name);
    if (color == colors.end()) throw Mistake(list, line, "\"" + name + "\" is no colour of a flag");
    return color->second;
  }
  // Takes all words from the first one on as numbers. A word that is none is skipped, and the two
  // counts then find it: "disc red 60 40 x" has enough words but a number too few, and "disc red
  // 60 40 20 x" enough numbers but a word too many.
  std::vector<float> NumbersOf(const std::vector<std::string>& words, size_t first, size_t count) const {
    std::vector<float> numbers;
    for (size_t i = first; i < words.size(); i++)
      if (std::optional<double> number = ParseDouble(words[i]))
        numbers.push_back(static_cast<float>(*number));
    if (numbers.size() != count || words.size() != first + count)
      throw Mistake(list, line, "\"" + words[0] + "\" has other numbers");
    return numbers;
  }

  void AddPath(const std::string& color, const std::string& path) {
    svg += "<path fill='" + color + "' d='" + path + "'/>";
  }
  void AddLines(const std::string& color, float wide, const std::string& path) {
    svg += "<path fill='none' stroke='" + color + "' stroke-width='" + ToText(wide) + "' d='" + path + "'/>";
  }
  void AddCircle(const std::string& look, const std::vector<float>& at) {
    svg += "<circle " + look + " cx='" + ToText(at[0]) + "' cy='" + ToText(at[1]) + "' r='" + ToText(at[2]) +
           "'/>";
  }
  void AddBox(const std::string& color, const std::vector<float>& at) {
    svg += "<rect fill='" + color + "' x='" + ToText(at[0]) + "' y='" + ToText(at[1]) + "' width='" +
           ToText(at[2]) + "' height='" + ToText(at[3]) + "'/>";
  }
  // Tips and notches take turns, beginning with a tip straight up. Five points give ten corners 36
  // degrees apart, and with a radius of 10 the notches lie 4 from the middle. The share for the
  // notches depends on the number of points.
  void AddStar(const std::string& color, const std::vector<float>& at) {
    const int points = at.size() > 3 ? static_cast<int>(at[3]) : 5;
    const float inner = points == 5 ? 0.4f : points == 4 ? 0.42f : 0.58f;
    std::string corners;
    for (int i = 0; i < 2 * points; i++) {
      float angle = glm::pi<float>() * static_cast<float>(i) / static_cast<float>(points),
            reach = at[2] * (i % 2 ? inner : 1);
      corners +=
          ToText(at[0] + reach * std::sin(angle)) + "," + ToText(at[1] - reach * std::cos(angle)) + " ";
    }
    svg += "<polygon fill='" + color + "' points='" + corners + "'/>";
  }
  void AddStripes(const std::vector<std::string>& words) {
    std::vector<std::pair<std::string, float>> stripes;
    // The sum of the shares must be known before the first box is placed. For "rows red*2 white
    // blue" it is 4: red begins at 0, white at 2 * 80 / 4 = 40 and blue at 60, and each goes down
    // to 80. A missing or unreadable share counts as 1.
    float all = 0, from = 0;
    for (size_t i = 1; i < words.size(); i++) {
      std::vector<std::string> parts = Split(words[i], "*");
      stripes.emplace_back(ColorOf(parts[0]),
                           parts.size() > 1 ? static_cast<float>(ParseDouble(parts[1]).value_or(1)) : 1);
      all += stripes.back().second;
    }
    // Each reaches under the next, so that nothing shows between them.
    for (const auto& [color, share] : stripes) {
      if (words[0] == "rows") {
        AddBox(color, {0, from * 80 / all, 120, 80 - from * 80 / all});
      } else {
        AddBox(color, {from * 120 / all, 0, 120 - from * 120 / all, 80});
      }
      from += share;
    }
  }
  // The inner svg has its own view of 120 by 80, so the same numbers serve any size: in a box of
  // 60 by 40 everything is halved. It stays open while the layers are added and has to be closed
  // after them.
  void AddUnion(const std::vector<float>& at) {
    svg += "<svg x='" + ToText(at[0]) + "' y='" + ToText(at[1]) + "' width='" + ToText(at[2]) + "' height='" +
           ToText(at[3]) + "' viewBox='0 0 120 80'>";
    AddBox(ColorOf("blue"), {0, 0, 120, 80});
    // White goes below red and is wider, which leaves an edge of 5.5 on both sides of the
    // diagonals, (17 - 6) / 2, and of the upright cross, (27 - 16) / 2. The cross comes last to
    // cover the diagonals where they meet.
    AddLines(ColorOf("white"), 17, "M0 0l120 80M0 80L120 0");
    AddLines(ColorOf("red"), 6, "M0 0l120 80M0 80L120 0");
    AddLines(ColorOf("white"), 27, "M60 0v80M0 40h120");
    AddLines(ColorOf("red"), 16, "M60 0v80M0 40h120");
    svg += "</svg>";
  }

  const Source& list;
  const int line;
  std::string svg;
};

}  // namespace

// Replaces the list among the sources by one SVG source for each flag, so later steps find them
// like drawn files. Without a list nothing happens. Of two flags with one name the later one
// stays.
void DrawFlags(std::map<std::string, Source>& sources) {
  auto list = sources.find("art/Flags.txt");
  if (list == sources.end()) return;
  int number = 0;
  for (const std::string& line : Split(AsText(list->second.bytes), "\n")) {
    number++;
    std::vector<std::string> words = Split(line, " \r", true);
    if (words.empty() || words[0].starts_with('#')) continue;
    const std::string name = "art/Flags/" + words[0] + ".svg";
    Flag flag(list->second, number);
    // Everything behind the name is split into layers at semicolons, and each layer into words.
    for (const std::string& layer : Split(line.substr(line.find(words[0]) + words[0].size()), ";", true))
      flag.Add(Split(layer, " \r", true));
    const std::string svg = flag.Draw();
    // Adding to a std::map leaves its iterators and references valid, so the list can still be
    // read through this loop. It is erased only afterwards, as each Flag refers to it.
    sources[name] = {name, {svg.begin(), svg.end()}};
  }
  sources.erase(list);
}

}  // namespace Content
