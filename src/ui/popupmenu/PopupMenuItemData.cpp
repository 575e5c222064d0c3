/*
 * Moves and scales menu items between a start and an end state, and orders entries by priority.
 * Play runs tweens towards a state, Reset jumps to it, and both leave alone what the state does
 * not set. The functions below them build the usual animations.
 */
#include "ui/popupmenu/PopupMenuItemData.h"

#include <algorithm>

namespace HotFix_Project {

using namespace Engine;

bool PopupMenuItemAnimation::Play(const State& to, float delay, Done action) {
  // Without a target nothing runs, and the action is not called either.
  if (!Target) return false;
  // Speed is a rate and must not be 0: 6 gives a sixth of a second, whatever the distance.
  float seconds = 1 / Speed;
  // A new run replaces the last one, so two tweens never pull the target to different places.
  move.Kill();
  scaling.Kill();
  if (to.position) move = MoveLocal(*Target, *to.position, seconds).SetDelay(delay);
  if (to.scale) scaling = ScaleTo(*Target, *to.scale, seconds).SetDelay(delay);
  if (!action) return true;
  // The menu may be gone by then, and this with it. The tween, which this holds, must not hold it.
  auto likeThis = std::make_shared<PopupMenuItemAnimation>(start, end, Speed);
  likeThis->Target = Target;
  (to.scale ? scaling : move).OnComplete([known = weak_from_this(), likeThis, action = std::move(action)] {
    // Gives the action this animation if it still lives, else the copy with the same states and
    // target.
    auto self = known.lock();
    action(self ? *self : *likeThis);
  });
  return true;
}

void PopupMenuItemAnimation::Reset(const State& to) {
  if (!Target) return;
  if (to.position) Target->SetLocalPosition(*to.position);
  if (to.scale) Target->SetLocalScale(*to.scale);
}

PopupMenuItemAnimationPtr PopupMenuPosAnim(Vector3 startPos, Vector3 endPos, float speed) {
  using State = PopupMenuItemAnimation::State;
  return std::make_shared<PopupMenuItemAnimation>(State{startPos, {}}, State{endPos, {}}, speed);
}
PopupMenuItemAnimationPtr PopupMenuScaleAnim(float speed, Vector3 startScale) {
  using State = PopupMenuItemAnimation::State;
  return std::make_shared<PopupMenuItemAnimation>(State{{}, startScale}, State{{}, Vector3(1)}, speed);
}
PopupMenuItemAnimationPtr PopupMenuPosAndScaleAnim(Vector3 startPos, Vector3 endPos, float speed) {
  using State = PopupMenuItemAnimation::State;
  return std::make_shared<PopupMenuItemAnimation>(State{startPos, Vector3(0.1f)}, State{endPos, Vector3(1)},
                                                  speed);
}

void SortByPriority(PopupMenuItemDataList& list) {
  // Highest first, equals in their old order: 0, 899, 900, 0 becomes 900, 899, 0, 0.
  std::ranges::stable_sort(list, std::greater(),
                           [](const PopupMenuItemDataPtr& data) { return data->ItemPriority; });
}

}  // namespace HotFix_Project
