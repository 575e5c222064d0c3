// What stands upright before a camera keeps its shape on the picture, where it is a few flat quads. A processor
// fills those that stand straight on it several times faster than triangles of which it knows nothing.
#pragma once

#include <array>
#include <vector>

#include "engine/draw/Mesh.h"

namespace Engine {

struct DrawItem;

struct PictureQuad {
  std::array<Vertex, 4> corners;  // on a picture whose own corners are at -1 and 1
  float pixels = 0;               // that it fills
  bool isTurned = false;          // or no rectangle, as the parts of a dial that fills
  bool isLarge = false;  // less than two texels lie on a pixel, so that smaller versions are not needed
};

// What a camera draws now.
struct PictureView {
  Vector2 size{0};           // in pixels
  Vector2 low{-1}, high{1};  // the part of it that is drawn
};

// A rectangle there, in which an item hides what lies under it.
struct PictureCover {
  const DrawItem* item = nullptr;
  Vector2 low{0}, high{0};
};

// Leaves out what reaches beyond the picture: a driver that draws with the processor takes its slow way for all that it
// draws together with that.
void CutBeyondPicture(std::vector<PictureQuad>& quads);

// Leaves what is hidden out of those that are not turned.
void CutCovered(std::vector<PictureQuad>& quads, const PictureCover& cover);

// Those of a mesh, without what lies beside the part. False when the mesh is something else. `texels` is the size of
// its texture.
bool FindPictureQuads(const Mesh& mesh, const Matrix& toPicture, const PictureView& view, Vector2 texels,
                      std::vector<PictureQuad>& quads);

}  // namespace Engine
