/*
 * Keeps a list of things to come, each with its time, player, kind and details, and lets them
 * happen through the world's timer. The list, not the timer, decides: a timer knows just a number,
 * and does nothing if that number is gone. For a new start, Now() writes the list down, Read()
 * takes it back and GoOn() sets the timers, by which time the kinds must be registered.
 */
#include "tools/standins/Outcomes.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "tools/standins/World.h"

namespace StandIns {

using Engine::Json;

int64_t Outcomes::Await(double seconds, const std::string& name, Json details) {
  // At a pace of 0.5, 20 seconds become 10, and due lies 10000 milliseconds ahead. GoOn()
  // therefore doesn't apply the pace again.
  seconds *= world.pace;
  coming[++lastNumber] = {.due = Engine::Time().UtcMilliseconds() + static_cast<int64_t>(1000 * seconds),
                          .player = world.player.id.value_or(0),
                          .name = name,
                          .details = std::move(details)};
  Plan(lastNumber, seconds);
  return lastNumber;
}

void Outcomes::Plan(int64_t number, double seconds) {
  after(seconds, [this, number] {
    // Taken out before it happens, so the action can await the same kind anew, and IsComing() no
    // longer counts this one.
    auto due = coming.extract(number);
    if (due.empty()) return;  // it was called off
    const Outcome& outcome = due.mapped();
    world.As(outcome.player, [&] { kinds.at(outcome.name)(outcome.details); });
  });
}

bool Outcomes::IsComing(const std::string& name) const {
  return std::ranges::any_of(coming, [&](const auto& one) {
    return one.second.name == name && one.second.player == world.player.id;
  });
}

Json Outcomes::Now() const {
  Json now = Json::Object();
  for (const auto& [number, outcome] : coming)
    now.Set(Engine::ToText(number), Json::Object({{"due", outcome.due},
                                                  {"player", outcome.player},
                                                  {"name", outcome.name},
                                                  {"details", outcome.details}}));
  return now;
}

void Outcomes::Read(const Json& then) {
  for (const auto& [number, outcome] : then.Members()) {
    const int64_t key = Engine::ParseInt64(number).value_or(0);
    // Later numbers start above those read, so a new outcome can't replace an old one.
    lastNumber = std::max(lastNumber, key);
    coming[key] = {.due = outcome["due"].AsInt64(),
                   .player = outcome["player"].AsInt64(),
                   .name = outcome["name"].AsText(),
                   .details = outcome["details"]};
  }
}

void Outcomes::GoOn() {
  const int64_t now = Engine::Time().UtcMilliseconds();
  for (const auto& [number, outcome] : coming)
    Plan(number, std::max(0.0, static_cast<double>(outcome.due - now) / 1000));
}

}  // namespace StandIns
