// What shows something on a rectangle of the interface: a picture, a text. The nearest DrawPanel above draws
// it, together with its neighbours, in the order of their depth, then of the hierarchy.
//
// A widget keeps its geometry and makes it again only after MarkAsChanged, which every property calls.
#pragma once

#include <functional>
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/kit/UIRect.h"

namespace Engine {

class Material;
class Texture;

// Where a widget is held: the point that its object's position names.
enum class Pivot : int32_t { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
inline constexpr std::initializer_list<const char*> pivotNames = {
    "TopLeft", "Top", "TopRight", "Left", "Center", "Right", "BottomLeft", "Bottom", "BottomRight"};
Vector2 PivotOffset(Pivot pivot);  // 0, 0.5 or 1 from the left and from the bottom

class Widget : public UIRect {
 public:
  enum class AspectRatio : int32_t { Free, BasedOnWidth, BasedOnHeight };

  // Size

  virtual int32_t Width() const { return width; }
  virtual int32_t Height() const { return height; }
  void SetWidth(int32_t width);  // at least the minimum; the other side follows where the aspect is kept
  void SetHeight(int32_t height);
  void SetSize(int32_t width, int32_t height);
  virtual int32_t MinimumWidth() const { return 2; }
  virtual int32_t MinimumHeight() const { return 2; }
  AspectRatio KeepAspectRatio() const { return keepAspectRatio; }
  void SetKeepAspectRatio(AspectRatio keep);
  float aspectRatio = 1;  // width by height; setting a size without keeping the aspect stores it
  // The picture's own size, on whole units.
  virtual void MakePixelPerfect();

  // Place

  Pivot GetPivot() const { return pivot; }
  void SetPivot(Pivot pivot);     // what it shows stays where it is: the object moves
  void SetRawPivot(Pivot pivot);  // the object stays: what it shows moves
  Corners LocalCorners() const override;
  Vector3 LocalCenter() const;
  Vector3 WorldCenter() const;
  // Left, bottom, right, top of what is drawn, in its own space: the rectangle, or less of it.
  virtual Vector4 DrawingDimensions() const;
  const Vector4& DrawRegion() const { return drawRegion; }
  void SetDrawRegion(Vector4 shares);  // which part of the rectangle is drawn on: 0 0 1 1 is all

  // Look

  int32_t Depth() const { return depth; }
  void SetDepth(int32_t depth);
  Color GetColor() const { return color; }
  void SetColor(Color color);
  float Alpha() const override { return color.a; }
  void SetAlpha(float alpha) override { SetColor(color.WithAlpha(alpha)); }
  // Below the layout's own copies lies one material for each look; none draws nothing.
  virtual Material* GetMaterial() const { return nullptr; }
  virtual Texture* MainTexture() const { return nullptr; }

  // Appends quads of four vertices each: left bottom, left top, right top, right bottom.
  virtual void OnFill(std::vector<Vertex>&) {}
  // Called after OnFill with the first vertex that it may change.
  std::function<void(Widget&, size_t first, std::vector<Vertex>&)> onPostFill;
  // Called instead of OnFill when it is set.
  std::function<void(Widget&, std::vector<Vertex>&)> onCustomFill;
  // The colour for OnFill: alpha includes that of the widgets above, while the panel adds its own when drawn.
  Color FillColor() const;

  // Its geometry is made again in the coming layout.
  virtual void MarkAsChanged();
  // It may have another material or texture now, and is sorted in again.
  void RemoveFromPanel();
  DrawPanel* Panel() const;  // the one that draws it; none while it is not live
  DrawPanel* CreatePanel();  // makes one on the topmost object when there is none
  void ParentHasChanged() override;
  int32_t DrawOrder() const { return order; }  // among all that its panel shows, as of the last layout
  bool IsVisible() const;                      // live, with some alpha, and within what its panel shows

  // Touching

  bool autoResizeBoxCollider = false;
  void ResizeCollider();  // to the widget, where its object has one

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { MarkAsChanged(); }
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void SetPlace(float left, float bottom, float right, float top) override;
  size_t postFillStart = 0;  // OnFill may set it: the first vertex that onPostFill is told
  // Stores a value and marks the widget, unless it is the same.
  template <class T>
  bool Change(T& property, const std::type_identity_t<T>& value) {
    if (property == value) return false;
    property = value;
    MarkAsChanged();
    return true;
  }

  int32_t width = 100, height = 100;

 private:
  friend class DrawPanel;
  friend class Layout;
  friend class Stack;
  void TakeSize(int32_t width, int32_t height);
  void Fill();

  Pivot pivot = Pivot::Center;
  int32_t depth = 0;
  Color color;
  Vector4 drawRegion{0, 0, 1, 1};
  AspectRatio keepAspectRatio = AspectRatio::Free;
  // What a stack gave it last, and the size that it had of its own before.
  Vector2Int givenSize{-1}, ownSize{-1};

  // What it shows, in its own space, and how its panel draws that.
  bool changed = true;
  float aboveAlpha = 1;  // of the widgets above
  std::vector<Vertex> geometry;
  Vector2 low{0}, high{0};  // the geometry's extent
  Ref<DrawPanel> panel;
  int32_t order = -1;  // among all that the panel shows
  Matrix drawnAt{1};   // where on the panel
  Vector4 room{0};     // what it may cover without being sorted in again
  int32_t drawCall = -1, wasInDrawCall = -1;
  size_t firstVertex = 0, vertexCount = 0;  // in the draw call's mesh
};

// Bounds of all widgets on and below an object; nothing but a point at its origin when there are none.
Bounds WidgetBounds(const Object& relativeTo, const Object& content, bool inactiveToo = false);
inline Bounds WidgetBounds(const Object& content, bool inactiveToo = false) {
  return WidgetBounds(content, content, inactiveToo);
}
Bounds AbsoluteWidgetBounds(const Object& content, bool inactiveToo = false);  // in the world
// The way that brings a rectangle into an area. What is larger than the area covers it instead; equal sizes
// meet exactly.
Vector2 ConstrainRect(Vector2 minimum, Vector2 maximum, Vector2 areaMinimum, Vector2 areaMaximum);

// Puts an object under another one, with the pose at zero and the parent's layer.
void AttachChild(Object& parent, Object& child);
// A new object with one component, attached like this, above the widgets that are there.
template <class T>
T& AddChild(Object& parent, std::string name);
int32_t NextWidgetDepth(const Object& object);

template <class T>
T& AddChild(Object& parent, std::string name) {
  int32_t depth = NextWidgetDepth(parent);
  T& added = Object::Create(std::move(name), &parent).template Add<T>();
  if constexpr (std::is_base_of_v<Widget, T>) added.SetDepth(depth);
  return added;
}

}  // namespace Engine
