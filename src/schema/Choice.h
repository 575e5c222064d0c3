// The one place that the fields of a choice share: the number of the current one and its value. A record
// with a choice has for each of its fields X the members X(), SetX(), ShouldSerializeX() and ResetX().
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <variant>

namespace Schema {

class Choice {
 public:
  int32_t current = 0;  // field number, 0 for none
  std::variant<std::monostate, int32_t, int64_t, float, std::string, std::shared_ptr<void>> value;

  // The field's value, or its default when another field is the current one.
  template <class T>
  T Get(int32_t number) const {
    const T* held = current == number ? std::get_if<T>(&value) : nullptr;
    return held ? *held : T();
  }
  template <class T>
  void Set(int32_t number, T newValue) {
    current = number;
    value = std::move(newValue);
  }
  void Reset(int32_t number) {
    if (current == number) *this = Choice();
  }
};

}  // namespace Schema
