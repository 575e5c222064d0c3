// What the graphics chip holds for the scene: textures and meshes. Things go there when they are first needed, and
// leave after they are destroyed. Pictures also leave when nobody sees them and others need their room.
#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/BlocksAhead.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"

namespace Engine {

struct DrawItem;

class ChipMemory {
 public:
  struct TextureOnChip {
    Ref<Texture> texture;
    uint32_t name = 0;
    int32_t width = 0, height = 0;  // of the picture there; 0 of what is drawn into
    bool hasMipmaps = false;
    // Of what is drawn into: its frame, and the one in which each pixel has several samples.
    uint32_t frame = 0, depth = 0, bareFrame = 0, sampledFrame = 0, sampledColor = 0, sampledDepth = 0;
    int32_t samples = 1;
    bool isFlat = false, hasDepth = true, isTopFirst = false, isBlueFirst = false;
    void Delete() const;
    void DeleteSampledFrame() const;
  };

  ChipMemory();
  ~ChipMemory();
  void DropWhatIsGone();

  // Before a picture is drawn: other threads read what it shows and the chip does not have, and in each frame
  // some of that goes there. False until all is there; drawing then would wait for it.
  bool Fetch(const std::vector<DrawItem>& items);
  // While the picture stays as it is: Fetch does that, too.
  void LetGoOfUnseen(const std::vector<DrawItem>& items);
  // Before it first goes there, or is drawn into: false while another thread finds the memory for it.
  bool HasRoomFor(const Texture& texture, bool hasDepth = true);
  // Not when it has never been there, or was let go.
  bool Holds(const Texture& texture) const { return textures.contains(texture.InstanceId()); }

  // Sends what is new of it.
  TextureOnChip& Bring(const Texture& texture);
  // Binds it; none is the white one. Where it is known to be drawn in its size or larger, its smaller versions are
  // not asked for.
  void Use(int32_t unit, const Texture* texture, bool isLarge = false);
  // Binds its vertices and triangles. Its vertices lie there first, then its normals, then the second places
  // on textures.
  void Use(const Mesh& mesh);

  // Of each pixel, to smooth the edges of meshes. 1 where the chip knows no more.
  void SetSamples(int32_t count);
  int32_t Samples() const { return samples; }
  bool CanShadow() const { return isRecent; }
  bool CanCopyFrames() const { return isRecent; }
  // There is no chip: the driver draws with the processor, where each sample costs as much as a pixel.
  bool IsProcessor() const { return isProcessor; }
  static bool HasExtension(std::string_view name);

  double compiledAt = 0;  // the last program

 private:
  struct MeshOnChip {
    Ref<Mesh> mesh;
    uint32_t vertices = 0, triangles = 0;
    uint32_t version = 0;
    void Delete() const;
  };
  uint32_t Order() const;
  void SendRows(int32_t level, int32_t width, int32_t rows, int32_t firstRow, const uint8_t* pixels) const;
  void MakeRoom();
  static void ForEachShown(const std::vector<DrawItem>& items, auto visit);
  void Upload(TextureOnChip& onChip, const ReadyPixels& ready) const;

  std::unordered_map<int64_t, TextureOnChip> textures;
  std::unordered_map<int64_t, MeshOnChip> meshes;
  AwaitedBlocks blocks;  // of textures on their way, where there is no chip
  double nextLook = 0;   // for what is not seen any more
  int32_t samples = 1, mostSamples = 1;
  bool isRecent = false;  // knows what came after OpenGL ES 2
  bool isProcessor = false;
  bool hasBlueFirst = false;  // in all its colours
};

}  // namespace Engine
