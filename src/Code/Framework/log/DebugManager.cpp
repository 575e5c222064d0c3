/*
 * Measures frames a second and memory for the overlay, and keeps the debug switches and map
 * counters that the whole program shares. The monitor is a component on the entrance's debug
 * container, so that container must exist before a DebugManager is made.
 */
#include "Code/Framework/log/DebugManager.h"

#include <malloc.h>

#include <utility>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/FrameContainers.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"

namespace Frame {

namespace {
constinit Engine::Global<DebugFlag> theDebugFlag;
constinit Engine::Ref<MapDataDebug> mapDataDebug;
}  // namespace

void PerformMonitor::OnStart() {
  frameCount = 0;
  nextTime = Engine::Time().RealTime() + 1;
}

void PerformMonitor::Update() {
  frameCount++;
  double now = Engine::Time().RealTime();
  if (now <= nextTime) return;
  fps = std::exchange(frameCount, 0);
  // Counts on from now and not from the old nextTime. If that was 10 and a stall lasts until 12.5,
  // the next count ends after 13.5, without a burst of short ones to catch up.
  nextTime = now + 1;
}

std::string PerformMonitor::GetFPS() const {
  // These are the allocator's figures: uordblks is what is in use on the heap, hblkhd what was
  // mapped separately for large blocks.
  auto memory = mallinfo2();
  auto megabytes = [](size_t bytes) {
    return Engine::FormatNumber(static_cast<int64_t>(bytes / 1048576), "000");
  };
  return Engine::Format(
      "fps:{0} mus:{1}M mhs:{2}M uhs{3}M",
      {fps, megabytes(memory.uordblks), megabytes(memory.arena), megabytes(memory.uordblks + memory.hblkhd)});
}

DebugManager::DebugManager() : performMonitor(&Entrance::container->debugContainer->Add<PerformMonitor>()) {}

MapDataDebug& MapDataDebug::Instance() {
  // Created on first use, so asking for the counters is enough to make their object appear.
  if (!mapDataDebug) mapDataDebug = &Engine::Object::Create("MapDataDebug").Add<MapDataDebug>();
  return *mapDataDebug;
}

DebugFlag& TheDebugFlag() { return *theDebugFlag; }

void DebugFlag::Initilize() {
  std::string flags = Entrance::GetEntranceInfo("flag_debug");
  // The words are looked for anywhere in the text, and a missing one leaves its switch as it was.
  if (flags.find("dev") != std::string::npos) Dev = true;
  if (flags.find("dlc_local") != std::string::npos) DlcLocal = true;
  // Raised even when no flag was named, so listeners learn that the answer has been read.
  OnComplete();
}

}  // namespace Frame
