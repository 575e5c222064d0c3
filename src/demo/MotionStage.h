// Everything that flies, floats, pops and counts, and the places on the page where it does.
#pragma once

#include <memory>

#include "demo/DialogEntry.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

// Declared only: the unique_ptr members need the full types where they are destroyed, so the
// constructor and destructor are defined in the source file.
class AddResourceAnim;
class TalkBubble;

class MotionStage : public Engine::Component {
 public:
  static DialogEntries Entries();

  Engine::Ref<Engine::Object> coinIcon, bagIcon;
  Engine::Ref<Engine::Label> coinNumber, countedNumber;
  Engine::Ref<Engine::ProgressBar> bar;

  MotionStage();
  ~MotionStage() override;
  void Describe(Engine::Fields& fields) override;
  void OnDestroy() override;
  void OnQuit() override { OnDestroy(); }

  void Coins();
  void Diamonds();
  void Items();
  void Spoils();
  void Texts();
  void TextOverArmy();
  void Talk();
  void Answer();
  void Numbers();
  void InsideAPanel();

 private:
  // Creates the bubble if the pointer is empty, which is why it comes by reference; who is the
  // scene path of the speaker.
  void Say(std::unique_ptr<TalkBubble>& bubble, const char* who, bool isRight, const char* head,
           const std::string& text);

  std::unique_ptr<AddResourceAnim> counter;
  std::unique_ptr<TalkBubble> talk, answer;
  // Empty while no panel is open, which is how InsideAPanel tells opening from closing.
  Engine::Ref<Engine::Object> inside;
  int64_t coins = 1200;
};

}  // namespace HotFix_Project
