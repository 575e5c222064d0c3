/*
 * Plays the main screen as its user would: the fixture sets a player's state and opens the panel,
 * then the tests tap parts, dispatch events or change the state, let frames pass and read back
 * labels, sprites, corners or open panels. Part paths are looked up in the panel that the shared
 * member panel names, so a test that moves between panels has to set it again first. In the
 * corners read here, y runs from -1 at the bottom to 1 at the top, and x as far to each side as
 * the window's width divided by its height.
 */
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/World.h"
#include "engine/video/VideoPlayer.h"
#include "features/chat/ChatGameData.h"
#include "features/main/PanelID.h"
#include "map/flow/MapDebugUtils.h"
#include "model/GameData.h"
#include "offline/guide/NewAccountModeUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/messages/chat.h"
#include "services/ads/AppLovinAds.h"
#include "services/ads/HouseVideos.h"
#include "tests/Content.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {
namespace {

// The closing slash lets a part's name be appended directly. One side of the + must be a
// std::string, since two C strings cannot be joined that way.
constexpr const char* info = "Widget/TopLeft/PlayerInfoContainer/";

class MainScreen : public FeatureScreen {
 protected:
  // The state comes before Open, so the panel finds the portrait when it appears. No name and no
  // city are given, which later tests rely on.
  MainScreen() {
    UpdateState(R"({"playerInfo": {"head": "head_img_3"}})");
    Open(PanelID::MainUIPanel);
  }
  std::string Info(const char* part) const { return Text(std::string(info) + part); }
};

TEST_F(MainScreen, BringsAllThatLiesOverTheMap) {
  for (int32_t id :
       {PanelID::ResourceBarPanel, PanelID::MainUI_BackCityPanel, PanelID::MainUI_PlayerInfoPanel})
    EXPECT_TRUE(IsOpen(id)) << id;
  // Only the main panel is closed by hand; the frames give the panels that came with it time to
  // follow or stay.
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  Frame(20);
  EXPECT_TRUE(IsOpen(PanelID::ResourceBarPanel)) << "other screens show what the player owns, too";
  EXPECT_FALSE(IsOpen(PanelID::MainUI_BackCityPanel));
}

TEST_F(MainScreen, GoesAndComesAtTheConsolesButton) {
  // The fixture has already opened the panel, so the first switch must hide it. Two full rounds
  // show that it can be hidden again after coming back.
  for (bool isShown : {false, true, false, true}) {
    MapDebugUtils::SwitchMainState();
    EXPECT_EQ(IsOpen(PanelID::MainUIPanel), isShown);
  }
}

TEST_F(MainScreen, LeadsFromThePortraitToThePlayersCardButNotTheTester) {
  // The panel is set on each call because the first tap opens another one.
  auto tapHead = [this] {
    panel = PanelID::MainUIPanel;
    Tap(std::string(info) + "Portrait/Head");
    Frame(60);
    return IsOpen(PanelID::PlayerDetail);
  };
  EXPECT_TRUE(tapHead());
  // The card has to be gone before the second tap, or IsOpen would still report the one from the
  // first.
  PanelUtils::ClosePanel(PanelID::PlayerDetail);
  Frame(60);
  for (int32_t taps = 0; taps < 5; taps++) VQD::NewAccountModeUtils::OptWorldMapBtn();
  EXPECT_FALSE(tapHead()) << "five taps there belong to what he does";
}

TEST_F(MainScreen, LeavesTheMapBelowThePlatesToTheFinger) {
  // A point slightly right of the start of the name, turned into pixels because picking and
  // tapping work on the screen. It is picked before a name is set, when nothing of the interface
  // may catch the finger there.
  const Engine::Vector3 place = Part(std::string(info) + "Name").Position() + Engine::Vector3(0.1f, 0, 0);
  const Engine::Vector2 pixel(UIUtil::UICamera()->WorldToScreen(place));
  EXPECT_FALSE(Engine::PickAt(pixel).isInterface);
  UpdateState(R"({"playerInfo": {"name": "Aldwin"}})");
  Frame();
  EXPECT_FALSE(Engine::PickAt(pixel + Engine::Vector2(100, 0)).isInterface) << "beside a short name, too";
  TapAt(pixel);
  Frame(60);
  EXPECT_TRUE(IsOpen(PanelID::PlayerDetail)) << "his name stands there";
}

TEST_F(MainScreen, TellsALongNameToItsEnd) {
  const std::string name = "北境王座之下永恒银辉守护";  // as long as one may be
  UpdateState(R"({"playerInfo": {"name": ")" + name + R"("}})");
  Frame(3);
  // ProcessedText is compared with the full name to prove that nothing was cut off; the right
  // edge, corner 2, must then still lie within 0.02 of that of the power plate.
  const auto& plate = *Part(std::string(info) + "Name").GetBelow<Engine::Label>();
  EXPECT_EQ(plate.ProcessedText(), name);
  const auto& above = *Part(std::string(info) + "Power").Get<Engine::UIRect>();
  EXPECT_NEAR(plate.WorldCorners()[2].x, above.WorldCorners()[2].x, 0.02) << "it ends where the plates do";
}

TEST_F(MainScreen, FollowsEnergyAndLands) {
  EXPECT_EQ(Part(std::string(info) + "Portrait/Head").Get<Engine::SpriteWidget>()->SpriteName(),
            "head_img_3");
  EXPECT_EQ(Info("Lands/Count"), "0") << "there is no city yet";
  GameFrame::DispatchEvent(ME_HonorPointChange{.honorPoint = 11});
  EXPECT_EQ(Info("Lands/Count"), "3");
  // Sums up one energy event as count, fill and, if the video button is active, a last word: 39 of
  // 40 gives "39/40 0.975 video". The button goes once energy reaches its maximum, and 0 of 0 must
  // give an empty bar rather than a division by zero.
  auto show = [this](int32_t energy, int32_t most) {
    GameFrame::DispatchEvent(
        ME_RefreshPhysicalStrength{.curPhysicalStrength = energy, .maxPhysicalStrength = most});
    auto* fill = Part(std::string(info) + "Energy/Fill").Get<Engine::SpriteWidget>();
    return Info("Energy/Count") + " " + Engine::ToText(fill->FillAmount()) +
           (Part("Widget/Right/Video").IsActive() ? " video" : "");
  };
  EXPECT_EQ(show(50, 100), "50/100 0.5 video");
  EXPECT_EQ(show(39, 40), "39/40 0.975 video");
  EXPECT_EQ(show(40, 40), "40/40 1");
  EXPECT_EQ(show(0, 0), "0/0 0");
  MapDebugUtils::enabelLocalMode = false;
  EXPECT_EQ(show(50, 100), "50/100 0.5") << "a server's world has no use for it";
  // There the player's state tells how strong he is.
  for (const auto& [soldiers, power] : {std::pair("20", "200"), {"7", "70"}}) {
    // Doubled braces are literal ones for Format, and {0} takes the soldiers. Both rounds write
    // the same record 101, so 7 replaces 20 and the power falls from 200 to 70 instead of adding
    // up.
    UpdateState(Engine::Format(
        R"({{"soldierModule": {{"soldierMap": {{"datas": {{"101": {{"soldierId": 101, "count": {0}}}}}}}}}}})",
        {soldiers}));
    EXPECT_EQ(Info("Power/Count"), power);
  }
}

TEST_F(MainScreen, RewardsAVideoThatWasWatchedToItsEndAndNoOther) {
  Engine::TheDevice().streamingFolder = CONTENT + "/streaming";
  VQD::SimulationDataCenter& center = VQD::SimulationDataCenter::Instance();
  center.SetPlayer(1, "42");
  center.LoginCallBack();
  // A reference, taken after the login, so the checks below read what the rewards have written
  // since.
  VQD::PlayerCacheData& save = center.playerGameData->playerCacheData;
  VQD::SaveUtils::SaveActionPoint(9);
  VQD::InstallHouseVideos();
  VQD::AppLovinAds::Instance().Init();
  // Searches the world anew on each call, so a null result tells that the film has closed.
  auto film = [] { return Engine::TheWorld().FindComponent<VQD::HouseVideo>(); };
  // Goes from the button through the question to a running film. ASSERT_TRUE leaves only this
  // lambda when it fails, and for that the lambda must return void.
  auto begin = [&] {
    panel = PanelID::MainUIPanel;
    Tap("Widget/Right/Video");
    ASSERT_TRUE(Until([] { return IsOpen(PanelID::AlertPanel); }));
    Frame(30);
    panel = PanelID::AlertPanel;
    Tap("Widget/Window/Buttons/Ok");
    ASSERT_TRUE(Until([&] { return film() && film()->film->IsPlaying(); }));
  };
  begin();
  film()->OnExecute();  // the back key
  ASSERT_TRUE(Until([&] { return !film(); }));
  EXPECT_EQ(save.energy, 9);
  // This film is left to run until it closes by itself. Two were begun, but the play count of 1
  // shows that the one broken off was not counted.
  begin();
  ASSERT_TRUE(Until([&] { return !film(); }));
  EXPECT_EQ(save.energy, 9 + Game::Meta::MetaDemo_Setting::Inst()->adAddEnergy);
  EXPECT_EQ(save.adPlayCount, 1);
}

TEST_F(MainScreen, IsWhollyBehindAFilmInAnUprightWindow) {
  Engine::TheDevice().streamingFolder = CONTENT + "/streaming";
  Engine::TheDevice().screenWidth = 420;
  Engine::TheDevice().screenHeight = 800;
  // The two prefabs keep their background at different depths, hence a path for each. Corner 0 is
  // the lower left and corner 2 the upper right, so together they must span the height from -1 to
  // 1.
  for (const auto& [film, ground] :
       {std::pair("HouseVideo", "Back"), {"OpenningMovie", "UIContainer/UIRoot/Back"}}) {
    Engine::Object* screen =
        ResourcesManager::LoadSceneObject(std::string("Res/Prefabs/Guide/") + film, true);
    UIManager::AddGuideChild(*screen, true);
    Frame(3);
    const Engine::Corners corners = screen->FindChild(ground)->Get<Engine::Widget>()->WorldCorners();
    EXPECT_LE(corners[0].y, -0.99f) << film;
    EXPECT_GE(corners[2].y, 0.99f) << film;
  }
}

TEST_F(MainScreen, StaysInItsCornersWhenTheWindowIsTurned) {
  Open(PanelID::NoticePanel);
  TheNoticeData().ShowNotice = true;
  Engine::Device& device = Engine::TheDevice();
  for (const auto& [width, height] : {std::pair(420, 800), {700, 800}, {1920, 1080}}) {
    device.screenWidth = width;
    device.screenHeight = height;
    Frame(3);
    // Leaves panel on the one it was last asked about, which is why it is set again before the
    // notice is looked up.
    auto corners = [this](int32_t of, const std::string& part) {
      panel = of;
      return Part(part).Get<Engine::UIRect>()->WorldCorners();
    };
    // Half the visible width in world units, as half the height is 1: 420 by 800 gives 0.525, 1920
    // by 1080 about 1.78.
    const float side = static_cast<float>(width) / static_cast<float>(height);
    const auto energy = corners(PanelID::MainUIPanel, "Widget/TopLeft/PlayerInfoContainer/Energy");
    const auto gold = corners(PanelID::ResourceBarPanel, "Widget/Gold/Frame");
    // The two do not overlap if gold begins right of the energy plate or above it; narrow windows
    // may need the second way.
    EXPECT_TRUE(gold[0].x > energy[2].x || gold[0].y > energy[2].y) << width;
    const auto portrait = corners(PanelID::MainUIPanel, std::string(info) + "Portrait");
    EXPECT_GT(portrait[0].y, 0.62f) << "the first lands to be taken lie below, " << width;
    EXPECT_GT(gold[0].x, -side) << width;
    panel = PanelID::NoticePanel;
    GameFrame::DispatchEvent(
        ME_ShowNotice{.content = "+1", .noticeType = NoticeTypeEnum::SIMPLE_NOTICE, .data = SlightNotice()});
    Frame(60);
    // Each window size dispatches a notice of its own, so the newest is taken from the back.
    const auto gain =
        Part("Widget/Notices").Children().back()->FindChild("Frame")->Get<Engine::UIRect>()->WorldCorners();
    EXPECT_GT(gain[0].x, energy[2].x) << width;
    EXPECT_TRUE(gold[0].x > gain[2].x || gold[0].y > gain[2].y) << width;
    EXPECT_NEAR(corners(PanelID::ResourceBarPanel, "Widget/Diamonds")[2].x, side, 0.1) << width;
    EXPECT_NEAR(corners(PanelID::MainUIPanel, "Foot/BottomLeft")[0].x, -side, 0.1) << width;
    EXPECT_NEAR(corners(PanelID::MainUIPanel, "Foot/BottomRight")[0].y, -1, 0.1) << width;
  }
}

TEST_F(MainScreen, ShowsTheBeginningOfWhatWasSaidLast) {
  // The limit depends on the kind of character: 22 Latin letters stay whole and 30 are cut to 22,
  // but of 15 Chinese characters only 12 remain. The dots come on top of that, and the sender's
  // name is kept.
  const std::string most(22, 'a');
  for (const auto& [said, shown] : {std::pair(most, most),
                                    {std::string(30, 'a'), most + "....."},
                                    {"一二三四五六七八九十一二三四五", "一二三四五六七八九十一二....."}}) {
    // The message must be stored before the event, which is given no text here, so the label has
    // to fetch it from the chat data.
    GameData::Instance().ChatData->InsertChatMessage(
        ChatRoomType::WORLD, std::make_shared<ChatContent>(ChatContent{.name = "Varga", .content = said}));
    GameFrame::DispatchEvent(ME_ChatNotify());
    EXPECT_EQ(Text("Foot/BottomLeft/Chat/Said/Text"), "Varga: " + shown);
  }
}

TEST_F(MainScreen, ItsButtonsLeadToOtherScreens) {
  std::vector<int32_t> asked;
  // Records the requests to open or close panels; comparing the whole list also proves that one
  // tap asks just once.
  Listen<ME_OpenCloseUI>([&](const ME_OpenCloseUI& event) { asked.push_back(event.panelId); });
  Tap("Foot/BottomLeft/Map");
  EXPECT_EQ(asked, std::vector<int32_t>{PanelID::WorldMapUIPanel});
}

}  // namespace
}  // namespace HotFix_Project
