// Gives the label on its object the text of a key, for what templates say themselves.
#pragma once

#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class LocalizedText : public Engine::Component {
 public:
  std::string key;

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
};

}  // namespace HotFix_Project
