// What a row shows: any record, shared with whoever else holds it, or a plain value. A datum equals its own
// copies and no other, however alike.
//
//   list.SetDataList(MakeDataList(soldiers));             // of std::shared_ptr<SoldierViewModel>
//   if (auto* soldier = row.Data().As<SoldierViewModel>()) ...
#pragma once

#include <memory>
#include <ranges>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace HotFix_Project {

class Datum {
 public:
  Datum() = default;
  Datum(std::nullptr_t) {}
  template <class T>
  Datum(std::shared_ptr<T> record)
      : type(record ? &typeid(T*) : nullptr),
        thing(std::const_pointer_cast<std::remove_const_t<T>>(record)) {}
  template <class T>
  static Datum Of(T value) {
    return std::make_shared<T>(std::move(value));
  }

  explicit operator bool() const { return thing != nullptr; }
  bool operator==(const Datum& other) const { return thing == other.thing; }
  // None when it is of another type than the one it was made with.
  template <class T>
  T* As() const {
    bool fits = type && (*type == typeid(T*) || *type == typeid(std::remove_const_t<T>*));
    return fits ? static_cast<T*>(thing.get()) : nullptr;
  }

 private:
  const std::type_info* type = nullptr;
  std::shared_ptr<void> thing;
};

// A list shares its data with its owner, who may change it and then calls InvalidateData.
using ItemDataList = std::shared_ptr<std::vector<Datum>>;

template <std::ranges::input_range Range>
ItemDataList MakeDataList(Range&& records) {
  auto data = std::make_shared<std::vector<Datum>>();
  if constexpr (std::ranges::sized_range<Range>) data->reserve(std::ranges::size(records));
  for (auto&& record : records) {
    if constexpr (std::is_convertible_v<decltype(record), Datum>) {
      data->push_back(record);
    } else {
      data->push_back(Datum::Of(std::decay_t<decltype(record)>(record)));
    }
  }
  return data;
}

}  // namespace HotFix_Project
