// Pictures of models, as the map shows them: each stands on its place, seen from the map's camera, with an
// ink outline, and its shadow is a sprite of its own. art/pieces.txt has a line for each folder of models:
// the folder, the atlas, and the ways that they face, in degrees from the far side clockwise.
//
//   Res/Models/Map Pieces 200
//   Res/Models/Soldiers Soldiers N=0 NE=45 E=90
//
// makes the sprites "oak" and "oak_shadow", "archer1_N", "archer1_NE" and so on. 100 pixels are one unit.
// "size=1.4" between them makes all of a folder so much larger.
#include <numeric>

#include "engine/base/Text.h"
#include "engine/draw/Lighting.h"
#include "tools/content/Art.h"
#include "tools/content/Chance.h"
#include "tools/content/Model.h"

namespace Content {

using namespace Engine;

namespace {

constexpr float pixels = 100;  // to a unit, as sprites have it
constexpr int fineness = 4;    // samples in a pixel, each way
constexpr float samples = pixels * fineness;
constexpr float margin = 8 / pixels;
const Vector3 ink = Vector3(0x3A, 0x2A, 0x1E) / 255.0f;
constexpr float outline = 1.7f, innerLine = 0.8f;  // half the width for inner ones; in pixels
constexpr float shadowStrength = 0.34f;

// The map's camera looks down along (0, -0.8, 0.6).
const Vector3 rightward(1, 0, 0), upward(0, 0.6f, 0.8f), ahead(0, -0.8f, 0.6f);

// What is nearest at each point of a grid, for somebody who looks along `depth`.
class View {
 public:
  View(Vector3 right, Vector3 up, Vector3 depth, float fineness)
      : axes(right, up, depth), fineness(fineness) {}

  void Include(Vector3 point) {
    Vector3 seen = Seen(point);
    low = glm::min(low, Vector2(seen));
    high = glm::max(high, Vector2(seen));
  }
  void Begin(float border) {
    low -= border;
    width = static_cast<int>(std::ceil((high.x + border - low.x) * fineness));
    height = static_cast<int>(std::ceil((high.y + border - low.y) * fineness));
    depths.assign(size_t{1} * width * height, INFINITY);
    faces.assign(depths.size(), -1);
  }
  void Add(const ModelFace& face, int number) {
    for (size_t i = 2; i < face.corners.size(); i++)
      AddTriangle(Seen(face.corners[0]), Seen(face.corners[i - 1]), Seen(face.corners[i]), number);
  }

  Vector3 Seen(Vector3 point) const { return point * axes; }  // each axis' share of it
  Vector3 PointAt(int x, int y, float depth) const {
    return axes * Vector3(low.x + (static_cast<float>(x) + 0.5f) / fineness,
                          low.y + (static_cast<float>(y) + 0.5f) / fineness, depth);
  }
  float DepthTo(Vector3 point) const {
    Vector3 seen = Seen(point);
    int x = static_cast<int>(std::floor((seen.x - low.x) * fineness)),
        y = static_cast<int>(std::floor((seen.y - low.y) * fineness));
    return x < 0 || y < 0 || x >= width || y >= height ? INFINITY : depths[At(x, y)];
  }
  size_t At(int x, int y) const { return size_t{1} * y * width + x; }

  int width = 0, height = 0;
  Vector2 low{INFINITY}, high{-INFINITY};
  std::vector<float> depths;
  std::vector<int> faces;  // -1 for nothing

 private:
  void AddTriangle(Vector3 a, Vector3 b, Vector3 c, int number) {
    auto cross = [](Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; };
    float area = cross(Vector2(b - a), Vector2(c - a));
    if (std::abs(area) < 1e-9f) return;
    Vector2 from = (glm::min(glm::min(Vector2(a), Vector2(b)), Vector2(c)) - low) * fineness;
    Vector2 to = (glm::max(glm::max(Vector2(a), Vector2(b)), Vector2(c)) - low) * fineness;
    for (int y = std::max(0, static_cast<int>(from.y)); y <= std::min<int>(height - 1, to.y); y++) {
      for (int x = std::max(0, static_cast<int>(from.x)); x <= std::min<int>(width - 1, to.x); x++) {
        Vector2 point = low + (Vector2(x, y) + 0.5f) / fineness;
        float shareB = cross(point - Vector2(a), Vector2(c - a)) / area,
              shareC = cross(Vector2(b - a), point - Vector2(a)) / area;
        if (shareB < 0 || shareC < 0 || shareB + shareC > 1) continue;
        float depth = a.z + shareB * (b.z - a.z) + shareC * (c.z - a.z);
        if (depth >= depths[At(x, y)]) continue;
        depths[At(x, y)] = depth;
        faces[At(x, y)] = number;
      }
    }
  }

  glm::mat3 axes;
  float fineness;
};

// Samples to pixels; colours are multiplied by their alpha on the way.
class Canvas {
 public:
  explicit Canvas(const View& view)
      : width((view.width + fineness - 1) / fineness),
        height((view.height + fineness - 1) / fineness),
        sums(size_t{1} * width * height, Vector4(0)),
        low(view.low) {}

  void Add(int x, int y, Vector3 color, float alpha) {
    sums[size_t{1} * (y / fineness) * width + x / fineness] +=
        Vector4(color * alpha, alpha) / static_cast<float>(fineness * fineness);
  }

  // Without what is empty around it. It is held where the model's own origin is.
  Picture Cut() const {
    int left = width, right = -1, bottom = height, top = -1;
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++)
        if (sums[size_t{1} * y * width + x].a > 0.004f) {
          left = std::min(left, x), right = std::max(right, x);
          bottom = std::min(bottom, y), top = std::max(top, y);
        }
    if (right < 0) left = right = bottom = top = 0;
    Picture picture{Image(right - left + 1, top - bottom + 1), {0, 0, 0, 0}, {}};
    for (int y = bottom; y <= top; y++)
      for (int x = left; x <= right; x++) {
        Vector4 sum = sums[size_t{1} * y * width + x];
        Vector3 color = sum.a > 0 ? Vector3(sum) / sum.a : ink;
        picture.image.Set(x - left, top - y, {color.r, color.g, color.b, std::min(sum.a, 1.0f)});
      }
    picture.pivot = {
        (-low.x * pixels - static_cast<float>(left)) / static_cast<float>(picture.image.width),
        (-low.y * pixels - static_cast<float>(bottom)) / static_cast<float>(picture.image.height)};
    return picture;
  }

 private:
  int width, height;
  std::vector<Vector4> sums;
  Vector2 low;
};

class PiecePainter {
 public:
  // The size is how much larger than its recipe the model is.
  PiecePainter(std::vector<ModelFace> turned, float size, bool withShadow)
      : model(std::move(turned)),
        size(size),
        line(std::max(1.0f, size / 1.6f)),
        eye(rightward, upward, ahead, samples),
        sun(MakeSun()) {
    Vector3 light = Normalized(Lighting().sunDirection);
    for (const ModelFace& face : model)
      for (Vector3 corner : face.corners) {
        eye.Include(corner);
        sun.Include(corner);
        if (withShadow) eye.Include(corner - light * (corner.y / light.y));
      }
    eye.Begin(margin);
    sun.Begin(margin);
    for (size_t i = 0; i < model.size(); i++) {
      eye.Add(model[i], static_cast<int>(i));
      sun.Add(model[i], static_cast<int>(i));
    }
  }

  Picture Body() const {
    std::vector<bool> covered(eye.faces.size()), edges(eye.faces.size());
    for (int y = 0; y < eye.height; y++)
      for (int x = 0; x < eye.width; x++) {
        size_t at = eye.At(x, y);
        covered[at] = eye.faces[at] >= 0;
        if (!covered[at]) continue;
        for (size_t next :
             {eye.At(std::min(x + 1, eye.width - 1), y), eye.At(x, std::min(y + 1, eye.height - 1))})
          if (eye.faces[next] >= 0 && std::abs(eye.depths[next] - eye.depths[at]) > 0.09f * size)
            edges[at] = true;
      }
    std::vector<float> toBody = DistancesTo(covered, eye.width, eye.height),
                       toEdge = DistancesTo(edges, eye.width, eye.height);
    Canvas canvas(eye);
    for (int y = 0; y < eye.height; y++)
      for (int x = 0; x < eye.width; x++) {
        size_t at = eye.At(x, y);
        if (!covered[at]) {
          if (toBody[at] < outline * line * fineness) canvas.Add(x, y, ink, 0.92f);
          continue;
        }
        Vector3 color =
            Shade(model[static_cast<size_t>(eye.faces[at])], eye.PointAt(x, y, eye.depths[at]), x, y);
        if (toEdge[at] < innerLine * line * fineness) color = Mix(color, ink, 0.62f);
        canvas.Add(x, y, color, 1);
      }
    return canvas.Cut();
  }

  Picture Shadow() const {
    Canvas canvas(eye);
    for (int y = 0; y < eye.height; y++)
      for (int x = 0; x < eye.width; x++) {
        Vector3 point = eye.PointAt(x, y, 0);
        point += ahead * (point.y / -ahead.y);  // on the ground
        if (!Lights(point)) canvas.Add(x, y, ink, shadowStrength);
      }
    return canvas.Cut();
  }

 private:
  static View MakeSun() {
    Vector3 light = Normalized(Lighting().sunDirection);
    Vector3 right = Normalized(glm::cross(Vector3(0, 1, 0), light));
    return {right, glm::cross(light, right), light, 200};
  }
  bool Lights(Vector3 point) const { return sun.DepthTo(point) > sun.Seen(point).z - 0.025f; }

  // How much of the sky other parts hide from a point: what lies in front of its own plane near it on the
  // picture.
  float Openness(int x, int y, Vector3 normal) const {
    Vector3 seen = eye.Seen(normal);
    float depth = eye.depths[eye.At(x, y)], hidden = 0;
    constexpr int ways = 8;
    for (int i = 0; i < 2 * ways; i++) {
      float angle = (static_cast<float>(i) + 0.3f) * 2 * glm::pi<float>() / ways,
            reach = (i < ways ? 0.07f : 0.17f) * size;
      Vector2 step = Vector2(std::cos(angle), std::sin(angle)) * reach;
      int atX = x + static_cast<int>(step.x * samples), atY = y + static_cast<int>(step.y * samples);
      if (atX < 0 || atY < 0 || atX >= eye.width || atY >= eye.height) continue;
      float plane = depth - (seen.x * step.x + seen.y * step.y) / std::min(seen.z, -0.25f);
      float before = (plane - eye.depths[eye.At(atX, atY)]) / size;
      if (before > 0.03f) hidden += 1 - SmoothStep(0.25f, 0.7f, before);
    }
    return 1 - 0.62f * hidden / (2 * ways);
  }

  // A little brighter than lit surfaces are in the scene, warm in the sun and cool beside it, darker towards
  // the ground.
  Vector3 Shade(const ModelFace& face, Vector3 point, int x, int y) const {
    Lighting light;
    auto tone = [](Color color) { return Vector3(color.r, color.g, color.b); };
    Vector3 normal = face.NormalAt(point);
    Vector3 fromSky = tone(light.ambient) * Mix(0.72f, 1.1f, normal.y * 0.5f + 0.5f);
    float toSun = SmoothStep(-0.15f, 1.0f, -glm::dot(normal, Normalized(light.sunDirection)));
    if (toSun > 0 && !Lights(point + face.normal * 0.02f)) toSun = 0;
    float rim =
        SmoothStep(0.55f, 1.0f, 1 + glm::dot(normal, ahead)) * SmoothStep(0.1f, 0.8f, normal.y - normal.x);
    Vector3 color = face.color * PaintSkin(face.skin, PlaceOnSkin(face.normal, point / size), point / size);
    color *= (fromSky + tone(light.sun) * toSun * 1.12f) * Openness(x, y, face.normal) *
             Mix(0.8f, 1.1f, SmoothStep(0, 0.35f, point.y));
    return glm::min(color + rim * toSun * Vector3(0.16f, 0.14f, 0.08f), Vector3(1));
  }

  std::vector<ModelFace> model;
  float size, line;
  View eye, sun;
};

struct Way {
  std::string name;  // "_NE"; empty for pieces that face one way only
  float degrees;
};

struct Folder {
  std::string models, atlas;
  std::vector<Way> ways;
  float size = 1;
  std::optional<float> portrait;  // which way they look on it
};

std::vector<Folder> ReadList(const Source& list) {
  std::vector<Folder> folders;
  std::vector<std::string> lines = Split(AsText(list.bytes), "\n");
  for (size_t i = 0; i < lines.size(); i++) {
    std::vector<std::string> words = Split(lines[i], " \r", true);
    if (words.empty() || words[0].starts_with('#')) continue;
    Folder folder{words[0], words.size() > 1 ? words[1] : "", {}};
    for (size_t k = 2; k < words.size(); k++) {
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
      folder.ways.push_back({equals == std::string::npos ? "" : "_" + words[k].substr(0, equals),
                             static_cast<float>(*degrees)});
    }
    if (folder.ways.empty() && !folder.portrait)
      throw Mistake(list, static_cast<int>(i) + 1, "this is not \"folder atlas degrees\"");
    folders.push_back(std::move(folder));
  }
  return folders;
}

struct Portrait {
  const Source* model;
  Way way;
  bool withShadow;
  float size;
};

void Move(std::vector<ModelFace>& model, const Quaternion& turn, float size) {
  Matrix back = glm::inverse(PoseMatrix(Vector3(0), turn, Vector3(size)));
  for (ModelFace& face : model) {
    face.normal = turn * face.normal;
    face.toShape = face.toShape * back;
    for (Vector3& corner : face.corners) corner = turn * corner * size;
  }
}

std::vector<const Source*> ModelsOf(const Plan& plan, const Folder& folder) {
  std::vector<const Source*> models;
  for (const auto& [name, source] : plan.sources)
    if (source.Ending() == "model" &&
        (source.Stem() == folder.models || name.starts_with(folder.models + "/")))
      models.push_back(&source);
  return models;
}

Bytes MakePieces(const std::vector<Portrait>& portraits, const Source* shared) {
  std::vector<AtlasPicture> pictures(portraits.size() * 2);
  InParallel(portraits.size(), [&](size_t i) {
    const Portrait& portrait = portraits[i];
    std::vector<ModelFace> model = ReadModel(*portrait.model, shared);
    Move(model, FromEuler({0, portrait.way.degrees, 0}), portrait.size);
    PiecePainter painter(std::move(model), portrait.size, portrait.withShadow);
    std::string name = portrait.model->Title() + portrait.way.name;
    pictures[2 * i] = {painter.Body(), {name}};
    if (portrait.withShadow) pictures[2 * i + 1] = {painter.Shadow(), {name + "_shadow"}};
  });
  std::erase_if(pictures, [](const AtlasPicture& picture) { return picture.names.empty(); });
  return PackAtlas(std::move(pictures), *portraits[0].model);
}

}  // namespace

std::vector<Icon> ListPortraits(const Plan& plan) {
  std::vector<Icon> icons;
  if (const Source* list = plan.Find("art/pieces.txt"))
    for (const Folder& folder : ReadList(*list))
      if (folder.portrait)
        for (const Source* model : ModelsOf(plan, folder))
          icons.push_back({folder.atlas, model, *folder.portrait});
  return icons;
}

Picture DrawPortrait(const Source& source, float degrees, const Source* shared, int32_t scale) {
  constexpr float standHeight = 0.095f, lowered = 36, inside = 0.9f;
  std::vector<ModelFace> model = ReadModel(source, shared);
  std::erase_if(model, [](const ModelFace& face) {
    return std::ranges::all_of(face.corners, [](Vector3 corner) { return corner.y < standHeight; });
  });
  // Leant back, he is seen as from before.
  Move(model, FromEuler({lowered, 0, 0}) * FromEuler({0, degrees, 0}), 1);
  Vector2 low(INFINITY), high(-INFINITY);
  for (const ModelFace& face : model)
    for (Vector3 corner : face.corners) {
      Vector2 seen(glm::dot(corner, rightward), glm::dot(corner, upward));
      low = glm::min(low, seen);
      high = glm::max(high, seen);
    }
  const int32_t side = 96 * scale;
  float size = inside * static_cast<float>(side) / pixels / std::max(high.x - low.x, high.y - low.y);
  Move(model, Quaternion(1, 0, 0, 0), size);
  Picture body = PiecePainter(std::move(model), size, false).Body();
  Picture icon{Image(side, side), {0, 0, 0, 0}, {0.5f, 0.5f}};
  Vector2Int from((side - body.image.width) / 2, (side - body.image.height) / 2);
  for (int32_t y = 0; y < body.image.height; y++)
    for (int32_t x = 0; x < body.image.width; x++)
      if (x + from.x >= 0 && x + from.x < side && y + from.y >= 0 && y + from.y < side)
        icon.image.Set(x + from.x, y + from.y, body.image.At(x, y));
  return icon;
}

void PlanPieces(Plan& plan) {
  const Source *list = plan.Find("art/pieces.txt"), *shared = SharedArt(plan);
  if (!list) return;
  std::map<std::string, std::vector<Portrait>> atlases;
  for (const Folder& folder : ReadList(*list))
    for (const Source* model : ModelsOf(plan, folder))
      for (const Way& way : folder.ways)
        atlases[folder.atlas].push_back({model, way, folder.ways.size() == 1, folder.size});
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
