// What one merge changed in the player's state: for each change its path from the root of the state, its
// kind, and the values before and after.
#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "schema/IMessage.h"

namespace Game::Protocols {

// One step of a path: a field, written ModelsSchema::Player::bagModule, or the key of a map entry. Steps of
// different kinds are never equal: write an int64_t for a key of a map with such keys.
class PathElement {
 public:
  template <class Field>
  requires std::is_enum_v<Field>
  PathElement(Field field) : PathElement(RecordOf(field), static_cast<int32_t>(field)) {}
  PathElement(const Schema::Description& record, int32_t place) : value(FieldPlace{&record, place}) {}
  PathElement(int32_t key) : value(key) {}
  PathElement(int64_t key) : value(key) {}
  PathElement(std::string key) : value(std::move(key)) {}
  PathElement(std::string_view key) : value(std::string(key)) {}
  PathElement(const char* key) : value(std::string(key)) {}

  bool operator==(const PathElement&) const = default;
  std::string ToText() const;

  struct Hash {
    size_t operator()(const PathElement& element) const;
  };

 private:
  struct FieldPlace {
    const Schema::Description* record;
    int32_t place;
    bool operator==(const FieldPlace&) const = default;
  };
  std::variant<FieldPlace, int32_t, int64_t, std::string> value;
};
using Path = std::vector<PathElement>;
std::string ToText(const Path& path);  // "bagModule.bags.1.items"

// A number, text, record, map container or list of the state, or none.
class EventValue {
 public:
  EventValue() = default;
  template <class T>
  requires std::is_arithmetic_v<T>
  EventValue(T number) : value(number) {}
  EventValue(std::string text) : value(std::move(text)) {}
  EventValue(IMessage record) {
    if (record) value = std::move(record);
  }
  // The elements that a list container of the state holds.
  static EventValue ListOf(const std::shared_ptr<void>& container, const Schema::Description& schema);

  bool IsNone() const { return value.index() == 0; }

  // As<int64_t>() gives an optional, As<MHeroData>() and As<std::vector<...>>() a shared pointer. It is empty
  // when this is of another type.
  template <class T>
  std::optional<T> As() const {
    const T* held = std::get_if<T>(&value);
    return held ? std::optional(*held) : std::nullopt;
  }
  template <Schema::Described T>
  std::shared_ptr<T> As() const {
    const IMessage* held = std::get_if<IMessage>(&value);
    return held ? held->As<T>() : nullptr;
  }
  template <class T>
  requires std::is_same_v<T, std::vector<typename T::value_type>>
  std::shared_ptr<T> As() const {
    const List* held = std::get_if<List>(&value);
    return held && IsElement(*held->elements, static_cast<typename T::value_type*>(nullptr))
               ? std::static_pointer_cast<T>(held->datas)
               : nullptr;
  }

 private:
  struct List {
    std::shared_ptr<void> datas;
    const Schema::Field* elements;
  };
  template <class T>
  static bool IsElement(const Schema::Field& field, std::shared_ptr<T>*) {
    return field.Type() == Schema::Type::Record && field.record == &T::schema;
  }
  static bool IsElement(const Schema::Field& field, int32_t*) { return field.Type() == Schema::Type::Int32; }
  static bool IsElement(const Schema::Field& field, std::string*) {
    return field.Type() == Schema::Type::Text;
  }

  std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, IMessage, List> value;
};

enum class DiffType : int32_t { Add, Update, Del };

struct EventParam {
  EventValue OldValue, NewValue;
  EventValue Key;  // of the map entry that changed

  static EventParam Values(EventValue oldValue, EventValue newValue) {
    return {std::move(oldValue), std::move(newValue), {}};
  }
  static EventParam KeyAndValues(EventValue key, EventValue oldValue, EventValue newValue) {
    return {std::move(oldValue), std::move(newValue), std::move(key)};
  }
};

struct DiffEvent {
  Path Hierarchys;
  Protocols::DiffType DiffType;
  EventParam Param;
};

// Each merge describes its changes by paths within its own record; the merge around it puts the way to that
// record in front.
class DiffEvents {
 public:
  std::vector<DiffEvent> Events;

  void AddEvent(PathElement hierarchy, DiffType diffType, EventParam param);
  void AddSubEvent(PathElement hierarchy, PathElement subHierarchy, DiffType diffType, EventParam param);
  void HierarchyUp(const PathElement& hierarchy);
  void MergeSubEvents(const PathElement& hierarchy, DiffEvents events);
};

}  // namespace Game::Protocols
