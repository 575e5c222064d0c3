#include "config/StoryTables.h"

#include "config/Index.h"

namespace Game::Meta {

static constinit GroupIndex<MetaGuide> guides;

void MetaGuide::Init() { (*guides)[group].push_back(this); }
void MetaGuide::ClearIndexes() { guides->clear(); }
const std::vector<const MetaGuide*>* MetaGuide::GetGuideGroupById(int32_t groupId) {
  return Find(guides, groupId);
}

}  // namespace Game::Meta
