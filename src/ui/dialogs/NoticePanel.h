// Draws notices above everything else. A new one drops in at the top, pushes the one before down and leaves
// after three seconds; there are never more than two. The panel is open for the life of the program.
#pragma once

#include <deque>

#include "ui/dialogs/NoticeGameData.h"
#include "ui/dialogs/NoticeWindows.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

class NoticeWindow : public PanelWindow<NoticeWindow> {
 public:
  // One to copy for each kind, and where the copies show.
  Engine::Ref<Engine::Object> SimpleNotice, IconNotice, ItemNotice, SoldierNotice, BuildingNotice, ArmyNotice,
      ErrorNotice, ScrollingNotice, UI2dNoticeObj, UI3dNoticeObj;

  static constexpr Engine::Binding bindings[] = {
      Engine::Bind<&NoticeWindow::SimpleNotice>("SimpleNotice"),
      Engine::Bind<&NoticeWindow::IconNotice>("IconNotice"),
      Engine::Bind<&NoticeWindow::ItemNotice>("ItemNotice"),
      Engine::Bind<&NoticeWindow::SoldierNotice>("SoldierNotice"),
      Engine::Bind<&NoticeWindow::BuildingNotice>("BuildingNotice"),
      Engine::Bind<&NoticeWindow::ArmyNotice>("ArmyNotice"),
      Engine::Bind<&NoticeWindow::ErrorNotice>("ErrorNotice"),
      Engine::Bind<&NoticeWindow::ScrollingNotice>("ScrollingNotice"),
      Engine::Bind<&NoticeWindow::UI2dNoticeObj>("UI2dNoticeObj"),
      Engine::Bind<&NoticeWindow::UI3dNoticeObj>("UI3dNoticeObj"),
  };
};

class NoticePanel : public UIPanel<PanelID::NoticePanel, NoticeWindow> {
 public:
  void ShowNoticeWindow(const ME_ShowNotice& notice);

 protected:
  bool UpdatePanelData() override;
  PanelShowModes GetPanelPopupShowMode() override { return {}; }

 private:
  using Notice = std::shared_ptr<BaseNoticePopupWindow>;
  void ShowScroll(const ME_ShowNotice& notice);
  void AddNoticeToQueue(const ME_ShowNotice& notice);
  void Place(BaseNoticePopupWindow& shown, const ME_ShowNotice& notice, float height);
  Notice GetFreeNoticeWindow(NoticeTypeEnum type);
  Notice CreateNoticeWindow(NoticeTypeEnum type);
  void RecycleNoticeWindow(const Notice& notice);
  void OnHideNoticeWindow(BaseNoticePopupWindow& notice);

  std::deque<Notice> _noticeWindowQueue;  // floating, oldest first
  Notice _scrollingNoticeWindow;          // kept once it was made
};

class NoticeProcessor : public UIProcessor<NoticePanel> {
 public:
  void OnRegister() override;
  ListeningTable ListenModuleEvents() override { return {{this, &NoticeProcessor::OnShowNotice}}; }

 private:
  void OnShowNotice(const ME_ShowNotice& notice);
};

class NoticeModule : public Module {
  ProcessorList ListProcessors() override { return New<NoticeProcessor>(); }
};

}  // namespace HotFix_Project
