// Rows of a template that show a name and what belongs to it. Any of the parts may be missing.
#pragma once

#include <string_view>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

class UIKeyValueTextComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> keyText, valueText;

  void UpdateShowText(std::string_view name, std::string_view value);
  void Describe(Engine::Fields& fields) override;
};

class UIKeyValue2TextComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> keyText, value1Text, value2Text;

  void UpdateShowText(std::string_view name, std::string_view value1, std::string_view value2);
  void Describe(Engine::Fields& fields) override;
};

class UIKevValueSpriteTextComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteWidget> icon;
  Engine::Ref<Engine::Label> keyLabel, valueLable;

  void UpdateShowSpriteText(std::string_view iconName, std::string_view key, std::string_view value);
  void Describe(Engine::Fields& fields) override;
};

// A label whose backgrounds take its new size at once.
class UpdateAnchorsWhenTextChange : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> label;
  std::vector<Engine::Ref<Engine::Widget>> bgs;

  std::string Text() const { return label ? label->Text() : ""; }
  void SetText(std::string_view text);
  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
