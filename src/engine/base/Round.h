// One round of calls, in which nobody's failure costs another one his turn. The first exception is kept for
// whoever began the round; later ones are logged.
//
//   Round round;
//   for (const auto& call : calls) round.Call([&] { call(news); });
//   round.End();  // throws the first one again
#pragma once

#include <exception>

namespace Engine {

class Round {
 public:
  template <class F>
  void Call(F&& call) {
    try {
      call();
    } catch (...) {
      Keep();
    }
  }
  void End() const {
    if (first) std::rethrow_exception(first);
  }

 private:
  void Keep();  // in a catch block
  std::exception_ptr first;
};

}  // namespace Engine
