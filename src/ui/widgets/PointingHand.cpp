/*
 * Chooses the side from which a hand points at a part, and sizes the frame around it. PointAt puts
 * the object in the middle of the part and stores the half size in reach. Update then looks around
 * four times a second: it gathers words, touchable boxes and the screen in the object's own
 * coordinates, where that middle is the origin, and rates eight places for the hand. StandAt and
 * Frame apply the result, so the hand and the frame follow a new reach at the next look.
 */
#include "ui/widgets/PointingHand.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/input/TouchRouter.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Label.h"
#include "engine/kit/Tweener.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Vector2, Engine::Vector3;

namespace {

constexpr float handSize = 84, wayOfTapping = 22;

struct Area {
  Vector2 low, high;

  // What both have in common.
  float Shared(const Area& other) const {
    // A negative side means a gap. Each is cut to zero by itself, or two gaps, say -3 and -4,
    // would multiply to a shared area of 12.
    const Vector2 size = glm::min(high, other.high) - glm::max(low, other.low);
    return std::max(size.x, 0.0f) * std::max(size.y, 0.0f);
  }
};

// Well within the edge: a part may have a neighbour close by.
Vector2 Fingertip(float angle, Vector2 reach) {
  const float turn = glm::radians(angle);
  // The reach stretches the circle to an ellipse: with a reach of 100 x 40, angle 0 gives (55, 0)
  // and angle 90 gives (0, 22).
  return Vector2(std::cos(turn), std::sin(turn)) * reach * 0.55f;
}
Vector2 MiddleOfHand(float angle, Vector2 reach) {
  const float turn = glm::radians(angle);
  // Half a hand further out in the same direction, so that the hand's near side and not its middle
  // is at the fingertip: at angle 0 and a reach of 60, x is 33 + 42 = 75.
  return Fingertip(angle, reach) + Vector2(std::cos(turn), std::sin(turn)) * (handSize / 2);
}

// The letters themselves: a label may be much larger.
Area AreaOfWords(const Engine::Label& label, const Engine::Object& space) {
  constexpr float margin = 8;
  const Engine::Corners corners = label.LocalCorners();
  const Vector2 low(corners[0]), high(corners[2]), size = glm::min(label.PrintedSize(), high - low);
  const float free = high.x - low.x - size.x;
  // The part of the free width that lies left of the words; the pivot decides unless the alignment
  // is one of the three below. In a box from 0 to 200 with 80 of print, 120 are free, and centred
  // words reach from 60 to 140.
  float share = Engine::PivotOffset(label.GetPivot()).x;
  if (label.GetAlignment() == Engine::Alignment::Left) share = 0;
  if (label.GetAlignment() == Engine::Alignment::Center) share = 0.5f;
  if (label.GetAlignment() == Engine::Alignment::Right) share = 1;
  const float left = low.x + free * share, middle = (low.y + high.y) / 2;
  const Engine::Object& object = label.object;
  auto toSpace = [&](float x, float y) {
    return Vector2(space.PointToLocal(object.PointToWorld({x, y, 0})));
  };
  return {toSpace(left, middle - size.y / 2) - margin, toSpace(left + size.x, middle + size.y / 2) + margin};
}

// What else can be touched near by: a hand that lies on it seems to mean it.
void AddNeighbours(const Engine::Object& space, std::vector<Area>& areas) {
  constexpr float margin = 28;
  for (const Engine::Touchable* touchable : Engine::TheTouchRouter().Areas()) {
    const auto* box = dynamic_cast<const Engine::BoxCollider*>(touchable);
    if (!box || box->object.layer != space.layer || !box->IsLive()) continue;
    const Vector3 half = box->size / 2.0f;
    const Vector2 one(space.PointToLocal(box->object.PointToWorld(box->center - half)));
    const Vector2 other(space.PointToLocal(box->object.PointToWorld(box->center + half)));
    // Seen from the other space either corner may be the lower one, so they are sorted before the
    // margin is added.
    const Area area{glm::min(one, other) - margin, glm::max(one, other) + margin};
    // The origin is the middle of the part, so a box over the small square around it, margin
    // included, is taken for the part itself and must not count against the hand.
    const bool isOwn = area.Shared({Vector2(-1), Vector2(1)}) > 0;  // or what it stands on
    if (!isOwn) areas.push_back(area);
  }
}

std::vector<Area> FindWords(const Engine::Object& space) {
  std::vector<Area> words;
  // The part's own caption isn't left out, so the hand keeps off that too.
  for (Engine::DrawPanel* panel : Engine::DrawPanel::All())
    for (const Engine::Widget* widget : panel->Widgets())
      if (const auto* label = dynamic_cast<const Engine::Label*>(widget);
          label && !label->Text().empty() && label->IsVisible())
        words.push_back(AreaOfWords(*label, space));
  return words;
}

Area FindScreen(const Engine::Object& space) {
  const Engine::UIRoot* root = UIUtil::Root();
  // Without a root no place counts as off the screen.
  if (!root) return {Vector2(-INFINITY), Vector2(INFINITY)};
  const Vector3 corner(Vector2(root->Size()) / 2.0f, 0);
  return {Vector2(space.PointToLocal(root->object.PointToWorld(-corner))),
          Vector2(space.PointToLocal(root->object.PointToWorld(corner)))};
}

}  // namespace

// A part without a widget has no size to measure: it gets a fixed reach and no frame. Otherwise
// the area is the widget's, widened by the captions that touch it.
void PointingHand::PointAt(const Engine::Object& part) {
  const auto* widget = part.Get<Engine::Widget>();
  hasFrame = widget != nullptr;
  if (!widget) {
    object.SetPosition(part.Position());
    reach = Vector2(60);
    return;
  }
  const Engine::Corners corners = widget->LocalCorners();
  const Area own{Vector2(corners[0]), Vector2(corners[2])};
  Area whole = own;
  for (const Engine::Label* label : part.GetAllBelow<Engine::Label>()) {
    if (label->Text().empty() || !label->IsVisible()) continue;
    const Area words = AreaOfWords(*label, part);
    // Compared with the part's own area and not with the grown one, so that one caption can't draw
    // in the next, which may stand well outside.
    if (words.Shared(own) > 0) whole = {glm::min(whole.low, words.low), glm::max(whole.high, words.high)};
  }
  object.SetPosition(part.PointToWorld({(whole.low + whole.high) / 2.0f, 0}));
  reach = (whole.high - whole.low) / 2.0f;
}

void PointingHand::Describe(Engine::Fields& fields) { fields("reach", reach); }

void PointingHand::Update() {
  constexpr float glance = 0.25f, habit = 0.1f;
  constexpr float angles[] = {-60, -120, 60, 120, 0, 180, -90, 90};  // the usual one first
  // Unscaled time, so the hand also looks around while the game is paused or slowed.
  wait -= static_cast<float>(Engine::Time().unscaledDelta);
  if (wait > 0) return;
  wait = glance;
  std::vector<Area> taken = FindWords(object);
  AddNeighbours(object, taken);
  const Area screen = FindScreen(object);
  float best = angles[0], least = INFINITY;
  for (float candidate : angles) {
    const Vector2 middle = MiddleOfHand(candidate, reach), half(handSize / 2);
    const Area hand{middle - half, middle + half};
    const float whole = handSize * handSize;
    // Harm is measured in covered area, and what lies off the screen counts three times: half a
    // hand outside costs 3528 * 3 = 10584, more than the 7056 of a hand wholly on one label.
    float harm = (whole - hand.Shared(screen)) * 3;
    for (const Area& area : taken) harm += hand.Shared(area);
    // Another side must be better by more than a tenth of the hand's area, or the hand would jump
    // between two that are nearly equal. At the first look each candidate pays this alike.
    if (candidate != angle) harm += whole * habit;
    // On a tie the earlier angle in the list stays.
    if (harm >= least) continue;
    least = harm;
    best = candidate;
  }
  // Both run even when the angle is the old one, since the reach may have changed.
  StandAt(best);
  Frame();
}

void PointingHand::Frame() {
  constexpr int32_t distance = 14;  // its band lies around the part
  Engine::Object* frame = object.FindChild("Frame");
  auto* widget = frame ? frame->Get<Engine::Widget>() : nullptr;
  if (!widget) return;
  frame->SetActive(hasFrame);
  // The band is added on both sides: a reach of 60 x 20 gives a frame of 148 x 68.
  const Engine::Vector2Int size = Engine::Vector2Int(reach * 2.0f) + 2 * distance;
  if (size != Engine::Vector2Int(widget->Width(), widget->Height())) widget->SetSize(size.x, size.y);
}

void PointingHand::StandAt(float newAngle) {
  Engine::Object* hand = object.Children().empty() ? nullptr : object.Children().front();
  auto* tapping = hand ? hand->Get<Engine::PositionTweener>() : nullptr;
  // Without a hand that can tap, the angle isn't taken over either.
  if (!tapping) return;
  angle = newAngle;
  const float turn = glm::radians(angle);
  tapping->from = Vector3(MiddleOfHand(angle, reach), 0);
  tapping->to = tapping->from + Vector3(std::cos(turn), std::sin(turn), 0) * wayOfTapping;
  // Unturned, the hand points up, which suits a place below the part at -90. At angle 0 it stands
  // to the right, and a quarter turn makes it point left.
  hand->SetLocalAngles({0, 0, angle + 90});
}

}  // namespace HotFix_Project
