/*
 * Follows bundles from where they lie to the asset a caller gets: in the package, on a local
 * server, or as a copy on the device, and checks how long they stay in memory. A test first
 * describes bundles with AddBundle, then calls UsePackage to say which of them the package holds
 * and where the server is, and after that loads by path. The server answers from the same bundles,
 * so one that is erased there is a 404 although the catalogue still lists it. Counting the
 * requests shows whether something was fetched or was at hand.
 */
#include "Code/Framework/resources/BundlesManager.h"

#include <atomic>
#include <thread>

#include "tests/engine/device/LocalServer.h"
#include "tests/framework/Root.h"

namespace Frame {
namespace {

using Engine::LogKind;
using Engine::TextAsset;
using Res::AssetManager;
using Res::BundlesManager;
using Res::ResourcesManager;

// Serves the bundles that the package lacks.
class RemoteBundles : public Root {
 protected:
  // Each request stays open for five milliseconds between the raising and the lowering of atOnce,
  // so requests that overlap are seen together in mostAtOnce.
  std::string Serve(const std::string& request) {
    requests++;
    mostAtOnce = std::max<int>(mostAtOnce, ++atOnce);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    atOnce--;
    std::string path = request.substr(4, request.find(' ', 4) - 4);  // GET /bundles/name HTTP/1.1
    // Just the part behind the last slash counts, so folders in the server's address, such as
    // v1/Android/, make no difference.
    auto found = bundles.find(path.substr(path.rfind('/') + 1));
    if (found == bundles.end()) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(found->second.size()) + "\r\n\r\n" +
           std::string(Engine::AsText(found->second));
  }

  std::string TextOf(const std::string& path) {
    auto* text = ResourcesManager::LoadResource<TextAsset>(path);
    return text ? std::string(text->Text()) : "none";
  }

  // The counters stand before the server because its handler uses them: members are made in this
  // order and destroyed in the reverse one, so they outlive the server.
  std::atomic<int> requests = 0, atOnce = 0, mostAtOnce = 0;
  LocalServer server{[this](const std::string& request) { return Serve(request); }};
};

}  // namespace

// Two bundles, one needing the other, are loaded in several ways, and still there may be two
// requests in all.
TEST_F(RemoteBundles, ComeFromTheServerOnce) {
  AddBundle("far", {}, {Text("Res/Far", "far away")});
  AddBundle("needy", {"far"}, {Text("Res/Needy", "needs it"), Text("Res/Second", "another")});
  UsePackage({}, server / "v1/Android/");

  // An asynchronous load calls back in a later frame; a synchronous one meanwhile waits for the same
  // download.
  std::string heard;
  ResourcesManager::LoadResourceAsync<TextAsset>(
      "Res/Needy", [&](TextAsset* text) { heard += text ? text->Text() : "none"; });
  EXPECT_EQ(TextOf("Res/Second"), "another");
  EXPECT_EQ(heard, "");
  Engine::Loop().RunUntil([&] { return !heard.empty(); }, 10);
  EXPECT_EQ(heard, "needs it");
  EXPECT_EQ(TextOf("Res/Far"), "far away");
  size_t all = 0;
  // Asking for all by one path gives both texts of the bundle that this path lies in, "Res/Needy"
  // and "Res/Second".
  ResourcesManager::LoadAllResourceAsync<TextAsset>("Res/Needy", [&](auto texts) { all = texts.size(); });
  Engine::Loop().RunUntil([&] { return all > 0; }, 10);
  EXPECT_EQ(all, 2u);
  AssetManager::Unload("Res/Needy");
  EXPECT_EQ(requests, 2);
  EXPECT_TRUE(BundlesManager::GetChangedList().empty()) << "both are on the device now";

  // The copy on the device serves the next run, unless it is spoilt.
  for (int run = 0; run < 2; run++) {
    // In the second run the file of "far" is overwritten, so it has to be fetched once more: two
    // requests after the first run, three after the second.
    if (run == 1)
      Engine::ReplaceFile(content.path / "data/bundles" / ("far." + catalogue.Datas["far"].bundleHash), "x");
    // As long as these are loaded, the text would come from memory and the copy on the device
    // would not be read at all.
    AssetManager::Unload("Res/Far");
    AssetManager::Unload("Res/Needy");
    AssetManager::Unload("Res/Second");
    Step();
    Step();
    EXPECT_EQ(TextOf("Res/Far"), "far away");
    EXPECT_EQ(requests, 2 + run);
  }
}

TEST_F(RemoteBundles, WhatNobodyHoldsIsSweptAwayInTime) {
  AddBundle("near", {}, {Text("Res/Near", "near")});
  UsePackage({"near"});
  AssetManager& manager = AssetManager::Instance();
  AssetManager::Handle handle = manager.LoadAsset("Res/Near", Engine::IsOfType<TextAsset>);
  // Paths are the same whatever their capitals, so this is a second reference to one handle. The
  // unload below takes one of the two back.
  EXPECT_EQ(manager.LoadAsset("RES/near", Engine::IsOfType<TextAsset>), handle);
  // A Ref does not keep the asset alive but turns false once it is gone. With it the test can tell
  // the asset's end from that of the handle.
  Engine::Ref<Engine::Asset> text = handle->Get();
  AssetManager::Unload("res/NEAR");
  EXPECT_EQ(handle->references, 1);
  // Two seconds of delay: at 1.5 the handle still has its asset, at 2.5 it has let go of it. The
  // asset itself goes later, with the sweep.
  handle->DelayUnload(2);
  Pass(1.5);
  EXPECT_TRUE(handle->Get());
  Pass(1);
  EXPECT_FALSE(handle->Get());
  EXPECT_TRUE(text) << "an object might show it still";
  Pass(121);
  EXPECT_FALSE(text);
}

// "both" needs "one" and "two", and each of these needs "shared". When "both" goes, "one" goes
// with it, but "two" was also loaded on its own and must keep "shared".
TEST_F(RemoteBundles, ASharedBundleStaysWhileOneOfTwoNeedsIt) {
  AddBundle("shared", {}, {Text("Res/Shared", "shared")});
  AddBundle("one", {"shared"}, {Text("Res/One", "one")});
  AddBundle("two", {"shared"}, {Text("Res/Two", "two")});
  AddBundle("both", {"one", "two"}, {Text("Res/Both", "both")});
  UsePackage({"shared", "one", "two", "both"});
  Res::Bundle& both = BundlesManager::Load("both");
  Res::Bundle& two = BundlesManager::Load("two");
  both.Unload();
  Step();
  Step();
  EXPECT_EQ(BundlesManager::Load("shared").references, 2) << "for the second one, and here";
  EXPECT_TRUE(two.AssetBundle());
}

TEST_F(RemoteBundles, WhatIsBrokenGivesNoneAndLeavesTheRest) {
  AddBundle("good", {}, {Text("Res/Good", "good")});
  // AddBundle gives back the bytes it has made, so the damage is done here, after the bundle was
  // built: this one loses its last byte, the next one has it replaced.
  AddBundle("cut", {}, {Text("Res/Cut", "cut")}).pop_back();
  AddBundle("changed", {}, {Text("Res/Changed", "changed")}).back() = '!';
  AddBundle("lost", {}, {Text("Res/Lost", "lost")});
  AddBundle("needy", {"lost"}, {Text("Res/Needy", "needs it")});
  // "lost" is in the catalogue but neither in the package nor on the server, and it takes "needy"
  // down with it, although that one is in the package.
  bundles.erase("lost");
  UsePackage({"good", "cut", "needy"}, server / "");
  for (auto [path, complaint] : {std::pair{"Res/Cut", "The bundle cut is broken: it ends too early"},
                                 {"Res/Changed", "not what the catalogue promises"},
                                 {"Res/Lost", "404 Not Found"},
                                 {"Res/Needy", "Falied to load Dependencies lost"},
                                 {"Res/Unknown", "The BundleName is not found,  path =  res/unknown"}}) {
    // A new capture for each path, so that a complaint about an earlier one cannot pass for this
    // one's.
    Engine::LogCapture log;
    EXPECT_EQ(TextOf(path), "none");
    EXPECT_TRUE(log.Contains(complaint)) << path;
    bool called = false;
    // Becomes true only if the callback runs and gets null. A failed load must still answer, or
    // its caller would wait forever.
    ResourcesManager::LoadResourceAsync<TextAsset>(path, [&](TextAsset* text) { called = !text; });
    Step();
    EXPECT_TRUE(called) << path;
  }
  EXPECT_EQ(TextOf("Res/Good"), "good");
}

// The game's time runs faster than the server answers.
static bool WaitFor(bool condition) {
  if (!condition) std::this_thread::sleep_for(std::chrono::microseconds(100));
  return condition;
}

TEST_F(RemoteBundles, AnUpgradeFetchesWhatChanged) {
  for (int i = 0; i < 20; i++)
    AddBundle("b" + std::to_string(i), {}, {Text("Res/" + std::to_string(i), "x")});
  // The bundles are nearly of one size, so one of them serves as the measure. The tolerance of 20
  // bytes further down leaves room for small differences.
  double size = static_cast<double>(bundles["b0"].size());
  // The server cannot give this one, yet the upgrade has to come to its end.
  bundles.erase("b7");
  UsePackage({"b0", "b1"}, server / "");
  double last = 0, whole = 0;
  int ends = 0;
  auto upgrade = [&] {
    return RoutineManager::Instance().StartRoutine(AssetManager::Upgrade(
        [&](double current, double) {
          EXPECT_GE(current, last);
          last = current;
        },
        [&](double current, double total) {
          ends++;
          EXPECT_EQ(current, total);
          whole = total;
        }));
  };
  Engine::LogCapture log;
  upgrade();
  EXPECT_TRUE(Engine::Loop().RunUntil([&] { return WaitFor(ends == 1); }, 1000));
  // Twenty bundles less the two in the package. The one that fails is counted too, both in the
  // size and in the requests, so it is asked for once and not again.
  EXPECT_NEAR(whole, 18 * size, 20);
  EXPECT_EQ(last, whole);
  EXPECT_EQ(requests, 18);
  EXPECT_LE(mostAtOnce, 8);
  EXPECT_TRUE(log.Contains("b7: 404 Not Found"));
  // What could not be fetched stays on the list for the next upgrade.
  ASSERT_EQ(BundlesManager::GetChangedList().size(), 1u);

  catalogue.Datas.Remove("b7");
  UsePackage({"b0", "b1"}, server / "");
  upgrade();
  // No frame runs between the start and this line, so an upgrade with nothing to do must end at
  // once, with a total of 0.
  EXPECT_EQ(ends, 2) << "nothing to fetch";
  EXPECT_EQ(whole, 0);
}

TEST(BundleDatas, ReadsWhatItWritesAndRefusesOtherPlaces) {
  Res::BundleDatas catalogue;
  catalogue.Datas.Set("ui/halls", {"ui/halls", "00ff", 12, {"common"}, false});
  catalogue.Names.Set("Res/Icon.png", {"ui/halls", "", true, "Res/Icons", "icon"});
  Res::BundleDatas read = Res::BundleDatas::Deserialize(catalogue.Serialize());
  EXPECT_EQ(read.Datas["ui/halls"].bundleDependencies, (std::vector<std::string>{"common"}));
  EXPECT_EQ(read.Datas["ui/halls"].bundleSize, 12);
  // Written as "Res/Icon.png" and found in small letters.
  EXPECT_EQ(read.Names["res/icon.png"].spriteName, "icon");
  EXPECT_TRUE(read.Names["res/icon.png"].atlasSprite);

  std::string whole = catalogue.Serialize();
  // Cuts the text at every seventh place, beginning with nothing at all, and each piece must be
  // refused. It stops short of the last two characters, where the loss of a mere line end might do
  // no harm.
  for (size_t size = 0; size + 2 < whole.size(); size += 7)
    EXPECT_THROW(Res::BundleDatas::Deserialize(whole.substr(0, size)), std::runtime_error) << size;
  // Names that climb out of their folder or start at the root are refused, also where an asset
  // refers to its bundle, and so is an asset without a bundle.
  for (const char* bad : {R"({"Datas": {"../up": {}}})", R"({"Datas": {"/etc/passwd": {}}})",
                          R"({"Names": {"res/a": {"bundle": "a/../../b"}}})", R"({"Names": {"res/a": {}}})"})
    EXPECT_THROW(Res::BundleDatas::Deserialize(bad), std::runtime_error) << bad;
}

}  // namespace Frame
