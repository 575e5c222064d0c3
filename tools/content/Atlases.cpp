// Atlases: the pictures in art/NAME and below become "Res/Atlas/NAME". art/names.txt tells the further names
// by which code asks for some of them, in the same atlas or in another one:
//
//   diamond = icon_gold Icon02Atlas/icon_gold
//
// Icons, flags and slots have a second picture, three times as large, for where a screen shows them large. It
// shows one or two of them, so they lie on small textures, and the others need not be in memory.
//
// "Res/Atlas/Index" tells which atlas has which sprites.
#include <algorithm>
#include <limits>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/draw/ReadyPixels.h"
#include "tools/content/Art.h"

namespace Content {

using namespace Engine;

namespace {

// In pixels, for the longer side. An icon of 90 to 120 gets a second picture of 270 to 360.
constexpr int32_t smallestIcon = 90, largestIcon = 120, largerScale = 3;
// The largest side of a texture for those second pictures, and for portraits.
constexpr int32_t largerTexture = 640, portraitsTexture = 512;
// Room for it is left by Place, and Paste fills it.
constexpr int32_t padding = 2;  // around each sprite, filled with its own edge

// One area of an atlas.
struct Drawing {
  const Source* source;  // an SVG file, or a model
  Words words;
  std::vector<std::string> names;
  std::optional<float> degrees = {};  // which way the model looks
};
using Drawings = std::vector<Drawing>;

// Which sprites there are

class Collector {
 public:
  // Names come last, because each of them refers to a picture collected before.
  explicit Collector(const Plan& plan) {
    for (const auto& [name, source] : plan.sources)
      if (name.starts_with("art/") && source.Ending() == "svg" && &source != SharedArt(plan))
        AddPicture(source);
    for (const Icon& icon : ListPortraits(plan)) {
      Drawing drawing{icon.model, {}, {}, icon.degrees};
      Add(icon.atlas, icon.model->Title(), drawing, *icon.model, 1);
      // The first picture of a name stays: a later one in another atlas doesn't replace it for
      // art/names.txt.
      pictures.emplace(icon.model->Title(), std::pair(icon.atlas, drawing));
    }
    if (const Source* names = plan.Find("art/names.txt")) AddNames(*names);
  }

  std::map<std::string, Drawings> atlases;

 private:
  // "art/Interface/people/princess.svg" goes to the atlas "Interface"; deeper folders make no
  // difference.
  void AddPicture(const Source& source) {
    std::vector<std::string> folders = Split(source.name, "/");
    if (folders.size() < 3) throw Mistake(source, 1, "pictures stand in a folder, which becomes their atlas");
    for (const auto& [name, words] : VariantsOf(source)) {
      Add(folders[1], name, {&source, words, {}}, source, 1);
      // Stored without names, so that a further atlas which takes this drawing begins with an
      // empty list of them.
      pictures.emplace(name, std::pair(folders[1], Drawing{&source, words, {}}));
    }
  }

  void AddNames(const Source& list) {
    std::vector<std::string> lines = Split(AsText(list.bytes), "\n");
    for (size_t i = 0; i < lines.size(); i++) {
      const int line = static_cast<int>(i) + 1;
      std::vector<std::string> words = Split(lines[i], " \r", true);
      // Empty lines and those that begin with # say nothing.
      if (words.empty() || words[0].starts_with('#')) continue;
      auto found = pictures.find(words[0]);
      if (words.size() < 3 || words[1] != "=") throw Mistake(list, line, "this is not \"picture = names\"");
      if (found == pictures.end()) throw Mistake(list, line, "there is no picture \"" + words[0] + "\"");
      // With the example at the top, "icon_gold" has no slash and joins the atlas of "diamond",
      // while "Icon02Atlas/icon_gold" puts the same drawing into the other atlas.
      for (size_t k = 2; k < words.size(); k++) {
        size_t slash = words[k].find('/');
        std::string atlas = slash == std::string::npos ? found->second.first : words[k].substr(0, slash);
        Add(atlas, words[k].substr(slash + 1), found->second.second, list, line);
      }
    }
  }

  // Gives a drawing one more name in an atlas. `from` and `line` tell whose mistake it is when the
  // name is taken.
  void Add(const std::string& atlas, const std::string& name, const Drawing& drawing, const Source& from,
           int line) {
    // A name is unique only within its atlas. When it is taken, `first` leads to the file that had
    // it before.
    auto [first, isNew] = owners.emplace(atlas + "/" + name, &from);
    if (!isNew)
      throw Mistake(from, line, "the sprite " + name + " stands in " + first->second->name + " too");
    Drawings& drawings = atlases[atlas];
    // The same file with the same words needs only one area, so a further name costs a line in the
    // table and no pixels.
    auto same = std::find_if(drawings.begin(), drawings.end(), [&](const Drawing& other) {
      return other.source == drawing.source && other.words == drawing.words;
    });
    // The insertion may move the whole list, so the iterator is taken anew from what it returns.
    if (same == drawings.end()) same = drawings.insert(same, drawing);
    same->names.push_back(name);
  }

  std::map<std::string, std::pair<std::string, Drawing>> pictures;  // by name: the atlas and the drawing
  std::map<std::string, const Source*> owners;                      // by atlas and name
};

// An atlas

struct Placed : AtlasPicture {
  int32_t x = 0, y = 0;  // of its left top corner in the atlas
};

// Puts pictures, in their order, where they leave the least empty below them, and says how many fit.
size_t Place(std::span<Placed> pictures, int32_t side, int32_t most) {
  // How far down the texture is taken, from each place to the next one.
  std::map<int32_t, int32_t> taken{{0, 0}, {side, most}};
  // Each entry of `taken` holds from its x up to the next entry's. The one at `side` is full to
  // the bottom, so whatever crosses the right edge finds no room. With a side of 100, a first
  // picture of 60 by 30 with padding turns {0: 0} into {0: 30, 60: 0}. One 50 wide then goes to x
  // = 0, y = 30, as from 60 it would end at 110.
  for (size_t i = 0; i < pictures.size(); i++) {
    Placed& picture = pictures[i];
    const int32_t width = picture.image.width + 2 * padding, height = picture.image.height + 2 * padding;
    // If no place is found this stays at `most`, and the test below ends the search.
    Vector2Int best(0, most);
    for (const auto& [x, start] : taken) {
      int32_t y = 0;
      // A picture rests on the lowest reaching of all the stretches it covers.
      for (auto below = taken.find(x); below != taken.end() && below->first < x + width; ++below)
        y = std::max(y, below->second);
      // Of equally high places the first, leftmost one stays.
      if (y < best.y) best = {x, y};
    }
    // Stops at the first that doesn't fit, without trying smaller ones behind it: the caller
    // relies on the placed ones being the first in the list.
    if (best.y + height > most) return i;
    picture.x = best.x + padding;
    picture.y = best.y + padding;
    // How far it is taken at the picture's right end has to be read before the stretches beneath
    // are erased. Where one begins exactly at `end`, emplace leaves it alone.
    const int32_t end = best.x + width, behind = std::prev(taken.upper_bound(end))->second;
    taken.erase(taken.lower_bound(best.x), taken.lower_bound(end));
    taken[best.x] = best.y + height;
    taken.emplace(end, behind);
  }
  return pictures.size();
}

// The padding on the left and above is already in x and y; only that on the right and below is
// added.
Vector2Int SizeOf(std::span<const Placed> pictures) {
  Vector2Int size(0);
  for (const Placed& picture : pictures)
    size = glm::max(size,
                    Vector2Int(picture.x + picture.image.width, picture.y + picture.image.height) + padding);
  return size;
}

// The same, on the texture that leaves the least of itself empty.
size_t PlaceWell(std::span<Placed> pictures, int32_t largest) {
  // The full width decides how many go on this texture. The narrower ones tried below must hold
  // just as many.
  const size_t count = Place(pictures, largest, largest);
  const std::span<Placed> placed = pictures.first(count);
  int32_t best = largest;
  int64_t least = std::numeric_limits<int64_t>::max();
  for (int32_t side = 64; side <= largest; side += 64) {
    // Each attempt overwrites the places of the one before, even when it fails.
    if (Place(placed, side, largest) < count) continue;
    const Vector2Int size = SizeOf(placed);
    // Multiplied in 64 bits. Of equal areas the narrowest stays, as it was tried first.
    if (int64_t{size.x} * size.y < least) {
      least = int64_t{size.x} * size.y;
      best = side;
    }
  }
  // The places left behind are those of the last attempt, so the best one is repeated.
  Place(placed, best, largest);
  return count;
}

void Paste(Image& atlas, const Placed& picture) {
  const Image& image = picture.image;
  for (int32_t y = -padding; y < image.height + padding; y++) {
    for (int32_t x = -padding; x < image.width + padding; x++) {
      // Outside of the picture the nearest pixel of its edge is taken, so that filtering at the
      // border of a sprite never meets its neighbour's colour.
      int32_t u = std::clamp(x, 0, image.width - 1), v = std::clamp(y, 0, image.height - 1);
      std::copy_n(&image.pixels[size_t{4} * (size_t{1} * v * image.width + u)], 4,
                  &atlas.pixels[size_t{4} * (size_t{1} * (picture.y + y) * atlas.width + picture.x + x)]);
    }
  }
}

Bytes MakeAtlas(const Drawings& drawings, const Source* shared) {
  // Both lists have their full size before the parallel work starts, and each task writes only to
  // its own index, so no lock is needed.
  std::vector<AtlasPicture> pictures(drawings.size()), larger(drawings.size());
  InParallel(drawings.size(), [&](size_t i) {
    const Drawing& drawing = drawings[i];
    const bool isPortrait = drawing.source->Ending() == "model";
    auto draw = [&](int32_t scale) -> AtlasPicture {
      return {isPortrait ? DrawPortrait(*drawing.source, drawing.degrees, shared, scale)
                         : Draw(*drawing.source, shared, drawing.words, scale),
              drawing.names};
    };
    pictures[i] = draw(1);
    if (isPortrait) pictures[i].largestTexture = portraitsTexture;
    const int32_t side = std::max(pictures[i].image.width, pictures[i].image.height);
    // The entry in `larger` then stays as it was made, with isLarger false, and is left out below.
    if (side < smallestIcon || side > largestIcon) return;
    // Drawn anew at three times the size instead of being stretched, so 100 pixels become 300
    // sharp ones.
    larger[i] = draw(largerScale);
    larger[i].isLarger = true;
    larger[i].largestTexture = largerTexture;
  });
  std::ranges::copy_if(larger, std::back_inserter(pictures), &AtlasPicture::isLarger);
  // An atlas comes into being only together with its first drawing, so there is one to take the
  // blame.
  return PackAtlas(std::move(pictures), *drawings[0].source, true);
}

// Adds a line for each sprite to the table.
Bytes PackSheet(std::span<const Placed> pictures, std::string& table) {
  const Vector2Int size = SizeOf(pictures);
  Image atlas(size.x, size.y);
  for (const Placed& picture : pictures) {
    Paste(atlas, picture);
    // The table counts y from below, the image from above: on a sheet 100 high, a picture of 30 at
    // y = 2 gets 100 - 2 - 30 = 68.
    std::vector<float> numbers{
        static_cast<float>(picture.x), static_cast<float>(size.y - picture.y - picture.image.height),
        static_cast<float>(picture.image.width), static_cast<float>(picture.image.height)};
    // The order is x, y, width, height, then four numbers of the border and two of the pivot. An
    // eleventh follows only when the unit isn't the usual one.
    numbers.insert(numbers.end(), picture.border.begin(), picture.border.end());
    numbers.insert(numbers.end(), picture.pivot.begin(), picture.pivot.end());
    if (picture.pixelsPerUnit != Picture().pixelsPerUnit) numbers.push_back(picture.pixelsPerUnit);
    // Each name gets its own line with the same numbers, so several sprites may show one area.
    for (const std::string& name : picture.names) {
      table += name;
      for (float number : numbers) table += " " + ToText(number);
      table += "\n";
    }
  }
  // Done after pasting, so that it also reaches the empty room between sprites.
  SpreadColors(atlas, padding);
  return ReadyPixels(atlas, true).Pack();
}

// {"atlas":[{"atlasName":"Interface","spriteNames":["add","alliance"]}]}
std::string MakeIndex(const std::map<std::string, Drawings>& atlases) {
  // Made from the drawings and not from the packed pictures, so second, larger pictures add no
  // names here.
  std::vector<Json> entries;
  for (const auto& [name, drawings] : atlases) {
    std::vector<Json> sprites;
    for (const Drawing& drawing : drawings)
      sprites.insert(sprites.end(), drawing.names.begin(), drawing.names.end());
    entries.push_back(Json::Object({{"atlasName", name}, {"spriteNames", Json::Array(std::move(sprites))}}));
  }
  return Json::Object({{"atlas", Json::Array(std::move(entries))}}).Write();
}

}  // namespace

// As PictureKinds.cpp reads it.
Bytes PackAtlas(std::vector<AtlasPicture> drawn, const Source& source, bool mayHaveSeveral) {
  std::vector<Placed> pictures;
  for (AtlasPicture& picture : drawn) pictures.push_back({std::move(picture)});
  // Plain pictures come before larger ones, then those with the larger texture, then the taller.
  // This brings those that share a texture together, as the loop below needs, and lets low
  // pictures fill gaps. Being stable, it keeps the given order among equals.
  std::ranges::stable_sort(pictures, std::greater(), [](const Placed& one) {
    return std::tuple(!one.isLarger, one.largestTexture, one.image.height);
  });
  std::string table;
  Bytes sheets;
  // Each round makes one sheet from the front of the list.
  for (std::span<Placed> rest = pictures; !rest.empty();) {
    const int32_t largest = rest[0].largestTexture;
    // The end of the run with the same largest texture; the others have to wait for a sheet of
    // their own.
    const auto other =
        std::ranges::find_if(rest, [&](const Placed& one) { return one.largestTexture != largest; });
    const std::span<Placed> alike(rest.begin(), other);
    const size_t count = PlaceWell(alike, largest);
    // Not even the first one fits on an empty texture. Without this the loop would never end, as
    // nothing would be taken off the list.
    if (count == 0) throw Mistake(source, 1, "a picture of this folder is larger than an atlas");
    if (count < alike.size() && !mayHaveSeveral)
      throw Mistake(source, 1, "the pictures of this folder don't fit on one atlas");
    Bytes sheet = PackSheet(rest.first(count), table);
    rest = rest.subspan(count);
    // Follows the lines of each sheet but the last and tells how many bytes it takes. With sheets
    // of 1000 and 400 bytes, "= 1000" stands between their sprites, and the second begins 1000
    // bytes after the first.
    if (!rest.empty()) table += "= " + ToText(sheet.size()) + "\n";
    sheets.insert(sheets.end(), sheet.begin(), sheet.end());
  }
  Bytes file(table.begin(), table.end());
  // The table already ends its last line, so this makes an empty one, which separates the text
  // from the bytes of the sheets.
  file.push_back('\n');
  file.insert(file.end(), sheets.begin(), sheets.end());
  return file;
}

void PlanAtlases(Plan& plan) {
  // Shared by all the functions below, which run after this one has returned.
  auto atlases = std::make_shared<const std::map<std::string, Drawings>>(Collector(plan).atlases);
  if (atlases->empty()) return;
  const Source *shared = SharedArt(plan), *names = plan.Find("art/names.txt");
  std::vector<const Source*> all;
  for (const auto& [name, drawings] : *atlases) {
    std::vector<const Source*> sources;
    // The variants of a file stand next to each other, so comparing with the last one leaves out
    // their repeats.
    for (const Drawing& drawing : drawings)
      if (sources.empty() || sources.back() != drawing.source) sources.push_back(drawing.source);
    // Copied before the common files are added: the index holds only names, which the shared
    // colours don't change. art/names.txt is added to it once, after the loop.
    all.insert(all.end(), sources.begin(), sources.end());
    for (const Source* common : {shared, names})
      if (common) sources.push_back(common);
    // `drawings` is a reference into the map, which the captured `atlases` keeps alive.
    auto make = [atlases, &drawings = drawings, shared](const Product&) {
      return MakeAtlas(drawings, shared);
    };
    std::string path = "Res/Atlas/" + name;
    plan.products.push_back({path + ".atlas", sources, make, "atlas", {path, "Res/Prefabs/Atlas/" + name}});
  }
  if (names) all.push_back(names);
  auto makeIndex = [atlases](const Product&) {
    std::string text = MakeIndex(*atlases);
    return Bytes(text.begin(), text.end());
  };
  plan.products.push_back({"Res/Atlas/Index.json", all, makeIndex, "text", {"Res/Atlas/Index"}});
}

}  // namespace Content
