// Explain an item when the player taps it: what it is, what a piece of equipment does, what may lie in a
// treasure box. Each is opened by its id, with the item as open data: a const MetaItem*, or what stands below
// for equipment.
#pragma once

#include "Code/Framework/core/Module.h"

namespace Game::Meta {
struct MetaItem;
}

namespace HotFix_Project {

struct TipsEquipViewModel {
  const Game::Meta::MetaItem* itemMeta = nullptr;
  bool usePerfectShow = false;  // as the best of its kind, in gold
};

class TipsModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
