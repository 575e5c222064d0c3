/*
 * Raises notices as events and keeps those that have to wait, in one queue for floating and one
 * for scrolling ones. The handler of the event asks CanShowNotice or CanShowScroll first, and a
 * notice that has to wait is queued by that very question. Releasing a queue dispatches the event
 * again, so the notice is asked about once more.
 */
#include "ui/dialogs/NoticeGameData.h"

#include "Code/Framework/core/GameFrame.h"
#include "engine/base/Global.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<NoticeGameData> notices;
}

NoticeGameData& TheNoticeData() { return *notices; }

void NoticeUtils::ShowSimpleNotice(std::string content) {
  GameFrame::DispatchEvent(
      ME_ShowNotice{.content = std::move(content), .noticeType = NoticeTypeEnum::SIMPLE_NOTICE});
}

void NoticeUtils::ShowErrorNotice(std::string content) {
  GameSounds::Answer(AudioConst::REFUSED);
  GameFrame::DispatchEvent(ME_ShowNotice{
      .content = std::move(content), .noticeType = NoticeTypeEnum::ERROR_NOTICE, .errorNotice = true});
}

void NoticeUtils::ShowScrollingNotice(std::string content, int32_t seconds) {
  GameFrame::DispatchEvent(ME_ShowNotice{
      .content = std::move(content), .scrollTime = seconds, .noticeType = NoticeTypeEnum::SCROLLING_NOTICE});
}

bool NoticeGameData::CanShowNotice(const ME_ShowNotice& notice) {
  // Asked first, so that an ignored notice never reaches the queue.
  if (IgnoreNotice) return false;
  if (ShowNotice && !BlockNotice) return true;
  _noticeQueue.push_back(notice);
  return false;
}

bool NoticeGameData::CanShowScroll(const ME_ShowNotice& notice) {
  if (!ShowScroll) return true;
  _srollQueue.push_back(notice);
  return false;
}

void NoticeGameData::ShowBlockNotice() {
  // Has to be cleared before the dispatch, or the notices would queue again.
  BlockNotice = false;
  // One that may still not show comes back to the queue.
  for (const ME_ShowNotice& notice : std::exchange(_noticeQueue, {})) GameFrame::DispatchEvent(notice);
}

void NoticeGameData::ShowBlockScroll() {
  if (_srollQueue.empty()) return;
  // ShowScroll must be false by now, or the notice goes back to the end of the queue.
  ME_ShowNotice next = std::move(_srollQueue.front());
  _srollQueue.pop_front();
  GameFrame::DispatchEvent(next);
}

}  // namespace HotFix_Project
