// The older popup menus: the newer ones under their older names, with windows and a manager of their own. A
// screen brings the manager.
#pragma once

#include "ui/legacy/ScriptViews.h"
#include "ui/popupmenu/BasePopupMenu.h"
#include "ui/popupmenu/PopupMenuItemPool.h"

namespace Legacy {

using HotFix_Project::IPopupMenuData, HotFix_Project::PopupMenuDataPtr, HotFix_Project::PopupMenuItemDataList;
using IPopupMenuItemData = HotFix_Project::BaseMapPopupMenuItemData;
using IPopupMenuItemFactory = HotFix_Project::BasePopupMenuItemFactory;
using IPopupMenuItem = HotFix_Project::BasePopupMenuItemWindow;
using IPopupMenuItemPtr = HotFix_Project::PopupMenuItemWindowPtr;
using MenuAnimationCallback = HotFix_Project::PopupMenuItemAnimation::Done;

// Gives the newer animation its older names. The references alias the base's fields, so setting
// speed here sets Speed there.
class IPopupMenuItemAnimation : public HotFix_Project::PopupMenuItemAnimation {
 public:
  using PopupMenuItemAnimation::PopupMenuItemAnimation;
  Engine::Ref<Engine::Object>& target = Target;
  float& speed = Speed;

  // Forward is the base's showing and backward its hiding, so one animation object serves both
  // ways.
  bool PlayForward(float delay = 0, MenuAnimationCallback callback = {}) {
    return PlayShowAnim(delay, std::move(callback));
  }
  bool PlayBackward(float delay = 0, MenuAnimationCallback callback = {}) {
    return PlayHideAnim(delay, std::move(callback));
  }
  // Front is the state that showing starts from, and end the one it arrives at.
  void GoFront() { ResetAnimStartInfo(); }
  void GoEnd() { ResetAnimEndInfo(); }
};

// The data behind one item. Subclasses supply type and factory, which the base asks for through
// the final methods at the end.
class AbstractPopupMenuItemData : public IPopupMenuItemData {
 public:
  // These five are references into the base and hold nothing themselves, so code may use either
  // set of names.
  std::string& id = ItemId;
  bool& interactive = Interactive;
  Engine::Vector3& position = ItemPos;
  std::vector<HotFix_Project::PopupMenuItemAnimationPtr>& animations = ItemAnims;
  // The higher number comes first: with 5 here and 2 in the other, CompareTo gives 2 - 5 = -3.
  int32_t& priority = ItemPriority;

  explicit AbstractPopupMenuItemData(Engine::Vector3 defaultPosition = Engine::Vector3(0),
                                     std::vector<HotFix_Project::PopupMenuItemAnimationPtr> anims = {}) {
    // Written through the aliases, so the values land in the base's ItemPos and ItemAnims.
    position = defaultPosition;
    animations = std::move(anims);
  }
  // The references in a copy would still point into the original, and a change to the copy would
  // alter the original instead.
  AbstractPopupMenuItemData(const AbstractPopupMenuItemData&) = delete;
  // Below 0 when this one comes first.
  int32_t CompareTo(const IPopupMenuItemData& other) const { return other.ItemPriority - ItemPriority; }

  // Kinds of item that need different views must have different numbers, even when they belong to
  // different menus.
  virtual int32_t type() const = 0;                          // items of one type are shared by all menus
  virtual const IPopupMenuItemFactory& factory() const = 0;  // lives as long as the pool

 private:
  // Final, so that a subclass can answer only through type() and the two names can't disagree.
  int32_t ItemType() const final { return type(); }
  const IPopupMenuItemFactory& ItemFactory() const final { return factory(); }
};

// The view of one item. It plays the animations of its data by number, or one handed to it, which
// Take first aims at this item. Subclasses supply type() and may add to showing and hiding through
// OnShow and OnHide.
class AbstractPopupMenuItem : public ScriptView<IPopupMenuItem> {
 public:
  int32_t& index = ItemIndex;
  // Unlike its neighbours this is a value of its own, not an alias. SetInteractive writes it, and
  // writing it directly tells the base nothing.
  bool interactive = false;
  HotFix_Project::PopupMenuItemDataPtr& data = ItemData;
  // Replaced by each animation that Take accepts, so it names the last one handed in, even if that
  // was only set to a state.
  HotFix_Project::PopupMenuItemAnimationPtr& currentAnimation = ItemAnim;
  Engine::Event<IPopupMenuItem&>& onClick = OnClickItemAction;

  using ScriptView::ScriptView;
  virtual int32_t type() const = 0;
  Engine::BoxCollider* collider() const { return BoxCollider(); }
  // Null when the item has no collider, so callers must check. A view whose button is another
  // object overrides this.
  virtual Engine::Object* GetBtn() const { return collider() ? &collider()->object : nullptr; }
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual void OnFinishShow() {}

  // Of its data, by number, or any other.
  bool PlayForward(size_t number, float delay = 0, MenuAnimationCallback callback = {}) {
    return PlayShowAnim(number, delay, std::move(callback));
  }
  bool PlayBackward(size_t number, float delay = 0, MenuAnimationCallback callback = {}) {
    return PlayHideAnim(number, delay, std::move(callback));
  }
  void GoFront(size_t number) { ResetAnimStartInfo(number); }
  void GoEnd(size_t number) { ResetAnimEndInfo(number); }
  using AnimationPtr = std::shared_ptr<IPopupMenuItemAnimation>;
  // A null animation gives false and its callback is dropped uncalled, so nothing should wait for
  // the callback without looking at the result.
  bool PlayForward(const AnimationPtr& animation, float delay = 0, MenuAnimationCallback callback = {}) {
    return Take(animation) && animation->PlayForward(delay, std::move(callback));
  }
  bool PlayBackward(const AnimationPtr& animation, float delay = 0, MenuAnimationCallback callback = {}) {
    return Take(animation) && animation->PlayBackward(delay, std::move(callback));
  }
  // Take is needed even though nothing plays, because the state is applied to the animation's
  // target.
  void GoFront(const AnimationPtr& animation) {
    if (Take(animation)) animation->GoFront();
  }
  void GoEnd(const AnimationPtr& animation) {
    if (Take(animation)) animation->GoEnd();
  }

 protected:
  void ShowData() override {}  // the data is another one

 private:
  int32_t ItemType() const final { return type(); }
  // Only records the flag, without calling the base; a view that should look different when it is
  // off has to override this.
  void SetInteractive(bool isInteractive) override { interactive = isInteractive; }
  // The base's part runs first here and in OnHideItem, so OnShow and OnHide find that work already
  // done.
  void OnShowItem() override { IPopupMenuItem::OnShowItem(), OnShow(); }
  void OnHideItem() override { IPopupMenuItem::OnHideItem(), OnHide(); }
  bool Take(const AnimationPtr& animation);
};

// Makes item views around copies of one template. Subclasses only wrap the object in
// DoCreateMenuItem, and undo their own set-up in BeforeDestroyMenuItem.
class AbstractPopupMenuItemFactory : public IPopupMenuItemFactory {
 public:
  explicit AbstractPopupMenuItemFactory(std::string templatePath)
      : BasePopupMenuItemFactory(std::move(templatePath)) {}
  IPopupMenuItemPtr CreateMenuItem() const { return CreateItem(); }
  // DestroyItem is virtual, so the hook for destroying runs on this path as well as on calls
  // through the base.
  void DestroyMenuItem(IPopupMenuItem& item) const { DestroyItem(item); }

 protected:
  virtual IPopupMenuItemPtr DoCreateMenuItem(Engine::Object* sceneObject) const = 0;
  virtual void BeforeDestroyMenuItem(IPopupMenuItem&) const {}

 private:
  IPopupMenuItemPtr MakeWindow(Engine::Object& object) const override { return DoCreateMenuItem(&object); }
  void DestroyItem(IPopupMenuItem& item) const override {
    // The hook comes first, while the item is still whole; after the base's call its object can't
    // be relied on.
    BeforeDestroyMenuItem(item);
    BasePopupMenuItemFactory::DestroyItem(item);
  }
};

// Decides which items a menu shows. ShouldShowItem is what the base's check returns, while
// GetNotice supplies only a text and hides nothing.
class IPopupMenuItemFilter : public HotFix_Project::IPopupMenuItemShowFilter {
 public:
  virtual bool ShouldShowItem(const IPopupMenuData& menuData, const IPopupMenuItemData& data) const = 0;
  // Why it can't be executed.
  virtual std::string GetNotice(const IPopupMenuData& menuData, const IPopupMenuItemData& data) const = 0;

 private:
  bool CanShowMenuItem(const IPopupMenuData& menuData, const IPopupMenuItemData& data) const final {
    return ShouldShowItem(menuData, data);
  }
};

// Apart from that of the map's menus, which have other items of the same types.
class PopupMenuItemPoolManager : public HotFix_Project::Singleton<PopupMenuItemPoolManager>,
                                 public HotFix_Project::PopupMenuItemPools {
 public:
  // The older spelling of the singleton's Instance; both give the same pools.
  static PopupMenuItemPoolManager& instance() { return Instance(); }
  void SetPoolAnchor(Engine::Object* transform) { UpdatePoolTran(transform); }
  IPopupMenuItemPtr Spawn(const HotFix_Project::PopupMenuItemDataPtr& data) { return GetMenuItem(data); }
  void Recycle(const IPopupMenuItemPtr& item) { RecycleItem(item); }
  // Empties the pools, but the singleton itself can still be used by its older names.
  void Dispose() override { Clear(); }
};

// A menu of the older kind. The base drives each step and calls the private final methods, which
// pass it on to the protected ones that subclasses fill in. Items come from the pools that all
// these menus share.
class AbstractPopupMenu : public HotFix_Project::BasePopupMenu {
 public:
  explicit AbstractPopupMenu(const IPopupMenuItemFilter* filter = nullptr) : BasePopupMenu(filter) {}
  virtual int32_t menuType() const = 0;
  // Can be called while the menu is open: the items shown so far are hidden first.
  void Show(const PopupMenuDataPtr& menuData, Engine::Object& menuRoot);
  // Hides this menu's items without telling the manager. Close is the way that goes through the
  // manager.
  void Hide() { HidePopupMenuItem(); }
  // Counts only items whose object exists and is active in the scene, so it can be less than the
  // length of the list.
  static int32_t GetActiveMenuItemViewCount(const ItemList& itemList);

 protected:
  // Supplies the items for this menu data; the base asks for them through
  // GetPopupMenuItemDataList.
  virtual PopupMenuItemDataList GetMenuItemDataList(IPopupMenuData& menuData) = 0;
  // True closes the menu.
  virtual bool OnMenuItemClick(int32_t index, IPopupMenuItem& item, const IPopupMenuItemData& itemData,
                               IPopupMenuData& menuData, bool canExecute) = 0;
  // These follow one another on each show.
  virtual void ArrangeItems(const ItemList&) {}
  // The list is the one ArrangeItems was given, so positions can be relied on from here on.
  virtual void BeforeShow(IPopupMenuData&, const ItemList&) {}
  virtual void OnShow(IPopupMenuData&, const ItemList&) {}
  virtual void OnHide(const ItemList&) {}

 private:
  int32_t MenuType() const final { return menuType(); }
  PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& menuData) final {
    return GetMenuItemDataList(menuData);
  }
  // Finds the view that holds the clicked data and returns what OnMenuItemClick decides. It
  // returns false, which keeps the menu open, when no item holds that data.
  bool OnClickItem(const IPopupMenuItemData& itemData, IPopupMenuData& menuData, bool canExecute) final;
  void ShowItemSort(const ItemList& list) final { ArrangeItems(list); }
  void OnItemShowBefore(IPopupMenuData& menuData, const ItemList& list) final { BeforeShow(menuData, list); }
  void OnShowItem(IPopupMenuData& menuData, const ItemList& list) final { OnShow(menuData, list); }
  void OnHideItem(const ItemList& list) final { OnHide(list); }
  // The same pools for every menu derived from this class, which is why the type numbers must
  // agree between them.
  HotFix_Project::PopupMenuItemPools& Pools() const final { return PopupMenuItemPoolManager::Instance(); }
  // Leaves the hiding to the manager if there is one, so that its own record of the open menu can
  // stay right.
  void Close() final;
};

// What a screen's manager must offer. It shares ownership of the menus registered with it, and
// shows one of them for the given data at an object.
class IPopupMenuManager {
 public:
  virtual ~IPopupMenuManager() = default;
  virtual bool active() const = 0;
  virtual bool visible() const = 0;
  virtual void RegistPopupMenuAgent(std::shared_ptr<AbstractPopupMenu> agent) = 0;
  virtual void ShowMenu(const PopupMenuDataPtr& menuData, Engine::Object& followTarget) = 0;
  // A menu that closes itself passes false; replacing the manager passes true.
  virtual void HideMenu(bool cleanup) = 0;
};

// The one that everybody uses, once someone has set it.
struct PopupMenuManager {
  // Null until SetImpl has been called, so callers must check.
  static IPopupMenuManager* instance();
  static void SetImpl(std::unique_ptr<IPopupMenuManager> impl);  // the one before hides its menu
};

}  // namespace Legacy

// How items come in and go: from the first state to the second, and back.
namespace Lullmoth::PopupMenu::Animation {

using Engine::Vector3, Legacy::IPopupMenuItemAnimation;

// Scales from startScale to full size. The shorter constructor starts at 0.01 in x and 1 in y and
// z, so only the width grows.
struct Expand : IPopupMenuItemAnimation {
  Expand(Vector3 /*center*/, Vector3 startScale, float speed)
      : IPopupMenuItemAnimation({{}, startScale}, {{}, Vector3(1)}, speed) {}
  Expand(Vector3 center, float speed) : Expand(center, {0.01f, 1, 1}, speed) {}
};
// The same growth in width, but from a tenth of it instead of a hundredth.
struct ExpandWidth : Expand {
  ExpandWidth(Vector3 center, float speed) : Expand(center, {0.1f, 1, 1}, speed) {}
};
// Moves and grows at once: at from the item has a hundredth of its size on each axis, and at to
// its full size.
struct ExpandTo : IPopupMenuItemAnimation {
  ExpandTo(Vector3 from, Vector3 to, float speed)
      : IPopupMenuItemAnimation({from, Vector3(0.01f)}, {to, Vector3(1)}, speed) {}
};
// The reverse in scale of ExpandTo: full size at from, a hundredth at to. Played backward, it
// grows on its way back to from.
struct ShrinkTo : IPopupMenuItemAnimation {
  ShrinkTo(Vector3 from, Vector3 to, float speed)
      : IPopupMenuItemAnimation({from, Vector3(1)}, {to, Vector3(0.01f)}, speed) {}
};
// Gives only the two positions and names no scale.
struct FlyingIn : IPopupMenuItemAnimation {
  FlyingIn(Vector3 from, Vector3 to, float speed) : IPopupMenuItemAnimation({from, {}}, {to, {}}, speed) {}
};

}  // namespace Lullmoth::PopupMenu::Animation
