/*
 * Ties component classes to the names by which templates ask for them. Most entries use the
 * class's name in the code as the template's name, and the last three give newer classes an older
 * name directly.
 */
#include "ui/legacy/ComponentTypes.h"

#include "ui/effects/PanelEffects.h"
#include "ui/legacy/AnimatedWidgets.h"
#include "ui/legacy/Buttons.h"
#include "ui/legacy/Lists.h"
#include "ui/legacy/SpritePacks.h"
#include "ui/widgets/EventListeners.h"

namespace Legacy {

void RegisterLegacyTypes() {
// The # makes a text of the argument: REGISTER(UVAnimation) becomes
// Engine::RegisterComponent<UVAnimation>("UVAnimation"). Renaming a class therefore changes the
// name that templates must use.
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(AdvancedEngineSpritePack);
  REGISTER(AdvancedScriptViewSkin);
  REGISTER(BaseListComponent);
  REGISTER(CircleListComponent);
  REGISTER(CoinsAnimation);
  REGISTER(CommonBgComponent);
  REGISTER(EngineSpriteGroup);
  REGISTER(EngineSpritePack);
  REGISTER(GridLayoutContent);
  // This is an alias of LayoutListComponent<Engine::Grid>. The text comes from the alias as
  // written here, so templates never see the longer name.
  REGISTER(GridListComponent);
  REGISTER(IntSliderInputComponent);
  REGISTER(LabelSpriteComponent);
  REGISTER(PercentGridListComponent);
  REGISTER(ReuseGridListComponent);
  REGISTER(ScaledLabelSpriteComponent);
  REGISTER(ScriptViewSkin);
  REGISTER(TableLayoutContent);
  REGISTER(TableListComponent);
  REGISTER(TalkReuseTableListComponent);
  REGISTER(UVAnimation);
  REGISTER(ValidationInputComponent);
  REGISTER(ValidationMonsterInputComponent);
  REGISTER(WrapContentListComponent);
#undef REGISTER
  // The same as the newer ones in all but their names.
  Engine::RegisterComponent<HotFix_Project::UIButtonAnimationComponent>("ButtonAnimation");
  Engine::RegisterComponent<HotFix_Project::PopupMask>("MaskContext");
  Engine::RegisterComponent<HotFix_Project::ShaderColorAdjustComponent>("ParticleShaderAdjustColor");
}

}  // namespace Legacy
