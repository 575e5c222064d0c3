// Finds a place of the map in its label's text, shows it underlined, and tells when the label is tapped.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

class UITextPosEventComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Label> text;
  Engine::Event<Engine::Vector2Int> OnClickAction;

  // "3 , 4", "X:12 Y:7" and "x12y7" are places; numbers that no map has are none.
  struct Place {
    Engine::Vector2Int coordinates;
    std::string match;  // as it is written
  };
  static std::optional<Place> GetShowInfo(std::string_view text);
  static std::string FromatShowInfo(std::string_view text);

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;

 private:
  void OnClickText(Engine::Object&);
};

}  // namespace HotFix_Project
