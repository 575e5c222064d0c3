// An island drawn with letters, one for each land, the far side first. "@" is the city, in whose middle the
// island has its origin. Before the lands, after which an empty line comes, stand the letters' meanings:
//
//   p wood region=forest pine*7 bush*2     what the ground is, what the region is for the game, and what
//                                          stands on it: so many at chance places beside the middle
//   V grass place=Village|Village2         a template in the middle, or one of several
//
// NAME.land becomes
//   NAME/Shapes, NAME/Grounds   textures from which a shader draws the ground: how far inside the land, a
//                               wood and a field a place lies, and a rock and a road; and the last channel
//                               is a slow change of tone, or on the sea how far the coast is
//   NAME/Paint                  how the brush went (GroundPaint.cpp)
//   NAME/Inland, NAME/Sea       meshes of the ground where no coast is near, on land and on the sea
//   NAME/Shore                  and elsewhere
//   NAME/Water                  a mesh over the sea near the coast
//   NAME/Pieces                 what stands on the lands: "sprite x z size"
//   NAME/Places                 a template with all regions and places
#include "engine/base/Text.h"
#include "engine/draw/Image.h"
#include "engine/draw/ReadyPixels.h"
#include "map/draw/MapResTypeCom.h"
#include "tools/content/Art.h"
#include "tools/content/Chance.h"

namespace Content {

using namespace Engine;

namespace {

constexpr int texels = 8;      // of the textures, to a land
constexpr int finer = 3;       // samples to a texel
constexpr float landSize = 2;  // units
constexpr float seaReach = 4;  // units from the coast, in equal steps
constexpr int beyond = 200;    // lands of open sea around the letters
constexpr const char* grounds[] = {"sea", "grass", "wood", "field", "rock", "road"};
enum Ground { Sea, Grass, Wood, Field, Rock, Road };

struct Piece {
  std::string name;
  int count = 1;
  bool isLarge = false, shines = false;
};
struct Standing {
  const Piece* piece;
  Vector2 place;
  float size;
};
struct Meaning {
  int ground = Grass;
  std::string region, place;
  std::vector<Piece> pieces;
};

class Island {
 public:
  explicit Island(const Source& source) {
    std::vector<std::string> lines = Split(AsText(source.bytes), "\n");
    size_t i = 0;
    for (; i < lines.size() && !Trim(lines[i]).empty(); i++)
      if (!lines[i].starts_with('#')) ReadMeaning(source, static_cast<int>(i) + 1, lines[i]);
    for (i++; i < lines.size(); i++)
      if (!lines[i].empty()) rows.push_back(lines[i]);
    for (const std::string& row : rows) width = std::max(width, static_cast<int>(row.size()));
    height = static_cast<int>(rows.size());
    for (int z = 0; z < height; z++)
      for (int x = 0; x < width; x++)
        if (LetterAt(x, z) == '@') city = {x, z};
    if (city.x < 0) throw Mistake(source, static_cast<int>(lines.size()), "there is no city, @");
  }

  // Columns from the left, rows from the near side.
  char LetterAt(int x, int z) const {
    if (x < 0 || z < 0 || x >= width || z >= height) return '~';
    const std::string& row = rows[static_cast<size_t>(height - 1 - z)];
    return static_cast<size_t>(x) < row.size() ? row[static_cast<size_t>(x)] : '~';
  }
  const Meaning& At(int x, int z) const {
    static const Meaning sea{Sea, "", "", {}};
    auto found = meanings.find(LetterAt(x, z));
    return found == meanings.end() ? sea : found->second;
  }
  Vector2 MiddleOf(int x, int z) const { return Vector2(x - city.x, z - city.y) * landSize; }

  int width = 0, height = 0;
  Vector2Int city{-1};

 private:
  void ReadMeaning(const Source& source, int line, const std::string& text) {
    std::vector<std::string> words = Split(text, " \r", true);
    auto ground =
        words.size() < 2 ? std::end(grounds) : std::find(std::begin(grounds), std::end(grounds), words[1]);
    if (words.empty() || words[0].size() != 1 || ground == std::end(grounds))
      throw Mistake(source, line, "this is not \"letter ground\"");
    Meaning& meaning = meanings[words[0][0]];
    meaning.ground = static_cast<int>(ground - std::begin(grounds));
    for (size_t i = 2; i < words.size(); i++) {
      size_t star = words[i].find('*');
      if (words[i].starts_with("region=")) {
        meaning.region = words[i].substr(7);
        if (std::ranges::count(HotFix_Project::mapResNames, meaning.region) == 0)
          throw Mistake(source, line, "\"" + meaning.region + "\" is no region");
      } else if (words[i].starts_with("place=")) {
        meaning.place = words[i].substr(6);
      } else {
        Piece& piece = meaning.pieces.emplace_back();
        if (star != std::string::npos) piece.count = ParseInt32(words[i].substr(star + 1)).value_or(1);
        piece.isLarge = words[i].starts_with('^');
        piece.shines = words[i].substr(0, star).ends_with('!');
        piece.name = Replace(Replace(words[i].substr(0, star), "^", ""), "!", "");
      }
    }
  }

  std::map<char, Meaning> meanings;
  std::vector<std::string> rows;
};

// How many units inside the shape that the lands of a kind make each texel lies. Its edges are those of the
// lands, rounded and bent.
template <class Test>
std::vector<float> ShapeOf(const Island& island, Test belongs) {
  const int width = island.width * texels * finer, height = island.height * texels * finer;
  std::vector<bool> inside(size_t{1} * width * height);
  for (int v = 0; v < height; v++) {
    for (int u = 0; u < width; u++) {
      Vector2 place = (Vector2(u, v) + 0.5f) / static_cast<float>(texels * finer);
      place += (Vector2(Hills(place * 0.8f, 11), Hills(place * 0.8f, 12)) - 0.5f) * 0.9f;
      place += (Vector2(Hills(place * 2.6f, 13), Hills(place * 2.6f, 14)) - 0.5f) * 0.3f;
      Vector2 cell = glm::floor(place - 0.5f), share = place - 0.5f - cell;
      auto x = static_cast<int>(cell.x), z = static_cast<int>(cell.y);
      auto has = [&](int dx, int dz) { return belongs(x + dx, z + dz) ? 1.0f : 0.0f; };
      inside[size_t{1} * v * width + u] =
          Mix(Mix(has(0, 0), has(1, 0), share.x), Mix(has(0, 1), has(1, 1), share.x), share.y) > 0.5f;
    }
  }
  std::vector<float> in = DistancesTo(inside, width, height);
  inside.flip();
  std::vector<float> out = DistancesTo(inside, width, height);
  std::vector<float> shape(size_t{1} * island.width * texels * island.height * texels);
  for (int v = 0; v < height; v++)
    for (int u = 0; u < width; u++) {
      size_t from = size_t{1} * v * width + u;
      shape[size_t{1} * (v / finer) * island.width * texels + u / finer] +=
          (out[from] - in[from]) * landSize / (texels * finer) / (finer * finer);
    }
  return shape;
}

Bytes DrawShapes(const Island& island, const std::function<float(size_t at, int channel)>& value) {
  Image image(island.width * texels, island.height * texels, {0, 0, 0, 1});
  for (int v = 0; v < image.height; v++)
    for (int u = 0; u < image.width; u++) {
      size_t at = size_t{1} * v * image.width + u;
      image.Set(u, image.height - 1 - v, {value(at, 0), value(at, 1), value(at, 2), 1});
    }
  // Nothing smaller is kept: even when all of the island is seen, a texel is larger than a pixel.
  return ReadyPixels(image, false).Pack();
}

// Eight bits are coarse for a sharp edge, so small distances get most of them: with v from -1 to 1 the units
// are v * (0.6 + 3.4 * v * v).
float AsShare(float units) {
  float low = -1, high = 1;
  for (int i = 0; i < 16; i++) {
    float v = (low + high) / 2;
    (v * (0.6f + 3.4f * v * v) < units ? low : high) = v;
  }
  return (low + 1) / 2;
}

Bytes MakeShapes(const Island& island) {
  std::vector<float> shapes[3];
  InParallel(3, [&](size_t i) {
    constexpr int kinds[] = {Sea, Wood, Field};
    shapes[i] =
        ShapeOf(island, [&](int x, int z) { return (island.At(x, z).ground == kinds[i]) == (i > 0); });
  });
  return DrawShapes(island, [&](size_t at, int channel) { return AsShare(shapes[channel][at]); });
}

Bytes MakeGrounds(const Island& island) {
  std::vector<float> shapes[3];
  InParallel(3, [&](size_t i) {
    constexpr int kinds[] = {Rock, Road, Sea};
    shapes[i] = ShapeOf(island, [&](int x, int z) { return island.At(x, z).ground == kinds[i]; });
  });
  return DrawShapes(island, [&](size_t at, int channel) {
    if (channel < 2) return AsShare(shapes[channel][at]);
    if (shapes[2][at] > 0) return std::min(shapes[2][at] / seaReach, 1.0f);
    Vector2 place =
        Vector2(at % (island.width * texels), at / (island.width * texels)) / static_cast<float>(texels);
    return Hills(place * 0.45f, 21) * 0.65f + Hills(place * 1.3f, 22) * 0.35f;
  });
}

// Over all lands of a kind, also beyond the letters, as an OBJ file. Its texture is the island's.
template <class Test>
std::string MakeGround(const Island& island, Test belongs) {
  std::string text = "vn 0 1 0\n";
  int corners = 0;
  for (int z = -beyond; z < island.height + beyond; z++) {
    for (int x = -beyond; x < island.width + beyond; x++) {
      if (!belongs(x, z)) continue;
      const int start = x;
      while (x + 1 < island.width + beyond && belongs(x + 1, z)) x++;
      for (Vector2Int corner :
           {Vector2Int(start, z), Vector2Int(start, z + 1), Vector2Int(x + 1, z + 1), Vector2Int(x + 1, z)}) {
        Vector2 place = island.MiddleOf(corner.x, corner.y) - landSize / 2;
        text += "v " + ToText(place.x) + " 0 " + ToText(-place.y) + "\nvt " +
                ToText(static_cast<float>(corner.x) / static_cast<float>(island.width)) + " " +
                ToText(static_cast<float>(corner.y) / static_cast<float>(island.height)) + "\n";
      }
      std::string face = "f";
      for (int i = 4; i >= 1; i--) face += " " + ToText(corners + i) + "/" + ToText(corners + i) + "/1";
      text += face + "\n";
      corners += 4;
    }
  }
  return text;
}

// No land of the other kind, land or sea, is so near.
bool IsAllOneKind(const Island& island, int x, int z, int distance, bool sea) {
  for (int dx = -distance; dx <= distance; dx++)
    for (int dz = -distance; dz <= distance; dz++)
      if ((island.At(x + dx, z + dz).ground == Sea) != sea) return false;
  return true;
}
std::string MakeInland(const Island& island) {
  return MakeGround(island, [&](int x, int z) { return IsAllOneKind(island, x, z, 1, false); });
}
// The board's side reaches into the sea below the coast, so it keeps further away.
std::string MakeSea(const Island& island) {
  return MakeGround(island, [&](int x, int z) { return IsAllOneKind(island, x, z, 2, true); });
}
std::string MakeShore(const Island& island) {
  return MakeGround(island, [&](int x, int z) {
    return !IsAllOneKind(island, x, z, 1, false) && !IsAllOneKind(island, x, z, 2, true);
  });
}
std::string MakeWater(const Island& island) {
  return MakeGround(island, [&](int x, int z) {
    return island.At(x, z).ground == Sea && !IsAllOneKind(island, x, z, 2, true);
  });
}

// The middle of a land stays free for who stands on it, and so does the ground before him.
bool IsInTheWay(Vector2 place) { return std::abs(place.x) < 0.5f && place.y > -0.75f && place.y < 0.35f; }

std::vector<Standing> PiecesOn(const Island& island, int x, int z) {
  std::vector<Standing> standing;
  uint32_t seed = 100;
  for (const Piece& piece : island.At(x, z).pieces) {
    for (int i = 0; i < piece.count; i++) {
      Vector2 place(0);
      for (int attempt = 0; attempt < 12; attempt++) {
        place = (Vector2(Chance(x, z, seed), Chance(x, z, seed + 1)) - 0.5f) * 1.9f;
        seed += 2;
        if (piece.isLarge) place = {place.x * 0.5f, 0.55f + place.y * 0.15f};
        bool isFree = piece.isLarge || !IsInTheWay(place);
        for (const Standing& other : standing) isFree = isFree && glm::distance(place, other.place) > 0.42f;
        if (isFree) break;
      }
      if (!piece.isLarge && IsInTheWay(place)) continue;
      standing.push_back({&piece, place, 0.85f + 0.3f * Chance(x, z, seed + 7)});
    }
  }
  return standing;
}

std::string MakePieces(const Island& island) {
  std::string text;
  for (int z = island.height - 1; z >= 0; z--)
    for (int x = 0; x < island.width; x++)
      for (const Standing& standing : PiecesOn(island, x, z)) {
        Vector2 place = standing.place + island.MiddleOf(x, z);
        text += standing.piece->name + " " + ToText(place.x) + " " + ToText(place.y) + " " +
                ToText(standing.size) + "\n";
      }
  return text;
}

// Neighbours in a row are one region.
std::string MakePlaces(const Island& island) {
  std::string text = "<object>\n";
  auto place = [&](const std::string& name, Vector2 where) {
    text += "  <template path=\"Res/Templates/WorldMap/Static/" + name + "\" name=\"" + name +
            "\" position=\"" + ToText(where.x) + " 0 " + ToText(where.y) + "\"/>\n";
  };
  for (int z = 0; z < island.height; z++) {
    for (int x = 0; x < island.width; x++) {
      Vector2 middle = island.MiddleOf(x, z);
      if (const std::vector<std::string> places = Split(island.At(x, z).place, "|", true); !places.empty())
        place(places[static_cast<size_t>(Chance(x, z, 300) * static_cast<float>(places.size()))], middle);
      for (const Standing& standing : PiecesOn(island, x, z))
        if (standing.piece->shines) place("Light", middle + standing.place);
    }
  }
  for (int z = 0; z < island.height; z++) {
    for (int x = 0; x < island.width; x++) {
      const Meaning& meaning = island.At(x, z);
      if (meaning.region.empty()) continue;
      const Vector2 middle = island.MiddleOf(x, z);
      const int start = x;
      while (x + 1 < island.width && island.At(x + 1, z).region == meaning.region &&
             island.At(x + 1, z).place.empty())
        x++;
      auto lands = static_cast<float>(x - start + 1);
      text += "  <object name=\"" + meaning.region + "\" position=\"" +
              ToText(middle.x + (lands - 1) * landSize / 2) + " 0 " + ToText(middle.y) +
              "\"><BoxCollider size=\"" + ToText(lands * landSize) + " 1 " + ToText(landSize) +
              "\"/><MapResTypeCom type=\"" + meaning.region + "\"/></object>\n";
    }
  }
  return text + "</object>\n";
}

}  // namespace

bool PlanIsland(Plan& plan, const Source& source) {
  if (source.Ending() != "land") return false;
  auto island = std::make_shared<const Island>(source);
  auto add = [&](const char* name, const char* ending, const char* kind, auto make) {
    std::string path = source.Stem() + "/" + name;
    plan.products.push_back({path + ending,
                             {&source},
                             [island, make](const Product&) {
                               auto made = make(*island);
                               return Bytes(made.begin(), made.end());
                             },
                             kind,
                             {path}});
  };
  add("Shapes", ".pixels", "image", MakeShapes);
  add("Grounds", ".pixels", "image", MakeGrounds);
  add("Paint", ".pixels", "image", [](const Island&) { return ReadyPixels(PaintGround(), true).Pack(); });
  add("Inland", ".obj", "mesh", MakeInland);
  add("Sea", ".obj", "mesh", MakeSea);
  add("Shore", ".obj", "mesh", MakeShore);
  add("Water", ".obj", "mesh", MakeWater);
  add("Pieces", ".txt", "text", MakePieces);
  add("Places", ".xml", "template", MakePlaces);
  return true;
}

}  // namespace Content
