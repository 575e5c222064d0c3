// A value that comes later, or an error in its place. Copies name the same promise.
//
//   Load(address, 3)
//       .Transform([](const LancherLoadData& file) { return ParseServers(file); })
//       .Done([=](const Servers& servers) { ... })
//       .Catch([=](std::exception_ptr error) { ... });
//
// It is settled once. Handlers run inside the call that settles it, in the order in which they were added;
// one that is added later runs at once. What a handler throws reaches whoever settled the promise, and the
// handlers behind it are not called.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace HotFix {

enum class PromiseState : int32_t { Pending, Rejected, Resolved };
const char* ToText(PromiseState state);

std::string MessageOf(const std::exception_ptr& error);

template <class T>
class Promise {
 public:
  using ErrorHandler = std::function<void(const std::exception_ptr&)>;

  static Promise Resolved(T value) {
    Promise promise;
    promise.Resolve(std::move(value));
    return promise;
  }
  static Promise Rejected(const std::exception_ptr& error) {
    Promise promise;
    promise.Reject(error);
    return promise;
  }
  // The values of all, in this order; or the first error.
  static Promise<std::vector<T>> All(const std::vector<Promise>& promises);

  PromiseState CurState() const { return shared->state; }

  void Resolve(T value) const {
    if (CurState() != PromiseState::Pending)
      throw std::logic_error(std::string("Attempt to resolve a promise that is already in state: ") +
                             ToText(CurState()) +
                             ", a promise can only be resolved when it is still in state: Pending");
    auto held = shared;  // a handler may let go of the promise
    held->value = std::make_unique<T>(std::move(value));
    held->state = PromiseState::Resolved;
    Handlers handlers = std::exchange(held->handlers, {});
    for (const auto& handler : handlers.valueCompleted) handler(*held->value);
    for (const auto& handler : handlers.completed) handler();
  }
  void Reject(const std::exception_ptr& error) const {
    if (CurState() != PromiseState::Pending)
      throw std::logic_error(
          std::string("Attempt to reject a promise that is already in state: ") + ToText(CurState()) +
          ", a promise can only be rejected when it is still in state: Pending" + MessageOf(error));
    auto held = shared;
    held->error = error;
    held->state = PromiseState::Rejected;
    Handlers handlers = std::exchange(held->handlers, {});
    for (const auto& handler : handlers.error) handler(error);
  }

  const Promise& Catch(ErrorHandler onError) const {
    if (CurState() == PromiseState::Pending)
      shared->handlers.error.push_back(std::move(onError));
    else if (CurState() == PromiseState::Rejected)
      onError(shared->error);
    return *this;
  }
  // Takes the value, or nothing. Those that take it are called first.
  template <class F>
  const Promise& Done(F onDone) const {
    constexpr bool takesValue = std::is_invocable_v<F, const T&>;
    if (CurState() == PromiseState::Pending) {
      if constexpr (takesValue)
        shared->handlers.valueCompleted.push_back(std::move(onDone));
      else
        shared->handlers.completed.push_back(std::move(onDone));
    } else if (CurState() == PromiseState::Resolved) {
      if constexpr (takesValue)
        onDone(*shared->value);
      else
        onDone();
    }
    return *this;
  }

  // `chain` makes another promise of the value, and the result follows that one.
  template <class F>
  auto Then(F chain) const {
    std::invoke_result_t<F, const T&> result;
    Guard(result, [result, chain](const T& value) {
      chain(value)
          .Catch([result](const std::exception_ptr& error) { result.Reject(error); })
          .Done([result](const auto& next) { result.Resolve(next); });
    });
    return result;
  }
  // `transform` makes another value of it.
  template <class F>
  auto Transform(F transform) const {
    Promise<std::invoke_result_t<F, const T&>> result;
    Guard(result, [result, transform](const T& value) { result.Resolve(transform(value)); });
    return result;
  }

 private:
  struct Handlers {
    std::vector<ErrorHandler> error;
    std::vector<std::function<void(const T&)>> valueCompleted;
    std::vector<std::function<void()>> completed;
  };
  struct Shared {
    PromiseState state = PromiseState::Pending;
    std::unique_ptr<T> value;
    std::exception_ptr error;
    Handlers handlers;
  };

  template <class U, class F>
  void Guard(const Promise<U>& result, F follow) const {
    Catch([result](const std::exception_ptr& error) { result.Reject(error); });
    Done([result, follow](const T& value) {
      try {
        follow(value);
      } catch (...) {
        result.Reject(std::current_exception());
      }
    });
  }

  std::shared_ptr<Shared> shared = std::make_shared<Shared>();
};

template <class T>
Promise<std::vector<T>> Promise<T>::All(const std::vector<Promise>& promises) {
  struct Progress {
    size_t remaining;
    std::vector<T> values;
  };
  auto progress = std::make_shared<Progress>(Progress{promises.size(), std::vector<T>(promises.size())});
  Promise<std::vector<T>> result;
  if (promises.empty()) result.Resolve({});
  for (size_t i = 0; i < promises.size(); i++) {
    promises[i]
        .Catch([result](const std::exception_ptr& error) {
          if (result.CurState() == PromiseState::Pending) result.Reject(error);
        })
        .Done([result, progress, i](const T& value) {
          progress->values[i] = value;
          if (--progress->remaining == 0) result.Resolve(std::move(progress->values));
        });
  }
  return result;
}

}  // namespace HotFix
