#include "ui/widgets/ComponentTypes.h"

#include "ui/text/KeyValueTexts.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/widgets/Animators.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

void RegisterWidgetTypes() {
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(AnimationCurveMove);
  REGISTER(AnimationEventListener);
  REGISTER(AutoVisibleComponent);
  REGISTER(EngineEventListener);
  REGISTER(HUDRoot);
  REGISTER(ProgressBarAnimator);
  REGISTER(Rotate);
  REGISTER(SequencePlayAnimationComponent);
  REGISTER(SyncAlphaAnimator);
  REGISTER(UIButtonAnimationComponent);
  REGISTER(UIFollowTarget);
  REGISTER(UIKevValueSpriteTextComponent);
  REGISTER(UIKeyValue2TextComponent);
  REGISTER(UIKeyValueTextComponent);
  REGISTER(UIStringBuilderNoWrapLabel);
  REGISTER(UIUpdateEventListener);
  REGISTER(UVAnimComponent);
  REGISTER(UpdateAnchorsWhenTextChange);
#undef REGISTER
}

}  // namespace HotFix_Project
