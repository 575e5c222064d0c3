// Draws what the cameras see with OpenGL ES 2, or no more than what has changed. Colours are multiplied by their alpha
// before they are filtered and blended, which keeps the edges of pictures clean.
//
// Belongs to the context that was current when it was made.
#pragma once

#include <map>
#include <optional>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/draw/Batches.h"
#include "engine/draw/ChipMemory.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/GroundPicture.h"
#include "engine/draw/Look.h"
#include "engine/draw/ShadowMap.h"
#include "engine/draw/Squares.h"
#include "engine/draw/StillPart.h"
#include "engine/draw/SurfaceProgram.h"

namespace Engine {

class Painter {
 public:
  ChipMemory memory;

  Painter();
  ~Painter();

  // The driver compiles for the first thing of each kind, which takes long. So these come before the picture that shows
  // them, unseen and one in each frame. False when there was one.
  bool Rehearse(const std::vector<DrawItem>& items, RenderTexture& screen);

  // For all cameras, into their own textures or into `screen`.
  void DrawScene(const std::vector<DrawItem>& items, RenderTexture& screen);
  // The same for a driver that draws with the processor: coarser, and only where something has changed since
  // the last one. Tells where.
  std::vector<PixelArea> DrawSceneQuickly(const std::vector<DrawItem>& items, const SceneLook& look,
                                          RenderTexture& screen);
  int32_t DrawCalls() const { return drawCalls; }  // of the last scene

 private:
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
  // One thing that a shot draws, or that it clears.
  struct Step {
    const Shot* shot = nullptr;
    const DrawItem* item = nullptr;  // none: it clears
    const Footprint* footprint = nullptr;
    uint64_t look = 0, surface = 0;  // of all of it, and without its shape
  };

  void RehearsePages(const std::vector<DrawItem>& items, RenderTexture& screen);
  void DrawUnseen(const DrawItem& item);
  // Whether the driver's fast way gives bare pictures the colour that they should have. Not all do.
  bool TintsRightly();
  void Begin();
  void Clear(RenderTexture& target, const PixelArea& area);
  // The same before these draw there, unless the first one does it all by itself.
  void ClearFor(const std::vector<Shot>& shots, RenderTexture& target, std::span<const PixelArea> areas);
  std::vector<Shot> PlanShots(const std::vector<DrawItem>& items, RenderTexture& screen);
  void DrawShot(const Shot& shot);
  // The same for a processor, which copies the ground from a picture of it where the camera only slides.
  void DrawMovedShot(const Shot& shot, const std::vector<DrawItem>& items, const SceneLook& look);
  void PaintGround(const Shot& shot, std::span<const DrawItem* const> flat,
                   const std::vector<DrawItem>& items, const SceneLook& look);
  void DrawPasses(const Shot& shot);
  // From now on its camera draws, no more than this area. False where it shows nothing.
  bool LookThrough(const Shot& shot, RenderTexture& target, const PixelArea& area);
  void ClearView(const Camera& camera);
  void DrawItems(const Matrix& toPicture, std::span<const DrawItem* const> items);
  // What stands still, on a picture of its own.
  bool CanKeep(const RenderTexture& screen);
  // Of all shots on the screen, without what lies beside it.
  std::vector<Step> PlanSteps(const std::vector<Shot>& shots, const std::vector<DrawItem>& items,
                              const SceneLook& look);
  // Where these have to be drawn.
  static std::vector<PixelArea> PlanAreas(std::span<const Step> steps, const Squares& now,
                                          const Squares& before);
  // One camera after the other, as each change of the frame that is drawn into costs a driver time and memory.
  void DrawSteps(std::span<const Step> steps, RenderTexture& target, std::span<const PixelArea> areas);
  void DrawPass(const Material& material, RenderTexture& target, const PixelArea& area);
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
  std::vector<uint64_t> views;  // the screen, and the looks of the cameras that drew it
  Squares shown, keptShown;     // what lies on the screen, and on the kept picture
  StillPart still;
  Ref<RenderTexture> kept;  // the still part alone
  GroundPicture ground;     // while the camera moves, instead of the one above
  KnownFootprints footprints;
  int32_t drawCalls = 0;
};

}  // namespace Engine
