// Callbacks that can be compared and removed again, and the lists that raise them.
//
//   Event<int> levelChanged;
//   levelChanged.Add({this, &Panel::OnLevel});       levelChanged.Remove({this, &Panel::OnLevel});
//   Token token = levelChanged.Add([](int level) { ... });      levelChanged.Remove(token);
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Round.h"

namespace Engine {

// Equal to another one of the same object and method, or, made from a function, to its own copies.
template <class... Arguments>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class T, class Base>
  requires std::is_convertible_v<T*, Base*>
  Callback(T* object, void (Base::*method)(Arguments...)) : object(static_cast<Base*>(object)) {
    static_assert(sizeof(method) <= sizeof(methodBytes));
    std::memcpy(methodBytes.data(), &method, sizeof(method));
    Base* base = object;
    function = std::make_shared<const Function>(
        [base, method](Arguments... arguments) { (base->*method)(std::forward<Arguments>(arguments)...); });
  }
  template <class F>
  requires(std::is_invocable_v<F, Arguments...> && !std::is_same_v<std::decay_t<F>, Callback>)
  Callback(F&& call) : function(std::make_shared<const Function>(std::forward<F>(call))) {}

  explicit operator bool() const { return function != nullptr; }
  void operator()(Arguments... arguments) const {
    if (!function) return;
    auto held = function;  // the callback may be replaced by what it calls
    (*held)(std::forward<Arguments>(arguments)...);
  }
  bool operator==(const Callback& other) const {
    return object ? object == other.object && methodBytes == other.methodBytes : function == other.function;
  }

 private:
  using Function = std::function<void(Arguments...)>;
  const void* object = nullptr;
  std::array<char, 2 * sizeof(void*)> methodBytes{};
  std::shared_ptr<const Function> function;
};

using Token = uint64_t;

// Raising walks a copy: a handler may add and remove handlers, which counts from the next raise on.
// All handlers are called, whichever fail; the first exception then goes to whoever raised the event.
template <class... Arguments>
class Event {
 public:
  using Handler = Callback<Arguments...>;

  Token Add(Handler handler) {
    Change().push_back({++lastToken, std::move(handler)});
    return lastToken;
  }
  // Removes the last equal handler; does nothing when there is none.
  void Remove(const Handler& handler) {
    RemoveLast([&](const Entry& entry) { return entry.handler == handler; });
  }
  void Remove(Token token) {
    RemoveLast([&](const Entry& entry) { return entry.token == token; });
  }
  void Set(Handler handler) {
    Clear();
    if (handler) Add(std::move(handler));
  }
  void Clear() { entries = nullptr; }
  bool Empty() const { return !entries || entries->empty(); }
  size_t Count() const { return entries ? entries->size() : 0; }
  bool Contains(const Handler& handler) const {
    return entries && std::any_of(entries->begin(), entries->end(),
                                  [&](const Entry& entry) { return entry.handler == handler; });
  }

  void operator()(Arguments... arguments) const {
    auto copy = entries;
    if (!copy) return;
    Round round;
    for (const Entry& entry : *copy) round.Call([&] { entry.handler(arguments...); });
    round.End();
  }

 private:
  struct Entry {
    Token token;
    Handler handler;
  };
  using Entries = std::vector<Entry>;

  // The list that a running raise holds stays as it is.
  Entries& Change() {
    if (!entries) entries = std::make_shared<Entries>();
    if (entries.use_count() > 1) entries = std::make_shared<Entries>(*entries);
    return *entries;
  }
  template <class Test>
  void RemoveLast(Test test) {
    if (!entries) return;
    for (size_t i = entries->size(); i-- > 0;) {
      if (!test((*entries)[i])) continue;
      Entries& changed = Change();
      changed.erase(changed.begin() + i);
      return;
    }
  }

  std::shared_ptr<Entries> entries;
  Token lastToken = 0;
};

}  // namespace Engine
