// How a surface reaches the picture. The engine has "Sprite", "Add", "Multiply", "Solid", "Cutout" and "Lit".
// Others are short texts in the content, found by their path: settings, then the values that materials may
// set with what holds where they don't, then a function in the language of the graphics chip.
//
//   blend: add
//   _TintColor: 1 1 1 1
//   _Noise: texture
//
//   vec4 Surface() { return Picture() * _TintColor * texture2D(_Noise, onTexture + time); }
//
// Picture() is what every material shows without such a function: the texture, tinted; PictureAt(place) the
// same of another place on the texture. Colours are already multiplied by their alpha. `onTexture` and
// `onSecondTexture` are the places on the textures, `onGround` is the place in the world, `time` counts
// seconds. On a lit surface `side` is the way that it faces: to the right, up, and towards the eye.
//
// "like: Other/Shader" as the first setting begins with all that the other one has. Definitions that follow,
// such as "#define FLAT", stand before its function.
#pragma once

#include <string>
#include <string_view>

#include "engine/draw/Material.h"

namespace Engine {

class Fields;

class Shader : public Asset {
 public:
  enum class Blend : int32_t { None, Normal, Add, Multiply, Copy };

  Blend blend = Blend::Normal;
  bool writesDepth = false;  // hides what is drawn behind it later
  bool testsDepth = true;    // is hidden by what stands before it
  bool twoSided = true;
  bool lit = false;  // by the scene's light, where a mesh has normals
  float cutoff = 0;  // what has less alpha leaves no trace, not even in depth
  PropertyBlock values;
  std::string surface;

  // Materials may name it from now on. Throws std::runtime_error with the line of what is wrong.
  static Shader& Create(std::string name, std::string_view text);
  // One of the engine's or of the content. "Sprite" stands in for what is missing.
  static Shader& Find(const std::string& name);

 private:
  void Describe(Fields& fields);
  void BeginLike(const Shader& other);
};

}  // namespace Engine
