// What one entry of a popup menu is: data that a menu makes anew for each show, and how its window comes in.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/scene/Object.h"
#include "engine/scene/Tween.h"

namespace HotFix_Project {

class BasePopupMenuItemFactory;

// Where a window comes from and where it stands: its place, its size, or both. Targets are set by the window
// that plays it.
class PopupMenuItemAnimation : public std::enable_shared_from_this<PopupMenuItemAnimation> {
 public:
  using Done = std::function<void(PopupMenuItemAnimation&)>;
  struct State {
    std::optional<Engine::Vector3> position, scale;
  };

  Engine::Ref<Engine::Object> Target;
  float Speed;  // 1 / its length in seconds

  PopupMenuItemAnimation(State start, State end, float speed) : Speed(speed), start(start), end(end) {}

  // False, and nothing happens, without a target.
  bool PlayShowAnim(float delay = 0, Done action = nullptr) { return Play(end, delay, std::move(action)); }
  bool PlayHideAnim(float delay = 0, Done action = nullptr) { return Play(start, delay, std::move(action)); }
  void ResetAnimStartInfo() { Reset(start); }
  void ResetAnimEndInfo() { Reset(end); }

 private:
  bool Play(const State& to, float delay, Done action);
  void Reset(const State& to);
  State start, end;
  Engine::Tween move, scaling;  // the last ones
};

using PopupMenuItemAnimationPtr = std::shared_ptr<PopupMenuItemAnimation>;

PopupMenuItemAnimationPtr PopupMenuPosAnim(Engine::Vector3 startPos, Engine::Vector3 endPos, float speed);
PopupMenuItemAnimationPtr PopupMenuScaleAnim(float speed,
                                             Engine::Vector3 startScale = Engine::Vector3(0.01f));
PopupMenuItemAnimationPtr PopupMenuPosAndScaleAnim(Engine::Vector3 startPos, Engine::Vector3 endPos,
                                                   float speed);

// What was tapped.
class IPopupMenuData {
 public:
  virtual ~IPopupMenuData() = default;
  virtual int32_t MenuType() const = 0;  // the menu that opens for it
};

class BaseMapPopupMenuItemData {
 public:
  std::string ItemId;  // in the table of PopupMenuAsset
  bool Interactive = false;
  int32_t ItemPriority = 0;
  Engine::Vector3 ItemPos{0};  // from the tapped thing
  std::vector<PopupMenuItemAnimationPtr> ItemAnims;

  virtual ~BaseMapPopupMenuItemData() = default;
  virtual int32_t ItemType() const = 0;  // windows of one type are shared by all menus
  virtual const BasePopupMenuItemFactory& ItemFactory() const = 0;
};

using PopupMenuDataPtr = std::shared_ptr<IPopupMenuData>;
using PopupMenuItemDataPtr = std::shared_ptr<BaseMapPopupMenuItemData>;
using PopupMenuItemDataList = std::vector<PopupMenuItemDataPtr>;

// The highest priority first; equal ones keep their order.
void SortByPriority(PopupMenuItemDataList& list);

}  // namespace HotFix_Project
