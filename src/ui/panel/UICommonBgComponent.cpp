/*
 * Draws one shared background behind a window and switches off the map that it covers, and runs
 * the masks behind dialogs. Show sets the draw depth, swaps the picture and turns the main camera
 * on or off by whether that picture is active; LateUpdate then keeps the background next to the
 * window in z. ShowBackground and HideBackground are a pair around a showing: the first notes how
 * it found the scene layer, the second acts on that note.
 */
#include "ui/panel/UICommonBgComponent.h"

#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/input/Picker.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::Camera, Engine::Object, Engine::TouchEvents;

void UICommonBgComponent::Fit(Object& layer) {
  UIManager* manager = UIManager::GetInst();
  if (texture && manager) {
    // An upright screen is higher than the design.
    const Engine::Vector2 screen = manager->uiRoot->Size();
    // At least twice the screen's height: 1920 by 1080 gives 2160, 1080 by 1920 gives 3840.
    texture->SetWidth(static_cast<int32_t>(std::max(screen.x, screen.y * 2)));
  }
  if (Engine::UIRect* rect = object.Get<Engine::UIRect>()) rect->SetAnchor(&layer);
}

bool UICommonBgComponent::CoversScreen() const { return texture && texture->object.IsActiveInScene(); }

void UICommonBgComponent::ShowMap(bool isShown) {
  UIManager* manager = UIManager::GetInst();
  if (!manager) return;
  if (Camera* camera = manager->MainCamera()) camera->SetEnabled(isShown);
  if (manager->uiCamera) {
    // Without the map below it the interface wipes the screen itself.
    manager->uiCamera->clear = isShown ? Camera::Clear::DepthOnly : Camera::Clear::Color;
    manager->uiCamera->background = {0, 0, 0, 1};
  }
}

void UICommonBgComponent::ShowBackground() {
  const UIManager* manager = UIManager::GetInst();
  // Has to be read before Hide3DSceneUI switches the layer off. Read afterwards it would be true
  // each time, and HideBackground would leave the layer hidden.
  isOverRoom = manager && !manager->sceneLayer->object.IsActive();
  UIManager::Hide3DSceneUI();
  Engine::Gestures().SetEnabled(false);
}

void UICommonBgComponent::HideBackground() {
  ShowMap(true);
  Engine::Gestures().SetEnabled(true);
  if (!isOverRoom) UIManager::Show3DSceneUI();
}

void UICommonBgComponent::Show(const CommonBgInfo& info, int32_t depth, Object* window) {
  if (auto* panel = object.Get<Engine::DrawPanel>()) panel->SetDepth(depth);
  if (texture) {
    // Settled before LoadTexture, which makes the loader. The same picture shown again doesn't
    // fade in again.
    bool isNew = !loadTexture || loadTexture->TexPath() != info.BgPath;
    if (!info.BgPath.empty()) LoadTexture(info.BgPath);
    texture->object.SetActive(!info.BgPath.empty());
    if (isNew && !info.BgPath.empty()) {
      constexpr float fadeTime = 0.5f;
      texture->SetAlpha(0);
      Engine::AlphaTweener::Begin(texture->object, fadeTime, 1);
    }
  }
  // Comes after the picture was switched on or off, because CoversScreen looks at that. With an
  // empty path the map stays visible.
  ShowMap(!CoversScreen());
  if (titleArea) titleArea->SetActive(info.Title.has_value());
  if (title) title->SetText(info.Title.value_or(""));
  if (effect) effect->SetActive(info.HaveEffect);
  targetTran = window;
  // Puts it in its place now instead of at the end of the frame.
  LateUpdate();
}

void UICommonBgComponent::LoadTexture(const std::string& texPath) {
  if (!loadTexture) loadTexture = std::make_unique<LoadTextureComponent>(texture);
  loadTexture->LoadTexture(texPath);
}

void UICommonBgComponent::OnEnable() {
  for (Object* touched : {clickAreaObj.Get(), returnBtn.Get()})
    if (touched) TouchEvents::Of(*touched).Click.Set({this, &UICommonBgComponent::OnTap});
}

// Without its loader the next Show takes any picture for a new one, loads it and fades it in.
void UICommonBgComponent::OnDisable() { loadTexture = nullptr; }

void UICommonBgComponent::LateUpdate() {
  if (!targetTran) return;
  Engine::Vector3 place = object.LocalPosition();
  float z = targetTran->LocalPosition().z;
  // One unit further from zero than the window, on the same side: 0 gives 1, 1500 gives 1501,
  // -1500 gives -1501.
  place.z = z + (z >= 0 ? 1.0f : -1.0f);
  object.SetLocalPosition(place);
}

void UICommonBgComponent::Describe(Engine::Fields& fields) {
  fields("titleArea", titleArea);
  fields("title", title);
  fields("texture", texture);
  fields("clickAreaObj", clickAreaObj);
  fields("effect", effect);
  fields("returnBtn", returnBtn);
}

void PopupMask::OnCreate() {
  // Remembered before OnEnable sets the alpha to 0, since this is what the fade leads up to.
  if (auto* rect = object.Get<Engine::UIRect>()) darkness = rect->Alpha();
  TouchEvents& touches = TouchEvents::Of(object);
  touches.Click.Add({this, &PopupMask::OnTap});
  touches.DragStart.Add({this, &PopupMask::OnDragStart});
}

void PopupMask::OnEnable() {
  armed = true;
  auto* rect = object.Get<Engine::UIRect>();
  if (!rect) return;
  constexpr float fadeTime = 0.15f;
  rect->SetAlpha(0);
  Engine::AlphaTweener::Begin(object, fadeTime, darkness);
}

void PopupMask::OnTap(Object&) {
  // Disarmed before the call, so a drag that also ends as a click, or a tap during the action,
  // does nothing until the next OnEnable.
  if (std::exchange(armed, false)) onTap();
}

}  // namespace HotFix_Project
