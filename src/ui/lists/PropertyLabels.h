// Fill a line of a list of properties, or a bar with its text, in one call. They stand on the templates of
// such lines; a part that a template lacks is left out.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/scene/Object.h"

namespace Engine {
class Label;
class ProgressBar;
class SpriteWidget;
}  // namespace Engine

namespace HotFix_Project {

class UIStringBuilderNoWrapLabel;

class PropertyLabel : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> nameLbl, valueLbl;
  void SetContent(std::string_view name, std::string_view value);
  void Describe(Engine::Fields& fields) override;
};

class Property2ValLabel : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> nameLbl, valueLbl1, valueLbl2;
  void SetContent(std::string_view name, std::string_view value1, std::string_view value2);
  void Describe(Engine::Fields& fields) override;
};

class IconPropertyLabel : public PropertyLabel {
 public:
  Engine::Ref<Engine::SpriteWidget> icon;
  void SetContent(std::string_view iconName, std::string_view name, std::string_view value);
  void Describe(Engine::Fields& fields) override;
};

class IconProperty2ValLabel : public Property2ValLabel {
 public:
  Engine::Ref<Engine::SpriteWidget> icon;
  void SetContent(std::string_view iconName, std::string_view name, std::string_view value1,
                  std::string_view value2);
  void Describe(Engine::Fields& fields) override;
};

// Progress is a share from 0 to 1.
class ProgressComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::ProgressBar> progressBar;
  Engine::Ref<Engine::Label> progressLabel;
  void SetVaule(float progress, std::string_view text);
  void Describe(Engine::Fields& fields) override;
};

class IconProgressComponent : public ProgressComponent {
 public:
  Engine::Ref<Engine::SpriteWidget> progressIcon;
  void SetVaule(std::string_view iconName, float progress, std::string_view text);
  void Describe(Engine::Fields& fields) override;
};

// For a bar whose text changes in every frame.
class ProgressWithSBLabelComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::ProgressBar> progressBar;
  Engine::Ref<UIStringBuilderNoWrapLabel> progressLabel;
  void SetVaule(float progress, std::string_view text);
  void Describe(Engine::Fields& fields) override;
};

// What such a line shows.
struct PropertyData {
  std::string name, value;
};
struct IconPropertyData {
  std::string icon, name, value;
  int32_t level = 0;
};

}  // namespace HotFix_Project
