#include "engine/draw/Painter.h"

#include <GLES2/gl2.h>

#include <cstddef>

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constexpr size_t largestGatheredMesh = 1024;  // vertices

enum Attribute : GLuint {
  positionAttribute,
  textureAttribute,
  colorAttribute,
  normalAttribute,
  lightMapAttribute
};
constexpr const char* attributeNames[] = {"position", "texture", "color", "normal", "lightMapTexture"};

// Each program is these texts, below the definitions of what its surfaces have.
constexpr const char* vertexText = R"(
attribute vec3 position;
attribute vec2 texture;
attribute vec4 color;
uniform mat4 toWorld, toPicture;
uniform vec4 tint, textureArea;
varying vec2 onTexture;
varying vec4 shade;
#if CLIPS > 0
uniform mat4 toClip[CLIPS];
varying vec2 inClip[CLIPS];
#endif
#ifdef LIT
attribute vec3 normal;
uniform vec3 lightDirection, lightColor, ambientColor;
#endif

void main() {
  vec4 place = toWorld * vec4(position, 1.0);
  gl_Position = toPicture * place;
  onTexture = texture * textureArea.xy + textureArea.zw;
  shade = color * tint;
#ifdef LIT
  float facing = max(0.0, -dot(normalize((toWorld * vec4(normal, 0.0)).xyz), lightDirection));
  shade.rgb *= ambientColor + lightColor * facing;
#endif
  shade.rgb *= shade.a;
#if CLIPS > 0
  for (int i = 0; i < CLIPS; i++) inClip[i] = (toClip[i] * place).xy;
#endif
}
)";

constexpr const char* fragmentText = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D mainTexture;
uniform float grey, highlight, opacity;
varying vec2 onTexture;
varying vec4 shade;
#ifdef ALPHA_TEXTURE
uniform sampler2D alphaTexture;
#endif
#ifdef CUTOFF
uniform float cutoff;
#endif
#if CLIPS > 0
uniform vec2 clipSharpness[CLIPS];
varying vec2 inClip[CLIPS];
#endif

void main() {
  vec4 color = texture2D(mainTexture, onTexture);
#ifdef ALPHA_TEXTURE
  color = vec4(color.rgb, 1.0) * texture2D(alphaTexture, onTexture).r;
#endif
#ifdef CUTOFF
  if (color.a * shade.a < cutoff) discard;
#endif
  color *= shade;
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), grey);
  color.rgb += color.rgb * highlight;
#if CLIPS > 0
  for (int i = 0; i < CLIPS; i++) {
    vec2 inside = clamp((1.0 - abs(inClip[i])) * clipSharpness[i], 0.0, 1.0);
    color *= inside.x * inside.y;
  }
#endif
  color.a *= opacity;
  gl_FragColor = color;
}
)";

GLuint Compile(GLenum kind, const std::string& definitions, const char* text) {
  GLuint shader = glCreateShader(kind);
  const char* texts[] = {definitions.c_str(), text};
  glShaderSource(shader, 2, texts, nullptr);
  glCompileShader(shader);
  GLint compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (compiled) return shader;
  char message[2048] = "";
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  throw std::runtime_error(std::string("A shader does not compile: ") + message);
}

void SetVertexLayout(size_t start) {
  auto field = [&](Attribute attribute, int size, size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, size, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          reinterpret_cast<const void*>(start + offset));
  };
  field(positionAttribute, 3, offsetof(Vertex, position));
  field(textureAttribute, 2, offsetof(Vertex, texture));
  field(colorAttribute, 4, offsetof(Vertex, color));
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

}  // namespace

struct Painter::Program {
  GLuint name = 0;
  GLint toWorld, toPicture, tint, textureArea, toClip, clipSharpness, grey, highlight, opacity, cutoff;
  GLint lightDirection, lightColor, ambientColor;

  explicit Program(const std::string& definitions) {
    GLuint vertex = Compile(GL_VERTEX_SHADER, definitions, vertexText);
    GLuint fragment = Compile(GL_FRAGMENT_SHADER, definitions, fragmentText);
    name = glCreateProgram();
    glAttachShader(name, vertex);
    glAttachShader(name, fragment);
    for (GLuint i = 0; i < std::size(attributeNames); i++) glBindAttribLocation(name, i, attributeNames[i]);
    glLinkProgram(name);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    const std::pair<const char*, GLint*> uniforms[] = {{"toWorld", &toWorld},
                                                       {"toPicture", &toPicture},
                                                       {"tint", &tint},
                                                       {"textureArea", &textureArea},
                                                       {"toClip", &toClip},
                                                       {"clipSharpness", &clipSharpness},
                                                       {"grey", &grey},
                                                       {"highlight", &highlight},
                                                       {"opacity", &opacity},
                                                       {"cutoff", &cutoff},
                                                       {"lightDirection", &lightDirection},
                                                       {"lightColor", &lightColor},
                                                       {"ambientColor", &ambientColor}};
    for (auto& [uniform, location] : uniforms) *location = glGetUniformLocation(name, uniform);
    glUseProgram(name);
    glUniform1i(glGetUniformLocation(name, "mainTexture"), 0);
    glUniform1i(glGetUniformLocation(name, "alphaTexture"), 1);
    glUniform1i(glGetUniformLocation(name, "lightMap"), 2);
  }
};

bool Painter::State::operator==(const State& other) const {
  return shader == other.shader && texture == other.texture && alphaTexture == other.alphaTexture &&
         lightMap == other.lightMap && textureArea == other.textureArea && grey == other.grey &&
         highlight == other.highlight && cutoff == other.cutoff && std::ranges::equal(clips, other.clips);
}

Painter::Painter() {
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &triangleBuffer);
}

Painter::~Painter() {
  glDeleteBuffers(1, &vertexBuffer);
  glDeleteBuffers(1, &triangleBuffer);
  for (auto& [key, program] : programs) glDeleteProgram(program.name);
  for (auto& [id, texture] : textures) {
    glDeleteTextures(1, &texture.name);
    glDeleteFramebuffers(1, &texture.frame);
    glDeleteRenderbuffers(1, &texture.depth);
  }
  for (auto& [id, mesh] : meshes) {
    glDeleteBuffers(1, &mesh.vertices);
    glDeleteBuffers(1, &mesh.triangles);
  }
}

void Painter::DropWhatIsGone() {
  std::erase_if(textures, [](auto& entry) {
    if (entry.second.texture) return false;
    glDeleteTextures(1, &entry.second.name);
    glDeleteFramebuffers(1, &entry.second.frame);
    glDeleteRenderbuffers(1, &entry.second.depth);
    return true;
  });
  std::erase_if(meshes, [](auto& entry) {
    if (entry.second.mesh) return false;
    glDeleteBuffers(1, &entry.second.vertices);
    glDeleteBuffers(1, &entry.second.triangles);
    return true;
  });
}

void Painter::DrawScene(RenderTexture* screen, Vector2Int screenSize) {
  DropWhatIsGone();
  const std::vector<DrawItem>& items = CollectDrawItems();
  DrawInto(screen);
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  for (Camera* camera : Camera::All()) {
    Gather(SortDrawItems(items, *camera));
    DrawCamera(*camera, screen, screenSize);
  }
}

void Painter::DrawCamera(const Camera& camera, RenderTexture* screen, Vector2Int size) {
  if (RenderTexture* target = camera.target) {
    DrawInto(target);
    size = {target->width, target->height};
  } else {
    DrawInto(screen);
  }
  // Neighbouring viewports meet without a gap: both round the same edge.
  auto edge = [](float share, int32_t whole) { return static_cast<int32_t>(std::lround(share * whole)); };
  const Rect& viewport = camera.viewport;
  int32_t left = edge(viewport.x, size.x), bottom = edge(viewport.y, size.y);
  int32_t width = edge(viewport.Right(), size.x) - left, height = edge(viewport.Top(), size.y) - bottom;
  if (width <= 0 || height <= 0) return;
  glViewport(left, bottom, width, height);
  glScissor(left, bottom, width, height);
  glEnable(GL_SCISSOR_TEST);
  if (camera.clear != Camera::Clear::Nothing) {
    const Color& color = camera.background;
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | (camera.clear == Camera::Clear::Color ? GL_COLOR_BUFFER_BIT : 0));
  }

  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glFrontFace(GL_CW);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(Vertex), vertices.data(), GL_STREAM_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, triangles.size() * sizeof(uint32_t), triangles.data(),
               GL_STREAM_DRAW);
  const Matrix toPicture = camera.Projection() * camera.View();
  for (const Batch& batch : batches) DrawBatch(batch, toPicture);
}

void Painter::Gather(const std::vector<const DrawItem*>& items) {
  batches.clear();
  vertices.clear();
  triangles.clear();
  for (const DrawItem* item : items) {
    const Mesh& mesh = *item->mesh;
    if (mesh.triangles.empty()) continue;
    Color tint = item->tint;
    State state = StateOf(*item, tint);
    if (mesh.vertices.size() > largestGatheredMesh || state.lightMap ||
        (state.shader->lit && !mesh.normals.empty())) {
      batches.push_back({state, &mesh, item->toWorld, tint, 0, static_cast<uint32_t>(mesh.triangles.size())});
      continue;
    }
    if (batches.empty() || batches.back().mesh || !(batches.back().state == state)) {
      Batch batch{state};
      batch.first = static_cast<uint32_t>(triangles.size());
      batches.push_back(batch);
    }
    uint32_t first = static_cast<uint32_t>(vertices.size());
    for (const Vertex& vertex : mesh.vertices)
      vertices.push_back(
          {TransformPoint(item->toWorld, vertex.position), vertex.texture, vertex.color * tint});
    for (uint32_t corner : mesh.triangles) triangles.push_back(first + corner);
    batches.back().count += static_cast<uint32_t>(mesh.triangles.size());
  }
}

Painter::State Painter::StateOf(const DrawItem& item, Color& tint) const {
  State state;
  state.shader = &FindShader(item.material ? item.material->shader : "Sprite");
  state.clips = item.clips.first(std::min<size_t>(item.clips.size(), 4));
  Color own;
  auto read = [&](const PropertyBlock& block) {
    for (auto& [name, value] : block.vectors) {
      if (name == "color") own = {value.r, value.g, value.b, value.a};
      if (name == "textureArea") state.textureArea = value;
    }
    for (auto& [name, value] : block.floats) {
      if (name == "grey") state.grey = value;
      if (name == "highlight") state.highlight = value;
      if (name == "cutoff") state.cutoff = value;
    }
    for (auto& [name, value] : block.textures) {
      if (name == "mainTexture") state.texture = value;
      if (name == "alphaTexture") state.alphaTexture = value;
    }
  };
  if (item.material) read(item.material->values);
  if (item.values) read(*item.values);
  if (item.texture) state.texture = item.texture;
  if (!state.texture) state.texture = &Texture::White();
  tint = tint * own;
  return state;
}

Painter::Program& Painter::UseProgram(const State& state) {
  bool lit = state.shader->lit;
  uint32_t key = static_cast<uint32_t>(state.clips.size()) | (state.alphaTexture ? 8 : 0) |
                 (state.cutoff > 0 ? 16 : 0) | (lit ? 32 : 0);
  auto found = programs.find(key);
  if (found == programs.end()) {
    std::string definitions = "#define CLIPS " + std::to_string(state.clips.size()) + "\n";
    if (state.alphaTexture) definitions += "#define ALPHA_TEXTURE\n";
    if (state.cutoff > 0) definitions += "#define CUTOFF\n";
    if (lit) definitions += "#define LIT\n";
    found = programs.emplace(key, Program(definitions)).first;
  }
  glUseProgram(found->second.name);
  return found->second;
}

void Painter::DrawBatch(const Batch& batch, const Matrix& toPicture) {
  const State& state = batch.state;
  const Shader& shader = *state.shader;
  Program& program = UseProgram(state);
  glUniformMatrix4fv(program.toWorld, 1, GL_FALSE, &batch.toWorld[0][0]);
  glUniformMatrix4fv(program.toPicture, 1, GL_FALSE, &toPicture[0][0]);
  glUniform4fv(program.tint, 1, &batch.tint.r);
  glUniform4fv(program.textureArea, 1, &state.textureArea.x);
  glUniform1f(program.grey, state.grey);
  glUniform1f(program.highlight, state.highlight);
  glUniform1f(program.opacity, shader.blend == Shader::Blend::Add ? 0.0f : 1.0f);
  glUniform1f(program.cutoff, state.cutoff);
  glUniform3f(program.lightDirection, 0.4f, -0.8f, 0.45f);
  glUniform3f(program.lightColor, 0.6f, 0.6f, 0.58f);
  glUniform3f(program.ambientColor, 0.5f, 0.5f, 0.54f);
  if (!state.clips.empty()) {
    Matrix toClip[4];
    Vector2 sharpness[4];
    for (size_t i = 0; i < state.clips.size(); i++) {
      toClip[i] = ToUnitClip(state.clips[i]);
      Vector2 half = state.clips[i].size / 2.0f;
      sharpness[i] = half / glm::max(state.clips[i].softness, half * 1e-4f + 1e-9f);
    }
    GLsizei count = static_cast<GLsizei>(state.clips.size());
    glUniformMatrix4fv(program.toClip, count, GL_FALSE, &toClip[0][0][0]);
    glUniform2fv(program.clipSharpness, count, &sharpness[0].x);
  }
  UseTexture(0, *state.texture);
  if (state.alphaTexture) UseTexture(1, *state.alphaTexture);

  (shader.blend == Shader::Blend::None ? glDisable : glEnable)(GL_BLEND);
  if (shader.blend == Shader::Blend::Multiply) {
    glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
  } else {
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }
  (shader.twoSided ? glDisable : glEnable)(GL_CULL_FACE);
  (shader.showsThrough ? glDisable : glEnable)(GL_DEPTH_TEST);
  glDepthMask(shader.hidesWhatIsBehind);

  if (batch.mesh) {
    const MeshOnChip& mesh = Upload(*batch.mesh);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.triangles);
    size_t end = batch.mesh->vertices.size() * sizeof(Vertex);
    if (!batch.mesh->normals.empty()) {
      glEnableVertexAttribArray(normalAttribute);
      glVertexAttribPointer(normalAttribute, 3, GL_FLOAT, GL_FALSE, 0, reinterpret_cast<const void*>(end));
    }
  } else {
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer);
  }
  SetVertexLayout(0);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(size_t{batch.first} * sizeof(uint32_t)));
  glDisableVertexAttribArray(normalAttribute);
}

void Painter::UseTexture(int32_t unit, const Texture& texture) {
  TextureOnChip& onChip = Upload(texture);
  glActiveTexture(GL_TEXTURE0 + unit);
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
  size_t vertexBytes = mesh.vertices.size() * sizeof(Vertex);
  size_t normalBytes = mesh.normals.size() * sizeof(Vector3);
  glBindBuffer(GL_ARRAY_BUFFER, onChip.vertices);
  glBufferData(GL_ARRAY_BUFFER, vertexBytes + normalBytes, nullptr, GL_STATIC_DRAW);
  glBufferSubData(GL_ARRAY_BUFFER, 0, vertexBytes, mesh.vertices.data());
  if (normalBytes) glBufferSubData(GL_ARRAY_BUFFER, vertexBytes, normalBytes, mesh.normals.data());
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
  if (onChip.frame) {
    glBindFramebuffer(GL_FRAMEBUFFER, onChip.frame);
    return;
  }
  glGenRenderbuffers(1, &onChip.depth);
  glBindRenderbuffer(GL_RENDERBUFFER, onChip.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, target->width, target->height);
  glGenFramebuffers(1, &onChip.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, onChip.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, onChip.name, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, onChip.depth);
}

Image Painter::Read(RenderTexture& texture) {
  DrawInto(&texture);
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
