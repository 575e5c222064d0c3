/*
 * Groups the guide steps while the table loads: each row's Init appends it under its group, which
 * keeps the file's order.
 */
#include "config/StoryTables.h"

#include "config/Index.h"

namespace Game::Meta {

namespace {
constinit GroupIndex<MetaGuide> guides;
}  // namespace

void MetaGuide::Init() { (*guides)[group].push_back(this); }
void MetaGuide::ClearIndexes() { guides->clear(); }
const std::vector<const MetaGuide*>* MetaGuide::GetGuideGroupById(int32_t groupId) {
  return Find(guides, groupId);
}

}  // namespace Game::Meta
