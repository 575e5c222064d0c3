// How things look by their quality: 1 white, 2 green, 3 blue, 4 purple, 5 golden, 6 orange.
#pragma once

#include "engine/base/Math.h"

namespace Game::Meta {
struct MetaItem;
}

namespace HotFix_Project {

struct ItemLook {
  static const char* Frame(int32_t quality);            // a sprite of the interface's atlas
  static Engine::Color NameColor(int32_t quality);      // on parchment
  static const char* EquipmentEffect(int32_t quality);  // a template that plays behind it, or empty
  static bool IsEquipment(const Game::Meta::MetaItem& item);
};

}  // namespace HotFix_Project
