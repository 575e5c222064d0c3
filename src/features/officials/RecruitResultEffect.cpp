/*
 * Plays a hero's arrival in two steps: Show starts the burst at the gate and a timer, and when
 * that runs out LoadShowModel places the figure and lets it take shape. The burst is loaded once
 * and started again for each hero until Dispose unloads it. Dispose may be called repeatedly, also
 * before anything was shown.
 */
#include "features/officials/RecruitResultEffect.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Tween.h"
#include "features/heroes/HeroAvaterComponent.h"
#include "features/officials/OfficaleRoom.h"
#include "model/GameData.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr const char* HERO_GET_EFFECT_PATH = "Res/Prefabs/Effects/Others/fx_zhaomu.prefab";
constexpr float blinding = 0.65f, takingShape = 0.9f;  // seconds

}  // namespace

void RecruitResultEffect::Show(const std::string& heroId) {
  Object* gate = OfficaleRoomUtils::PlaceOf("Gate");
  if (!gate) return;
  OfficaleRoomUtils::SetRecruitSceneState(true);
  // A failed load is tried again at the next Show; meanwhile the hero still comes, without the
  // burst.
  if (!_heroGetEffect && (_heroGetEffect = ResourcesManager::LoadSceneObject(HERO_GET_EFFECT_PATH, true))) {
    _heroGetEffect->SetParent(gate, false);
    _heroGetEffect->ResetPose();
    _heroGetEffect->SetLayerBelow(gate->layer);
  }
  if (_heroGetEffect) {
    _heroGetEffect->SetActive(false);  // it begins anew
    _heroGetEffect->SetActive(true);
  }
  _heroId = heroId;
  // The previous hero leaves at once, not when the next one is loaded.
  _hero = nullptr;
  comes.Call(blinding, [this] { LoadShowModel(); });
}

void RecruitResultEffect::LoadShowModel() {
  // Looked up again, because the scene may have changed while the timer ran.
  Object* gate = OfficaleRoomUtils::PlaceOf("Gate");
  _hero = gate ? GameData::Instance().HeroData->GetHeroModelByID(_heroId, *gate) : nullptr;
  if (!_hero || !_hero->Instance()) return;
  _hero->PlayTouchAnimator();
  const Material* appearing = ResourcesManager::LoadMaterial("Res/Materials/Appearing");
  if (!appearing) return;
  for (Renderer* part : _hero->Instance()->GetAllBelow<Renderer>()) {
    Material& material = part->OwnMaterial();
    material.shader = appearing->shader;
    material.values = appearing->values;
    // The cut runs from 1 down to 0 on the renderer's own material. The renderer owns the tween,
    // since the setter holds a reference to that material.
    TweenFloat(
        &material, [] { return 1.0f; },
        [&material](float cut) { material.values.floats.Set("_DissolveCut", cut); }, 0, takingShape)
        .SetOwner(part);
  }
}

void RecruitResultEffect::Dispose() {
  comes.Cancel();
  _hero = nullptr;
  if (_heroGetEffect) ResourcesManager::Unload(HERO_GET_EFFECT_PATH, _heroGetEffect, true);
  _heroGetEffect = nullptr;
}

}  // namespace HotFix_Project
