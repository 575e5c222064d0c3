/*
 * Keeps the label visible from the start of a load until the loader reports that it is done or
 * Reset unloads the picture.
 */
#include "ui/widgets/UITextureComponent.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

UITextureComponent::UITextureComponent(Engine::TextureWidget* texture, Engine::Label* label)
    : label(label), loadTex(std::make_unique<LoadTextureComponent>(texture)) {
  if (label) label->SetText(LocalizationManager::GetContent("public207"));
  ShowLabel(false);
  // The callback keeps this object's address, so the object must stay where it was built.
  loadTex->onDone = [this] { ShowLabel(false); };
}

void UITextureComponent::LoadTexture(const std::string& folder, const std::string& texPath) {
  std::string path = folder + "/" + texPath;
  if (!loadTex || loadTex->TexPath() == path) return;
  ShowLabel(true);
  loadTex->LoadTexture(path);
}

void UITextureComponent::Reset() {
  if (loadTex) loadTex->UnloadShowTexture();
  ShowLabel(false);
}

void UITextureComponent::Dispose() {
  Reset();
  // With both gone, later calls, the destructor's included, find nothing to do.
  loadTex = nullptr;
  label = nullptr;
}

void UITextureComponent::ShowLabel(bool show) {
  if (label) label->object.SetActive(show);
}

}  // namespace HotFix_Project
