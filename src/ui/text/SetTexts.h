// What stands on the labels of a screen for good, by the texts' keys:
//
//   SetTexts({{window->titleLabel, "public2016"}, {window->okButton->label, "public001"}});
#pragma once

#include <initializer_list>
#include <utility>

namespace Engine {
class Label;
}

namespace HotFix_Project {

// A label that the template lacks is passed over.
void SetTexts(std::initializer_list<std::pair<Engine::Label*, const char*>> texts);

}  // namespace HotFix_Project
