// Short messages over every screen, from anywhere in the client:
//
//   NoticeUtils::Tell("publicNotice28", count, name);
//   NoticeUtils::Refuse("金币不足");
//
// This is what raises them, and what holds them back until they may show. NoticePanel.h draws them.
#pragma once

#include <any>
#include <deque>
#include <string>

#include "Code/Framework/core/ModuleEvent.h"
#include "Code/Framework/texts/Localization.h"

namespace HotFix_Project {

enum class NoticeTypeEnum : int32_t {
  NONE_NOTICE,
  SIMPLE_NOTICE,
  ICON_NOTICE,      // data: the name of a sprite, as std::string
  CONFIREM_NOTICE,  // an alert, which has to be answered
  ITEM_NOTICE,
  TRAIN_NOTICE,     // data: const MetaSoldier*
  BUILDING_NOTICE,  // data: const MetaBuilding*
  ARMY_NOTICE,      // data: const MetaHero*
  ERROR_NOTICE,
  SCROLLING_NOTICE  // runs across the screen once, one after the other
};

struct ME_ShowNotice : ModuleEvent {
  std::string title;  // of an alert
  std::string content;
  int32_t scrollTime = 0;  // seconds that a scrolling text takes
  NoticeTypeEnum noticeType = NoticeTypeEnum::NONE_NOTICE;
  std::any data;
  bool errorNotice = false;      // whatever its kind, it shows as an error
  bool is3DUITopNotice = false;  // over models that the interface shows, too
};

struct NoticeUtils {
  // A text by its key, with its places filled. What is refused looks and sounds like an error.
  template <class... Arguments>
  static void Tell(std::string_view key, const Arguments&... arguments) {
    ShowSimpleNotice(LocalizationManager::GetContent(key, arguments...));
  }
  template <class... Arguments>
  static void Refuse(std::string_view key, const Arguments&... arguments) {
    ShowErrorNotice(LocalizationManager::GetContent(key, arguments...));
  }
  static void ShowSimpleNotice(std::string content);
  static void ShowErrorNotice(std::string content);
  static void ShowScrollingNotice(std::string content, int32_t seconds);
};

class NoticeGameData {
 public:
  bool ShowNotice = false;    // from the login screen on
  bool BlockNotice = false;   // they wait for ShowBlockNotice
  bool IgnoreNotice = false;  // they are lost
  bool ShowScroll = false;    // a text runs across the screen

  // Whether it may show now. If not, it waits, unless notices are ignored.
  bool CanShowNotice(const ME_ShowNotice& notice);
  bool CanShowScroll(const ME_ShowNotice& notice);
  void ShowBlockNotice();
  void ShowBlockScroll();  // the next one
  bool HasScroll() const { return !_srollQueue.empty(); }
  void Dispose() { *this = {}; }

 private:
  std::deque<ME_ShowNotice> _noticeQueue, _srollQueue;  // oldest first
};

NoticeGameData& TheNoticeData();

}  // namespace HotFix_Project
