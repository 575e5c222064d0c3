// The link is lost while a screen is open. After the next login the screen shows what it would show if it had just been
// opened, also what has changed meanwhile; what the player was writing, or had chosen, stays.
#include "Code/Framework/core/NetManager.h"
#include "demo/SampleGame.h"
#include "engine/audio/Audio.h"
#include "engine/kit/Controls.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/World.h"
#include "features/alliance/AllianceGameData.h"
#include "features/officials/OfficialViewUtils.h"
#include "map/data/MapNodeData.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/messages/alliance.h"
#include "schema/messages/city.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "schema/messages/mail.h"
#include "schema/messages/player.h"
#include "schema/messages/soldiers.h"
#include "schema/records.h"
#include "tests/entry/ServerWorldClient.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/UIPanelData.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using Game::Net::NetworkManager;

class LostLink : public ServerWorldClient {
 protected:
  LostLink() { world.pace = eternity; }
  ~LostLink() override { server.End(); }

  // A screen, and what of the world it is about: ./run --page panel/21/home shows it.
  struct Way {
    int32_t panel;
    const char* thing;
  };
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
    // The login and the dialogs, what lies over the map, the guide, the early game and the developers' own.
    const std::set<int32_t> others{1,  2,  4,  9,  10, 14, 15, 25, 29, 50,   51,
                                   52, 59, 91, 92, 93, 95, 96, 97, 98, 1000, 1001};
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
  static void Wait(double seconds, double frameLength = 0.1) {
    Run([] { return false; }, seconds, frameLength);
  }
  static bool Open(const Way& way) {
    TheAllianceData().SelectMemberData.Data =
        Schema::New(MAllianceMemberData{.roleId = 11, .name = "Ranulf", .seat = 3});
    std::any thing = SampleGame::Thing(way.thing);
    // As the map's menus tell it: a login makes all tiles anew.
    if (auto* tile = std::any_cast<IMapTileData*>(&thing)) thing = Engine::Ref<IMapTileData>(*tile);
    PanelUtils::OpenPanel(way.panel, std::move(thing));
    Wait(1.5);
    return IsOpen(way.panel);
  }
  // With what it has opened.
  static void CloseAll() {
    const std::set<int32_t> stay{3, 4, 9, 10};  // they belong to the map
    for (const UIPanelData& panel : UIPanelData::All())
      if (IsOpen(panel.panelID) && !panel.parentPanelID && !stay.contains(panel.panelID))
        PanelUtils::ClosePanel(panel.panelID);
    Wait(0.6);
  }

  // The world is as it was at first, and the player is in it.
  void BeginAnew() {
    auto next = std::make_unique<StandIns::World>(
        server, Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile("world")))));
    next->pace = eternity;
    server.Run([&] { present = std::move(next); });
    server.CutAll();
    ComeBack();
  }
  static void ComeBack(const std::function<void()>& watch = [] {}) {
    auto comes = [&](const std::function<bool()>& condition) {
      return Run([&] { return watch(), condition(); }, 60, 0.1);
    };
    ASSERT_TRUE(comes([] { return IsOpen(PanelID::ReconnectPanel); }));
    ASSERT_TRUE(comes([] { return !IsOpen(PanelID::ReconnectPanel) && IsIn<SceneMapState>(); }));
    Run([&] { return watch(), false; }, 0.5, 0.1);
  }

  // What is written and drawn on a screen, by its places there.
  using Sight = std::map<std::string, std::string>;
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
      if (const auto* view = widget->object.Get<Engine::ScrollView>()) {
        const Engine::Vector3 place = view->object.LocalPosition();
        shown = Engine::Format("at {0}, {1}", {std::lround(place.x), std::lround(place.y)});
      }
      if (shown.ends_with(" ago")) shown = "ago";
      sight[widget->object.Path().substr(root)] += "\"" + shown + "\" ";
    }
    return sight;
  }
  // But for what changes by itself, as a later look shows.
  static std::string Difference(const Sight& seen, const Sight& expected, const Sight& later) {
    auto at = [](const Sight& sight, const std::string& place) {
      const auto found = sight.find(place);
      return found == sight.end() ? "nothing" : found->second;
    };
    std::set<std::string> places;
    for (const Sight* sight : {&seen, &expected})
      for (const auto& [place, shown] : *sight) places.insert(place);
    std::string text;
    for (const std::string& place : places)
      if (const std::string wanted = at(expected, place);
          at(seen, place) != wanted && wanted == at(later, place))
        text += "\n  " + place + ": " + at(seen, place) + "\n    in place of " + wanted;
    constexpr size_t enough = 800;
    return text.substr(0, enough);
  }

  // Each screen is open while `change` happens, and compared with itself opened anew. One about a thing that may be gone
  // by then may close.
  void CompareAll(const std::function<void()>& change, bool mayClose) {
    EnterMap();
    for (const Way& way : Ways()) {
      SCOPED_TRACE(Engine::Format("screen {0} {1}", {way.panel, way.thing}));
      BeginAnew();
      ASSERT_TRUE(Open(way));
      change();
      ComeBack();
      Wait(20, 1);  // the levy's chest is quite empty for a moment only
      const bool isOpen = IsOpen(way.panel);
      const Sight seen = Look(way);
      CloseAll();
      if (!isOpen && *way.thing && mayClose) continue;
      EXPECT_EQ(isOpen, Open(way));
      const Sight anew = Look(way);
      Wait(aMinute, 1);
      EXPECT_EQ(Difference(seen, anew, Look(way)), "");
      CloseAll();
    }
  }
  // The server does what it is told, and nobody hears of it any more.
  void OrderInVain(const std::vector<IMessage>& orders) {
    server.HoldAnswers(true);
    for (const IMessage& order : orders) NetManager::Instance().Send(order);
    ASSERT_TRUE(Run([&] { return server.HeldCount() >= std::ssize(orders); }, 5));
    server.CutAll();
    server.HoldAnswers(false);
  }

  // The link ends with what he orders by this button, or with the answer to it, for which he may have waited in vain; then
  // he is logged in again.
  using Fate = StandIns::GameServer::Release;
  void LoseWith(int32_t screen, const char* button, Fate fate, double silence = 0) {
    server.HoldAnswers(true);
    TouchAll({&Part(screen, button)});
    ASSERT_TRUE(Run([&] { return server.HeldCount() > 0; }, 5));
    Wait(silence);
    server.CutAll();
    server.HoldAnswers(false, fate);
    ASSERT_TRUE(Run([] { return IsOpen(PanelID::ReconnectPanel); }));
    ASSERT_TRUE(Run([] { return !IsOpen(PanelID::ReconnectPanel); }));
  }

  // He chooses something wherever he can, opens what is folded, reads further down, and writes.
  static void BeBusy(const Way& way) {
    const Engine::Object& screen = *PanelManager::Instance().GetShowPanel(way.panel)->PanelObject();
    std::vector<Engine::Ref<Engine::Object>> parts;
    for (const auto* tabs : screen.GetAllBelow<UIToggleGroup>())
      if (tabs->IsActive && tabs->options.size() > 1) parts.emplace_back(&tabs->options[1]->object);
    const std::set<std::string> folds{"Head", "R1"};  // or switches
    for (const auto* touches : screen.GetAllBelow<Engine::TouchEvents>())
      if (folds.contains(touches->object.name) && !touches->Click.Empty())
        parts.emplace_back(&touches->object);
    TouchAll(parts);
    if (!IsOpen(way.panel)) return;
    parts.clear();
    for (const auto* list : screen.GetAllBelow<UIBaseListComponent>())
      if (const size_t count = list->DataList() ? list->DataList()->size() : 0; count > 1)
        parts.emplace_back(list->ItemList()[count / 2]->Obj());
    TouchAll(parts);
    if (!IsOpen(way.panel)) return;
    for (auto* slider : screen.GetAllBelow<Engine::Slider>()) slider->SetValue(0.7f);
    for (auto* field : screen.GetAllBelow<Engine::InputField>())
      if (field->IsLive() && !field->object.GetAbove<UIIntInputComponent>()) field->SetValue("What I");
    Wait(0.2);
    for (auto* view : screen.GetAllBelow<Engine::ScrollView>()) {
      view->InvalidateBounds();
      if (!view->ShouldMove()) continue;
      view->MoveRelative(view->CanMoveVertically() ? Engine::Vector3(0, 150, 0)
                                                   : Engine::Vector3(-150, 0, 0));
      view->KeepInView();
    }
    Wait(0.5);
  }
  static void TouchAll(const std::vector<Engine::Ref<Engine::Object>>& parts) {
    for (const auto& part : parts) {
      if (part && part->IsActiveInScene()) Engine::TouchEvents::Of(*part).Click(*part);
      Wait(0.3);
    }
  }

  static constexpr double aMinute = 61;    // after it, each time that runs out reads otherwise
  static constexpr double eternity = 1e6;  // until something happens in the world by itself
  std::unique_ptr<StandIns::World> present;
};

TEST_F(LostLink, LeavesScreensThatShowWhatWasDone) {
  CompareAll(
      [this] {
        OrderInVain({CgAllianceRename{.name = "Bears of Albion"},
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
      },
      false);
}

TEST_F(LostLink, LeavesScreensThatShowWhatIsLeft) {
  CompareAll(
      [this] {
        OrderInVain({CgAllianceKick{.roleId = 14}, CgAllianceKick{.roleId = 15},
                     CgAllianceApplyCheck{.roleId = 21}, CgAllianceApplyCheck{.roleId = 22},
                     CgMailDeleteAll{.type = 1}, CgMailDeleteAll{.type = 2}, CgMailDeleteAll{.type = 3}});
        server.Run([this] {
          MPlayerData& player = present->player;
          for (const char* hero : {"rowan", "brand", "osric"}) player.heroModule->heroMap->datas.Remove(hero);
          for (int32_t post : {3, 91}) player.officialModule->officialMap->datas.Remove(post);
          for (const char* thing : {"a", "c", "e", "h", "q", "l"})
            player.bagModule->bags->datas.Get(1)->items->datas.Remove(thing);
          player.soldierModule->soldierMap->datas.Remove(101);
          player.soldierModule->woundedSoldierMap->datas.Clear();
          player.armyModule->armyMap->datas.Clear();
        });
      },
      true);
}

// The map comes two seconds after the login, and who believes that nothing was done pays again meanwhile.
TEST_F(LostLink, ShowsWhatWasPaidBeforeTheMapIsThere) {
  EnterMap();
  const std::pair<Way, IMessage> orders[] = {
      {{45, "infantry"}, CgSoldierTrain{.soldierId = 101}},
      {{30, "infantry"}, CgSoldierCure{.soldierId = 101}},
      {{60, "home"}, CgMainCityLevelUp{}},
      {{28, "rowan"}, CgHeroAddExp{.heroId = "rowan", .itemMetaId = 1040101, .count = 1}}};
  for (const auto& [way, order] : orders) {
    SCOPED_TRACE(Engine::Format("screen {0} {1}", {way.panel, way.thing}));
    ASSERT_TRUE(Open(way));
    OrderInVain({order});
    ASSERT_TRUE(Run([] { return IsOpen(PanelID::ReconnectPanel); }));
    ASSERT_TRUE(Run([] { return !IsOpen(PanelID::ReconnectPanel); }));
    const Sight seen = Look(way);
    std::string change;
    ASSERT_TRUE(Run([&] {
      if (change.empty()) change = Difference(seen, Look(way), Look(way));
      return IsIn<SceneMapState>();
    }));
    EXPECT_EQ(change, "") << "also not for a moment, while the map is made";
    CloseAll();
  }
}

// He sees it before the map is there, too.
TEST_F(LostLink, OffersAnOrderAgainOnlyWhenItWasNotCarriedOut) {
  const std::tuple<Way, int32_t, const char*> orders[] = {{{68, ""}, 68, "okBtn"},
                                                          {{69, ""}, 69, "okBtn"},
                                                          {{39, "rowan"}, 39, "fitUpBtn"},
                                                          {{46, "rowan"}, 46, "fitUpBtn"},
                                                          {{7, "recruits"}, 23, "recruitBtn"}};
  EnterMap();
  for (const auto& [way, screen, button] : orders) {
    for (const auto fate : {Fate::Never, Fate::InOrder}) {
      SCOPED_TRACE(Engine::Format("screen {0}, carried out: {1}", {screen, fate == Fate::InOrder}));
      BeginAnew();
      ASSERT_TRUE(Open(way));
      const Engine::Object& window = *PanelManager::Instance().GetShowPanel(way.panel)->PanelObject();
      for (auto* field : window.GetAllBelow<Engine::InputField>()) field->SetValue("BEA");
      LoseWith(screen, button, fate);
      Wait(0.3);
      EXPECT_FALSE(IsIn<SceneMapState>());
      EXPECT_EQ(IsOpen(screen) && Part(screen, button).IsActiveInScene(), fate == Fate::Never);
      ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
      CloseAll();
    }
  }
}

TEST_F(LostLink, TellsWhatARecruitHasLeftWhenHisAnswerIsLost) {
  EnterMap();
  std::string told;
  Hear<ME_ShowNotice>([&](const ME_ShowNotice& notice) { told += notice.content + "\n"; });
  ASSERT_TRUE(Open({7, "recruits"}));
  // Two heroes, of whom one is long in coming, and then a gift.
  for (const auto& [button, silence] : {std::pair("recruitBtn", 22), {"againBtn", 0}, {"againBtn", 0}}) {
    EXPECT_EQ(told.find("New in your bag"), std::string::npos);
    LoseWith(23, button, Fate::InOrder, silence);
    ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
    Wait(2);
  }
  EXPECT_NE(told.find("New in your bag"), std::string::npos) << told;
}

// One of them may have gone another way, on another device for instance.
TEST_F(LostLink, LetsHimChooseOnWhereNothingWasOrdered) {
  EnterMap();
  for (const Way way : {Way{39, "rowan"}, Way{46, "rowan"}}) {
    SCOPED_TRACE(way.panel);
    BeginAnew();
    ASSERT_TRUE(Open(way));
    server.Run([this] {
      auto& items = present->player.bagModule->bags->datas.Get(1)->items->datas;
      items.Remove("h");
      items.Get("e")->count = 1;
    });
    server.CutAll();
    ComeBack();
    EXPECT_TRUE(IsOpen(way.panel));
    CloseAll();
  }
}

TEST_F(LostLink, ShowsOnceWhoComesWhenHeRecruitsAgainAtOnce) {
  EnterMap();
  int32_t shown = 0;
  Hear<ME_UpdateOfficialPanelOpenState>([&](const ME_UpdateOfficialPanelOpenState& event) {
    shown += event.state == OpenState::RecruitSubPanel;
  });
  ASSERT_TRUE(Open({7, "recruits"}));
  LoseWith(23, "recruitBtn", Fate::Never);
  TouchAll({&Part(23, "recruitBtn")});
  Wait(0.3);
  ASSERT_FALSE(IsIn<SceneMapState>());
  const int32_t before = shown;
  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  Wait(3);
  EXPECT_EQ(shown, before);
}

// The map comes a little later than the login, and with it the letters.
TEST_F(LostLink, LeavesAlsoThoseThatOpenBeforeTheMapIsThere) {
  EnterMap();
  OrderInVain({CgMailDelete{.id = "attack"}});
  ASSERT_TRUE(Run([] { return IsOpen(PanelID::ReconnectPanel); }));
  ASSERT_TRUE(Run([] { return !IsOpen(PanelID::ReconnectPanel); }));
  const Way letters{32, "system letters"};
  ASSERT_TRUE(Open(letters));
  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  const Sight seen = Look(letters);
  CloseAll();
  ASSERT_TRUE(Open(letters));
  const Sight anew = Look(letters);
  Wait(aMinute, 1);
  EXPECT_EQ(Difference(seen, anew, Look(letters)), "");
}

// And nothing is said, heard or asked that an opening wouldn't bring.
TEST_F(LostLink, LetsThePlayerGoOnWithWhatHeWasDoing) {
  EnterMap();
  int32_t notices = 0;
  Hear<ME_ShowNotice>([&](const ME_ShowNotice&) { notices++; });
  std::set<std::string> sounds;
  auto listen = [&] {
    for (const auto* source : Engine::TheWorld().FindComponents<Engine::AudioSource>())
      if (source->IsPlaying() && source->clip && !source->loops) sounds.insert(source->clip->name);
  };
  auto comeBack = [&] {
    const int32_t last = NetworkManager::Instance().LastRequest();
    server.CutAll();
    notices = 0;
    sounds.clear();
    ComeBack(listen);
    return NetworkManager::Instance().LastRequest() - last;
  };
  const int32_t ofLogin = comeBack();
  const std::set<std::string> usual = sounds;
  for (const Way& way : Ways()) {
    SCOPED_TRACE(Engine::Format("screen {0} {1}", {way.panel, way.thing}));
    BeginAnew();  // or an official is rested, and asked for, just while the link is lost
    const int32_t last = NetworkManager::Instance().LastRequest();
    ASSERT_TRUE(Open(way));
    BeBusy(way);
    const Sight before = Look(way);
    Wait(aMinute, 1);
    const Sight later = Look(way);
    const int32_t ofOpening = NetworkManager::Instance().LastRequest() - last;
    EXPECT_LE(comeBack(), ofLogin + ofOpening);
    EXPECT_EQ(Difference(Look(way), before, later), "");
    EXPECT_EQ(notices, 0);
    EXPECT_EQ(sounds, usual);
    CloseAll();
  }
}

}  // namespace
}  // namespace HotFix_Project
