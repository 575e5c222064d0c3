// Records as JSON: an object with the fields' names in their order, numbers and enumerations as numbers, maps
// as objects with their keys as texts, null for what is absent. Numbers that share a column of a
// configuration table are an array.
#pragma once

#include "engine/base/Json.h"
#include "schema/IMessage.h"

namespace Schema {

Engine::Json ToJson(const void* record, const Description& schema);
// By name: members that the record does not have are ignored, and fields that the JSON does not have stay.
void FromJson(const Engine::Json& json, void* record, const Description& schema);

template <Described T>
Engine::Json ToJson(const T& record) {
  return ToJson(&record, T::schema);
}
template <Described T>
T FromJson(const Engine::Json& json) {
  T record;
  FromJson(json, &record, T::schema);
  return record;
}

// For logs, without passwords and the like: Game.Protocols.CgEnterMap{"x":3,"y":5}
std::string ToText(const IMessage& message);
Engine::Json ToJsonWithoutSecrets(const IMessage& message);

// Whether both are of one class and a peer would read the same from them.
bool Equal(const IMessage& a, const IMessage& b);

}  // namespace Schema
