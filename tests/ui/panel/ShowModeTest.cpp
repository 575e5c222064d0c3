/*
 * Checks what a panel's show modes do to the things around it: the shared background, the masks,
 * the map's camera and gestures, the back key and the timed hiding. The fixture puts a camera into
 * the scene and registers two panels, and a test gives them their modes before it opens them. What
 * follows is then seen from outside, by taps, the back key and the state of the camera. The last
 * test needs no panel and drives a window that follows an object directly.
 */
#include "PanelScreen.h"
#include "engine/input/Gestures.h"
#include "engine/input/TouchRouter.h"
#include "features/heroes/PanelID.h"
#include "tests/ui/panel/BareTemplate.h"
#include "ui/panel/BasePanelFollowWindow.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelPopupHandles.h"
#include "ui/panel/UICommonBgComponent.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using Mode = PanelPopupShowMode;
using Mail = StoryPanel<PanelID::MailPanel>;
using Skill = StoryPanel<PanelID::HeroSkillPop>;

class ShowModes : public PanelScreen {
 protected:
  ShowModes() {
    Object& eye = Object::Create("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
  }
  // Camera and object must both be on, so the map counts as hidden whichever of the two was
  // switched off.
  static bool SeesMap() {
    Camera* camera = UIManager::GetInst()->MainCamera();
    return camera->IsEnabled() && camera->object.IsActive();
  }
  // Null while no window uses a background, which is how the tests see that it has gone.
  static UICommonBgComponent* Background() { return TheWorld().FindComponent<UICommonBgComponent>(); }

  // Members are bound in the order written, so this one must stay above the two that are taken
  // from it. All three are ready before the constructor's body makes the camera.
  UIProcessor<Mail, Skill>& screens = Add<UIProcessor<Mail, Skill>>();
  Mail& mail = screens.Get<Mail>();
  Skill& skill = screens.Get<Skill>();
};

TEST_F(ShowModes, TheBackgroundServesTheTopmostWindow) {
  mail.modes = {{Mode::ADD_COMMON_BG, CommonBgInfo{.Title = "Mail"}}};
  skill.modes = {{Mode::ADD_COMMON_BG, CommonBgInfo{.BgPath = ""}}};
  PanelUtils::OpenPanel(PanelID::MailPanel);
  Frame(4);
  ASSERT_TRUE(Background());
  auto expect = [&](int32_t depth, bool hasTitle, bool hasPicture) {
    UICommonBgComponent& background = *Background();
    EXPECT_EQ(background.object.Get<DrawPanel>()->Depth(), depth);
    EXPECT_EQ(background.titleArea->IsActive(), hasTitle);
    EXPECT_EQ(background.texture->object.IsActive(), hasPicture);
  };
  // Mail has the background at 10004. The skill window then draws it up to 10014 with its own
  // settings, and closing that window must give mail its depth, title and picture back.
  expect(10004, true, true);
  EXPECT_EQ(Background()->title->Text(), "Mail");
  EXPECT_FALSE(SeesMap());
  EXPECT_FALSE(Gestures().IsEnabled());

  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  Frame(2);
  expect(10014, false, false);
  // The map shows again although mail is still open below: the topmost window alone decides.
  EXPECT_TRUE(SeesMap());
  PanelUtils::ClosePanel(PanelID::HeroSkillPop);
  Frame(2);
  expect(10004, true, true);
  EXPECT_FALSE(SeesMap());

  // A tap on it leads back.
  Tap(besideWindows);
  Frame(2);
  EXPECT_FALSE(mail.IsOpen());
  EXPECT_FALSE(Background());
  EXPECT_TRUE(SeesMap());
  EXPECT_TRUE(Gestures().IsEnabled());
}

TEST_F(ShowModes, WhoTapsTwiceOpensAScreenWithABackgroundAllTheSame) {
  mail.modes = {{Mode::ADD_COMMON_BG, {}}, {Mode::ANIMATED, {}}};
  TheTouchRouter();  // as in the game, where there is always something to touch
  // The first tap of a pair. It opens nothing by itself; the call below stands in for the button
  // that it would have hit.
  Tap(besideWindows);
  PanelUtils::OpenPanel(PanelID::MailPanel);
  Frame(4);
  ASSERT_TRUE(Background());
  finger = {};  // and taps at once
  Tap(besideWindows);
  // The second tap lands on a background that has only just come and must not close the screen.
  // The same tap 60 frames later does.
  Frame(60);
  EXPECT_TRUE(mail.IsOpen());
  Tap(besideWindows);
  Frame(60);
  EXPECT_FALSE(mail.IsOpen());
}

TEST_F(ShowModes, AMaskKeepsTouchesOutAndLeadsBackOnce) {
  skill.modes = {{Mode::ADD_MASK, {}}, {Mode::ADD_BLACK_MASK, false}};
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  Frame(3);
  const auto& inside = skill.PanelObject()->Children();
  // The index among the children; the one with the higher index lies above and gets a tap first.
  auto place = [&](const char* name) {
    return std::ranges::find(inside, name, &Object::name) - inside.begin();
  };
  EXPECT_LT(place("PopupMaskAction"), place("PopupBlackMaskAction"));
  Tap(besideWindows);
  EXPECT_TRUE(skill.IsOpen()) << "the dark one lies above and ignores taps";
  PanelUtils::ClosePanel(PanelID::HeroSkillPop);
  Frame(2);

  skill.modes = {{Mode::ADD_MASK, {}}, {Mode::HIDE_CAMERA, {}}};
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  Frame(3);
  EXPECT_FALSE(SeesMap());
  // The middle of the screen, which the window covers, so the mask behind it must not take this
  // tap.
  Tap({0, 0});
  EXPECT_TRUE(skill.IsOpen()) << "that was on the window";
  Tap(besideWindows);
  EXPECT_FALSE(skill.IsOpen());
  EXPECT_TRUE(SeesMap());
}

TEST_F(ShowModes, TheBackKeyDoesWhatATapBesideTheWindowWould) {
  mail.modes = {{Mode::ADD_BLACK_MASK, {}}};
  struct Case {
    PanelShowModes front;
    bool isFrontOpen, isMailOpen;
  };
  // A mask or a background in front gives the key to the front panel alone. A black mask with
  // false swallows it, and both stay open. Without any mode the front panel is passed over, and
  // mail below it closes.
  for (const Case& one :
       {Case{{{Mode::ADD_MASK, {}}}, false, true}, Case{{{Mode::ADD_COMMON_BG, {}}}, false, true},
        Case{{{Mode::ADD_BLACK_MASK, false}}, true, true}, Case{{}, true, false}}) {
    skill.modes = one.front;
    PanelUtils::OpenPanel(mail.id);
    Frame(3);
    PanelUtils::OpenPanel(skill.id);
    Frame(3);
    if (Object* button = skill.PanelObject()->Get<UIObject>()->GetSingleData("returnBtn"))
      button->SetActive(false);  // it would be asked first
    EXPECT_TRUE(PanelManager::Instance().AnswerBackKey());
    Frame(3);
    EXPECT_EQ(skill.IsOpen(), one.isFrontOpen);
    EXPECT_EQ(mail.IsOpen(), one.isMailOpen);
    PanelUtils::ClosePanel(skill.id);
    PanelUtils::ClosePanel(mail.id);
    Frame(3);
    // With nothing open to close, the answer is false: nobody has taken the key.
    EXPECT_FALSE(PanelManager::Instance().AnswerBackKey());
  }
}

TEST_F(ShowModes, TheBackKeyIsForTheScreenThatCameLast) {
  using Question = StoryPanel<PanelID::ConfirmPanel>;
  Question& question = Add<UIProcessor<Question>>().Get<Question>();
  question.modes = mail.modes = {{Mode::ADD_BLACK_MASK, {}}};
  PanelUtils::OpenPanel(question.id);
  Frame(3);
  PanelUtils::ClosePanel(question.id);  // which only hides it
  PanelUtils::OpenPanel(mail.id);
  Frame(3);
  // The question's window is older than mail's but was opened last, and the time of opening is
  // what counts.
  PanelUtils::OpenPanel(question.id);
  Frame(3);
  EXPECT_TRUE(PanelManager::Instance().AnswerBackKey());
  Frame(3);
  // Visibility is asked, as closing only hides this panel.
  EXPECT_FALSE(question.isVisiable);
  EXPECT_TRUE(mail.IsOpen());
}

TEST_F(ShowModes, AWindowThatHidItselfCanBeOpenedAgain) {
  skill.modes = {{Mode::AUTO_HIDE, 1.0f}};
  // The second round opens the window without a ClosePanel in between, so its own hiding must have
  // left it ready to open. In sight at 0.9 seconds and gone at 1.1, it keeps to its one second.
  for (int time = 0; time < 2; time++) {
    PanelUtils::OpenPanel(PanelID::HeroSkillPop);
    Pass(0.9);
    EXPECT_TRUE(skill.PanelObject()->IsActive());
    Pass(0.2);
    EXPECT_FALSE(skill.PanelObject()->IsActive());
  }
  // Closed and opened in between, its time begins anew.
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  Pass(0.5);
  PanelUtils::ClosePanel(PanelID::HeroSkillPop);
  Pass(0.1);
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  // 1.5 seconds have gone by since the first opening, but only 0.9 since the second. A clock still
  // running from the first would have hidden the window by now.
  Pass(0.9);
  EXPECT_TRUE(skill.PanelObject()->IsActive());
}

TEST_F(ShowModes, AJumpOnTheMapLeavesItInSight) {
  using Heroes = StoryPanel<PanelID::HeroListPanel>;  // covers the map
  Heroes& heroes = Add<UIProcessor<Heroes>>().Get<Heroes>();
  for (int time = 0; time < 2; time++) {
    PanelUtils::OpenPanel(heroes.id);
    Frame(4);
    EXPECT_FALSE(SeesMap());
    PanelUtils::RemoveAllPopupPanel(true);
    // No frame passes before this check, so the camera must be back when the call returns. The
    // second round shows that the panel can hide the map again afterwards.
    EXPECT_TRUE(SeesMap());
  }
}

struct CityBarParts {
  Ref<Label> text;
};

// Over a city on the map.
struct CityBar : WindowOf<CityBarParts, BasePanelFollowWindow> {
  // The cast throws std::bad_any_cast for anything but a std::string, so a caller must not hand
  // over a bare literal.
  void UpdateShowInfo(const std::any& data) override { text->SetText(std::any_cast<std::string>(data)); }
};

TEST_F(ShowModes, AWindowStaysOverAThingOnTheMap) {
  Object& city = Object::Create("City");
  city.SetPosition({0, 0, 10});
  const Template& drawn = MakeBareTemplate("CityBar", CityBar::bindings);
  CityBar bar;
  // Comes first, because SetData below writes to a label that must be bound by then.
  bar.InitShow(&drawn.Instantiate());
  bar.SetFollow(&city, &UIManager::GetInst()->sceneLayer->object);
  bar.SetData(std::string("Aldwin"));
  Frame();
  EXPECT_EQ(bar.text->Text(), "Aldwin");
  EXPECT_TRUE(bar.text->IsLive());
  EXPECT_EQ(bar.go->LocalPosition(), Vector3(0));
  // Straight ahead, the city left the bar at zero. One unit to the side at a distance of 10 must
  // carry it more than 50 units along the layer.
  city.SetPosition({1, 0, 10});
  Frame();
  EXPECT_GT(bar.go->LocalPosition().x, 50);
}

}  // namespace HotFix_Project
