/*
 * Ties the framework's component and data asset classes to the texts they are registered under.
 * Entrance::CreateEntrance runs this one function before it makes the root object, so the names
 * are known by the time that object gets its component.
 */
#include "Code/Framework/ComponentTypes.h"

#include "Code/Framework/BloomEffect.h"
#include "Code/Framework/CustomStandardController.h"
#include "Code/Framework/DayNight.h"
#include "Code/Framework/DebugDraw.h"
#include "Code/Framework/Delay.h"
#include "Code/Framework/Entrance.h"
#include "Code/Framework/LightMapTemplateScene.h"
#include "Code/Framework/LocalizedText.h"
#include "Code/Framework/MeshResourcePackLoader.h"
#include "Code/Framework/RuntimeObjectCreator.h"
#include "Code/Framework/ShaderAssetReference.h"
#include "Code/Framework/SpriteList.h"

namespace Frame {

void RegisterFrameworkTypes() {
  using namespace HotFix_Project;
  Engine::RegisterComponent<BloomEffect>("BloomEffect");
  Engine::RegisterComponent<CustomStandardController>("CustomStandardController");
  Engine::RegisterComponent<DayAndNight>("DayAndNight");
  Engine::RegisterComponent<DayNightRenderer>("DayNightRenderer");
  Engine::RegisterComponent<DebugGridPos>("DebugGridPos");
  Engine::RegisterComponent<Delay>("Delay");
  // The leading :: is needed. The using directive above also brings HotFix_Project::Frame into
  // view, and a plain Frame:: could mean either.
  Engine::RegisterComponent<::Frame::Entrance>("Entrance");
  Engine::RegisterComponent<LocalizedText>("LocalizedText");
  Engine::RegisterComponent<MeshResourcePackLoader>("MeshResourcePackLoader");
  Engine::RegisterComponent<RuntimeObjectCreator>("RuntimeObjectCreator");
  // The same class under a second name, so both texts lead to RuntimeObjectCreator.
  Engine::RegisterComponent<RuntimeObjectCreator>("RuntimeCloneComponent");
  Engine::RegisterComponent<ShaderAssetReference>("ShaderAssetReference");
  Engine::RegisterComponent<Components::SpriteList>("SpriteList");

  Engine::RegisterDataAsset<BloomConfig>("BloomConfig");
  Engine::RegisterDataAsset<MeshResourcePack>("MeshResourcePack");
  Engine::RegisterDataAsset<MeshResourceSetPack>("MeshResourceSetPack");
  Engine::RegisterDataAsset<SceneLightingData>("SceneLightingData");
}

}  // namespace Frame
