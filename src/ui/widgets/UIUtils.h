// What every screen needs now and then: places on the screen, in the world and on the interface; lists that
// spring to a row; copies of sprites; texts of map coordinates; labels that count down.
//
// The interface is designed on an area of its root's manual size, which lies in the middle of the screen and
// fills it one way. Its places run from the left bottom corner.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Event.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Object.h"
#include "schema/Tuple.h"

namespace Engine {
class Camera;
class Label;
class ScrollView;
class Toggle;
class UIRoot;
}  // namespace Engine

namespace HotFix_Project {

class UIFollowTarget;
class UIStringBuilderNoWrapLabel;

struct UIUtil {
  // The interface's own, and the one that shows the map. None before there are such.
  static Engine::UIRoot* Root();
  static Engine::Camera* UICamera();
  static Engine::Camera* MainCamera();

  // Places

  // Where the interface shows what stands at a place of the world: in its own world, or as its root counts.
  static Engine::Vector3 GetScreenWorldPosition(Engine::Vector3 worldPosition);
  static Engine::Vector3 GetUIRootPosition(Engine::Vector3 worldPosition);
  static Engine::Vector3 GetUIRootPositionOfSceneObject(const Engine::Object& object) {
    return GetUIRootPosition(object.Position());
  }
  // Of what belongs to the interface already.
  static Engine::Vector3 GetUIRootPositionWithUIWorldPos(Engine::Vector3 uiWorldPosition);
  static Engine::Vector3 GetUIRootPosition(const Engine::Object& object) {
    return GetUIRootPositionWithUIWorldPos(object.Position());
  }

  enum class Space : int32_t { World, Self };
  // The middle of an edge.
  static Engine::Vector3 GetUIWidgetTopPosition(const Engine::Widget& widget, Space space);
  static Engine::Vector3 GetUIWidgetBottomPosition(const Engine::Widget& widget, Space space);
  static bool IsPositionAtScreenTop(Engine::Vector3 uiWorldPosition);  // in the upper half

  // From pixels to the design's area and back.
  static Engine::Vector3 ScreenPositionToLocalUI(Engine::Vector2 screenPosition);
  static Engine::Vector3 LocalUIToScreenPosition(Engine::Vector2 position);
  // From the middle of the screen, in units of which the manual width fills it; never outside the screen.
  static Engine::Vector3 ScreenPositionToLocalCenterPivotUI(Engine::Vector2 screenPosition);
  static Engine::Vector3 GetRandomEndPos(Engine::Vector3 endPosition, float range);

  // Widgets

  static void IncreaseDepth(Engine::Widget& widget, int32_t depth, bool recursively);
  // With children that are to keep their places the object stays, else the picture does.
  static void SetPivot(Engine::Widget* widget, Engine::Pivot pivot, bool keepChildPosition = true);
  static void SetUIWidgetPivot(Engine::Widget* widget, Engine::Pivot pivot, bool keepChildPosition = true) {
    SetPivot(widget, pivot, keepChildPosition);
  }
  // The children stay where they are in the world.
  static void MoveParentTo(Engine::Object& parent, Engine::Vector3 position);
  // Its handlers hear of the value in any case.
  static void ForceToggle(Engine::Toggle& toggle, bool value);
  // The target looks like the source, one step in front of it.
  static Engine::SpriteWidget* CopySpriteInfo(const Engine::SpriteWidget* source,
                                              Engine::SpriteWidget* target,
                                              std::optional<Engine::Pivot> pivot = {});

  // Scroll views

  static void SpringInView(Engine::ScrollView& scrollView, const Engine::Object& target, Engine::Pivot pivot,
                           bool withinPanel, Engine::Callback<> onFinished);
  static void SpringInView(Engine::ScrollView& scrollView, const Engine::Object& target);
  // Turned and scaled as the first one is, but not moved.
  static Engine::Bounds GetTargetBounds(const Engine::Object& relativeTo, const Engine::Object& target);
  static Engine::Bounds GetScrollViewBounds(const Engine::ScrollView& scrollView);

  // Pictures

  static void UnloadTexture(Engine::TextureWidget* texture);
  // In the form in which the content has it: its colours and transparency apart, or a plain one, which stays
  // until UnloadTexture. What shows already is not loaded again.
  static void LoadETC1Info(Engine::TextureWidget* texture, const std::string& path);
  static void UnloadETC1Info(Engine::TextureWidget* texture);

  // Texts

  static std::string UILabelWithColor(std::string_view text, std::string_view color);
  static std::string UILabelAddUnderscore(std::string_view text);
  static std::string GetCoordinateString(int32_t x, int32_t y);
  static std::string GetCommaCoordinateString(int32_t x, int32_t y);
  static std::string GetSpaceCoordinateString(int32_t x, int32_t y);
  static std::string GetUILabelCoordinateString(int32_t x, int32_t y) {
    return UILabelAddUnderscore(GetCoordinateString(x, y));
  }
  static std::string GetUILabelCommaCoordinateString(int32_t x, int32_t y) {
    return UILabelAddUnderscore(GetCommaCoordinateString(x, y));
  }
  static std::string GetUILabelSpaceCoordinateString(int32_t x, int32_t y) {
    return UILabelAddUnderscore(GetSpaceCoordinateString(x, y));
  }
};

using UIUtils = UIUtil;

struct UIComponentUtils {
  using Condition = Game::Meta::Tuple3<int32_t, int32_t, int32_t>;  // its kind and two bounds

  // Despite its name: all conditions are met, so the widget is open.
  static bool IsWidgetLocked(const std::vector<Condition>& conditions);
  static bool UnLockCheck(const Condition& condition);
  // Tells the chapter and the step that the player has reached in the tutorial, which sets this.
  using Progress = std::function<Engine::Vector2Int()>;
  static void SetGuideProgress(Progress progress);

  // Lets a view follow an object of the map, as a child of the parent when there is one.
  static UIFollowTarget& AddFollowTargetComponent(Engine::Object& view, Engine::Object* anchor,
                                                  Engine::Object* parent);

  // Counts down to a time on the server. `last` is the caller's: what the label shows, in milliseconds, at
  // first -1 and in the end 0. The label changes once a second.
  static void UpdateShowRemainTime(int64_t endTime, int64_t& last, Engine::Label* label,
                                   TimeUtils::TimeStyle style, std::string_view prefix = "",
                                   std::string_view valueFormat = "");
  static bool UpdateShowRemainTimeText(int64_t remain, int64_t last, Engine::Label* label,
                                       TimeUtils::TimeStyle style, std::string_view prefix = "",
                                       std::string_view valueFormat = "");
  static void UpdateShowRemainTime(int64_t endTime, int64_t& last, UIStringBuilderNoWrapLabel* label,
                                   TimeUtils::TimeStyle style, std::string_view prefix = "");
};

}  // namespace HotFix_Project
