// The gateway side's way to the main thread, and the threads that it lets run beside it. What is posted here
// waits until the gateway side has started; whoever cannot wait posts to the frame loop.
#pragma once

#include <functional>
#include <stop_token>

namespace QVW {

struct ThreadMgr {
  static void Init();                                         // on the main thread, before any other use
  static void FixedUpdate();                                  // once a frame: runs what was posted
  static void RunInMainThread(std::function<void()> action);  // from any thread
  static bool IsMainThread();

  using ThreadFunction = std::function<void(std::stop_token)>;
  // The thread's number, or 0 when there can be none. It ends by itself or, once closed, when it next looks
  // at its token; nobody waits for it before the end of the program.
  static int32_t OpenThread(ThreadFunction function);
  static void CloseThread(int32_t thread);
  static void CloseThreadAll();
};

}  // namespace QVW
