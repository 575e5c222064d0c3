/*
 * Turns the widgets below a panel into draw items, in stages. Collect() walks the hierarchy into
 * nodes, Order() sorts their widgets by depth, ShareOut() spreads them over draw calls, Assemble()
 * writes each call's mesh and Draw() lists the calls. The flags collected, ordered and sorted tell
 * which stages still hold, and redoing one stage clears the flags of those after it. Build() reads
 * the matrices that NoticeMoves() works out, so that has to run first; when it returns false, the
 * nodes must be collected anew. Meshes are in the panel's own space, which is why moving the panel
 * rebuilds nothing.
 */
#include "engine/kit/DrawPanel.h"

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "engine/kit/Layout.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

// Larger draw calls would make a single changed label costly.
constexpr size_t mostVertices = 8192;
// With more clipping panels above one another than this, the nearest ones count, starting with the
// panel itself.
constexpr size_t mostClips = 4;

// Left, bottom, right, top. Neighbours that only touch do not overlap.
bool Overlap(const Vector4& a, const Vector4& b) { return a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w; }
bool Contains(const Vector4& outer, const Vector4& inner) {
  return outer.x <= inner.x && outer.y <= inner.y && outer.z >= inner.z && outer.w >= inner.w;
}

// Finds which of the rectangles put in before an other one overlaps, without asking all of them.
class OverlapFinder {
 public:
  explicit OverlapFinder(const Vector4& area) : origin(area.x, area.y) {
    Vector2 size(area.z - area.x, area.w - area.y);
    // A side counts as at least 1, so a flat or empty area does not divide by zero. An area 320
    // wide gives 0.05 cells a unit: 50 from its left edge is 2.5, column 2.
    toCell = Vector2(side) / glm::max(size, Vector2(1));
  }
  // An entry that shares several cells with the rectangle is visited once for each, so `visit`
  // must bear repeats. ShareOut() only takes a maximum, which does.
  template <class Visit>
  void VisitOverlapped(const Vector4& rectangle, Visit visit) const {
    ForCells(rectangle, [&](int cell) {
      for (const Entry& entry : cells[cell])
        if (Overlap(entry.rectangle, rectangle)) visit(entry.value);
    });
  }
  void Add(const Vector4& rectangle, int32_t value) {
    ForCells(rectangle, [&](int cell) { cells[cell].push_back({rectangle, value}); });
  }

 private:
  static constexpr int side = 16;
  struct Entry {
    Vector4 rectangle;
    int32_t value;
  };
  template <class Call>
  void ForCells(const Vector4& rectangle, Call call) const {
    auto cell = [&](float place, int axis) {
      // The far edge of the area comes out as 16, one past the last cell, and is pulled back to
      // 15. Places outside the area land in the border cells in the same way.
      return std::clamp(static_cast<int>((place - origin[axis]) * toCell[axis]), 0, side - 1);
    };
    int right = cell(rectangle.z, 0), top = cell(rectangle.w, 1);
    for (int y = cell(rectangle.y, 1); y <= top; y++)
      for (int x = cell(rectangle.x, 0); x <= right; x++) call(y * side + x);
  }
  std::array<std::vector<Entry>, side * side> cells;
  Vector2 origin, toCell;
};

void CopyMoved(const std::vector<Vertex>& from, const Matrix& move, Vertex* to) {
  // Columns 0 and 1 are where the x and y axes go. When both are unchanged, adding the shift in
  // column 3 replaces a full transform of each vertex.
  bool onlyShifts = move[0] == Vector4(1, 0, 0, 0) && move[1] == Vector4(0, 1, 0, 0);
  for (const Vertex& vertex : from) {
    *to = vertex;
    to->position = onlyShifts ? vertex.position + Vector3(move[3]) : TransformPoint(move, vertex.position);
    to++;
  }
}

}  // namespace

// One mesh with one material, texture and layer. It owns the mesh and destroys it with itself, so
// whoever hands the mesh on must take it out first, as ShareOut() does.
struct DrawPanel::DrawCall {
  Ref<Mesh> mesh;
  Ref<Material> material;
  Ref<Texture> texture;
  int32_t layer = 0;
  // Counted up by ShareOut() to keep to the limit, then set by Assemble() to what the mesh holds.
  size_t vertices = 0;
  std::vector<Widget*> widgets;
  bool whole = false;  // its mesh has all of them

  ~DrawCall() {
    if (mesh) DestroyAsset(mesh);
  }
  bool Takes(const Widget& widget) const {
    return material == widget.GetMaterial() && texture == widget.MainTexture() &&
           layer == widget.object.layer;
  }
};

// Both stand here because the vector of unique_ptr needs the complete DrawCall, which the header
// only declares.
DrawPanel::DrawPanel() = default;
DrawPanel::~DrawPanel() = default;

int32_t DrawPanel::DrawCallCount() const { return static_cast<int32_t>(drawCalls.size()); }

void DrawPanel::SetDepth(int32_t newDepth) {
  if (depth == newDepth) return;
  depth = newDepth;
  TheLayout().panelsSorted = false;
  InterfaceChanged();
}
// Marks nothing as changed: Build() multiplies only the widgets' own alphas into geometry, while
// Draw() puts the panel's into the tint.
void DrawPanel::SetAlpha(float newAlpha) { alpha = newAlpha; }

void DrawPanel::SetClipping(Clipping newClipping) { clipping = newClipping; }
void DrawPanel::SetBaseClipRegion(Vector4 region) {
  if (region == baseClipRegion) return;
  baseClipRegion = region;
  InterfaceChanged();
  // Told after the new region is stored, so listeners read the new one. Setting an equal region
  // returns earlier and tells nobody.
  ClipMoved(*this);
}
void DrawPanel::SetClipOffset(Vector2 offset) {
  if (offset == clipOffset) return;
  clipOffset = offset;
  InterfaceChanged();
  ClipMoved(*this);
}
void DrawPanel::SetClipSoftness(Vector2 softness) { clipSoftness = softness; }

// Each side falls back by itself: with clipping on, a region of 300 by 0 under a root of 1920 by
// 1080 gives 300 by 1080. Without a region both sides are the screen's.
Vector2 DrawPanel::ViewSize() const {
  Vector2 size(baseClipRegion.z, baseClipRegion.w);
  if (!HasRegion() || size.x <= 0 || size.y <= 0) {
    UIRoot* root = UIRoot::Of(object);
    Vector2 screen = root ? root->Size() : Vector2(1920, 1080);
    if (!HasRegion() || size.x <= 0) size.x = screen.x;
    if (!HasRegion() || size.y <= 0) size.y = screen.y;
  }
  return size;
}

Vector4 DrawPanel::FinalClipRegion() const {
  Vector2 center(0);
  if (HasRegion()) {
    center = Vector2(baseClipRegion) + clipOffset;
  } else if (UIRoot* root = UIRoot::Of(object)) {
    // Without a region the area is the screen, so its centre is the root's origin seen from this
    // panel, wherever the panel has moved.
    center = TransformPoint(SpaceToSpace(root->object, &object), Vector3(0));
  }
  return Vector4(center, ViewSize());
}

Corners DrawPanel::LocalCorners() const {
  Vector4 region = FinalClipRegion();
  Vector2 low = Vector2(region) - Vector2(region.z, region.w) / 2.0f;
  Vector2 high = low + Vector2(region.z, region.w);
  // Bottom left, top left, top right, bottom right. The region (0, 0, 300, 200) starts at (-150,
  // -100) and goes on to (-150, 100).
  return {Vector3(low, 0), Vector3(low.x, high.y, 0), Vector3(high, 0), Vector3(high.x, low.y, 0)};
}

Vector4 DrawPanel::ClearArea() const {
  Vector4 region = FinalClipRegion();
  Vector2 half = Vector2(region.z, region.w) / 2.0f;
  // The softness comes off every side: 300 by 200 around 0 with softness (4, 4) leaves -146 to 146
  // across and -96 to 96 up.
  if (clipping == Clipping::Soft) half -= clipSoftness;
  return {Vector2(region) - half, Vector2(region) + half};
}

Vector2 DrawPanel::CalculateConstrainOffset(Vector2 minimum, Vector2 maximum) const {
  Vector4 area = ClearArea();
  return ConstrainRect(minimum, maximum, Vector2(area), Vector2(area.z, area.w));
}

bool DrawPanel::Shows(Vector3 worldPoint) const {
  if (HasClipping()) {
    Vector4 region = FinalClipRegion();
    // Twice the distance from the centre is held against the full size, so a point 150 from the
    // centre of a region 300 wide is on the edge and still shown.
    Vector2 way = glm::abs(Vector2(object.PointToLocal(worldPoint)) - Vector2(region)) * 2.0f;
    if (way.x > region.z || way.y > region.w) return false;
  }
  const DrawPanel* above = object.Parent() ? Find(*object.Parent()) : nullptr;
  return !above || above->Shows(worldPoint);
}

void DrawPanel::SetPlace(float left, float bottom, float right, float top) {
  // The region stands still while a scroll view moves the panel below it.
  Vector2 center =
      (Vector2(left, bottom) + Vector2(right, top)) / 2.0f - Vector2(object.LocalPosition()) - clipOffset;
  // FinalClipRegion() adds the offset again, so it is taken off here. With left 0, right 400,
  // local x 50 and offset 20 the stored centre is 130; the final one is 150, which is 200 in the
  // parent's space.
  SetBaseClipRegion(Vector4(center, right - left, top - bottom));
}

DrawPanel* DrawPanel::Find(Object& object, bool create) {
  // The search begins on the object itself, so callers that want the panel above another one start
  // from its parent.
  if (DrawPanel* found = object.GetAbove<DrawPanel>()) return found;
  if (!create) return nullptr;
  UIRoot* root = UIRoot::Of(object);
  return &(root ? root->object : *object.Root()).Add<DrawPanel>();
}

std::vector<DrawPanel*> DrawPanel::All() {
  TheLayout().SortPanels();
  // A copy, so the caller's list stays as it is when panels come or go while it is walked.
  return TheLayout().panels;
}

void DrawPanel::Describe(Fields& fields) {
  UIRect::Describe(fields);
  fields("depth", depth);
  fields("alpha", alpha);
  fields("clipping", clipping, {"None", "Hard", "Unused", "Soft", "ConstrainOnly"});
  fields("clipRegion", baseClipRegion);
  fields("clipOffset", clipOffset);
  fields("clipSoftness", clipSoftness);
  fields("fixedQueue", fixedQueue);
  fields("sortingLayer", sortingLayer);
}

void DrawPanel::OnEnable() {
  UIRect::OnEnable();
  collected = false;
  TheLayout().Add(*this);
  // The panel above may still hold widgets that now belong to this one. Its next Collect() stops
  // here and leaves them out.
  if (object.Parent())
    if (DrawPanel* above = Find(*object.Parent())) above->Lose();
}

void DrawPanel::OnDisable() {
  UIRect::OnDisable();
  TheLayout().Remove(*this);
  // Destroys the meshes too, through the draw calls. The flags below are cleared with the lists,
  // so everything is built anew once the panel is back.
  drawCalls.clear();
  nodes.clear();
  drawn.clear();
  widgets.clear();
  collected = ordered = sorted = false;
  // Without this component its widgets belong to the next panel above.
  if (object.Parent())
    if (DrawPanel* above = Find(*object.Parent())) above->Lose();
}

void DrawPanel::ParentHasChanged() { TheLayout().panelsSorted = false; }

// Only marks the nodes as out of date, so many changes in a row cost a single Collect().
void DrawPanel::Lose() {
  collected = false;
  InterfaceChanged();
}

void DrawPanel::RebuildAll() {
  // Asking through Widgets() collects first, so widgets that have just come are marked as well.
  for (Widget* widget : Widgets()) widget->MarkAsChanged();
}

const std::vector<Widget*>& DrawPanel::Widgets() {
  if (!collected) Collect();
  if (!ordered) Order();
  return widgets;
}

void DrawPanel::Collect() {
  TheLayout().work.panelsCollected++;
  std::vector<Ref<Widget>> before = std::exchange(members, {});
  // Another panel may have claimed the widget since, and then its claim must stand.
  for (const Ref<Widget>& widget : before)
    if (widget && widget->panel == this) widget->panel = nullptr;
  std::vector<Node> found;
  found.reserve(nodes.size());
  // Goes down depth first, so a parent's index is always below its children's. NoticeMoves() and
  // Build() rely on this to finish in one pass.
  auto visit = [&](auto& self, Object& place, int32_t parent) -> void {
    size_t first = found.size();
    bool carries = false;
    for (Component* component : place.Components()) {
      if (&place != &object && dynamic_cast<DrawPanel*>(component)) {
        // The panel component may come after widgets on the same object, so nodes already put in
        // for this object are dropped again. Its children are never visited.
        found.resize(first);
        return;
      }
      auto* widget = dynamic_cast<Widget*>(component);
      if (!widget || !widget->IsLive()) continue;
      found.push_back({&place, place.Parent(), parent, widget});
      carries = true;
    }
    // An object without a widget gets a node for now, since its matrix counts for the widgets
    // below it.
    if (!carries) found.push_back({&place, place.Parent(), parent, nullptr});
    size_t end = found.size();
    for (Object* child : place.Children())
      if (child->IsActiveInScene()) self(self, *child, static_cast<int32_t>(first));
    if (!carries && found.size() == end) found.resize(first);
  };
  visit(visit, object, -1);
  nodes = std::move(found);
  for (const Node& node : nodes) {
    if (!node.widget) continue;
    node.widget->panel = this;
    members.push_back(node.widget);
  }
  collected = true;
  ordered = sorted = false;
  // Comes after the new members are claimed, so that only widgets left without a panel are told.
  for (const Ref<Widget>& widget : before)
    if (widget && !widget->panel) widget->ParentHasChanged();
}

void DrawPanel::Order() {
  drawn.clear();
  for (size_t i = 0; i < nodes.size(); i++)
    if (nodes[i].widget) drawn.push_back(static_cast<int32_t>(i));
  // The stable sort keeps widgets of equal depth in the order of the hierarchy. Nodes 1, 2 and 4
  // with depths 2, 0 and 2 are drawn as 2, 1, 4.
  std::stable_sort(drawn.begin(), drawn.end(),
                   [&](int32_t a, int32_t b) { return nodes[a].widget->depth < nodes[b].widget->depth; });
  widgets.clear();
  for (int32_t index : drawn) {
    nodes[index].widget->order = static_cast<int32_t>(widgets.size());
    widgets.push_back(nodes[index].widget);
  }
  ordered = true;
  sorted = false;
}

// Brings each node's matrix up to date, and touches only nodes that moved or stand below one that
// did. Stopping halfway leaves the rest old, so after false the nodes are of no use until
// collected again.
bool DrawPanel::NoticeMoves() {
  for (Node& node : nodes) {
    Object* place = node.object;
    if (place == &object) continue;  // to its own widgets a panel stands still
    if (!place) return false;
    const Node* parent = node.parent < 0 ? nullptr : &nodes[node.parent];
    // Parents come first, so the parent's `moved` is already that of this pass and carries on down
    // the branch.
    node.moved = node.version != place->LocalVersion() || (parent && parent->moved);
    if (!node.moved) continue;
    if (place->Parent() != node.above) return false;
    node.version = place->LocalVersion();
    node.toPanel = parent ? parent->toPanel * place->LocalMatrix() : place->LocalMatrix();
  }
  return true;
}

void DrawPanel::Build() {
  if (!ordered) Order();
  LayoutWork& work = TheLayout().work;
  std::vector<int32_t> stale;
  for (size_t i = 0; i < nodes.size(); i++) {
    Node& node = nodes[i];
    float above = node.parent < 0 ? 1 : nodes[node.parent].alpha;
    // What comes from above, times the widget's own alpha, goes on to the nodes below: 0.5 above a
    // widget of 0.4 hands down 0.2. A node without a widget passes it on as it is.
    node.alpha = above;
    if (!node.widget) continue;
    Widget& widget = *node.widget;
    node.alpha *= widget.color.a;
    // Alpha is part of the filled geometry, so a change above means a new fill. A mere move keeps
    // the geometry and only copies it to another place.
    bool fill = widget.changed || widget.aboveAlpha != above;
    if (fill) {
      widget.aboveAlpha = above;
      Guarded(widget.Type().name, [&] { widget.Fill(); });
      work.widgetsFilled++;
    } else if (widget.drawnAt == node.toPanel) {
      continue;
    } else {
      work.widgetsMoved++;
    }
    widget.drawnAt = node.toPanel;
    stale.push_back(static_cast<int32_t>(i));
    // As long as it stays where it was, nothing that it overlaps is new to it.
    if (!sorted) continue;
    // The widget has gained its first geometry or lost all of it, so it has to enter or leave the
    // draw calls.
    if (widget.geometry.empty() != (widget.drawCall < 0)) {
      sorted = false;
    } else if (widget.drawCall >= 0) {
      // `room` is the extent at the last sharing out. Moving or shrinking inside it cannot create
      // a new overlap, so the draw calls may stay.
      sorted = drawCalls[widget.drawCall]->Takes(widget) && Contains(widget.room, ExtentOf(widget));
    }
  }
  if (!sorted) ShareOut();
  for (int32_t index : stale) {
    Widget& widget = *nodes[index].widget;
    if (widget.drawCall < 0) continue;
    DrawCall& call = *drawCalls[widget.drawCall];
    if (!call.whole) continue;
    // With the same count the vertices are written over in place. Otherwise, say 20 grown to 24,
    // all that follow in the mesh would shift, so the whole call is assembled again.
    if (widget.geometry.size() != widget.vertexCount) {
      call.whole = false;
      continue;
    }
    CopyMoved(widget.geometry, widget.drawnAt, call.mesh->vertices.data() + widget.firstVertex);
    call.mesh->Changed();
  }
  for (auto& call : drawCalls)
    if (!call->whole) Assemble(*call);
}

Vector4 DrawPanel::ExtentOf(const Widget& widget) {
  Vector2 low(1e30f), high(-1e30f);
  // All four corners are needed, since turning can make any of them the outermost. A widget from
  // (-50, -10) to (50, 10) turned by 90 degrees reaches from (-10, -50) to (10, 50).
  for (Vector2 corner : {widget.low, widget.high, Vector2(widget.low.x, widget.high.y),
                         Vector2(widget.high.x, widget.low.y)}) {
    Vector2 place(TransformPoint(widget.drawnAt, Vector3(corner, 0)));
    low = glm::min(low, place);
    high = glm::max(high, place);
  }
  return {low, high};
}

// Takes the widgets in drawing order and puts each into the earliest draw call that keeps it above
// what it covers, opening a new one at the end when none fits.
void DrawPanel::ShareOut() {
  Vector4 area(1e30f, 1e30f, -1e30f, -1e30f);
  for (Widget* widget : widgets) {
    if (widget->geometry.empty()) continue;
    widget->room = ExtentOf(*widget);
    area = {glm::min(Vector2(area), Vector2(widget->room)),
            glm::max(Vector2(area.z, area.w), Vector2(widget->room.z, widget->room.w))};
  }
  OverlapFinder finder(area);
  std::vector<std::unique_ptr<DrawCall>> before = std::exchange(drawCalls, {});
  for (Widget* widget : widgets) {
    int32_t index = -1;
    if (!widget->geometry.empty()) {
      // A widget may join any draw call that comes after all that it covers.
      index = 0;
      // The finder holds only widgets drawn earlier. Starting at the last call among those covered
      // is enough, because within one call later widgets lie over earlier ones.
      finder.VisitOverlapped(widget->room, [&](int32_t covered) { index = std::max(index, covered); });
      size_t count = widget->geometry.size();
      while (index < DrawCallCount() &&
             !(drawCalls[index]->Takes(*widget) && drawCalls[index]->vertices + count <= mostVertices))
        index++;
      // Say A is in call 0 and B, with another texture, in call 1. A third widget with A's texture
      // joins call 0 if it is clear of B, but over B it opens call 2. A widget larger than the
      // limit also gets a new call.
      if (index == DrawCallCount()) {
        auto call = std::make_unique<DrawCall>();
        call->material = widget->GetMaterial();
        call->texture = widget->MainTexture();
        call->layer = widget->object.layer;
        drawCalls.push_back(std::move(call));
      }
      drawCalls[index]->vertices += count;
      drawCalls[index]->widgets.push_back(widget);
      finder.Add(widget->room, index);
    }
    // A call that keeps all its widgets keeps its mesh, as long as each of them was in it.
    widget->wasInDrawCall = std::exchange(widget->drawCall, index);
  }
  for (size_t i = 0; i < drawCalls.size(); i++) {
    DrawCall& call = *drawCalls[i];
    if (i >= before.size()) continue;
    // Meshes pass on by position, even to calls with other widgets, which Assemble() then fills
    // anew. Taking the mesh out keeps the old call from destroying it; calls left over destroy
    // theirs when `before` goes.
    call.mesh = std::exchange(before[i]->mesh, nullptr);
    call.whole = before[i]->whole && before[i]->widgets == call.widgets &&
                 std::ranges::all_of(call.widgets, [&](Widget* widget) {
                   return widget->wasInDrawCall == static_cast<int32_t>(i);
                 });
  }
  sorted = true;
}

void DrawPanel::Assemble(DrawCall& call) {
  TheLayout().work.drawCallsBuilt++;
  if (!call.mesh) call.mesh = &Mesh::Create("widgets");
  Mesh& mesh = *call.mesh;
  size_t count = 0;
  for (Widget* widget : call.widgets) {
    // Build() later uses this place and count to write a single widget's vertices over in the
    // finished mesh.
    widget->firstVertex = count;
    widget->vertexCount = widget->geometry.size();
    count += widget->vertexCount;
  }
  mesh.vertices.resize(count);
  for (Widget* widget : call.widgets)
    CopyMoved(widget->geometry, widget->drawnAt, mesh.vertices.data() + widget->firstVertex);
  size_t quads = mesh.triangles.size() / 6;
  // Four vertices make a quad of two triangles, six indices, so geometry must come in fours.
  mesh.triangles.resize(count / 4 * 6);
  // Indices depend only on the quad's number, so those already there stay valid. Growing from 3
  // quads to 5 writes just the last two, beginning with 12, 13, 14, 14, 15, 12.
  for (; quads < count / 4; quads++) {
    uint32_t first = static_cast<uint32_t>(quads * 4);
    const uint32_t corners[] = {first, first + 1, first + 2, first + 2, first + 3, first};
    std::copy(std::begin(corners), std::end(corners), mesh.triangles.begin() + quads * 6);
  }
  mesh.Changed();
  call.vertices = count;
  call.whole = true;
}

void DrawPanel::Draw(std::vector<DrawItem>& items) {
  float finalAlpha = FinalAlpha();
  if (finalAlpha <= 0 || drawCalls.empty()) return;
  clips.clear();
  for (DrawPanel* panel = this; panel && clips.size() < mostClips;
       panel = panel->object.Parent() ? Find(*panel->object.Parent()) : nullptr) {
    if (!panel->HasClipping()) continue;
    Vector4 region = panel->FinalClipRegion();
    // A hard edge is passed on as a soft one of width 0.
    Vector2 softness = panel->clipping == Clipping::Soft ? panel->clipSoftness : Vector2(0);
    clips.push_back({panel->object.ToLocal(), Vector2(region), Vector2(region.z, region.w), softness});
  }
  for (size_t i = 0; i < drawCalls.size(); i++) {
    const DrawCall& call = *drawCalls[i];
    DrawItem item;
    item.mesh = call.mesh;
    item.material = call.material;
    item.texture = call.texture;
    // The panel's place enters here alone, so a moved panel draws the same meshes with another
    // matrix.
    item.toWorld = object.ToWorld();
    item.tint = {1, 1, 1, finalAlpha};
    item.layer = call.layer;
    // Follows the order of the draw calls, so later ones cover earlier ones: from 3000, the third
    // call gets 3002.
    item.queue = renderQueue + static_cast<int32_t>(i);
    item.sortingLayer = sortingLayer;
    item.clips = clips;
    items.push_back(item);
  }
}

}  // namespace Engine
