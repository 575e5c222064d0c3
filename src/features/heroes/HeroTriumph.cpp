/*
 * Grows the rays and the words together, shrinks them again after a stay, and lets the power count
 * up meanwhile.
 */
#include "features/heroes/HeroTriumph.h"

#include "engine/scene/Tween.h"

namespace HotFix_Project {

using namespace Engine;

void HeroTriumph::Play(const std::string& reached, Label& power, int64_t before, int64_t now) {
  constexpr float growing = 0.35f, staying = 2;
  End();
  words->SetText(reached);
  for (Object* part : {rays.Get(), &words->object}) {
    part->SetActive(true);
    part->SetLocalScale(0.1f);
    ScaleTo(*part, 1, growing).SetEase(Ease::OutBack);
    // Both tweens are started in the same pass, so the delay includes the growth: full size lasts
    // 2 - 0.35 = 1.65 seconds.
    ScaleTo(*part, 0, growing).SetDelay(staying).SetEase(Ease::InBack);
  }
  if (now > before) counting = SimpleAnimManager::Instance().PlayLabelSimpleAnim(power, before, now);
}

void HeroTriumph::StopCounting() { counting.StopAnim(); }

void HeroTriumph::End() {
  StopCounting();
  for (Object* part : {rays.Get(), &words->object}) {
    KillTweens(part);
    part->SetActive(false);
  }
}

}  // namespace HotFix_Project
