/*
 * Places a rect by tying its sides to other objects, and reads those ties from text. SetAnchor,
 * enabling and UpdateAnchors mark the anchors as waiting. FollowInOrder first brings the nearest
 * rect above and the targets up to date, then FollowAnchors works out the sides in the parent's
 * space and gives them to SetPlace. The round number in the shared layout keeps a rect from being
 * followed twice in one round.
 */
#include "engine/kit/UIRect.h"

#include "engine/base/Text.h"
#include "engine/kit/Layout.h"
#include "engine/kit/Stack.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

struct Sides {
  float left = 0, bottom = 0, right = 0, top = 0;
};

// The box around the target's corners as seen from `space`, so a turned target counts with its
// full extent. A target with neither a rect nor a root leaves all corners at zero and acts as a
// point at its origin.
Sides SidesOf(const Object& target, const Object* space) {
  Corners corners{};
  if (const UIRect* rect = target.Get<UIRect>()) {
    corners = rect->LocalCorners();
  } else if (const UIRoot* root = target.Get<UIRoot>()) {
    Vector2 half = root->Size() / 2.0f;
    corners = {Vector3(-half, 0), Vector3(-half.x, half.y, 0), Vector3(half, 0), Vector3(half.x, -half.y, 0)};
  }
  Matrix toSpace = SpaceToSpace(target, space);
  Sides sides{1e9f, 1e9f, -1e9f, -1e9f};
  for (const Vector3& corner : corners) {
    Vector3 place = TransformPoint(toSpace, corner);
    sides.left = std::min(sides.left, place.x);
    sides.bottom = std::min(sides.bottom, place.y);
    sides.right = std::max(sides.right, place.x);
    sides.top = std::max(sides.top, place.y);
  }
  return sides;
}

// "../Some Frame 1 -20": a path, which may hold blanks, then as many numbers as wanted, or none.
template <size_t count>
Object* ReadTarget(std::string_view text, const FieldSource& source, std::array<float, count>& numbers) {
  std::string_view path = Trim(text);
  std::string_view rest = path;
  // Numbers are taken from the end, since the path may hold blanks: "../Some Frame 1 -20" yields
  // -20, then 1, then the path. A name that itself ends in a number needs all the numbers after
  // it, as in "../Frame 7 0 5".
  for (size_t i = count; i-- > 0;) {
    size_t blank = rest.rfind(' ');
    std::optional<double> number = ParseDouble(blank == rest.npos ? "" : rest.substr(blank + 1));
    if (!number) {
      // No number at the very end means the whole text is the path, and the caller's numbers stay.
      // Once one was read, the others must be there too.
      if (i + 1 == count) break;
      throw std::runtime_error("\"" + std::string(text) + "\" is not a path and " + ToText(count) +
                               " numbers");
    }
    numbers[i] = static_cast<float>(*number);
    rest = Trim(rest.substr(0, blank));
    if (i == 0) path = rest;
  }
  Object* target = source.FindObject(path);
  if (!target) throw std::runtime_error("There is no object \"" + std::string(path) + "\"");
  return target;
}

// In turn: reading from text, copying for a clone, and visiting assets, of which an anchor holds
// none.
constexpr FieldKind anchorKind{
    [](const Field& field, std::string_view text, const FieldSource& source) {
      auto& anchor = *static_cast<UIRect::Anchor*>(field.value);
      // Empty text frees the side but keeps its share and offset.
      if (Trim(text).empty()) {
        anchor.target = nullptr;
        return;
      }
      std::array<float, 2> numbers{anchor.relative, static_cast<float>(anchor.absolute)};
      anchor.target = ReadTarget(text, source, numbers);
      anchor.relative = numbers[0];
      anchor.absolute = SaturateToInt32(numbers[1]);
    },
    [](const Field& to, const Field& from, const FieldMapping& mapping) {
      auto& source = *static_cast<const UIRect::Anchor*>(from.value);
      // The target goes through the mapping instead of being copied as a pointer; a free side
      // stays free.
      Object* target = source.target;
      *static_cast<UIRect::Anchor*>(to.value) = {
          static_cast<Object*>(target ? mapping.Copied(target) : nullptr), source.relative, source.absolute};
    },
    [](const Field&, void (*)(Asset*, void*), void*) {}};

// All four sides at once; cloning copies the sides themselves.
constexpr FieldKind allSidesKind{
    [](const Field& field, std::string_view text, const FieldSource& source) {
      // With a path alone the zeros stay, and the sides lie exactly on those of the target.
      std::array<float, 4> inwards{};
      Object* target = ReadTarget(text, source, inwards);
      static_cast<UIRect*>(field.value)
          ->SetAnchor(target, SaturateToInt32(inwards[0]), SaturateToInt32(inwards[1]),
                      SaturateToInt32(inwards[2]), SaturateToInt32(inwards[3]));
    },
    [](const Field&, const Field&, const FieldMapping&) {}, anchorKind.visitAssets};

}  // namespace

template <>
const FieldKind& FieldKindOf<UIRect::Anchor>() {
  return anchorKind;
}

// Offsets run to the right and up on all sides, so a margin is negative at the right and top: 20,
// 20, -20, -20 on a target from 0 to 200 gives 20 to 180.
void UIRect::SetAnchor(Object* target, int32_t left, int32_t bottom, int32_t right, int32_t top) {
  leftAnchor = {target, 0, left};
  bottomAnchor = {target, 0, bottom};
  rightAnchor = {target, 1, right};
  topAnchor = {target, 1, top};
  anchorsWaiting = true;
  InterfaceChanged();
}

// The rect stays where it is, as only the targets are dropped.
void UIRect::ClearAnchors() {
  for (Anchor* anchor : {&leftAnchor, &bottomAnchor, &rightAnchor, &topAnchor}) anchor->target = nullptr;
}

bool UIRect::IsAnchored() const {
  return leftAnchor.target || bottomAnchor.target || rightAnchor.target || topAnchor.target;
}

void UIRect::UpdateAnchors() {
  // A new round lets this rect and those it depends on be followed again, even if they had their
  // turn already.
  TheLayout().round++;
  anchorsWaiting = true;
  FollowInOrder();
}

void UIRect::FollowInOrder() {
  if (followedIn == TheLayout().round) return;
  // Noted before going on to others, so rects that follow each other end the recursion here
  // instead of running forever.
  followedIn = TheLayout().round;
  // What it stands on, and what it follows, go first.
  if (object.Parent())
    if (UIRect* above = object.Parent()->GetAbove<UIRect>()) above->FollowInOrder();
  if (IsAnchored() && (anchorsWaiting || updateAnchors == AnchorUpdate::EveryFrame)) {
    Object* last = nullptr;
    for (const Anchor* anchor : {&leftAnchor, &bottomAnchor, &rightAnchor, &topAnchor}) {
      Object* target = anchor->target;
      // Skips the same target in a row; a repeat that slips through returns at once because of the
      // round.
      if (!target || target == last) continue;
      last = target;
      if (UIRect* rect = target->Get<UIRect>()) rect->FollowInOrder();
    }
    // Cleared first, so a SetAnchor called from Anchored stays waiting for the next round.
    anchorsWaiting = false;
    FollowAnchors();
    Anchored();
  }
  // Comes after the rect has its place, and also for rects without anchors.
  if (stack) stack->Arrange();
}

void UIRect::FollowAnchors() {
  Object* last = nullptr;
  Sides target;
  // Gives one side's place, or `otherwise` when it is free. Neighbouring anchors with the same
  // target share one measurement.
  auto side = [&](const Anchor& anchor, float Sides::* from, float Sides::* to, float otherwise) {
    if (!anchor.target) return otherwise;
    if (anchor.target != last) {
      last = anchor.target;
      target = SidesOf(*last, object.Parent());
    }
    // Share 0.5 and offset -20 on a target from 0 to 200 give 80. Rounding keeps anchored sides on
    // whole units.
    return std::round(Mix(target.*from, target.*to, anchor.relative) + static_cast<float>(anchor.absolute));
  };
  Corners corners = LocalCorners();
  Vector3 position = object.LocalPosition();
  float width = corners[2].x - corners[0].x, height = corners[2].y - corners[0].y;
  // NAN marks a free side, since any ordinary number could be a real place.
  float left = side(leftAnchor, &Sides::left, &Sides::right, NAN);
  float right = side(rightAnchor, &Sides::left, &Sides::right, NAN);
  float bottom = side(bottomAnchor, &Sides::bottom, &Sides::top, NAN);
  float top = side(topAnchor, &Sides::bottom, &Sides::top, NAN);
  // A free side keeps the size, two free ones the place.
  if (std::isnan(left)) left = std::isnan(right) ? position.x + corners[0].x : right - width;
  // Left is settled by now, from the right side if need be: with only the right tied, at 300, and
  // a width of 100, left became 200. Height works the same way from the bottom.
  if (std::isnan(right)) right = left + width;
  if (std::isnan(bottom)) bottom = std::isnan(top) ? position.y + corners[0].y : top - height;
  if (std::isnan(top)) top = bottom + height;
  SetPlace(left, bottom, right, top);
}

float UIRect::FinalAlpha() const {
  float alpha = Alpha();
  // Objects without a rect are passed over and don't end the chain; 0.5 under 0.5 gives 0.25.
  for (const Object* place = object.Parent(); place; place = place->Parent())
    if (const UIRect* rect = place->Get<UIRect>()) alpha *= rect->Alpha();
  return alpha;
}

Corners UIRect::WorldCorners() const {
  Corners corners = LocalCorners();
  for (Vector3& corner : corners) corner = object.PointToWorld(corner);
  return corners;
}

void UIRect::Describe(Fields& fields) {
  // "../Frame 1 -20": the target, the share of it, and units to the right or up.
  fields("left", leftAnchor);
  fields("bottom", bottomAnchor);
  fields("right", rightAnchor);
  fields("top", topAnchor);
  // "../Frame 20 20 -20 -20", or "../Frame" alone.
  fields.all.push_back({"anchor", &allSidesKind, this, {}});
  fields("updateAnchors", updateAnchors, {"WhenEnabled", "EveryFrame"});
}

void UIRect::OnEnable() {
  TheLayout().Add(*this);
  // Anchors set to WhenEnabled are thus followed once after each enabling.
  anchorsWaiting = true;
}
void UIRect::OnDisable() { TheLayout().Remove(*this); }

}  // namespace Engine
