// What the launcher shows, before and beside the game: each screen drives the window of its template.
#pragma once

#include "boot/LancherContext.h"
#include "boot/LancherUIManager.h"
#include "engine/scene/Object.h"

namespace HotFix {

class LancherBasePanel {
 public:
  bool isOpen = false;

  LancherBasePanel(LancherContext& context, EnumPreWindow panelType)
      : context(context), panelType(panelType) {}
  virtual ~LancherBasePanel() = default;

  virtual void Show();
  virtual void Hide();
  virtual void OnDestory();

 protected:
  // The component of the window that says what is where; none when its template has none.
  template <class T>
  T* Window() const {
    return container ? container->Get<T>() : nullptr;
  }

  LancherContext& context;
  const EnumPreWindow panelType;
  Engine::Ref<Engine::Object> container;
};

// The game's sign. It stands in the scene from the first moment, and goes as soon as something else shows.
class LancherLogoPanel : public LancherBasePanel {
 public:
  explicit LancherLogoPanel(LancherContext& context) : LancherBasePanel(context, EnumPreWindow::Logo) {}
  void Show() override;

 private:
  void OnPlayOver();
};

class LancherLoadingPanel : public LancherBasePanel {
 public:
  explicit LancherLoadingPanel(LancherContext& context) : LancherBasePanel(context, EnumPreWindow::Loading) {}
  void Show() override;
  void UpdateProgress(float progress, std::string_view text);
};

enum class LancherErrorType : int32_t { NetError, NetSlow };

class LancherNetErrorPanel : public LancherBasePanel {
 public:
  explicit LancherNetErrorPanel(LancherContext& context)
      : LancherBasePanel(context, EnumPreWindow::NetError) {}
  // After the first the program ends, after the second the launcher begins anew.
  void ShowWithType(LancherErrorType type);
  void Hide() override;

 private:
  void Restart();
};

class LancherUpdatePanel : public LancherBasePanel {
 public:
  explicit LancherUpdatePanel(LancherContext& context) : LancherBasePanel(context, EnumPreWindow::Update) {}
  void Show() override;
};

class LancherPhoneErrorPanel : public LancherBasePanel {
 public:
  explicit LancherPhoneErrorPanel(LancherContext& context)
      : LancherBasePanel(context, EnumPreWindow::PhoneType_Filter) {}
};

enum class LancherNoticeShowType : int32_t { ErrorNet, Notice, TryConnectServer };

class AnnouncementListItem;
struct AnnouncementContent;
struct LancherLoadData;

// News from before the login. The player's device remembers which ones were read.
class LancherNoticePanel : public LancherBasePanel {
 public:
  explicit LancherNoticePanel(LancherContext& context)
      : LancherBasePanel(context, EnumPreWindow::Before_game) {}
  void ShowType(LancherNoticeShowType type);
  void OnDestory() override;

 private:
  void ShowNotice();
  void ShowList(const LancherLoadData& answer);
  void Read(AnnouncementListItem& item);
  void Close();

  std::vector<Engine::Ref<AnnouncementListItem>> itemList;
  std::vector<std::string> passedNotice;  // ids
};

}  // namespace HotFix
