// A menu of lines beside a widget. A screen brings the view that shows the lines, and hears which one was
// chosen.
#pragma once

#include <any>
#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"

namespace Lullmoth {

class IMenuItem {
 public:
  virtual ~IMenuItem() = default;
  virtual std::string id() const = 0;
};
using MenuItems = std::vector<std::shared_ptr<IMenuItem>>;

class IMenuView {
 public:
  Engine::Event<IMenuItem&, const std::any& /*customData*/> onContextItemSelected;

  virtual ~IMenuView() = default;
  virtual Engine::Object* sceneObject() const = 0;
  virtual void SetData(MenuItems menuData, std::any customData) = 0;
  virtual void Show(Engine::Vector3 position, int32_t depth) = 0;
  virtual void Hide() = 0;
  virtual void Dispose() = 0;
};

class ContextMenu {
 public:
  using SetPositionDelegate = std::function<Engine::Vector3(Engine::Widget&)>;
  using Selected = Engine::Callback<IMenuItem&, const std::any&>;

  ~ContextMenu() { Hide(); }
  void Init(SetPositionDelegate setter, Selected contextItemSelectedCallback) {
    positionSetter = std::move(setter);
    onSelected = std::move(contextItemSelectedCallback);
  }
  // Just above the widget, in place of the menu before.
  void Show(std::shared_ptr<IMenuView> view, Engine::Widget* widget, MenuItems menuData, std::any customData);
  void Hide();
  void Dispose() { Hide(); }

 private:
  std::shared_ptr<IMenuView> menuView;
  SetPositionDelegate positionSetter;
  Selected onSelected;
};

}  // namespace Lullmoth
