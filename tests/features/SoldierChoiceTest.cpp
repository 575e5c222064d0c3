// How many soldiers an army may take of each kind, while the player moves them about.
#include "features/armies/SoldierChoice.h"

#include "engine/base/Text.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {
namespace {

constexpr int32_t infantry = 1, militia = 101, spearmen = 102, riders = 201;
// With 5 militia chosen, a request for this many spearmen would pass int32_t if the two were
// simply added.
constexpr int32_t most = std::numeric_limits<int32_t>::max();

// "70 of 70, 30 of 30": chosen and at most, by kind.
std::string Told(const SoldierChoice& choice) {
  std::string text;
  for (const auto& row : choice.rows)
    text += (text.empty() ? "" : ", ") + Engine::Format("{0} of {1}", {row->selectedNum, row->maxNum()});
  return text;
}

TEST_F(FeatureScreen, AnArmyTakesNoMoreSoldiersThanThereAreAndItsHeroCanLead) {
  using Soldiers = SoldierChoice::Soldiers;
  struct Case {
    const char* what;
    // A kind found in both is not summed: 20 militia in each gives a maximum of 20, not 40.
    Soldiers army, city;
    int32_t capacity;
    // The first number is a position in the choice's rows, not an id such as militia, and moves
    // run in order.
    std::vector<std::pair<size_t, int32_t>> moves;  // a kind, and how many of it
    const char* told;
  };
  // Both lie far above any row position used below, so they can share the moves list; their count
  // is ignored.
  constexpr size_t fill = 90, clear = 91;
  // A row's maximum also depends on what the others hold: with room for 100, cutting militia from
  // 70 to 40 leaves room for 60, so the spearmen's maximum rises from 30 to all 50.
  const Case cases[] = {
      {"the first go first", {}, {{militia, 70}, {spearmen, 50}}, 100, {{fill, 0}}, "70 of 70, 30 of 30"},
      {"what one leaves",
       {},
       {{militia, 70}, {spearmen, 50}},
       100,
       {{fill, 0}, {0, 40}},
       "40 of 70, 30 of 50"},
      {"none", {}, {{militia, 70}, {spearmen, 150}}, 100, {{fill, 0}, {clear, 0}}, "0 of 70, 0 of 100"},
      {"no more than there is room",
       {},
       {{militia, 70}, {spearmen, 150}},
       100,
       {{1, 90}, {0, 60}},
       "10 of 10, 90 of 90"},
      {"the army's own",
       {{spearmen, 60}, {militia, 30}},
       {{militia, 20}, {spearmen, 500}},
       70,
       {},
       "60 of 60, 10 of 10"},
      {"other kinds join",
       {{militia, 20}},
       {{militia, 20}, {spearmen, 9}, {riders, 9}},
       100,
       {},
       "20 of 20, 0 of 9"},
      {"all the world",
       {{militia, most}},
       {{militia, most}, {spearmen, most}},
       most,
       {{0, 5}, {1, most}},
       "5 of 5, 2147483642 of 2147483642"},
      {"nobody to lead them", {{militia, 20}}, {{militia, 20}}, 0, {{fill, 0}}, "0 of 0"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    SoldierChoice choice;
    choice.Begin(one.army, one.city, infantry, one.capacity);
    // The cast to void gives both branches of the conditional the same type, dropping whatever
    // Fill returns.
    for (auto [kind, count] : one.moves)
      kind >= fill ? void(choice.Fill(kind == fill)) : choice.Change(*choice.rows[kind], count);
    EXPECT_EQ(Told(choice), one.told);
  }
}

}  // namespace
}  // namespace HotFix_Project
