// One entry of a popup menu on the screen: a button or a card. Windows are made from a template by the
// factory of their kind, and lent to one menu after another by the pool (PopupMenuItemPool.h). A kind is a
// class:
//
//   struct CoordinateParts {
//     Ref<Label> label;
//   };
//   class CoordinateWindow : public WindowOf<CoordinateParts, BasePopupMenuItemWindow> {
//    public:
//     static constexpr const char* ASSET_PATH = "Res/Prefabs/UI/MapCore/PopupMenuItem/Coordinate.prefab";
//     int32_t ItemType() const override { return 5; }
//     void ShowData() override { label->SetText(ItemData->ItemId); }
//   };
//
// and its data gives PopupMenuItemFactory<CoordinateWindow>::Get() as its factory.
#pragma once

#include "engine/input/Picker.h"
#include "ui/panel/WindowOf.h"
#include "ui/popupmenu/PopupMenuItemData.h"

namespace HotFix_Project {

class BasePopupMenuItemWindow : public BasePanelWindow {
 public:
  int32_t ItemIndex = 0;  // in the menu that shows it
  PopupMenuItemDataPtr ItemData;
  PopupMenuItemAnimationPtr ItemAnim;  // the last one
  Engine::Event<BasePopupMenuItemWindow&> OnClickItemAction;

  ~BasePopupMenuItemWindow() override { BasePopupMenuItemWindow::Dispose(); }
  virtual int32_t ItemType() const = 0;
  Engine::Object* ItemObj() const { return go; }
  virtual Engine::BoxCollider* BoxCollider() const { return go ? go->Get<Engine::BoxCollider>() : nullptr; }

  void SetItemData(PopupMenuItemDataPtr data);
  virtual void SetInteractive(bool) {}

  // While it is shown it hears taps.
  virtual void OnShowItem();
  virtual void OnHideItem();
  void Dispose() override;

  // Of its data, by number. False when there is no such animation.
  bool PlayShowAnim(size_t index, float delay = 0, PopupMenuItemAnimation::Done action = nullptr);
  bool PlayHideAnim(size_t index, float delay = 0, PopupMenuItemAnimation::Done action = nullptr);
  void ResetAnimStartInfo(size_t index);
  void ResetAnimEndInfo(size_t index);

 protected:
  virtual void ShowData() = 0;  // ItemData is another one; it may be none

 private:
  PopupMenuItemAnimation* Take(size_t index);
  void OnClick(Engine::Object&) { OnClickItemAction(*this); }
  Engine::Ref<Engine::Object> touched;
};

using PopupMenuItemWindowPtr = std::shared_ptr<BasePopupMenuItemWindow>;

class BasePopupMenuItemFactory {
 public:
  virtual ~BasePopupMenuItemFactory() = default;
  PopupMenuItemWindowPtr CreateItem() const;  // none, and an error line, without the template
  virtual void DestroyItem(BasePopupMenuItemWindow& item) const;

 protected:
  explicit BasePopupMenuItemFactory(std::string assetPath) : _assetPath(std::move(assetPath)) {}
  virtual PopupMenuItemWindowPtr MakeWindow(Engine::Object& object) const = 0;  // around a new copy

 private:
  std::string _assetPath;
};

template <class Window>
class PopupMenuItemFactory : public BasePopupMenuItemFactory {
 public:
  static const PopupMenuItemFactory& Get() {
    static const PopupMenuItemFactory factory;
    return factory;
  }

 private:
  PopupMenuItemFactory() : BasePopupMenuItemFactory(Window::ASSET_PATH) {}
  PopupMenuItemWindowPtr MakeWindow(Engine::Object& object) const override {
    auto window = std::make_shared<Window>();
    window->InitShow(&object);
    return window;
  }
};

}  // namespace HotFix_Project
