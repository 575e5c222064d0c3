// Parts of screens that have to do with languages.
#pragma once

#include <string>
#include <vector>

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"

namespace QVW::Localization {

// Gives labels the texts of their keys: the first label that of the first key, and so on.
class LabelKeySetter : public Engine::Component {
 public:
  std::vector<std::string> keys;
  std::vector<Engine::Ref<Engine::Label>> labels;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
};

// A choice in a list of languages. While a screen is drawn in an editor, it shows the name of its language.
class SelectLanguageComponent : public Engine::Component {
 public:
  // The number of one of them; 0 stands for all languages.
  int32_t language = 0;
  Engine::Ref<Engine::Toggle> selectToggle;
  Engine::Ref<Engine::Label> languageNameLabel;

  const char* LanguageKey() const;  // "en"

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  int32_t lastLanguage = 0;
};

}  // namespace QVW::Localization
