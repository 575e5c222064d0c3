#include "ui/dialogs/NoticeGameData.h"

#include "Code/Framework/core/GameFrame.h"
#include "features/GameData.h"

namespace HotFix_Project {

NoticeGameData& TheNoticeData() { return *GameData::Instance().NoticeData; }

void NoticeUtils::ShowSimpleNotice(std::string content) {
  ME_ShowNotice notice;
  notice.noticeType = NoticeTypeEnum::SIMPLE_NOTICE;
  notice.content = std::move(content);
  GameFrame::DispatchEvent(notice);
}

void NoticeUtils::ShowErrorNotice(std::string content) {
  ME_ShowNotice notice;
  notice.noticeType = NoticeTypeEnum::ERROR_NOTICE;
  notice.content = std::move(content);
  notice.errorNotice = true;
  GameFrame::DispatchEvent(notice);
}

void NoticeUtils::ShowScrollingNotice(std::string content, int32_t seconds) {
  ME_ShowNotice notice;
  notice.noticeType = NoticeTypeEnum::SCROLLING_NOTICE;
  notice.content = std::move(content);
  notice.scrollTime = seconds;
  GameFrame::DispatchEvent(notice);
}

bool NoticeGameData::CanShowNotice(const ME_ShowNotice& notice) {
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
  BlockNotice = false;
  // One that may still not show comes back to the queue.
  for (const ME_ShowNotice& notice : std::exchange(_noticeQueue, {})) GameFrame::DispatchEvent(notice);
}

void NoticeGameData::ShowBlockScroll() {
  if (_srollQueue.empty()) return;
  ME_ShowNotice next = std::move(_srollQueue.front());
  _srollQueue.pop_front();
  GameFrame::DispatchEvent(next);
}

}  // namespace HotFix_Project
