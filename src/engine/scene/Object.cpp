/*
 * Builds the tree of scene objects: making and cloning them, finding them, switching them on and
 * off, moving them between parents and working out their world poses. An object's activeInScene is
 * derived from its own flag and its parent, and is brought up to date by RefreshActive, which then
 * tells the components. World matrices are computed when asked for and kept; the counter
 * poseChanges and the version numbers on each object tell whether a kept one still holds. Objects
 * without a parent stand in the world's list of roots instead.
 */
#include "engine/scene/Object.h"

#include <stdexcept>
#include <unordered_map>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

// Counts every change of a pose or a parent anywhere: while it stands, every matrix that was checked is good.
constinit uint64_t poseChanges = 1;

class CloneMapping : public FieldMapping {
 public:
  std::unordered_map<const Referable*, Referable*> copies;

  // What was not cloned maps to itself, which keeps references that lead out of the tree.
  Referable* Copied(Referable* original) const override {
    auto found = copies.find(original);
    return found == copies.end() ? original : found->second;
  }
};

}  // namespace

Object& Object::Create(std::string name, Object* parent) {
  World& world = TheWorld();
  Object* object = new Object;
  object->name = std::move(name);
  if (parent) {
    object->parent = parent;
    object->layer = parent->layer;
    parent->children.push_back(object);
    // Set directly, without RefreshActive, as the new object has no components to tell yet.
    object->activeInScene = parent->activeInScene;
  } else {
    world.AddRoot(*object);
    object->activeInScene = !object->asleep;
  }
  return *object;
}

Object& Object::Clone(const Object& original, Object* parent) {
  CloneMapping mapping;
  // Fields are copied in a second pass over these pairs, once the mapping is complete: a component
  // may refer to an object that is cloned after it.
  std::vector<std::pair<const Component*, Component*>> components;
  // The copy is built asleep, so that no callback sees it half made.
  auto copyTree = [&](auto& self, const Object& from, Object* above) -> Object& {
    Object& to = Create(from.name, above);
    mapping.copies[&from] = &to;
    to.tag = from.tag;
    to.layer = from.layer;
    to.active = from.active;
    to.localPosition = from.localPosition;
    to.localRotation = from.localRotation;
    to.localScale = from.localScale;
    for (const Component* component : from.components) {
      if (component->destroying) continue;
      Component& copy = to.Add(*component->type);
      copy.enabled = component->enabled;
      mapping.copies[component] = &copy;
      components.emplace_back(component, &copy);
    }
    for (const Object* child : from.children)
      if (!child->destroying) self(self, *child, &to);
    return to;
  };
  Object* copy;
  {
    World::Sleep sleep;
    // Made as a root first, even when there is a parent, so that nothing of it is live before its
    // fields are filled.
    copy = &copyTree(copyTree, original, nullptr);
  }
  for (auto [from, to] : components) {
    Fields source, target;
    // Describe takes the component as changeable because it hands out addresses of its fields;
    // here the source is only described to be read from.
    const_cast<Component*>(from)->Describe(source);
    to->Describe(target);
    // Both lists are matched by place, not by name. This needs a Describe that names the same
    // fields in the same order for any two components of one type.
    for (size_t i = 0; i < source.all.size(); i++)
      source.all[i].kind->copy(target.all[i], source.all[i], mapping);
  }
  copy->name += "(Clone)";
  // The sleep above is over, so the count now tells only of sleeps around this call. If there is
  // none, the copy wakes in the refresh that follows, either in SetParent or directly.
  copy->asleep = TheWorld().sleeping > 0;
  if (parent) {
    copy->SetParent(parent, false);
  } else {
    copy->RefreshActive();
  }
  return *copy;
}

// The first name of the path may match at any depth, not just among the roots. Searching goes
// depth first and leaves out everything below an inactive object.
Object* Object::FindInScene(std::string_view path) {
  auto follow = [](auto& self, Object& place, std::string_view way) -> Object* {
    size_t slash = way.find('/');
    if (!place.activeInScene || place.destroying || place.name != way.substr(0, slash)) return nullptr;
    if (slash == way.npos) return &place;
    // Siblings may share a name, so a dead end in one goes on to the next. For "A/B", an A without
    // a B does not end the search.
    for (Object* child : place.children)
      if (Object* found = self(self, *child, way.substr(slash + 1))) return found;
    return nullptr;
  };
  auto search = [&](auto& self, Object& place) -> Object* {
    if (!place.activeInScene) return nullptr;
    if (Object* found = follow(follow, place, path)) return found;
    for (Object* child : place.children)
      if (Object* found = self(self, *child)) return found;
    return nullptr;
  };
  for (Object* root : TheWorld().Roots())
    if (Object* found = search(search, *root)) return found;
  return nullptr;
}

std::vector<Object*> Object::FindAllByTag(std::string_view tag) {
  std::vector<Object*> found;
  auto search = [&](auto& self, Object& place) -> void {
    if (!place.activeInScene) return;
    if (place.tag == tag) found.push_back(&place);
    for (Object* child : place.children) self(self, *child);
  };
  for (Object* root : TheWorld().Roots()) search(search, *root);
  return found;
}

// The components are told only if the state in the scene changes; under an inactive parent just
// the flag is kept until the parent comes on.
void Object::SetActive(bool newActive) {
  active = newActive;
  RefreshActive();
}

void Object::RefreshActive() {
  Object* self = this;
  RefreshActive({&self, 1});
}

void Object::RefreshActive(std::span<Object* const> objects) {
  // The trees change as a whole first: a callback on the top of one finds what is below it active.
  std::vector<Ref<Object>> changed;
  for (Object* object : objects) object->MarkActive(changed);
  // Held as Refs and tested on every turn, since a callback may also do away with an object
  // further down the list.
  for (const Ref<Object>& object : changed)
    // A callback may add components and children, or switch this object again.
    for (size_t i = 0; object && i < object->components.size(); i++) object->components[i]->RefreshLive();
}

// Updates the tree from the top and collects the changed objects, parents before children. It
// calls no component.
void Object::MarkActive(std::vector<Ref<Object>>& changed) {
  // Sleep counts only at a root; whatever is below gets it through its parent.
  bool now = active && (parent ? parent->activeInScene : !asleep);
  // The children depend on this value alone besides their own flags, so with no change here there
  // is none to pass on.
  if (now == activeInScene) return;
  activeInScene = now;
  if (!now) timesDeactivated++;
  changed.push_back(this);
  for (Object* child : children) child->MarkActive(changed);
}

Object* Object::Root() const {
  const Object* place = this;
  while (place->parent) place = place->parent;
  return const_cast<Object*>(place);
}

void Object::SetParent(Object* newParent, bool keepWorldPose) {
  if (newParent == parent || ending) return;
  // IsBelow counts the object itself too, so this also refuses making it its own parent. A ring
  // would make the walks up to the root endless.
  if (newParent && newParent->IsBelow(this))
    throw std::logic_error("\"" + name + "\" cannot move below itself");
  // Read before the object is unhooked, while the old parent still takes part in the result.
  Vector3 position = Position(), scale = WorldScale();
  Quaternion rotation = Rotation();
  if (parent) {
    std::erase(parent->children, this);
  } else {
    TheWorld().RemoveRoot(*this);
  }
  parent = newParent;
  if (parent) {
    parent->children.push_back(this);
  } else {
    TheWorld().AddRoot(*this);
  }
  if (keepWorldPose) {
    Vector3 above = parent ? parent->WorldScale() : Vector3(1);
    // Divided per axis: a world scale of 6 under a parent of 3 becomes 2. Under a parent squeezed
    // to 0 no local scale can restore it, so 0 avoids the division.
    for (int i = 0; i < 3; i++) localScale[i] = above[i] == 0 ? 0 : scale[i] / above[i];
    // Needed even though the setters follow: they do nothing when the local value stays equal, and
    // localScale was written past its setter. The new parent's version may also happen to equal
    // the old one's, so only localChanged makes sure that the matrix is rebuilt.
    PoseChanged();
    SetRotation(rotation);
    SetPosition(position);
  } else {
    PoseChanged();
  }
  // The new parent may be active where the old one was not, or the other way round.
  RefreshActive();
}

Object* Object::Child(int32_t index) const {
  return index >= 0 && index < ChildCount() ? children[index] : nullptr;
}

// Starts at the direct children, unlike FindInScene, and finds inactive ones as well. Like there,
// children of equal name are tried in turn.
Object* Object::FindChild(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  for (Object* child : children) {
    if (child->name != first || child->destroying) continue;
    if (slash == path.npos) return child;
    if (Object* found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// Tries this object first and then all below it, depth first. An object being destroyed hides its
// whole branch.
Object* Object::FindBelow(std::string_view childName) const {
  if (destroying) return nullptr;
  if (name == childName) return const_cast<Object*>(this);
  for (Object* child : children)
    if (Object* found = child->FindBelow(childName)) return found;
  return nullptr;
}

bool Object::IsBelow(const Object* other) const {
  for (const Object* place = this; place; place = place->parent)
    if (place == other) return true;
  return false;
}

int32_t Object::SiblingIndex() const {
  const std::vector<Object*>& siblings = parent ? parent->children : TheWorld().roots;
  return static_cast<int32_t>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int32_t index) {
  if (!parent) return;  // roots stand in no order that anything shows
  std::vector<Object*>& siblings = parent->children;
  // Taken out first, so the index counts among the others: moving A to 2 in A, B, C gives B, C, A.
  std::erase(siblings, this);
  index = std::clamp<int32_t>(index, 0, static_cast<int32_t>(siblings.size()));
  siblings.insert(siblings.begin() + index, this);
}

void Object::SetAsLastSibling() {
  // The count is one past the last place once this object is taken out; the clamp brings it back,
  // from 3 to 2 among three.
  if (parent) SetSiblingIndex(parent->ChildCount());
}

void Object::SetLayerBelow(int32_t newLayer) {
  layer = newLayer;
  for (Object* child : children) child->SetLayerBelow(newLayer);
}

std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

// Marks just this object. Those below are not visited: the raised counter makes them check again,
// and they notice the parent's new version in ToWorld.
void Object::PoseChanged() {
  localChanged = true;
  localVersion++;
  poseChanges++;
}

uint64_t Object::PoseChanges() { return poseChanges; }

void Object::SetLocalPosition(Vector3 position) {
  // Setting an equal value must not raise the counter, or every kept matrix in the scene would
  // have to be checked again.
  if (position == localPosition) return;
  localPosition = position;
  PoseChanged();
}
void Object::SetLocalRotation(Quaternion rotation) {
  if (rotation == localRotation) return;
  localRotation = rotation;
  PoseChanged();
}
void Object::SetLocalScale(Vector3 scale) {
  if (scale == localScale) return;
  localScale = scale;
  PoseChanged();
}
void Object::ResetPose() {
  SetLocalPosition(Vector3(0));
  SetLocalRotation(Quaternion(1, 0, 0, 0));
  SetLocalScale(Vector3(1));
}

// Quick when no pose has changed anywhere since the last check. Otherwise it goes up to the root
// first and rebuilds on the way down only where something differs.
const Matrix& Object::ToWorld() const {
  if (checkedAt == poseChanges) return world;
  uint32_t above = 0;
  if (parent) {
    // Called for its effect: it brings the parent's matrix and version up to date before both are
    // read.
    parent->ToWorld();
    above = parent->worldVersion;
  }
  // If the parent went from version 4 to 5, a child that remembers 4 rebuilds and raises its own
  // version, which passes the change on to its children. In branches that did not move the numbers
  // agree and the matrix stays.
  if (localChanged || above != parentVersion) {
    Matrix local = LocalMatrix();
    world = parent ? parent->world * local : local;
    worldVersion++;
    parentVersion = above;
    localChanged = false;
  }
  checkedAt = poseChanges;
  return world;
}

Matrix Object::ToLocal() const {
  const Matrix& matrix = ToWorld();
  // What is squeezed to nothing has no way back: everything is at its origin.
  if (glm::determinant(matrix) == 0) return PoseMatrix(Vector3(0), Quaternion(1, 0, 0, 0), Vector3(0));
  return glm::inverse(matrix);
}

// Multiplied up through the parents and not taken from the matrix, where scale is mixed in.
// WorldScale likewise multiplies axis by axis and leaves rotations between the levels out of
// account.
Quaternion Object::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }
Vector3 Object::WorldScale() const { return parent ? parent->WorldScale() * localScale : localScale; }
void Object::SetPosition(Vector3 position) {
  SetLocalPosition(parent ? parent->PointToLocal(position) : position);
}
void Object::SetRotation(Quaternion rotation) {
  // Undoes the parent's rotation from the left, so that Rotation, which multiplies it on again,
  // returns the given one.
  SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

}  // namespace Engine
