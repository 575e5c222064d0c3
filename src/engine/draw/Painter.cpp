#include "engine/draw/Painter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <stdexcept>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DriverMemory.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constexpr size_t largestGatheredMesh = 1024;  // vertices

enum Attribute : GLuint { Position, TexturePlace, VertexColor, Normal, SecondPlace };
constexpr const char* attributeNames[] = {"position", "texture", "color", "normal", "secondTexture"};
enum Unit : GLint { MainUnit, AlphaUnit, LightMapUnit, FirstOwnUnit };

// Every program is these texts below the definitions of what its surfaces have.
constexpr const char* vertexText = R"(
attribute vec3 position;
attribute vec2 texture, secondTexture;
attribute vec4 color;
attribute vec3 normal;
uniform mat4 toWorld, toPicture;
uniform mat3 turnNormal;
uniform vec4 tint, textureArea, lightMapArea;
uniform vec3 sunDirection, sun, ambient;
uniform mat4 toClip[CLIPS + 1];
varying vec2 onTexture, onSecondTexture;
varying vec3 onGround;
varying vec4 shade;
varying vec2 inClip[CLIPS + 1];

void main() {
  vec4 place = toWorld * vec4(position, 1.0);
  gl_Position = toPicture * place;
  onGround = place.xyz;
  onTexture = texture * textureArea.xy + textureArea.zw;
  onSecondTexture = secondTexture * lightMapArea.xy + lightMapArea.zw;
  shade = color * tint;
#ifdef LIT
  vec3 side = normalize(turnNormal * normal);
  // Light from the sky is a little stronger than from the ground.
  shade.rgb *= ambient * (0.9 + 0.15 * side.y) + sun * max(0.0, -dot(side, sunDirection));
#endif
  shade.rgb *= shade.a;
  for (int i = 0; i < CLIPS; i++) inClip[i] = (toClip[i] * place).xy;
}
)";

constexpr const char* fragmentStart = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D mainTexture, alphaTexture, lightMap;
uniform float grey, highlight, cutoff, opacity, time;
uniform vec2 clipSharpness[CLIPS + 1];
varying vec2 onTexture, onSecondTexture;
varying vec3 onGround;
varying vec4 shade;
varying vec2 inClip[CLIPS + 1];

vec4 Picture() {
  vec4 color = texture2D(mainTexture, onTexture);
#ifdef ALPHA_TEXTURE
  color = vec4(color.rgb, 1.0) * texture2D(alphaTexture, onTexture).r;
#endif
  color *= shade;
#ifdef LIGHT_MAP
  color.rgb *= texture2D(lightMap, onSecondTexture).rgb;
#endif
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), grey);
  color.rgb = min(color.rgb * (1.0 + highlight), vec3(color.a));
  return color;
}
)";

constexpr const char* standardSurface = "vec4 Surface() { return Picture(); }";

constexpr const char* fragmentEnd = R"(
void main() {
  vec4 color = Surface();
#ifdef CUTOFF
  if (color.a < cutoff) discard;
#endif
#ifdef FILLS
  color = vec4(color.rgb / max(color.a, 0.004), 1.0);
#endif
  for (int i = 0; i < CLIPS; i++) {
    vec2 inside = clamp((1.0 - abs(inClip[i])) * clipSharpness[i], 0.0, 1.0);
    color *= inside.x * inside.y;
  }
#if CLIPS > 0
  if (color.a <= 0.0) discard;
#endif
  color.a *= opacity;
  gl_FragColor = color;
}
)";

GLuint Compile(GLenum kind, const std::string& text) {
  GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;
  char message[2048] = "";
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  glDeleteShader(shader);
  throw std::runtime_error(message);
}

std::string DeclareValues(const PropertyBlock& values) {
  std::string text;
  for (const auto& [name, value] : values.vectors) text += "uniform vec4 " + name + ";\n";
  for (const auto& [name, value] : values.floats) text += "uniform float " + name + ";\n";
  for (const auto& [name, value] : values.textures) text += "uniform sampler2D " + name + ";\n";
  return text;
}

bool HasOwnValues(const Shader& shader) {
  return !shader.values.vectors.Empty() || !shader.values.floats.Empty() || !shader.values.textures.Empty();
}

// The clip's area reaches from -1 to 1.
Matrix ToUnitClip(const Clip& clip) {
  Vector2 half = glm::max(clip.size / 2.0f, Vector2(1e-6f));
  Matrix scale(1);
  scale[0][0] = 1 / half.x;
  scale[1][1] = 1 / half.y;
  scale[3] = Vector4(-clip.center / half, 0, 1);
  return scale * clip.toClip;
}

void SetAttribute(Attribute attribute, int size, size_t stride, size_t offset) {
  glEnableVertexAttribArray(attribute);
  glVertexAttribPointer(attribute, size, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
}

void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

GLenum DepthFormat() {
  const char* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  bool fine = extensions && std::string_view(extensions).find("GL_OES_depth24") != std::string_view::npos;
  return fine ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT16;
}

}  // namespace

struct Painter::Program {
  Ref<Shader> shader;  // whose text it has; none for the engine's own
  bool isOwn = false;
  GLuint name = 0;
  // A uniform that the program does not use is at -1, which setting ignores.
  GLint toWorld, toPicture, turnNormal, tint, textureArea, lightMapArea, sunDirection, sun, ambient, toClip;
  GLint grey, highlight, cutoff, opacity, time, clipSharpness;
  std::vector<GLint> vectors, floats;  // of the shader's values, in their order

  Program(const std::string& definitions, const std::string& surface, const PropertyBlock& values) {
    GLuint vertex = Compile(GL_VERTEX_SHADER, definitions + vertexText);
    GLuint fragment = Compile(GL_FRAGMENT_SHADER, definitions + fragmentStart + DeclareValues(values) +
                                                      "#line 1\n" + surface + fragmentEnd);
    name = glCreateProgram();
    glAttachShader(name, vertex);
    glAttachShader(name, fragment);
    for (GLuint i = 0; i < std::size(attributeNames); i++) glBindAttribLocation(name, i, attributeNames[i]);
    glLinkProgram(name);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    const std::pair<const char*, GLint*> uniforms[] = {{"toWorld", &toWorld},
                                                       {"turnNormal", &turnNormal},
                                                       {"toPicture", &toPicture},
                                                       {"tint", &tint},
                                                       {"textureArea", &textureArea},
                                                       {"lightMapArea", &lightMapArea},
                                                       {"sunDirection", &sunDirection},
                                                       {"sun", &sun},
                                                       {"ambient", &ambient},
                                                       {"toClip", &toClip},
                                                       {"grey", &grey},
                                                       {"highlight", &highlight},
                                                       {"cutoff", &cutoff},
                                                       {"opacity", &opacity},
                                                       {"time", &time},
                                                       {"clipSharpness", &clipSharpness}};
    for (const auto& [uniform, place] : uniforms) *place = Find(uniform);
    for (const auto& [value, what] : values.vectors) vectors.push_back(Find(value.c_str()));
    for (const auto& [value, what] : values.floats) floats.push_back(Find(value.c_str()));
    glUseProgram(name);
    glUniform1i(Find("mainTexture"), MainUnit);
    glUniform1i(Find("alphaTexture"), AlphaUnit);
    glUniform1i(Find("lightMap"), LightMapUnit);
    GLint unit = FirstOwnUnit;
    for (const auto& [texture, what] : values.textures) glUniform1i(Find(texture.c_str()), unit++);
  }
  GLint Find(const char* uniform) const { return glGetUniformLocation(name, uniform); }
};

bool Painter::State::operator==(const State& other) const {
  return shader == other.shader && texture == other.texture && alphaTexture == other.alphaTexture &&
         lightMap == other.lightMap && textureArea == other.textureArea &&
         lightMapArea == other.lightMapArea && grey == other.grey && highlight == other.highlight &&
         cutoff == other.cutoff && values == other.values && materialValues == other.materialValues &&
         std::ranges::equal(clips, other.clips);
}

void Painter::TextureOnChip::Delete() const {
  glDeleteTextures(1, &name);
  DeleteFrames();
}

void Painter::TextureOnChip::DeleteFrames() const {
  for (const GLuint* one : {&frame, &sampledFrame}) glDeleteFramebuffers(1, one);
  for (const GLuint* one : {&sampledColor, &depth}) glDeleteRenderbuffers(1, one);
}

void Painter::MeshOnChip::Delete() const {
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &triangles);
}

Painter::Painter() {
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &triangleBuffer);
  // Several samples for a pixel are all that is used beyond OpenGL ES 2.
  std::string_view version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  if (version.starts_with("OpenGL ES 3")) glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
}

void Painter::SetSamples(int32_t count) { samples = std::clamp(count, 1, std::max(mostSamples, 1)); }

Painter::~Painter() {
  glDeleteBuffers(1, &vertexBuffer);
  glDeleteBuffers(1, &triangleBuffer);
  for (const auto& [key, program] : programs) glDeleteProgram(program.name);
  for (const auto& [id, texture] : textures) texture.Delete();
  for (const auto& [id, mesh] : meshes) mesh.Delete();
}

void Painter::DropWhatIsGone() {
  std::erase_if(textures, [](const auto& entry) {
    if (entry.second.texture) return false;
    entry.second.Delete();
    return true;
  });
  std::erase_if(meshes, [](const auto& entry) {
    if (entry.second.mesh) return false;
    entry.second.Delete();
    return true;
  });
  std::erase_if(programs, [](const auto& entry) {
    if (!entry.second.isOwn || entry.second.shader) return false;
    glDeleteProgram(entry.second.name);
    return true;
  });
}

void Painter::DrawScene(RenderTexture* screen, Vector2Int screenSize) {
  DropWhatIsGone();
  drawCalls = 0;
  const std::vector<DrawItem>& items = CollectDrawItems();
  DrawInto(screen);
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  for (Camera* camera : Camera::All()) {
    RenderTexture* target = camera->target ? camera->target.Get() : screen;
    Gather(SortDrawItems(items, *camera));
    DrawCamera(*camera, target, target ? Vector2Int(target->width, target->height) : screenSize);
    if (target != screen) Finish(target);
  }
  Finish(screen);
}

void Painter::DrawCamera(const Camera& camera, RenderTexture* target, Vector2Int size) {
  // Neighbouring viewports meet without a gap: both round the same edge.
  auto edge = [](float share, int32_t whole) { return static_cast<int32_t>(std::lround(share * whole)); };
  const Rect& viewport = camera.viewport;
  int32_t left = edge(viewport.x, size.x), bottom = edge(viewport.y, size.y);
  int32_t width = edge(viewport.Right(), size.x) - left, height = edge(viewport.Top(), size.y) - bottom;
  if (width <= 0 || height <= 0) return;
  DrawInto(target);
  glViewport(left, bottom, width, height);
  glScissor(left, bottom, width, height);
  glEnable(GL_SCISSOR_TEST);
  if (camera.clear != Camera::Clear::Nothing) {
    const Color& color = camera.background;
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | (camera.clear == Camera::Clear::Color ? GL_COLOR_BUFFER_BIT : 0));
  }
  DrawBatches(camera.Projection() * camera.View());
  for (const Material* pass : camera.passes)
    if (pass) DrawPass(*pass, target, {left, bottom, width, height});
}

void Painter::DrawPass(const Material& material, RenderTexture* target, Vector4 area) {
  Finish(target);
  if (!beforePass) beforePass = &RenderTexture::Create("Before a pass", 1, 1);
  UseTexture(MainUnit, beforePass);
  // The window has no alpha to copy.
  glCopyTexImage2D(GL_TEXTURE_2D, 0, target ? GL_RGBA : GL_RGB, static_cast<GLint>(area.x),
                   static_cast<GLint>(area.y), static_cast<GLsizei>(area.z), static_cast<GLsizei>(area.w), 0);
  DrawInto(target);
  DrawItem item;
  item.mesh = &Mesh::Quad();
  item.material = &material;
  item.texture = beforePass;
  Gather({&item});
  Matrix toPicture(2);  // the quad is one unit large, the picture two
  toPicture[3] = {0, 0, 0, 1};
  glClear(GL_DEPTH_BUFFER_BIT);
  DrawBatches(toPicture);
}

void Painter::Gather(const std::vector<const DrawItem*>& items) {
  batches.clear();
  vertices.clear();
  triangles.clear();
  for (const DrawItem* item : items) {
    const Mesh& mesh = *item->mesh;
    std::span<const uint32_t> part = mesh.Part(item->part);
    if (part.empty()) continue;
    Color tint = item->tint;
    State state = StateOf(*item, tint);
    uint32_t count = static_cast<uint32_t>(part.size());
    bool isMirrored = !state.shader->twoSided && glm::determinant(glm::mat3(item->toWorld)) < 0;
    if (mesh.vertices.size() > largestGatheredMesh || !mesh.secondTexture.empty() || isMirrored ||
        (state.shader->lit && !mesh.normals.empty())) {
      uint32_t first = static_cast<uint32_t>(part.data() - mesh.triangles.data());
      batches.push_back({state, &mesh, item->toWorld, tint, first, count});
      continue;
    }
    if (batches.empty() || batches.back().mesh || !(batches.back().state == state))
      batches.push_back({state, nullptr, Matrix(1), Color(), static_cast<uint32_t>(triangles.size()), 0});
    batches.back().count += count;
    uint32_t first = static_cast<uint32_t>(vertices.size());
    for (const Vertex& vertex : mesh.vertices)
      vertices.push_back(
          {TransformPoint(item->toWorld, vertex.position), vertex.texture, vertex.color * tint});
    for (uint32_t corner : part) triangles.push_back(first + corner);
  }
}

Painter::State Painter::StateOf(const DrawItem& item, Color& tint) {
  State state;
  static const std::string sprite = "Sprite";
  state.shader = &Shader::Find(item.material ? item.material->shader : sprite);
  state.cutoff = state.shader->cutoff;
  state.clips = item.clips.first(std::min<size_t>(item.clips.size(), 4));
  Color own;
  auto read = [&](const PropertyBlock& block) {
    for (const auto& [name, value] : block.vectors) {
      if (name == "color") own = {value.r, value.g, value.b, value.a};
      if (name == "textureArea") state.textureArea = value;
    }
    for (const auto& [name, value] : block.floats) {
      if (name == "grey") state.grey = value;
      if (name == "highlight") state.highlight = value;
      if (name == "cutoff") state.cutoff = value;
    }
    for (const auto& [name, value] : block.textures) {
      if (name == "mainTexture") state.texture = value;
      if (name == "alphaTexture") state.alphaTexture = value;
    }
  };
  if (item.material) read(item.material->values);
  if (item.values) read(*item.values);
  if (item.texture) state.texture = item.texture;
  if (item.lightMap && !item.mesh->secondTexture.empty()) {
    state.lightMap = item.lightMap;
    state.lightMapArea = item.lightMapArea;
  }
  if (HasOwnValues(*state.shader)) {
    state.materialValues = &item.material->values;
    state.values = item.values;
  }
  tint = tint * own;
  return state;
}

const Painter::Program& Painter::UseProgram(const State& state) {
  const Shader& shader = *state.shader;
  struct Variant {
    bool has;
    const char* definition;
  };
  const Variant variants[] = {{state.alphaTexture != nullptr, "#define ALPHA_TEXTURE\n"},
                              {state.lightMap != nullptr, "#define LIGHT_MAP\n"},
                              {state.cutoff > 0, "#define CUTOFF\n"},
                              {shader.lit, "#define LIT\n"},
                              {shader.blend == Shader::Blend::None, "#define FILLS\n"}};
  uint32_t key = static_cast<uint32_t>(state.clips.size());
  for (size_t i = 0; i < std::size(variants); i++) key |= uint32_t{variants[i].has} << (i + 3);
  bool isOwn = !shader.surface.empty();
  auto found = programs.find({isOwn ? shader.InstanceId() : 0, key});
  if (found == programs.end()) {
    std::string definitions = "#define CLIPS " + std::to_string(state.clips.size()) + "\n";
    for (const Variant& variant : variants)
      if (variant.has) definitions += variant.definition;
    auto make = [&] {
      if (!isOwn) return Program(definitions, standardSurface, {});
      try {
        return Program(definitions, shader.surface, shader.values);
      } catch (const std::exception& mistake) {
        LogError("The shader " + shader.name + " does not compile: " + mistake.what());
        return Program(definitions, standardSurface, {});
      }
    };
    found = programs.emplace(std::pair(isOwn ? shader.InstanceId() : 0, key), make()).first;
    found->second.isOwn = isOwn;
    found->second.shader = &shader;
  }
  glUseProgram(found->second.name);
  return found->second;
}

void Painter::DrawBatches(const Matrix& toPicture) {
  DRIVER_KEEPS_MEMORY;
  glFrontFace(GL_CW);
  glDepthFunc(GL_LEQUAL);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(Vertex), vertices.data(), GL_STREAM_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, triangles.size() * sizeof(uint32_t), triangles.data(),
               GL_STREAM_DRAW);
  for (const Batch& batch : batches) DrawBatch(batch, toPicture);
  drawCalls += static_cast<int32_t>(batches.size());
}

void Painter::DrawBatch(const Batch& batch, const Matrix& toPicture) {
  const State& state = batch.state;
  const Shader& shader = *state.shader;
  const Program& program = UseProgram(state);
  glUniformMatrix4fv(program.toWorld, 1, GL_FALSE, &batch.toWorld[0][0]);
  glUniformMatrix4fv(program.toPicture, 1, GL_FALSE, &toPicture[0][0]);
  glUniform4fv(program.tint, 1, &batch.tint.r);
  glUniform4fv(program.textureArea, 1, &state.textureArea.x);
  glUniform4fv(program.lightMapArea, 1, &state.lightMapArea.x);
  glUniform1f(program.grey, state.grey);
  glUniform1f(program.highlight, state.highlight);
  glUniform1f(program.cutoff, state.cutoff);
  glUniform1f(program.opacity, shader.blend == Shader::Blend::Add ? 0.0f : 1.0f);
  glUniform1f(program.time, static_cast<float>(Time().now));
  if (shader.lit) {
    // A mesh that is stretched in one direction turns its sides the other way.
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(batch.toWorld)));
    glUniformMatrix3fv(program.turnNormal, 1, GL_FALSE, &turn[0][0]);
    const Lighting& light = SceneLighting();
    Vector3 direction = Normalized(light.sunDirection);
    glUniform3fv(program.sunDirection, 1, &direction.x);
    glUniform3fv(program.sun, 1, &light.sun.r);
    glUniform3fv(program.ambient, 1, &light.ambient.r);
  }
  SetClips(program, state.clips);
  SetOwnValues(program, state);
  UseTexture(MainUnit, state.texture);
  if (state.alphaTexture) UseTexture(AlphaUnit, state.alphaTexture);
  if (state.lightMap) UseTexture(LightMapUnit, state.lightMap);

  Switch(GL_BLEND, shader.blend != Shader::Blend::None || !state.clips.empty());
  glBlendFunc(shader.blend == Shader::Blend::Multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Switch(GL_CULL_FACE, !shader.twoSided);
  // A mirrored mesh shows its triangles the other way round.
  glCullFace(glm::determinant(glm::mat3(batch.toWorld)) < 0 ? GL_FRONT : GL_BACK);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(shader.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(shader.writesDepth);

  if (batch.mesh) {
    const Mesh& mesh = *batch.mesh;
    const MeshOnChip& onChip = Upload(mesh);
    glBindBuffer(GL_ARRAY_BUFFER, onChip.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, onChip.triangles);
    size_t end = mesh.vertices.size() * sizeof(Vertex);
    if (!mesh.normals.empty()) SetAttribute(Normal, 3, 0, end);
    end += mesh.normals.size() * sizeof(Vector3);
    if (!mesh.secondTexture.empty()) SetAttribute(SecondPlace, 2, 0, end);
  } else {
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer);
  }
  SetAttribute(Position, 3, sizeof(Vertex), offsetof(Vertex, position));
  SetAttribute(TexturePlace, 2, sizeof(Vertex), offsetof(Vertex, texture));
  SetAttribute(VertexColor, 4, sizeof(Vertex), offsetof(Vertex, color));
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(size_t{batch.first} * sizeof(uint32_t)));
  glDisableVertexAttribArray(Normal);
  glDisableVertexAttribArray(SecondPlace);
}

void Painter::SetClips(const Program& program, std::span<const Clip> clips) {
  if (clips.empty()) return;
  Matrix toClip[4];
  Vector2 sharpness[4];
  for (size_t i = 0; i < clips.size(); i++) {
    toClip[i] = ToUnitClip(clips[i]);
    Vector2 half = clips[i].size / 2.0f;
    sharpness[i] = half / glm::max(clips[i].softness, half * 1e-4f + 1e-9f);
  }
  GLsizei count = static_cast<GLsizei>(clips.size());
  glUniformMatrix4fv(program.toClip, count, GL_FALSE, &toClip[0][0][0]);
  glUniform2fv(program.clipSharpness, count, &sharpness[0].x);
}

void Painter::SetOwnValues(const Program& program, const State& state) {
  if (!state.materialValues) return;
  auto find = [&](auto PropertyBlock::*kind, const std::string& name, const auto& otherwise) {
    if (state.values)
      if (auto* value = (state.values->*kind).Find(name)) return *value;
    if (auto* value = (state.materialValues->*kind).Find(name)) return *value;
    return otherwise;
  };
  const PropertyBlock& values = state.shader->values;
  for (size_t i = 0; const auto& [name, otherwise] : values.vectors) {
    Vector4 value = find(&PropertyBlock::vectors, name, otherwise);
    if (i < program.vectors.size()) glUniform4fv(program.vectors[i++], 1, &value.x);
  }
  for (size_t i = 0; const auto& [name, otherwise] : values.floats) {
    float value = find(&PropertyBlock::floats, name, otherwise);
    if (i < program.floats.size()) glUniform1f(program.floats[i++], value);
  }
  for (int32_t unit = FirstOwnUnit; const auto& [name, otherwise] : values.textures)
    UseTexture(unit++, find(&PropertyBlock::textures, name, otherwise));
}

void Painter::UseTexture(int32_t unit, const Texture* wanted) {
  const Texture& texture = wanted ? *wanted : Texture::White();
  glActiveTexture(GL_TEXTURE0 + unit);
  TextureOnChip& onChip = Upload(texture);
  glBindTexture(GL_TEXTURE_2D, onChip.name);
  GLint filter = texture.smooth ? GL_LINEAR : GL_NEAREST;
  GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

Painter::TextureOnChip& Painter::Upload(const Texture& texture) {
  TextureOnChip& onChip = textures[texture.InstanceId()];
  bool isNew = !onChip.name;
  if (isNew) {
    onChip.texture = &texture;
    glGenTextures(1, &onChip.name);
  }
  const Image& image = texture.Pixels();
  if (image.pixels.empty()) {
    if (!isNew) return onChip;
    glBindTexture(GL_TEXTURE_2D, onChip.name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 nullptr);
    return onChip;
  }
  int32_t from = isNew ? 0 : texture.changedFrom, to = isNew ? texture.height : texture.changedTo;
  if (from == to) return onChip;
  texture.changedFrom = texture.changedTo = 0;

  // The bottom row goes first.
  std::vector<uint8_t> rows(size_t{4} * texture.width * (to - from));
  uint8_t* out = rows.data();
  for (int32_t y = to; y-- > from;) {
    const uint8_t* in = &image.pixels[size_t{4} * y * texture.width];
    for (int32_t x = 0; x < texture.width; x++, in += 4, out += 4) {
      for (int i = 0; i < 3; i++) out[i] = static_cast<uint8_t>((in[i] * in[3] + 127) / 255);
      out[3] = in[3];
    }
  }
  glBindTexture(GL_TEXTURE_2D, onChip.name);
  if (from == 0 && to == texture.height) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 rows.data());
  } else {
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.height - to, texture.width, to - from, GL_RGBA,
                    GL_UNSIGNED_BYTE, rows.data());
  }
  return onChip;
}

const Painter::MeshOnChip& Painter::Upload(const Mesh& mesh) {
  MeshOnChip& onChip = meshes[mesh.InstanceId()];
  if (!onChip.vertices) {
    onChip.mesh = &mesh;
    glGenBuffers(1, &onChip.vertices);
    glGenBuffers(1, &onChip.triangles);
  }
  if (onChip.version == mesh.Version()) return onChip;
  onChip.version = mesh.Version();
  // One after the other: the vertices, the normals, the second places on textures.
  std::span<const uint8_t> pieces[] = {
      {reinterpret_cast<const uint8_t*>(mesh.vertices.data()), mesh.vertices.size() * sizeof(Vertex)},
      {reinterpret_cast<const uint8_t*>(mesh.normals.data()), mesh.normals.size() * sizeof(Vector3)},
      {reinterpret_cast<const uint8_t*>(mesh.secondTexture.data()),
       mesh.secondTexture.size() * sizeof(Vector2)}};
  size_t size = 0;
  for (std::span<const uint8_t> piece : pieces) size += piece.size();
  glBindBuffer(GL_ARRAY_BUFFER, onChip.vertices);
  glBufferData(GL_ARRAY_BUFFER, size, nullptr, GL_STATIC_DRAW);
  for (size_t start = 0; std::span<const uint8_t> piece : pieces) {
    glBufferSubData(GL_ARRAY_BUFFER, start, piece.size(), piece.data());
    start += piece.size();
  }
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, onChip.triangles);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.triangles.size() * sizeof(uint32_t), mesh.triangles.data(),
               GL_STATIC_DRAW);
  return onChip;
}

void Painter::DrawInto(RenderTexture* target) {
  if (!target) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return;
  }
  TextureOnChip& onChip = Upload(*target);
  if (!onChip.frame || onChip.samples != samples) MakeFrames(onChip, *target);
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.sampledFrame ? onChip.sampledFrame : onChip.frame);
}

void Painter::MakeFrames(TextureOnChip& onChip, const RenderTexture& target) {
  onChip.DeleteFrames();
  onChip.samples = samples;
  onChip.sampledFrame = onChip.sampledColor = 0;
  glGenFramebuffers(1, &onChip.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, onChip.name, 0);
  auto addBuffer = [&](GLuint& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    if (samples > 1) {
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, target.width, target.height);
    } else {
      glRenderbufferStorage(GL_RENDERBUFFER, format, target.width, target.height);
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  if (samples > 1) {
    glGenFramebuffers(1, &onChip.sampledFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, onChip.sampledFrame);
    addBuffer(onChip.sampledColor, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  }
  addBuffer(onChip.depth, DepthFormat(), GL_DEPTH_ATTACHMENT);
}

void Painter::Finish(RenderTexture* target) {
  if (!target) return;
  const TextureOnChip& onChip = Upload(*target);
  if (onChip.sampledFrame) {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, onChip.sampledFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, onChip.frame);
    glBlitFramebuffer(0, 0, target->width, target->height, 0, 0, target->width, target->height,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.frame);
}

void Painter::Show(RenderTexture& texture) {
  Finish(&texture);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, texture.width, texture.height, 0, 0, texture.width, texture.height,
                    GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Image Painter::Read(RenderTexture& texture) {
  DrawInto(&texture);
  Finish(&texture);
  Image image(texture.width, texture.height);
  std::vector<uint8_t> rows(image.pixels.size());
  glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
  size_t row = size_t{4} * image.width;
  for (int32_t y = 0; y < image.height; y++) {
    const uint8_t* in = &rows[row * (image.height - 1 - y)];
    uint8_t* out = &image.pixels[row * y];
    for (size_t i = 0; i < row; i += 4) {
      int alpha = in[i + 3];
      for (int c = 0; c < 3; c++)
        out[i + c] = static_cast<uint8_t>(alpha ? std::min(255, (in[i + c] * 255 + alpha / 2) / alpha) : 0);
      out[i + 3] = static_cast<uint8_t>(alpha);
    }
  }
  return image;
}

}  // namespace Engine
