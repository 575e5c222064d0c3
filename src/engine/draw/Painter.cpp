/*
 * Draws the shots in order, finishing a camera's own texture right after its shot, and the screen
 * once more at the end.
 */
#include "engine/draw/Painter.h"

#include <algorithm>

#include "engine/draw/Camera.h"

namespace Engine {

void Painter::DrawScene(const std::vector<DrawItem>& items, RenderTexture& screen) {
  changes.Forget();
  const std::vector<Shot> all = shots.Begin(items, screen, false);
  // The interface comes after the scene, and only the scene has edges to smooth.
  bool isFlat = std::ranges::all_of(all, [](const Shot& shot) { return shot.camera->isInterface; });
  frames.SetFlat(&screen, isFlat);
  shots.Clear(screen, AreaOf(screen));
  for (const Shot& shot : all) {
    // The switch to flat happens at most once; an interface camera that clears nothing does not
    // cause it.
    if (shot.camera->isInterface && shot.target == &screen && shot.camera->clear != Camera::Clear::Nothing &&
        !isFlat) {
      frames.Finish(&screen);
      frames.SetFlat(&screen, isFlat = true);
    }
    shots.DrawShot(shot);
    if (shot.target != &screen) frames.Finish(shot.target);
  }
  frames.Finish(&screen);
}

}  // namespace Engine
