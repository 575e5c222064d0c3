// What letters and chat cost by how many there are, which should make no difference, and what it costs to
// look for banned words.
#include <benchmark/benchmark.h>

#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Loop.h"
#include "features/chat/ChatContentGrid.h"
#include "features/mail/MailGameData.h"
#include "schema/messages/chat.h"
#include "schema/records.h"
#include "tests/Content.h"

namespace HotFix_Project {
namespace {

using namespace Engine;

ChatLine Line(int32_t number) {
  return std::make_shared<ChatContent>(ChatContent{
      .id = number % 7,
      .isMine = number % 7 == 0,
      .avatar = "head_img_1",
      .name = "Rosamund",
      .content =
          std::to_string(number) +
          (number % 3
               ? " Ha!"
               : " times we had to turn back half a day before the city for want of food, all of us.")});
}

// Sets up a chat of the given length and shows it once, so the benchmarks time only what comes
// after. Clock, folder and types are set before the template is loaded.
struct Talk {
  explicit Talk(int64_t count) {
    Time().UseManual();
    Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    Object& object =
        Resources::Load<Template>("Res/Templates/UI/Chat/ChatGrid")->Instantiate(&UIRoot::Create().object);
    object.Get<DrawPanel>()->SetBaseClipRegion({0, 0, 900, 900});
    grid = object.Get<ChatContentGrid>();
    for (int32_t i = 0; i < count; i++) lines.push_back(Line(i));
    grid->Refresh(lines, true);
    Frame();
  }
  // Clears the global state, because each run builds its own root and grid.
  ~Talk() { ResetGlobals(); }
  static void Frame() {
    Time().Advance(1.0 / 60);
    Loop().RunFrame();
  }
  Ref<ChatContentGrid> grid;
  std::vector<ChatLine> lines;
};

void OpenChat(benchmark::State& state) {
  Talk talk(state.range(0));
  for (auto _ : state) {
    // Hands over the same lines each time, so a pass costs one full refresh and the frame after
    // it.
    talk.grid->Refresh(talk.lines, true);
    Talk::Frame();
  }
}
void HearALine(benchmark::State& state) {
  Talk talk(state.range(0));
  for (int32_t i = 0; auto _ : state) {
    // Nothing here takes lines away again, so the argument is the length of the talk at the start,
    // not throughout.
    talk.grid->Add(Line(i++), true);
    Talk::Frame();
  }
}
BENCHMARK(OpenChat)->Arg(10)->Arg(100)->Arg(5000)->Unit(benchmark::kMicrosecond);
BENCHMARK(HearALine)->Arg(10)->Arg(100)->Arg(5000)->Unit(benchmark::kMicrosecond);

void TakeALetter(benchmark::State& state) {
  using Game::Protocols::MMailData;
  MailGameData mails;
  // Id and time come from the same number, so a later letter is also a newer one.
  auto letter = [](int64_t number) {
    return std::make_shared<MMailData>(
        MMailData{.id = std::to_string(number), .createTime = number, .type = 3, .subType = 302});
  };
  for (int64_t i = 0; i < state.range(0); i++) mails.DealMails({letter(i)});
  // Numbers go on where the stored letters end. With 10 stored, ids 0 to 9 are taken, and the
  // passes add and delete 10, then 11, and so on, so the box has 10 letters at the start of each
  // pass.
  for (int64_t i = state.range(0); auto _ : state) {
    mails.DealMails({letter(i)});
    benchmark::DoNotOptimize(mails.GetAllUnReadMailsCount());
    // The number moves on only here, so that the letter deleted is the one just added.
    mails.DeleteMail(std::to_string(i++));
  }
}
BENCHMARK(TakeALetter)->Arg(10)->Arg(5000)->Unit(benchmark::kMicrosecond);

// A line of chat, with as many words as a game in many languages bans.
void FilterALine(benchmark::State& state) {
  std::vector<std::string> words;
  // Two letters spread the beginnings and the number keeps words apart: 27 gives "bb27". Each word
  // ends in digits and the line below has none, so this times a search through a line that holds
  // no banned word.
  for (int64_t i = 0; i < state.range(0); i++)
    words.push_back(std::string{static_cast<char>('a' + i % 26), static_cast<char>('a' + i / 26 % 26)} +
                    std::to_string(i));
  // Built once outside the loop, so preparing the words is not part of the result.
  FilterHelper filter(words);
  for (auto _ : state)
    benchmark::DoNotOptimize(
        filter.Filter("Bring food. 上次我们在离城半天的路上不得不折返, and nobody has forgotten it.", '*'));
}
BENCHMARK(FilterALine)->Arg(16)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace HotFix_Project

BENCHMARK_MAIN();
