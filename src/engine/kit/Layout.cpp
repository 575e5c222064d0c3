#include "engine/kit/Layout.h"

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Material.h"
#include "engine/input/InterfaceOrder.h"
#include "engine/kit/Touching.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<Layout> layout;
constinit uint64_t changes = 1;

// Whether a panel stands before another one in the hierarchy: parents first, then older siblings.
bool ComesFirst(const Object& a, const Object& b) {
  if (&a == &b) return false;
  auto pathOf = [](const Object& object) {
    std::vector<int32_t> path;
    for (const Object* place = &object; place; place = place->Parent()) path.push_back(place->SiblingIndex());
    std::reverse(path.begin(), path.end());
    return path;
  };
  return pathOf(a) < pathOf(b);
}

}  // namespace

Layout& TheLayout() { return *layout; }
void InterfaceChanged() { changes++; }
uint64_t InterfaceChanges() { return changes; }

Matrix SpaceToSpace(const Object& from, const Object* to) {
  Matrix up(1);
  for (const Object* place = &from; place != to; place = place->Parent()) {
    if (!place || (to && to->IsBelow(place))) {
      // They part here: the rest of the way leads down again.
      Matrix down(1);
      for (const Object* step = to; step != place; step = step->Parent()) down = step->LocalMatrix() * down;
      return (glm::determinant(down) == 0 ? Matrix(0) : glm::inverse(down)) * up;
    }
    up = place->LocalMatrix() * up;
  }
  return up;
}

void Settling::OnEnable() { TheLayout().Add(*this); }
void Settling::OnDisable() { TheLayout().Remove(*this); }

Layout::Layout() {
  TheWorld();  // is to outlive this
  Loop().Add(Stage::Layout, {this, &Layout::Run});
  AddDrawSource(*this);
  SetInterfaceOrder({RankOnInterface, ShowsOnInterface});
}
Layout::~Layout() { RemoveDrawSource(*this); }

void Layout::Add(UIRect& rect) {
  rect.layoutIndex = static_cast<int32_t>(rects.size());
  rects.push_back(&rect);
  InterfaceChanged();
}
void Layout::Remove(UIRect& rect) {
  if (rect.layoutIndex < 0) return;
  rects.back()->layoutIndex = rect.layoutIndex;
  std::swap(rects[rect.layoutIndex], rects.back());
  rects.pop_back();
  rect.layoutIndex = -1;
  InterfaceChanged();
}
void Layout::Add(DrawPanel& panel) {
  panels.push_back(&panel);
  panelsSorted = false;
}
void Layout::Remove(DrawPanel& panel) { std::erase(panels, &panel); }

void Layout::SortPanels() {
  if (std::exchange(panelsSorted, true)) return;
  std::stable_sort(panels.begin(), panels.end(), [](const DrawPanel* a, const DrawPanel* b) {
    return a->Depth() != b->Depth() ? a->Depth() < b->Depth() : ComesFirst(a->object, b->object);
  });
  for (size_t i = 0; i < panels.size(); i++) panels[i]->place = static_cast<int32_t>(i);
}

void Layout::FollowBelow(const Object& object) {
  round++;
  for (UIRect* rect : object.GetAllBelow<UIRect>()) rect->FollowInOrder();
}

void Layout::WatchFont(Font& font) {
  if (std::ranges::any_of(fonts, [&](const Ref<Font>& known) { return known == &font; })) return;
  fonts.push_back(&font);
  font.Rebuilt.Add({this, &Layout::OnFontRebuilt});
}

void Layout::ScaleRoots() {
  Vector2 screen(TheDevice().screenWidth, TheDevice().screenHeight);
  if (screen == seenScreen) return;
  seenScreen = screen;
  for (UIRoot* root : TheWorld().FindComponents<UIRoot>(true)) root->UpdateScale();
  // Letters are drawn from the size that fits the screen.
  for (DrawPanel* panel : panels) panel->RebuildAll();
}

void Layout::RefillLabels() {
  lettersMoved = false;
  for (DrawPanel* panel : panels)
    for (Widget* widget : panel->Widgets())
      for (const Ref<Font>& font : fonts)
        if (font && widget->MainTexture() == &font->GlyphTexture()) widget->MarkAsChanged();
}

void Layout::FollowAll() {
  round++;
  for (size_t i = 0; i < rects.size(); i++)
    if (rects[i]->IsAnchored() || rects[i]->stack) rects[i]->FollowInOrder();
}

// Those inside others mostly came after them, and go first.
bool Layout::SettleAll() {
  bool hadWork = false;
  for (size_t i = settling.size(); i-- > 0;) {
    if (i >= settling.size()) continue;  // one of them has hidden others
    Settling& part = *settling[i];
    Guarded(part.Type().name, [&] { hadWork |= part.Settle(); });
  }
  return hadWork;
}

void Layout::Run() {
  work = {};
  ScaleRoots();
  if (lettersMoved) RefillLabels();
  constexpr int32_t mostRounds = 8;  // some may never agree
  bool hasWork = seenPoses != Object::PoseChanges() || seenChanges != changes;
  if (hasWork) FollowAll();
  for (int32_t i = 0; i < mostRounds && SettleAll(); i++, hasWork = true) FollowAll();
  if (!hasWork) return;

  for (const Ref<Widget>& widget : std::exchange(homeless, {}))
    if (widget && widget->IsLive() && !widget->panel) widget->CreatePanel();

  // What leaves one panel joins another one, which then has to look again.
  for (bool settled = false; !settled;) {
    settled = true;
    for (size_t i = 0; i < panels.size(); i++) {
      DrawPanel& panel = *panels[i];
      if (panel.collected && panel.NoticeMoves()) continue;
      panel.Collect();
      panel.NoticeMoves();
      settled = false;
    }
  }
  for (size_t i = 0; i < panels.size(); i++) panels[i]->Build();
  // A new letter may have moved those that were printed before it; the second time all of them are there.
  if (lettersMoved) {
    RefillLabels();
    for (size_t i = 0; i < panels.size(); i++) panels[i]->Build();
  }

  SortPanels();
  int32_t queue = static_cast<int32_t>(RenderQueue::Transparent);
  for (DrawPanel* panel : std::vector<DrawPanel*>(panels)) {
    int32_t start = panel->fixedQueue ? panel->fixedQueue : queue;
    // One place stays free above each panel, for effects that stand on top of it.
    if (!panel->fixedQueue) queue += panel->DrawCallCount() + 1;
    if (std::exchange(panel->renderQueue, start) != start) panel->QueueChanged(*panel);
  }
  seenPoses = Object::PoseChanges();
  seenChanges = changes;
}

void Layout::Draw(std::vector<DrawItem>& items) {
  for (DrawPanel* panel : panels) panel->Draw(items);
}

}  // namespace Engine
