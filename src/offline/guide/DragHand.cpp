/*
 * Shows a borrowed hand model that glides between two places in an endless tween. Show starts by
 * hiding the former hand, so one is out at a time.
 */
#include "offline/guide/DragHand.h"

#include <algorithm>

#include "engine/scene/Object.h"
#include "engine/scene/Tween.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"

namespace HotFix_Project::VQD {

namespace {
constexpr const char* path = "Res/Prefabs/WorldMap/Guide/DragFinger3D.prefab";
}

void DragHand::Show(Engine::Vector3 from, Engine::Vector3 to) {
  constexpr float round = 2.2f, seconds = 1.3f, fading = 0.25f;
  Hide();
  whole = MapResController::GetMapGameObj(path);
  if (!whole) return;
  whole->SetActive(true);
  whole->SetPosition(from);
  if (Engine::Object* goal = whole->FindChild("To")) goal->SetPosition(to);
  Engine::Object* hand = whole->FindChild("Hand");
  auto* picture = hand ? hand->Get<MapPiece>() : nullptr;
  if (!picture) return;
  // Time runs from 0 to 2.2 seconds. The hand moves from 0.25 to 1.55, is halfway at 0.9, then
  // rests at the goal; it fades in until 0.25 and out from 1.95.
  auto move = [hand, picture, from, to](float time) {
    hand->SetPosition(glm::mix(from, to, glm::smoothstep(fading, fading + seconds, time)));
    picture->color.a = std::clamp(std::min(time, round - time) / fading, 0.0f, 1.0f);
  };
  move(0);
  Engine::TweenFloat(
      hand, [] { return 0.0f; }, move, round, round)
      .SetEase(Engine::Ease::Linear)
      .SetLoops(-1);
}

bool DragHand::IsShown() const { return whole; }

void DragHand::Hide() {
  if (!whole) return;
  // The endless tween must end before the model is given back, or it would go on moving it.
  if (Engine::Object* hand = whole->FindChild("Hand")) Engine::KillTweens(hand);
  MapResController::RecycleMapGameObj(whole, path);
  whole = nullptr;
}

}  // namespace HotFix_Project::VQD
