/*
 * Finds the object under a screen point by sending a ray through the cameras and testing the areas
 * that are enabled at the moment. Touchables enter and leave the router's list as they are enabled
 * and disabled; PickAt chooses the camera, PickThrough the best area seen through it. Interface
 * areas compete by rank and then by distance, scene areas by distance alone.
 */
#include "engine/input/Picker.h"

#include <limits>

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/input/InterfaceOrder.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

constinit Global<InterfaceOrder> interfaceOrder;

}  // namespace

void SetInterfaceOrder(const InterfaceOrder& order) { *interfaceOrder = order; }

void Touchable::OnEnable() { TheTouchRouter().Enlist(*this); }
void Touchable::OnDisable() { TheTouchRouter().Delist(*this); }

// Cuts the ray with three pairs of faces in the object's own space; it is inside the box from the
// last entry to the first exit. In an unscaled object, a box of size 2 and a ray that starts 5
// before its centre, straight at it, give 4 to 6, and the answer is 4.
float BoxCollider::Hit(const Ray& ray) const {
  Matrix toLocal = object.ToLocal();
  Vector3 origin = TransformPoint(toLocal, ray.origin) - center;
  Vector3 direction = TransformDirection(toLocal, ray.direction);
  if (direction == Vector3(0)) return -1;  // the object is squeezed to nothing
  float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
  for (int axis = 0; axis < 3; axis++) {
    float half = std::fabs(size[axis]) / 2;
    if (std::fabs(direction[axis]) < 1e-9f) {
      // A ray parallel to these faces never crosses them, so it must start between them.
      if (std::fabs(origin[axis]) > half) return -1;
      continue;
    }
    float one = (-half - origin[axis]) / direction[axis], other = (half - origin[axis]) / direction[axis];
    enter = std::max(enter, std::min(one, other));
    leave = std::min(leave, std::max(one, other));
  }
  // Who stands inside a box looks past it.
  return enter <= leave && enter >= 0 ? enter : -1;
}

int64_t BoxCollider::Rank() const { return interfaceOrder->rank(object); }

void BoxCollider::Describe(Fields& fields) {
  fields("center", center);
  fields("size", size);
}

Pick PickThrough(const Camera& camera, Vector2 screenPoint, int32_t layerMask, float reach,
                 const PickFilter& filter) {
  Ray ray = camera.ScreenRay(screenPoint);
  const Touchable* best = nullptr;
  int64_t bestRank = 0;
  float bestDistance = reach;
  for (const Touchable* area : TheTouchRouter().Areas()) {
    if (!(layerMask & (1 << area->object.layer))) continue;
    float distance = area->Hit(ray);
    if (distance < 0 || distance > reach) continue;
    if (camera.isInterface && !interfaceOrder->shows(area->object, ray.At(distance))) continue;
    if (filter && !filter(area->object)) continue;
    int64_t rank = camera.isInterface ? area->Rank() : 0;
    // On a full tie the area found first stays.
    if (best && (rank < bestRank || (rank == bestRank && distance >= bestDistance))) continue;
    best = area;
    bestRank = rank;
    bestDistance = distance;
  }
  if (!best) return {};
  return {&best->object, &camera, camera.isInterface, ray.At(bestDistance), bestDistance};
}

Pick PickAt(Vector2 screenPoint, const PickFilter& filter) {
  const Device& device = TheDevice();
  Vector2 share = screenPoint / Vector2(device.screenWidth, device.screenHeight);
  std::vector<Camera*> cameras = Camera::All();
  // The scene cameras get their turn only when no interface camera has a hit. The first hit ends
  // the search, however near an object seen by a later camera may be.
  for (bool isInterface : {true, false}) {
    for (size_t i = cameras.size(); i-- > 0;) {
      const Camera& camera = *cameras[i];
      if (camera.isInterface != isInterface || camera.target || !camera.viewport.Contains(share)) continue;
      if (Pick pick = PickThrough(camera, screenPoint, camera.cullingMask, 1e9f, filter); pick.object)
        return pick;
    }
  }
  return {};
}

}  // namespace Engine
