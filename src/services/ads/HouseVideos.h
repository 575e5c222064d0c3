// Videos where no outside service brings them: the client shows a film of its own, for the same reward.
#pragma once

#include "Code/Framework/core/InputManager.h"
#include "engine/scene/Component.h"

namespace Engine {
class TextureWidget;
class VideoPlayer;
}  // namespace Engine

namespace HotFix_Project::VQD {

// Serves AppLovinAds, unless an outside service does.
void InstallHouseVideos();

// Shows the film, and a cross that breaks it off, as the back key does.
class HouseVideo : public Engine::Component, public IInterceptor {
 public:
  Engine::Ref<Engine::VideoPlayer> film;
  Engine::Ref<Engine::TextureWidget> picture;
  Engine::Ref<Engine::Object> close;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;
  void OnDestroy() override;
  int32_t Priority() const override { return 10; }
  bool OnExecute() override;

 private:
  bool isAsked = false;  // to end
};

}  // namespace HotFix_Project::VQD
