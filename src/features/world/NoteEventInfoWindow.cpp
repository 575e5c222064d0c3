/*
 * Fills, places and animates the bubble that explains a reward, and hides it by timer, on opening
 * or on request.
 */
#include "features/world/NoteEventInfoWindow.h"

#include <cmath>

#include "engine/scene/Tween.h"

namespace HotFix_Project {

void NoteEventInfoWindow::InitShow(Engine::Object* object) {
  WindowOf::InitShow(object);
  HideTipsInfo();
}

void NoteEventInfoWindow::ShowTipsInfo(Engine::Vector3 position, const std::string& name,
                                       const std::string& desc) {
  if (!tipsPanel) return;
  Engine::Object& bubble = tipsPanel->object;
  bubble.SetActive(true);
  tipsPanel->UpdateShowSpriteText("", name, desc);
  bubble.SetPosition(position);
  // Full size while measuring: the background is fitted to the laid-out table before the bubble
  // shrinks to 0.1 and springs up.
  bubble.SetLocalScale(1);
  if (tipsTable) tipsTable->Reposition();
  if (tipsTable && tipsBg) {
    constexpr float margin = 24;
    Engine::Bounds content = Engine::WidgetBounds(tipsTable->object);
    // Extents are half sizes, so the margin is added on both sides: 100 gives 2 * (100 + 24) =
    // 248.
    tipsBg->SetSize(std::lround(2 * (content.extents.x + margin)),
                    std::lround(2 * (content.extents.y + margin)));
    tipsBg->object.SetPosition(tipsTable->object.PointToWorld(content.center));
  }
  bubble.SetLocalScale(0.1f);
  Engine::KillTweens(&bubble);
  Engine::ScaleTo(bubble, 1, 0.3f).SetEase(Engine::Ease::OutBack);
  // A second tap starts the time anew; the first timer would hide the new text early.
  _tipsHandle.Cancel();
  _tipsHandle = Engine::CallAfter(&bubble, 3, {this, &NoteEventInfoWindow::HideTipsInfo});
}

void NoteEventInfoWindow::HideTipsInfo() {
  _tipsHandle.Cancel();
  if (tipsPanel) tipsPanel->object.SetActive(false);
}

void NoteEventInfoWindow::Dispose() {
  _tipsHandle.Cancel();
  WindowOf::Dispose();
}

}  // namespace HotFix_Project
