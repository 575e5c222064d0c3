/*
 * Joins the data of a popup menu entry, its scene object and its taps. The factory loads a copy of
 * the template and puts a window around it; SetItemData then fills it, OnShowItem starts to listen
 * and OnHideItem stops. The animation calls go through Take, which picks one from the data and
 * points it at this window.
 */
#include "ui/popupmenu/PopupMenuItemWindow.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"

namespace HotFix_Project {

using namespace Engine;

void BasePopupMenuItemWindow::SetItemData(PopupMenuItemDataPtr data) {
  ItemData = std::move(data);
  ShowData();
}

// The object that got the handler is kept in touched, so a second call adds nothing, and
// OnHideItem removes it from that same object, whatever BoxCollider returns by then.
void BasePopupMenuItemWindow::OnShowItem() {
  Engine::BoxCollider* collider = BoxCollider();
  if (!collider || touched) return;
  touched = &collider->object;
  TouchEvents::Of(*touched).Click.Add({this, &BasePopupMenuItemWindow::OnClick});
}

void BasePopupMenuItemWindow::OnHideItem() {
  if (touched) TouchEvents::Of(*touched).Click.Remove({this, &BasePopupMenuItemWindow::OnClick});
  touched = nullptr;
}

void BasePopupMenuItemWindow::Dispose() {
  BasePopupMenuItemWindow::OnHideItem();
  ItemData = nullptr;
  ItemAnim = nullptr;
  BasePanelWindow::Dispose();
}

// The animations belong to the data, so the target is set at each use. ItemAnim keeps the chosen
// one alive after ItemData is replaced.
PopupMenuItemAnimation* BasePopupMenuItemWindow::Take(size_t index) {
  if (!ItemData || index >= ItemData->ItemAnims.size() || !ItemData->ItemAnims[index]) return nullptr;
  ItemAnim = ItemData->ItemAnims[index];
  ItemAnim->Target = go;
  return ItemAnim.get();
}

bool BasePopupMenuItemWindow::PlayShowAnim(size_t index, float delay, PopupMenuItemAnimation::Done action) {
  PopupMenuItemAnimation* anim = Take(index);
  return anim && anim->PlayShowAnim(delay, std::move(action));
}
bool BasePopupMenuItemWindow::PlayHideAnim(size_t index, float delay, PopupMenuItemAnimation::Done action) {
  PopupMenuItemAnimation* anim = Take(index);
  return anim && anim->PlayHideAnim(delay, std::move(action));
}
void BasePopupMenuItemWindow::ResetAnimStartInfo(size_t index) {
  if (PopupMenuItemAnimation* anim = Take(index)) anim->ResetAnimStartInfo();
}
void BasePopupMenuItemWindow::ResetAnimEndInfo(size_t index) {
  if (PopupMenuItemAnimation* anim = Take(index)) anim->ResetAnimEndInfo();
}

PopupMenuItemWindowPtr BasePopupMenuItemFactory::CreateItem() const {
  Object* object = ResourcesManager::LoadSceneObject(_assetPath, true);
  if (!object) {
    Debug::LogError("The menu item {0} cannot be loaded", _assetPath);
    return nullptr;
  }
  return MakeWindow(*object);
}

void BasePopupMenuItemFactory::DestroyItem(BasePopupMenuItemWindow& item) const {
  // Read before Dispose, since Unload still needs the object afterwards.
  Object* object = item.ItemObj();
  item.Dispose();
  ResourcesManager::Unload(_assetPath, object, true);
}

}  // namespace HotFix_Project
