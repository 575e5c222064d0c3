/*
 * Shows sprites by name alone, whichever atlas they are in. The manager knows which names each
 * atlas has and must be filled before the first lookup; the wrapper asks it for the atlas, loads
 * that through a table of shared atlases with a count of users, and sets it on the widget. Init
 * comes before SetSpriteName, and Dispose gives the share back.
 */
#include "ui/widgets/UIAtlasSpriteWrapper.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

void UIAtlasSpriteInfoManager::InitAtlasInfo(std::string_view text) {
  Engine::Json index;
  try {
    if (!text.empty()) index = Engine::Json::Parse(text);
  } catch (const std::runtime_error&) {
    // Text that can't be parsed adds nothing, and what is known already stays.
    return;
  }
  for (const Engine::Json& atlas : index["atlas"].Items()) {
    std::vector<std::string> names;
    for (const Engine::Json& name : atlas["spriteNames"].Items()) names.push_back(name.AsText());
    AddSpriteInfo(atlas["atlasName"].AsText(), names);
  }
}

void UIAtlasSpriteInfoManager::AddSpriteInfo(const std::string& atlasName,
                                             const std::vector<std::string>& spriteNames) {
  // An atlas that is listed twice ends up with the names of both lists.
  spriteInfo[atlasName].insert(spriteNames.begin(), spriteNames.end());
}

std::string UIAtlasSpriteInfoManager::GetUIAtlasBySpriteName(const std::string& spriteName,
                                                             AtlasNames atlases) const {
  for (const char* atlas : atlases) {
    const auto* names = spriteInfo.Find(atlas);
    if (names && names->contains(spriteName)) return atlas;
  }
  // A given list is binding, and its order decides where a name is in several. Only an empty list
  // opens the search to all known atlases.
  if (!atlases.empty()) return "";
  for (const auto& [atlas, names] : spriteInfo)
    if (names.contains(spriteName)) return atlas;
  return "";
}

void UIAtlasSpriteWrapper::Init(Engine::SpriteWidget* newSprite, AtlasNames newAtlases) {
  // Comes first, so that the former widget gets its atlas back. If it is the same widget again,
  // originalAtlas would otherwise become the one shown just now.
  Dispose();
  sprite = newSprite;
  originalAtlas = sprite ? sprite->GetAtlas() : nullptr;
  atlases = newAtlases;
}

namespace {

// A screen full of icons loads their atlas once, and gives it back when the last one is done with it.
struct SharedAtlas {
  Engine::Ref<Engine::Atlas> atlas;
  int32_t users = 0;
};
constinit Engine::Global<std::unordered_map<std::string, SharedAtlas>> shownAtlases;

Engine::Atlas* TakeAtlas(const std::string& path) {
  SharedAtlas& shared = (*shownAtlases)[path];
  if (!shared.atlas) shared.atlas = ResourcesManager::LoadResource<Engine::Atlas>(path);
  // A failed load isn't counted, so the next call tries it again.
  if (shared.atlas) shared.users++;
  return shared.atlas;
}

void LeaveAtlas(const std::string& path) {
  SharedAtlas& shared = (*shownAtlases)[path];
  // With two users the first to leave brings the count to 1 and the atlas stays; the second brings
  // it to 0 and it is unloaded.
  if (shared.users == 0 || --shared.users > 0) return;
  ResourcesManager::Unload(path, shared.atlas, false);
  shared.atlas = nullptr;
}

}  // namespace

bool UIAtlasSpriteWrapper::CanShowSprite(const std::string& name) const {
  return !UIAtlasSpriteInfoManager::Instance().GetUIAtlasBySpriteName(name, atlases).empty();
}

void UIAtlasSpriteWrapper::SetSpriteName(const std::string& name) {
  // The name alone isn't enough: a widget can have it without a sprite to show for it, and then
  // the atlas is still needed.
  if (!sprite || (sprite->SpriteName() == name && sprite->GetSprite())) return;
  std::string atlasName = UIAtlasSpriteInfoManager::Instance().GetUIAtlasBySpriteName(name, atlases);
  if (name.empty() || atlasName.empty()) return sprite->SetSpriteName("");

  std::string path = Engine::Format("Res/Prefabs/Atlas/{0}.prefab", {atlasName});
  if (!showAtlas || path != showAtlasPath) {
    // The new atlas is taken before the old one is left, so a failed load keeps the old share, and
    // the wrapper still has exactly the one that showAtlasPath names.
    Engine::Atlas* atlas = TakeAtlas(path);
    if (!atlas) return sprite->SetSpriteName("");
    UnloadShown();
    showAtlas = atlas;
    showAtlasPath = path;
  }
  sprite->SetAtlas(showAtlas);
  sprite->SetSpriteName(name);
}

void UIAtlasSpriteWrapper::UnloadShown() {
  // The path is emptied along with leaving, so a second Dispose doesn't give back a share that
  // belongs to another icon.
  if (!showAtlasPath.empty()) LeaveAtlas(std::exchange(showAtlasPath, ""));
  showAtlas = nullptr;
}

void UIAtlasSpriteWrapper::Dispose() {
  // The widget gets its first atlas back before the shown one may be unloaded, or it would be left
  // with one that is gone.
  if (sprite) sprite->SetAtlas(originalAtlas);
  UnloadShown();
}

}  // namespace HotFix_Project
