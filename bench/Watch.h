// Tells of each frame in which the main thread works for longer than MILLISECONDS, 30 when not given, and of the
// calls that took the time. A thousand times a second it looks at what the main thread is doing. What a frame
// destroys counts for the next one.
#pragma once

#include <benchmark/benchmark.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <iostream>
#include <map>
#include <sstream>
#include <thread>
#include <unordered_map>

#include "engine/base/Event.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"

class Watch {
 public:
  Watch() {
    void* first[1];
    backtrace(first, 1);  // loads what it needs, which a signal handler may not
    watch = this;
    last = WorkOfMainThread();
    struct sigaction look{};
    look.sa_handler = [](int) { watch->Look(); };
    look.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &look, nullptr);
    thread = std::thread([this, main = pthread_self()] {
      for (; !isOver; std::this_thread::sleep_for(std::chrono::milliseconds(1))) pthread_kill(main, SIGPROF);
    });
    token = Engine::Loop().Add(Engine::Stage::FrameEnd, [this] { EndFrame(); });
  }
  ~Watch() {
    isOver = true;
    thread.join();
    signal(SIGPROF, SIG_IGN);
    Engine::Loop().Remove(Engine::Stage::FrameEnd, token);
  }
  void Tell(benchmark::State& state) const {
    state.counters["frames"] = frames;
    state.counters["over 30"] = over30;
    state.counters["over 50"] = over50;
    state.counters["worst"] = worst;
  }

 private:
  struct Sight {
    double time;
    int depth;
    std::array<void*, 120> calls;  // the innermost first
  };
  using Sights = std::vector<const Sight*>;

  static double WorkOfMainThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
  }
  void Look() {
    const size_t place = count;
    if (place == seen.size()) return;
    const double now = WorkOfMainThread();
    seen[place].time = now - last;
    last = now;
    seen[place].depth = backtrace(seen[place].calls.data(), static_cast<int>(seen[place].calls.size()));
    count = place + 1;
  }
  void EndFrame() {
    const size_t end = count;
    frames++;
    double time = 0;
    for (size_t i = 0; i < end; i++) time += seen[i].time;
    if (time > 30) {
      // What touches and looks at the game between two frames is no part of them.
      Sights sights;
      time = 0;
      for (size_t i = 0; i < end; i++) {
        if (!IsInFrame(seen[i])) continue;
        sights.push_back(&seen[i]);
        time += seen[i].time;
      }
      over30 += time > 30;
      over50 += time > 50;
      if (time > limit) {
        std::cout << static_cast<int>(time) << " ms in frame " << frames;
        Tell(sights, 2, time / 6);
        std::cout << std::endl;
      }
    }
    worst = std::max(worst, time);
    count = 0;
    last = WorkOfMainThread();
  }

  // How many calls lie below the frame's own. Who called generated code, which draws, can't be seen.
  static int DepthInFrame(const Sight& sight) {
    for (int i = sight.depth; i-- > 0;)
      if (NameOf(sight.calls[i]) == "Engine::FrameLoop::RunFrame()") return i;
    return sight.depth;
  }
  static bool IsInFrame(const Sight& sight) {
    return DepthInFrame(sight) < sight.depth || sight.depth == 0 ||
           NameOf(sight.calls[sight.depth - 1]) != "_start";
  }
  // The calls that took at least `least` of it, each below its caller.
  static void Tell(const Sights& sights, int depth, double least, const std::string& caller = "") {
    std::map<std::string, std::pair<double, Sights>> calls;
    for (const Sight* sight : sights) {
      const int place = DepthInFrame(*sight) + 1 - depth;
      if (place < 2) continue;  // the handler, and the signal's frame
      auto& [time, below] = calls[NameOf(sight->calls[place])];
      time += sight->time;
      below.push_back(sight);
    }
    for (const auto& [name, call] : calls) {
      if (call.first < least) continue;
      if (name != caller)
        std::cout << "\n"
                  << std::string(depth, ' ') << static_cast<int>(call.first) << " " << name.substr(0, 150);
      Tell(call.second, depth + 1, least, name);
    }
  }

  static const std::string& NameOf(void* call) {
    static std::unordered_map<void*, std::string> names;
    std::string& name = names[call];
    if (!name.empty()) return name;
    Dl_info place{};
    if (!dladdr(call, &place)) return name = "generated code";
    static const void* const program = [] {
      Dl_info own{};
      dladdr(reinterpret_cast<void*>(&WorkOfMainThread), &own);
      return own.dli_fbase;
    }();
    if (place.dli_fbase == program) {
      static const std::map<uintptr_t, std::string> functions = Functions();
      const auto next =
          functions.upper_bound(reinterpret_cast<uintptr_t>(call) - reinterpret_cast<uintptr_t>(program));
      return name = next == functions.begin() ? "?" : std::prev(next)->second;
    }
    return name = std::filesystem::path(place.dli_fname).filename();
  }
  // Of this program, by their places in it.
  static std::map<uintptr_t, std::string> Functions() {
    std::map<uintptr_t, std::string> functions;
    const std::string command =
        "nm -C --defined-only " + std::filesystem::read_symlink("/proc/self/exe").string();
    FILE* list = popen(command.c_str(), "r");
    char line[4096];
    while (list && fgets(line, sizeof(line), list)) {
      char* end = nullptr;
      const uintptr_t place = strtoull(line, &end, 16);
      if (end[0] != ' ' || !strchr("tTwW", end[1])) continue;
      std::string name(end + 3);
      name.pop_back();
      functions[place] = std::move(name);
    }
    if (list) pclose(list);
    return functions;
  }

  static inline Watch* watch = nullptr;
  const double limit = std::getenv("MILLISECONDS") ? std::atof(std::getenv("MILLISECONDS")) : 30;
  std::vector<Sight> seen{3000};
  std::atomic<size_t> count = 0;
  double last = 0, worst = 0;
  int frames = 0, over30 = 0, over50 = 0;
  std::atomic<bool> isOver = false;
  std::thread thread;
  Engine::Token token = 0;
};
