// The layout stage of the frame: rects follow their anchors and containers what they hold, until all have found their
// places; then panels build what changed, and it is there to be drawn. Nothing is done for a screen on which nothing
// changed.
#pragma once

#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Font.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Widget.h"

namespace Engine {

constexpr float noLimit = 1'000'000;  // the width or height of a place that is as large as need be

// What the last frame cost.
struct LayoutWork {
  int32_t widgetsFilled = 0;    // made their geometry
  int32_t widgetsMoved = 0;     // took their geometry to another place
  int32_t drawCallsBuilt = 0;   // were put together anew
  int32_t panelsCollected = 0;  // looked for their widgets
};

// Has its size from what it holds, or gives that its places.
class Settling : public Component {
 public:
  // Called in each layout, until nobody has anything left to do: whether it had.
  virtual bool Settle() = 0;
  void OnEnable() override;
  void OnDisable() override;
};

class Layout : public DrawSource {
 public:
  Layout();
  ~Layout() override;

  void Run();
  void Draw(std::vector<DrawItem>& items) override;

  void Add(UIRect& rect);
  void Remove(UIRect& rect);
  void Add(Settling& part) { settling.push_back(&part); }
  void Remove(Settling& part) { std::erase(settling, &part); }
  void Add(DrawPanel& panel);
  void Remove(DrawPanel& panel);
  // Its letters' places on the texture may change.
  void WatchFont(Font& font);
  void AddHomeless(Widget& widget) { homeless.push_back(&widget); }

  void SortPanels();
  // Lets all rects of an object and below it follow their anchors now, for who measures them.
  void FollowBelow(const Object& object);

  LayoutWork work;
  int64_t round = 0;               // of following anchors
  std::vector<DrawPanel*> panels;  // lowest first, once sorted
  bool panelsSorted = true;

 private:
  void ScaleRoots();
  void FollowAll();
  bool SettleAll();
  void RefillLabels();
  void OnFontRebuilt() { lettersMoved = true; }

  std::vector<UIRect*> rects;
  std::vector<Settling*> settling;
  std::vector<Ref<Widget>> homeless;  // not below any panel yet
  std::vector<Ref<Font>> fonts;
  bool lettersMoved = false;
  uint64_t seenPoses = 0, seenChanges = 0;
  Vector2 seenScreen{0};
};

Layout& TheLayout();
// Something of the kit changed: the coming layout has work.
void InterfaceChanged();
uint64_t InterfaceChanges();  // while this stands, nothing of it has changed, though things may have moved

// A place in one object's space, as another one of the same tree sees it. Whatever stands above both plays no
// part, so it may as well be squeezed to nothing.
Matrix SpaceToSpace(const Object& from, const Object* to);

}  // namespace Engine
