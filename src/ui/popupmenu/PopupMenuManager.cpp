#include "ui/popupmenu/PopupMenuManager.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/input/Picker.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Loop.h"
#include "ui/popupmenu/PopupMenuAsset.h"
#include "ui/popupmenu/PopupMenuItemPool.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// The screens lie over the map's menus and would take their touches.
bool IsFree(const UIRoot& screen, const Object& mapLayer, Vector2 low, Vector2 high) {
  constexpr float step = 60;
  const Camera* camera = UIUtil::UICamera();
  for (float x = low.x; x < high.x + step; x += step) {
    for (float y = low.y; y < high.y + step; y += step) {
      Vector3 point(std::min(x, high.x), std::min(y, high.y), 0);
      Pick pick = PickAt(Vector2(camera->WorldToScreen(screen.object.PointToWorld(point))));
      if (pick.isInterface && pick.object && !pick.object->IsBelow(&mapLayer)) return false;
    }
  }
  return true;
}

// How far from its usual place a menu finds room: there, above the thing, or beside it.
Vector2 FindRoom(const Object& root, const Bounds& extent) {
  const UIRoot* screen = UIUtil::Root();
  const Object* hud = root.Parent();
  const Object* mapLayer = hud ? hud->Parent() : nullptr;
  if (!screen || !mapLayer) return Vector2(0);
  constexpr float edge = 12, gap = 80, farGap = 150, thing = 40, reach = 190;
  const Vector2 low(extent.Minimum()), high(extent.Maximum()), end = screen->Size() / 2.0f - edge;
  const Vector2 place(screen->object.PointToLocal(root.Position()));
  const float middle = -(low.y + high.y) / 2;
  auto enter = [&](Vector2 way) {
    return way + ConstrainRect(place + way + low, place + way + high, -end, end);
  };
  const Vector2 usual(0, std::max(0.0f, -reach - high.y));  // buttons alone come closer
  auto fits = [&](Vector2 way) {
    const Vector2 from = way + low, to = way + high;
    const bool hidesThing = from.x < thing && to.x > -thing && from.y < thing && to.y > -thing;
    return !hidesThing && IsFree(*screen, *mapLayer, place + from, place + to);
  };
  for (Vector2 way :
       {usual, Vector2(0, gap - low.y), Vector2(0, farGap - low.y), Vector2(gap - low.x, middle),
        Vector2(-gap - high.x, middle), usual - Vector2(low.x, 0), usual - Vector2(high.x, 0)})
    if (fits(enter(way))) return enter(way);
  // Between buttons at the edge: wherever there is room, as near as can be.
  constexpr int32_t directions = 12;
  for (float far = 60; far < end.y; far += 60) {
    for (int32_t i = 0; i < directions; i++) {
      const float angle = glm::radians(360.0f * static_cast<float>(i) / directions);
      const Vector2 way = enter(Vector2(0, middle) + far * Vector2(std::cos(angle), std::sin(angle)));
      if (fits(way)) return way;
    }
  }
  return enter(usual);
}

}  // namespace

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
  _followTarget->offsetX = _followTarget->offsetY = 0;
  _followTarget->ForceUpdate();
  _rootObj->SetActive(true);
  menu->ShowPopupMenuItem(menuData, *_rootObj);
  const Vector2 room = FindRoom(*_rootObj, menu->Extent());
  _followTarget->offsetX = static_cast<int32_t>(room.x);
  _followTarget->offsetY = static_cast<int32_t>(room.y);
  _followTarget->ForceUpdate();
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
