// Placing objects in the scene's tree, finding them there, and the layers in which cameras see them.
#pragma once

#include <string_view>

#include "Code/Framework/core/Names.h"
#include "engine/scene/Object.h"

namespace Frame::Utils {

struct SceneObjectUtils {
  // Keeps the pose in the world, or else takes the parent's. Nothing happens when either is none.
  static void SetParent(Engine::Object* child, Engine::Object* parent, bool resetPos);
};

}  // namespace Frame::Utils

namespace HotFix_Project {

struct SceneObjectUtils {
  // The same, where no parent means the top of the scene.
  static void SetParent(Engine::Object* child, Engine::Object* parent, bool reset);
  // Below the root, at any depth when asked: in the order of the hierarchy.
  static Engine::Object* FindChildByName(const Engine::Object* root, std::string_view targetName,
                                         bool isContainSubDir);
  // Puts the parent between the child and what is above it. Nothing moves in the world.
  static void SetParentToCurrentPos(Engine::Object* child, Engine::Object* parent);
};

struct LayerUtils {
  static constexpr int32_t LAYER_DEFAULT = 0, LAYER_IGNORE_RAYCAST = 2, LAYER_UI = 5, LAYER_TERRAIN = 8,
                           LAYER_UIKIT = 9, LAYER_FORCEGROUND = 10, LAYER_GUIDE_TOP_UI = 11,
                           LAYER_UI3DMODEL = 12, LAYER_CITY_WALL = 13, LAYER_DROPS = 14, LAYER_UI3D = 15,
                           LAYER_UI3D_TOP = 16, LAYER_DONT_SHOW = 31;

  static void SetLayer(Engine::Object* object, int32_t layer, bool isSetChild);
  static void SetLayerFromParent(Engine::Object* object);  // of all below it too
};

}  // namespace HotFix_Project
