// The older packs of sprites. They find the same groups as the newer ones, but a name must be there once.
#pragma once

#include "engine/kit/SpriteWidget.h"
#include "ui/legacy/ScriptViews.h"
#include "ui/widgets/SpritePacks.h"

namespace Legacy {

using EngineSpriteGroup = HotFix_Project::UISpriteGroup;
using HotFix_Project::SingleSpriteInfo;

// Looking anything up throws std::invalid_argument while a name is there twice.
class EngineSpritePack : public HotFix_Project::UISpritePackComponent {
 public:
  void InitMap() { Init(); }
  Engine::Material* GetSpriteMat(const std::string& spriteName) { return GetMat(spriteName); }
  void Init() override;
};

class AdvancedEngineSpritePack : public HotFix_Project::UIAdvancedSpritePackComponent {
 public:
  void InitMap() { Init(); }
  bool HasSprite(const std::string& templatePath) { return GetSprite(templatePath) != nullptr; }
  void Init() override;

 protected:
  Engine::Matrix Pose(const SingleSpriteInfo& info) const override;
};

struct ItemSpriteDisplyParts {
  Engine::Ref<EngineSpritePack> buildingSpritePack;
  Engine::Ref<Engine::SpriteWidget> icon;
  Engine::Ref<Engine::SpriteWidget> build;
  Engine::Ref<Engine::TextureWidget> soldier;
  Engine::Ref<Engine::SpriteWidget> subLeftBottom;
};
class ItemSpriteDisplySkin : public ScriptViewOf<ItemSpriteDisplyParts> {
 public:
  explicit ItemSpriteDisplySkin(Engine::Object* viewObj) { ItemSpriteDisplySkin::InitShow(viewObj); }
};

}  // namespace Legacy
