#include "ui/widgets/ScreenFrame.h"

#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

void ScreenFrame::Update() {
  const Engine::UIRoot* root = Engine::UIRoot::Of(object);
  auto* frame = object.Get<Engine::Widget>();
  if (!root || !frame) return;
  const Engine::Vector2 window = root->Size();
  const float size = window.y > window.x ? uprightSize : 1;
  const auto width = static_cast<int32_t>(window.x / size), height = static_cast<int32_t>(window.y / size);
  if (frame->Width() == width && frame->Height() == height) return;
  frame->ClearAnchors();  // a window's frame was hung on the whole screen when it opened
  frame->SetSize(width, height);
  object.SetLocalScale(size);
  for (Engine::UIRect* corner : object.GetAllBelow<Engine::UIRect>(true))
    if (corner != frame) corner->UpdateAnchors();
}

void ScreenFrame::Describe(Engine::Fields& fields) { fields("uprightSize", uprightSize); }

}  // namespace HotFix_Project
