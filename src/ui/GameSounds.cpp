/*
 * Plays the game's sounds and settles on one answer for a touch. Answer keeps the weightiest path
 * offered so far, and TellAnswer plays it at the end of the frame and clears it. Init ties both to
 * the touch router and the loop.
 */
#include "ui/GameSounds.h"

#include <algorithm>
#include <iterator>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/resources/AudioManager.h"
#include "engine/base/Global.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Loop.h"
#include "ui/AudioConst.h"

namespace HotFix_Project {

namespace {

constinit Engine::Global<std::string> answer;  // to the touch of this frame
constinit Engine::Global<bool> isListening;

// From the lightest on; what isn't here is a button's own, and lies between.
int Weight(const std::string& path) {
  // The place is the weight: TAP 1, COMMON_CLICK 4, then a button's own 5, PAY 6, REFUSED 7.
  constexpr const char* light[] = {"", AudioConst::TAP, AudioConst::TAB, AudioConst::CLOSE_PANEL,
                                   AudioConst::COMMON_CLICK};
  constexpr const char* heavy[] = {AudioConst::PAY, AudioConst::REFUSED};
  constexpr int own = std::size(light);
  if (auto found = std::ranges::find(light, path); found != std::end(light))
    return static_cast<int>(found - light);
  auto found = std::ranges::find(heavy, path);
  return found == std::end(heavy) ? own : own + 1 + static_cast<int>(found - heavy);
}

void TellAnswer() {
  // Cleared even while sound is off, so an old answer can't be heard later.
  if (!answer->empty()) GameSounds::Play(std::exchange(*answer, ""));
}

}  // namespace

void GameSounds::Init() {
  Frame::Entrance::audioManager->Init();
  // A second Init must not add the handlers again.
  if (std::exchange(*isListening, true)) return;
  Engine::TheTouchRouter().Clicked.Add([](Engine::Object&) { Answer(AudioConst::TAP); });
  Engine::Loop().Add(Engine::Stage::FrameEnd, {&TellAnswer});
}

void GameSounds::Play(const std::string& path) {
  if (AreOn()) Frame::Entrance::audioManager->PlaySound(path);
}

void GameSounds::Answer(const std::string& path) {
  // Among equals the later wins, while a late TAP can't displace a button's own sound.
  if (Weight(path) >= Weight(*answer)) *answer = path;
}

bool GameSounds::AreOn() {
  return Frame::Entrance::audioManager && Frame::Entrance::audioManager->EnableSound();
}
void GameSounds::TurnOn(bool on) { Frame::Entrance::audioManager->SetSoundEnable(on); }

}  // namespace HotFix_Project
