// Draws the widgets below it, up to the next panel, in as few draw calls as their overlaps allow. Panels
// stand one above another by depth; each draw call has a render queue of its own, one after the other, so
// that effects and models find a place between them.
//
// A panel may clip what it shows, and moves for free: its widgets' geometry stays as it is.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/draw/DrawList.h"
#include "engine/kit/UIRect.h"

namespace Engine {

class Widget;

class DrawPanel : public UIRect {
 public:
  enum class Clipping : int32_t { None, Hard, Unused, Soft, ConstrainOnly };

  int32_t Depth() const { return depth; }
  void SetDepth(int32_t depth);
  float Alpha() const override { return alpha; }
  void SetAlpha(float alpha) override;

  // Clipping

  Clipping GetClipping() const { return clipping; }
  void SetClipping(Clipping clipping);
  bool HasClipping() const { return clipping == Clipping::Hard || clipping == Clipping::Soft; }
  // Centre x and y, width and height, in the panel's own space, before the offset.
  void SetBaseClipRegion(Vector4 region);
  Vector2 ClipOffset() const { return clipOffset; }
  void SetClipOffset(Vector2 offset);
  Vector2 ClipSoftness() const { return clipSoftness; }
  void SetClipSoftness(Vector2 softness);
  // With the offset; a side that is 0 reads as the screen's.
  Vector4 FinalClipRegion() const;
  Vector2 ViewSize() const;
  Event<DrawPanel&> ClipMoved;

  // Of the clip region, or of the whole screen without one.
  Corners LocalCorners() const override;
  // The clip region inside its soft edge: left, bottom, right, top.
  Vector4 ClearArea() const;
  // The way that brings a rectangle of the panel's space into the clear area.
  Vector2 CalculateConstrainOffset(Vector2 minimum, Vector2 maximum) const;
  bool Shows(Vector3 worldPoint) const;  // not clipped away by it or a panel above

  // Drawing

  // The first queue of its draw calls. They follow each other unless `fixedQueue` asks for a place of its
  // own.
  int32_t RenderQueue() const { return renderQueue; }
  int32_t fixedQueue = 0;
  int32_t DrawCallCount() const;
  Event<DrawPanel&> QueueChanged;
  int32_t sortingLayer = 0;

  const std::vector<Widget*>& Widgets();  // in drawing order
  void RebuildAll();                      // everything anew, in the coming layout

  int32_t Place() const { return place; }  // among all panels, as of the last layout

  // The nearest panel above an object or on it; made on its root when there is none.
  static DrawPanel* Find(Object& object, bool create = false);
  // Live ones, lowest first.
  static std::vector<DrawPanel*> All();

  DrawPanel();
  ~DrawPanel() override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void ParentHasChanged() override;

 protected:
  void SetPlace(float left, float bottom, float right, float top) override;

 private:
  friend class Layout;
  friend class Widget;
  // An object that carries a widget, or stands between one and the panel. Parents come first.
  struct Node {
    Ref<Object> object;
    Object* above;
    int32_t parent;  // -1: the panel
    Widget* widget;
    uint32_t version = 0;
    bool moved = false;
    float alpha = 1;  // what it leaves to those below
    Matrix toPanel{1};
  };
  struct DrawCall;

  void Lose();     // widgets come or go
  void Collect();  // finds its widgets
  void Order();
  bool NoticeMoves();  // false: an object has another parent
  void Build();        // fills what changed, and puts the draw calls together
  void ShareOut();     // decides which widgets draw together
  void Assemble(DrawCall& call);
  static Vector4 ExtentOf(const Widget& widget);  // left, bottom, right, top in the panel
  void Draw(std::vector<DrawItem>& items);
  bool HasRegion() const { return clipping != Clipping::None || IsAnchored(); }

  int32_t depth = 0;
  float alpha = 1;
  Clipping clipping = Clipping::None;
  Vector4 baseClipRegion{0, 0, 300, 200};
  Vector2 clipOffset{0}, clipSoftness{4, 4};
  int32_t renderQueue = 3000;
  int32_t place = 0;

  bool collected = false;  // nodes are right
  bool ordered = false;    // widgets are
  bool sorted = false;     // draw calls are
  std::vector<Node> nodes;
  std::vector<Ref<Widget>> members;
  std::vector<int32_t> drawn;    // nodes with widgets, in drawing order
  std::vector<Widget*> widgets;  // the same ones
  std::vector<std::unique_ptr<DrawCall>> drawCalls;
  std::vector<Clip> clips;
};

}  // namespace Engine
