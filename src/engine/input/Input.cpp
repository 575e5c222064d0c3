/*
 * Collects what the window or a script reports and applies it once a frame, so that touches,
 * pointer, wheel and keys hold still for the rest of that frame. Press, KeyDown and their like
 * only queue a report; BeginFrame clears what lasted one frame and hands the reports in order to
 * Take. Those for a finger whose touch has just begun or ended are put back for the next frame.
 * Handlers of text and editing keys run in the middle of this, and what they report is queued in
 * turn.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <utility>

#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<InputState> theInput;

bool Contains(const std::vector<std::string>& keys, const std::string& key) {
  return std::find(keys.begin(), keys.end(), key) != keys.end();
}

}  // namespace

InputState& Input() { return *theInput; }

InputState::InputState() { Loop().Add(Stage::Input, {this, &InputState::BeginFrame}); }

bool InputState::IsKeyHeld(const std::string& key) const { return Contains(held, key); }
bool InputState::WasKeyPressed(const std::string& key) const { return Contains(pressed, key); }
bool InputState::WasKeyReleased(const std::string& key) const { return Contains(released, key); }
bool InputState::IsAnyHeld() const {
  return !held.empty() ||
         std::any_of(touches.begin(), touches.end(), [](const Touch& touch) { return !touch.IsOver(); });
}

void InputState::Press(Vector2 position, int32_t finger) {
  reports.push_back({Report::Kind::Press, finger, position});
}
void InputState::Move(Vector2 position, int32_t finger) {
  reports.push_back({Report::Kind::Move, finger, position});
}
void InputState::Release(int32_t finger) { reports.push_back({Report::Kind::Release, finger}); }
void InputState::TurnWheel(float amount) { reports.push_back({Report::Kind::Wheel, 0, {}, amount}); }
void InputState::KeyDown(const std::string& key) {
  reports.push_back({Report::Kind::KeyDown, 0, {}, 0, key});
}
void InputState::KeyUp(const std::string& key) { reports.push_back({Report::Kind::KeyUp, 0, {}, 0, key}); }
void InputState::TakeText(const std::string& text) {
  reports.push_back({Report::Kind::Text, 0, {}, 0, text});
}
// Queued like the rest, so it takes effect after what was reported before it.
void InputState::LetGo() { reports.push_back({Report::Kind::LetGo}); }

// An input method gives a whole phrase at once, and keeps its keys for itself.
void InputState::Type(std::string_view text) {
  // In UTF-8 the bytes of a character beyond ASCII have their top bit set, so a run of such
  // characters becomes one text without keys.
  auto isComposed = [](char letter) { return (letter & 0x80) != 0; };
  for (auto next = text.begin(); next != text.end();) {
    const auto end = isComposed(*next) ? std::find_if_not(next, text.end(), isComposed) : next + 1;
    const std::string typed(std::exchange(next, end), end);
    const char letter = typed[0];
    const bool isSmall = letter >= 'a' && letter <= 'z';
    // For "aB" the reports are key A down, text a, key A up, then key B down, text B, key B up.
    const std::string key = letter == ' ' ? "Space" : isSmall ? std::string{char(letter - 'a' + 'A')} : typed;
    if (!isComposed(letter)) KeyDown(key);
    TakeText(typed);
    if (!isComposed(letter)) KeyUp(key);
  }
}

Touch* InputState::Find(int32_t finger) {
  for (Touch& touch : touches)
    if (touch.finger == finger) return &touch;
  return nullptr;
}

// A finger that began or ended in this frame tells the rest in the next one.
bool InputState::MustWait(const Report& report) {
  // Relies on the order of Kind: Press, Move and Release come first and alone concern a finger.
  if (report.kind > Report::Kind::Release) return false;
  const Touch* touch = Find(report.finger);
  // With a Press and a Release between two frames, the first frame shows Began and the next Ended.
  // A further Press waits until the ended touch is dropped, so a finger has one touch at a time.
  return touch && (touch->phase == Touch::Phase::Began || touch->IsOver());
}

void InputState::BeginFrame() {
  // Ended touches go only now, so that later steps could see them in the frame in which they
  // ended.
  std::erase_if(touches, [](const Touch& touch) { return touch.IsOver(); });
  for (Touch& touch : touches) {
    touch.phase = Touch::Phase::Stationary;
    touch.delta = Vector2(0);
  }
  wheel = 0;
  pressed.clear();
  released.clear();
  // The queue is emptied first: reports that wait, and those that handlers add meanwhile, go into
  // the new one.
  for (Report& report : std::exchange(reports, {})) {
    if (MustWait(report)) {
      reports.push_back(std::move(report));
    } else {
      Take(report);
    }
  }
}

void InputState::Take(const Report& report) {
  Touch* touch = Find(report.finger);
  switch (report.kind) {
    case Report::Kind::Press:
      if (!touch) touches.push_back({report.finger, Touch::Phase::Began, report.position});
      if (report.finger == 0) pointer = report.position;
      break;
    case Report::Kind::Move:
      // The pointer follows finger 0 even without a touch, as a mouse moves with no button down.
      if (report.finger == 0) pointer = report.position;
      if (!touch || report.position == touch->position) break;
      touch->phase = Touch::Phase::Moved;
      // Several moves in one frame add up: from 10 to 12 to 15 gives a delta of 5.
      touch->delta += report.position - touch->position;
      touch->position = report.position;
      break;
    case Report::Kind::Release:
      if (touch) touch->phase = Touch::Phase::Ended;
      break;
    case Report::Kind::Wheel:
      wheel += report.amount;
      break;
    case Report::Kind::KeyDown:
      // A repeated KeyDown reaches EditKey again but does not count as newly pressed.
      if (!Contains(held, report.text)) {
        held.push_back(report.text);
        pressed.push_back(report.text);
      }
      Guarded("A key", [&] { EditKey(report.text); });
      break;
    case Report::Kind::KeyUp:
      // A KeyUp for a key that isn't held, such as one that LetGo has released, tells nothing.
      if (std::erase(held, report.text)) released.push_back(report.text);
      break;
    case Report::Kind::Text:
      Guarded("Typed text", [&] { Typed(report.text); });
      break;
    case Report::Kind::LetGo:
      reports.clear();  // those of fingers that wait
      for (Touch& some : touches) some.phase = Touch::Phase::Canceled;
      released.insert(released.end(), held.begin(), held.end());
      held.clear();
      break;
  }
}

}  // namespace Engine
