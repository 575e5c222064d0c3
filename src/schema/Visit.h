// For the functions that walk records by their description: they call `visit` with a value as what it is.
//
// Shared pointers to records, and maps and lists of them, look alike whatever the class; these functions see
// them as pointers to void.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/base/OrderedMap.h"
#include "schema/Choice.h"
#include "schema/Description.h"

namespace Schema {

template <class Key, class Visit>
decltype(auto) VisitMapOf(void* map, Type value, Visit&& visit) {
  switch (value) {
    case Type::Int64:
      return visit(*static_cast<Engine::OrderedMap<Key, int64_t>*>(map));
    case Type::Bool:
      return visit(*static_cast<Engine::OrderedMap<Key, bool>*>(map));
    case Type::Double:
      return visit(*static_cast<Engine::OrderedMap<Key, double>*>(map));
    case Type::Text:
      return visit(*static_cast<Engine::OrderedMap<Key, std::string>*>(map));
    case Type::Record:
      return visit(*static_cast<Engine::OrderedMap<Key, std::shared_ptr<void>>*>(map));
    default:
      return visit(*static_cast<Engine::OrderedMap<Key, int32_t>*>(map));
  }
}

template <class Visit>
decltype(auto) VisitMap(void* map, const Description& entry, Visit&& visit) {
  Type value = entry.fields[1].Type();
  switch (entry.fields[0].Type()) {
    case Type::Int64:
      return VisitMapOf<int64_t>(map, value, visit);
    case Type::Text:
      return VisitMapOf<std::string>(map, value, visit);
    default:
      return VisitMapOf<int32_t>(map, value, visit);
  }
}

// Holder is what holds the values: std::type_identity_t, std::optional or std::vector.
template <template <class...> class Holder, class Visit>
decltype(auto) VisitHeld(void* value, Type type, Visit&& visit) {
  switch (type) {
    case Type::Int64:
    case Type::SInt64:
      return visit(*static_cast<Holder<int64_t>*>(value));
    case Type::Float:
      return visit(*static_cast<Holder<float>*>(value));
    case Type::Double:
      return visit(*static_cast<Holder<double>*>(value));
    case Type::Text:
      return visit(*static_cast<Holder<std::string>*>(value));
    case Type::Record:
      return visit(*static_cast<Holder<std::shared_ptr<void>>*>(value));
    default:
      return visit(*static_cast<Holder<int32_t>*>(value));
  }
}

// Gives a list of tuples as many new ones as asked for, and tells where the first is. They stand side by
// side, each of the size that their description has.
char* ResizeTuples(void* list, const Description& tuple, size_t count);
// The tuples that a field holds, or the one that it is.
inline std::span<const char> TuplesIn(const void* record, const Field& field) {
  const char* value = static_cast<const char*>(record) + field.offset;
  if (field.Shape() == Shape::Plain) return {value, field.record->size};
  return *reinterpret_cast<const std::vector<char>*>(value);
}

// Any field but a tuple: a number, text, bytes or shared pointer, an optional or vector of them, a map, or
// the choice that the field is one of.
template <class Visit>
decltype(auto) VisitField(void* record, const Field& field, Visit&& visit) {
  void* value = static_cast<char*>(record) + field.offset;
  if (field.Type() == Type::Tuple) throw std::logic_error("Tuples are walked as records within the row");
  switch (field.Shape()) {
    case Shape::Map:
      return VisitMap(value, *field.record, visit);
    case Shape::OneOf:
      return visit(*static_cast<Choice*>(value));
    case Shape::List:
      return VisitHeld<std::vector>(value, field.Type(), visit);
    case Shape::Wrapped:
      if (field.Type() == Type::Bool) return visit(*static_cast<std::optional<bool>*>(value));
      return VisitHeld<std::optional>(value, field.Type(), visit);
    case Shape::Plain:
      break;
  }
  switch (field.Type()) {
    case Type::Bool:
      return visit(*static_cast<bool*>(value));
    case Type::UInt32:
      return visit(*static_cast<uint32_t*>(value));
    case Type::Bytes:
      return visit(*static_cast<std::optional<std::vector<uint8_t>>*>(value));
    default:
      return VisitHeld<std::type_identity_t>(value, field.Type(), visit);
  }
}

}  // namespace Schema
