/*
 * Reads shaders from short texts and keeps them by name. Find looks into the shared table first,
 * then among the built-in texts, then in the content, and settles on "Sprite" when none of them
 * has the name. Create reads settings up to the first blank line, takes the rest as surface code,
 * and enters the shader in the table only once the whole text has been read without a mistake.
 */
#include "engine/draw/Shader.h"

#include <unordered_map>

#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

// Settings that a text leaves out keep the defaults of the class: "Solid" does not name
// testsDepth, so it still tests depth.
constexpr const char* builtIn[][2] = {
    {"Sprite", ""},
    {"Add", "blend: add"},
    {"Multiply", "blend: multiply"},
    {"Solid", "blend: none\nwritesDepth: true\ntwoSided: false"},
    {"Copied", "blend: copy\ntestsDepth: false"},
    {"Cutout", "blend: none\nwritesDepth: true\ncutoff: 0.5"},
    {"Lit", "blend: none\nwritesDepth: true\ntwoSided: false\nlit: true"},
};

constinit Global<std::unordered_map<std::string, Ref<Shader>>> shaders;

void ReadValue(PropertyBlock& values, const std::string& name, std::string_view text) {
  if (text == "texture") {
    values.textures.Set(name, nullptr);
    return;
  }
  Vector4 vector(0);
  std::vector<std::string> numbers = Split(text, " ,", true);
  // Stops at four to stay inside the vector; a fifth number is refused by the count below.
  for (size_t i = 0; i < numbers.size() && i < 4; i++) {
    std::optional<double> number = ParseDouble(numbers[i]);
    if (!number) throw std::runtime_error("\"" + std::string(text) + "\" is no value");
    vector[static_cast<int>(i)] = static_cast<float>(*number);
  }
  if (numbers.size() == 4) {
    values.vectors.Set(name, vector);
  } else if (numbers.size() == 1) {
    values.floats.Set(name, vector.x);
  } else {
    throw std::runtime_error("A value is one number, four numbers or \"texture\"");
  }
}

}  // namespace

void Shader::Describe(Fields& fields) {
  fields("blend", blend, {"none", "normal", "add", "multiply", "copy"});
  fields("writesDepth", writesDepth);
  fields("testsDepth", testsDepth);
  fields("twoSided", twoSided);
  fields("lit", lit);
  fields("cutoff", cutoff);
}

// Takes over all but the name. A new setting has to be added here as well as in Describe, or
// "like" loses it.
void Shader::BeginLike(const Shader& other) {
  blend = other.blend;
  writesDepth = other.writesDepth;
  testsDepth = other.testsDepth;
  twoSided = other.twoSided;
  lit = other.lit;
  cutoff = other.cutoff;
  values = other.values;
  surface = other.surface;
}

Shader& Shader::Create(std::string name, std::string_view text) {
  auto shader = std::unique_ptr<Shader>(new Shader);
  shader->name = std::move(name);
  Fields fields;
  shader->Describe(fields);
  int number = 0;
  while (!text.empty()) {
    size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    number++;
    // The first blank line ends the settings, so a text that begins with one has none.
    if (line.empty()) break;
    try {
      size_t colon = line.find(':');
      if (colon == line.npos) throw std::runtime_error("A setting reads \"name: value\"");
      std::string setting(Trim(line.substr(0, colon)));
      std::string_view value = Trim(line.substr(colon + 1));
      if (setting == "like") {
        // This overwrites every setting and value read so far, which is why "like" has to come
        // first.
        shader->BeginLike(Find(std::string(value)));
      } else if (const Field* field = fields.Find(setting)) {
        field->kind->read(*field, value, NoReferences());
      } else if (setting.starts_with('_')) {
        ReadValue(shader->values, setting, value);
      } else {
        throw std::runtime_error("There is no setting \"" + setting + "\"; values begin with a line below");
      }
    } catch (const std::exception& mistake) {
      throw std::runtime_error("line " + ToText(number) + ": " + mistake.what());
    }
  }
  // Definitions alone stand before the function of the shader that it is like.
  text = Trim(text);
  // A text with its own function replaces the inherited code. Without one, a line such as "#define
  // FLAT" goes in front of that code, so that the function there sees it.
  const bool hasSurface = text.find("vec4 Surface()") != text.npos;
  if (hasSurface || shader->surface.empty()) {
    shader->surface = text;
  } else if (!text.empty()) {
    shader->surface = std::string(text) + "\n" + shader->surface;
  }
  (*shaders)[shader->name] = shader.get();
  return *shader.release();
}

Shader& Shader::Find(const std::string& name) {
  // References into an unordered_map outlive a rehash, so this one still holds after the nested
  // call for "Sprite" has added an entry.
  Ref<Shader>& found = (*shaders)[name];
  if (found) return *found;
  for (const auto& [known, text] : builtIn)
    if (name == known) return Create(name, text);
  if (!found) found = Resources::Load<Shader>(name);
  // One complaint is enough for each name.
  if (!found) found = &Find("Sprite");
  return *found;
}

}  // namespace Engine
