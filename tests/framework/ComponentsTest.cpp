/*
 * Tries out components that shape what is drawn: bodies joined from skinned parts, objects that
 * appear late, sprites and a night layer that follow the time of day, and the settings for bloom.
 * No game runs here; the scenes are built in code, and where time matters the clock is moved by
 * hand and followed by a frame. Results are read from the components, from the items they would
 * draw, or from which objects are active. All of it lives in the engine's globals, which are reset
 * after each test.
 */
#include <gtest/gtest.h>

#include "Code/Framework/resources/SpriteList.h"
#include "Code/Framework/scene/CombineSkinnedComponent.h"
#include "Code/Framework/scene/CustomStandardController.h"
#include "Code/Framework/scene/DayNight.h"
#include "Code/Framework/scene/Delay.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "tests/Content.h"

namespace HotFix_Project {
namespace {

using namespace Engine;

class Components : public testing::Test {
 protected:
  Components() { Time().UseManual(); }
  ~Components() override { ResetGlobals(); }
  static void Pass(double seconds) {
    // Goes in frames of a tenth of a second. Adding 0.5 before the cut rounds to the nearest whole
    // number, so 0.4 is four frames even if the product comes out slightly below 4.
    for (int frames = static_cast<int>(seconds * 10 + 0.5); frames > 0; frames--) {
      Time().Advance(0.1);
      Loop().RunFrame();
    }
  }

  // A part of a body with one triangle on each of two bones, which stand at (0, 1) and (0, 2).
  static SkinnedMeshRenderer& Part(const std::string& secondBone) {
    // Each group bears the name of the bone that moves it, and both use the same three corners. In
    // the mesh they become six vertices: 0 to 2 follow the hip, 3 to 5 the second bone.
    std::string text = "g Hip\nv 0 1 0\nv 1 1 0\nv 0 2 0\nvt 0 0\nvt 1 0\nvt 0 1\nf 1/1 2/2 3/3\ng " +
                       secondBone + "\nf 1/1 2/2 3/3\n";
    AssetFile file{"", "part", Bytes(text.begin(), text.end()), {}};
    auto* mesh = static_cast<Mesh*>(FindAssetKind("mesh")->make(file)[0]);
    Object& top = Object::Create("part");
    Object::Create("Hip", &top).SetLocalPosition({0, 1, 0});
    Object::Create(secondBone, &top).SetLocalPosition({0, 2, 0});
    Object& shown = Object::Create("shown", &top);
    // Kept inactive while it is put together, so that the renderer has its mesh and material when
    // it first becomes active.
    shown.SetActive(false);
    SkinnedMeshRenderer& renderer = shown.Add<SkinnedMeshRenderer>();
    renderer.meshes.emplace_back(mesh);
    renderer.SetSharedMaterial(&Material::Create("Lit"));
    shown.SetActive(true);
    return renderer;
  }
  static std::vector<DrawItem> Drawn(DrawSource& source) {
    std::vector<DrawItem> items;
    source.Draw(items);
    return items;
  }
};

TEST_F(Components, BodiesAreMadeOfParts) {
  Object& skeleton = Object::Create("hero");
  Object& hip = Object::Create("Hip", &skeleton);
  Object& hand = Object::Create("Hand", &hip);
  hip.SetLocalPosition({0, 1, 0});
  hand.SetLocalPosition({0, 1, 0});
  SkinnedMeshRenderer &coat = Part("Hand"), &hair = Part("Tail");  // no hero has a tail

  ::Frame::CombineSkinnedComponent combiner;
  // An empty place among the parts is passed over and leaves no gap: the coat is mesh 0 and the
  // hair mesh 1.
  SkinnedMeshRenderer* parts[] = {&coat, nullptr, &hair};
  SkinnedMeshRenderer* body = &combiner.CombineObject(skeleton, parts);
  ASSERT_EQ(body->meshes.size(), 2u);
  EXPECT_EQ(body->Bone(0, 1), &hand);
  EXPECT_EQ(body->Bone(1, 0), &hip);
  // A bone that the skeleton lacks is replaced by the skeleton's root.
  EXPECT_EQ(body->Bone(1, 1), &skeleton);
  // The body must go on without the objects that the coat came from.
  DestroyNow(coat.object.Root());

  // The hand now stands at 1 + 5 = 6. Its vertex lay one below the bone, at 1 against 2, so it is
  // drawn at 5, while the hip's vertex stays where it was.
  hand.SetLocalPosition({0, 5, 0});
  std::vector<DrawItem> items = Drawn(*body);
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].mesh->vertices[0].position, Vector3(0, 1, 0));
  EXPECT_EQ(items[0].mesh->vertices[3].position, Vector3(0, 5, 0));

  // With one material, every part has its own area of the texture.
  Texture& red = Texture::Create("red", Image(4, 8, {1, 0, 0, 1}));
  body->sharedMaterials[0]->values.textures.Set("mainTexture", &red);
  Texture& dents = Texture::Create("dents", Image(2, 2, {0, 1, 0, 1}));
  body->sharedMaterials[0]->values.textures.Set("_BumpMap", &dents);
  SkinnedMeshRenderer& both = *body;
  Object& second = Object::Create("second");
  SkinnedMeshRenderer* one[] = {&both};
  ::Frame::CombineSkinnedComponent sharing;
  sharing.combine = true;
  LogCapture log;  // there is no hero material here
  body = &sharing.CombineObject(second, one);
  ASSERT_EQ(body->sharedMaterials[0], body->sharedMaterials[1]);
  Ref<Texture> shared = body->sharedMaterials[0]->values.textures.Get("mainTexture");
  // This vertex had the texture place (0, 1), the upper left corner of its own picture. In the
  // shared texture it must lie at that corner too.
  Vector2 corner = body->meshes[0]->vertices[2].texture * Vector2(shared->width, shared->height);
  EXPECT_NEAR(corner.x, 0, 1e-3);
  EXPECT_NEAR(shared->height - corner.y, 0, 1e-3);
  EXPECT_EQ(shared->Pixels().At(3, 7), (Color{1, 0, 0, 1}));
  Ref<Texture> bumps = body->sharedMaterials[0]->values.textures.Get("_BumpMap");
  ASSERT_TRUE(bumps) << "what fits the texture lies in the same places";
  // The dents are only 2 by 2, yet they reach pixel (3, 7), so they have been stretched to the 4
  // by 8 area of the red picture.
  EXPECT_EQ(bumps->Pixels().At(3, 7), (Color{0, 1, 0, 1}));
  EXPECT_FALSE(body->sharedMaterials[0]->values.textures.Get("_MetallicGlossMap"));
  // The new body has moved its texture places, but in meshes of its own: the source still has (1,
  // 0).
  EXPECT_EQ(both.meshes[0]->vertices[1].texture, Vector2(1, 0));
  sharing.Dispose();
  EXPECT_FALSE(shared);
}

TEST_F(Components, DelayedObjectsAppearLateEveryTime) {
  Object& object = Object::Create();
  object.SetActive(false);
  // Set while the object is inactive, so that the first wait already uses it. The second round
  // shows that the wait starts anew each time the object is switched on.
  object.Add<Delay>().delayTime = 0.5f;
  for (int i = 0; i < 2; i++) {
    object.SetActive(true);
    EXPECT_FALSE(object.IsActive());
    Pass(0.4);
    EXPECT_FALSE(object.IsActive());
    Pass(0.2);
    EXPECT_TRUE(object.IsActive());
    object.SetActive(false);
  }
}

TEST_F(Components, SpritesFollowTheTimeOfDay) {
  Object& root = Object::Create();
  Object::Create("a", &root).Add<SpriteRenderer>();
  Object::Create("b", &root).Add<SpriteRenderer>();
  root.SetActive(false);
  auto& list = root.Add<::Frame::Components::SpriteList>();
  // The renderers below are gathered when the list becomes active, so this and the sprites are set
  // before that.
  list.getSubSprites = true;
  Sprite& first = Sprite::Create("house", Texture::White(), {0, 0, 1, 1});
  // Two sprites of one name: the first in the list is the one found.
  list.sprites = {&first, &Sprite::Create("house", Texture::White(), {0, 0, 1, 1})};
  root.SetActive(true);
  EXPECT_EQ(list.GetSprite("house"), &first);
  EXPECT_EQ(list.GetSprite("tower"), nullptr);
  ASSERT_EQ(list.spriteRenderers.size(), 2u);

  auto& writer = root.Add<DayNightRenderer>();
  writer.renderers = list.spriteRenderers;
  int changes = 0;
  // Twenty frames of 0.05 make one second, with a new value in each. Only five of them may reach
  // the sprite, about one in every four frames.
  for (int i = 1; i <= 20; i++) {
    float before = list.spriteRenderers[1]->Properties().floats.Get("_DaytimeFactor");
    writer.value = static_cast<float>(i);
    Time().Advance(0.05);
    Loop().RunFrame();
    changes += list.spriteRenderers[1]->Properties().floats.Get("_DaytimeFactor") != before;
  }
  EXPECT_EQ(changes, 5);
}

TEST_F(Components, BloomIsStrongerAtNight) {
  // The kind must be known before the asset is loaded, or the file could not be read as a
  // BloomConfig.
  RegisterDataAsset<BloomConfig>("BloomConfig");
  Resources::SetFolder(CONTENT);
  auto* config = Resources::Load<BloomConfig>("Res/Config/BloomConfig.asset");
  ASSERT_TRUE(config);
  EXPECT_LT(config->bloomParamList.front().intensity, config->bloomParamList.back().intensity);
}

TEST_F(Components, NightLiesOverTheWholePicture) {
  Camera& camera = Object::Create().Add<Camera>();
  // The camera sees layer 8 alone, so the night must be drawn on that layer to be in its picture.
  camera.cullingMask = 1 << 8;
  auto& night = camera.object.Add<DayAndNight>();
  night.m_Color = {0.2f, 0.2f, 0.5f, 1};
  std::vector<DrawItem> items = Drawn(night);
  ASSERT_EQ(items.size(), 1u);
  EXPECT_EQ(items[0].layer, 8);
  // Each corner must appear in the picture exactly where its texture place says, which makes the
  // sheet fill the view without a rim. It also has to lie beyond the near plane, or it would be
  // cut away.
  for (const Vertex& vertex : items[0].mesh->vertices) {
    Vector3 point = camera.WorldToViewport(vertex.position);
    EXPECT_NEAR(glm::distance(Vector2(point), vertex.texture), 0, 1e-3);
    EXPECT_GT(point.z, camera.nearPlane);
  }
  camera.object.SetActive(false);
  EXPECT_TRUE(CollectDrawItems().empty());
}

}  // namespace
}  // namespace HotFix_Project
