// What windows may have around them. Each handle serves one bit of PanelPopupShowMode, in this order:
//
//   ADD_MASK         nothing behind the window can be touched; a tap there leads back. Told bool: false
//                    ignores taps.
//   ADD_BLACK_MASK   the same, and it is dark behind the window; a drag there leads back as well
//   ADD_COMMON_BG    the whole screen gets a background. Told a CommonBgInfo.
//   HIDE_CAMERA      the map isn't drawn
//   AUTO_HIDE        the window goes by itself. Told float: seconds.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/kit/UIRect.h"
#include "engine/scene/Object.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

class BasePanelShowWindow;
struct PanelPopupEffectParameter;

class BasePanelPopupHandle {
 public:
  const int32_t PanelShowMode;

  explicit BasePanelPopupHandle(int32_t mode) : PanelShowMode(mode) {}
  virtual ~BasePanelPopupHandle() = default;

  using Parameter = PanelPopupEffectParameter;
  virtual void OnExecuteShowBefore(BasePanelShowWindow&, Parameter&) {}
  virtual void OnExecuteShowAfter(BasePanelShowWindow&, Parameter&) {}
  virtual void OnExecuteHideBefore(BasePanelShowWindow&, Parameter&) {}
  virtual void OnExecuteHideAfter(BasePanelShowWindow&, Parameter&) {}
  // The window's panel has something new to tell it.
  virtual void Update(BasePanelShowWindow&, Parameter&) {}
};

class AddMaskPanelHandle : public BasePanelPopupHandle, public Engine::Referable {
 public:
  AddMaskPanelHandle(int32_t mode, std::string path, const char* name, bool isDark)
      : BasePanelPopupHandle(mode), name(name), path(std::move(path)), isDark(isDark) {}

  void OnExecuteShowAfter(BasePanelShowWindow& window, Parameter& parameter) override;
  void OnExecuteHideAfter(BasePanelShowWindow& window, Parameter& parameter) override;

 protected:
  virtual bool Answers(const BasePanelShowWindow&) const { return true; }
  const char* const name;

 private:
  std::string path;
  bool isDark;  // a drag there leads back as well
};

class AutoHidePanelHandle : public BasePanelPopupHandle {
 public:
  explicit AutoHidePanelHandle(int32_t mode) : BasePanelPopupHandle(mode) {}
  void OnExecuteShowAfter(BasePanelShowWindow& window, Parameter& parameter) override;
  void OnExecuteHideAfter(BasePanelShowWindow& window, Parameter& parameter) override;

 private:
  std::unordered_map<int32_t, SteadyTimer> timers;  // by the window's id
};

std::vector<std::unique_ptr<BasePanelPopupHandle>> MakePanelPopupHandles();

// The picture behind a full screen, with its title.
struct CommonBgInfo {
  static constexpr const char* defaultPath = "UITexture/Common/CommonBg";
  std::string BgPath = defaultPath;    // empty: no picture
  std::optional<std::string> Title{};  // none: no place for one either
  bool HaveEffect = true;
};

}  // namespace HotFix_Project
