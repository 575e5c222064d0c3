// For the functions that walk records by their description: calls `visit` with a map as what it is.
// Shared pointers to records, and maps and lists of them, look alike whatever the class; these functions see
// them as pointers to void.
#pragma once

#include <memory>
#include <string>

#include "schema/Description.h"
#include "schema/Map.h"

namespace Schema {

template <class Key, class Visit>
decltype(auto) VisitMapOf(void* map, Type value, Visit&& visit) {
  switch (value) {
    case Type::Int64:
      return visit(*static_cast<Map<Key, int64_t>*>(map));
    case Type::Bool:
      return visit(*static_cast<Map<Key, bool>*>(map));
    case Type::Double:
      return visit(*static_cast<Map<Key, double>*>(map));
    case Type::Text:
      return visit(*static_cast<Map<Key, std::string>*>(map));
    case Type::Record:
      return visit(*static_cast<Map<Key, std::shared_ptr<void>>*>(map));
    default:
      return visit(*static_cast<Map<Key, int32_t>*>(map));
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

}  // namespace Schema
