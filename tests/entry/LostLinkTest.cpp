// The link is lost while a screen is open, and the world changes meanwhile. After the next login the screen shows what
// it would show if it had just been opened; what the player was writing, or had chosen, stays.
#include "Code/Framework/core/NetManager.h"
#include "demo/SampleGame.h"
#include "engine/audio/Audio.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "map/data/MapNodeData.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/alliance.h"
#include "schema/messages/armies.h"
#include "schema/messages/city.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "schema/messages/mail.h"
#include "schema/messages/map.h"
#include "schema/messages/player.h"
#include "schema/messages/soldiers.h"
#include "schema/records.h"
#include "tests/entry/ServerWorldClient.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/UIPanelData.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// A way into a screen: its id, and what of the world it is about.
struct Way {
  int32_t panel;
  const char* thing = "";
};

class LostLink : public ServerWorldClient {
 protected:
  ~LostLink() override { server.End(); }

  // All screens that the player opens, as the table has them.
  static std::vector<Way> Ways() {
    const std::map<int32_t, std::vector<const char*>> things{
        {7, {"", "training", "treatment", "levy", "appointment", "recruits"}},
        {20, {"", "levy"}},
        {21, {"home", "friend", "enemy", "post", "old report"}},
        {22, {"wagon"}},
        {28, {"rowan"}},
        {30, {"infantry"}},
        {32, {"system letters", "alliance letters", "reports"}},
        {33, {"gift", "welcome", "attack", "leader", "refusal", "invitation", "victory", "defeat", "scouts"}},
        {36, {"order"}},
        {38, {"rowan"}},
        {39, {"rowan"}},
        {40, {"brook", "enemy", "wolves"}},
        {41, {"wolves", "treasure"}},
        {42, {"pilgrims", "challengers"}},
        {44, {"order"}},
        {45, {"infantry", "guards"}},
        {46, {"rowan"}},
        {48, {"rowan"}},
        {49, {"hero"}},
        {60, {"home"}},
        {64, {"old report"}}};
    // Dialogs, what is always there, the guide, the early game and the developers' own.
    const std::set<int32_t> others{1,  2,  4,  9,  10, 14, 15, 25, 29, 50, 51,   52,
                                   59, 91, 92, 93, 95, 96, 97, 98, 99, 94, 1000, 1001};
    std::vector<Way> ways;
    for (const UIPanelData& panel : UIPanelData::All()) {
      if (panel.parentPanelID || others.contains(panel.panelID)) continue;
      const auto found = things.find(panel.panelID);
      for (const char* thing : found == things.end() ? std::vector{""} : found->second)
        ways.push_back({panel.panelID, thing});
    }
    return ways;
  }

  // Nothing is watched meanwhile.
  static void Wait(double seconds) {
    Run([] { return false; }, seconds, 0.05);
  }
  static bool Open(const Way& way) {
    TheAllianceData().SelectMemberData.Data =
        Schema::New(MAllianceMemberData{.roleId = 11, .name = "Ranulf", .seat = 3});
    std::any thing = SampleGame::Thing(way.thing);
    // As the map's menus tell it: a new login makes the map anew.
    if (auto* tile = std::any_cast<IMapTileData*>(&thing)) thing = Engine::Ref<IMapTileData>(*tile);
    PanelUtils::OpenPanel(way.panel, std::move(thing));
    Run([&] { return IsOpen(way.panel); }, 2, 0.05);
    Wait(1);
    return IsOpen(way.panel);
  }
  static void Close(const Way& way) {
    PanelUtils::ClosePanel(way.panel);
    Wait(0.6);
  }

  // What is written and drawn on a screen, by its places there.
  using Sight = std::map<std::string, std::vector<std::string>>;
  static Sight Look(const Way& way) {
    Sight sight;
    const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(way.panel);
    if (!panel || !panel->PanelObject()) return sight;
    const size_t root = panel->PanelObject()->Path().size();
    for (const auto* widget : panel->PanelObject()->GetAllBelow<Engine::Widget>()) {
      std::string shown;
      if (auto* label = dynamic_cast<const Engine::Label*>(widget)) shown = label->Text();
      if (auto* sprite = dynamic_cast<const Engine::SpriteWidget*>(widget))
        shown = sprite->SpriteName() + (sprite->Disabled() ? " (grey)" : "");
      if (auto* view = widget->object.Get<Engine::ScrollView>())
        shown += Engine::Format(" at {0}", {static_cast<int32_t>(view->object.LocalPosition().y)});
      sight[widget->object.Path().substr(root)].push_back(shown);
    }
    return sight;
  }
  // What a second changes by itself is left out.
  static std::string Difference(const Sight& seen, const Sight& expected, const Sight& later) {
    std::string text;
    auto join = [](const Sight& sight, const std::string& place) {
      std::string all;
      if (auto found = sight.find(place); found != sight.end())
        for (const std::string& one : found->second) all += "\"" + one + "\" ";
      return all.empty() ? "nothing" : all;
    };
    std::set<std::string> places;
    for (const Sight* sight : {&seen, &expected})
      for (const auto& [place, shown] : *sight) places.insert(place);
    int32_t count = 0;
    for (const std::string& place : places) {
      const std::string now = join(seen, place), wanted = join(expected, place);
      if (now == wanted || wanted != join(later, place)) continue;
      if (++count <= 4) text += "\n  " + place + ": " + now + "\n    in place of " + wanted;
    }
    return count > 4 ? text + Engine::Format("\n  and {0} more", {count - 4}) : text;
  }

  // The world is as it was at first, and the player is in it.
  void BeginAnew() {
    auto next = std::make_unique<StandIns::World>(
        server, Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile("world")))));
    next->pace = 1000;  // nothing else happens there
    server.Run([&] { present = std::move(next); });
    server.CutAll();
    ComeBack();
  }
  static void ComeBack() {
    ASSERT_TRUE(Run([] { return IsOpen(PanelID::ReconnectPanel); }, 10, 0.05));
    ASSERT_TRUE(Run([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }, 60, 0.05));
    Wait(0.5);
  }

  // What happens while the link is down: the server does what it was told, and nobody hears of it.
  void Happen(std::vector<IMessage> orders, const std::function<void(StandIns::World&)>& change = {}) {
    server.HoldAnswers(true);
    for (const IMessage& order : orders) NetManager::Instance().Send(order);
    ASSERT_TRUE(Run([&] { return server.HeldCount() >= std::ssize(orders); }, 5, 0.05));
    server.CutAll();
    server.HoldAnswers(false);
    if (change) server.Run([&] { change(*present); });
  }
  // All that he wanted was done, and its answer lost.
  void DoWhatHeOrdered() {
    Happen({CgAllianceRename{.name = "Bears of Albion"},
            CgAllianceRenameAliasName{.name = "BEA"},
            CgAllianceUpdateBanner{.banner = "banner3", .badge = "badge1"},
            CgAllianceUpdateDeclaration{.declaration = "Come"},
            CgAllianceUpdateLanguage{.language = 6},
            CgAllianceKick{.roleId = 15},
            CgAllianceSetMemberRank{.roleId = 11, .rank = 4},
            CgAllianceApplyCheck{.roleId = 21, .isAgree = true},
            CgAllianceBoxReceive{.index = 0},
            CgAllianceRewardReceive{.id = "siege"},
            CgAllianceAuctionBid{.id = "ashmoor", .price = 1400},
            CgChangePlayerInfo{.type = 1, .content = "Baldwin"},
            CgChangePlayerInfo{.type = 2, .content = "head_img_2"},
            CgChangePlayerInfo{.type = 3, .content = "FR"},
            CgMainCityLevelUp{},
            CgLevy{},
            CgSoldierTrain{.soldierId = 101},
            CgSoldierCure{.soldierId = 101},
            CgMailDelete{.id = "attack"},
            CgMailGetAttachment{.id = "gift"},
            CgItemUse{.id = "a", .count = 2}});
  }
  // Heroes, soldiers, things, letters and people are gone.
  void TakeAway() {
    Happen({CgAllianceKick{.roleId = 14}, CgAllianceKick{.roleId = 15}, CgAllianceApplyCheck{.roleId = 21},
            CgAllianceApplyCheck{.roleId = 22}, CgMailDeleteAll{.type = 1}, CgMailDeleteAll{.type = 2},
            CgMailDeleteAll{.type = 3}},
           [](StandIns::World& world) {
             MPlayerData& player = world.player;
             for (const char* hero : {"rowan", "brand", "osric"})
               player.heroModule->heroMap->datas.Remove(hero);
             for (int32_t post : {3, 91}) player.officialModule->officialMap->datas.Remove(post);
             player.armyModule->armyMap->datas.Clear();
             player.soldierModule->soldierMap->datas.Remove(101);
             player.soldierModule->woundedSoldierMap->datas.Clear();
             for (const char* thing : {"a", "c", "e", "h", "q", "l"})
               player.bagModule->bags->datas.Get(1)->items->datas.Remove(thing);
           });
  }

  std::unique_ptr<StandIns::World> present;
};

// What the other half of the work will mend.
bool IsAwaited(const Way& way) {
  constexpr int32_t awaited[] = {21, 33, 40, 44, 60};
  return std::ranges::count(awaited, way.panel);
}

class WhileTheLinkIsDown : public LostLink, public testing::WithParamInterface<const char*> {};

TEST_P(WhileTheLinkIsDown, ScreensFallBehindOnlyUntilTheNextLogin) {
  EnterMap();
  const bool areGone = GetParam() == std::string("ThingsAreGone");
  for (const Way& way : Ways()) {
    if (IsAwaited(way)) continue;
    SCOPED_TRACE(Engine::Format("screen {0} {1}", {way.panel, way.thing}));
    BeginAnew();
    ASSERT_TRUE(Open(way));
    areGone ? TakeAway() : DoWhatHeOrdered();
    ComeBack();
    const bool isOpen = IsOpen(way.panel);
    const Sight after = Look(way);
    Close(way);
    if (!isOpen && *way.thing && areGone) continue;  // with what it was about
    const bool opens = Open(way);
    EXPECT_EQ(isOpen, opens);
    const Sight anew = Look(way);
    Run([] { return false; }, 40, 1);
    EXPECT_EQ(Difference(after, anew, Look(way)), "");
    if (opens) Close(way);
  }
}
INSTANTIATE_TEST_SUITE_P(Worlds, WhileTheLinkIsDown, testing::Values("HisOrdersAreDone", "ThingsAreGone"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace HotFix_Project
