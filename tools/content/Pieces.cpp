// Pictures of models, as the map shows them: each stands on its place, seen from the map's camera, with an
// ink outline, and its shadow is a sprite of its own. art/pieces.txt has a line for each folder of models:
// the folder, the atlas, and the ways that they face, in degrees from the far side clockwise.
//
//   Res/Models/Map Pieces 200
//   Res/Models/Soldiers Soldiers/* N=0 NE=45 E=90
//
// makes the sprites "Pieces/oak" and "Pieces/oak_shadow", "Soldiers/archer1/N", "Soldiers/archer1/NE" and so
// on: a star gives each model an atlas of its own, so that only those are in memory which are seen. 100
// pixels are one unit. "size=1.4" between them makes all of a folder so much larger. "portrait=155" makes an
// icon of each, "busts" one of his head and shoulders.
#include "engine/base/Text.h"
#include "engine/draw/Lighting.h"
#include "tools/content/Art.h"
#include "tools/content/Closeup.h"

namespace Content {

using namespace Engine;

namespace {

// The map's camera looks down along (0, -0.8, 0.6).
const Vector3 rightward(1, 0, 0), upward(0, 0.6f, 0.8f), ahead(0, -0.8f, 0.6f);

// To a unit. Shadows have soft edges, and half of them is enough.
constexpr float pixels = 100, shadowPixels = 50;
const Vector3 ink = Vector3(0x3A, 0x2A, 0x1E) / 255.0f;
constexpr float shadowStrength = 0.34f;

// From far away, so that everything is seen from the same side. Its picture shows what reaches from `low` to
// `high`, counted from the model's own place.
Eye FarEye(Vector3 ahead, Vector2 low, Vector2 high, float pixels) {
  constexpr float distance = 400;
  Eye eye = Eye::Towards(ahead * -distance, Vector3(0), high - low, pixels);
  eye.low = low / distance;
  eye.nothingBefore = distance - 20;
  return eye;
}

// Without what is empty around it. It is held where the model's own place is.
Picture Cut(const Image& image, const Eye& eye, float pixels) {
  int left = image.width, right = -1, top = image.height, bottom = -1;
  for (int y = 0; y < image.height; y++)
    for (int x = 0; x < image.width; x++)
      if (image.At(x, y).a > 0.004f) {
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
      }
  if (right < 0) left = right = top = bottom = 0;
  Picture picture{Image(right - left + 1, bottom - top + 1), {0, 0, 0, 0}, {}, pixels};
  for (int y = top; y <= bottom; y++)
    for (int x = left; x <= right; x++) picture.image.Set(x - left, y - top, image.At(x, y));
  const Vector2 origin = -eye.low * eye.pixels;  // from the left lower corner
  picture.pivot = {
      (origin.x - static_cast<float>(left)) / static_cast<float>(picture.image.width),
      (origin.y - static_cast<float>(image.height - 1 - bottom)) / static_cast<float>(picture.image.height)};
  return picture;
}

// Tones that nobody tells apart in small pictures become one: that takes a quarter less place.
Image WithFewerTones(Image image) {
  constexpr int step = 4;
  for (size_t i = 0; i < image.pixels.size(); i++)
    if (i % 4 != 3)
      image.pixels[i] = static_cast<uint8_t>(std::min(255, (image.pixels[i] + step / 2) / step * step));
  return image;
}

class PiecePainter {
 public:
  // The size is how much larger than its recipe the model is.
  PiecePainter(const std::vector<ModelShape>& model, float size) : solids(model), size(size) {}

  Picture Body() const {
    const Eye eye = EyeOn(0, pixels);
    Studio studio{toLight};
    studio.closeness = 0.5f * size;
    studio.depth = 0.07f * size;
    studio.line = 1.3f * std::max(1.0f, size / 1.6f);
    studio.skinSize = size;
    studio.strength = 0.92f;
    return Cut(WithFewerTones(PaintCloseup(solids, eye, studio)), eye, pixels);
  }

  // It lies on the ground.
  Picture Shadow() const {
    constexpr int fineness = 3;
    const Eye eye = EyeOn(solids.ReachAlong({0, 1, 0}).y, shadowPixels);
    Image image(eye.width, eye.height);
    for (int y = 0; y < eye.height; y++)
      for (int x = 0; x < eye.width; x++) {
        int hidden = 0;
        for (int i = 0; i < fineness * fineness; i++) {
          const Vector2 at = eye.low * eye.pixels + Vector2(x, y) +
                             (Vector2(i % fineness, i / fineness) + 0.5f) / static_cast<float>(fineness);
          const Vector3 point(at.x / shadowPixels, 0, at.y / shadowPixels / upward.z);
          hidden += solids.Cast(point + toLight * 0.001f, toLight, 100) ? 1 : 0;
        }
        const float alpha = shadowStrength * static_cast<float>(hidden) / (fineness * fineness);
        image.Set(x, eye.height - 1 - y, {ink.r, ink.g, ink.b, alpha});
      }
    return Cut(image, eye, shadowPixels);
  }

 private:
  // With room for the ink, and for the shadow of what is so high.
  Eye EyeOn(float height, float pixels) const {
    const Vector2 across = solids.ReachAlong(rightward), along = solids.ReachAlong(upward);
    const Vector3 shadow = toLight * (-height / toLight.y);
    Vector2 low(across.x, along.x), high(across.y, along.y);
    low += glm::min(Vector2(shadow.x, shadow.z * upward.z), Vector2(0)) - 0.08f;
    high += glm::max(Vector2(shadow.x, shadow.z * upward.z), Vector2(0)) + 0.08f;
    return FarEye(ahead, low, high, pixels);
  }

  const Solids solids;
  const float size;
  const Vector3 toLight = -glm::normalize(Lighting().sunDirection);
};

struct Way {
  std::string name;  // "NE"; empty for pieces that face one way only
  float degrees;
};

struct Folder {
  std::string models, atlas;
  std::vector<Way> ways;
  float size = 1;
  std::optional<float> portrait;  // which way they look on it
  bool hasBusts = false, isApart = false;
};

std::vector<Folder> ReadList(const Source& list) {
  std::vector<Folder> folders;
  std::vector<std::string> lines = Split(AsText(list.bytes), "\n");
  for (size_t i = 0; i < lines.size(); i++) {
    std::vector<std::string> words = Split(lines[i], " \r", true);
    if (words.empty() || words[0].starts_with('#')) continue;
    Folder folder{words[0], words.size() > 1 ? words[1] : "", {}};
    for (size_t k = 2; k < words.size(); k++) {
      if (words[k] == "busts" || words[k] == "apart") {
        (words[k] == "busts" ? folder.hasBusts : folder.isApart) = true;
        continue;
      }
      size_t equals = words[k].find('=');
      std::optional<double> degrees =
          ParseDouble(words[k].substr(equals == std::string::npos ? 0 : equals + 1));
      if (!degrees) throw Mistake(list, static_cast<int>(i) + 1, "\"" + words[k] + "\" is no way to face");
      if (words[k].starts_with("size=")) {
        folder.size = static_cast<float>(std::clamp(*degrees, 0.1, 4.0));
        continue;
      }
      if (words[k].starts_with("portrait=")) {
        folder.portrait = static_cast<float>(*degrees);
        continue;
      }
      folder.ways.push_back(
          {equals == std::string::npos ? "" : words[k].substr(0, equals), static_cast<float>(*degrees)});
    }
    if (folder.ways.empty() && !folder.portrait && !folder.hasBusts)
      throw Mistake(list, static_cast<int>(i) + 1, "this is not \"folder atlas degrees\"");
    folders.push_back(std::move(folder));
  }
  return folders;
}

struct Portrait {
  const Source* model;
  std::string name;
  float degrees;
  bool withShadow;
  float size;
  bool isApart;
};

std::vector<ModelShape> Turned(std::vector<ModelShape> model, float degrees, float size) {
  const Matrix turn = PoseMatrix(Vector3(0), FromEuler({0, degrees, 0}), Vector3(size));
  for (ModelShape& shape : model) shape.place = turn * shape.place;
  return model;
}

std::vector<const Source*> ModelsOf(const Plan& plan, const Folder& folder) {
  std::vector<const Source*> models;
  for (const auto& [name, source] : plan.sources)
    if (source.Ending() == "model" &&
        (source.Stem() == folder.models || name.starts_with(folder.models + "/")))
      models.push_back(&source);
  return models;
}

// Another size than the usual one, or they would share a texture with the scenery.
constexpr int32_t apartTexture = 1984;

Bytes MakePieces(const std::vector<Portrait>& portraits, const Source* shared) {
  std::vector<AtlasPicture> pictures(portraits.size() * 2);
  InParallel(portraits.size(), [&](size_t i) {
    const Portrait& portrait = portraits[i];
    PiecePainter painter(Turned(ReadShapes(*portrait.model, shared), portrait.degrees, portrait.size),
                         portrait.size);
    pictures[2 * i] = {painter.Body(), {portrait.name}};
    if (portrait.withShadow) pictures[2 * i + 1] = {painter.Shadow(), {portrait.name + "_shadow"}};
    if (portrait.isApart) pictures[2 * i].largestTexture = pictures[2 * i + 1].largestTexture = apartTexture;
  });
  std::erase_if(pictures, [](const AtlasPicture& picture) { return picture.names.empty(); });
  return PackAtlas(std::move(pictures), *portraits[0].model, false);  // fields of scenery have one texture
}

}  // namespace

std::vector<Icon> ListPortraits(const Plan& plan) {
  std::vector<Icon> icons;
  if (const Source* list = plan.Find("art/pieces.txt"))
    for (const Folder& folder : ReadList(*list))
      if (folder.portrait || folder.hasBusts)
        for (const Source* model : ModelsOf(plan, folder))
          icons.push_back({folder.atlas, model, folder.portrait});
  return icons;
}

Picture DrawPortrait(const Source& source, std::optional<float> degrees, const Source* shared,
                     int32_t scale) {
  constexpr float standHeight = 0.095f, inside = 0.9f;
  const int32_t side = 96 * scale;
  if (!degrees) {
    Sight sight{{side, side}};
    sight.middle = 0.85f;
    sight.pixels = static_cast<float>(side);
    return {WithFewerTones(PaintModel(source, shared, sight)), {0, 0, 0, 0}, {0.5f, 0.5f}};
  }
  std::vector<ModelShape> model = Turned(ReadShapes(source, shared), *degrees, 1);
  std::erase_if(
      model, [](const ModelShape& shape) { return Solids({shape}).ReachAlong({0, 1, 0}).y < standHeight; });
  const Solids solids(std::move(model));
  // From a little above.
  const Vector3 ahead = glm::normalize(Vector3(0, -0.3f, 1)), up = glm::cross(ahead, rightward);
  const Vector2 across = solids.ReachAlong(rightward), along = solids.ReachAlong(up);
  const float wide = std::max(across.y - across.x, along.y - along.x) / inside;
  const Vector2 middle((across.x + across.y) / 2, (along.x + along.y) / 2);
  Eye eye = FarEye(ahead, middle - wide / 2, middle + wide / 2, static_cast<float>(side) / wide);
  eye.width = eye.height = side;
  Studio studio{glm::normalize(Vector3(-0.45f, 0.6f, -0.85f))};
  studio.closeness = 0.4f * wide;
  studio.depth = 0.05f * wide;
  studio.line = scale > 1 ? 1.6f : 1.3f;
  return {WithFewerTones(PaintCloseup(solids, eye, studio)), {0, 0, 0, 0}, {0.5f, 0.5f}};
}

void PlanPieces(Plan& plan) {
  const Source *list = plan.Find("art/pieces.txt"), *shared = SharedArt(plan);
  if (!list) return;
  std::map<std::string, std::vector<Portrait>> atlases;
  for (const Folder& folder : ReadList(*list))
    for (const Source* model : ModelsOf(plan, folder))
      for (const Way& way : folder.ways) {
        const std::string title = model->Title();
        std::string atlas = folder.atlas, name = way.name.empty() ? title : title + "_" + way.name;
        if (atlas.ends_with('*')) {
          atlas.replace(atlas.size() - 1, 1, title);
          name = way.name.empty() ? "body" : way.name;
        }
        atlases[atlas].push_back(
            {model, std::move(name), way.degrees, folder.ways.size() == 1, folder.size, folder.isApart});
      }
  for (auto& [name, portraits] : atlases) {
    std::vector<const Source*> sources{list};
    if (shared) sources.push_back(shared);
    for (const Portrait& portrait : portraits)
      if (sources.back() != portrait.model) sources.push_back(portrait.model);
    std::string path = "Res/Atlas/" + name;
    auto make = [portraits = std::move(portraits), shared](const Product&) {
      return MakePieces(portraits, shared);
    };
    plan.products.push_back({path + ".atlas", sources, make, "atlas", {path}});
  }
}

}  // namespace Content
