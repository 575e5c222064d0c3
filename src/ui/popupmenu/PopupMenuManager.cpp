#include "ui/popupmenu/PopupMenuManager.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"
#include "engine/input/TouchRouter.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Loop.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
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

// How far an area of the root has to move, so that all of it lies free.
Vector2 FindRoom(const Object& root, Vector2 low, Vector2 high) {
  const UIRoot* screen = UIUtil::Root();
  const Object* hud = root.Parent();
  const Object* mapLayer = hud ? hud->Parent() : nullptr;
  if (!screen || !mapLayer) return Vector2(0);
  constexpr float edge = 12, resources = 96;  // which lie along the upper edge
  const Vector2 end = screen->Size() / 2.0f - edge, place(screen->object.PointToLocal(root.Position()));
  auto enter = [&](Vector2 way) {
    return way +
           ConstrainRect(place + way + low, place + way + high, -end, end - Vector2(0, resources - edge));
  };
  auto fits = [&](Vector2 way) { return IsFree(*screen, *mapLayer, place + way + low, place + way + high); };
  const Vector2 least = enter(Vector2(0));
  if (fits(least)) return least;
  constexpr int32_t directions = 12;
  for (float far = 60; far < end.y; far += 60) {
    for (int32_t i = 0; i < directions; i++) {
      const float angle = glm::radians(360.0f * static_cast<float>(i) / directions);
      const Vector2 way = enter(least + far * Vector2(std::cos(angle), std::sin(angle)));
      if (fits(way)) return way;
    }
  }
  return least;
}

Vector2 PixelOf(const Object& root, Vector2 place) {
  return Vector2(UIUtil::UICamera()->WorldToScreen(root.PointToWorld(Vector3(place, 0))));
}

// A menu stands where it has come up while the map glides into place below it: its buttons are touched where they are
// seen.
class StandsStill : public Component {
 public:
  void At(Vector2 newPlace) {
    place = newPlace;
    targetBefore.reset();
  }
  void OnEnable() override { Loop().Add(Stage::Followers, {this, &StandsStill::Stand}); }  // after following
  void OnDisable() override {
    Loop().Remove(Stage::Followers, {this, &StandsStill::Stand});
    place.reset();
  }

 private:
  void Stand() {
    if (!place) return;
    UIFollowTarget& following = *object.Get<UIFollowTarget>();
    const Vector2 followed(object.LocalPosition());
    const Vector2 target = followed - Vector2(following.offsetX, following.offsetY);
    const bool isMoving = std::exchange(targetBefore, target) != target;
    if (!isMoving || Input().IsAnyHeld()) return place.reset();
    const Vector2 offset = *place - target;
    following.offsetX = static_cast<int32_t>(offset.x);
    following.offsetY = static_cast<int32_t>(offset.y);
    following.ForceUpdate();
  }

  std::optional<Vector2> place, targetBefore;
};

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
  // One that comes and goes below a dragged soldier is no answer.
  if (std::ranges::all_of(Input().Touches(), &Touch::IsOver)) GameSounds::Answer(AudioConst::COMMON_CLICK);
  _followTarget->target = &target;
  _followTarget->SetEnabled(true);
  _followTarget->offsetX = _followTarget->offsetY = 0;
  _followTarget->ForceUpdate();
  _rootObj->SetActive(true);
  menu->ShowPopupMenuItem(menuData, *_rootObj);
  StandBeside(menu->Extent());
  Loop().Add(Stage::LateUpdateList, {this, &PopupMenuManager::Watch});
  // A tap on the map will close it.
  TheTouchRouter().SceneMeansAnew();
  if (Input().Touches().empty())
    TheTouchRouter().SceneMeansAnew({0, 0, 1.0f * TheDevice().screenWidth, 1.0f * TheDevice().screenHeight});
  GameFrame::DispatchEvent(ME_ShowMapMenu());
}

// Over the middle of the thing, which stays in sight below it.
void PopupMenuManager::StandBeside(const Bounds& menu) {
  constexpr float gap = 84, thing = 70;
  const Vector2 low(menu.Minimum()), high(menu.Maximum());
  auto stand = [&](Vector2 offset) {
    _followTarget->offsetX = static_cast<int32_t>(offset.x);
    _followTarget->offsetY = static_cast<int32_t>(offset.y);
    _followTarget->ForceUpdate();
  };
  const Vector2 usual(-(low.x + high.x) / 2, gap - low.y);
  stand(usual);
  const Vector2 target = -usual;
  const Vector2 way = FindRoom(*_rootObj, glm::min(low, target - thing), glm::max(high, target + thing));
  if (way == Vector2(0)) return;
  const Vector2 place = Vector2(_rootObj->LocalPosition()) + way;
  const bool makesRoom = moveMap && moveMap(PixelOf(*_rootObj, target), PixelOf(*_rootObj, target + way));
  stand(usual + way);
  if (makesRoom) _rootObj->GetOrAdd<StandsStill>().At(place);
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
  if (!_rootObj || !_followTarget->target) LeaveByItself();
}

void PopupMenuManager::LeaveByItself() {
  if (!_rootObj || !_showMenu) return HidePopupMenu(false);
  const Vector2 low = PixelOf(*_rootObj, Vector2(_showMenu->Extent().Minimum()));
  const Vector2 high = PixelOf(*_rootObj, Vector2(_showMenu->Extent().Maximum()));
  HidePopupMenu(false);
  TheTouchRouter().SceneMeansAnew({low.x, low.y, high.x - low.x, high.y - low.y});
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
    TheTouchRouter().SceneMeansAnew(Rect());  // the map is itself again
  }
  if (!cleanUp) return;
  for (auto& [type, menu] : _dic) menu->Dispose();
  _dic.Clear();
  PopupMenuItemPoolManager::Instance().Dispose();
  if (_rootObj) ResourcesManager::Unload(PopupMenuConst::POPUP_MENU_ROOT_PATH, _rootObj, true);
  _rootObj = nullptr;
}

}  // namespace HotFix_Project
