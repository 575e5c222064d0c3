// Everything that flies, floats, pops and counts, each at the touch of a button, over a corner of the map.
#pragma once

#include <memory>

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class AddResourceAnim;
class TalkBubble;

class MotionPage : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> buttons, effectLayer, coinIcon, bagIcon, castle, army;
  Engine::Ref<Engine::Label> coinNumber, countedNumber;
  Engine::Ref<Engine::ProgressBar> bar;
  std::string plays;  // at the start

  MotionPage();
  ~MotionPage() override;
  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;
  void OnQuit() override { OnDestroy(); }

 private:
  struct Show {
    const char* name;
    void (MotionPage::*play)();
  };
  static const Show shows[];

  void Coins();
  void Diamonds();
  void Items();
  void Spoils();
  void Texts();
  void TextOverArmy();
  void Talk();
  void Answer();
  void Numbers();
  void Say(std::unique_ptr<TalkBubble>& bubble, Engine::Object* who, bool isRight, const char* head,
           const std::string& text);

  std::unique_ptr<AddResourceAnim> counter;
  std::unique_ptr<TalkBubble> talk, answer;
  int64_t coins = 1200;
};

}  // namespace HotFix_Project
