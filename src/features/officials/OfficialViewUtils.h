// How the city's posts look, and where they lead.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "features/officials/OfficialGameData.h"
#include "ui/panel/SteadyTimer.h"

namespace Engine {
class Label;
}

namespace HotFix_Project {

class UITextImageComponent;

// By a post's kind, which is MetaOfficial's main type.
struct OfficialViewUtils {
  static std::string GetTypeName(int32_t mainType);  // empty without a name
  static const char* GetTypeSpr(int32_t mainType);   // a sprite; empty without one
  static int32_t GetOrder(int32_t mainType);         // among posts whose officials are equally rested
  static bool IsSkipedFunction(int32_t mainType);    // not in the hall's column
  static int32_t VigourFor(CommonOfficial::OfficialFunctionType post);  // one deed takes so much of it
  // While the official recovers from a levy, the chest gathers more than there is to be had now.
  static bool IsLevyWorthIt();
  // The screen where its work is done, or PanelNone.
  static int32_t TurnOfficialeFunctionTypeToPanelID(int32_t mainType);

  // After each deed its button takes no touches for a moment.
  static void LetRest(UITextImageComponent& button, float seconds);

  // A lucky deed brings several times as much: the number bursts out, and a notice says what has come.
  static void PlayOfficialCritEffect(Engine::Label& number, int32_t times);
  static void TellOfLuck(int32_t times, const std::string& what);
};

// An official takes a breath after each deed. Whoever asks for the next one meanwhile gets it when that is over.
class Breath {
 public:
  void Ask(std::function<void()> deed) {
    if (!pause.IsPending()) return deed();
    next = std::move(deed);
  }
  void Take() {
    pause.Call(1, [this] {
      if (auto deed = std::exchange(next, nullptr)) deed();
    });
  }
  void Forget() { next = nullptr; }  // who asked has gone
  bool IsTaken() const { return pause.IsPending(); }

 private:
  SteadyTimer pause;
  std::function<void()> next;
};

}  // namespace HotFix_Project
