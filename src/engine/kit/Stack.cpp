/*
 * Lays the children of an object out in a row or a column, with stacks inside stacks, and fits the
 * frame around them. Arrange acts on the outermost stack and goes down the tree twice: ShareWidth
 * settles the widths first, since the height of a text depends on them, then ShareHeight gives
 * heights and places. Lengths divides the room along the axis by what Needed says the parts want.
 * A widget keeps its own size beside the one last given here, so that arranging again starts from
 * the same numbers.
 */
#include "engine/kit/Stack.h"

#include <typeinfo>

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"

namespace Engine {

namespace {

bool IsPicture(const Widget& widget) {
  auto* picture = dynamic_cast<const PictureWidget*>(&widget);
  return picture && picture->GetType() != PictureWidget::Type::Sliced;
}

// A grid or a table has no widget of its own: it counts with all that it holds.
bool IsLaidOut(const Object& child) {
  const Widget* widget = child.Get<Widget>();
  return widget ? !widget->UIRect::IsAnchored() : child.Get<WidgetContainer>() != nullptr;
}

}  // namespace

// A child as one pass sees it, made anew by each call of Parts. Stack and label are set from
// widget, so the order of the members matters.
struct Stack::Part {
  Object& object;
  float share;
  Widget* widget = object.Get<Widget>();
  Stack* stack = widget ? widget->stack : nullptr;
  Label* label = dynamic_cast<Label*>(widget);

  // The size that its template or code gave it, whatever it has got from here.
  Vector2 OwnSize() const {
    if (!widget) return Vector2(WidgetBounds(object).extents) * 2.0f;
    Vector2Int now(widget->Width(), widget->Height());
    // A size other than the last given one comes from outside and becomes the own size. Own 200,
    // given 150: the answer is still 200; once code sets 180, it is 180.
    if (now != widget->givenSize) widget->givenSize = widget->ownSize = now;
    return widget->ownSize;
  }
  void Give(Vector2 size) const {
    if (!widget || SizesItself(0)) return;
    // Called for its effect: a size set from outside is noted before it is overwritten below.
    OwnSize();
    const int32_t width = static_cast<int32_t>(std::lround(size.x));
    if (SizesItself(1)) {
      widget->SetWidth(width);
    } else {
      widget->SetSize(width, static_cast<int32_t>(std::lround(size.y)));
    }
    // Read back from the widget, which may have settled on another size; OwnSize would take the
    // difference for a change from outside.
    widget->givenSize = {widget->Width(), widget->Height()};
  }
  bool SizesItself(int side) const {
    if (side == 1 && object.Get<Flow>()) return true;
    return label && label->OverflowMethod() >=
                        (side == 0 ? Label::Overflow::ResizeFreely : Label::Overflow::ResizeHeight);
  }

  // Areas and texts fill the room across; what is a thing of its own keeps its size.
  bool Fills(int side) const {
    if (!widget || IsPicture(*widget) || SizesItself(side)) return false;
    if (side == 0) return true;
    if (stack) return !stack->fitsWidth || stack->TakesRest();
    return typeid(*widget) == typeid(Widget) && !object.Get<ProgressBar>();
  }
  bool GivesWay() const { return label || (stack && stack->fitsWidth); }
  float Needed(int side, bool withAreas = true) const {
    // The height of a text is asked for its present width, so widths have to be settled before.
    if (label && !SizesItself(side))
      return label->NeededSize(side == 0 ? static_cast<int32_t>(noLimit) : label->Width())[side];
    // Without fitsWidth, a stack that keeps its height answers with its own one, unless areas are
    // left out; then it adds up what it holds.
    if (stack && (stack->fitsWidth || (side == 1 && !(withAreas && stack->KeepsHeight()))))
      return stack->Needed(side, withAreas);
    return SizesItself(side) ? static_cast<float>(side == 0 ? widget->Width() : widget->Height())
                             : OwnSize()[side];
  }
  void Put(Vector2 leftTop) const {
    Vector2 low, size = OwnSize();
    if (widget) {
      low = Vector2(widget->LocalCorners()[0]);
      size = Vector2(widget->Width(), widget->Height());
    } else {
      low = Vector2(WidgetBounds(object).Minimum());
    }
    // The corner is seen from the object, so the pivot drops out: 100 by 40 around its centre,
    // with its left top put at 0, 0, gets the position 50, -20.
    Vector2 held = leftTop - Vector2(0, size.y) - low;
    object.SetLocalPosition({std::round(held.x), std::round(held.y), object.LocalPosition().z});
  }
};

void Stack::OnCreate() {
  const Stack* before = object.Get<Stack>();
  // Another stack may have added the widget already, and then the lines below would not set
  // fitsWidth for this one.
  if (before != this) fitsWidth |= before->fitsWidth;
  if (object.Get<Widget>()) return;
  object.Add<Widget>().SetSize(2, 2);
  fitsWidth = true;
}
void Stack::OnEnable() {
  WidgetContainer::OnEnable();
  Frame().stack = this;
  InterfaceChanged();
}
void Stack::OnDisable() {
  WidgetContainer::OnDisable();
  Widget* frame = object.Get<Widget>();
  if (frame && frame->stack == this) frame->stack = nullptr;
}

Widget& Stack::Frame() const { return *object.Get<Widget>(); }

bool Stack::IsPartOfAnother() const {
  const Widget* around = object.Parent() ? object.Parent()->Get<Widget>() : nullptr;
  return around && around->stack && IsLaidOut(object);
}

float Stack::Gap() const { return gap >= 0 ? gap : static_cast<float>(Style::Current().distances.gap); }
bool Stack::IsWindow() const {
  const SpriteWidget* frame = object.Get<SpriteWidget>();
  return frame && !frame->SpriteName().empty() && frame->SpriteName() == Style::Current().frames.window;
}
Vector2 Stack::Padding() const {
  if (padding.x >= 0) return padding;
  const Style::Distances& distances = Style::Current().distances;
  if (typeid(Frame()) == typeid(Widget)) return Vector2(0);
  return Vector2(static_cast<float>(IsWindow() ? distances.margin : distances.padding));
}
float Stack::Head() const {
  if (head >= 0) return head;
  return static_cast<float>(IsWindow() ? Style::Current().distances.head : 0);
}

std::vector<Stack::Part> Stack::Parts() const {
  std::vector<const Object*> places;  // that shares count
  if (!shares.empty())
    for (const Object* child : object.Children())
      if (!child->IsBeingDestroyed() && IsLaidOut(*child)) places.push_back(child);
  std::vector<Part> parts;
  for (Object* child : GetChildList()) {
    if (!IsLaidOut(*child)) continue;
    // Shares go by the place among the object's laid-out children, so one that GetChildList lacks
    // does not shift the shares of those after it.
    size_t place = std::ranges::find(places, child) - places.begin();
    Part part{*child, place < shares.size() ? shares[place] : 0};
    // An empty text without a share is left out altogether, so it costs no gap either.
    if (part.share > 0 || !part.label || !part.label->Text().empty()) parts.push_back(part);
  }
  return parts;
}

bool Stack::TakesRest() const {
  return std::ranges::any_of(Parts(), [&](const Part& part) {
    return axis == 1 ? part.share > 0 : part.stack && part.stack->TakesRest();
  });
}
// An area with a share in a column, neither text nor stack, has no height to ask for, so the frame
// keeps its own. Inner stacks are searched too, in a column only those with a share.
bool Stack::KeepsHeight() const {
  return std::ranges::any_of(Parts(), [&](const Part& part) {
    if (axis == 1 && part.share <= 0) return false;
    return part.stack ? part.stack->KeepsHeight() : axis == 1 && !part.label;
  });
}

float Stack::Needed(int side, bool withAreas) const {
  std::vector<Part> parts = Parts();
  float whole = 0;
  for (const Part& part : parts) {
    const bool isArea = axis == 1 && part.share > 0 && !part.stack && !part.label;
    float needed = side == 1 && isArea && !withAreas ? 0 : part.Needed(side, withAreas);
    // Lengths add up along the axis; across it the greatest counts. Heights of 30, 20 and 50 with
    // gaps of 10 and a padding of 5 need 130.
    whole = side == axis ? whole + needed : std::max(whole, needed);
  }
  if (side == axis && parts.size() > 1) whole += Gap() * static_cast<float>(parts.size() - 1);
  return whole + Padding()[side] * 2 + (side == 1 ? Head() : 0);
}

// Of the parts along the axis. Parts with shares are at least as high as what they hold.
std::vector<float> Stack::Lengths(const std::vector<Part>& parts) const {
  constexpr float leastText = 0.25f;  // of the width, for a text with a share; others give way to it
  const Widget& frame = Frame();
  float rest = static_cast<float>(axis == 0 ? frame.Width() : frame.Height()) - Padding()[axis] * 2;
  const float most = axis == 0 ? rest * leastText : noLimit;
  if (axis == 1) rest -= Head();
  rest -= Gap() * static_cast<float>(std::max<size_t>(parts.size(), 1) - 1);
  float allShares = 0, allLeast = 0, yielding = 0;
  std::vector<float> lengths;
  for (const Part& part : parts) {
    const bool hasLeast = part.share <= 0 || part.label || (axis == 1 && part.stack);
    lengths.push_back(hasLeast ? part.Needed(axis) : 0);
    if (part.share > 0) {
      allShares += part.share;
      allLeast += lengths.back() = std::min(lengths.back(), most);
    } else {
      rest -= lengths.back();
      if (part.GivesWay()) yielding += lengths.back();
    }
  }
  const float left = rest - allLeast;
  for (size_t i = 0; i < parts.size(); i++) {
    if (parts[i].share > 0) {
      const float share = parts[i].share / allShares;
      // In a row the shares divide the whole rest as long as the least lengths fit. In a column
      // the least comes first: 200 for shares 1 and 3 with least heights 40 and 0 gives 80 and
      // 120.
      lengths[i] = axis == 0 && left >= 0 ? rest * share : lengths[i] + std::max(left, 0.0f) * share;
    } else if (axis == 0 && left < 0 && yielding > 0 && parts[i].GivesWay()) {
      // Texts and fitting stacks without shares shrink in proportion. In 400 without gaps, a text
      // of 350 stands beside a shared one that needs 120 but is held to 100: 50 are lacking, so
      // the first gets 300.
      lengths[i] = std::max(lengths[i] * (1 + left / yielding), 0.0f);
    }
  }
  return lengths;
}

void Stack::ShareWidth() const {
  std::vector<Part> parts = Parts();
  std::vector<float> lengths = axis == 0 ? Lengths(parts) : std::vector<float>();
  const float room = static_cast<float>(Frame().Width()) - Padding().x * 2;
  for (size_t i = 0; i < parts.size(); i++) {
    const Part& part = parts[i];
    if (part.widget && (axis == 0 || part.Fills(0)))
      part.Give({axis == 0 ? lengths[i] : room, part.widget->Height()});
    if (part.stack) part.stack->ShareWidth();
  }
}

void Stack::ShareHeight() const {
  std::vector<Part> parts = Parts();
  std::vector<float> lengths = axis == 1 ? Lengths(parts) : std::vector<float>();
  const Widget& frame = Frame();
  const Vector2 inside = Padding(), held = PivotOffset(alignment), corner(frame.LocalCorners()[1]);
  const Vector2 room = Vector2(frame.Width(), frame.Height()) - inside * 2.0f - Vector2(0, Head());
  std::vector<Vector2> sizes;
  Vector2 whole(0);
  for (size_t i = 0; i < parts.size(); i++) {
    const Part& part = parts[i];
    float height = axis == 1 ? lengths[i] : part.Fills(1) ? room.y : part.Needed(1);
    if (part.widget) part.Give({part.widget->Width(), height});
    sizes.push_back(part.widget ? Vector2(part.widget->Width(), part.widget->Height()) : part.OwnSize());
    whole += sizes.back() + Gap();
    if (part.stack) part.stack->ShareHeight();
  }
  // The sum holds one gap too many. Room 300, parts of 100 and 80, gap 10: 300 - 200 + 10 leaves
  // 110. Overfull content starts at the left or the top.
  const Vector2 free = glm::max(room - whole + Gap(), Vector2(0));
  Vector2 place = corner + Vector2(inside.x, -inside.y - Head());
  if (axis == 0) place.x += free.x * held.x;
  if (axis == 1) place.y -= free.y * (1 - held.y);
  for (size_t i = 0; i < parts.size(); i++) {
    // Unlike free, this may fall below 0: a centred part that is too big sticks out on both sides.
    Vector2 across = (room - sizes[i]) * Vector2(held.x, held.y - 1);
    parts[i].Put(place + (axis == 0 ? Vector2(0, across.y) : Vector2(across.x, 0)));
    place += axis == 0 ? Vector2(sizes[i].x + Gap(), 0) : Vector2(0, -sizes[i].y - Gap());
  }
}

// Mixes the children's addresses by position, down through inner stacks, so that swapping two
// siblings gives another number.
uint64_t Stack::Order() const {
  uint64_t order = 0;
  for (const Object* child : object.Children()) {
    const Widget* widget = child->Get<Widget>();
    order = order * 31 + reinterpret_cast<uintptr_t>(child);
    if (widget && widget->stack) order = order * 31 + widget->stack->Order();
  }
  return order;
}

void Stack::Arrange() {
  if (IsPartOfAnother()) return;
  // Most frames only move things elsewhere.
  const uint64_t order = Order();
  if (arrangedAt == InterfaceChanges() && arrangedOrder == order) return;
  arrangedOrder = order;
  Widget& frame = Frame();
  // The frame is handled as a part too, so its own size outlasts what it is given below.
  const Part whole{object, 0};
  const Vector2 before(frame.Width(), frame.Height());
  Vector2 size = whole.OwnSize();
  auto isHeld = [](const UIRect::Anchor& low, const UIRect::Anchor& high) {
    return low.target && high.target;
  };
  const bool isFree = !isHeld(frame.bottomAnchor, frame.topAnchor), fitsHeight = fitsWidth || !KeepsHeight();
  if (fitsWidth && !isHeld(frame.leftAnchor, frame.rightAnchor)) size.x = Needed(0);
  whole.Give({size.x, before.y});
  ShareWidth();
  // With areas that keep the height, an own 300 grows to 340 if the rest needs that much; if it
  // needs 200, 300 stays and the areas fill it.
  if (isFree) size.y = fitsHeight ? Needed(1) : std::max(size.y, Needed(1, false));
  // Whatever it holds, a window's title and cross stay on the screen.
  const UIRoot* root = IsWindow() ? UIRoot::Of(object) : nullptr;
  if (root) size.y = std::min(size.y, root->Size().y - Head() * 4);
  whole.Give(size);
  ShareHeight();
  // Taken after the work, so that changes counted during it do not start another round.
  arrangedAt = InterfaceChanges();
  if (before == Vector2(frame.Width(), frame.Height())) return;
  if (frame.UIRect::IsAnchored()) frame.FollowAnchors();
  if (ScrollView* view = object.GetAbove<ScrollView>()) {
    // Has to come first, as UpdateScrollBars does not measure anew unless told to.
    view->InvalidateBounds();
    if (keepWithinPanel) view->KeepInView();
    view->UpdateScrollBars();
  }
}

void Stack::LayOut(const std::vector<Object*>&) {
  InterfaceChanged();
  Frame().UpdateAnchors();
}

void Stack::Describe(Fields& fields) {
  WidgetContainer::Describe(fields);
  fields("shares", shares);
  fields("gap", gap);
  fields("padding", padding);
  fields("head", head);
  fields("alignment", alignment, pivotNames);
  fields("fitsWidth", fitsWidth);
}

}  // namespace Engine
