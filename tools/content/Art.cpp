// Pictures from SVG. art/NAME/*.svg become the atlas "Res/Atlas/NAME", any other SVG a texture of its own.
// "Res/Atlas/Index" tells which atlas has which sprites.
//
// What stands in art/shared.svg (colours, gradients, shapes) is known to every picture. The root element may
// say `data-border` (left, bottom, right, top: what slicing leaves unstretched), `data-pivot`, and
// `data-variants`, further sprites drawn with some words replaced by others:
//
//   data-variants="buttonDanger teal=red; buttonPressed raised=sunken"
#include <librsvg/rsvg.h>

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/draw/Image.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;

namespace {

constexpr int32_t largestAtlas = 4096;
constexpr int32_t padding = 2;  // around each sprite, filled with its own edge

struct Picture {
  std::string name;
  Image image;
  std::vector<float> border, pivot;
  int32_t x = 0, y = 0;  // of its left top corner in the atlas
};

std::vector<float> ReadNumbers(const Source& source, pugi::xml_node root, const char* name,
                               std::vector<float> otherwise) {
  pugi::xml_attribute attribute = root.attribute(name);
  if (!attribute) return otherwise;
  std::vector<float> numbers;
  for (const std::string& part : Split(attribute.value(), " ,", true))
    numbers.push_back(static_cast<float>(ParseDouble(part).value_or(NAN)));
  if (numbers.size() == 1) numbers.resize(otherwise.size(), numbers[0]);
  if (numbers.size() != otherwise.size() ||
      std::any_of(numbers.begin(), numbers.end(), [](float number) { return std::isnan(number); }))
    throw Mistake(source, source.LineAt(root.offset_debug()),
                  std::string(name) + " has " + ToText(static_cast<int32_t>(otherwise.size())) + " numbers");
  return numbers;
}

Image Render(const Source& source, const std::string& svg) {
  GError* error = nullptr;
  std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      rsvg_handle_new_from_data(AsBytes(svg).data(), svg.size(), &error), g_object_unref);
  auto fail = [&](const char* otherwise) {
    std::string what = error ? error->message : otherwise;
    g_clear_error(&error);
    throw Mistake(source, 1, what);
  };
  if (!handle) fail("it cannot be read");
  double width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height) || width < 1 || height < 1)
    fail("it needs a width and a height in pixels");
  Image image(static_cast<int32_t>(std::ceil(width)), static_cast<int32_t>(std::ceil(height)));
  std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width, image.height), cairo_surface_destroy);
  std::unique_ptr<cairo_t, decltype(&cairo_destroy)> canvas(cairo_create(surface.get()), cairo_destroy);
  RsvgRectangle place{0, 0, width, height};
  if (!rsvg_handle_render_document(handle.get(), canvas.get(), &place, &error)) fail("it cannot be drawn");
  cairo_surface_flush(surface.get());
  const uint8_t* drawn = cairo_image_surface_get_data(surface.get());
  int stride = cairo_image_surface_get_stride(surface.get());
  for (int32_t y = 0; y < image.height; y++) {
    for (int32_t x = 0; x < image.width; x++) {
      uint32_t pixel;
      std::memcpy(&pixel, drawn + size_t{1} * y * stride + 4 * x, 4);
      uint32_t alpha = pixel >> 24;
      uint8_t* to = &image.pixels[size_t{4} * (size_t{1} * y * image.width + x)];
      // The colours are multiplied by alpha there, and not here.
      for (int i = 0; i < 3; i++)
        to[i] = alpha ? static_cast<uint8_t>(
                            std::min(255u, ((pixel >> (16 - 8 * i) & 255) * 255 + alpha / 2) / alpha))
                      : 0;
      to[3] = static_cast<uint8_t>(alpha);
    }
  }
  return image;
}

std::string Write(const pugi::xml_document& document) {
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  return text.str();
}

// Replaces whole words: "teal" in "teal-dark" too, not in "steal".
std::string ReplaceWords(const std::string& text, const std::map<std::string, std::string>& words) {
  std::string result, word;
  for (char letter : text + '\0') {
    if (std::isalnum(static_cast<unsigned char>(letter))) {
      word += letter;
      continue;
    }
    auto found = words.find(word);
    result += found == words.end() ? word : found->second;
    word.clear();
    if (letter) result += letter;
  }
  return result;
}

// The atlas that the picture is for.
std::string FolderOf(const Source& source) {
  std::vector<std::string> folders = Split(source.name, "/");
  if (folders.size() < 3) throw Mistake(source, 1, "pictures stand in a folder, which becomes their atlas");
  return folders[1];
}

struct Variant {
  std::string name;
  std::map<std::string, std::string> words;  // and what stands in their place
};

// The picture itself comes first.
std::vector<Variant> VariantsOf(const Source& source, pugi::xml_node root) {
  std::vector<Variant> variants{{source.Title(), {}}};
  for (const std::string& text : Split(root.attribute("data-variants").value(), ";", true)) {
    Variant variant;
    for (const std::string& part : Split(text, " \n", true)) {
      size_t equals = part.find('=');
      if (equals == part.npos) {
        variant.name = part;
      } else {
        variant.words[part.substr(0, equals)] = part.substr(equals + 1);
      }
    }
    if (!variant.name.empty()) variants.push_back(std::move(variant));
  }
  return variants;
}

pugi::xml_document Read(const Source& source) {
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(source.bytes.data(), source.bytes.size());
  if (!parsed) throw Mistake(source, source.LineAt(parsed.offset), parsed.description());
  return document;
}

// The picture and its variants.
std::vector<Picture> Draw(const Source& source, const Source* shared) {
  pugi::xml_document document = Read(source), common;
  if (shared) common = Read(*shared);
  pugi::xml_node root = document.document_element();
  const std::vector<float> border = ReadNumbers(source, root, "data-border", {0, 0, 0, 0}),
                           pivot = ReadNumbers(source, root, "data-pivot", {0.5f, 0.5f});
  const std::vector<Variant> variants = VariantsOf(source, root);
  root.remove_attribute("data-variants");
  const std::string text = Write(document);

  std::vector<Picture> pictures;
  for (const auto& [name, words] : variants) {
    document.load_string(ReplaceWords(text, words).c_str());
    pugi::xml_node place = document.document_element().prepend_child("g");
    for (pugi::xml_node element : common.document_element()) place.append_copy(element);
    pictures.push_back({name, Render(source, Write(document)), border, pivot});
  }
  return pictures;
}

// Puts the pictures on rows, the highest first. False when they don't fit.
bool Place(std::vector<Picture>& pictures, int32_t side) {
  int32_t x = 0, y = 0, row = 0;
  for (Picture& picture : pictures) {
    int32_t width = picture.image.width + 2 * padding, height = picture.image.height + 2 * padding;
    if (x + width > side) {
      x = 0;
      y += row;
      row = 0;
    }
    if (width > side || y + height > side) return false;
    picture.x = x + padding;
    picture.y = y + padding;
    x += width;
    row = std::max(row, height);
  }
  return true;
}

// Filtering reads the colour of invisible pixels too: they take that of their nearest visible neighbours.
void SpreadColors(Image& image) {
  std::vector<uint8_t> known(size_t{1} * image.width * image.height);
  for (size_t i = 0; i < known.size(); i++) known[i] = image.pixels[4 * i + 3] > 0;
  for (int step = 0; step < padding; step++) {
    std::vector<uint8_t> before = known;
    for (int32_t y = 0; y < image.height; y++) {
      for (int32_t x = 0; x < image.width; x++) {
        size_t at = size_t{1} * y * image.width + x;
        if (before[at]) continue;
        int sum[3] = {}, count = 0;
        for (int32_t v = std::max(0, y - 1); v <= std::min(image.height - 1, y + 1); v++) {
          for (int32_t u = std::max(0, x - 1); u <= std::min(image.width - 1, x + 1); u++) {
            size_t neighbour = size_t{1} * v * image.width + u;
            if (!before[neighbour]) continue;
            for (int i = 0; i < 3; i++) sum[i] += image.pixels[4 * neighbour + i];
            count++;
          }
        }
        if (count == 0) continue;
        for (int i = 0; i < 3; i++) image.pixels[4 * at + i] = static_cast<uint8_t>(sum[i] / count);
        known[at] = 1;
      }
    }
  }
}

void Paste(Image& atlas, const Picture& picture) {
  const Image& image = picture.image;
  for (int32_t y = -padding; y < image.height + padding; y++) {
    for (int32_t x = -padding; x < image.width + padding; x++) {
      int32_t u = std::clamp(x, 0, image.width - 1), v = std::clamp(y, 0, image.height - 1);
      std::copy_n(&image.pixels[size_t{4} * (size_t{1} * v * image.width + u)], 4,
                  &atlas.pixels[size_t{4} * (size_t{1} * (picture.y + y) * atlas.width + picture.x + x)]);
    }
  }
}

// A line for each sprite, an empty line, then the PNG.
Bytes MakeAtlas(const std::vector<const Source*>& sources, const Source* shared) {
  std::vector<std::vector<Picture>> drawn(sources.size());
  InParallel(sources.size(), [&](size_t index) {
    if (sources[index] != shared) drawn[index] = Draw(*sources[index], shared);
  });
  std::vector<Picture> pictures;
  std::map<std::string, const Source*> names;
  for (size_t i = 0; i < sources.size(); i++) {
    const Source* source = sources[i];
    for (Picture& picture : drawn[i]) {
      if (!names.emplace(picture.name, source).second)
        throw Mistake(*source, 1,
                      "the sprite " + picture.name + " stands in " + names[picture.name]->name + " too");
      pictures.push_back(std::move(picture));
    }
  }
  std::stable_sort(pictures.begin(), pictures.end(),
                   [](const Picture& a, const Picture& b) { return a.image.height > b.image.height; });
  int32_t side = 64;
  while (!Place(pictures, side))
    if ((side *= 2) > largestAtlas)
      throw Mistake(*sources[0], 1, "the pictures of this folder don't fit on one atlas");
  int32_t height = 0;
  for (const Picture& picture : pictures)
    height = std::max(height, picture.y + picture.image.height + padding);
  Image atlas(side, height);
  std::string table;
  for (const Picture& picture : pictures) {
    Paste(atlas, picture);
    std::vector<float> numbers{
        static_cast<float>(picture.x), static_cast<float>(height - picture.y - picture.image.height),
        static_cast<float>(picture.image.width), static_cast<float>(picture.image.height)};
    numbers.insert(numbers.end(), picture.border.begin(), picture.border.end());
    numbers.insert(numbers.end(), picture.pivot.begin(), picture.pivot.end());
    table += picture.name;
    for (float number : numbers) table += " " + ToText(number);
    table += "\n";
  }
  SpreadColors(atlas);
  Bytes file(table.begin(), table.end());
  file.push_back('\n');
  Bytes png = atlas.EncodePng();
  file.insert(file.end(), png.begin(), png.end());
  return file;
}

// {"atlas":[{"atlasName":"Interface","spriteNames":["add","alliance"]}]}
Bytes MakeIndex(const std::vector<const Source*>& sources) {
  std::map<std::string, std::vector<Json>> names;
  for (const Source* source : sources)
    for (const Variant& variant : VariantsOf(*source, Read(*source).document_element()))
      names[FolderOf(*source)].push_back(variant.name);
  std::vector<Json> atlases;
  for (auto& [atlas, sprites] : names)
    atlases.push_back(Json::Object({{"atlasName", atlas}, {"spriteNames", Json::Array(std::move(sprites))}}));
  std::string text = Json::Object({{"atlas", Json::Array(std::move(atlases))}}).Write();
  return Bytes(text.begin(), text.end());
}

// Makes it of one more source.
void Extend(Plan& plan, Product product) {
  for (Product& other : plan.products) {
    if (other.file != product.file) continue;
    other.sources.push_back(product.sources[0]);
    return;
  }
  plan.products.push_back(std::move(product));
}

}  // namespace

bool PlanArt(Plan& plan, const Source& source) {
  if (source.Ending() != "svg") return false;
  const Source* shared = plan.Find("art/shared.svg");
  if (&source == shared) return true;
  std::vector<const Source*> sources{&source};
  if (shared) sources.push_back(shared);

  if (!source.name.starts_with("art/")) {
    auto make = [&source, shared](const Product&) {
      Image image = std::move(Draw(source, shared)[0].image);
      SpreadColors(image);
      return image.EncodePng();
    };
    plan.products.push_back({source.Stem() + ".png", sources, make, "image", {source.Stem()}});
    return true;
  }

  const std::string name = FolderOf(source), path = "Res/Atlas/" + name;
  auto make = [shared](const Product& product) { return MakeAtlas(product.sources, shared); };
  Extend(plan, {path + ".atlas", sources, make, "atlas", {path, "Res/Prefabs/Atlas/" + name}});
  auto makeIndex = [](const Product& product) { return MakeIndex(product.sources); };
  Extend(plan, {"Res/Atlas/Index.json", {&source}, makeIndex, "text", {"Res/Atlas/Index"}});
  return true;
}

}  // namespace Content
