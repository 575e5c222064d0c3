// The one finger of the guide. It points at a part of the interface or at a tile of the map, and stays there
// until it is sent elsewhere or hidden.
#pragma once

#include "engine/base/Math.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

struct GuideEntity {
  static Engine::Object* GuideFinger();  // shown, above all screens; none where its template is missing
  static void PointAt(const Engine::Object& part);
  static void PointAt(Engine::Vector3 place);  // of the interface
  static void PointAtTile(Engine::Vector2Int tile);
  static void HideFinger();
  // Over a tile where things are to be fetched: how often that was done.
  static void ShowCollectionAt(Engine::Vector2Int tile);
  static void HideCollection();
};

}  // namespace HotFix_Project
