/*
 * Checks a touchable button from press to release: the highlight overlay laid over it, the growth
 * to 1.08 times its size, the click effect and the states in which it refuses clicks. The fixture
 * builds image, icon and button, and the tests drive them with simulated touches and elapsed time.
 * Results are read back from the scene, the overlay among the image's children and the click
 * effect in the shared pool of GameInstance. Growth and fading need time to pass before they are
 * measured, while overlays are looked for right after the touch.
 */
#include "Code/Framework/scene/GameInstance.h"
#include "tests/Screen.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

// A button of 100 by 60 in the middle of the screen, held at its left top corner and carrying an icon.
class ButtonTest : public TestScreen {
 protected:
  ButtonTest() {
    GameInstance::SetUIEffectLayer(&root.object);
    atlas.sprites.Set("round", &Sprite::Create("round", Texture::White(), {0, 0, 1, 1}));
    image.SetAtlas(&atlas);
    image.SetSpriteName("round");
    image.SetSize(100, 60);
    image.SetRawPivot(Pivot::TopLeft);
    image.SetDepth(3);
    MakeTouchable(image);
    button.image = &image;
    Frame(2);
  }

  // A shown overlay is the image's first child, in front of the icon. When the icon itself comes
  // first there is no overlay, and null is returned.
  Object* Overlay() const {
    Object* first = image.object.Child(0);
    return first != &icon ? first : nullptr;
  }
  // Effects stay in the pool after use, so an inactive one with the right name doesn't count as
  // shown.
  const Object* Effect() const {
    for (const Object* object : GameInstance::UIPoolTran().Children())
      if (object->IsActive() && object->name == "ButtonClickEffect") return object;
    return nullptr;
  }
  // What a person sees of the button at rest, and where it can be touched.
  void ExpectInPlace(const char* when) const {
    SCOPED_TRACE(when);
    EXPECT_LT(distance(image.WorldCenter(), Vector3(0)), 1e-5f);
    // Multiplying by 540 turns a scene position into interface units. The icon sits 30 right and
    // 20 below the image's corner at (-50, 30), which gives (-20, 10).
    EXPECT_LT(distance(icon.Position() * 540.0f, Vector3(-20, 10, 0)), 1e-3f);
    const auto* collider = image.object.Get<BoxCollider>();
    // The touch area has to be centred on the picture although the image is held at its corner, so
    // its centre is compared in world space.
    EXPECT_LT(distance(image.object.PointToWorld(collider->center), Vector3(0)), 1e-5f);
    EXPECT_EQ(collider->size, Vector3(100, 60, 0));
  }

  Atlas& atlas = *new Atlas;
  // Members are set up in the order they are declared: the icon becomes a child of this image and
  // the button is added to its object, so the image must stay ahead of both.
  SpriteWidget& image = Add<SpriteWidget>("Button", {-50, 30});
  Object& icon = Add<Widget>("Icon", {30, -20}, image.object).object;
  UITextImageScaleComponent& button = image.object.Add<UITextImageScaleComponent>();
};

TEST_F(ButtonTest, GrowsAndShinesWhileItIsHeld) {
  ExpectInPlace("at first");
  Press({10, 10});
  Ref<Object> overlay = Overlay();
  ASSERT_TRUE(overlay);
  const auto& shine = *overlay->Get<SpriteWidget>();
  EXPECT_EQ(shine.SpriteName(), "round");
  EXPECT_EQ(shine.GetEffect(), Effect_Highlight);
  // The image has depth 3, so the overlay has to lie one above it to be seen.
  EXPECT_EQ(shine.Depth(), 4);
  EXPECT_LT(distance(shine.WorldCenter(), image.WorldCenter()), 1e-5f);
  // This press is raised directly on the object's events, without a release in between. The two
  // children expected next are the icon and the one overlay.
  TouchEvents::Of(image.object).Press(image.object, true);
  EXPECT_EQ(image.object.ChildCount(), 2) << "a second press shows a second overlay";
  Pass(0.3);
  EXPECT_LT(distance(image.object.LocalScale(), Vector3(1.08f)), 1e-5f);
  EXPECT_LT(distance(image.WorldCenter(), Vector3(0)), 1e-5f) << "it grows around its middle";

  Release();
  EXPECT_FALSE(Overlay());
  Pass(0.3);
  ExpectInPlace("let go");
  Press({10, 10});
  // The reference was taken at the first press, so equality means the same object came back and no
  // new one was made.
  EXPECT_EQ(Overlay(), overlay) << "overlays are used again";
}

TEST_F(ButtonTest, ClickEffectGrowsOutOfTheButton) {
  button.HaveClickEffect = true;
  Tap({0, 0});
  const Object* effect = Effect();
  ASSERT_TRUE(effect);
  EXPECT_LT(distance(effect->Position(), Vector3(0)), 1e-5f);
  // The effect starts at the size of the held button, 1.08, and not at 1, so it continues from
  // what is on screen.
  EXPECT_EQ(effect->Get<ScaleTweener>()->from, Vector3(1.08f));
  EXPECT_LT(distance(effect->Get<ScaleTweener>()->to, Vector3(2.5f, 3.5f, 1)), 1e-5f);
  Pass(0.2);
  EXPECT_LT(effect->Get<Widget>()->Alpha(), 0.5f);
  // Halfway through the effect the width goes from 100 to 140. Once the effect is over, the pivot
  // must be the top left again and that corner must be back at (-50, 30); keeping the middle in
  // place instead would put it at -70.
  image.SetSize(140, 60);  // while it is held in its middle

  Pass(0.2);
  EXPECT_FALSE(Effect());
  EXPECT_EQ(image.GetPivot(), Pivot::TopLeft);
  EXPECT_LT(distance(image.object.Position() * 540.0f, Vector3(-50, 30, 0)), 1e-3f)
      << "its left top corner has moved";

  Tap({0, 0});
  EXPECT_TRUE(Effect());
  Press({0, 0});
  EXPECT_FALSE(Effect()) << "a new press ends the effect at once";
}

TEST_F(ButtonTest, LooksHeldOnlyWhileAReleaseWouldClick) {
  button.HaveClickEffect = true;
  Press({0, 0});
  // The button reaches 50 units to either side, so 200 is well off it. Overlay and growth end
  // there, come back with the finger, and a release outside starts no effect.
  Move({200, 0});
  EXPECT_FALSE(Overlay());
  Pass(0.3);
  EXPECT_EQ(image.object.LocalScale(), Vector3(1));
  Move({0, 0});
  EXPECT_TRUE(Overlay());
  Move({200, 0});
  Release();
  EXPECT_FALSE(Effect());
}

TEST_F(ButtonTest, SwitchedOffInEachWay) {
  int32_t clicks = 0;
  TouchEvents::Of(image.object).Click.Add([&](Object&) { clicks++; });
  button.SetInteractive(false);
  EXPECT_TRUE(image.Disabled());
  Tap({0, 0});
  EXPECT_EQ(clicks, 0);
  button.SetInteractive(true);
  Pass(0.5);
  EXPECT_FALSE(image.Disabled());
  // Greying the image makes the button report itself as not interactive and suppresses the
  // overlay, but unlike SetInteractive(false) it leaves clicks coming through.
  button.SetImageDisable(true);
  EXPECT_FALSE(button.Interactive());
  Press({0, 0});
  EXPECT_FALSE(Overlay());
  Release();
  EXPECT_EQ(clicks, 1) << "grey alone still hears touches";
}

TEST_F(ButtonTest, LetsGoWhateverHappensMeanwhile) {
  Press({0, 0});
  // The button is switched off between press and release, so the release meets a button that no
  // longer takes touches. The overlay and the growth must be undone all the same.
  button.SetInteractive(false);
  Release();
  Pass(0.3);
  EXPECT_FALSE(Overlay());
  EXPECT_EQ(image.object.LocalScale(), Vector3(1));
  button.SetInteractive(true);

  Press({0, 0});
  Pass(0.1);
  // The object goes away during the growth, when no tween can run on to bring it back. The scale
  // must therefore be 1 at once, whereas the overlay is looked for after a frame.
  image.object.SetActive(false);
  EXPECT_EQ(image.object.LocalScale(), Vector3(1));
  Frame();
  EXPECT_FALSE(Overlay());
}

TEST_F(ButtonTest, EachKindOfHighlight) {
  using Kind = UITextImageScaleComponent::HighlightTypeEnum;
  struct Case {
    Kind kind;
    std::string overlay;
  };
  // Color expects an overlay of the same name as Bright, and None expects none at all, written as
  // an empty name.
  for (const Case& test :
       {Case{Kind::None, ""}, Case{Kind::WhiteMask, "HighlightSprite_WhiteMask"},
        Case{Kind::Bright, "HighlightSprite_Bright"}, Case{Kind::Color, "HighlightSprite_Bright"}}) {
    button.highlightType = test.kind;
    Press({0, 0});
    EXPECT_EQ(Overlay() ? Overlay()->name : "", test.overlay);
    EXPECT_TRUE(!Overlay() || Overlay()->Get<Widget>()->Width() == 100);
    Release();
  }
  // A request for a name without a highlight gives null, and the pool still holds three objects
  // afterwards.
  EXPECT_EQ(UITextImageScaleComponent::GetHighlightSceneObject("Dark", 5), nullptr);
  EXPECT_EQ(GameInstance::UIPoolTran().ChildCount(), 3);
  UITextImageScaleComponent::ClearAllCacheObject();
  Frame();
  EXPECT_EQ(GameInstance::UIPoolTran().ChildCount(), 0);
}

}  // namespace HotFix_Project
