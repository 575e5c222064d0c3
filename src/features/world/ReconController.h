// Sends scouts to a place on the map and shows them at work: a hawk circles over it, then comes back with
// what it has seen, and for a city the screen that tells of it opens. Nothing can be touched meanwhile. What
// was found out comes by the player's state.
#pragma once

#include <optional>

#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "engine/base/Ref.h"
#include "engine/scene/Tween.h"
#include "map/data/MapNodeData.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

class ReconController : public Engine::Referable {
 public:
  static constexpr const char* RECON_START_EFFECT_PATH = "Res/Templates/Effects/UI/ZhenCha_Ying.template";
  static constexpr const char* RECON_GET_EFFECT_INFO_PATH =
      "Res/Templates/Effects/UI/ZhenCha_Effect.template";
  static constexpr const char* RECON_WAITING_PATH = "Res/Templates/UI/Common/Component/Mask.template";

  ~ReconController() override;

  // From the beginning, also while another one goes on.
  void ShowStartRecon(MapLandNodeData* land);
  // Those for this place, as they may not go: the player sees his map again.
  void CallBack(int32_t x, int32_t z);

 private:
  void PlayAnim();
  void OnPlayGetReconEffect();
  void OnStopGetReconEffect();
  void ShowMap();
  void ShowMask(bool isShown);

  std::optional<Engine::Vector2Int> place;  // where they are; a new login makes its tile anew
  LoadTemplateComponent startEffect, getInfoEffect;
  Engine::Tween flight;
  SteadyTimer _handle;  // nobody could touch anything any more if a change of scenes ended it
  Engine::Ref<Engine::Object> _waitingObj;
};

}  // namespace HotFix_Project
