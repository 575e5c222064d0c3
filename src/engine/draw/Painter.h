// Draws sorted lists with OpenGL ES 2. Neighbours in the list that share their state go out in one call:
// small meshes are moved to their places here, large ones stay on the graphics chip. Colours are multiplied
// by their alpha before they are filtered and blended, which keeps the edges of pictures clean.
//
// Belongs to the context that was current when it was made.
#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"

namespace Engine {

class Painter {
 public:
  Painter();
  ~Painter();

  // All cameras, into their own textures or into `screen`; the window when that is none.
  void DrawScene(RenderTexture* screen, Vector2Int screenSize);
  Image Read(RenderTexture& texture);
  // Puts a texture that was drawn into on the window.
  void Show(RenderTexture& texture);
  // Of each pixel, to smooth the edges of meshes. 1 where the graphics chip knows no more.
  void SetSamples(int32_t count);
  int32_t Samples() const { return samples; }
  int32_t DrawCalls() const { return drawCalls; }  // of the last scene

 private:
  // What neighbours have in common when they are drawn together.
  struct State {
    const Shader* shader = nullptr;
    const Texture* texture = nullptr;
    const Texture* alphaTexture = nullptr;
    const Texture* lightMap = nullptr;
    Vector4 textureArea{1, 1, 0, 0}, lightMapArea{1, 1, 0, 0};  // scale, then offset
    float grey = 0, highlight = 0, cutoff = 0;
    std::span<const Clip> clips;
    // Of a shader that has values of its own.
    const PropertyBlock* values = nullptr;
    const PropertyBlock* materialValues = nullptr;
    bool operator==(const State& other) const;
  };
  struct Program;
  struct Batch {
    State state;
    const Mesh* mesh =
        nullptr;  // one that stays on the chip, drawn alone; none: a range of the gathered ones
    Matrix toWorld{1};
    Color tint;
    uint32_t first = 0, count = 0;  // of triangle corners
  };
  struct TextureOnChip {
    Ref<Texture> texture;
    uint32_t name = 0;
    // Of what is drawn into: its frame, and the one in which each pixel has several samples.
    uint32_t frame = 0, sampledFrame = 0, sampledColor = 0, depth = 0;
    int32_t samples = 0;
    void Delete() const;
    void DeleteFrames() const;
  };
  struct MeshOnChip {
    Ref<Mesh> mesh;
    uint32_t vertices = 0, triangles = 0;
    uint32_t version = 0;
    void Delete() const;
  };

  void DrawCamera(const Camera& camera, RenderTexture* target, Vector2Int size);
  void DrawPass(const Material& material, RenderTexture* target, Vector4 area);
  void Gather(const std::vector<const DrawItem*>& items);
  void DrawBatches(const Matrix& toPicture);
  void DrawBatch(const Batch& batch, const Matrix& toPicture);
  static State StateOf(const DrawItem& item, Color& tint);
  const Program& UseProgram(const State& state);
  void SetClips(const Program& program, std::span<const Clip> clips);
  void SetOwnValues(const Program& program, const State& state);
  void UseTexture(int32_t unit, const Texture* texture);
  TextureOnChip& Upload(const Texture& texture);
  const MeshOnChip& Upload(const Mesh& mesh);
  void DrawInto(RenderTexture* target);
  void MakeFrames(TextureOnChip& onChip, const RenderTexture& target);
  // Brings the samples together. Reading and showing need it.
  void Finish(RenderTexture* target);
  void DropWhatIsGone();

  std::map<std::pair<int64_t, uint32_t>, Program> programs;  // by shader and variant
  std::unordered_map<int64_t, TextureOnChip> textures;
  std::unordered_map<int64_t, MeshOnChip> meshes;
  std::vector<Batch> batches;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;
  uint32_t vertexBuffer = 0, triangleBuffer = 0;
  Ref<RenderTexture> beforePass;
  int32_t drawCalls = 0, samples = 1, mostSamples = 1;
};

}  // namespace Engine
