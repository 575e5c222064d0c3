/*
 * Starts the game's framework for a page and lists the paths of the content at hand with the
 * resource manager, then sets up sounds, bundles and the sprite index. The map pages call it first
 * in OnStart, before they load anything.
 */
#include "demo/LocalResources.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/resources/AssetManager.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "ui/GameSounds.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

void UseLocalResources() {
  ::Frame::Entrance::CreateEntrance();
  // A set, so a path found under two kinds counts once.
  std::unordered_set<std::string> paths;
  for (const char* kind : {"template", "atlas", "image", "material", "audio", "text", "data", "animations",
                           "scene", "renderTexture"})
    for (std::string& path : Engine::Resources::PathsOfKind(kind)) paths.insert(std::move(path));
  ResourcesManager::AddOriginalResReference(std::move(paths));
  GameSounds::Init();
  // The sounds of battles lie in a bundle.
  Engine::StartRoutine(nullptr, ::Frame::Res::AssetManager::Initialize(""));
  if (const auto* index = Engine::Resources::Load<Engine::TextAsset>("Res/Atlas/Index"))
    UIAtlasSpriteInfoManager::Instance().InitAtlasInfo(index->Text());
}

}  // namespace HotFix_Project
