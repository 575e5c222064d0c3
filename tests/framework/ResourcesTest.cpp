/*
 * Checks how resources are loaded, pooled and given back, how scenes replace each other, and how
 * components show what arrives late. Content comes from a local folder or, for the tests that pack
 * bundles, from a package. What Unload gives back waits in the pool under its path, and the next
 * load of that path may take it out again, so many tests compare addresses to tell a reused object
 * from a new one. Time moves only through Step and Pass, which makes the waiting times exact, and
 * an Engine::Ref that turns false shows that its object was destroyed.
 */
#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "Code/Framework/resources/LoadTextureComponent.h"
#include "Code/Framework/resources/MeshResourcePackLoader.h"
#include "Code/Framework/resources/PoolManager.h"
#include "Code/Framework/resources/ResourcesLoadingRecord.h"
#include "Code/Framework/resources/ShaderAssetReference.h"
#include "Code/Framework/scene/GameSceneManager.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/kit/SpriteWidget.h"
#include "tests/framework/Root.h"

namespace Frame {
namespace {

using Engine::Object;
using Engine::Referable;
using Engine::TextAsset;
using HotFix_Project::LoadTemplateComponent;
using Res::ResourcesManager;

// The content is listed without the ending .prefab, yet loads with it find the same template.
constexpr const char* stonePath = "Res/Original/Stone.prefab";

// Use comes after the last Add. Tests that add more content of their own call it again.
class Resources : public Root {
 protected:
  Resources() {
    content.Add("template", "Res/Original/Stone", "<object name='Stone'/>");
    content.Add("text", "Res/Original/Words", "words");
    content.Add("scene", "Res/Scenes/City", "<scene><object name='Wall'/></scene>");
    content.Add("scene", "Res/Scenes/Land", "<scene><object name='Tree'/></scene>");
    content.Use();
  }
};

}  // namespace

TEST_F(Resources, ThePoolGivesWhatWasAskedFor) {
  Object* shared = ResourcesManager::LoadSceneObject(stonePath);
  // The second argument asks for a copy of one's own; without it the shared template itself is
  // given.
  Object* copy = ResourcesManager::LoadSceneObject(stonePath, true);
  ASSERT_TRUE(shared && copy);
  EXPECT_NE(shared, copy);

  ResourcesManager::Unload(stonePath, copy, true);
  // A load of another type must neither return the waiting object nor take it out of the pool.
  EXPECT_FALSE(ResourcesManager::LoadResource<Engine::Texture>(stonePath)) << "a stone is no texture";
  EXPECT_EQ(ResourcesManager::LoadSceneObject(stonePath, true), copy) << "and is still there";

  // The template itself waits in the pool, too; who wants a copy gets one.
  ResourcesManager::Unload(stonePath, shared, false);
  // Only the template is waiting under this path now. Handing it out as a copy would let the
  // caller change what later copies are made from.
  Object* another = ResourcesManager::LoadSceneObject(stonePath, true);
  EXPECT_NE(another, shared);
  EXPECT_TRUE(another->IsActiveInScene());
  ResourcesManager::Unload(stonePath, another, true);

  // Given back twice it waits once, and its time begins anew.
  int released = 0;
  ResourcesManager::Unload(stonePath, copy, true, [&] { released++; });
  Pass(20);
  ResourcesManager::Unload(stonePath, copy, true, [&] { released += 10; });
  Engine::Ref<Object> held = copy;
  // This is 45 seconds after the first return but 25 after the second, and the object is still
  // alive, so the time runs from the second.
  Pass(25);
  EXPECT_TRUE(held);
  // Destroys the object while it waits in the pool, so the pool is left with an entry that points
  // to nothing.
  Engine::DestroyNow(copy);
  EXPECT_NE(ResourcesManager::LoadSceneObject(stonePath, true), nullptr) << "what is gone is passed over";
  // The callback of the first return ran once and that of the second never did, or this would be
  // 10 or 11.
  EXPECT_EQ(released, 1);
}

TEST_F(Resources, ThePoolLetsGoOfOneThingInFiveSeconds) {
  std::vector<Engine::Ref<Object>> stones;
  // All three are made before any is given back; otherwise the second load would take the first
  // stone out of the pool again.
  for (int i = 0; i < 3; i++) stones.push_back(ResourcesManager::LoadSceneObject(stonePath, true));
  for (Object* stone : stones) ResourcesManager::Unload(stonePath, stone, true);
  auto left = [&] {
    return std::count_if(stones.begin(), stones.end(), [](auto& stone) { return bool(stone); });
  };
  Pass(29);
  // Looks at 29, 34.25, 39.5 and 44.75 seconds. All three are equally old, yet only one goes in
  // each round, so a large pool is not emptied within a single frame. The extra quarter second
  // makes sure that a round falls into each wait.
  for (int expected : {3, 2, 1, 0}) {
    EXPECT_EQ(left(), expected);
    Pass(5.25);
  }
}

TEST_F(Resources, ThePoolMayKeepWhatIsNear) {
  Object &near = Object::Create("near"), &far = Object::Create("far"), &player = Object::Create("player");
  far.SetPosition({60, 0, 0});
  for (Object* object : {&near, &far}) {
    auto item = std::make_unique<DistancePoolItem>();
    item->Path = object->name;
    item->Obj = object;
    // The pool takes over the item, so its path and object are set before the move.
    Entrance::poolManager->AddPoolItem(std::move(item));
  }
  // Height does not count. On the ground near is 9 away and far is 51, but with the height of 100
  // near would be about 100.4 away and be lost as well.
  player.SetPosition({9, 100, 0});
  Entrance::poolManager->UpdateTarget(&player);
  Engine::Ref<Object> held = &near, lost = &far;
  Pass(60);
  EXPECT_TRUE(held);
  EXPECT_FALSE(lost);
}

TEST_F(Resources, LoadsFallBackAndAreRecorded) {
  Engine::LogCapture log;
  EXPECT_EQ(ResourcesManager::LoadText("Res/Original/Words.txt"), "words");
  EXPECT_EQ(ResourcesManager::LoadTextBytes("Res/Original/Words").size(), 5u);
  std::string story;
  ResourcesManager::LoadResourceAsync<TextAsset>("Res/Original/Words",
                                                 [&](TextAsset* text) { story = text->Text(); });
  // The callback does not run within the call, even for a local text; it takes frames to arrive.
  EXPECT_EQ(story, "");
  Step();
  Step();
  EXPECT_EQ(story, "words");
  // Checked before the failing loads below, which write errors of their own.
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 0);

  EXPECT_EQ(ResourcesManager::LoadText("Res/original/Words"), "") << "names of the package count as written";
  // A missing sprite gives the shared default one, so the caller always has something to draw.
  EXPECT_EQ(&ResourcesManager::LoadSprite("Res/Nothing"), &ResourcesManager::DefaultSprite());
  EXPECT_TRUE(log.Contains("bundleName is Null Res/Nothing"));
  ResourcesManager::Unload("", &Object::Create("lost"), true);
  EXPECT_TRUE(log.Contains("unload res but path is null"));
  // Marks the path as local content. The folder has nothing there, so the local load fails and not
  // the search for a bundle.
  ResourcesManager::AddOriginalResReference({"Res/Original/Gone"});
  EXPECT_FALSE(ResourcesManager::LoadSceneObject("Res/Original/Gone", true));
  EXPECT_TRUE(log.Contains("LoadLocalOriginalResource error =Res/Original/Gone"));
  // Every path stands once, in the order of its first load, although Words was loaded twice
  // without its ending. With the ending it counts as a path of its own, and a failed load can be
  // listed too, as Gone is.
  EXPECT_EQ(ResourcesLoadingRecord::Instance().GetResLoadRecord(),
            "Res/Original/Words.txt\nRes/Original/Words\nRes/original/Words\nRes/Original/Gone\n");
}

TEST_F(Resources, OneSceneIsLoadedAtATime) {
  Scene::GameSceneManager& scenes = *Entrance::sceneManager;
  std::string story;
  auto tell = [&](const char* what) {
    // Writes the current and the target scene, with an exclamation mark once the progress is 1.
    return [&story, what](const std::string& current, const std::string& target, float progress) {
      story += what + (" " + current) + ">" + target + (progress == 1 ? "! " : " ");
    };
  };
  EXPECT_TRUE(scenes.LoadScene("City", "Res/Scenes/City", true, tell("start"), tell("on"), tell("end")));
  Engine::LogCapture log;
  // A second request is refused, not queued, while the first is still running.
  EXPECT_FALSE(scenes.LoadScene("Land", "Res/Scenes/Land", false));
  EXPECT_TRUE(log.Contains("场景 Land 申请加载失败，当前尚未完成 City 场景的加载操作."));
  Engine::Loop().RunUntil([&] { return !scenes.IsLoading(); }, 10);
  // The current name is empty until the scene is in; by the end it is City itself.
  EXPECT_EQ(story, "start >City on >City end City>City! ");
  EXPECT_TRUE(Object::FindInScene("Wall"));
  // The framework's own root object has to survive the change of scenes.
  EXPECT_TRUE(Object::FindInScene("Entrance"));

  // City is already there, so the request succeeds with nothing to load, and the empty path does
  // not matter.
  EXPECT_TRUE(scenes.LoadScene("City", "", true, tell("again")));
  EXPECT_FALSE(scenes.IsLoading());
  for (const char* name : {"Nowhere", ""}) {
    // True means only that the request was taken. That the scene is missing shows later, while it
    // loads.
    EXPECT_TRUE(scenes.LoadScene(name, "Res/Scenes/Nowhere", false));
    Engine::Loop().RunUntil([&] { return !scenes.IsLoading(); }, 10);
    EXPECT_EQ(scenes.CurrSceneName(), "City") << "a scene that is missing leaves the old one";
  }
  EXPECT_TRUE(scenes.LoadScene("Land", "Res/Scenes/Land", false));
  Engine::Loop().RunUntil([&] { return !scenes.IsLoading(); }, 10);
  EXPECT_TRUE(Object::FindInScene("Tree"));
  EXPECT_FALSE(Object::FindInScene("Wall"));

  std::string_view isle = "<scene><object name='Palm'/></scene>";
  // This scene exists only in a bundle. UsePackage writes the catalogue that AddBundle has filled,
  // so it has to come second.
  AddBundle("isles", {}, {{"scene", "Res/Scenes/Isle", {isle.begin(), isle.end()}}});
  UsePackage({"isles"});
  EXPECT_TRUE(scenes.LoadScene("Isle", "Res/Scenes/Isle.scene", true));
  Engine::Loop().RunUntil([&] { return !scenes.IsLoading(); }, 10);
  EXPECT_TRUE(Object::FindInScene("Palm"));
}

TEST_F(Resources, ALateTemplateGoesBack) {
  AddBundle("trees", {}, {Template("Res/Tree", "<object name='Tree' position='1 2 3'/>")});
  UsePackage({"trees"});
  Object& parent = Object::Create("Parent");
  int done = 0;
  LoadTemplateComponent shown([&] { done++; });
  shown.LoadTemplate("Res/Tree", &parent);
  // Asks for the stone while the tree is still on its way, so the tree must not be shown when it
  // arrives.
  shown.LoadTemplate(stonePath, &parent, {.active = false});
  // There is no object yet. The position is kept and given to the stone once it is there.
  shown.SetPos({5, 0, 0});
  Pass(1);
  ASSERT_TRUE(shown.Obj());
  // Only the load that was shown reports its end, not the one that was overtaken.
  EXPECT_EQ(done, 1);
  EXPECT_EQ(parent.ChildCount(), 1);
  EXPECT_EQ(shown.Obj()->name, "Stone(Clone)");
  EXPECT_EQ(shown.Obj()->LocalPosition().x, 5);
  EXPECT_FALSE(shown.Obj()->IsActive());

  // The next path releases what is shown; the copy that came too late has waited for this.
  shown.LoadTemplate("Res/Tree", &parent, {.async = false});
  EXPECT_EQ(parent.ChildCount(), 1);
  // The 2 is the tree's own height from its template: the position set for the stone is not
  // carried over.
  EXPECT_EQ(shown.Pos().y, 2);
  {
    // The component is gone before its stone arrives. The late copy must not be hung under the
    // parent, nor may the load touch the dead component.
    LoadTemplateComponent gone;
    gone.LoadTemplate(stonePath, &parent);
  }
  Pass(1);
  EXPECT_EQ(parent.ChildCount(), 1);
}

TEST_F(Resources, ATextureWidgetShowsOnePathAtATime) {
  // Giving back a texture that was never loaded puts it into the pool under that path, so the
  // loads below find it without a file.
  for (const char* path : {"first", "second"})
    ResourcesManager::Unload(path, &Engine::Texture::Create(path, Engine::Image(2, 2)), false);
  auto& widget = Object::Create("Widget").Add<Engine::TextureWidget>();
  auto shown = [&] { return widget.MainTexture() ? widget.MainTexture()->name : ""; };
  HotFix_Project::LoadTextureComponent loader(&widget);
  loader.LoadTexture("first");
  EXPECT_EQ(shown(), "first");
  Engine::Texture* first = widget.MainTexture();
  loader.LoadTexture("first", {.isGray = true});
  EXPECT_TRUE(widget.Disabled());
  // Changed behind the loader's back, to see whether the same request is carried out a second
  // time.
  widget.SetDisabled(false);
  loader.LoadTexture("first", {.isGray = true});
  EXPECT_FALSE(widget.Disabled()) << "nothing new was asked for";
  loader.LoadTexture("second");
  EXPECT_EQ(shown(), "second");
  // The grey look belongs to the request, not to the widget, so the next path without it ends it.
  EXPECT_FALSE(widget.Disabled());
  EXPECT_EQ(ResourcesManager::LoadTexture("first"), first) << "it went back";
  loader.UnloadShowTexture();
  EXPECT_EQ(shown(), "");
  // The loader skips a path that it already shows, so unloading must also make it forget the path,
  // or nothing would appear here.
  loader.LoadTexture("second");
  EXPECT_EQ(shown(), "second") << "the same path again, after it went back";
  loader.Dispose();
  EXPECT_EQ(shown(), "");
}

TEST_F(Resources, MeshesComeLaterThanWhatShowsThem) {
  content.Add("shader", "Res/Shaders/Wall", "blend: none");
  content.Add("material", "Res/Brick", "<material shader='Res/Shaders/Wall'/>");
  content.Add("mesh", "Res/Wall", "v 0 0 0\nv 1 0 0\nv 0 1 0\nf 1 2 3");
  content.Add("data", "Res/Pack", R"({"type": "MeshResourcePack", "mat": "Res/Brick", "mesh": "Res/Wall"})");
  content.Add("data", "Res/Set",
              R"({"type": "MeshResourceSetPack", "meshes": ["Res/Wall"], "materials": ["Res/Brick"]})");
  // The loader names its renderers by their objects, and the blank after the semicolon is no part
  // of the name.
  content.Add("template", "Res/Castle", R"(
    <object name="Castle">
      <object name="East"><MeshRenderer/></object><object name="West"><MeshRenderer/></object>
      <MeshResourcePackLoader renderers="East; West" resPackPath="Res/Pack"/>
      <ShaderAssetReference shaders="Res/Shaders/Wall"/>
    </object>)");
  content.Use();
  // Only what the test loads by path is listed here; the mesh and the material come in through the
  // packs that name them.
  ResourcesManager::AddOriginalResReference({"Res/Castle", "Res/Pack", "Res/Set"});
  Object* castle = ResourcesManager::LoadSceneObject("Res/Castle", true);
  ASSERT_TRUE(castle);
  // The castle is there at once, but its meshes are set only after its pack has been loaded.
  Pass(1);
  auto* set = ResourcesManager::LoadResource<HotFix_Project::MeshResourceSetPack>("Res/Set");
  ASSERT_TRUE(set && set->meshes[0] && set->materials[0]);
  for (const auto* wall : castle->GetAllBelow<Engine::MeshRenderer>()) {
    // The same address, so the walls share one mesh and no copies are made.
    EXPECT_EQ(wall->mesh, set->meshes[0]);
    EXPECT_EQ(wall->SharedMaterial(), set->materials[0]);
  }
  EXPECT_EQ(castle->Get<HotFix_Project::ShaderAssetReference>()->shaders[0]->name, "Res/Shaders/Wall");
}

TEST_F(Resources, ARoomFindsItsPlaceOnTheLightMaps) {
  // Four renderers, two under each group, with the group object itself as the first.
  content.Add("template", "Res/Original/Room", R"(
    <object name="Room">
      <object name="static_batching"><MeshRenderer/><object name="a"><MeshRenderer/></object></object>
      <object name="static_no_batching"><MeshRenderer/><object name="b"><MeshRenderer/></object></object>
    </object>)");
  content.Add("data", "Res/Original/Light", R"({"type": "SceneLightingData", "templateLightmapDatas": [{
    "hasStaticBatching": true, "staticBatchingLightingDatas": [
      {"index": 0, "scaleOffset": [0.5, 0.5, 0, 0]}, {"index": -1}, {"index": 3}],
    "hasStaticNoBatching": true, "staticNoBatchingLightingDatas": [{"index": 1, "scaleOffset": [1, 1, 0, 0]}]
  }]})");
  content.Use();
  for (const char* path : {"day", "night"})
    ResourcesManager::Unload(path, &Engine::Texture::Create(path, Engine::Image(2, 2)), false);

  Scene::GameSceneManager& scenes = *Entrance::sceneManager;
  Engine::LogCapture log;
  EXPECT_FALSE(scenes.LoadLightMapTemplateScene("room", "light", {"day", "night"}, {"one"}));
  EXPECT_TRUE(log.Contains("lightMapDirPaths.Count=1 != lightMapPaths.Count=2"));
  // Leaves out one thing at a time: the room, the light data, the maps.
  for (auto [room, light, maps] : {std::tuple{"", "light", 1}, {"room", "", 1}, {"room", "light", 0}})
    EXPECT_FALSE(scenes.LoadLightMapTemplateScene(room, light, std::vector<std::string>(maps, "day")));

  auto room = scenes.LoadLightMapTemplateScene("Res/Original/Room", "Res/Original/Light", {"day", "night"});
  ASSERT_TRUE(room && room->sceneInstance && room->sceneLightingData);
  SceneLightingDataAssigner::AssignSceneLightMap(room->ligthMaps);
  EXPECT_EQ(Engine::SceneLighting().lightMaps.size(), 2u);
  // The 2 is added to every index, as for a room whose maps begin at the third place.
  SceneLightingDataAssigner::AssignSceneLightingData(room->sceneInstance, *room->sceneLightingData, 2);
  std::vector<int> places;
  for (auto* renderer : room->sceneInstance->GetAllBelow<Engine::Renderer>())
    places.push_back(renderer->lightMap);
  // In the first group 0 becomes 2, while -1 means no light map and is not moved; the entry with
  // index 3 has no renderer and is passed over. In the second group 1 becomes 3, and b, which has
  // no entry, keeps -1.
  EXPECT_EQ(places, (std::vector<int>{2, -1, 3, -1}));

  Object* instance = room->sceneInstance;
  scenes.UnLoadLightMapTemplateScene(room.get());
  // Unloading the room puts its instance back into the pool, where the next load finds it.
  EXPECT_EQ(ResourcesManager::LoadSceneObject("Res/Original/Room", true), instance);
}

}  // namespace Frame
