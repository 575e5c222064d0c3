// The kinds of asset that are seen: pictures, atlases, materials and meshes.
#include <pugixml.hpp>

#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/base/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/ImageSize.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/ReadyPixels.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// A picture is a texture, and a sprite of all of it.

using Ready = std::shared_ptr<const ReadyPixels>;

// Scenes come as JPEG files, and nobody sees them from far away.
bool IsScene(std::span<const uint8_t> file) { return file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8; }

Ready DecodePicture(std::span<const uint8_t> file) {
  if (ReadyPixels::IsPacked(file)) return ReadyPixels::Unpack(file);
  return std::make_shared<ReadyPixels>(Image::Decode(file), !IsScene(file));
}

// Loading takes only its size. Many pictures of a screen or a map are never shown, and other threads read those that
// are.
Ready MeasurePicture(std::span<const uint8_t> file) {
  if (ReadyPixels::IsPacked(file)) return ReadyPixels::Measure(file);
  const auto [width, height] = MeasureImage(file);
  return std::make_shared<ReadyPixels>(width, height, !IsScene(file));
}

void DecodeImage(AssetFile& file) { file.decoded = MeasurePicture(file.view); }

std::vector<Asset*> MakeImage(AssetFile& file) {
  Texture& texture = Texture::Create("", std::any_cast<Ready>(file.decoded),
                                     [look = file.lookAgain] { return DecodePicture(look().bytes); });
  return {&texture, &Sprite::Create(texture)};
}

// An atlas has a line for each sprite (name; left, bottom, width, height; border; pivot; pixels to a unit,
// where they are not 100), an empty line, and then the picture. Where there are several, a line "= SIZE"
// follows the sprites of each but the last one, with its picture's size in bytes. A name that comes again is
// that of the same sprite, larger.

struct AtlasContent {
  struct Row {
    std::string name;
    std::array<float, 11> numbers;
    size_t sheet;
  };
  struct Sheet {
    Ready picture;
    size_t start, size;  // in the file
  };
  std::vector<Row> rows;
  std::vector<Sheet> sheets;
};

void DecodeAtlas(AssetFile& file) {
  std::string_view text = AsText(file.view);
  size_t end = text.find("\n\n");
  if (end == text.npos) throw std::runtime_error("the picture is missing");
  const std::span<const uint8_t> bytes = file.view;
  size_t start = end + 2;
  AtlasContent atlas;
  auto addSheet = [&](size_t size) {
    atlas.sheets.push_back({MeasurePicture(bytes.subspan(start, size)), start, size});
    start += size;
  };
  for (const std::string& line : Split(text.substr(0, end), "\n", true)) {
    std::vector<std::string> parts = Split(line, " ");
    if (parts[0] == "=" && parts.size() == 2) {
      size_t size = static_cast<size_t>(ParseInt32(parts[1]).value_or(0));
      if (size == 0 || size >= bytes.size() - start) throw std::runtime_error("a picture is missing");
      addSheet(size);
      continue;
    }
    AtlasContent::Row row{parts[0], {}, atlas.sheets.size()};
    const size_t count = parts.size() - 1;
    if (count == row.numbers.size() - 1) {
      row.numbers.back() = 100;
    } else if (count != row.numbers.size()) {
      throw std::runtime_error("\"" + line + "\" is no sprite");
    }
    for (size_t i = 0; i < count; i++)
      row.numbers[i] = static_cast<float>(ParseDouble(parts[i + 1]).value_or(-1));
    if (row.numbers.back() <= 0) throw std::runtime_error("the sprite " + row.name + " has no size");
    atlas.rows.push_back(std::move(row));
  }
  addSheet(bytes.size() - start);
  for (const AtlasContent::Row& row : atlas.rows) {
    const auto [x, y, width, height] =
        std::tie(row.numbers[0], row.numbers[1], row.numbers[2], row.numbers[3]);
    const ReadyPixels& sheet = *atlas.sheets[row.sheet].picture;
    if (!(x >= 0 && y >= 0 && width > 0 && height > 0 && x + width <= sheet.width &&
          y + height <= sheet.height))
      throw std::runtime_error("the sprite " + row.name + " lies beside the picture");
  }
  file.decoded = std::move(atlas);
}

std::vector<Asset*> MakeAtlas(AssetFile& file) {
  AtlasContent content = std::any_cast<AtlasContent&&>(std::move(file.decoded));
  Atlas* atlas = new Atlas;
  std::vector<Texture*> textures;
  for (AtlasContent::Sheet& sheet : content.sheets) {
    auto readAgain = [look = file.lookAgain, start = sheet.start, size = sheet.size] {
      const FileView atlas = look();
      if (atlas.bytes.size() < start + size) throw std::runtime_error("the file is shorter now");
      return DecodePicture(atlas.bytes.subspan(start, size));
    };
    textures.push_back(&Texture::Create(file.path, std::move(sheet.picture), std::move(readAgain)));
  }
  atlas->texture = textures[0];
  std::vector<Asset*> made{atlas};
  made.insert(made.end(), textures.begin(), textures.end());
  for (const AtlasContent::Row& row : content.rows) {
    const auto& n = row.numbers;
    Sprite& sprite =
        Sprite::Create(row.name, *textures[row.sheet], {n[0], n[1], n[2], n[3]}, {n[4], n[5], n[6], n[7]});
    sprite.pivot = {n[8], n[9]};
    sprite.pixelsPerUnit = n[10];
    Ref<Sprite>& known = atlas->sprites[row.name];
    (known ? known->larger : known) = &sprite;
    made.push_back(&sprite);
  }
  return made;
}

// <material shader="Lit" queue="2000" keywords="FOG">
//   <color name="color" value="#C0A060"/> <float name="cutoff" value="0.5"/>
//   <vector name="offset" value="0 0 1 1"/> <texture name="mainTexture" value="Res/Map/Sea" repeats="true"/>
// </material>

template <class T>
T ReadValue(pugi::xml_node element) {
  T value{};
  FieldKindOf<T>().read({"value", nullptr, &value, {}}, element.attribute("value").value(), NoReferences());
  return value;
}

std::vector<Asset*> MakeMaterial(AssetFile& file) {
  pugi::xml_document document;
  pugi::xml_parse_result parsed = document.load_buffer(file.bytes.data(), file.bytes.size());
  if (!parsed) throw std::runtime_error(parsed.description());
  pugi::xml_node root = document.child("material");
  PropertyBlock values;
  for (pugi::xml_node element : root) {
    std::string name = element.attribute("name").value();
    std::string_view kind = element.name();
    if (kind == "texture") {
      auto* texture = Resources::Load<Texture>(element.attribute("value").value());
      if (texture && element.attribute("repeats").as_bool()) texture->repeats = true;
      values.textures.Set(name, texture);
    } else if (kind == "color") {
      values.SetColor(name, ReadValue<Color>(element));
    } else if (kind == "vector") {
      values.vectors.Set(name, ReadValue<Vector4>(element));
    } else if (kind == "float") {
      values.floats.Set(name, ReadValue<float>(element));
    } else {
      throw std::runtime_error("<" + std::string(kind) + "> is no value of a material");
    }
  }
  Material& material = Material::Create(root.attribute("shader").as_string("Sprite"));
  material.queue = root.attribute("queue").as_int(material.queue);
  material.keywords = FieldDetails::ListItems(root.attribute("keywords").value());
  material.values = std::move(values);
  return {&material};
}

std::vector<Asset*> MakeShader(AssetFile& file) { return {&Shader::Create(file.path, AsText(file.bytes))}; }

std::vector<Asset*> MakeFont(AssetFile& file) { return {&Font::Create(std::move(file.bytes))}; }

// <renderTexture width="512" height="512"/>

std::vector<Asset*> MakeRenderTexture(AssetFile& file) {
  pugi::xml_document document;
  document.load_buffer(file.bytes.data(), file.bytes.size());
  pugi::xml_node root = document.child("renderTexture");
  int32_t width = root.attribute("width").as_int(), height = root.attribute("height").as_int();
  if (width < 1 || height < 1 || width > 4096 || height > 4096)
    throw std::runtime_error("its width and height are to lie between 1 and 4096");
  return {&RenderTexture::Create("", width, height)};
}

// A mesh is an OBJ file: v, vt, vn and f lines, with colours after a position. A g line names the bone on
// which the faces after it hang. Its space is right-handed, so z changes its sign, which also makes its faces
// go clockwise.

class MeshReader {
 public:
  explicit MeshReader(Mesh& mesh) : mesh(mesh) {}

  void ReadLine(const std::string& line) {
    std::vector<std::string> parts = Split(line, " \t\r", true);
    if (parts.empty()) return;
    if (parts[0] == "v") {
      Vertex vertex;
      vertex.position = {Number(parts, 1), Number(parts, 2), -Number(parts, 3)};
      if (parts.size() >= 7) vertex.color = {Number(parts, 4), Number(parts, 5), Number(parts, 6), 1};
      places.push_back(vertex);
    } else if (parts[0] == "vt") {
      onTexture.emplace_back(Number(parts, 1), Number(parts, 2));
    } else if (parts[0] == "vn") {
      normals.emplace_back(Number(parts, 1), Number(parts, 2), -Number(parts, 3));
    } else if (parts[0] == "g" && parts.size() > 1) {
      mesh.bones.push_back(parts[1]);
      corners.clear();
    } else if (parts[0] == "f") {
      std::vector<uint32_t> corners;
      for (size_t i = 1; i < parts.size(); i++) corners.push_back(Corner(parts[i]));
      for (size_t i = 2; i < corners.size(); i++)
        mesh.triangles.insert(mesh.triangles.end(), {corners[0], corners[i - 1], corners[i]});
    }
  }

 private:
  static float Number(const std::vector<std::string>& parts, size_t index) {
    std::optional<double> number = index < parts.size() ? ParseDouble(parts[index]) : std::nullopt;
    if (!number) throw std::runtime_error("a number is missing in \"" + Join(parts, " ") + "\"");
    return static_cast<float>(*number);
  }

  // The one that a face means: counted from 1, or back from the last one.
  template <class T>
  static const T& Pick(const std::vector<T>& from, const std::string& index) {
    int64_t number = ParseInt32(index).value_or(0), count = static_cast<int64_t>(from.size());
    int64_t place = number > 0 ? number - 1 : count + number;
    if (number == 0 || place < 0 || place >= count)
      throw std::runtime_error("a face names a corner " + index + " that is not there");
    return from[place];
  }

  // "place/texture/normal", of which only the first must be there.
  uint32_t Corner(const std::string& text) {
    auto [known, isNew] = corners.emplace(text, static_cast<uint32_t>(mesh.vertices.size()));
    if (!isNew) return known->second;
    std::vector<std::string> parts = Split(text, "/");
    Vertex vertex = Pick(places, parts[0]);
    if (parts.size() > 1 && !parts[1].empty()) vertex.texture = Pick(onTexture, parts[1]);
    mesh.vertices.push_back(vertex);
    if (!mesh.bones.empty()) {
      mesh.boneOfVertex.resize(mesh.vertices.size() - 1);
      mesh.boneOfVertex.push_back(static_cast<uint16_t>(mesh.bones.size() - 1));
    }
    if (!normals.empty())
      mesh.normals.push_back(parts.size() > 2 ? Pick(normals, parts[2]) : Vector3(0, 1, 0));
    return known->second;
  }

  Mesh& mesh;
  std::vector<Vertex> places;
  std::vector<Vector2> onTexture;
  std::vector<Vector3> normals;
  std::unordered_map<std::string, uint32_t> corners;
};

std::vector<Asset*> MakeMesh(AssetFile& file) {
  Mesh& mesh = Mesh::Create();
  try {
    MeshReader reader(mesh);
    for (const std::string& line : Split(AsText(file.bytes), "\n")) reader.ReadLine(line);
  } catch (...) {
    DestroyAsset(&mesh);
    throw;
  }
  return {&mesh};
}

}  // namespace

extern const AssetKind imageKind{DecodeImage, MakeImage, true};
extern const AssetKind atlasKind{DecodeAtlas, MakeAtlas, true};
extern const AssetKind materialKind{nullptr, MakeMaterial};
extern const AssetKind meshKind{nullptr, MakeMesh};
extern const AssetKind shaderKind{nullptr, MakeShader};
extern const AssetKind fontKind{nullptr, MakeFont};
extern const AssetKind renderTextureKind{nullptr, MakeRenderTexture};

}  // namespace Engine
