#include "Code/Framework/core/Entrance.h"
#include "map/draw/MapNight.h"
#include "map/flow/MapMusic.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

// There is no content: each piece that would be played is complained of by its name.
class Music : public MapScene {
 protected:
  Music() { ::Frame::Entrance::CreateEntrance(); }
  // What is to be heard after so many seconds.
  static std::string After(double seconds) {
    Engine::LogCapture log;
    Engine::Loop().RunUntil([] { return false; }, seconds, 0.25);
    if (log.lines.empty()) return "";
    const std::string& last = log.lines.back().text;
    return last.substr(last.rfind('/') + 1);
  }
};

TEST_F(Music, FollowsTheHourAndTheSwords) {
  MapDebugUtils::enabelLocalMode = true;
  MapMusic::Begin();
  EXPECT_EQ(After(3), "island_bgm01.ogg");
  EXPECT_EQ(After(290), "world_bgm01.ogg") << "nobody hears the same for the whole day";
  EXPECT_EQ(After(280), "island_bgm01.ogg");
  MapNight::Set(1);
  EXPECT_EQ(After(3), "island_night.ogg");
  MapMusic::HearBlows(4);
  EXPECT_EQ(After(3), "island_night.ogg") << "one soldier is no battle";
  MapMusic::HearBlows(20);
  EXPECT_EQ(After(20), "island_battle.ogg");
  EXPECT_EQ(After(30), "island_night.ogg");
  MapNight::Set(0);
  MapDebugUtils::enabelLocalMode = false;
  MapMusic::Begin();
  EXPECT_EQ(After(3), "world_bgm01.ogg");
}

}  // namespace HotFix_Project
