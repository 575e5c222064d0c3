// Drawing SVG files, for the rules that make textures and atlases of them.
#pragma once

#include <optional>

#include "engine/draw/Image.h"
#include "tools/content/Plan.h"

namespace Content {

using Words = std::map<std::string, std::string>;  // and what stands in their place

struct Picture {
  Engine::Image image;
  std::vector<float> border, pivot;
  float pixelsPerUnit = 100;  // where it stands in the scene
};

// For an atlas: a sprite may have several names.
struct AtlasPicture : Picture {
  std::vector<std::string> names;
  // How large its texture may be: the chips of small boards take no more than this. Only those that say the same share
  // one: what few screens show is in memory for them alone.
  int32_t largestTexture = 2048;
  bool isLarger = false;  // than another one with its names, and shown where that would be stretched
};
// `source` is whose mistake it is when they don't fit. Where those that share a texture may have several, it grows
// by itself.
Bytes PackAtlas(std::vector<AtlasPicture> drawn, const Source& source, bool mayHaveSeveral);

// An icon of a model among the pictures of an atlas (Pieces.cpp).
struct Icon {
  std::string atlas;
  const Source* model;
  std::optional<float> degrees;  // which way he looks; none for head and shoulders from before
};
std::vector<Icon> ListPortraits(const Plan& plan);
Picture DrawPortrait(const Source& model, std::optional<float> degrees, const Source* shared, int32_t scale);

// The colours and shapes that every picture knows; none when there are none.
const Source* SharedArt(const Plan& plan);

// What an SVG outside of the atlases shows: its own picture, that of another one, or a model.
struct Shown {
  std::vector<const Source*> sources;  // on which it depends
  std::function<Engine::Image()> paint;
  enum class Kind { Drawing, Figure, Scene } kind = Kind::Drawing;
};
Shown ShowPicture(const Plan& plan, const Source& source);

// With some of its words replaced, and so many times as large as the file says.
Picture Draw(const Source& source, const Source* shared, const Words& words = {}, int32_t scale = 1);
// The names under which the file's pictures stand in an atlas, the plain one first.
std::vector<std::pair<std::string, Words>> VariantsOf(const Source& source);
// Filtering reads the colour of invisible pixels too: they take that of their nearest visible neighbours, so
// many pixels far.
void SpreadColors(Engine::Image& image, int distance);
// A texture that repeats over the ground.
Engine::Image PaintGround();
// Puts the flags of art/Flags.txt in its place, each as a picture.
void DrawFlags(std::map<std::string, Source>& sources);
// How far each point of a grid is from the next marked one, roughly.
std::vector<float> DistancesTo(const std::vector<bool>& marked, int width, int height);

}  // namespace Content
