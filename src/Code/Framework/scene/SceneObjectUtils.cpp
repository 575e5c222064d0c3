/*
 * Moves objects about in the scene's tree, searches it by name and sets layers, mostly as thin
 * checks around Engine::Object. The SetParent of Frame::Utils forwards to the other one, after
 * turning away a missing parent and an object that would become its own.
 */
#include "Code/Framework/scene/SceneObjectUtils.h"

namespace Frame::Utils {

void SceneObjectUtils::SetParent(Engine::Object* child, Engine::Object* parent, bool resetPos) {
  if (parent && child != parent) HotFix_Project::SceneObjectUtils::SetParent(child, parent, resetPos);
}

}  // namespace Frame::Utils

namespace HotFix_Project {

using Engine::Object;

void SceneObjectUtils::SetParent(Object* child, Object* parent, bool reset) {
  if (!child) return;
  child->SetParent(parent);
  if (reset) child->ResetPose();
}

// Searches depth first: all that lies below one child comes before the next child, so a deep match
// under the first child wins over a direct second child.
Object* SceneObjectUtils::FindChildByName(const Object* root, std::string_view targetName,
                                          bool isContainSubDir) {
  if (!root || targetName.empty()) return nullptr;
  for (Object* child : root->Children()) {
    if (child->name == targetName) return child;
    if (!isContainSubDir) continue;
    if (Object* found = FindChildByName(child, targetName, true)) return found;
  }
  return nullptr;
}

// Both objects must exist. The child's local pose is copied while it still hangs below its old
// parent, as moving it first would change those values.
void SceneObjectUtils::SetParentToCurrentPos(Object* child, Object* parent) {
  parent->SetParent(child->Parent(), false);
  parent->SetLocalPosition(child->LocalPosition());
  parent->SetLocalRotation(child->LocalRotation());
  parent->SetLocalScale(child->LocalScale());
  child->SetParent(parent);
}

void LayerUtils::SetLayer(Object* object, int32_t layer, bool isSetChild) {
  if (!object) return;
  if (isSetChild) return object->SetLayerBelow(layer);
  object->layer = layer;
}

void LayerUtils::SetLayerFromParent(Object* object) {
  if (object && object->Parent()) object->SetLayerBelow(object->Parent()->layer);
}

}  // namespace HotFix_Project
