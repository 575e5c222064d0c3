// Shows a picture of a folder on a texture widget, and a text in its place while it loads.
#pragma once

#include <memory>
#include <string>

#include "Code/Framework/resources/LoadTextureComponent.h"

namespace Engine {
class Label;
}

namespace HotFix_Project {

class UITextureComponent {
 public:
  UITextureComponent(Engine::TextureWidget* texture, Engine::Label* label);
  ~UITextureComponent() { Dispose(); }
  UITextureComponent(const UITextureComponent&) = delete;

  void LoadTexture(const std::string& folder, const std::string& texPath);
  void Reset();  // shows nothing
  void Dispose();

 private:
  void ShowLabel(bool show);

  Engine::Ref<Engine::Label> label;
  std::unique_ptr<LoadTextureComponent> loadTex;
};

}  // namespace HotFix_Project
