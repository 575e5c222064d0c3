/*
 * Shows the guide's pointing finger and its counter of things collected. Each is loaded at first
 * need, then hidden and shown again. The finger either stays where FreeFinger lets it be put, or
 * follows a tile of the map through FollowTile. What they share lies in pointer, whose references
 * are tested before use, as a load may fail.
 */
#include "features/guide/GuideEntity.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "features/guide/GuideGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/PointingHand.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object;

namespace {

constexpr const char* FINGER_PATH = "Res/Prefabs/Guide/GuideObj.prefab";
constexpr const char* COLLECTION_OBJ_PATH = "Res/Prefabs/Guide/GuideCollectionCount.prefab";

struct Pointer {
  Engine::Ref<Object> finger, collection;
  Engine::Ref<Object> tile;  // an empty object on the map, which one of them follows
};
constinit Engine::Global<Pointer> pointer;

void FollowTile(Object& view, Engine::Vector2Int tile) {
  // The finger and the counter share this one object, so placing either of them moves it.
  if (!pointer->tile) pointer->tile = &Object::Create("CityBaseInfoFollowContainer");
  pointer->tile->SetPosition(MapUtils::GridPosToWorldPos(tile.x, tile.y, true));
  UIComponentUtils::AddFollowTargetComponent(view, pointer->tile, HUDRoot::Get().infoContainer);
}

void ShowNoFrame(const Object& finger) {
  auto* hand = finger.Get<PointingHand>();
  if (!hand) return;
  // A bare spot has no part of the screen that a frame could surround.
  hand->hasFrame = false;
  hand->reach = Engine::Vector2(60);
}

// It stays where it is put.
Object* FreeFinger() {
  Object* finger = GuideEntity::GuideFinger();
  if (!finger) return nullptr;
  // After PointAtTile the finger may still have a follower, which would take it back to the tile.
  // With that switched off, its visibility is set by hand.
  if (auto* follower = finger->Get<UIFollowTarget>()) {
    follower->SetEnabled(false);
    follower->SetVisible(true);
  }
  // PointAtTile gives it to the HUD's container, so it has to come back among the guide's own
  // objects.
  UIManager::AddGuideChild(*finger, false);
  return finger;
}

}  // namespace

Object* GuideEntity::GuideFinger() {
  if (!pointer->finger) {
    pointer->finger = ResourcesManager::LoadSceneObject(FINGER_PATH, true);
    if (pointer->finger) UIManager::AddGuideChild(*pointer->finger, false);
  }
  // Done at each call, which undoes an earlier HideFinger. Callers still have to test for null.
  if (pointer->finger) pointer->finger->SetActive(true);
  return pointer->finger;
}

void GuideEntity::PointAt(const Object& part) {
  Object* finger = FreeFinger();
  auto* hand = finger ? finger->Get<PointingHand>() : nullptr;
  if (hand) hand->PointAt(part);
}

void GuideEntity::PointAt(Engine::Vector3 place) {
  Object* finger = FreeFinger();
  if (!finger) return;
  // A local position, so it counts from the parent that FreeFinger has just set.
  finger->SetLocalPosition(place);
  ShowNoFrame(*finger);
}

void GuideEntity::PointAtTile(Engine::Vector2Int tile) {
  Object* finger = GuideFinger();
  if (!finger) return;
  FollowTile(*finger, tile);
  ShowNoFrame(*finger);
}

void GuideEntity::HideFinger() {
  if (pointer->finger) pointer->finger->SetActive(false);
}

void GuideEntity::ShowCollectionAt(Engine::Vector2Int tile) {
  if (!pointer->collection)
    pointer->collection = ResourcesManager::LoadSceneObject(COLLECTION_OBJ_PATH, true);
  if (!pointer->collection) return;
  pointer->collection->SetActive(true);
  FollowTile(*pointer->collection, tile);
  // Read at this moment, for a text such as "3/5"; nothing here renews the label until the next
  // call.
  const int32_t count = GameData::Instance().GuideData->CollectCount();
  if (auto* label = pointer->collection->GetBelow<Engine::Label>(true))
    label->SetText(Engine::Format("{0}/{1}", {count, GuideConst::GUIDE_COLLECT_NUM}));
}

void GuideEntity::HideCollection() {
  if (pointer->collection) pointer->collection->SetActive(false);
}

// Hides the finger alone; the counter has its own HideCollection.
void GuideUtils::HideGuidePointer() { GuideEntity::HideFinger(); }

}  // namespace HotFix_Project
