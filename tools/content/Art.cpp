// Pictures from SVG: here what draws them, and the textures. Those in art/NAME become atlases (Atlases.cpp).
//
// What stands in art/shared.svg (colours, gradients, shapes) is known to every picture. The root element may
// say `data-border` (left, bottom, right, top: what slicing leaves unstretched), `data-pivot`, `data-unit`
// (how many pixels are one unit of the scene, 100 when it doesn't say), and `data-variants`, further sprites
// drawn with some words replaced by others:
//
//   data-variants="buttonDanger teal=red; buttonPressed raised=sunken"
//
// A texture may show a picture of an atlas, larger:
//
//   <svg data-picture="Interface/people/princess" data-scale="3"/>
//
// or a model, painted from near (Closeup.h): a figure, or a scene with its sky
//
//   <svg data-figure="Res/Models/Heroes/heroBrand" width="680" height="750" data-unit="480"/>
//   <svg data-scene="Res/Models/Scenes/mail" width="1200" height="260" data-eye="0 2 8" data-look="0 1 0"/>
//
// With data-pale="true" it is as pale as what stands behind words.
#include "tools/content/Art.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cstring>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Text.h"
#include "engine/draw/ReadyPixels.h"
#include "tools/content/Closeup.h"

namespace Content {

using namespace Engine;

namespace {

// In pixels, counted after scaling: a drawing 400 wide with data-scale="4" reaches it too.
constexpr int32_t widestShrunk = 1600;

// `otherwise` is both what a missing attribute gives and how many numbers a present one must have.
// `root` has to come straight from the parsed file, because the line of a mistake is found from
// its offset there.
std::vector<float> ReadNumbers(const Source& source, pugi::xml_node root, const char* name,
                               std::vector<float> otherwise) {
  pugi::xml_attribute attribute = root.attribute(name);
  if (!attribute) return otherwise;
  std::vector<float> numbers;
  // What is no number becomes NAN, so that the check below reports it together with a wrong count.
  for (const std::string& part : Split(attribute.value(), " ,", true))
    numbers.push_back(static_cast<float>(ParseDouble(part).value_or(NAN)));
  // One number stands for all of them: data-border="12" gives 12 on each of the four sides.
  if (numbers.size() == 1) numbers.resize(otherwise.size(), numbers[0]);
  if (numbers.size() != otherwise.size() ||
      std::any_of(numbers.begin(), numbers.end(), [](float number) { return std::isnan(number); }))
    throw Mistake(source, source.LineAt(root.offset_debug()),
                  std::string(name) + " has " + ToText(static_cast<int32_t>(otherwise.size())) + " numbers");
  return numbers;
}

Image Render(const Source& source, const std::string& svg, int32_t scale) {
  GError* error = nullptr;
  std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      rsvg_handle_new_from_data(AsBytes(svg).data(), svg.size(), &error), g_object_unref);
  auto fail = [&](const char* otherwise) {
    // The message has to be copied first, as clearing the error frees it.
    std::string what = error ? error->message : otherwise;
    g_clear_error(&error);
    throw Mistake(source, 1, what);
  };
  if (!handle) fail("it cannot be read");
  double width = 0, height = 0;
  // Tested before scaling, so that with a scale of 1 or more the image has at least one pixel each
  // way.
  if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height) || width < 1 || height < 1)
    fail("it needs a width and a height in pixels");
  width *= scale;
  height *= scale;
  // A broken size is rounded up, 10.5 to 11, while the document is still drawn 10.5 wide, so
  // nothing is cut off or stretched.
  Image image(static_cast<int32_t>(std::ceil(width)), static_cast<int32_t>(std::ceil(height)));
  std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width, image.height), cairo_surface_destroy);
  std::unique_ptr<cairo_t, decltype(&cairo_destroy)> canvas(cairo_create(surface.get()), cairo_destroy);
  RsvgRectangle place{0, 0, width, height};
  if (!rsvg_handle_render_document(handle.get(), canvas.get(), &place, &error)) fail("it cannot be drawn");
  // Cairo may hold back drawing; its pixels may be read directly only after a flush.
  cairo_surface_flush(surface.get());
  const uint8_t* drawn = cairo_image_surface_get_data(surface.get());
  // Rows may be longer than four bytes times the width, so steps between them go by the stride.
  int stride = cairo_image_surface_get_stride(surface.get());
  for (int32_t y = 0; y < image.height; y++) {
    for (int32_t x = 0; x < image.width; x++) {
      uint32_t pixel;
      // ARGB32 is one 32-bit number in the machine's own byte order. Copied as a number, alpha is
      // in the top eight bits on any machine.
      std::memcpy(&pixel, drawn + size_t{1} * y * stride + 4 * x, 4);
      uint32_t alpha = pixel >> 24;
      // Dividing by alpha brings the colour back, with half of alpha added for rounding: red 64 at
      // alpha 128 gives (64 * 255 + 64) / 128 = 128. Where alpha is 0 the colour is lost and
      // becomes black; SpreadColors can fill it later.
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

// Raw, so that no indentation gets between the elements and into their texts.
std::string Write(const pugi::xml_document& document) {
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  return text.str();
}

// Replaces whole words: "teal" in "teal-dark" too, not in "steal".
std::string ReplaceWords(const std::string& text, const Words& words) {
  std::string result, word;
  // The added zero ends the last word like any other separator, and is itself kept out of the
  // result below.
  for (char letter : text + '\0') {
    // Digits belong to words, so "teal2" is not "teal". The cast is needed because isalnum takes
    // no negative values, which bytes beyond ASCII may have as char.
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

pugi::xml_document Read(const Source& source) {
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(source.bytes.data(), source.bytes.size());
  // The parser tells a byte offset, from which the line for the message is found.
  if (!parsed) throw Mistake(source, source.LineAt(parsed.offset), parsed.description());
  return document;
}

}  // namespace

const Source* SharedArt(const Plan& plan) { return plan.Find("art/shared.svg"); }

// Reads the numbers of the root, replaces the words, puts the shared elements in front and renders
// the result. `scale` enlarges the pixels alone: border, pivot and unit stay as the file says
// them.
Picture Draw(const Source& source, const Source* shared, const Words& words, int32_t scale) {
  pugi::xml_document document = Read(source), common;
  if (shared) common = Read(*shared);
  pugi::xml_node root = document.document_element();
  // This comes before the words are replaced: the numbers are those of the file for each of its
  // variants, and a mistake in them is found on the right line.
  Picture picture{{},
                  ReadNumbers(source, root, "data-border", {0, 0, 0, 0}),
                  ReadNumbers(source, root, "data-pivot", {0.5f, 0.5f}),
                  root.attribute("data-unit").as_float(Picture().pixelsPerUnit)};
  root.remove_attribute("data-variants");
  // Loading discards the old tree, so `root` must not be used from here on.
  if (!words.empty()) document.load_string(ReplaceWords(Write(document), words).c_str());
  // The shared elements come in after the replacing, so their ids keep their names: with teal=red
  // a fill of url(#teal) becomes url(#red) and finds the other colour. They come first because SVG
  // paints in the order of the document, which leaves them beneath the picture.
  pugi::xml_node place = document.document_element().prepend_child("g");
  // Without shared art `common` is empty, and the loop over its missing root does nothing.
  for (pugi::xml_node element : common.document_element()) place.append_copy(element);
  picture.image = Render(source, Write(document), scale);
  return picture;
}

// The example at the top of the file gives three entries: the file's own title without words,
// "buttonDanger" with teal=red, and "buttonPressed" with raised=sunken.
std::vector<std::pair<std::string, Words>> VariantsOf(const Source& source) {
  std::vector<std::pair<std::string, Words>> variants{{source.Title(), {}}};
  std::string list = Read(source).document_element().attribute("data-variants").value();
  for (const std::string& text : Split(list, ";", true)) {
    std::string name;
    Words words;
    for (const std::string& part : Split(text, " \n", true)) {
      size_t equals = part.find('=');
      // The part without an equals sign is the name, wherever it stands. An entry without one is
      // left out below.
      if (equals == part.npos) {
        name = part;
      } else {
        words[part.substr(0, equals)] = part.substr(equals + 1);
      }
    }
    if (!name.empty()) variants.emplace_back(std::move(name), std::move(words));
  }
  return variants;
}

void SpreadColors(Image& image, int distance) {
  std::vector<uint8_t> known(size_t{1} * image.width * image.height);
  // Any alpha above 0 counts as visible. Alpha itself is never changed here, so what is invisible
  // stays so.
  for (size_t i = 0; i < known.size(); i++) known[i] = image.pixels[4 * i + 3] > 0;
  for (int step = 0; step < distance; step++) {
    // Each step reads only what was known before it. Otherwise a colour found in this step would
    // run on along the row, far beyond one pixel a step.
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
        // The mean of the known ones among up to eight neighbours, rounded down: 200 and 101 give
        // 150.
        for (int i = 0; i < 3; i++) image.pixels[4 * at + i] = static_cast<uint8_t>(sum[i] / count);
        known[at] = 1;
      }
    }
  }
}

// `marked` holds the grid row by row. Two passes carry distances on from neighbour to neighbour,
// straight steps counting 1 and slanting ones 1.414. A point two to the right and one down gets
// 2.414, where the true distance is 2.236.
std::vector<float> DistancesTo(const std::vector<bool>& marked, int width, int height) {
  std::vector<float> distances(marked.size());
  // Stands for "far": where nothing at all is marked, each point keeps it.
  for (size_t i = 0; i < marked.size(); i++) distances[i] = marked[i] ? 0.0f : 1e6f;
  auto pass = [&](int from, int end, int step) {
    // The neighbours already visited in this pass. The way back multiplies them by -1, so the same
    // four then mean the right and lower ones.
    const std::pair<int, int> before[] = {{-1, 0}, {0, -1}, {-1, -1}, {1, -1}};
    for (int y = from; y != end; y += step)
      for (int i = 0, x = step > 0 ? 0 : width - 1; i < width; i++, x += step)
        for (auto [dx, dy] : before) {
          int u = x + dx * step, v = y + dy * step;
          if (u < 0 || v < 0 || u >= width || v >= height) continue;
          float& distance = distances[size_t{1} * y * width + x];
          distance = std::min(distance, distances[size_t{1} * v * width + u] + (dx && dy ? 1.414f : 1.0f));
        }
  };
  // Both are needed: the first carries distances down and to the right, the second up and to the
  // left.
  pass(0, height, 1);
  pass(height - 1, -1, -1);
  return distances;
}

namespace {

// Looks for an SVG first and for a portrait after that. The function it returns paints later and
// holds pointers into the plan, so the plan's sources have to live until then.
Shown FindPicture(const Plan& plan, const Source& source, const std::string& picture, int32_t scale) {
  const Source* shared = SharedArt(plan);
  if (const Source* drawn = plan.Find("art/" + picture + ".svg"))
    return {{drawn}, [=] { return Draw(*drawn, shared, {}, scale).image; }};
  // The list is temporary, but the closure copies the whole icon and not a reference to it. Only
  // the last part of the path is compared with the model's title: "Interface/people/princess" asks
  // for "princess".
  for (const Icon& icon : ListPortraits(plan))
    if (picture.ends_with("/" + icon.model->Title()))
      return {{icon.model}, [=] { return DrawPortrait(*icon.model, icon.degrees, shared, scale).image; }};
  throw Mistake(source, 1, "there is no picture art/" + picture + ".svg, nor such a model");
}

// FindModel casts an index of this list to SkyKind, so the order has to be the same in both.
constexpr std::string_view skyNames[] = {"day", "morning", "night", "winter"};

// Turns the attributes of the root into a Sight. All checks are made here, during planning; the
// model itself is painted only when the returned function is called.
Shown FindModel(const Plan& plan, const Source& source, pugi::xml_node root) {
  Sight sight;
  // Being there is enough, whatever the value. With both attributes the scene wins.
  sight.isScene = root.attribute("data-scene");
  const std::string sky = root.attribute("data-sky").as_string("day");
  auto known = std::ranges::find(skyNames, sky);
  if (known == std::end(skyNames)) throw Mistake(source, 1, "\"" + sky + "\" is no sky");
  sight.sky = static_cast<SkyKind>(known - std::begin(skyNames));
  const std::string name = root.attribute(sight.isScene ? "data-scene" : "data-figure").value();
  const Source *model = plan.Find(name + ".model"), *shared = SharedArt(plan);
  sight.size = {root.attribute("width").as_int(), root.attribute("height").as_int()};
  if (!model) throw Mistake(source, 1, "there is no model " + name);
  // A missing attribute reads as 0, so this catches it too.
  if (sight.size.x < 1 || sight.size.y < 1)
    throw Mistake(source, 1, "it needs a width and a height in pixels");
  // What the file doesn't say keeps the value that Sight begins with.
  auto place = [&](const char* attribute, Vector3 otherwise) {
    std::vector<float> numbers =
        ReadNumbers(source, root, attribute, {otherwise.x, otherwise.y, otherwise.z});
    return Vector3(numbers[0], numbers[1], numbers[2]);
  };
  sight.eye = place("data-eye", sight.eye);
  sight.target = place("data-look", sight.target);
  sight.toSun = place("data-sun", sight.toSun);
  // Its default is the height looked at, so the target has to be read first: data-look="0 1 0"
  // alone gives 1.
  sight.middle = root.attribute("data-middle").as_float(sight.target.y);
  sight.strength = root.attribute("data-light").as_float(1);
  sight.pixels = root.attribute("data-unit").as_float(sight.pixels);
  return {{model}, [=] { return PaintModel(*model, shared, sight); }};
}

// As on old parchment, for what stands behind words: only light and dark are left, and little of that.
Image MakePale(Image image) {
  const Vector3 dark(0.66f, 0.53f, 0.36f), light(0.97f, 0.92f, 0.8f);
  for (int32_t y = 0; y < image.height; y++)
    for (int32_t x = 0; x < image.width; x++) {
      const Color color = image.At(x, y);
      // The weights add up to 1, so black becomes `dark` and white becomes `light`, with the rest
      // in between. Alpha stays as it was.
      const Vector3 pale = Mix(dark, light, 0.3f * color.r + 0.59f * color.g + 0.11f * color.b);
      image.Set(x, y, {pale.r, pale.g, pale.b, color.a});
    }
  return image;
}

}  // namespace

// Only decides what is to be painted and on which files it depends; the painting waits in `paint`.
// That function refers to `source`, which therefore has to outlive it.
Shown ShowPicture(const Plan& plan, const Source& source) {
  const Source* shared = SharedArt(plan);
  pugi::xml_document document = Read(source);
  pugi::xml_node root = document.document_element();
  const int32_t scale = root.attribute("data-scale").as_int(1);
  const std::string picture = root.attribute("data-picture").value();
  const bool isFigure = root.attribute("data-figure"), isScene = root.attribute("data-scene");
  Shown shown{{}, [&source, shared, scale] { return Draw(source, shared, {}, scale).image; }};
  if (isFigure || isScene) {
    shown = FindModel(plan, source, root);
    // Set after the assignment, which replaces the whole of `shown` together with its kind.
    shown.kind = isScene ? Shown::Kind::Scene : Shown::Kind::Figure;
  } else if (!picture.empty()) {
    shown = FindPicture(plan, source, picture, scale);
  }
  // Added after the branches, since they replace the list. The file counts as a source even when
  // it shows something else, because its attributes say how.
  shown.sources.push_back(&source);
  if (shared) shown.sources.push_back(shared);
  // The new function owns a copy of the old one and paints through it.
  if (root.attribute("data-pale").as_bool())
    shown.paint = [paint = shown.paint] { return MakePale(paint()); };
  return shown;
}

// Returns true when the file is taken care of, even if it makes no product of its own.
bool PlanArt(Plan& plan, const Source& source) {
  if (source.name == "art/names.txt" || source.name == "art/pieces.txt") return true;
  if (source.Ending() != "svg") return false;
  // Pictures for atlases get their products from PlanAtlases.
  if (source.name.starts_with("art/")) return true;
  // Wrong attributes are complained of now, before anything is made.
  Shown shown = ShowPicture(plan, source);
  auto make = [kind = shown.kind, paint = shown.paint](const Product&) {
    Image image = paint();
    // JPEG has no alpha, so there are no invisible pixels whose colour would matter.
    if (kind == Shown::Kind::Scene) return image.EncodeJpeg(90);
    // What fills the screen is never drawn small.
    if (image.width >= widestShrunk) return ReadyPixels(image, false).Pack();
    SpreadColors(image, 2);
    // Fine shades take a third of the place there.
    return kind == Shown::Kind::Figure ? image.EncodePng() : ReadyPixels(image, true).Pack();
  };
  // In the order of Shown::Kind, which is the index below: Drawing, Figure, Scene. The ending has
  // to suit what `make` returns for that kind.
  constexpr const char* endings[] = {".pixels", ".png", ".jpg"};
  plan.products.push_back(
      {source.Stem() + endings[static_cast<int>(shown.kind)], shown.sources, make, "image", {source.Stem()}});
  return true;
}

}  // namespace Content
