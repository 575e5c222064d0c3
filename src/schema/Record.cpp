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

void EndList(void* list, Type type) {
  if (type == Type::Text) return End<std::vector<std::string>>(list);
  if (type == Type::Record) return End<std::vector<std::shared_ptr<void>>>(list);
  End<std::vector<char>>(list);
}

}  // namespace

// All zero bytes are an empty vector, map, optional or shared pointer; only texts and choices need more.
void Construct(void* record, const Description& schema) {
  std::memset(record, 0, schema.size);
  for (const Field& field : schema.fields) {
    void* value = static_cast<char*>(record) + field.offset;
    if (field.kind == KindOf(Shape::Plain, Type::Text)) new (value) std::string;
    if (field.Shape() == Shape::OneOf) new (value) Choice;
  }
}

void Destroy(void* record, const Description& schema) {
  const Choice* ended = nullptr;
  for (const Field& field : schema.fields) {
    void* value = static_cast<char*>(record) + field.offset;
    switch (field.Shape()) {
      case Shape::Plain:
        if (field.Type() == Type::Text) End<std::string>(value);
        if (field.Type() == Type::Bytes) End<std::optional<std::string>>(value);
        if (field.Type() == Type::Record) End<std::shared_ptr<void>>(value);
        break;
      case Shape::Wrapped:
        if (field.Type() == Type::Text) End<std::optional<std::string>>(value);
        break;
      case Shape::List:
        EndList(value, field.Type());
        break;
      case Shape::Map:
        VisitMap(value, *field.record, [](auto& map) { std::destroy_at(&map); });
        break;
      case Shape::OneOf:
        if (value != ended) End<Choice>(value);
        ended = static_cast<Choice*>(value);
        break;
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
