#include <unordered_map>

#include "engine/audio/Audio.h"
#include "engine/base/Global.h"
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
#include "engine/kit/Style.h"
#include "engine/kit/Tweener.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/UIWrapContent.h"
#include "engine/scene/Animator.h"

namespace Engine {

namespace {

struct Types {
  std::unordered_map<std::string, const ComponentType*> byName;
  template <class T>
  void Add(const char* name) {
    byName[name] = &ComponentTypeOf<T>();
  }

  Types() {
    Add<Animation>("Animation");
    Add<Animator>("Animator");
    Add<Camera>("Camera");
    Add<LineRenderer>("LineRenderer");
    Add<MeshRenderer>("MeshRenderer");
    Add<ParticleSystem>("ParticleSystem");
    Add<SceneText>("SceneText");
    Add<SkinnedMeshRenderer>("SkinnedMeshRenderer");
    Add<SpriteRenderer>("SpriteRenderer");

    Add<AudioListener>("AudioListener");
    Add<AudioSource>("AudioSource");
    Add<BoxCollider>("BoxCollider");
    Add<Button>("Button");
    Add<CenterOnChild>("CenterOnChild");
    Add<DragScrollView>("DragScrollView");
    Add<DrawPanel>("DrawPanel");
    Add<Envelope>("Envelope");
    Add<Flow>("Flow");
    Add<Grid>("Grid");
    Add<InputField>("InputField");
    Add<Label>("Label");
    Add<ProgressBar>("ProgressBar");
    Add<ScrollBar>("ScrollBar");
    Add<ScrollView>("ScrollView");
    Add<Slider>("Slider");
    Add<SpringScrollViewToTop>("SpringScrollViewToTop");
    Add<SpriteWidget>("SpriteWidget");
    Add<StyledPart>("StyledPart");
    Add<TabGroup>("TabGroup");
    Add<Table>("Table");
    Add<TextureWidget>("TextureWidget");
    Add<Toggle>("Toggle");
    Add<UIRoot>("UIRoot");
    Add<UIWrapContent>("UIWrapContent");
    Add<Widget>("Widget");

    Add<AlphaTweener>("AlphaTweener");
    Add<ColorTweener>("ColorTweener");
    Add<FillTweener>("FillTweener");
    Add<PositionTweener>("PositionTweener");
    Add<RotationTweener>("RotationTweener");
    Add<ScaleTweener>("ScaleTweener");
  }
};
constinit Global<Types> types;

}  // namespace

void RegisterComponentType(std::string_view name, const ComponentType& type) {
  types->byName[std::string(name)] = &type;
}

const ComponentType* FindComponentType(std::string_view name) {
  auto found = types->byName.find(std::string(name));
  return found == types->byName.end() ? nullptr : found->second;
}

}  // namespace Engine
