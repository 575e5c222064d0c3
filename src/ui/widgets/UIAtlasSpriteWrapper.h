// Shows sprites by their names alone: an index tells which atlas has a sprite, and a wrapper around a widget
// holds the one atlas that it shows from.
//
//   UIAtlasSpriteWrapper icon(window.icon, UIAtlasConst::ITEM_QUERY_ATLAS);
//   icon.SetSpriteName(item.icon);
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_set>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

struct UIAtlasConst {
  static constexpr const char *ICON01 = "Icon01Atlas", *ICON02 = "Icon02Atlas", *ICON03 = "Icon03Atlas",
                              *COMMON = "CommonAtlas", *MAINUI = "MainUIAtlas", *CHAT = "ChatAtlas",
                              *SOLDIER = "SoldierAtlas", *TECHNOLOGY = "TechnologyAtlas",
                              *CREATARMY = "CreatArmyAtlas", *NEWMAINUI = "NewMainUIAtlas",
                              *POPBTNATLAS = "PopBtnAtlas", *DEMO_UI = "DemoUIAtlas",
                              *COMMON2 = "Common2Atlas", *COMMON1 = "Common1Atlas", *ITEM1 = "Item1Atlas",
                              *ITEM2 = "Item2Atlas", *SKILL1 = "Skill01Atlas", *SKILL2 = "Skill02Atlas",
                              *HEROCOMMON = "HeroCommonAtlas", *CHUZHENG = "ChuZhengAtlas";
  static constexpr const char* ITEM_QUERY_ATLAS[] = {ICON02, ICON03, ITEM1, ITEM2};
  static constexpr const char* SKILL_QUERY_ATLAS[] = {SKILL1, SKILL2};
};
using AtlasNames = std::span<const char* const>;  // in the order in which they are asked; none: all

class UIAtlasSpriteInfoManager : public Singleton<UIAtlasSpriteInfoManager> {
 public:
  // {"atlas":[{"atlasName":"Item1Atlas","spriteNames":["gold","wood"]}]}; a text that is none adds nothing.
  void InitAtlasInfo(std::string_view text);
  void AddSpriteInfo(const std::string& atlasName, const std::vector<std::string>& spriteNames);
  std::string GetUIAtlasBySpriteName(const std::string& spriteName, AtlasNames atlases) const;  // or empty
  void Clear() { spriteInfo.Clear(); }

 private:
  Engine::OrderedMap<std::string, std::unordered_set<std::string>> spriteInfo;
};

class UIAtlasSpriteWrapper {
 public:
  // The names must stay: those of UIAtlasConst do.
  explicit UIAtlasSpriteWrapper(Engine::SpriteWidget* sprite, AtlasNames atlases = {}) {
    Init(sprite, atlases);
  }
  ~UIAtlasSpriteWrapper() { Dispose(); }
  UIAtlasSpriteWrapper(const UIAtlasSpriteWrapper&) = delete;
  void Init(Engine::SpriteWidget* sprite, AtlasNames atlases);

  std::string SpriteName() const { return sprite ? sprite->SpriteName() : ""; }
  void SetSpriteName(const std::string& name);  // one that no atlas has shows nothing
  bool CanShowSprite(const std::string& name) const;
  // The widget has its own atlas again; the one that was shown goes back.
  void Dispose();

  // The widget, for its size, depth and effects.
  Engine::SpriteWidget* Sprite() const { return sprite; }
  Engine::SpriteWidget* operator->() const { return &*sprite; }
  Engine::Object* Obj() const { return sprite ? &sprite->object : nullptr; }

 private:
  void UnloadShown();

  AtlasNames atlases;
  Engine::Ref<Engine::SpriteWidget> sprite;
  Engine::Ref<Engine::Atlas> originalAtlas, showAtlas;
  std::string showAtlasPath;
};

}  // namespace HotFix_Project
