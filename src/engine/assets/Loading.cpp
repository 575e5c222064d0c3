/*
 * Steps operations once a frame until they are done. StartOperation lists one with the number of
 * the current frame; RunFrame steps those from earlier frames and then drops the finished ones.
 * Finish instead steps one in a loop, allowed to block, without waiting for frames. An exception
 * in a step ends the operation, with its text as the error.
 */
#include "engine/assets/Loading.h"

#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"

namespace Engine {

class Operations {
 public:
  Operations() { Loop().Add(Stage::PostedResults, {this, &Operations::RunFrame}); }

  void Start(std::shared_ptr<Operation> operation) {
    running.push_back({std::move(operation), Time().frame});
  }

  static void Step(Operation& operation, bool wait) {
    // Finish may have completed it while it was still listed.
    if (operation.done) return;
    try {
      operation.Step(wait);
    } catch (const std::exception& exception) {
      operation.error = exception.what();
      operation.done = true;
      LogError(operation.error);
    }
    if (operation.done) operation.progress = 1;
  }

 private:
  struct Running {
    std::shared_ptr<Operation> operation;
    int64_t startFrame;
  };

  void RunFrame() {
    // Whoever is told of an end may start others.
    for (size_t i = 0, count = running.size(); i < count; i++) {
      // A copy, as an operation started during the step can move the vector's elements.
      Running step = running[i];
      if (step.startFrame < Time().frame) Step(*step.operation, Time().IsManual());
    }
    std::erase_if(running, [](const Running& entry) { return entry.operation->done; });
  }

  std::vector<Running> running;
};

namespace {
constinit Global<Operations> operations;
}

void StartOperation(std::shared_ptr<Operation> operation) { operations->Start(std::move(operation)); }

void Operation::Finish() {
  while (!done) Operations::Step(*this, true);
}

}  // namespace Engine
