// Counts frames, for the overlay and for whoever asks, and holds the switches that the entrance's answer
// sets.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Frame {

class PerformMonitor : public Engine::Component {
 public:
  int32_t fps = 0;  // frames in the last full second

  std::string GetFPS() const;  // with what the program uses of the memory

  void OnStart() override;
  void Update() override;

 private:
  double nextTime = 0;
  int32_t frameCount = 0;
};

class DebugManager {
 public:
  DebugManager();

  int32_t FPS() const { return performMonitor ? performMonitor->fps : 0; }
  std::string ShowFPS() const { return performMonitor ? performMonitor->GetFPS() : ""; }

 private:
  Engine::Ref<PerformMonitor> performMonitor;
};

// How much of each kind the map holds at the moment: a place where the map's parts may write it, for whoever
// looks into the running client.
class MapDataDebug : public Engine::Component {
 public:
  static MapDataDebug& Instance();  // on an object of this name

  int32_t cityDataCount = 0, landDataCount = 0, eventDataCount = 0, armyDataCount = 0;
};

struct DebugFlag {
  bool Dev = false, DlcLocal = false;
  Engine::Event<> OnComplete;

  void Initilize();  // switches on what the entrance's "flag_debug" names
};
DebugFlag& TheDebugFlag();

// Marks stretches of work for a profiler to show; the client has none built in.
struct AppProfiler {
  static void BeginSample(const char*) {}
  static void EndSample() {}
};

}  // namespace Frame
