/*
 * Checks which sounds a tap on a button gives. The fixture prepares the sounds and one touchable
 * button in the middle. Each test hangs a handler on the button, taps it through HearTap and
 * compares the names that the log yields, in their order.
 */
#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/resources/AudioManager.h"
#include "engine/base/Log.h"
#include "tests/Screen.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

// There is no content: each sound that would be heard is complained of by its name.
class SoundsTest : public TestScreen {
 protected:
  // `face` already exists here: members with initialisers are made before the constructor's body
  // runs.
  SoundsTest() {
    ::Frame::Entrance::CreateEntrance();
    GameSounds::Init();
    face.SetSize(100, 60);
    MakeTouchable(face);
    Frame(2);
  }
  std::vector<std::string> HearTap() {
    // Capturing begins just before the tap, so complaints from earlier steps are not counted.
    LogCapture log;
    Tap(Vector2(0));
    std::vector<std::string> heard;
    constexpr std::string_view complaint = " load audio clip fail ";
    for (const LogCapture::Line& line : log.lines)
      if (size_t found = line.text.find(complaint); found != line.text.npos)
        heard.push_back(line.text.substr(found + complaint.size()));
    return heard;
  }
  using Sounds = std::vector<std::string>;

  Widget& face = Add<Widget>("Button");
};

TEST_F(SoundsTest, ATouchHasOneAnswer) {
  EXPECT_EQ(HearTap(), Sounds()) << "nobody waits for it";
  // A handler that asks for nothing still gets the plain tap. A refusal outlasts the answer given
  // after it in the same touch.
  const struct {
    const char* name;
    std::function<void()> does;
    const char* answer;
  } touches[] = {
      {"plain", [] {}, AudioConst::TAP},
      {"chooses", [] { GameSounds::Answer(AudioConst::TAB); }, AudioConst::TAB},
      {"refused", [] { NoticeUtils::ShowErrorNotice("no"); }, AudioConst::REFUSED},
      {"refused, and closes",
       [] {
         NoticeUtils::ShowErrorNotice("no");
         GameSounds::Answer(AudioConst::CLOSE_PANEL);
       },
       AudioConst::REFUSED},
  };
  for (const auto& touch : touches) {
    // `touch` is captured by reference and names an element of `touches`, which outlives the taps.
    TouchEvents::Of(face.object).Click.Set([&](Object&) { touch.does(); });
    EXPECT_EQ(HearTap(), Sounds{touch.answer}) << touch.name;
  }
  TouchEvents::Of(face.object).Click.Set([](Object&) { GameSounds::Answer(AudioConst::TAB); });
  // The path set on the button wins over the handler's answer.
  face.object.Add<UITextImageScaleComponent>().clickSoundPath = "own";
  EXPECT_EQ(HearTap(), Sounds{"own"});
}

TEST_F(SoundsTest, ASwitchSilencesThemAll) {
  TouchEvents::Of(face.object).Click.Set([](Object&) { GameSounds::Play("something else"); });
  // What a handler plays by itself is no answer to the touch, so a second sound comes with it.
  EXPECT_EQ(HearTap().size(), 2u);
  GameSounds::TurnOn(false);
  EXPECT_EQ(HearTap(), Sounds());
  ::Frame::AudioManager next;  // of the next start
  // A manager made afterwards finds the switch off, so the choice outlives the one that was
  // running.
  next.Init();
  EXPECT_FALSE(next.EnableSound());
}

}  // namespace HotFix_Project
