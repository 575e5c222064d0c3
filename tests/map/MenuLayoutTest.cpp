// Where the buttons of the map's menus may stand.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "map/menus/MapPopupMenuInfo.h"

namespace HotFix_Project {

// Checks the places that the two menu layers give to a button by its index and the number of
// buttons, using a table of cases. A pair without a layout must fall back to (0, -400, 0) and log
// a complaint, while a known pair must log none.
TEST(MapMenuLayout, StandsInRowsAndAround) {
  struct Case {
    BtnItemPattern (*layer)(int32_t index, int32_t count);
    int32_t index, count;
    Engine::Vector3 place;
    bool isKnown = true;
  };
  const auto row = &MapPopupMenuInfo::GetLayerOneMenuButtonStyle,
             ring = &MapPopupMenuInfo::GetLayerTwoMenuButtonStyle;
  // Buttons in the row of four stand 180 apart around the middle, from -270 to 270. Index 3 of 3
  // is past the end, and 8 in the row or 7 in the ring have no layout.
  const Case cases[] = {{row, 0, 1, {0, -280, 0}},        {row, 0, 4, {-270, -280, 0}},
                        {row, 3, 4, {270, -280, 0}},      {row, 3, 3, {0, -400, 0}, false},
                        {row, 0, 8, {0, -400, 0}, false}, {ring, 4, 6, {-275, 0, 0}},
                        {ring, 0, 7, {0, -400, 0}, false}};
  for (const Case& one : cases) {
    SCOPED_TRACE(std::to_string(one.index) + "/" + std::to_string(one.count));
    Engine::LogCapture log;
    EXPECT_LT(glm::distance(one.layer(one.index, one.count).bgPos, one.place), 0.001f);
    EXPECT_EQ(log.Contains("MenuButtonStyle wrong: "), !one.isKnown);
  }
  // 90 degrees lead along x, so the angle is not counted from the x axis.
  EXPECT_LT(glm::distance(MapPopupMenuInfo::GetLocalPositionAtCircle(10, 90), Engine::Vector3(10, 0, 0)),
            0.001f);
  EXPECT_STREQ(MapPopupMenuItemBgInfo::GetButtonBg(0), "button_icon_0");
  EXPECT_STREQ(MapPopupMenuItemBgInfo::GetButtonBg(1), "zjm013");
  EXPECT_THROW(MapPopupMenuItemBgInfo::GetTitleBg(4), std::out_of_range);
}

}  // namespace HotFix_Project
