// A program of the graphics chip, for one kind of surface. All are put together from the same text; a shader
// of the content brings its own function for the colour.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/draw/Shader.h"

namespace Engine {

// What a surface has beyond a texture and a colour.
struct SurfaceVariant {
  int32_t clips = 0;
  bool alphaTexture = false, lightMap = false, cutoff = false;
  bool lit = false;
  bool shadowed = false;
  bool quick = false;  // shadows with harder edges, for a processor that draws
  bool fills = false;  // leaves nothing of what is behind it
  bool toned = false;  // greyed or highlighted
  // Nothing but the picture, for which a processor has a much faster way where it fills upright rectangles.
  bool bare = false, tinted = false;
  auto operator<=>(const SurfaceVariant&) const = default;
};

enum TextureUnit : int32_t { MainUnit, AlphaUnit, LightMapUnit, ShadowUnit, FirstOwnUnit };
enum VertexAttribute : uint32_t { PositionPart, TexturePart, ColorPart, NormalPart, SecondTexturePart };

class SurfaceProgram {
 public:
  // A shader whose text is wrong is told once, and drawn like a sprite.
  // A processor reckons with the same precision everywhere, and changing it takes time.
  SurfaceProgram(const Shader& shader, const SurfaceVariant& variant, bool isForProcessor);
  void Use() const;
  void Delete() const;

  Ref<Shader> shader;
  // Places of uniforms. One that the program does not need is at -1, which setting ignores.
  int32_t toWorld, toPicture, turnNormal, turnToEye, tint, textureArea, lightMapArea, sunDirection, sun,
      ambient, toClip, toShadow;
  int32_t grey, highlight, cutoff, opacity, time, clipSharpness, shadowPixel, shadowDistance;
  std::vector<int32_t> vectors, floats;  // of the shader's own values, in their order

 private:
  bool Build(const std::string& definitions, const std::string& surface, const PropertyBlock& values);

  uint32_t name = 0;
};

}  // namespace Engine
