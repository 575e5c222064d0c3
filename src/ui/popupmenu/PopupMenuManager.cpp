#include "ui/popupmenu/PopupMenuManager.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/scene/Loop.h"
#include "ui/popupmenu/PopupMenuAsset.h"
#include "ui/popupmenu/PopupMenuItemPool.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

bool PopupMenuManager::IsActive() const { return _rootObj && _rootObj->IsActive(); }
bool PopupMenuManager::IsVisible() const { return _followTarget && _followTarget->Visible(); }

void PopupMenuManager::RegisterPopupMenu(const MenuPtr& menu) {
  if (!_dic.Contains(menu->MenuType())) _dic.Add(menu->MenuType(), menu);
}

void PopupMenuManager::ShowPopupMenu(const PopupMenuDataPtr& menuData, Object& target) {
  if (!menuData) return;
  MenuPtr menu = _dic.Get(menuData->MenuType());
  if (!menu || _showMenu) HidePopupMenu(false);
  if (!menu || (!_rootObj && !LoadpopupMenuRootObj())) return;
  _showMenu = menu;
  _followTarget->target = &target;
  _followTarget->SetEnabled(true);
  _followTarget->ForceUpdate();
  _rootObj->SetActive(true);
  menu->ShowPopupMenuItem(menuData, *_rootObj);
  Loop().Add(Stage::LateUpdateList, {this, &PopupMenuManager::Watch});
  GameFrame::DispatchEvent(ME_ShowMapMenu());
}

bool PopupMenuManager::LoadpopupMenuRootObj() {
  Object* parent = HUDRoot::Get().go;
  _rootObj = ResourcesManager::LoadSceneObject(PopupMenuConst::POPUP_MENU_ROOT_PATH, true);
  _followTarget = _rootObj ? _rootObj->Get<UIFollowTarget>() : nullptr;
  if (!_followTarget) return false;
  if (parent) AttachChild(*parent, *_rootObj);
  PopupMenuItemPoolManager::Instance().UpdatePoolTran(parent);
  _followTarget->gameCamera = UIUtil::MainCamera();
  _followTarget->uiCamera = UIUtil::UICamera();
  return true;
}

void PopupMenuManager::Watch() {
  if (!_rootObj || !_followTarget->target) HidePopupMenu(false);
}

void PopupMenuManager::HidePopupMenu(bool cleanUp) {
  if (_rootObj) {
    GameFrame::DispatchEvent(ME_CloseMapMenu());
    _rootObj->SetActive(false);
    _followTarget->SetEnabled(false);
  }
  // The root may have gone with its scene, and the windows with it.
  if (MenuPtr shown = std::exchange(_showMenu, nullptr)) {
    Loop().Remove(Stage::LateUpdateList, {this, &PopupMenuManager::Watch});
    shown->HidePopupMenuItem();
  }
  if (!cleanUp) return;
  for (auto& [type, menu] : _dic) menu->Dispose();
  _dic.Clear();
  PopupMenuItemPoolManager::Instance().Dispose();
  if (_rootObj) ResourcesManager::Unload(PopupMenuConst::POPUP_MENU_ROOT_PATH, _rootObj, true);
  _rootObj = nullptr;
}

}  // namespace HotFix_Project
