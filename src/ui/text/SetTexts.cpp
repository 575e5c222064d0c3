/*
 * Looks up the localized text for each key and puts it on the paired label, skipping null labels.
 */
#include "ui/text/SetTexts.h"

#include "Code/Framework/texts/Localization.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

void SetTexts(std::initializer_list<std::pair<Engine::Label*, const char*>> texts) {
  for (auto [label, key] : texts)
    if (label) label->SetText(LocalizationManager::GetContent(key));
}

}  // namespace HotFix_Project
