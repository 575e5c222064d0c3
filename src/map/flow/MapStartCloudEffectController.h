// The clouds that close over the screen while the map is made ready, and part when the player enters it.
// Others ask for them by ME_MapStartCloudEffect.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/kit/Tweener.h"
#include "map/data/IMapController.h"

namespace HotFix_Project {

class MapStartCloudEffectController : public IMapController {
 public:
  MapStartCloudEffectController() { InitController(); }
  void InitController() override;

  void PlayCloudEffect();  // they close within a second
  void StopCloudEffect();  // they are closed at once
  // They part within two seconds; then the callback is called, and nobody else's.
  void ReversalCloudEffect(Engine::Callback<> callback);
  void Dispose() override;

 private:
  void Run(float duration, bool forward);

  Engine::Ref<Engine::Object> _obj;
  std::string _path = "Res/Prefabs/UI/Common/Component/CloudEffect";
  std::vector<Engine::Ref<Engine::PositionTweener>> _tp;
};

}  // namespace HotFix_Project
