// The common background of full screens, and the masks behind dialogs.
#pragma once

#include "Code/Framework/resources/LoadTextureComponent.h"
#include "engine/base/Event.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

struct CommonBgInfo;

// While it covers the screen the map is neither drawn nor touched.
class UICommonBgComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> titleArea, clickAreaObj, effect, returnBtn;
  Engine::Ref<Engine::Label> title;
  Engine::Ref<Engine::TextureWidget> texture;
  Engine::Callback<> onTap;  // on the background or its return button

  void Fit(Engine::Object& layer);
  void ShowBackground();
  void HideBackground();
  // Just behind a window, whose depth into the screen it follows.
  void Show(const CommonBgInfo& info, int32_t depth, Engine::Object* window);
  void LoadTexture(const std::string& texPath);

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

 protected:
  bool CoversScreen() const;
  static void ShowMap(bool isShown);
  Engine::Ref<Engine::Object> targetTran;  // the window before it

 private:
  void OnTap(Engine::Object&) { onTap(); }
  bool isOverRoom = false;  // which has hidden the map already, and goes on when this is gone
  std::unique_ptr<LoadTextureComponent> loadTexture;
};

// Lies behind a window. Each time that the window shows it fades in, and reacts to one tap.
class PopupMask : public Engine::Component {
 public:
  Engine::Callback<> onTap;
  bool takesDrags = false;  // the start of a drag is as good as a tap

  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnTap(Engine::Object&);
  void OnDragStart(Engine::Object& touched) {
    if (takesDrags) OnTap(touched);
  }
  bool armed = false;
  float darkness = 1;
};

}  // namespace HotFix_Project
