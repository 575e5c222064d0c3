// Process-wide state that changes. A Global is made on first use; ResetGlobals destroys all of them in
// reverse order of their making, between tests and at the end of the program.
//
//   constinit Global<Preferences> preferences;      preferences->SetInt("volume", 3);
#pragma once

#include <memory>
#include <stdexcept>

namespace Engine {

class GlobalSlot {
 protected:
  constexpr GlobalSlot() = default;
  ~GlobalSlot() = default;
  void Link();

 private:
  friend void ResetGlobals();
  virtual void Destroy() = 0;
  GlobalSlot* madeBefore = nullptr;
};

void ResetGlobals();

template <class T>
class Global final : GlobalSlot {
 public:
  constexpr Global() = default;
  Global(const Global&) = delete;

  T& operator*() {
    if (!value) Make();
    return *value;
  }
  T* operator->() { return &**this; }
  bool Exists() const { return value != nullptr; }

 private:
  void Make() {
    if (making) throw std::logic_error("A global is used while it is being made");
    making = true;
    try {
      value = new T();
    } catch (...) {
      making = false;
      throw;
    }
    making = false;
    Link();
  }
  void Destroy() override {
    T* old = value;
    delete old;
    value = nullptr;
  }

  T* value = nullptr;
  bool making = false;
};

// Keeps a thing until ResetGlobals, for what is not the only one of its slot.
template <class T>
T& KeepGlobal(std::unique_ptr<T> thing) {
  struct Kept final : GlobalSlot {
    explicit Kept(std::unique_ptr<T> thing) : thing(std::move(thing)) { Link(); }
    void Destroy() override { delete this; }
    std::unique_ptr<T> thing;
  };
  return *(new Kept(std::move(thing)))->thing;
}

}  // namespace Engine
