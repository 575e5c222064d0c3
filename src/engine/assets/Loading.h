// An operation under way, such as a load. Ask it once a frame, or await it in a routine:
//
//   auto loading = Resources::LoadAsync<Texture>("Res/Map/Sea");
//   Wait wait = WaitWhile([=] { return !loading->done; });
//   co_await wait;
//
// It never completes in the frame in which it starts, and it runs to its end without being held. While the
// clock is manual a frame waits for the other threads, so that a test sees the same frames every time.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Ref.h"

namespace Engine {

class Operation {
 public:
  bool done = false;
  float progress = 0;
  std::string error;  // empty when all went well

  virtual ~Operation() = default;
  // For whoever cannot wait for frames: returns when it is done.
  void Finish();

 protected:
  friend class Operations;
  // Called once a frame until it sets `done`; `wait` allows it to block.
  virtual void Step(bool wait) = 0;
};

void StartOperation(std::shared_ptr<Operation> operation);

template <class T>
class Loading : public Operation {
 public:
  Ref<T> result;
};

}  // namespace Engine
