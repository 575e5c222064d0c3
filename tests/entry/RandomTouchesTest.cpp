// Somebody touches whatever there is to touch in the world that a game server leads, and goes back again.
// TOUCHES says how often, SEED chooses another walk; the names of all screens that he saw are printed.
#include <cstdlib>
#include <iostream>
#include <random>
#include <set>

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/World.h"
#include "tests/entry/ServerWorldClient.h"

namespace HotFix_Project {
namespace {

uint64_t NumberFrom(const char* variable, uint64_t usual) {
  const char* wanted = std::getenv(variable);
  return wanted ? std::strtoull(wanted, nullptr, 10) : usual;
}

class RandomTouches : public ServerWorldClient, public testing::WithParamInterface<const char*> {
 protected:
  using Panels = std::set<int32_t>;

  RandomTouches() : ServerWorldClient(GetParam()) {}

  size_t Chance(size_t count) { return random() % count; }

  static Panels OpenPanels() {
    Panels open;
    for (int32_t id = 1; id <= PanelID::HeroTestShowPanel; id++)
      if (IsOpen(id)) open.insert(id);
    return open;
  }
  static std::string NamesOf(const Panels& panels) {
    std::string names;
    for (int32_t id : panels)
      names += " " + Engine::ToText(id) + " " + UIPanelData::GetCacheModelData(id).AssetPath() + "\n";
    return names;
  }

  // Long enough for a window to come and for the server, which keeps its own time, to answer.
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
      if (!events || events->Click.Empty()) continue;
      const Engine::Vector2 place = PlaceOf(object);
      if (IsOnScreen(place) && Engine::PickAt(place).object == &object) buttons.push_back(&object);
    }
    return buttons;
  }

  void TouchSomething() {
    std::vector<Engine::Object*> buttons = Buttons();
    if (buttons.empty() || Chance(8) == 0) {
      const Engine::Vector2 place = Engine::Vector2(Chance(100), Chance(100)) / 100.0f * ScreenSize();
      Note("the place" + TextOf(place));
      Touch({place});
      return LookOn();
    }
    // What was touched less often is more interesting.
    std::ranges::shuffle(buttons, random);
    Engine::Object& button =
        **std::ranges::min_element(buttons, {}, [this](Engine::Object* one) { return touched[one->Path()]; });
    const std::string path = button.Path();
    touched[path]++;
    Note(path);
    const std::string before = Sight();
    Touch({PlaceOf(button)});
    LookOn();
    if (Sight() != before) answering.insert(path);
  }
  // What is written and drawn.
  static std::string Sight() {
    std::string sight;
    for (const auto* widget : Engine::TheWorld().FindComponents<Engine::Widget>()) {
      sight += widget->object.name;
      if (auto* label = dynamic_cast<const Engine::Label*>(widget)) sight += label->Text();
      if (auto* sprite = dynamic_cast<const Engine::SpriteWidget*>(widget)) sight += sprite->SpriteName();
      const Engine::Vector3 place = widget->object.Position();
      sight += Engine::Format("{0} {1};",
                              {static_cast<int32_t>(place.x * 1000), static_cast<int32_t>(place.y * 1000)});
    }
    return sight;
  }
  void Note(const std::string& touch) {
    steps.push_back(touch);
    if (steps.size() > 12) steps.erase(steps.begin());
  }
  std::string Steps() const { return "\n after the touches\n  " + Engine::Join(steps, "\n  "); }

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
    for (int32_t times = 0; times < 12 && !BesidesTheMap().empty(); times++) {
      if (!PanelManager::Instance().AnswerBackKey()) break;
      LookOn();
    }
    const Panels left = BesidesTheMap();
    for (int32_t id : left) {
      if (stuck.insert(id).second) ADD_FAILURE() << "no way back from" << NamesOf({id}) << Steps();
      PanelUtils::ClosePanel(id);
    }
    if (!IsOpen(PanelID::MainUIPanel)) {
      ADD_FAILURE() << "the main screen is gone, there are" << NamesOf(OpenPanels()) << Steps();
      PanelUtils::OpenPanel(PanelID::MainUIPanel);
    }
    LookOn();
  }

  // The player is told of a refusal, and dialogs note their first coming as an error.
  static bool IsExpected(const std::string& error) {
    return error.find("服务器返回错误提示信息") != error.npos || error.find(" panel  ") != error.npos;
  }

  std::mt19937_64 random{NumberFrom("SEED", 1)};
  std::map<std::string, int32_t> touched;
  std::set<std::string> answering;
  std::vector<std::string> steps;
  Panels stuck;
};

TEST_P(RandomTouches, LeadToScreensAndBack) {
  EnterMap();
  LookOn(2);
  Panels seen;
  std::set<std::string> errors;
  const uint64_t touches = NumberFrom("TOUCHES", 60);
  for (uint64_t touch = 1; touch <= touches; touch++) {
    Engine::LogCapture log;
    TouchSomething();
    seen.merge(OpenPanels());
    if (touch % 15 == 0) GoBack();
    for (const auto& line : log.lines)
      if (line.kind == Engine::LogKind::Error && !IsExpected(line.text) && errors.insert(line.text).second)
        ADD_FAILURE() << line.text << Steps();
  }
  std::cout << seen.size() << " screens\n" << NamesOf(seen);
  for (const auto& [path, times] : touched)
    if (times > 0 && !answering.contains(path))
      std::cout << "no answer in " << times << " touches: " << path << "\n";
}
INSTANTIATE_TEST_SUITE_P(Worlds, RandomTouches, testing::Values("world", "empty", "extreme"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace HotFix_Project
