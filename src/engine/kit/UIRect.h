// Where something of the interface stands and how visible it is: the base of widgets and draw panels. A side
// may be anchored to another thing, which it then follows. Alpha passes down to everything below.
//
// The kit's units are those of its root: 1080 from the bottom of the screen to its top, whatever the screen.
// Corners come as left bottom, left top, right top, right bottom.
#pragma once

#include <array>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

class Camera;
class DrawPanel;
class Stack;

using Corners = std::array<Vector3, 4>;

class UIRect : public Component {
 public:
  // Where one side stands: at a share of the target's width or height, and some units further right or up.
  struct Anchor {
    Ref<Object> target;
    float relative = 0;
    int32_t absolute = 0;
  };
  enum class AnchorUpdate : int32_t { WhenEnabled, EveryFrame };

  Anchor leftAnchor{{}, 0, 0}, bottomAnchor{{}, 0, 0}, rightAnchor{{}, 1, 0}, topAnchor{{}, 1, 0};
  AnchorUpdate updateAnchors = AnchorUpdate::EveryFrame;
  Event<> Anchored;  // it has followed them

  // All four sides to the same thing, so many units inwards from its left and bottom and, where negative,
  // from its right and top.
  void SetAnchor(Object* target, int32_t left = 0, int32_t bottom = 0, int32_t right = 0, int32_t top = 0);
  void ClearAnchors();
  // Follows its anchors now instead of in the layout to come.
  void UpdateAnchors();
  bool IsAnchored() const;
  virtual bool IsAnchoredHorizontally() const { return leftAnchor.target || rightAnchor.target; }
  virtual bool IsAnchoredVertically() const { return bottomAnchor.target || topAnchor.target; }

  virtual float Alpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  float FinalAlpha() const;  // with that of all above it

  virtual Corners LocalCorners() const = 0;
  Corners WorldCorners() const;

  // The rect of an object and all that it knows have a new parent: finds the panel that draws it now. The
  // layout does so by itself; call this when you need the panel before.
  virtual void ParentHasChanged() {}

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  // Takes a place given in the parent's space.
  virtual void SetPlace(float left, float bottom, float right, float top) = 0;
  virtual void FollowAnchors();

 private:
  friend class Layout;
  friend class Stack;
  void FollowInOrder();

  bool anchorsWaiting = true;  // they are to be followed once, whatever `updateAnchors` says
  int64_t followedIn = -1;     // the last round
  int32_t layoutIndex = -1;    // in the layout's list
  Stack* stack = nullptr;      // shares it out, on the same object
};

template <>
const FieldKind& FieldKindOf<UIRect::Anchor>();

}  // namespace Engine
