/*
 * Ties two language components to fixed names, which have to match those used in the templates
 * exactly.
 */
#include "config/ComponentTypes.h"

#include "config/LanguageComponents.h"

namespace HotFix_Project {

void RegisterConfigTypes() {
  Engine::RegisterComponent<QVW::Localization::LabelKeySetter>("LabelKeySetter");
  Engine::RegisterComponent<QVW::Localization::SelectLanguageComponent>("SelectLanguageComponent");
}

}  // namespace HotFix_Project
