// How things that a player can own are shown: their picture alone, or a whole cell with frame, name and
// count. Templates place a cell and windows fill it:
//
//   <template path="Res/Templates/UI/Common/Component/ItemCell" name="Reward"/>
//   Ref<BagItemSpriteShow> reward;                reward->UpdateShowInfo(*MetaItem::Get(2001), "×3");
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "engine/kit/Label.h"
#include "ui/effects/TemplateConfig.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace Game::Meta {
struct MetaItem;
}

namespace HotFix_Project {

// A picture from the items' atlases, as large as its longer side allows.
class ItemSpriteShow : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteWidget> icon;           // none: the one on this object
  Engine::Ref<Engine::SpriteWidget> subLeftBottom;  // a small one in its corner

  // A picture that no atlas has leaves the one that shows. The effect is a template that plays over it.
  void UpdateShowInfo(const std::string& name, const std::string& subName = "",
                      const std::string& fallBack = "", const std::string& withEffect = "");
  void ResetShowInfo();  // without its effect
  const std::string& CurrentName() const { return currentName; }

  void Describe(Engine::Fields& fields) override;
  void OnDestroy() override;

 private:
  void Begin();
  std::string currentName;
  int32_t size = 0;  // of the longer side; 0 before the first picture
  UIAtlasSpriteWrapper picture{nullptr};
  std::unique_ptr<LoadTemplateComponent> effect;
};

enum class BagItemSpriteShowTypeEnum : int32_t { NONE, ALL, NO_NAME };  // what becomes of the name

class BagItemSpriteShow : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteWidget> bg;
  Engine::Ref<ItemSpriteShow> icon;
  Engine::Ref<Engine::Label> name, innerCount, count;

  void UpdateShowInfo(const Game::Meta::MetaItem& item, std::string_view countText = "",
                      BagItemSpriteShowTypeEnum type = BagItemSpriteShowTypeEnum::ALL);

  void Describe(Engine::Fields& fields) override;
};

// The cell that flies into the bag when the player gets an item.
class ItemSpriteShowTemplate : public BaseTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Templates/Effects/UI/ui_res_get.template";
  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(const Game::Meta::MetaItem* item, const std::string& count);  // none: an empty cell
};

}  // namespace HotFix_Project
