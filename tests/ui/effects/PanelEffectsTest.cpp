/*
 * Checks the helpers that fit effects into panels: their place in the drawing order, the soft clip
 * their shaders get, the end of pooled effects and the exchange of a model's materials. A panel
 * has a render queue and a number of draw calls, from which the adjusters work out the queue of an
 * effect below it. They write to copies, so the tests compare the material shown by a part with
 * the one it was given.
 */
#include "engine/kit/SpriteWidget.h"
#include "tests/ui/effects/EffectScreen.h"
#include "ui/effects/PanelEffects.h"

namespace HotFix_Project {

class PanelEffectsTest : public EffectScreen {
 protected:
  // Widgets that can't share a draw call.
  void Fill(DrawPanel& panel, int32_t drawCalls) {
    // A texture and a depth of its own for each picture, so drawCalls pictures cost exactly that
    // many draw calls.
    for (int32_t i = 0; i < drawCalls; i++) {
      auto& picture = Add<TextureWidget>("Picture", Vector2(0), panel.object);
      picture.SetTexture(&Texture::Create("Texture", Image(4, 4, {1, 1, 1, 1})));
      picture.SetDepth(i);
    }
  }
  template <class Adjuster>
  Adjuster& AddEffect(Object& parent, Material& material) {
    // The parts exist before the adjuster is added, so it finds them from the start. Both use one
    // material, which lets a test see whether they still share after the copying.
    Object& effect = Object::Create("Effect", &parent);
    for (int i = 0; i < 2; i++)
      Object::Create("Part", &effect).Add<MeshRenderer>().sharedMaterials = {&material};
    return effect.Add<Adjuster>();
  }
  static Material& Shown(const Component& effect) {
    return *effect.object.GetBelow<MeshRenderer>(true)->SharedMaterial();
  }
};

TEST_F(PanelEffectsTest, EffectsLieWhereTheirPanelsHavePlace) {
  DrawPanel &lower = AddHere<DrawPanel>("Lower"), &upper = AddHere<DrawPanel>("Upper");
  lower.SetDepth(1);
  upper.SetDepth(2);
  Fill(lower, 4);
  Fill(upper, 2);
  Material& material = Material::Create("Sprite");
  // An arbitrary mark on the original; it must still be there after the adjusters have run.
  material.queue = 7;
  auto& inside = AddEffect<UIEffectRenderQueueAdjustComponent>(lower.object, material);
  auto& above = AddEffect<UIParticleRenderQueueTopOnPanelAdjustor>(lower.object, material);
  auto& other = AddEffect<UIParticleRenderQueueAdjustor>(upper.object, material);
  other.renderQueue = 2;
  Frame(2);
  ASSERT_EQ(lower.DrawCallCount(), 4);
  // Three rules: one above the panel's own queue, above all its 4 draw calls, or as far above as
  // the effect's renderQueue of 2 says.
  EXPECT_EQ(Shown(inside).queue, lower.RenderQueue() + 1);
  EXPECT_EQ(Shown(above).queue, lower.RenderQueue() + 4);
  EXPECT_EQ(Shown(other).queue, upper.RenderQueue() + 2);
  EXPECT_EQ(material.queue, 7) << "other users of the material are touched";
  auto parts = inside.object.GetAllBelow<MeshRenderer>();
  // Parts that shared a material share its copy too, so they can still be drawn together.
  EXPECT_EQ(parts[0]->SharedMaterial(), parts[1]->SharedMaterial());

  // More is drawn below it; then a pooled effect comes to another panel.
  Fill(lower, 2);
  Frame(2);
  EXPECT_EQ(Shown(other).queue, upper.RenderQueue() + 2);
  // 4 + 2 pictures now lie below the effect on top, so its distance grows with them.
  EXPECT_EQ(Shown(above).queue, lower.RenderQueue() + 6);
  // Moved while inactive, as a pool does it; the effect has to look for its panel again when it is
  // switched on.
  inside.object.SetActive(false);
  inside.object.SetParent(&upper.object, false);
  inside.object.SetActive(true);
  Frame(2);
  EXPECT_EQ(Shown(inside).queue, upper.RenderQueue() + 1);
}

TEST_F(PanelEffectsTest, SoftClipReachesTheShadersThatClip) {
  DrawPanel& view = AddHere<DrawPanel>("View");
  Fill(view, 1);
  Material &clipping = Material::Create("Res/Shaders/EffectClip"),
           &plain = Material::Create("Res/Shaders/Effect");
  auto &clipped = AddEffect<UIEffectRenderQueueAdjustComponent>(view.object, clipping),
       &free = AddEffect<UIEffectRenderQueueAdjustComponent>(view.object, plain);
  Frame();
  // A panel that doesn't clip must not leave a range in the material.
  EXPECT_FALSE(Shown(clipped).values.vectors.Contains("_ClipRange0"));

  view.SetClipping(DrawPanel::Clipping::Soft);
  view.SetBaseClipRegion({0, 0, 1080, 540});  // from -1, -0.5 to 1, 0.5 in the world
  Frame();
  Vector4 range = Shown(clipped).values.vectors.Get("_ClipRange0");
  // The range fits an offset of 0.5, 0.5 and a scale of 0.5, 1, which bring the region to 0 to 1:
  // the left edge gives 0.5 - 1 * 0.5 = 0, the lower one 0.5 - 0.5 * 1 = 0.
  EXPECT_LT(glm::distance(range, Vector4(0.5f, 0.5f, 0.5f, 1)), 1e-4f);
  EXPECT_FALSE(Shown(free).values.vectors.Contains("_ClipRange0"));
  // A region without any size has no finite scale; the frame just has to get through.
  view.SetBaseClipRegion({0, 0, 0, 0});
  Frame();
}

TEST_F(PanelEffectsTest, PooledEffectsTellOnceWhenTheirTimeIsOver) {
  auto& life = layer.object.Add<PoolParticleLifeController>();
  life.StartToRecycle(0.2f, [&] { story += "first "; });
  Pass(0.1);
  // Starting again replaces the first wait and its callback. 0.24 seconds after the first start
  // nothing may be told, as the second wait has run for 0.14.
  life.StartToRecycle(0.2f, [&] { story += "second "; });
  Pass(0.14);
  EXPECT_EQ(Told(), "");
  Pass(1);
  EXPECT_EQ(Told(), "second ");
}

TEST_F(PanelEffectsTest, CopiesOfAModelChangeTheirOwnMaterials) {
  Object& model = Object::Create("Model");
  MeshRenderer& body = Object::Create("Body", &model).Add<MeshRenderer>();
  Material &own = Material::Create("Sprite"), &gold = Material::Create("Sprite");
  body.sharedMaterials = {&own};
  auto& change = model.Add<ModelMaterialReplaceComponent>();
  change.renderers = {{&body, {&gold}}};

  // A copy changes its own parts.
  Object& copy = Object::Clone(model);
  // The component refers to its renderer by pointer; in the copy that pointer has to lead to the
  // copy's own body.
  copy.Get<ModelMaterialReplaceComponent>()->ExchangeMaterial(true);
  EXPECT_EQ(copy.GetBelow<MeshRenderer>()->SharedMaterial(), &gold);
  EXPECT_EQ(body.SharedMaterial(), &own);
  // Twice on purpose: if the second call took gold for the original, switching back below would
  // bring gold again.
  for (int i = 0; i < 2; i++) change.ExchangeMaterial(true);
  EXPECT_EQ(body.SharedMaterial(), &gold);
  change.ExchangeMaterial(false);
  EXPECT_EQ(body.SharedMaterial(), &own);
}

}  // namespace HotFix_Project
