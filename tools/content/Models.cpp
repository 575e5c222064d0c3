// Small 3D models from recipes, in the manner of carved pieces on a map table. A .model file has a line for
// each shape:
//
//   SHAPE COLOUR X Y Z WIDTH HEIGHT DEPTH [sides=N] [top=SHARE] [ridge=SHARE] [turn=A] [lean=A] [tilt=A]
//         [around=N] [copies=N,X,Y,Z] [skin=tiles]
//   round parchment-dark 0 0 0 1.2 2 1.2 sides=8 top=0.9
//   box parchment-plain 0.5 2 0 0.3 0.3 0.3 around=6
//
// A shape is a box, a round or a ball, standing on the place given, y up. Its top may be smaller by a share,
// or with `ridge` in depth only, as roofs are. It is turned about y, then leans about x and tilts about z, at
// its foot. `around` puts copies in a ring about the middle, `copies` in a row. Colours are those of
// art/shared.svg, such as teal-dark. Painted pictures show what the skin is: tiles, planks, stones, thatch,
// leaves or grass. After a line "bone NAME" shapes hang on that bone of the body.
#include <charconv>

#include "engine/base/Text.h"
#include "tools/content/Model.h"

namespace Content {

using namespace Engine;

namespace {

// The classes with one plain colour: ".teal-dark { fill: #123A42 }".
std::map<std::string, Vector3> ReadColors(const Source* shared) {
  constexpr std::string_view middle = " { fill: #";
  std::map<std::string, Vector3> colors;
  std::string_view text = shared ? AsText(shared->bytes) : "";
  for (size_t at = 0; (at = text.find(middle, at)) != text.npos; at += middle.size()) {
    size_t start = text.rfind('.', at) + 1;
    uint32_t number = 0;
    std::string_view digits = text.substr(at + middle.size(), 6);
    std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    colors[std::string(text.substr(start, at - start))] =
        Vector3(number >> 16, number >> 8 & 255, number & 255) / 255.0f;
  }
  return colors;
}

// Where a shape ends in a point or a ridge, corners lie on each other.
void AddFace(std::vector<ModelFace>& model, std::vector<Vector3> corners, Vector3 inside, ModelFace face) {
  auto isSame = [](Vector3 a, Vector3 b) { return glm::distance(a, b) < 1e-5f; };
  corners.erase(std::unique(corners.begin(), corners.end(), isSame), corners.end());
  while (corners.size() > 1 && isSame(corners.front(), corners.back())) corners.pop_back();
  if (corners.size() < 3) return;
  Vector3 middle(0);
  for (Vector3 corner : corners) middle += corner / static_cast<float>(corners.size());
  Vector3 normal(0);
  for (size_t i = 0; i < corners.size(); i++)
    normal += glm::cross(corners[i] - middle, corners[(i + 1) % corners.size()] - middle);
  if (glm::dot(normal, middle - inside) < 0) {
    std::reverse(corners.begin(), corners.end());
    normal = -normal;
  }
  face.corners = std::move(corners);
  face.normal = glm::normalize(normal);
  model.push_back(std::move(face));
}

struct Shape {
  std::string kind;
  Vector3 color{1}, place{0}, size{1};
  std::map<std::string, double> options{{"sides", 16}, {"top", 1},  {"ridge", 1}, {"turn", 0},
                                        {"lean", 0},   {"tilt", 0}, {"around", 1}};
  int copies = 1;
  Vector3 step{0};
  Skin skin = Skin::Plain;
};

constexpr std::string_view skins[] = {"plain", "tiles", "planks", "stones", "thatch", "leaves", "grass"};

// Rings of corners from the foot to the top, in a unit space.
std::vector<std::vector<Vector3>> RingsOf(const Shape& shape) {
  float top = static_cast<float>(shape.options.at("top")),
        ridge = static_cast<float>(shape.options.at("ridge"));
  int sides = std::clamp(static_cast<int>(shape.options.at("sides")), 3, 64);
  if (shape.kind == "box")
    return {{{-.5f, 0, -.5f}, {-.5f, 0, .5f}, {.5f, 0, .5f}, {.5f, 0, -.5f}},
            {{-.5f * top, 1, -.5f * top * ridge},
             {-.5f * top, 1, .5f * top * ridge},
             {.5f * top, 1, .5f * top * ridge},
             {.5f * top, 1, -.5f * top * ridge}}};
  int levels = shape.kind == "ball" ? sides / 2 : 1;
  std::vector<std::vector<Vector3>> rings;
  for (int level = 0; level <= levels; level++) {
    float share = static_cast<float>(level) / static_cast<float>(levels), angle = share * glm::pi<float>();
    float height = shape.kind == "ball" ? (1 - std::cos(angle)) / 2 : share;
    float width = shape.kind == "ball" ? std::sin(angle) / 2 : Mix(1.0f, top, share) / 2;
    std::vector<Vector3>& ring = rings.emplace_back();
    for (int i = 0; i < sides; i++) {
      float around = (static_cast<float>(i) + 0.5f) / static_cast<float>(sides) * 2 * glm::pi<float>();
      ring.emplace_back(width * std::sin(around), height, width * std::cos(around));
    }
  }
  return rings;
}

void AddShape(const Shape& shape, const Matrix& place, std::vector<ModelFace>& model) {
  std::vector<std::vector<Vector3>> rings = RingsOf(shape);
  for (std::vector<Vector3>& ring : rings)
    for (Vector3& corner : ring) corner = TransformPoint(place, corner);
  Vector3 inside = TransformPoint(place, {0, 0.5f, 0});
  ModelFace flat, side;
  flat.color = shape.color;
  flat.skin = shape.skin;
  side = flat;
  if (shape.kind != "box" && shape.options.at("sides") > 6) {
    side.bend = shape.kind == "ball" ? ModelFace::Bend::Ball : ModelFace::Bend::Side;
    side.toShape = glm::inverse(place);
    side.narrowing = 1 - static_cast<float>(shape.options.at("top"));
  }
  for (size_t level = 1; level < rings.size(); level++) {
    const std::vector<Vector3>&below = rings[level - 1], &above = rings[level];
    for (size_t i = 0; i < below.size(); i++) {
      size_t next = (i + 1) % below.size();
      AddFace(model, {below[i], above[i], above[next], below[next]}, inside, side);
    }
  }
  AddFace(model, rings.front(), inside, flat);
  AddFace(model, rings.back(), inside, flat);
}

Shape ReadShape(const Source& source, int line, const std::vector<std::string>& parts,
                const std::map<std::string, Vector3>& colors) {
  auto number = [&](const std::string& text) {
    std::optional<double> value = ParseDouble(text);
    if (!value || std::abs(*value) > 1000)
      throw Mistake(source, line, "\"" + text + "\" is no number for a model");
    return static_cast<float>(*value);
  };
  Shape shape;
  shape.kind = parts[0];
  if (shape.kind != "box" && shape.kind != "round" && shape.kind != "ball")
    throw Mistake(source, line, "\"" + shape.kind + "\" is no shape");
  if (parts.size() < 8) throw Mistake(source, line, "a colour, a place or a size is missing");
  auto color = colors.find(parts[1]);
  if (color == colors.end()) throw Mistake(source, line, "\"" + parts[1] + "\" is no colour");
  shape.color = color->second;
  shape.place = {number(parts[2]), number(parts[3]), number(parts[4])};
  shape.size = {number(parts[5]), number(parts[6]), number(parts[7])};
  for (size_t i = 8; i < parts.size(); i++) {
    size_t equals = std::min(parts[i].find('='), parts[i].size() - 1);
    std::string name = parts[i].substr(0, equals);
    std::vector<std::string> values = Split(parts[i].substr(equals + 1), ",");
    if (name == "copies" && values.size() == 4) {
      shape.copies = static_cast<int>(std::clamp(number(values[0]), 1.0f, 100.0f));
      shape.step = {number(values[1]), number(values[2]), number(values[3])};
    } else if (auto skin = std::ranges::find(skins, values[0]); name == "skin" && skin != std::end(skins)) {
      shape.skin = static_cast<Skin>(skin - std::begin(skins));
    } else if (shape.options.contains(name) && values.size() == 1) {
      shape.options[name] = number(values[0]);
    } else {
      throw Mistake(source, line, "\"" + parts[i] + "\" is no option");
    }
  }
  return shape;
}

// An OBJ file, whose space is right-handed: z changes its sign.
Bytes WriteModel(const std::vector<ModelFace>& model) {
  auto number = [](float value) { return ToText(std::round(value * 10000) / 10000); };
  auto place = [&](Vector3 v) { return number(v.x) + " " + number(v.y) + " " + number(-v.z); };
  std::string text, bone;
  int vertices = 0, normals = 0;
  for (const ModelFace& face : model) {
    if (std::exchange(bone, face.bone) != face.bone) text += "g " + face.bone + "\n";
    text += "vn " + place(face.normal) + "\n";
    std::string line = "f";
    normals++;
    for (Vector3 corner : face.corners) {
      text += "v " + place(corner);
      for (int i = 0; i < 3; i++) text += " " + ToText(face.color[i]);
      text += "\n";
      line += " " + ToText(++vertices) + "//" + ToText(normals);
    }
    text += line + "\n";
  }
  return {text.begin(), text.end()};
}

}  // namespace

Vector3 ModelFace::NormalAt(Vector3 point) const {
  if (bend == Bend::None) return normal;
  Vector3 in = TransformPoint(toShape, point), out = in - Vector3(0, 0.5f, 0);
  if (bend == Bend::Side) out = {in.x, narrowing / 2 * glm::length(Vector2(in.x, in.z)), in.z};
  out = glm::transpose(glm::mat3(toShape)) * out;
  return glm::length(out) > 1e-6f ? glm::normalize(out) : normal;
}

std::vector<ModelFace> ReadModel(const Source& source, const Source* shared) {
  std::map<std::string, Vector3> colors = ReadColors(shared);
  std::vector<ModelFace> model;
  std::string bone;
  int line = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    line++;
    std::vector<std::string> parts = Split(text, " \t\r", true);
    if (parts.empty() || parts[0].starts_with('#')) continue;
    if (parts[0] == "bone" && parts.size() == 2) {
      bone = parts[1];
      continue;
    }
    Shape shape = ReadShape(source, line, parts, colors);
    auto option = [&](const char* name) { return static_cast<float>(shape.options.at(name)); };
    int ring = std::clamp(static_cast<int>(option("around")), 1, 100);
    size_t before = model.size();
    for (int i = 0; i < ring * shape.copies; i++) {
      Matrix turned = PoseMatrix(
          Vector3(0), FromEuler({0, 360.0f * static_cast<float>(i % ring) / static_cast<float>(ring), 0}),
          Vector3(1));
      Vector3 place = shape.place + shape.step * static_cast<float>(i / ring);
      Quaternion stance = FromEuler({option("lean"), option("turn"), option("tilt")});
      AddShape(shape, turned * PoseMatrix(place, stance, shape.size), model);
    }
    for (size_t i = before; i < model.size(); i++) model[i].bone = bone;
  }
  return model;
}

bool PlanModel(Plan& plan, const Source& source) {
  if (source.Ending() != "model") return false;
  const Source* shared = plan.Find("art/shared.svg");
  std::vector<const Source*> sources{&source};
  if (shared) sources.push_back(shared);
  auto make = [&source, shared](const Product&) { return WriteModel(ReadModel(source, shared)); };
  plan.products.push_back({source.Stem() + ".obj", sources, make, "mesh", {source.Stem()}});
  return true;
}

}  // namespace Content
