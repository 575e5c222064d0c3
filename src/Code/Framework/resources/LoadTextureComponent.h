// Shows one picture on a texture widget, and gives it back when another one takes its place or its owner is
// done with it. What arrives too late goes back unseen.
#pragma once

#include <memory>
#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"

namespace Engine {
class TextureWidget;
}

namespace HotFix_Project {

class LoadTextureComponent {
 public:
  struct Options {
    bool isSetPixelPerfect = false;  // the widget takes the picture's size
    bool isGray = false;
    bool async = true;
  };

  explicit LoadTextureComponent(Engine::TextureWidget* texture);
  ~LoadTextureComponent() { Dispose(); }
  LoadTextureComponent(const LoadTextureComponent&) = delete;

  // Of the path that shows already only the options change.
  void LoadTexture(const std::string& texPath, Options options);
  void LoadTexture(const std::string& texPath) { LoadTexture(texPath, {}); }
  void UnloadShowTexture();
  void Dispose();  // it shows nothing any more

  Engine::Callback<> onDone;  // a load has ended, also when there is no such picture

  Engine::TextureWidget* Texture() const;
  const std::string& TexPath() const { return texPath; }

 private:
  void LoadTextureDone(Engine::Referable* object);
  void UpdateShowTextureInfo();

  Engine::Ref<Engine::TextureWidget> texture;
  std::string texPath;
  Options options;
  Engine::Ref<Engine::Referable> obj;
  std::shared_ptr<int> request;  // a new one for each load; the old one's answer finds it gone
};

// Pictures whose colours and transparency are stored apart show in the same way.
using LoadEtc1TextureComponent = LoadTextureComponent;

}  // namespace HotFix_Project
