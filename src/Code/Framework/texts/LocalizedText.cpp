#include "Code/Framework/texts/LocalizedText.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Label.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

void LocalizedText::Describe(Engine::Fields& fields) { fields("key", key); }

void LocalizedText::OnEnable() {
  // The launcher's screens come before anybody has chosen a language.
  if (LocalizationManager::CurrentLanguage().empty()) LocalizationManager::Init();
  if (auto* label = object.Get<Engine::Label>()) label->SetText(LocalizationManager::GetContent(key));
}

}  // namespace HotFix_Project
