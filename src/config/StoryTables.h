// What the start loads ahead, and the steps and stories of the tutorial.
#pragma once

#include <vector>

#include "config/Table.h"
#include "schema/tables/story.h"

namespace Game::Meta {

struct MetaPreLoadRes : KeyedTable<MetaPreLoadRes, Columns::MetaPreLoadRes> {};
struct MetaLoadingTips : KeyedTable<MetaLoadingTips, Columns::MetaLoadingTips> {};

// A step of a guide.
struct MetaGuide : KeyedTable<MetaGuide, Columns::MetaGuide> {
  // The steps of a guide, in their order, or none.
  static const std::vector<const MetaGuide*>* GetGuideGroupById(int32_t groupId);

  static void ClearIndexes();

 private:
  void Init() override;
};

struct MetaStoryDialogue : KeyedTable<MetaStoryDialogue, Columns::MetaStoryDialogue> {};
struct MetaStoryDialogueRole : KeyedTable<MetaStoryDialogueRole, Columns::MetaStoryDialogueRole> {};
struct MetaTutorial : KeyedTable<MetaTutorial, Columns::MetaTutorial> {};
struct MetaPreview : KeyedTable<MetaPreview, Columns::MetaPreview> {};

}  // namespace Game::Meta
