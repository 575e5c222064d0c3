// Lets a person tap a label whose text names a place of the map. The text stays as it is, and may change at
// any time; UITextPosEventComponent underlines the place by itself.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ui/text/UITextPosEventComponent.h"

namespace HotFix_Project {

class CoordinateLabelEventGenerator : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> label;
  Engine::Event<Engine::Vector2Int> onCoordinateClick;

  using Place = UITextPosEventComponent::Place;
  static std::optional<Place> TryGetCoordinateFromString(std::string_view str) {
    return UITextPosEventComponent::GetShowInfo(str);
  }
  // The text with its place underlined, for whoever sets it.
  static std::string FormatCoordinateInString(std::string_view str) {
    return UITextPosEventComponent::FromatShowInfo(str);
  }

  void Describe(Engine::Fields& fields) override;
  void OnStart() override { ProcessLabel(); }
  void ProcessLabel();

 private:
  void OnCoordinateClick(Engine::Object&);
};

}  // namespace HotFix_Project
