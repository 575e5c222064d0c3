// A message or record of whatever class, shared by all who hold it, together with its description. This is
// how the network, processors and events pass messages around:
//
//   NetManager::Send(CgItemUse{.id = item, .count = 1});
//   if (auto login = message.As<GcLogin>()) ...      // none when it is a message of another class
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "schema/Description.h"

class CodedInputStream;
class CodedOutputStream;

namespace Schema {

// A generated class, not one that builds on it.
template <class T>
concept Described = std::is_aggregate_v<T> && requires {
  { T::schema } -> std::convertible_to<const Description&>;
};

// A new record with every field at its default.
std::shared_ptr<void> New(const Description& schema);
template <Described T>
std::shared_ptr<T> New() {
  return std::static_pointer_cast<T>(New(T::schema));
}
// The same with values: Schema::New(MRewardData{.type = 3, .amount = 5})
template <Described T>
std::shared_ptr<T> New(T values) {
  auto record = New<T>();
  *record = std::move(values);
  return record;
}

}  // namespace Schema

class IMessage {
 public:
  IMessage() = default;
  IMessage(std::nullptr_t) {}
  template <Schema::Described T>
  IMessage(std::shared_ptr<T> message) : IMessage(std::move(message), T::schema) {}
  template <Schema::Described T>
  IMessage(T message) : IMessage(Schema::New(std::move(message))) {}
  IMessage(std::shared_ptr<void> record, const Schema::Description& schema)
      : record(std::move(record)), schema(this->record ? &schema : nullptr) {}

  explicit operator bool() const { return record != nullptr; }
  template <Schema::Described T>
  bool Is() const {
    return schema == &T::schema;
  }
  // The message itself, not a copy, or none.
  template <Schema::Described T>
  std::shared_ptr<T> As() const {
    return Is<T>() ? std::static_pointer_cast<T>(record) : nullptr;
  }

  const Schema::Description* Description() const { return schema; }  // none without a message
  void* Record() const { return record.get(); }

  // Every field that is not at its default, onto the writer.
  void Encode(CodedOutputStream& writer) const;
  // Replaces all that the message holds. Throws InvalidProtocolBufferException on bytes that are no message.
  void Decode(CodedInputStream& reader);

  // Whether both are the same object; Schema::Equal compares what is in them.
  bool operator==(const IMessage&) const = default;

 private:
  std::shared_ptr<void> record;
  const Schema::Description* schema = nullptr;
};
