// Shows a soldier's model as it acts and looks. Its clips are named by both: "SE_attack". Those that look to
// the west are the ones to the east, mirrored. It stands on the object of the sprite, above or beside its
// animator.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// On the screen: north is up.
enum class Direction : int32_t { N, NW, W, SW, S, SE, E, NE };

class ActorAnimController : public Engine::Component {
 public:
  enum class State : int32_t { stand, move, swing, die, attack };
  using EventCallback = std::function<void(std::string_view text)>;

  Direction AnimDirection() const { return _direction; }
  void SetAnimDirection(Direction direction);
  State AnimState() const { return _state; }
  void SetAnimState(State state);
  const std::string& CurAnimName() const { return curAnimName; }
  Engine::Animator* Anim() const;  // or none

  void PlayAnim();
  void DelayPlay();  // at the end of the frame

  // The one who hears the clips' events.
  void RegisterAnimEventCallBack(EventCallback callback) { _animEventCallBack = std::move(callback); }
  void UnRegisterAnimEventCallBack() { _animEventCallBack = nullptr; }

  void OnCreate() override;
  void OnMessage(std::string_view function, std::string_view text) override;

 private:
  void RefreshAnimName();

  Direction _direction = Direction::N;
  State _state = State::stand;
  Engine::Ref<Engine::Animator> _animator;
  Engine::Vector3 sizeOrign{1}, sizeFlip{1};
  std::string curAnimName;
  EventCallback _animEventCallBack;
};

// Passes the end of a clip on to one listener.
class AnimEventController : public Engine::Component {
 public:
  std::function<void(std::string_view text)> animCallBack;
  void OnMessage(std::string_view function, std::string_view text) override;
};

// Starts looping clips anywhere in their loops, so that copies don't move in step.
class AnimatorRandomPlayer : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Animator>> anis;
  std::vector<std::string> stateNames;  // one for each; else what it plays already

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
};
