// Draws what a camera sees with OpenGL ES 2, for the painters of whole pictures. Colours are multiplied by their alpha
// before they are filtered and blended, which keeps the edges of pictures clean.
#pragma once

#include <map>
#include <optional>
#include <span>
#include <unordered_set>
#include <vector>

#include "engine/draw/Batches.h"
#include "engine/draw/ChipFrames.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ShadowMap.h"
#include "engine/draw/Squares.h"
#include "engine/draw/SurfaceProgram.h"

namespace Engine {

// What one camera does for the picture: it clears, draws its items in their order, and then its passes.
struct Shot {
  const Camera* camera = nullptr;
  RenderTexture* target = nullptr;
  PixelArea view;       // of the target
  Matrix toPicture{1};  // from the world to there
  std::vector<const DrawItem*> items;
  std::optional<ShadowView> shadows;
  uint64_t look = 0;       // of all that the camera does for its items
  bool hasDepths = false;  // something may be hidden by what stands before it
};

inline PixelArea AreaOf(const RenderTexture& texture) { return {0, 0, texture.width, texture.height}; }

class ShotPainter {
 public:
  ShotPainter(ChipMemory& held, ChipFrames& drawnInto);
  ~ShotPainter();

  // The driver compiles for the first thing of each kind, which takes long. So these come before the picture that shows
  // them, unseen and one in each frame. False when there was one.
  bool Rehearse(const std::vector<DrawItem>& items, RenderTexture& screen);

  // A picture: what the cameras see into their own textures or into `screen`. Quickly is for a processor.
  std::vector<Shot> Begin(const std::vector<DrawItem>& items, RenderTexture& screen, bool quickly);
  int32_t DrawCalls() const { return drawCalls; }  // since then

  void Clear(RenderTexture& target, const PixelArea& area);
  void DrawShot(const Shot& shot);

  // The steps of that, where not all of it is drawn.

  // From now on its camera draws, no more than this area. False where it shows nothing.
  bool LookThrough(const Shot& shot, RenderTexture& target, const PixelArea& area);
  // From now on what lies flat is drawn there, no more than this part, which has the background now.
  void LookDown(RenderTexture& target, Vector2Int corner, Vector2Int size, const PixelArea& part,
                const Color& background);
  void ClearView(const Camera& camera);
  void ClearDepths(RenderTexture& target);
  void DrawItems(const Matrix& toPicture, std::span<const DrawItem* const> items);
  std::vector<PictureCover> FindCovers(const Matrix& toPicture, std::span<const DrawItem* const> items) {
    return batches.FindCovers(items, toPicture, view);
  }
  void DrawPasses(const Shot& shot);

  // On the window, all of it.
  void Show(const RenderTexture& picture);

 private:
  void RehearsePages(const std::vector<DrawItem>& items, RenderTexture& screen);
  void DrawUnseen(const DrawItem& item);
  // Whether the driver's fast way gives bare pictures the colour that they should have. Not all do.
  bool TintsRightly();
  void DrawPass(const Material& material, RenderTexture& target, const PixelArea& area);
  // Over all that is drawn on now.
  void Spread(const Texture& picture, const Material& material);
  void DrawShadows(const Shot& shot);
  void SendGathered();
  void DrawBatches(const Matrix& toPicture);
  void DrawBatch(const Batch& batch, const Matrix& toPicture);
  // Before a batch is drawn: what needs no depths is drawn faster without them.
  void ChooseFrame(std::span<const Batch> next);
  const SurfaceProgram& UseProgram(const Batch& batch);
  void SetClips(const SurfaceProgram& program, std::span<const Clip> clips);
  void SetLight(const SurfaceProgram& program, const Matrix& toWorld);
  void SetOwnValues(const SurfaceProgram& program, const BatchState& state);

  ChipMemory& memory;
  ChipFrames& frames;
  std::map<std::pair<int64_t, SurfaceVariant>, SurfaceProgram> programs;  // by shader and variant
  std::unordered_set<int64_t> rehearsed;                                  // shaders
  int32_t rehearsedForPages = 0;
  Batches batches;
  uint32_t vertexBuffer = 0, triangleBuffer = 0;
  ShadowMap shadowMap;
  std::optional<Matrix> toShadow;  // while the map is in use
  glm::mat3 turnToEye{1};          // from the world to the eye that looks at it
  Ref<RenderTexture> beforePass;
  bool isQuick = false;
  PictureView view;
  RenderTexture* drawnOn = nullptr;  // where that goes, if it has depths
  bool hasDepths = false, usesDepths = true;
  int32_t drawCalls = 0;
};

}  // namespace Engine
