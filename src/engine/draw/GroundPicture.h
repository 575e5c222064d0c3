// The flat ground under a camera that slides over it, seen from straight above. Each place is painted when it
// comes into view and when something on it changes, so that the camera's picture only copies it. It goes
// round: what comes in at one side lies where something has gone out at the other.
#pragma once

#include <span>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/PictureQuads.h"
#include "engine/draw/Squares.h"
#include "engine/draw/Texture.h"

namespace Engine {

class Camera;

class GroundPicture {
 public:
  ~GroundPicture() { Forget(); }

  // Lies flat on the ground.
  static bool MayHold(const DrawItem& item);

  // Before each picture of a camera that moves. False when it does more than slide, when it looks beyond the
  // ground, or when it has only just begun: then nothing is gained.
  bool Follow(const Camera& camera, const RenderTexture& target);
  void Forget();

  // What the ground shows from now on around the camera. Gives the squares as they are, in which new ones
  // have no number.
  Squares Replace(const Squares& now);

  // A ground that changes again and again is drawn faster without its picture: then it is left out for a
  // while.
  void NotePainted(std::span<const PixelArea> areas);

  const PixelArea& Window() const { return window; }
  const Matrix& FromAbove() const { return fromAbove; }  // from the world to the window
  // Where a part of the window lies on the texture, and where the whole window would begin for it.
  struct Place {
    PixelArea area;
    Vector2Int window{0};
  };
  std::vector<Place> PlacesOf(const PixelArea& area) const;
  RenderTexture& Texture() const { return *texture; }
  // What a camera sees of it, on a picture of this size and beside what covers it: it lies where the picture's corners
  // are at -1 and 1.
  DrawItem SeenBy(const Matrix& toPicture, const PixelArea& view, std::span<const PictureCover> covers);

 private:
  Ref<RenderTexture> texture;
  Ref<Mesh> mesh;
  Squares shown;
  Vector2 density{0};  // pixels to a unit
  // When the camera was last looked at.
  Vector2 lastDensity{0};
  Vector3 lastEye{0};
  float strain = 0;
  int32_t rest = 0;                    // pictures to go
  Vector2Int first{0}, shownFirst{0};  // the window's first square, counted from the world's origin
  PixelArea window;                    // from 0 on
  Matrix fromAbove{1};
};

}  // namespace Engine
