/*
 * Checks the configs that fill a template with a text, a picture or both, and the one that makes
 * several pieces of a currency. Each Init takes its object from a template, and the tests read
 * back the label and sprite below it. The pieces come from the shared object pool, so what one
 * config gives back can turn up in the next.
 */
#include "engine/kit/SpriteWidget.h"
#include "tests/ui/effects/EffectScreen.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/effects/TemplateConfig.h"

namespace HotFix_Project {

using TemplateConfigTest = EffectScreen;

TEST_F(TemplateConfigTest, EachKindFillsItsTemplate) {
  auto textOf = [](const BaseTemplateConfig& config) { return config.Obj()->GetBelow<Label>(true)->Text(); };
  auto spriteOf = [](const BaseTemplateConfig& config) { return config.Obj()->GetBelow<SpriteWidget>(true); };

  TextTemplateConfig text;
  text.Init("+100", true, 65, {0, 1, 0, 1}, Label::TextEffect::Shadow, {}, {2, 2});
  EXPECT_EQ(textOf(text), "+100");
  EXPECT_EQ(text.Obj()->Get<Label>()->FontSize(), 65);
  // Held to show that the second Init writes its text into the same object instead of taking
  // another.
  Ref<Object> copy = text.Obj();
  text.Init("+200", true, 65, {0, 1, 0, 1}, Label::TextEffect::Shadow, {}, {2, 2});
  EXPECT_EQ(text.Obj(), copy) << "the same template needs no new copy";
  EXPECT_EQ(textOf(text), "+200");

  IconRightTextTemplateConfig right;
  right.Init("gold", "5", {1, 1, 1, 1}, 40);
  EXPECT_EQ(textOf(right), "5");
  // The 40 passed to Init becomes the width of the picture; the next config passes none and gets
  // the picture's own 36.
  EXPECT_EQ(spriteOf(right)->Width(), 40);
  IconBottomTextTemplateConfig below;
  below.Init("bubbleTail", "x3");
  EXPECT_EQ(spriteOf(below)->Width(), 36) << "without a size the picture has its own";
  IconTemplateConfig fromAnotherAtlas;
  fromAnotherAtlas.Init("Icon_Attack", 80, 80);
  EXPECT_NE(spriteOf(fromAnotherAtlas)->GetSprite(), nullptr);
  TextImageTemplateConfig both;
  both.Init("7", "diamond", {});
  EXPECT_EQ(textOf(both), "7");
  EXPECT_NE(spriteOf(both)->GetSprite(), nullptr);
}

TEST_F(TemplateConfigTest, PiecesAreCopiesAndOtherCurrenciesHaveNone) {
  for (int32_t currency :
       {ResourceTemplateConfig::CURRENCY_GIVE_GOLD, ResourceTemplateConfig::CURRENCY_DOLLAR})
    for (bool isUI : {true, false}) {
      ResourceTemplateConfig pieces(5);
      pieces.Init(currency, isUI, false);
      EXPECT_EQ(pieces.ObjList().size(), 5u);
      // The config's own object is the pattern and must not be among the five pieces that are
      // handed out.
      EXPECT_TRUE(std::ranges::none_of(pieces.ObjList(), [&](auto& piece) { return piece == pieces.Obj(); }));
    }
  // What waits in the pool is lent again for the same currency alone.
  auto look = [](int32_t currency) {
    // Makes two pieces, reads the sprite of the first and gives both back, so that they wait in
    // the pool when the next call asks.
    ResourceTemplateConfig pieces(2);
    pieces.Init(currency, true, false);
    Object* piece = pieces.ObjList()[0];
    // The name is copied out before the pieces go back, since after that they may be lent to
    // somebody else.
    std::string sprite = piece->GetBelow<SpriteWidget>(true)->SpriteName();
    for (Object* lent : pieces.ObjList()) ObjectPoolManager::Instance().Recycle("", lent);
    return sprite;
  };
  const std::string diamond = look(ResourceTemplateConfig::CURRENCY_GIVE_GOLD);
  // Diamond pieces are waiting at this point. If the pool told its lists apart by less than the
  // currency, they would come back here under the wrong picture.
  EXPECT_NE(look(ResourceTemplateConfig::CURRENCY_DOLLAR), diamond);
  EXPECT_EQ(look(ResourceTemplateConfig::CURRENCY_GIVE_GOLD), diamond);
  ResourceTemplateConfig none(5);
  // Currency 30 has no pieces, so the list stays empty although five were asked for.
  none.Init(30, true, false);
  EXPECT_TRUE(none.ObjList().empty());
}

}  // namespace HotFix_Project
