// Layouts beside the kit's grid and table: along a line by shares of its length, and around a circle.
#pragma once

#include "engine/kit/Containers.h"

namespace HotFix_Project {

class UIPercentGrid : public Engine::WidgetContainer {
 public:
  enum class Direction : int32_t { Top, Bottom, Left, Right };

  Direction direction = Direction::Right;
  int32_t maxLength = 0;
  std::vector<float>
      percentList;  // each child's share of the length; children without one stay where they are

  UIPercentGrid() { hideInactive = false; }
  void ResetPosition(const std::vector<Engine::Object*>& list);
  void Describe(Engine::Fields& fields) override;

 protected:
  void LayOut(const std::vector<Engine::Object*>& children) override { ResetPosition(children); }
};

class UICircle : public Engine::WidgetContainer {
 public:
  enum class Arrangement : int32_t { Forward, Reverse };  // clockwise, counter-clockwise
  enum class StartPosition : int32_t { Right, Bottom, Left, Top };

  float radius = 200;
  Arrangement arrangement = Arrangement::Reverse;
  StartPosition startPosition = StartPosition::Right;
  bool startPosCorrection = false;        // half a step further
  bool lookAtCenter = true;               // children turn with their place
  Engine::Ref<Engine::Object> container;  // otherwise they are turned like this, or like the parent

  void ResetPosition(std::vector<Engine::Object*> list);
  void ReSetRotation();
  void Execute() { Reposition(); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void LayOut(const std::vector<Engine::Object*>& children) override { ResetPosition(children); }

 private:
  Engine::Quaternion Upright() const;
};

// Leaves its children where they are.
class UISector : public Engine::WidgetContainer {
 protected:
  void LayOut(const std::vector<Engine::Object*>&) override {}
};

// Lays the outer layout out again whenever the inner one has changed.
class UpdateParentGridOrTable : public Engine::Component {
 public:
  Engine::Ref<Engine::WidgetContainer> selfLayouter, parentLayouter;

  void OnSelfLayoutComplete();
  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;
};

}  // namespace HotFix_Project
