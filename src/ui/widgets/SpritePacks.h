// Sprites that a scene object brings along for whoever draws them, found by their names. A pack's groups are
// components beside it, or below it; those of one group share a material.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class UISpriteGroup : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Sprite>> sprites;
  Engine::Ref<Engine::Material> mat;

  void Describe(Engine::Fields& fields) override;
};

class UISpritePackComponent : public Engine::Component {
 public:
  virtual void Init();  // reads the groups; the first lookup does it too
  Engine::Sprite* GetSprite(const std::string& name);
  Engine::Material* GetMat(const std::string& name);

 private:
  bool hasInit = false;
  std::unordered_map<std::string, Engine::Ref<Engine::Sprite>> sprites;
  std::unordered_map<std::string, Engine::Ref<Engine::Material>> materials;
};

// One sprite with the way it stands in the world, tilted towards the map's camera.
class SingleSpriteInfo : public Engine::Component {
 public:
  std::string path;  // its key
  Engine::Ref<Engine::Sprite> sprite;
  Engine::Vector3 pos{0}, scale{1};
  Engine::Ref<Engine::Material> mat;  // that of the group on its object, once the pack has read it
  Engine::Matrix matrix{1};

  void Describe(Engine::Fields& fields) override;
};

class UIAdvancedSpritePackComponent : public Engine::Component {
 public:
  virtual void Init();
  SingleSpriteInfo* GetSprite(const std::string& path);
  Engine::Material* GetSpriteMat(const std::string& path);

 protected:
  virtual Engine::Matrix Pose(const SingleSpriteInfo& info) const;

 private:
  bool hasInit = false;
  std::unordered_map<std::string, Engine::Ref<SingleSpriteInfo>> sprites;
};

}  // namespace HotFix_Project
