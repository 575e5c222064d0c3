// How far the player has come with the guide. The game server keeps the record, as JSON in the player's
// state; what he has done often enough is counted on the device.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "features/guide/GuideConst.h"

namespace Game::Meta {
struct MetaStoryDialogue;
}

namespace HotFix_Project {

struct PlayerGuideJsonData {
  int32_t ChapterId = 0, GuideIndex = 0;
  bool isGuideDone = false;
};

class GuideGameData {
 public:
  int32_t GuideChapterId = 0, GuideIndexId = 0;  // the step that runs, or is to run

  // The talk that is held, and the line that is said
  std::vector<const Game::Meta::MetaStoryDialogue*> DiaLogList;
  int32_t DiaIndex = 0;

  // Takes the chapter and step from the player's state, before the guide starts.
  void Init();
  // By the server's copy: what was sent counts once the server has changed the state.
  bool IsGuideDone() const;
  void SetIsGuideDone(bool isDone);
  // He has seen the end since the program started, whether the server knows it or not.
  bool HasSeenEnd() const { return hasSeenEnd; }
  bool IsNewPlayer() const;
  void UpdateGuideInfo(int32_t chapterId, int32_t indexId);

  int32_t CollectCount() const;
  void SetCollectCount(int32_t count);
  int32_t OccupyLandCount() const;
  void SetOccupyLandCount(int32_t count);

  // The lines of a talk, in their order.
  static std::vector<const Game::Meta::MetaStoryDialogue*> GetDiaLogByGroupId(int32_t groupID);

 private:
  int64_t playerId = 0;  // whose record this is
  PlayerGuideJsonData _jsonData;
  bool hasSeenEnd = false;
};

struct GuideUtils {
  // A new record for a text that is empty or none.
  static PlayerGuideJsonData GetGuideJsonStruct(std::string_view jsonStr);
  // False when there is no link to the server.
  static bool SyncGuideInfo2Server(const PlayerGuideJsonData& data);
  static void HideGuidePointer();
};

}  // namespace HotFix_Project
