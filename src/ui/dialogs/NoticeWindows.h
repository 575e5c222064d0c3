// The windows of notices, one class for all that float: kinds differ in how wide their text may be and in the
// picture beside it. The template of a kind names its "contentLabel" and "bg", and an "icon" with its
// "quality" if it has them.
#pragma once

#include <memory>

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Tween.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BasePanelShowWindow.h"
#include "ui/panel/SteadyTimer.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

struct NoticeParts {
  // One to copy for each kind, and where the copies show.
  Engine::Ref<Engine::Object> SimpleNotice, IconNotice, ItemNotice, SoldierNotice, BuildingNotice, ArmyNotice,
      ErrorNotice, ScrollingNotice, UI2dNoticeObj, UI3dNoticeObj, besideEnergy;
};

// What tells one kind from the others.
struct NoticeKind {
  NoticeTypeEnum type;
  const char* name;  // under which its windows are pooled
  Engine::Ref<Engine::Object> NoticeParts::* original;
  int32_t minimumWidth, maximumWidth;  // of the text; 0: as it comes

  static const NoticeKind* Find(NoticeTypeEnum type);  // none for what has no window
};

class BaseNoticePopupWindow : public BasePanelWindow {
 public:
  const NoticeKind& kind;
  Engine::Callback<BaseNoticePopupWindow&> HideWindowAction;
  bool isSlight = false;  // and no wider than its words

  explicit BaseNoticePopupWindow(const NoticeKind& kind) : kind(kind) {}
  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowText(const std::string& text);  // first: by it the window has its size
  Engine::Vector2 Size() const {
    return bg ? Engine::Vector2(bg->Width(), bg->Height()) : Engine::Vector2(0);
  }
  // Drops in where it stands, and leaves after its time.
  virtual void SetShowContent(const ME_ShowNotice& notice);
  float Height() const;                              // where it comes to rest
  void MoveDown(float distance);                     // or up, to make room; more than one push adds up
  void HideWindow();                                 // at once
  void Reset();                                      // stands still, and stays
  int32_t MoreHeight() const { return moreHeight; }  // than a single line takes

 protected:
  Engine::Ref<Engine::Label> contentLabel;
  Engine::Ref<Engine::SpriteWidget> bg, icon, quality;

 private:
  void ShowPicture(const std::any& data);
  void PlayEndAnim();

  Engine::Vector3 _originalPos{0};
  int32_t frameHeight = 0, frameTop = 0, frameBottom = 0, moreHeight = 0;
  float _moveEndPosY = 0;
  SteadyTimer _handle;
  Engine::Tween _startTweener, _endTweener, _moveTweener;
  UIAtlasSpriteWrapper picture{nullptr};
};

// Runs across a band, once.
class ScrollingNoticeWindow : public BaseNoticePopupWindow {
 public:
  using BaseNoticePopupWindow::BaseNoticePopupWindow;
  void InitShow(Engine::Object* object) override;
  void SetShowContent(const ME_ShowNotice& notice) override;

 private:
  void PlayEndAnim();

  Engine::Ref<Engine::Object> startPoint, endPoint;
  Engine::Tween _scrollHandle;
};

}  // namespace HotFix_Project
