/*
 * Enlarges interface parts in upright windows. SizeToRead works out a factor for a single thing
 * over the map, while ScreenFrame lays out and scales its own object whenever the window's size
 * changes, and then has the rects below it follow.
 */
#include "ui/widgets/ScreenFrame.h"

#include <algorithm>

#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

float SizeToRead(int32_t letters, float width) {
  constexpr float leastPixels = 10, edges = 24;
  const Engine::UIRoot* root = UIUtil::Root();
  if (!root || root->Size().y <= root->Size().x) return 1;
  // Both letters and width must be above zero. With an adjustment of 3 and letters of 20 the wish
  // is 1.5; a width of 200 in a window 300 wide allows 276 / 200 = 1.38, which wins.
  const float wanted = leastPixels * root->PixelSizeAdjustment() / static_cast<float>(letters);
  return std::max(std::min(wanted, (root->Size().x - edges) / width), 1.0f);
}

void ScreenFrame::Update() {
  const Engine::UIRoot* root = Engine::UIRoot::Of(object);
  auto* frame = object.Get<Engine::Widget>();
  if (!root || !frame) return;
  const Engine::Vector2 window = root->Size();
  const bool isUpright = window.y > window.x;
  // Size times scale gives the window again: 720 x 1280 has a ratio of 1.78, cut to 1.25, so the
  // frame is 576 x 1024. A wide window gets 1. The clamp needs an uprightSize of at least 1.
  const float size = std::clamp(window.y / window.x, 1.0f, uprightSize);
  const auto width = static_cast<int32_t>(window.x / size), height = static_cast<int32_t>(window.y / size);
  if (frame->Width() == width && frame->Height() == height) return;
  frame->ClearAnchors();  // a window's frame was hung on the whole screen when it opened
  frame->SetSize(width, height);
  object.SetLocalScale(size);
  // Set before the loop, whose UpdateAnchors puts the new offset into effect.
  if (lower) lower->topAnchor.absolute = isUpright ? -row : 0;
  for (Engine::UIRect* corner : object.GetAllBelow<Engine::UIRect>(true))
    if (corner != frame) corner->UpdateAnchors();
}

void ScreenFrame::Describe(Engine::Fields& fields) {
  fields("uprightSize", uprightSize);
  fields("lower", lower);
}

}  // namespace HotFix_Project
