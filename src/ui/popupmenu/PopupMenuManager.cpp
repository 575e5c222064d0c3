/*
 * Opens one map menu at a time and finds a place for it on the screen. ShowPopupMenu looks up the
 * menu by the data's type, ties the shared root to the target and lets the menu set out its items;
 * then FindRoom weighs the possible places, and OpenScreen rejects those that other interface
 * covers. The offset found goes to the follow component of the root. While a menu is open, Watch
 * closes it through HidePopupMenu once the root or the target is gone.
 */
#include "ui/popupmenu/PopupMenuManager.h"

#include <algorithm>
#include <map>
#include <optional>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/panel/PanelManager.h"
#include "ui/popupmenu/PopupMenuAsset.h"
#include "ui/popupmenu/PopupMenuItemPool.h"
#include "ui/widgets/ScreenFrame.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct Area {
  Vector2 low, high;
  Area operator+(Vector2 way) const { return {low + way, high + way}; }
  // Areas that merely share an edge do not touch: 0 to 10 and 10 to 20 are apart.
  bool Touches(const Area& other) const {
    return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
  }
};

// The screens lie over the map's menus and would take their touches. Each place is looked at once, and only when somebody
// asks for it.
class OpenScreen {
 public:
  static constexpr float step = 60;

  OpenScreen(const UIRoot& screen, const Object& mapLayer, const UIRect* words)
      : screen(screen), mapLayer(mapLayer) {
    if (!words || !words->object.IsActiveInScene()) return;
    const Corners corners = words->WorldCorners();
    read = {Vector2(screen.object.PointToLocal(corners[0])), Vector2(screen.object.PointToLocal(corners[2]))};
  }

  bool IsFree(const Area& area) {
    if (read && area.Touches(*read)) return false;
    // The grid points are taken outward so that they enclose the area: with a step of 60, 50 to
    // 130 gives cells 0 to 3, which are the points 0, 60, 120 and 180.
    const Vector2Int from(glm::floor(area.low / step)), to(glm::ceil(area.high / step));
    for (Vector2Int cell = from; cell.x <= to.x; cell.x++)
      for (cell.y = from.y; cell.y <= to.y; cell.y++)
        if (!IsFree(cell)) return false;
    return true;
  }

 private:
  bool IsFree(Vector2Int cell) {
    const auto [known, isNew] = cells.try_emplace({cell.x, cell.y}, true);
    if (!isNew) return known->second;
    const Vector3 place = screen.object.PointToWorld(Vector3(Vector2(cell) * step, 0));
    const Pick pick = PickAt(Vector2(UIUtil::UICamera()->WorldToScreen(place)), [](const Object& part) {
      return !PanelManager::Instance().IsGoing(part);  // a menu may open as a screen's last word
    });
    return known->second = !pick.isInterface || !pick.object || pick.object->IsBelow(&mapLayer);
  }

  const UIRoot& screen;
  const Object& mapLayer;
  std::optional<Area> read;
  std::map<std::pair<int32_t, int32_t>, bool> cells;
};

// How far from its thing a menu stands, of which this is the area: above it, else where there is room and little that is
// wanted, but beside it, where its buttons are looked for. The map lies still below: the next thing is touched where it
// has been seen.
Vector2 FindRoom(const Object& root, const Area& menu, const std::vector<WantedPlace>& wanted,
                 const UIRect* words) {
  constexpr float gap = 84, size = 70;
  // As bad as to cover something. One of twice the area may stand twice as far away.
  const float farAway = 100 * root.LocalScale().x * root.LocalScale().y;
  const Vector2 middle = (menu.low + menu.high) / 2.0f;
  // Centred over the thing, with the lower edge 84 above it: a menu from (-100, -20) to (100, 180)
  // has its middle at (0, 80) and moves by (0, 104).
  const Vector2 above(-middle.x, gap - menu.low.y);
  const UIRoot* screen = UIUtil::Root();
  const Object* hud = root.Parent();
  const Object* mapLayer = hud ? hud->Parent() : nullptr;
  if (!screen || !mapLayer) return above;
  constexpr float edge = 12, resources = 96;  // which lie along the upper edge
  const Vector2 end = screen->Size() / 2.0f - edge, thing(screen->object.PointToLocal(root.Position()));
  // Corrects a way so that the menu stays on the screen. At a screen height of 1080, end.y is 528
  // and the upper limit is 528 - 84 = 444, which is 96 below the edge at 540.
  auto enter = [&](Vector2 way) {
    const Area there = menu + thing + way;
    return way + ConstrainRect(there.low, there.high, -end, end - Vector2(0, resources - edge));
  };

  std::vector<std::pair<Area, float>> things;
  for (const WantedPlace& one : wanted) {
    const Vector3 seen = UIUtil::GetScreenWorldPosition(one.place);
    const Vector2 place = Vector2(screen->object.PointToLocal(seen)) - thing;
    things.emplace_back(Area{place - size / 2, place + size / 2}, one.weight);
  }
  struct Choice {
    Vector2 way;
    float harm;
  };
  std::vector<Choice> choices;
  // Drops a place that would cover the thing itself, taken as a square reaching 70 to each side.
  // The distance runs from the thing to the nearest point of the menu: at scale 1, low (-100, 84)
  // and high (100, 284) leave (0, 84), which adds 84 / 100 = 0.84. Wanted places that are covered
  // then add their weights.
  auto consider = [&](Vector2 way, float harm) {
    way = enter(way);
    const Area there = menu + way;
    if (there.Touches({Vector2(-size), Vector2(size)})) return;
    harm += glm::length(glm::max(glm::max(there.low, -there.high), Vector2(0))) / farAway;
    for (const auto& [area, weight] : things)
      if (there.Touches(area)) harm += weight;
    choices.push_back({way, harm});
  };
  constexpr float habit = 0.1f;  // the nearest sides, in this order
  const Vector2 sides[] = {above, Vector2(above.x, -gap - menu.high.y), Vector2(gap - menu.low.x, -middle.y),
                           Vector2(-gap - menu.high.x, -middle.y)};
  // Above, below, right and left start with 0, 0.1, 0.2 and 0.3. Should above cover a wanted place
  // of weight 1, a clear place below at the same distance of 0.84 wins with 0.94 against 1.84.
  for (size_t i = 0; i < std::size(sides); i++) consider(sides[i], habit * static_cast<float>(i));
  // A grid of places for the menu's middle. They start with 1, so that they come up when the sides
  // are crowded or blocked.
  for (Vector2 place = -end; place.x < end.x; place.x += OpenScreen::step)
    for (place.y = -end.y; place.y < end.y; place.y += OpenScreen::step) consider(place - thing - middle, 1);
  // The picks on the screen come after the sorting and stop at the least harmful place that is
  // free. The stable order lets a side precede a grid place of equal harm.
  std::ranges::stable_sort(choices, {}, &Choice::harm);
  OpenScreen open(*screen, *mapLayer, words);
  const auto best = std::ranges::find_if(
      choices, [&](const Choice& choice) { return open.IsFree(menu + thing + choice.way); });
  return best == choices.end() ? enter(above) : best->way;
}

}  // namespace

bool PopupMenuManager::IsActive() const { return _rootObj && _rootObj->IsActive(); }
bool PopupMenuManager::IsVisible() const { return _followTarget && _followTarget->Visible(); }

bool PopupMenuManager::LiesBelow(const Corners& paper) const {
  if (!_showMenu || !IsActive()) return false;
  const Vector3 low = _rootObj->PointToWorld(_showMenu->Extent().Minimum());
  const Vector3 high = _rootObj->PointToWorld(_showMenu->Extent().Maximum());
  return Area{Vector2(low), Vector2(high)}.Touches({Vector2(paper[0]), Vector2(paper[2])});
}

void PopupMenuManager::RegisterPopupMenu(const MenuPtr& menu) {
  if (!_dic.Contains(menu->MenuType())) _dic.Add(menu->MenuType(), menu);
}

void PopupMenuManager::ShowPopupMenu(const PopupMenuDataPtr& menuData, Object& target,
                                     const std::vector<WantedPlace>& wanted) {
  if (!menuData) return;
  MenuPtr menu = _dic.Get(menuData->MenuType());
  if (!menu || _showMenu) HidePopupMenu(false);
  if (!menu || (!_rootObj && !LoadpopupMenuRootObj())) return;
  _showMenu = menu;
  // One that comes and goes below a dragged soldier is no answer.
  if (std::ranges::all_of(Input().Touches(), &Touch::IsOver)) GameSounds::Answer(AudioConst::COMMON_CLICK);
  _followTarget->target = &target;
  _followTarget->SetEnabled(true);
  // The root first goes to the target without an offset, because FindRoom reads its position as
  // that of the thing.
  _followTarget->offsetX = _followTarget->offsetY = 0;
  _followTarget->ForceUpdate();
  _rootObj->SetActive(true);
  menu->ShowPopupMenuItem(menuData, *_rootObj);
  // Read after ShowPopupMenuItem, so that it is the extent of this show. The scale is set before
  // FindRoom, which takes it from the root to judge distances.
  const Bounds& extent = menu->Extent();
  const float size = SizeToRead(Style::Current().sizes.hint, 2 * extent.extents.x);
  _rootObj->SetLocalScale(size);
  const Area area{Vector2(extent.Minimum()) * size, Vector2(extent.Maximum()) * size};
  const Vector2 offset = FindRoom(*_rootObj, area, wanted, words);
  _followTarget->offsetX = static_cast<int32_t>(offset.x);
  _followTarget->offsetY = static_cast<int32_t>(offset.y);
  _followTarget->ForceUpdate();
  // Added once for each opening: a menu that was open has been hidden above, which removed the
  // earlier Watch.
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

void PopupMenuManager::Refresh() {
  if (_showMenu) _showMenu->Refresh();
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
  // The menus go first, then the pooled windows, then the root; with _rootObj null the next show
  // loads it anew.
  for (auto& [type, menu] : _dic) menu->Dispose();
  _dic.Clear();
  PopupMenuItemPoolManager::Instance().Dispose();
  if (_rootObj) ResourcesManager::Unload(PopupMenuConst::POPUP_MENU_ROOT_PATH, _rootObj, true);
  _rootObj = nullptr;
}

}  // namespace HotFix_Project
