/*
 * Registers the component classes of the widgets and texts with the engine, each under its own
 * class name. It is one flat list that keeps no state of its own; the includes above it are there
 * because registering a type needs its full definition. A new component that templates should find
 * by name needs its header and a line here.
 */
#include "ui/widgets/ComponentTypes.h"

#include "ui/text/CoordinateLabelEventGenerator.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/text/UITextPosEventComponent.h"
#include "ui/widgets/Animators.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/ItemIcons.h"
#include "ui/widgets/PointingHand.h"
#include "ui/widgets/ScreenFrame.h"
#include "ui/widgets/SpritePacks.h"
#include "ui/widgets/StarRow.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UIIntInputComponent.h"
#include "ui/widgets/UIStarSprite.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

void RegisterWidgetTypes() {
// #name makes the string from the class as it is written, so type and name cannot drift apart.
// Renaming a class therefore also changes the name it is registered under, and templates that use
// the old one must change with it.
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(AnimationCurveMove);
  REGISTER(AnimationEventListener);
  REGISTER(AutoVisibleComponent);
  REGISTER(BagItemSpriteShow);
  REGISTER(CoordinateLabelEventGenerator);
  REGISTER(EngineEventListener);
  REGISTER(HUDRoot);
  REGISTER(PointingHand);
  REGISTER(ProgressBarAnimator);
  REGISTER(ItemSpriteShow);
  REGISTER(Rotate);
  REGISTER(ScreenFrame);
  REGISTER(SequencePlayAnimationComponent);
  REGISTER(SingleSpriteInfo);
  REGISTER(SyncAlphaAnimator);
  REGISTER(UIAdvancedSpritePackComponent);
  REGISTER(UIButtonAnimationComponent);
  REGISTER(FollowHeight);
  REGISTER(UIFollowTarget);
  REGISTER(UIInputLimitComponent);
  REGISTER(UIIntInputComponent);
  REGISTER(UIKevValueSpriteTextComponent);
  REGISTER(UIKeyValue2TextComponent);
  REGISTER(UIKeyValueTextComponent);
  REGISTER(UISpriteGroup);
  REGISTER(UISpritePackComponent);
  REGISTER(StarRow);
  REGISTER(UIStarSprite);
  REGISTER(UIStringBuilderNoWrapLabel);
  REGISTER(UITextImageComponent);
  REGISTER(UITextImageScaleComponent);
  REGISTER(UITextPosEventComponent);
  REGISTER(UIUpdateEventListener);
  REGISTER(UVAnimComponent);
  REGISTER(UpdateAnchorsWhenTextChange);
#undef REGISTER
}

}  // namespace HotFix_Project
