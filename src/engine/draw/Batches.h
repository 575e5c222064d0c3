// What is to be drawn, put together for the graphics chip: neighbours in a list that share their state go out in one
// call. Small meshes are moved to their places here, large ones stay on the chip.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/PictureQuads.h"
#include "engine/draw/Shader.h"

namespace Engine {

// What neighbours have in common when they are drawn together.
struct BatchState {
  const Shader* shader = nullptr;
  const Texture* texture = nullptr;
  const Texture* alphaTexture = nullptr;
  const Texture* lightMap = nullptr;
  Vector4 textureArea{1, 1, 0, 0}, lightMapArea{1, 1, 0, 0};  // scale, then offset
  float grey = 0, highlight = 0, cutoff = 0;
  bool receivesShadow = false;
  bool isOnPicture = false;  // it lies where the picture's corners are at -1 and 1
  bool isBare = false;       // and shows nothing but its texture, of which smaller versions are not needed
  bool isTurned = false;     // a large bare one that does not stand upright
  std::span<const Clip> clips;
  // Of a shader that has values of its own.
  const PropertyBlock* values = nullptr;
  const PropertyBlock* materialValues = nullptr;
  bool operator==(const BatchState& other) const;
};

struct Batch {
  BatchState state;
  const Mesh* mesh = nullptr;  // one that stays on the chip, drawn alone; none: a range of the gathered ones
  Matrix toWorld{1};
  Color tint;
  uint32_t first = 0, count = 0;  // of triangle corners
  bool isTinted = false;          // a bare one
  float pixels = 0;
};

class Batches {
 public:
  // A processor that goes over the picture once more loses as much time as it takes for so many pixels.
  static constexpr float worthAChange = 100'000;

  bool mayTint = false;  // the fast way for bare pictures takes colours, too

  // Both begin anew.
  void Gather(std::span<const DrawItem* const> items) { Gather(items, nullptr, {}); }
  // For a driver that draws with the processor: where the whole picture is known, it is given what is bare as
  // rectangles on it.
  void GatherQuickly(std::span<const DrawItem* const> items, const Matrix& toPicture,
                     const PictureView& view) {
    Gather(items, &toPicture, view);
  }

  // What hides something on the picture, in the order of the items.
  std::vector<PictureCover> FindCovers(std::span<const DrawItem* const> items, const Matrix& toPicture,
                                       const PictureView& view);

  const std::vector<Batch>& All() const { return batches; }
  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<uint32_t>& Triangles() const { return triangles; }

 private:
  void Gather(std::span<const DrawItem* const> items, const Matrix* toPicture, const PictureView& view);
  bool GatherQuads(const DrawItem& item, BatchState state, const Color& tint, const Matrix& toPicture,
                   const PictureView& view);
  // Marks the corners of a mesh that lie under what comes. False when none can.
  bool FindHidden(const Mesh& mesh, const Matrix& toPicture);
  Batch& BatchFor(const BatchState& state);

  std::vector<Batch> batches;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;
  std::vector<PictureQuad> quads;
  std::span<const PictureCover> coming;  // over what is gathered now
  std::vector<uint32_t> hidden;          // for each corner of a mesh a bit for each of them that hides it
};

}  // namespace Engine
