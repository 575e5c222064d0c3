// What the graphics chip holds of pictures, and when they leave it.
#include "engine/draw/ChipMemory.h"

#include <malloc.h>

#include <atomic>
#include <chrono>
#include <map>
#include <thread>

#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Painter.h"
#include "engine/draw/ReadyPixels.h"
#include "tests/engine/draw/Picture.h"

using namespace Engine;

// Where the address sanitizer has the heap.
extern "C" __attribute__((weak)) size_t __sanitizer_get_current_allocated_bytes();

namespace {

// A sanitizer's allocator replaces malloc, whose own figures would then miss the allocations; the
// weak symbol is null where none is linked in. Otherwise the large blocks that malloc maps on
// their own are counted in hblkhd and not in uordblks, so both are added.
size_t BytesInUse() {
  if (__sanitizer_get_current_allocated_bytes) return __sanitizer_get_current_allocated_bytes();
  const struct mallinfo2 heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;
}

// Looks on as a window does, whose pictures come and go.
class PicturesInMemory : public Picture {
 protected:
  PicturesInMemory() {
    TheScreen().TakePicture();  // painters need a context
    painter = std::make_unique<Painter>();
    screen = &RenderTexture::Create("Screen", 64, 48);
  }
  // The painter goes before the screen texture, which is declared after it and would otherwise be
  // released first, and before the base class resets the globals.
  ~PicturesInMemory() override { painter.reset(); }
  // The middle, so many seconds later.
  std::string After(double seconds) {
    // Each second gets a frame and a fetch of its own, repeated until nothing is outstanding, so
    // that the picture does not depend on how fast the background reads.
    for (double second = 0; second < seconds; second++) {
      Time().Advance(1);
      Loop().RunFrame();
      while (!painter->memory.Fetch(CollectDrawItems())) std::this_thread::yield();
    }
    painter->DrawScene(CollectDrawItems(), *screen);
    return At(painter->frames.Read(*screen), 0, 0);
  }
  std::unique_ptr<Painter> painter;
  Ref<RenderTexture> screen;
};

}  // namespace

TEST_F(PicturesInMemory, StayUntilOthersNeedTheirRoom) {
  // Atomic, because the reading functions may run on background threads.
  std::atomic<int> reads = 0;
  std::atomic<bool> isFileGone = false;
  auto read = [&]() -> std::shared_ptr<const ReadyPixels> {
    reads++;
    if (isFileGone) throw std::runtime_error("the disk is gone");
    return std::make_shared<ReadyPixels>(Image(1100, 1000, green), true);
  };
  auto readLarge = [] { return std::make_shared<const ReadyPixels>(3200, 2500, false); };
  AddQuad({0, 0, 5}, 60, blue);
  MeshRenderer &quad = AddQuad({0, 0, 0}, 20, white), &large = AddQuad({0, 0, 6}, 20, white);
  // The first read happens right here, for the pixels that are handed over; the function itself is
  // for reading them again.
  quad.SharedMaterial()->values.textures.Set("mainTexture", &Texture::Create("Stored", read(), read));
  large.SharedMaterial()->values.textures.Set("mainTexture",
                                              &Texture::Create("Large", readLarge(), readLarge));
  auto showOther = [&] {
    quad.object.SetActive(false);
    large.object.SetActive(true);
    // The large picture lies at 6, behind the blue quad at 5, so blue is seen although the large
    // one takes its room: 8 million pixels against 1.1 million.
    EXPECT_EQ(After(2), "0000FF");
    large.object.SetActive(false);
    quad.object.SetActive(true);
  };
  large.object.SetActive(false);
  EXPECT_EQ(After(1), "00FF00");
  quad.object.SetActive(false);
  EXPECT_EQ(After(60), "0000FF");
  quad.object.SetActive(true);
  EXPECT_EQ(After(1), "00FF00");
  EXPECT_EQ(reads, 1) << "who comes back finds it where it was";

  showOther();
  EXPECT_EQ(After(1), "00FF00");
  EXPECT_EQ(reads, 2);

  isFileGone = true;
  showOther();
  LogCapture log;
  // A failed read leaves the quad undrawn, and five frames of wanting it write one line to the
  // log.
  EXPECT_EQ(After(5), "0000FF");
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_NE(log.lines[0].text.find("the disk is gone"), std::string::npos);
}

TEST_F(PicturesInMemory, AreTakenWithSmoothEdges) {
  AddQuad({0, 0, 0}, 60, blue);
  TheDevice().antiAliasing = 4;
  const Image picture = TheScreen().TakePicture();
  const uint8_t* middle =
      &picture.pixels[size_t{4} * (picture.height / 2 * picture.width + picture.width / 2)];
  EXPECT_EQ(std::vector<int>(middle, middle + 3), (std::vector<int>{0, 0, 255}));
}

TEST_F(PicturesInMemory, AreNotReadBeforeTheyAreShown) {
  int reads = 0;
  auto read = [&]() -> std::shared_ptr<const ReadyPixels> {
    reads++;
    return std::make_shared<ReadyPixels>(Image(4, 4, green), true);
  };
  // Packing needs a first read, and what Measure makes of it is enough for width and height. The
  // second read comes when the quad is shown.
  const std::shared_ptr<const ReadyPixels> measures = ReadyPixels::Measure(read()->Pack());
  Texture& texture = Texture::Create("Measured", measures, read);
  EXPECT_EQ(std::tie(texture.width, texture.height, reads), std::make_tuple(4, 4, 1));
  MeshRenderer& quad = AddQuad({0, 0, 0}, 20, white);
  quad.SharedMaterial()->values.textures.Set("mainTexture", &texture);
  EXPECT_EQ(After(1), "00FF00");
  EXPECT_EQ(reads, 2);
}

// On their way to the chip they are in memory twice.
TEST_F(PicturesInMemory, ComeAFewAtATime) {
  constexpr int32_t side = 800;
  std::atomic<int> here = 0;
  auto read = [&] {
    here++;
    // The deleter runs when the last owner lets go, so the counter tells how many of these
    // pictures are in memory at the moment.
    return std::shared_ptr<const ReadyPixels>(new ReadyPixels(Image(side, side, green), false),
                                              [&](const ReadyPixels* pixels) {
                                                here--;
                                                delete pixels;
                                              });
  };
  for (int i = 0; i < 12; i++) {
    MeshRenderer& quad = AddQuad({0, 0, 0}, 20, white);
    quad.SharedMaterial()->values.textures.Set(
        "mainTexture", &Texture::Create("", std::make_shared<ReadyPixels>(side, side, false), read));
  }
  Time().Advance(1);
  Loop().RunFrame();
  // A single call, not the loop of After: it has to return with work outstanding, so that the
  // limit can be seen. Twelve are wanted, and three are read.
  EXPECT_FALSE(painter->memory.Fetch(CollectDrawItems()));
  InBackground([] {}).wait();  // all that was asked for before has begun
  EXPECT_EQ(here, 3);
  EXPECT_EQ(After(1), "00FF00");
  EXPECT_EQ(here, 0);
}

TEST_F(PicturesInMemory, LeaveInTheOrderInWhichTheyWereSeen) {
  constexpr int32_t side = 1700;
  std::map<std::string, int> reads;
  std::vector<MeshRenderer*> quads;
  for (const char* name : {"first", "second", "third"}) {
    auto read = [&reads, name]() -> std::shared_ptr<const ReadyPixels> {
      reads[name]++;
      return std::make_shared<ReadyPixels>(Image(side, side, green), false);
    };
    MeshRenderer& quad = AddQuad({0, 0, 0}, 20, white);
    quad.SharedMaterial()->values.textures.Set(
        "mainTexture", &Texture::Create(name, std::make_shared<ReadyPixels>(side, side, false), read));
    quad.object.SetActive(false);
    quads.push_back(&quad);
  }
  for (MeshRenderer* quad : quads) {
    quad->object.SetActive(true);
    EXPECT_EQ(After(2), "00FF00");
    quad->object.SetActive(false);
  }
  for (MeshRenderer* quad : quads) quad->object.SetActive(true);
  EXPECT_EQ(After(1), "00FF00");
  // Each is made from its measures alone and read when it is first shown. The first one, longest
  // out of sight, had to make room for the later ones, so it alone is read again.
  EXPECT_EQ(reads, (std::map<std::string, int>{{"first", 2}, {"second", 1}, {"third", 1}}));
}

// Nothing in the scene names it, as the ground that is copied under a camera that slides.
TEST_F(PicturesInMemory, ThatAPainterKeepsStaysBesideManyOthers) {
  AddQuad({0, 0, 0}, 20, white)
      .SharedMaterial()
      ->values.textures.Set("mainTexture", &Texture::Create("Large", Image(3200, 2500, green)));
  RenderTexture& kept = RenderTexture::Create("Kept", 1500, 1000);
  After(1);
  // This is the one mention of the texture: no item draws it, and no camera has it as its target.
  painter->memory.Use(0, &kept);
  After(3);
  EXPECT_TRUE(painter->memory.Holds(kept));
}

// As the map behind a full screen.
TEST_F(PicturesInMemory, OfWhatNoCameraSeesAreNotRead) {
  std::atomic<int> reads = 0;
  auto read = [&]() -> std::shared_ptr<const ReadyPixels> {
    reads++;
    return std::make_shared<ReadyPixels>(Image(4, 4, green), true);
  };
  MeshRenderer& hidden = AddQuad({0, 0, 0}, 20, white);
  hidden.object.layer = 3;
  hidden.SharedMaterial()->values.textures.Set(
      "mainTexture", &Texture::Create("Hidden", std::make_shared<ReadyPixels>(4, 4, true), read));
  TheScreen().OpenUnseen();
  // Here the opened screen does the fetching within its frame, while After would ask the test's
  // own painter.
  auto pass = [] {
    Time().Advance(1);
    Loop().RunFrame();
    InBackground([] {}).wait();  // all that was asked for before has begun
  };
  // A mask of 1 lets through layer 0 alone, and the quad is in layer 3. Below, -1 has all bits
  // set.
  camera->cullingMask = 1;
  for (int i = 0; i < 3; i++) pass();
  EXPECT_EQ(reads, 0);
  camera->cullingMask = -1;
  for (int i = 0; i < 3; i++) pass();
  EXPECT_EQ(reads, 1);
}

TEST_F(PicturesInMemory, OfACameraComeBackWithTheScreenThatShowsThem) {
  Camera& portrait = AddCamera(-1);
  RenderTexture& texture = RenderTexture::Create("Portrait", 32, 32);
  portrait.target = &texture;
  portrait.cullingMask = 1 << 3;
  camera->cullingMask = 1;
  AddQuad({0, 0, 0}, 48, red).object.layer = 3;
  MeshRenderer& shown = AddQuad({0, 0, 0}, 40, white);
  shown.SharedMaterial()->values.textures.Set("mainTexture", &texture);
  // The second round comes after twenty seconds without use. Even if the texture left in between,
  // its camera must have filled it again before the quad shows it.
  for (int visit = 0; visit < 2; visit++) {
    for (Object* part : {&portrait.object, &shown.object}) part->SetActive(true);
    EXPECT_EQ(After(1), "FF0000");
    for (Object* part : {&portrait.object, &shown.object}) part->SetActive(false);
    After(20);
  }
}

TEST_F(PicturesInMemory, OfManyCamerasAreGoneWithThem) {
  if (!painter->memory.IsProcessor()) GTEST_SKIP() << "The chip has its own memory";
  for (int i = 0; i < 10; i++)
    AddQuad({0, 0, 0}, 100, {1, 0, 0, 0.1f});  // so that they are drawn for a while
  After(1);
  // Taken after a drawn frame, so that what the painter needs for itself is counted already.
  const size_t before = BytesInUse();
  std::vector<Object*> portraits;
  std::vector<RenderTexture*> textures;
  for (int i = 0; i < 8; i++) {
    Camera& portrait = AddCamera(-1);
    portrait.target = &RenderTexture::Create("Portrait", 1024, 1024);
    portraits.push_back(&portrait.object);
    textures.push_back(portrait.target);
  }
  After(1);
  // 1024 by 1024 pixels of 4 bytes are 4 MiB, so eight portraits must add more than 32 MiB, and
  // less than the size of one may remain.
  constexpr size_t each = 4 << 20;
  EXPECT_GT(BytesInUse(), before + 8 * each);
  for (Object* portrait : portraits) Destroy(portrait);
  for (RenderTexture* texture : textures) DestroyAsset(texture);
  After(2);
  EXPECT_LT(BytesInUse(), before + each);
}

TEST_F(PicturesInMemory, LeaveTheRoomThatWasFoundForThemToOthers) {
  if (!painter->memory.IsProcessor()) GTEST_SKIP() << "The chip has its own memory";
  After(1);
  ChipMemory& memory = painter->memory;
  Ref<RenderTexture> gone = &RenderTexture::Create("Gone", 2048, 1024);
  RenderTexture& coming = RenderTexture::Create("Coming", 512, 512);
  // The limit lies between the two: 2048 by 1024 pixels take 8 MiB, and 512 by 512 take 1 MiB.
  const size_t much = BytesInUse() + (4 << 20);
  while (!memory.HasRoomFor(*gone, false)) std::this_thread::yield();
  EXPECT_GT(BytesInUse(), much);
  DestroyAsset(gone);
  memory.DropWhatIsGone();
  while (!memory.HasRoomFor(coming, false)) std::this_thread::yield();
  // The bytes may be given back a little later, so this waits for them, but for a minute at most,
  // or a failure would hang the test.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (BytesInUse() > much && std::chrono::steady_clock::now() < end) std::this_thread::yield();
  EXPECT_LT(BytesInUse(), much);
}
