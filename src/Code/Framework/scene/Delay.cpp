/*
 * Enabling switches the object off again and starts a timer; DelayFunc raises isDelayActive first,
 * so the enabling it causes passes straight through.
 */
#include "Code/Framework/scene/Delay.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

void Delay::Describe(Engine::Fields& fields) { fields("delayTime", delayTime); }

void Delay::OnEnable() {
  if (isDelayActive) return;
  object.SetActive(false);
  // Only the latest wait may count.
  waiting.Cancel();
  waiting = Engine::CallAfter(this, delayTime, {this, &Delay::DelayFunc});
}

void Delay::DelayFunc() {
  isDelayActive = true;
  object.SetActive(true);
}

}  // namespace HotFix_Project
