// Records come to life and end here, by their description: a class costs no code of its own.
#include <cstring>
#include <new>
#include <optional>

#include "schema/Choice.h"
#include "schema/IMessage.h"
#include "schema/Record.h"
#include "schema/Visit.h"

namespace Schema {
namespace {

template <class T>
void End(void* value) {
  static_cast<T*>(value)->~T();
}

}  // namespace

// All zero bytes are an empty vector, map, optional or shared pointer; only texts and choices need more.
void Construct(void* record, const Description& schema) {
  std::memset(record, 0, schema.size);
  for (uint8_t place : schema.owners) {
    const Field& field = schema.fields[place];
    void* value = static_cast<char*>(record) + field.offset;
    if (field.kind == KindOf(Shape::Plain, Type::Text)) new (value) std::string;
    if (field.Shape() == Shape::OneOf) new (value) Choice;
  }
}

void Destroy(void* record, const Description& schema) {
  using enum Type;
  using enum Shape;
  const void* endedChoice = nullptr;
  for (uint8_t place : schema.owners) {
    const Field& field = schema.fields[place];
    void* value = static_cast<char*>(record) + field.offset;
    switch (field.kind) {
      case KindOf(Plain, Text):
        End<std::string>(value);
        break;
      case KindOf(Plain, Bytes):
        End<std::optional<std::vector<uint8_t>>>(value);
        break;
      case KindOf(Plain, Record):
        End<std::shared_ptr<void>>(value);
        break;
      case KindOf(Wrapped, Text):
        End<std::optional<std::string>>(value);
        break;
      case KindOf(List, Text):
        End<std::vector<std::string>>(value);
        break;
      case KindOf(List, Record):
        End<std::vector<std::shared_ptr<void>>>(value);
        break;
      default:
        if (field.Shape() == List) End<std::vector<char>>(value);
        if (field.Shape() == Shape::Map)
          VisitMap(value, *field.record, [](auto& map) { std::destroy_at(&map); });
        if (field.Shape() == OneOf && value != endedChoice) End<Choice>(value);
        if (field.Shape() == OneOf) endedChoice = value;
    }
  }
}

namespace {

// Stands where a record begins; the allocator gives it the room that the record takes.
struct alignas(8) Start {
  char bytes[8];
};

// Lets std::allocate_shared put counters and record into one piece of memory without knowing the class.
template <class T>
struct RecordAllocator {
  using value_type = T;
  const Description* schema;

  explicit RecordAllocator(const Description& schema) : schema(&schema) {}
  template <class Other>
  RecordAllocator(const RecordAllocator<Other>& other) : schema(other.schema) {}
  T* allocate(size_t) { return static_cast<T*>(::operator new(sizeof(T) + schema->size)); }
  void deallocate(T* memory, size_t) { ::operator delete(memory); }
  void construct(Start* start) { Construct(start, *schema); }
  void destroy(Start* start) { Destroy(start, *schema); }
  bool operator==(const RecordAllocator&) const = default;
};

}  // namespace

std::shared_ptr<void> New(const Description& schema) {
  return std::allocate_shared<Start>(RecordAllocator<Start>(schema));
}

}  // namespace Schema
