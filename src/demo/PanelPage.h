// Any screen of the game by its id, for the player of the stand-in game server: ./run --page panel/9. Some
// screens are about a thing in his world, whose name follows: panel/21/enemy. Others are reached by touches,
// each with the name of the part that it is meant for: panel/84+Tabs/Members+Elite/Head+Member
// The first one may also follow the thing: panel/28/hero/levelUpBtn
// The log says which parts the screen's window works with that its drawing lacks.
#pragma once

#include <functional>
#include <span>

#include "engine/kit/Bindings.h"

namespace HotFix_Project {

class PanelPage : public Engine::Component {
 public:
  void OnStart() override;
  void Update() override;
  void OnMessage(std::string_view method, std::string_view text) override;  // "Show", with id and thing

  // A screen, and what the lists among its parts make their rows of, each with the parts that are wanted there.
  using Visit = std::function<void(const Engine::Object& drawn, std::span<const Engine::Binding> parts)>;
  static void VisitDrawings(const Engine::Object& screen, std::span<const Engine::Binding> parts,
                            const Visit& visit);

 private:
  void Open();
  void Check();
  void Touch(const std::string& part) const;

  int32_t panelId = 0;
  std::string thing;
  bool isOpen = false, isChecked = false;
  std::vector<std::string> touches;  // still to come
  int32_t pause = 0;                 // in frames, until the next one
  int32_t waited = 0;                // in frames, for the screen
};

}  // namespace HotFix_Project
