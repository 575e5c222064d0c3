/*
 * Puts together, compiles and links the program for one kind of surface, then looks up its
 * uniforms. The constructor turns the variant into a list of definitions, which goes in front of
 * both the vertex and the fragment text, so the two agree on what they pass along. Build joins the
 * text of the shader between a common start and end, or takes the short bare texts instead. If
 * that text does not compile, a second Build uses the standard surface. All of it needs a current
 * graphics context, and the new program stays in use afterwards.
 */
#include "engine/draw/SurfaceProgram.h"

#include <GLES3/gl3.h>

#include "engine/base/Log.h"

namespace Engine {

namespace {

// The order is that of VertexAttribute, as the place in this list becomes the attribute's number:
// normal is 3, like NormalPart. A change in one needs the same in the other.
constexpr const char* attributeNames[] = {"position", "texture", "color", "normal", "secondTexture"};

// Colours are multiplied by their alpha at the end, after light and tint. With LIT, ambient light
// counts 1.05 times on a surface that faces straight up and 0.75 times on one that faces down.
// sunShare keeps how much of the light is the sun's, judged by green alone: 0.6 from the sun and
// 0.2 from the sky give 0.75, so full shadow later leaves a quarter. inShadow and sunShare are
// written only with LIT, so SHADOWED needs it too. The arrays have one element more than CLIPS
// because GLSL allows none of size zero.
constexpr const char* vertexText = R"(
attribute vec3 position;
attribute vec2 texture, secondTexture;
attribute vec4 color;
attribute vec3 normal;
uniform mat4 toWorld, toPicture, toShadow;
uniform mat3 turnNormal, turnToEye;
uniform vec4 tint, textureArea, lightMapArea;
uniform vec3 sunDirection, sun, ambient;
uniform float shadowDistance;
uniform mat4 toClip[CLIPS + 1];
varying vec2 onTexture, onSecondTexture;
varying vec3 onGround, inShadow, side;
varying vec4 shade;
varying float sunShare;
varying vec2 inClip[CLIPS + 1];

void main() {
  vec4 place = toWorld * vec4(position, 1.0);
  gl_Position = toPicture * place;
  onGround = place.xyz;
  onTexture = texture * textureArea.xy + textureArea.zw;
  onSecondTexture = secondTexture * lightMapArea.xy + lightMapArea.zw;
  shade = color * tint;
#ifdef LIT
  vec3 facing = normalize(turnNormal * normal);
  side = turnToEye * facing;
  // Light from the sky is a little stronger than from the ground.
  vec3 fromSky = ambient * (0.9 + 0.15 * facing.y);
  vec3 fromSun = sun * max(0.0, -dot(facing, sunDirection));
  shade.rgb *= fromSky + fromSun;
  sunShare = fromSun.g / max(fromSky.g + fromSun.g, 0.001);
  // A little off the surface, so that it casts no shadow on itself.
  inShadow = (toShadow * (place + vec4(facing * shadowDistance, 0.0))).xyz;
#endif
  shade.rgb *= shade.a;
  for (int i = 0; i < CLIPS; i++) inClip[i] = (toClip[i] * place).xy;
}
)";

// Some drivers take the first of these for the colour, whichever is meant.
constexpr const char* bareValues = R"(
#ifdef TINTED
varying highp vec4 shade;
#endif
varying highp vec2 onTexture;
)";

// No matrix is applied here: positions have to be in clip space before they reach the chip.
constexpr const char* bareVertexText = R"(
attribute vec3 position;
attribute vec2 texture;
attribute vec4 color;
uniform vec4 textureArea;
void main() {
  gl_Position = vec4(position, 1.0);
  onTexture = texture * textureArea.xy + textureArea.zw;
#ifdef TINTED
  shade = vec4(color.rgb * color.a, color.a);
#endif
}
)";

// Cutoff, clips, opacity, light and tone have no effect in this text, so a bare variant fits only
// surfaces that need none of them.
constexpr const char* bareFragmentText = R"(
precision highp float;
uniform highp sampler2D mainTexture;
void main() {
#ifdef TINTED
  gl_FragColor = texture2D(mainTexture, onTexture) * shade;
#else
  gl_FragColor = texture2D(mainTexture, onTexture);
#endif
}
)";

// Expects a Surface function after it, which can call Picture, or PictureAt for another place on
// the texture. The slower SunLeft looks at four by four pixels of the shadow map. On each axis the
// outer two share one weight: with beyond at 0.25 the weights are 0.75, 1, 1 and 0.25, which is 3,
// so both axes make the 9 it divides by. Outside the map everything is in the sun. With
// ALPHA_TEXTURE the red of the second texture replaces the alpha of the first. A highlight stops
// at alpha, as no colour multiplied by its alpha can be more.
constexpr const char* fragmentStart = R"(
#ifdef FOR_PROCESSOR
precision highp sampler2D;
#endif
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D mainTexture, alphaTexture, lightMap, shadowMap;
uniform float grey, highlight, cutoff, opacity, time, shadowPixel;
uniform vec2 clipSharpness[CLIPS + 1];
varying vec2 onTexture, onSecondTexture;
varying vec3 onGround, inShadow, side;
varying vec4 shade;
varying float sunShare;
varying vec2 inClip[CLIPS + 1];

#ifdef SHADOWED
// The share of the sun that nothing holds up, even over three pixels of the shadow map each way; two when it
// has to be quick.
float SunLeft() {
  if (any(greaterThan(abs(inShadow.xy - 0.5), vec2(0.5)))) return 1.0;
  float depth = min(inShadow.z, 1.0);  // what lies beyond all that casts shadows is in them too
  vec2 place = inShadow.xy / shadowPixel - 0.5;
  vec2 beyond = fract(place);
#ifdef QUICK
  vec2 corner = (floor(place) + 0.5) * shadowPixel;
  vec4 free = step(vec4(depth), vec4(texture2D(shadowMap, corner).r,
                                     texture2D(shadowMap, corner + vec2(shadowPixel, 0.0)).r,
                                     texture2D(shadowMap, corner + vec2(0.0, shadowPixel)).r,
                                     texture2D(shadowMap, corner + vec2(shadowPixel)).r));
  return mix(mix(free.x, free.y, beyond.x), mix(free.z, free.w, beyond.x), beyond.y);
#else
  vec2 start = (floor(place) - 0.5) * shadowPixel;
  float left = 0.0;
  for (int y = 0; y < 4; y++) {
    for (int x = 0; x < 4; x++) {
      vec2 share = vec2(x == 0 ? 1.0 - beyond.x : x == 3 ? beyond.x : 1.0,
                        y == 0 ? 1.0 - beyond.y : y == 3 ? beyond.y : 1.0);
      float nearest = texture2D(shadowMap, start + vec2(x, y) * shadowPixel).r;
      left += step(depth, nearest) * share.x * share.y;
    }
  }
  return left / 9.0;
#endif
}
#endif

vec4 PictureAt(vec2 place) {
  // A little sharper than what the chip would choose for its size.
  vec4 color = texture2D(mainTexture, place, -0.5);
#ifdef ALPHA_TEXTURE
  color = vec4(color.rgb, 1.0) * texture2D(alphaTexture, place).r;
#endif
  color *= shade;
#ifdef LIGHT_MAP
  color.rgb *= texture2D(lightMap, onSecondTexture).rgb;
#endif
#ifdef SHADOWED
  color.rgb *= 1.0 - sunShare * (1.0 - SunLeft());
#endif
#ifdef TONED
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), grey);
  color.rgb = min(color.rgb * (1.0 + highlight), vec3(color.a));
#endif
  return color;
}
vec4 Picture() { return PictureAt(onTexture); }
)";

// Stands in where a shader has no text of its own or one that fails. A text of the content must
// define the same function, as main calls it.
constexpr const char* standardSurface = "vec4 Surface() { return Picture(); }";

// The order matters. Cutoff needs the alpha that FILLS then sets to 1; FILLS divides the alpha out
// of the colour, so 0.3 at alpha 0.6 becomes 0.5. Clips come after it, so that their edges still
// fade. A clip reaches from -1 to 1 on each axis: with sharpness 20, a pixel at 0.9 is whole and
// one at 0.99 keeps a fifth. Opacity comes last and changes alpha alone, so at 0 the colour is
// still written.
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

// Lets the text of the shader use its values by name without declaring them. They come before the
// line count is set, so they do not shift the lines in a message.
std::string DeclareValues(const PropertyBlock& values) {
  std::string text;
  for (const auto& [name, value] : values.vectors) text += "uniform vec4 " + name + ";\n";
  for (const auto& [name, value] : values.floats) text += "uniform float " + name + ";\n";
  for (const auto& [name, value] : values.textures) text += "uniform sampler2D " + name + ";\n";
  return text;
}

// Gives back the shader even when it fails, so that the caller can delete it in either case.
// `mistake` is left as it was on success; if both stages fail, the message of the later one stays.
GLuint Compile(GLenum kind, const std::string& text, std::string& mistake) {
  GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint worked = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &worked);
  if (!worked) {
    char message[2048] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    mistake = message;
  }
  return shader;
}

}  // namespace

SurfaceProgram::SurfaceProgram(const Shader& shader, const SurfaceVariant& variant, bool isForProcessor)
    : shader(&shader) {
  std::string definitions = "#define CLIPS " + std::to_string(variant.clips) + "\n";
  // These names are what the texts above ask for with #ifdef, so a new part needs its name in both
  // places.
  const std::pair<bool, const char*> parts[] = {{variant.alphaTexture, "ALPHA_TEXTURE"},
                                                {variant.lightMap, "LIGHT_MAP"},
                                                {variant.cutoff, "CUTOFF"},
                                                {variant.lit, "LIT"},
                                                {variant.shadowed, "SHADOWED"},
                                                {variant.quick, "QUICK"},
                                                {variant.fills, "FILLS"},
                                                {variant.toned, "TONED"},
                                                {variant.bare, "BARE"},
                                                {variant.tinted, "TINTED"},
                                                {isForProcessor, "FOR_PROCESSOR"}};
  for (const auto& [has, part] : parts)
    if (has) definitions += std::string("#define ") + part + "\n";
  // An empty surface goes straight to the standard one. The second Build gets no values, so
  // `vectors` and `floats` are then empty even if the shader has some, and whoever sets them must
  // go by their size.
  if (shader.surface.empty() || !Build(definitions, shader.surface, shader.values))
    Build(definitions, standardSurface, {});
}

// False means that the text did not compile; the program is deleted by then and no uniform has
// been looked up, so Build can be called again.
bool SurfaceProgram::Build(const std::string& definitions, const std::string& surface,
                           const PropertyBlock& values) {
  std::string mistake;
  // Lines are counted from the start of the surface, which is what a person can have got wrong.
  const bool isBare = definitions.find("BARE") != definitions.npos;
  // A bare program leaves out both the surface and the values of the shader.
  const std::string vertexSource = isBare ? std::string(bareValues) + bareVertexText : vertexText,
                    fragmentSource =
                        isBare ? std::string(bareValues) + bareFragmentText
                               : fragmentStart + DeclareValues(values) + "#line 1\n" + surface + fragmentEnd;
  GLuint vertex = Compile(GL_VERTEX_SHADER, definitions + vertexSource, mistake);
  GLuint fragment = Compile(GL_FRAGMENT_SHADER, definitions + fragmentSource, mistake);
  name = glCreateProgram();
  glAttachShader(name, vertex);
  glAttachShader(name, fragment);
  // Has to come before linking, which is when these numbers take effect. With the same numbers in
  // all programs, one layout of vertices fits each of them.
  for (GLuint i = 0; i < std::size(attributeNames); i++) glBindAttribLocation(name, i, attributeNames[i]);
  glLinkProgram(name);
  // They are still attached, so the chip keeps them until the program itself is deleted.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  if (!mistake.empty()) {
    LogError("The shader " + shader->name + " does not compile: " + mistake);
    Delete();
    return false;
  }

  auto find = [&](const std::string& uniform) { return glGetUniformLocation(name, uniform.c_str()); };
  const std::pair<const char*, int32_t*> uniforms[] = {{"toWorld", &toWorld},
                                                       {"toPicture", &toPicture},
                                                       {"turnNormal", &turnNormal},
                                                       {"turnToEye", &turnToEye},
                                                       {"tint", &tint},
                                                       {"textureArea", &textureArea},
                                                       {"lightMapArea", &lightMapArea},
                                                       {"sunDirection", &sunDirection},
                                                       {"sun", &sun},
                                                       {"ambient", &ambient},
                                                       {"toClip", &toClip},
                                                       {"toShadow", &toShadow},
                                                       {"grey", &grey},
                                                       {"highlight", &highlight},
                                                       {"cutoff", &cutoff},
                                                       {"opacity", &opacity},
                                                       {"time", &time},
                                                       {"clipSharpness", &clipSharpness},
                                                       {"shadowPixel", &shadowPixel},
                                                       {"shadowDistance", &shadowDistance}};
  for (const auto& [uniform, place] : uniforms) *place = find(uniform);
  // `vectors` and `floats` follow the order of the values in the block, so the third place belongs
  // to the third value. A value the text does not use still takes its place, with -1.
  for (const auto& [value, what] : values.vectors) vectors.push_back(find(value));
  for (const auto& [value, what] : values.floats) floats.push_back(find(value));
  // glUniform1i writes to the program in use, so this has to come first. The units stay with the
  // program and need no setting when it draws.
  Use();
  glUniform1i(find("mainTexture"), MainUnit);
  glUniform1i(find("alphaTexture"), AlphaUnit);
  glUniform1i(find("lightMap"), LightMapUnit);
  glUniform1i(find("shadowMap"), ShadowUnit);
  // The shader's own textures follow the four fixed units in their order in the block: the first
  // is at 4, the second at 5. Whoever binds them must count the same way.
  for (GLint unit = FirstOwnUnit; const auto& [texture, what] : values.textures)
    glUniform1i(find(texture), unit++);
  return true;
}

void SurfaceProgram::Use() const { glUseProgram(name); }
// No destructor does this, so the owner has to call it, and only once for all copies, which share
// one name.
void SurfaceProgram::Delete() const { glDeleteProgram(name); }

}  // namespace Engine
