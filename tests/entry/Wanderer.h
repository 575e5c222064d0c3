// Somebody who touches whatever there is to touch, drags and types now and then, and goes back again. His
// phone rings, turns and falls asleep meanwhile, and its link breaks. Any error in the log, and any screen
// without a way back, fails the test; what he saw and what memory he left is printed.
#pragma once

#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "engine/assets/Asset.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Texture.h"
#include "engine/kit/InputField.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/World.h"
#include "features/heroes/PanelID.h"
#include "features/login/PanelID.h"
#include "features/main/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "net/gameserver/NetworkManager.h"
#include "tests/entry/Finger.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIPanelData.h"

namespace HotFix_Project {

// The tiles around the player's city that somebody holds, or where something waits.
inline std::vector<Engine::Vector2Int> PlacesAround(Engine::Vector2Int home) {
  constexpr int32_t reach = 25;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  std::vector<Engine::Vector2Int> places{home, home + reach};
  for (int32_t x = home.x - reach; x <= home.x + reach; x++)
    for (int32_t z = home.y - reach; z <= home.y + reach; z++)
      if (scene.GetMapLandTileDataByPos(x, z) || scene.GetMapEventTileDataByPos(x, z) ||
          scene.GetCityData(x, z))
        places.emplace_back(x, z);
  return places;
}

class Wanderer : protected Finger {
 public:
  // What troubles the game from outside, for as long as a few touches take.
  struct Trouble {
    std::string name;
    std::function<void()> begin, end;
  };

  // `home` is where the map rests; `places` are its tiles on which there is something.
  Wanderer(Engine::Vector2Int home, std::function<std::vector<Engine::Vector2Int>()> places,
           std::vector<Trouble> troubles)
      : home(home), places(std::move(places)), troubles(std::move(troubles)) {}

  // TOUCHES says how often he touches something, SEED chooses another walk, and SEEN is a file in which many
  // walks gather the screens that they saw: each tells which are still missing.
  void Wander() {
    const uint64_t touches = NumberFrom("TOUCHES", 60);
    Arrive();
    // In the first half of a long walk most of what is kept has come; the second half leaves nothing.
    constexpr uint64_t longWalk = 1000;
    Belongings half;
    if (touches >= longWalk) Rest();
    for (uint64_t touch = 1, way = 0; touch <= touches; touch++) {
      Engine::LogCapture log;
      if (way-- == 0) {
        GoBack();
        SetOut();
        way = 5 + Chance(20);
      }
      if (troubledFor > 0 && --troubledFor == 0) EndTrouble();
      if (Chance(40) == 0) Disturb();
      TouchSomething();
      for (int32_t id : OpenPanels())
        if (seen.emplace(id, touch).second) Note("  saw " + NameOf(id));
      Judge(log);
      if (touches >= longWalk && touch == touches / 2) half = Rest();
    }
    GoBack();
    if (touches >= longWalk) Compare(half, Rest());
    Report();
    Leave();
  }

 protected:
  using Panels = std::set<int32_t>;

  void Arrive() {
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_ShowNotice>(),
        [this](const Frame::Notification& heard) {
          notices.push_back((*std::any_cast<const ME_ShowNotice*>(&heard.body))->content);
        },
        "wanderer");
    LookOn(2);
    // Somebody new is told something first.
    for (int32_t touch = 0; touch < 60 && !IsOpen(PanelID::MainUIPanel); touch++) TouchSomething();
  }
  static void Leave() { Frame::ModuleEventManager::RemoveEventByOwner("wanderer"); }

  static uint64_t NumberFrom(const char* variable, uint64_t usual) {
    const char* wanted = std::getenv(variable);
    return wanted ? std::strtoull(wanted, nullptr, 10) : usual;
  }
  size_t Chance(size_t count) { return random() % count; }
  template <class List>
  auto& Any(const List& list) {
    return list[Chance(std::size(list))];
  }

  static bool IsOpen(int32_t id) {
    const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->IsShown();
  }
  static Panels OpenPanels() {
    Panels open;
    for (int32_t id = 1; id <= PanelID::HeroTestShowPanel; id++)
      if (IsOpen(id)) open.insert(id);
    return open;
  }
  static std::string NameOf(int32_t id) {
    return Engine::ToText(id) + " " + UIPanelData::GetCacheModelData(id).AssetPath();
  }

  // Long enough for a window to come and for a server, which keeps its own time, to answer.
  static void LookOn(double seconds = 0.4) {
    Run(
        [] {
          std::this_thread::sleep_for(std::chrono::microseconds(300));
          return false;
        },
        seconds);
  }

  // What lies open to a finger and listens to it.
  static std::vector<Engine::Object*> Buttons() {
    std::vector<Engine::Object*> buttons;
    for (const auto* area : Engine::TheWorld().FindComponents<Engine::BoxCollider>()) {
      Engine::Object& object = area->object;
      const auto* events = object.Get<Engine::TouchEvents>();
      if (!events || (events->Click.Empty() && !object.Get<Engine::InputField>())) continue;
      const Engine::Vector2 place = PlaceOf(object);
      if (IsOnScreen(place) && Engine::PickAt(place).object == &object) buttons.push_back(&object);
    }
    return buttons;
  }

  // From a place of the map, or through a button of the main screen.
  void SetOut() {
    if (Chance(3) == 0) {
      const std::vector<Engine::Vector2Int> all = places();
      // What lies beside it may be taken.
      const Engine::Vector2Int place = Any(all) + Engine::Vector2Int(Chance(3), Chance(3)) - 1;
      Note(Engine::Format("the tile ({0}, {1})", {place.x, place.y}));
      MapManager::Instance().cameraCtrl->SetCameraToPos(place.x, place.y);
      LookOn(1);
      Touch({PlaceOf(place)});
      return LookOn();
    }
    std::vector<Engine::Object*> ways = Buttons();
    std::erase_if(ways, [](const Engine::Object* button) {
      const BaseUIPanel* screen = PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel);
      return !button->IsBelow(screen->PanelObject());
    });
    if (ways.empty()) return;
    Engine::Object& way = *Any(ways);
    Note(way.Path());
    Touch({PlaceOf(way)});
    LookOn();
  }

  Engine::Vector2 AnyPlace() { return Engine::Vector2(Chance(100), Chance(100)) / 100.0f * ScreenSize(); }
  void TouchSomething() {
    std::vector<Engine::Object*> buttons = Buttons();
    const size_t kind = buttons.empty() ? 0 : Chance(24);
    if (kind < 2) {
      const Engine::Vector2 place = AnyPlace();
      Note("the place" + TextOf(place));
      Touch({place});
      return LookOn();
    }
    if (kind == 2) {
      const Engine::Vector2 from = AnyPlace(), to = AnyPlace();
      Note("a drag" + TextOf(from) + TextOf(to));
      Touch({from, glm::mix(from, to, 0.2f), glm::mix(from, to, 0.6f), to});
      return LookOn();
    }
    if (kind == 3) {
      Note("the wheel");
      Engine::Input().TurnWheel(Chance(2) ? 1 : -1);
      return LookOn();
    }
    Engine::Object& button = Choose(std::move(buttons));
    const std::string path = WayTo(button);
    const std::string before = Sight();
    const Engine::Vector2 place = PlaceOf(button);
    notices.clear();
    Touch({place});
    if (Chance(3) == 0) TouchAgain(path, place);
    if (Engine::InputField::Selection()) Type();
    if (Chance(5) == 0) return;  // in a hurry
    LookOn();
    if (Sight() != before)
      answering.insert(path);
    else if (!trouble)
      silent[path]++;
  }

  // What was touched less often is more interesting.
  Engine::Object& Choose(std::vector<Engine::Object*> buttons) {
    std::ranges::shuffle(buttons, random);
    Engine::Object& button =
        **std::ranges::min_element(buttons, {}, [this](Engine::Object* one) { return touched[WayTo(*one)]; });
    touched[WayTo(button)]++;
    Note(WayTo(button));
    return button;
  }

  // The second of two quick taps, and what it has done beside the first.
  void TouchAgain(const std::string& path, Engine::Vector2 place) {
    LookOn(0.1);
    const Panels before = OpenPanels();
    const int32_t asked = Game::Net::NetworkManager::Instance().LastRequest();
    const std::set<std::string> said(notices.begin(), notices.end());
    notices.clear();
    calm = {};
    Touch({place});
    std::string acts;
    for (const std::string& notice : notices)
      if (!said.contains(notice)) acts += " says \"" + notice + "\"";
    const int32_t questions = Game::Net::NetworkManager::Instance().LastRequest() - asked;
    if (questions > 0) acts += Engine::Format(" asks the server {0} times", {questions});
    const Panels after = OpenPanels();
    for (int32_t id : after)
      if (!before.contains(id)) acts += " opens " + NameOf(id);
    for (int32_t id : before)
      if (!after.contains(id)) acts += " closes " + NameOf(id);
    if (!acts.empty() && secondActs[path].insert(acts).second) Note("  the second tap" + acts);
  }

  // A phone is more than a screen that is touched.
  void Disturb() {
    switch (Chance(7)) {
      case 0:
        return PutAway();
      case 1:
        return Resize();
      case 2: {
        const int64_t hours = static_cast<int64_t>(Chance(60)) - 30;
        Note("the clock is set by " + Engine::ToText(hours) + " hours");
        return Engine::Time().UseManual(Engine::Time().UtcMilliseconds() + hours * 3'600'000);
      }
      case 3:
        return TouchTwice();
      case 4: {
        const Engine::Vector2 from = AnyPlace(), out = ScreenSize() * 1.2f;
        Note("a drag out of the screen" + TextOf(from));
        Touch({from, glm::mix(from, out, 0.3f), out});
        return;
      }
      default:
        if (troubledFor > 0 || troubles.empty()) return;
        trouble = &Any(troubles);
        troubledFor = 1 + Chance(12);
        Note(trouble->name);
        return trouble->begin();
    }
  }
  void EndTrouble() {
    troubledFor = 0;
    if (const Trouble* over = std::exchange(trouble, nullptr); over && over->end) over->end();
  }
  // A call comes, or another application; no frame runs meanwhile.
  void PutAway() {
    const size_t seconds = Chance(2) ? Chance(10) : Chance(3000);
    Note("put away for " + Engine::ToText(seconds) + " s");
    Engine::Input().LetGo();
    Engine::TheWorld().TellFocus(false);
    Engine::TheWorld().TellPause(true);
    Engine::ThePreferences().SaveNow();
    Engine::Time().Advance(seconds);
    Engine::TheWorld().TellPause(false);
    Engine::TheWorld().TellFocus(true);
  }
  void Resize() {
    static constexpr Engine::Vector2Int sizes[] = {{1920, 1080}, {1024, 768}, {2340, 1080}, {2560, 1080}};
    const Engine::Vector2Int size = Any(sizes);
    Note(Engine::Format("a window of {0} x {1}", {size.x, size.y}));
    Engine::TheDevice().screenWidth = size.x;
    Engine::TheDevice().screenHeight = size.y;
    Pass(frame);
  }
  // With two fingers, on two things or on one.
  void TouchTwice() {
    const std::vector<Engine::Object*> buttons = Buttons();
    if (buttons.empty()) return;
    Engine::Object &one = *Any(buttons), &other = *Any(buttons);
    Note("both " + WayTo(one) + " and " + WayTo(other));
    Engine::Input().Press(PlaceOf(one), 0);
    Engine::Input().Press(PlaceOf(other), 1);
    Pass(frame);
    Engine::Input().Release(1);
    Engine::Input().Release(0);
    Pass(2 * frame);
  }

  // Rows have one name; the first of them often lead to different places.
  static std::string WayTo(const Engine::Object& button) {
    std::string way = button.Path();
    for (const Engine::Object* place = &button; place; place = place->Parent())
      if (place->name.ends_with("(Clone)") && !place->Parent()->name.ends_with("Layer"))
        way += " " + Engine::ToText(std::min(place->SiblingIndex(), 9));
    return way;
  }
  void Type() {
    static constexpr const char* texts[] = {
        "7",
        "Rosamund",
        "LION",
        "999999999999",
        "-1",
        "玫瑰城的领主",
        "<color=red>[b]{0}",
        " ",
        "Whoever reads this should know what it cost us to hold the northern wall for eleven days"};
    const char* text = texts[Chance(std::size(texts))];
    Note(std::string("  typed ") + text);
    Engine::Input().Type(text);
    Pass(frame);
    if (Chance(3)) return;
    Engine::Input().KeyDown("Return");
    Pass(frame);
    Engine::Input().KeyUp("Return");
  }
  // What is written and drawn.
  static std::string Sight() {
    std::string sight;
    for (const auto* widget : Engine::TheWorld().FindComponents<Engine::Widget>()) {
      sight += widget->object.name;
      if (auto* label = dynamic_cast<const Engine::Label*>(widget)) sight += label->Text();
      if (auto* sprite = dynamic_cast<const Engine::SpriteWidget*>(widget)) sight += sprite->SpriteName();
      const Engine::Vector3 place = widget->object.Position();
      sight += Engine::Format(
          "{0} {1};", {Engine::SaturateToInt32(place.x * 1000), Engine::SaturateToInt32(place.y * 1000)});
    }
    return sight;
  }
  // Whatever fails is told right below the touches that led there.
  static void Note(const std::string& touch) { std::cout << "> " << touch << std::endl; }

  // What stands beside the map, where the way back ends.
  static Panels BesidesTheMap() {
    Panels open = OpenPanels();
    for (int32_t id : {PanelID::MainUIPanel, PanelID::MainUI_PlayerInfoPanel, PanelID::MainUI_QueuePanel,
                       PanelID::MainUI_BackCityPanel, PanelID::ResourceBarPanel, PanelID::NoticePanel})
      open.erase(id);
    return open;
  }
  // By the phone's back key, which does what a touch on the way out does.
  void GoBack() {
    EndTrouble();
    for (int32_t times = 0; times < 12 && !BesidesTheMap().empty(); times++) {
      ComeBackToTheServer();
      if (!PanelManager::Instance().AnswerBackKey()) break;
      LookOn();
    }
    const Panels left = BesidesTheMap();
    for (int32_t id : left) {
      if (stuck.insert(id).second) ADD_FAILURE() << "no way back from " << NameOf(id);
      PanelUtils::ClosePanel(id);
    }
    // Scouts on their way have the screen for themselves.
    if (!Run([] { return IsOpen(PanelID::MainUIPanel); }, 30)) {
      ADD_FAILURE() << "the main screen is gone";
      PanelUtils::OpenPanel(PanelID::MainUIPanel);
    }
    LookOn();
  }

  // Who has lost the link gets it back by himself, or by the button that offers it.
  void ComeBackToTheServer() {
    constexpr int32_t lost = PanelID::ReconnectPanel;
    for (int32_t times = 0; times < 3 && !Run([] { return !IsOpen(lost); }, 60); times++) {
      // The other button ends the game.
      auto* parts = PanelManager::Instance().GetShowPanel(lost)->PanelObject()->Get<Engine::TemplateParts>();
      const Engine::Object* again = parts->GetSingleData("okButton");
      if (again->IsActiveInScene()) Touch({PlaceOf(*again)});
    }
  }

  // The player is told of a refusal, dialogs note their first coming as an error, a guide notes that nobody
  // follows its finger, a lost link that it was lost and is looked for, and a full disk that it is full.
  static bool IsExpected(const std::string& error) {
    constexpr const char* notes[] = {
        "服务器返回错误提示信息", " panel  ",    "拿不到originalObj", "Broken pipe",
        "Connection reset",       "sss connect", "cannot be written", "Failed to Connect Gateway"};
    return std::ranges::any_of(notes, [&](const char* note) { return error.find(note) != error.npos; });
  }
  void Judge(const Engine::LogCapture& log) {
    for (const auto& line : log.lines) {
      if (line.kind == Engine::LogKind::Information || !told.insert(line.text).second) continue;
      if (line.kind != Engine::LogKind::Error || IsExpected(line.text)) {
        Note("  " + line.text);
        continue;
      }
      constexpr std::ptrdiff_t before = 8;
      std::string way;
      for (const auto* one = &line - std::min(before, &line - log.lines.data()); one != &line; one++)
        way += "\n  after " + one->text;
      ADD_FAILURE() << line.text << way;
    }
  }

  struct Belongings {
    int64_t kilobytes = 0;
    std::map<std::string, int32_t> things;
  };
  // What there is while the map alone is seen, at home and from as far as ever, for so long that no closed window waits
  // for a visit.
  Belongings Rest() {
    GoBack();
    MapManager::Instance().cameraCtrl->CameraVision().setVisionDistanceXFov = true;
    MapManager::Instance().cameraCtrl->SetCameraToPos(home.x, home.y);
    LookOn(400);
    Belongings all;
    int32_t objects = 0;
    std::function<void(const Engine::Object&, const std::string&)> visit = [&](const Engine::Object& object,
                                                                               const std::string& above) {
      std::string path = above + "/" + object.name;
      std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
      all.things[path]++;
      objects++;
      for (const Engine::Object* child : object.Children()) visit(*child, path);
    };
    for (const Engine::Object* root : Engine::TheWorld().Roots()) visit(*root, "");
    for (const Engine::Asset* asset : Engine::AllAssets()) {
      all.things[typeid(*asset).name() + (" " + asset->path)]++;
      // As a window does with what it doesn't show.
      if (auto* texture = dynamic_cast<const Engine::Texture*>(asset)) texture->LetGoOfStored();
    }
    const struct mallinfo2 heap = mallinfo2();
    all.kilobytes = static_cast<int64_t>(heap.uordblks + heap.hblkhd) / 1024;
    std::cout << "after " << Engine::Time().now << " s " << objects << " objects, "
              << Engine::AllAssets().size() << " assets, " << all.kilobytes << " KB, " << seen.size()
              << " screens" << std::endl;
    return all;
  }
  static void Compare(const Belongings& half, const Belongings& end) {
    EXPECT_LE(end.kilobytes, half.kilobytes * 1.1);
    for (const auto& [name, count] : end.things) {
      auto found = half.things.find(name);
      if (found == half.things.end() || count <= found->second)
        continue;  // what is new is kept for the next time
      std::cout << "  " << found->second << " -> " << count << " " << name << "\n";
      EXPECT_LT(count, 2 * found->second + 100) << name;
    }
  }

  void Report() const {
    std::cout << seen.size() << " screens, by the touch that first showed them\n";
    for (const auto& [id, touch] : seen) std::cout << " " << NameOf(id) << " " << touch << "\n";
    Panels all;
    for (const auto& [id, touch] : seen) all.insert(id);
    if (const char* file = std::getenv("SEEN")) {
      for (int32_t id : all) std::ofstream(file, std::ios::app) << id << "\n";
      std::ifstream earlier(file);
      for (int32_t id; earlier >> id;) all.insert(id);
    }
    std::cout << "not seen:";
    for (int32_t id = 1; id <= PanelID::WorldMapUIPanel; id++)
      if (!all.contains(id)) std::cout << " " << id;
    std::cout << "\n";
    for (const auto& [path, times] : silent)
      if (!answering.contains(path)) std::cout << "no answer in " << times << " touches: " << path << "\n";
    for (const auto& [path, acts] : secondActs)
      for (const std::string& act : acts) std::cout << "the second of two taps on " << path << act << "\n";
  }

  const Engine::Vector2Int home;
  const std::function<std::vector<Engine::Vector2Int>()> places;
  const std::vector<Trouble> troubles;
  const Trouble* trouble = nullptr;
  size_t troubledFor = 0;  // touches
  std::mt19937_64 random{NumberFrom("SEED", 1)};
  std::map<std::string, int32_t> touched, silent;
  std::map<int32_t, uint64_t> seen;
  std::set<std::string> answering, told;
  std::vector<std::string> notices;
  std::map<std::string, std::set<std::string>> secondActs;  // by the button
  Panels stuck;
};

}  // namespace HotFix_Project
