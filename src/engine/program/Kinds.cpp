// What templates and content may name of the engine's own: the kinds of component and of asset.
#include "engine/animation/Animator.h"
#include "engine/assets/AssetKinds.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SceneText.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "engine/input/Picker.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Stack.h"
#include "engine/kit/Tweener.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/UIWrapContent.h"
#include "engine/video/VideoPlayer.h"

namespace Engine {

// A const in a namespace stays private to its source file unless it is declared extern. Without
// that word these lines would not reach the objects defined elsewhere.
extern const AssetKind imageKind, atlasKind, materialKind, meshKind, shaderKind, fontKind,
    renderTextureKind;                 // draw/PictureKinds.cpp
extern const AssetKind audioKind;      // audio/AudioClip.cpp
extern const AssetKind animationKind;  // animation/Animator.cpp

// Each line ties a name, as templates and scene files write it, to the one ComponentType that
// ComponentTypeOf keeps for the class: how to create it with new T(), and which frame callbacks it
// overrides. A class that overrides Update and LateUpdate gets 1 | 2 = 3. The name is a string of
// its own: a class can be renamed and the files still fit as long as the string stays. The class
// needs a default constructor and its full declaration, hence the headers above.
void RegisterEngineComponents() {
  RegisterComponent<AlphaTweener>("AlphaTweener");
  RegisterComponent<Animation>("Animation");
  RegisterComponent<Animator>("Animator");
  RegisterComponent<AudioListener>("AudioListener");
  RegisterComponent<AudioSource>("AudioSource");
  RegisterComponent<VideoPlayer>("VideoPlayer");
  // WidgetCollider derives from this class but isn't in the list, so this name gives a plain box
  // with BoxCollider's own Hit and Rank.
  RegisterComponent<BoxCollider>("BoxCollider");
  RegisterComponent<Button>("Button");
  RegisterComponent<Camera>("Camera");
  RegisterComponent<CenterOnChild>("CenterOnChild");
  RegisterComponent<ColorTweener>("ColorTweener");
  RegisterComponent<Columns>("Columns");
  RegisterComponent<DragScrollView>("DragScrollView");
  RegisterComponent<DrawPanel>("DrawPanel");
  RegisterComponent<Envelope>("Envelope");
  RegisterComponent<HeightOfContent>("HeightOfContent");
  RegisterComponent<FillTweener>("FillTweener");
  RegisterComponent<Flow>("Flow");
  RegisterComponent<Grid>("Grid");
  RegisterComponent<InputField>("InputField");
  RegisterComponent<Label>("Label");
  RegisterComponent<LineRenderer>("LineRenderer");
  RegisterComponent<MeshRenderer>("MeshRenderer");
  RegisterComponent<ParticleSystem>("ParticleSystem");
  RegisterComponent<PositionTweener>("PositionTweener");
  RegisterComponent<ProgressBar>("ProgressBar");
  RegisterComponent<RotationTweener>("RotationTweener");
  RegisterComponent<Rows>("Rows");
  RegisterComponent<ScaleTweener>("ScaleTweener");
  RegisterComponent<SceneText>("SceneText");
  RegisterComponent<ScrollBar>("ScrollBar");
  RegisterComponent<ScrollView>("ScrollView");
  RegisterComponent<SkinnedMeshRenderer>("SkinnedMeshRenderer");
  RegisterComponent<Slider>("Slider");
  RegisterComponent<SpringScrollViewToTop>("SpringScrollViewToTop");
  RegisterComponent<SpriteRenderer>("SpriteRenderer");
  RegisterComponent<SpriteWidget>("SpriteWidget");
  RegisterComponent<TabGroup>("TabGroup");
  RegisterComponent<Table>("Table");
  RegisterComponent<TextureWidget>("TextureWidget");
  RegisterComponent<Toggle>("Toggle");
  RegisterComponent<UIRoot>("UIRoot");
  RegisterComponent<UIWrapContent>("UIWrapContent");
  RegisterComponent<Widget>("Widget");
}

// The compiler checks neither the spelling of a name nor whether it fits the kind beside it: two
// swapped kinds would still build. Note that the first name is a plural, unlike its object.
void RegisterEngineAssets() {
  RegisterAssetKind("animations", animationKind);
  RegisterAssetKind("atlas", atlasKind);
  RegisterAssetKind("audio", audioKind);
  RegisterAssetKind("font", fontKind);
  RegisterAssetKind("image", imageKind);
  RegisterAssetKind("material", materialKind);
  RegisterAssetKind("mesh", meshKind);
  RegisterAssetKind("renderTexture", renderTextureKind);
  RegisterAssetKind("shader", shaderKind);
}

}  // namespace Engine
