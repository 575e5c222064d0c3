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
// leaves, grass, hair, metal or water; what glows lights its surroundings, and glass lets the sun in.
//
// A dab is no solid thing: it gives its colour to the parts of earlier shapes that lie in it (a glowing one
// fades towards its rim).
//
// After a line "at X Y Z [TURN [SIZE]]" everything stands there, after "bone NAME" it hangs on that bone of
// the body. "use head hair=wood" takes the shapes of Parts/head.model, with its colours "hair-..." being
// those of wood; "use Map/oak" those of any model.
#include <algorithm>
#include <charconv>
#include <utility>

#include "engine/base/Text.h"
#include "tools/content/Art.h"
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

// A line of a recipe; it may stand for several shapes.
struct Line {
  ModelShape shape;
  Vector3 place{0}, size{1};
  std::map<std::string, double> options{{"sides", 16}, {"top", 1},  {"ridge", 1}, {"turn", 0},
                                        {"lean", 0},   {"tilt", 0}, {"around", 1}};
  int copies = 1;
  Vector3 step{0};
};

const std::string modelsFolder = "Res/Models/", partsFolder = modelsFolder + "Parts/";
constexpr std::string_view skins[] = {"plain", "tiles", "planks", "stones", "thatch", "leaves",
                                      "grass", "metal", "hair",   "glass",  "glow",   "water"};
constexpr std::string_view kinds[] = {"box", "round", "ball", "dab"};

// Rings of corners from the foot to the top, in the shape's space.
std::vector<std::vector<Vector3>> RingsOf(const ModelShape& shape) {
  const float top = shape.top, ridge = shape.ridge;
  if (shape.kind == ModelShape::Kind::Box)
    return {{{-.5f, 0, -.5f}, {-.5f, 0, .5f}, {.5f, 0, .5f}, {.5f, 0, -.5f}},
            {{-.5f * top, 1, -.5f * top * ridge},
             {-.5f * top, 1, .5f * top * ridge},
             {.5f * top, 1, .5f * top * ridge},
             {.5f * top, 1, -.5f * top * ridge}}};
  const bool isBall = shape.kind != ModelShape::Kind::Round;
  int levels = isBall ? shape.sides / 2 : 1;
  std::vector<std::vector<Vector3>> rings;
  for (int level = 0; level <= levels; level++) {
    float share = static_cast<float>(level) / static_cast<float>(levels), angle = share * glm::pi<float>();
    float height = isBall ? (1 - std::cos(angle)) / 2 : share;
    float width = isBall ? std::sin(angle) / 2 : Mix(1.0f, top, share) / 2;
    std::vector<Vector3>& ring = rings.emplace_back();
    for (int i = 0; i < shape.sides; i++) {
      float around = (static_cast<float>(i) + 0.5f) / static_cast<float>(shape.sides) * 2 * glm::pi<float>();
      ring.emplace_back(width * std::sin(around), height, width * std::cos(around));
    }
  }
  return rings;
}

void AddFaces(const ModelShape& shape, std::vector<ModelFace>& model) {
  std::vector<std::vector<Vector3>> rings = RingsOf(shape);
  for (std::vector<Vector3>& ring : rings)
    for (Vector3& corner : ring) corner = TransformPoint(shape.place, corner);
  Vector3 inside = TransformPoint(shape.place, {0, 0.5f, 0});
  ModelFace flat, side;
  flat.color = shape.color;
  flat.skin = shape.skin;
  flat.bone = shape.bone;
  side = flat;
  if (shape.IsSmooth()) {
    side.bend = shape.kind == ModelShape::Kind::Round ? ModelFace::Bend::Side : ModelFace::Bend::Ball;
    side.toShape = glm::inverse(shape.place);
    side.narrowing = 1 - shape.top;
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

float ReadNumber(const Source& source, int line, const std::string& text) {
  std::optional<double> value = ParseDouble(text);
  if (!value || std::abs(*value) > 1000)
    throw Mistake(source, line, "\"" + text + "\" is no number for a model");
  return static_cast<float>(*value);
}

Line ReadLine(const Source& source, int number, const std::vector<std::string>& parts,
              const std::map<std::string, Vector3>& colors) {
  auto parse = [&](const std::string& text) { return ReadNumber(source, number, text); };
  auto kind = std::ranges::find(kinds, parts[0]);
  if (kind == std::end(kinds)) throw Mistake(source, number, "\"" + parts[0] + "\" is no shape");
  if (parts.size() < 8) throw Mistake(source, number, "a colour, a place or a size is missing");
  auto color = colors.find(parts[1]);
  if (color == colors.end()) throw Mistake(source, number, "\"" + parts[1] + "\" is no colour");
  Line line;
  line.shape.kind = static_cast<ModelShape::Kind>(kind - std::begin(kinds));
  line.shape.color = color->second;
  line.place = {parse(parts[2]), parse(parts[3]), parse(parts[4])};
  line.size = {parse(parts[5]), parse(parts[6]), parse(parts[7])};
  for (size_t i = 8; i < parts.size(); i++) {
    size_t equals = std::min(parts[i].find('='), parts[i].size() - 1);
    std::string name = parts[i].substr(0, equals);
    std::vector<std::string> values = Split(parts[i].substr(equals + 1), ",");
    if (name == "copies" && values.size() == 4) {
      line.copies = static_cast<int>(std::clamp(parse(values[0]), 1.0f, 100.0f));
      line.step = {parse(values[1]), parse(values[2]), parse(values[3])};
    } else if (auto skin = std::ranges::find(skins, values[0]); name == "skin" && skin != std::end(skins)) {
      line.shape.skin = static_cast<Skin>(skin - std::begin(skins));
    } else if (line.options.contains(name) && values.size() == 1) {
      line.options[name] = parse(values[0]);
    } else {
      throw Mistake(source, number, "\"" + parts[i] + "\" is no option");
    }
  }
  line.shape.sides = std::clamp(static_cast<int>(line.options["sides"]), 3, 64);
  line.shape.top = static_cast<float>(line.options["top"]);
  line.shape.ridge = static_cast<float>(line.options["ridge"]);
  return line;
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

namespace {

// Each inserted part stands in braces: places within it are counted from where it stands.
void InsertPartsOf(Source& source, std::map<std::string, Source>& sources, int depth) {
  std::vector<std::string> lines = Split(AsText(source.bytes), "\n");
  for (size_t i = 0; i < lines.size(); i++) {
    std::vector<std::string> words = Split(lines[i], " \r", true);
    if (words.size() < 2 || words[0] != "use") continue;
    auto part = sources.find(partsFolder + words[1] + ".model");
    if (part == sources.end()) part = sources.find(modelsFolder + words[1] + ".model");
    if (part == sources.end() || depth > 8)
      throw Mistake(source, static_cast<int>(i) + 1, "there is no part \"" + words[1] + "\"");
    InsertPartsOf(part->second, sources, depth + 1);
    lines[i] = "{;";
    for (const std::string& line : Split(AsText(part->second.bytes), "\n", true))
      if (!line.starts_with('#')) lines[i] += line + ";";
    lines[i] += "}";
    for (size_t k = 2; k < words.size(); k++) {
      size_t equals = std::min(words[k].find('='), words[k].size() - 1);
      lines[i] =
          Replace(lines[i], " " + words[k].substr(0, equals) + "-", " " + words[k].substr(equals + 1) + "-");
    }
  }
  std::string text = Join(lines, "\n");
  source.bytes.assign(text.begin(), text.end());
}

}  // namespace

void InsertParts(std::map<std::string, Source>& sources) {
  for (auto& [name, source] : sources)
    if (source.Ending() == "model") InsertPartsOf(source, sources, 0);
}

std::vector<ModelShape> ReadShapes(const Source& source, const Source* shared) {
  std::map<std::string, Vector3> colors = ReadColors(shared);
  std::vector<ModelShape> shapes;
  std::string bone;
  std::vector<Matrix> origins{Matrix(1)};  // of the part that is read and those around it
  Matrix origin(1);
  int number = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    number++;
    for (const std::string& part : Split(text, ";")) {
      std::vector<std::string> words = Split(part, " \t\r", true);
      if (words.empty() || words[0].starts_with('#')) break;
      if (words[0] == "bone" && words.size() == 2) {
        bone = words[1];
        continue;
      }
      if (words[0] == "{") {
        origins.push_back(origin);
        continue;
      }
      if (words[0] == "}" && origins.size() > 1) {
        origin = origins.back();
        origins.pop_back();
        continue;
      }
      if (words[0] == "at" && words.size() >= 4 && words.size() <= 6) {
        float numbers[] = {0, 0, 0, 0, 1};
        for (size_t i = 1; i < words.size(); i++) numbers[i - 1] = ReadNumber(source, number, words[i]);
        origin = origins.back() * PoseMatrix({numbers[0], numbers[1], numbers[2]},
                                             FromEuler({0, numbers[3], 0}), Vector3(numbers[4]));
        continue;
      }
      Line line = ReadLine(source, number, words, colors);
      line.shape.bone = bone;
      auto option = [&](const char* name) { return static_cast<float>(line.options.at(name)); };
      const int ring = std::clamp(static_cast<int>(option("around")), 1, 100);
      const Quaternion stance = FromEuler({option("lean"), option("turn"), option("tilt")});
      for (int i = 0; i < ring * line.copies; i++) {
        float angle = 360.0f * static_cast<float>(i % ring) / static_cast<float>(ring);
        Vector3 place = line.place + line.step * static_cast<float>(i / ring);
        line.shape.place = origin * PoseMatrix(Vector3(0), FromEuler({0, angle, 0}), Vector3(1)) *
                           PoseMatrix(place, stance, line.size);
        shapes.push_back(line.shape);
      }
    }
  }
  return shapes;
}

std::vector<ModelFace> ReadModel(const Source& source, const Source* shared) {
  std::vector<ModelFace> model;
  for (const ModelShape& shape : ReadShapes(source, shared)) AddFaces(shape, model);
  return model;
}

// Most models are only seen as pictures (Pieces.cpp, Closeup.cpp). Meshes are made of those that a template
// or a scene names.
bool PlanModel(Plan& plan, const Source& source) {
  if (source.Ending() != "model") return false;
  const std::string name = "\"" + source.Stem() + "\"";
  auto isNamed = [&](const auto& entry) {
    return entry.second.Ending() == "xml" && AsText(entry.second.bytes).find(name) != std::string_view::npos;
  };
  if (source.name.starts_with(partsFolder)) return true;
  if (std::ranges::none_of(plan.sources, isNamed)) {
    ReadShapes(source, SharedArt(plan));  // so that its mistakes show
    return true;
  }
  const Source* shared = plan.Find("art/shared.svg");
  std::vector<const Source*> sources{&source};
  if (shared) sources.push_back(shared);
  auto make = [&source, shared](const Product&) { return WriteModel(ReadModel(source, shared)); };
  plan.products.push_back({source.Stem() + ".obj", sources, make, "mesh", {source.Stem()}});
  return true;
}

}  // namespace Content
