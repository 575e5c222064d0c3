/*
 * Turns the player's stored record into the chapter and step at hand, and writes it back as JSON
 * for the server. Init has to run before the step numbers are used. SetIsGuideDone notes the end
 * here first and then sends it, while IsGuideDone goes on reading the player's state. The counts
 * take another path: they live in GamePrefs on the device.
 */
#include "features/guide/GuideGameData.h"

#include <stdexcept>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "config/StoryTables.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "model/StateValue.h"
#include "schema/messages/player.h"
#include "schema/records.h"

namespace HotFix_Project {

using Game::Meta::MetaStoryDialogue;
using Game::Protocols::MPlayerData;

namespace {

std::string StoredRecord() { return StateValue(&MPlayerData::guideInfo); }
int64_t PlayerId() { return StateValue(&MPlayerData::id); }

// An equal count returns early, so setting the same value again costs no save.
void Store(const std::string& key, int32_t count) {
  if (GamePrefs::GetInt(key) == count) return;
  GamePrefs::SetInt(key, count);
  GamePrefs::Save();
}

}  // namespace

// The id in front keeps the counts of two players on one device apart: player 42 gets
// 42_GUIDE_COLLECT_COUNT. The key is built anew on each call, because the id comes from the
// player's state.
std::string GuideConst::GUIDE_SAVE_KEY_COLLECT_COUNT() {
  return Engine::ToText(PlayerId()) + "_GUIDE_COLLECT_COUNT";
}
std::string GuideConst::GUIDE_SAVE_KEY_TRAIN_COUNT() {
  return Engine::ToText(PlayerId()) + "_GUIDE_TRAIN_COUNT";
}

void GuideGameData::Init() {
  // Another player must not inherit the end that was seen. For the same player it survives a
  // second Init, which the sending below relies on.
  if (std::exchange(playerId, PlayerId()) != PlayerId()) hasSeenEnd = false;
  _jsonData = GuideUtils::GetGuideJsonStruct(StoredRecord());
  UpdateGuideInfo(_jsonData.ChapterId, _jsonData.GuideIndex);
  // The link may have been lost when the player came to the end: the server hears of it now.
  if (hasSeenEnd && !_jsonData.isGuideDone) SetIsGuideDone(true);
}

bool GuideGameData::IsGuideDone() const { return GuideUtils::GetGuideJsonStruct(StoredRecord()).isGuideDone; }
void GuideGameData::SetIsGuideDone(bool isDone) {
  // Set before the send, so the end counts as seen even when there is no link.
  _jsonData.isGuideDone = hasSeenEnd = isDone;
  GuideUtils::SyncGuideInfo2Server(_jsonData);
}
bool GuideGameData::IsNewPlayer() const { return StoredRecord().empty(); }

void GuideGameData::UpdateGuideInfo(int32_t chapterId, int32_t indexId) {
  GuideChapterId = chapterId;
  GuideIndexId = indexId;
}

int32_t GuideGameData::CollectCount() const {
  return GamePrefs::GetInt(GuideConst::GUIDE_SAVE_KEY_COLLECT_COUNT());
}
void GuideGameData::SetCollectCount(int32_t count) {
  Store(GuideConst::GUIDE_SAVE_KEY_COLLECT_COUNT(), count);
}
int32_t GuideGameData::OccupyLandCount() const {
  return GamePrefs::GetInt(GuideConst::GUIDE_OCCUPY_LAND_COUNT);
}
void GuideGameData::SetOccupyLandCount(int32_t count) { Store(GuideConst::GUIDE_OCCUPY_LAND_COUNT, count); }

// A group without lines gives an empty list, on which a talk step ends at once.
std::vector<const MetaStoryDialogue*> GuideGameData::GetDiaLogByGroupId(int32_t groupID) {
  std::vector<const MetaStoryDialogue*> lines;
  for (const MetaStoryDialogue& line : MetaStoryDialogue::GetAll())
    if (line.groupID == groupID) lines.push_back(&line);
  return lines;
}

PlayerGuideJsonData GuideUtils::GetGuideJsonStruct(std::string_view jsonStr) {
  if (jsonStr.empty()) return {};
  // A record that can't be parsed is logged and then treated like an empty one: chapter 0, step 0,
  // not done.
  try {
    const auto json = Engine::Json::Parse(jsonStr);
    return {.ChapterId = json["ChapterId"].AsInt(),
            .GuideIndex = json["GuideIndex"].AsInt(),
            .isGuideDone = json["isGuideDone"].AsBool()};
  } catch (const std::runtime_error& error) {
    Debug::LogError("The guide's record can't be read: {0}", error.what());
    return {};
  }
}

bool GuideUtils::SyncGuideInfo2Server(const PlayerGuideJsonData& data) {
  const auto json = Engine::Json::Object(
      {{"ChapterId", data.ChapterId}, {"GuideIndex", data.GuideIndex}, {"isGuideDone", data.isGuideDone}});
  return NetManager::Instance().Send(Game::Protocols::CgUpdateGuideInfo{.info = json.Write()});
}

}  // namespace HotFix_Project
