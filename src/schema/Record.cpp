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

// All zero bytes are an empty vector, map, optional, shared pointer or choice; only texts need more.
void Construct(void* record, const Description& schema) {
  std::memset(record, 0, schema.size);
  for (uint8_t place : schema.owners) {
    const Field& field = schema.fields[place];
    void* value = static_cast<char*>(record) + field.offset;
    if (field.kind == KindOf(Shape::Plain, Type::Text)) new (value) std::string;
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

template <size_t size>
static char* Resize(void* list, size_t count) {
  auto& tuples = *static_cast<std::vector<std::array<char, size>>*>(list);
  tuples.assign(count, {});
  return reinterpret_cast<char*>(tuples.data());
}

char* ResizeTuples(void* list, const Description& tuple, size_t count) {
  if (tuple.size == 8) return Resize<8>(list, count);
  if (tuple.size == 12) return Resize<12>(list, count);
  if (tuple.size == 16) return Resize<16>(list, count);
  throw std::logic_error("No tuple has this size");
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
  T* allocate(size_t) {
    return static_cast<T*>(
        ::operator new(sizeof(T) - sizeof(Start) + std::max<size_t>(schema->size, sizeof(Start))));
  }
  void deallocate(T* memory, size_t) { ::operator delete(memory); }
  void construct(Start* start) { Construct(start, *schema); }
  void destroy(Start* start) { Destroy(start, *schema); }
  bool operator==(const RecordAllocator&) const = default;
};

// Records of a few numbers end without a description, and are too many to carry one.
template <size_t size>
std::shared_ptr<void> NewNumbers() {
  struct alignas(8) Numbers {
    char bytes[size]{};
  };
  return std::make_shared<Numbers>();
}

}  // namespace

std::shared_ptr<void> New(const Description& schema) {
  if (schema.owners.empty() && schema.size <= 8) return NewNumbers<8>();
  if (schema.owners.empty() && schema.size <= 24) return NewNumbers<24>();
  return std::allocate_shared<Start>(RecordAllocator<Start>(schema));
}

std::string NameOf(const Enumeration& enumeration, int32_t value) {
  for (const Enumeration::Member& member : enumeration.members)
    if (member.value == value) return std::string(member.name);
  return std::to_string(value);
}

}  // namespace Schema
