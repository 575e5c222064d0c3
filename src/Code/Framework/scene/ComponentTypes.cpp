/*
 * Ties text names to component classes and, by a separate call, to data asset classes, so that
 * stored data can ask for them by name. It has to run before anything that uses these names is
 * read. A new component or data class of the framework needs its line here.
 */
#include "Code/Framework/scene/ComponentTypes.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/log/DebugDraw.h"
#include "Code/Framework/resources/MeshResourcePackLoader.h"
#include "Code/Framework/resources/RuntimeObjectCreator.h"
#include "Code/Framework/resources/ShaderAssetReference.h"
#include "Code/Framework/resources/SpriteList.h"
#include "Code/Framework/scene/BloomEffect.h"
#include "Code/Framework/scene/CustomStandardController.h"
#include "Code/Framework/scene/DayNight.h"
#include "Code/Framework/scene/Delay.h"
#include "Code/Framework/scene/LightMapTemplateScene.h"
#include "Code/Framework/texts/LocalizedText.h"

namespace Frame {

void RegisterFrameworkTypes() {
  using namespace HotFix_Project;
  // The names are written out as text and do not follow the class names: renaming a class leaves
  // stored data valid, while changing a text breaks the data that uses it.
  Engine::RegisterComponent<BloomEffect>("BloomEffect");
  Engine::RegisterComponent<CustomStandardController>("CustomStandardController");
  Engine::RegisterComponent<DayAndNight>("DayAndNight");
  Engine::RegisterComponent<DayNightRenderer>("DayNightRenderer");
  Engine::RegisterComponent<DebugGridPos>("DebugGridPos");
  Engine::RegisterComponent<Delay>("Delay");
  Engine::RegisterComponent<::Frame::Entrance>("Entrance");
  Engine::RegisterComponent<LocalizedText>("LocalizedText");
  Engine::RegisterComponent<MeshResourcePackLoader>("MeshResourcePackLoader");
  Engine::RegisterComponent<RuntimeObjectCreator>("RuntimeObjectCreator");
  // A second name for the same class, so data with either name gets the same behaviour.
  Engine::RegisterComponent<RuntimeObjectCreator>("RuntimeCloneComponent");
  Engine::RegisterComponent<ShaderAssetReference>("ShaderAssetReference");
  Engine::RegisterComponent<Components::SpriteList>("SpriteList");

  Engine::RegisterDataAsset<BloomConfig>("BloomConfig");
  Engine::RegisterDataAsset<MeshResourcePack>("MeshResourcePack");
  Engine::RegisterDataAsset<MeshResourceSetPack>("MeshResourceSetPack");
  Engine::RegisterDataAsset<SceneLightingData>("SceneLightingData");
}

}  // namespace Frame
