// Records come to life and end here, by their description: a class costs no code of its own.
#include <sanitizer/asan_interface.h>

#include <atomic>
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

struct Heap {
  void* Take(size_t size) { return ::operator new(size); }
  void Return(void* memory, size_t) { ::operator delete(memory); }
  bool operator==(const Heap&) const = default;
};

// Lets std::allocate_shared put counters and record into one piece of memory without knowing the class.
template <class T, class Memory>
struct RecordAllocator {
  using value_type = T;
  const Description* schema;
  [[no_unique_address]] Memory memory;

  RecordAllocator(const Description& schema, Memory memory) : schema(&schema), memory(memory) {}
  template <class Other>
  RecordAllocator(const RecordAllocator<Other, Memory>& other) : schema(other.schema), memory(other.memory) {}
  size_t Size() const { return sizeof(T) - sizeof(Start) + std::max<size_t>(schema->size, sizeof(Start)); }
  T* allocate(size_t) { return static_cast<T*>(memory.Take(Size())); }
  void deallocate(T* place, size_t) { memory.Return(place, Size()); }
  void construct(Start* start) { Construct(start, *schema); }
  void destroy(Start* start) { Destroy(start, *schema); }
  bool operator==(const RecordAllocator&) const = default;
};

// Records of a few numbers end without a description, and are too many to carry one.
template <size_t size>
struct alignas(8) Numbers {
  char bytes[size]{};
};
template <class T, class Memory>
struct NumbersAllocator {
  using value_type = T;
  [[no_unique_address]] Memory memory;

  explicit NumbersAllocator(Memory memory) : memory(memory) {}
  template <class Other>
  NumbersAllocator(const NumbersAllocator<Other, Memory>& other) : memory(other.memory) {}
  T* allocate(size_t) { return static_cast<T*>(memory.Take(sizeof(T))); }
  void deallocate(T* place, size_t) { memory.Return(place, sizeof(T)); }
  bool operator==(const NumbersAllocator&) const = default;
};

template <class Memory>
std::shared_ptr<void> NewIn(Memory memory, const Description& schema) {
  if (schema.owners.empty() && schema.size <= 8)
    return std::allocate_shared<Numbers<8>>(NumbersAllocator<Numbers<8>, Memory>(memory));
  if (schema.owners.empty() && schema.size <= 24)
    return std::allocate_shared<Numbers<24>>(NumbersAllocator<Numbers<24>, Memory>(memory));
  return std::allocate_shared<Start>(RecordAllocator<Start, Memory>(schema, memory));
}

}  // namespace

std::shared_ptr<void> New(const Description& schema) { return NewIn(Heap(), schema); }

// While the pool takes records from the block it counts none of them: `holders` stands at `open`, less the
// records that have ended again. Ending the block leaves as many holders as there are records.
struct RecordPool::Block {
  static constexpr size_t size = 16 << 10;
  static constexpr uint32_t open = 1u << 31;

  std::atomic<uint32_t> holders = open;
  uint32_t records = 0;
  char* free = reinterpret_cast<char*>(this + 1);

  bool HasRoomFor(size_t bytes) const { return free + bytes <= reinterpret_cast<const char*>(this) + size; }
  void Leave(uint32_t count) {
    if (holders.fetch_sub(count, std::memory_order_acq_rel) == count) ::operator delete(this);
  }
};

namespace {

// Records that were read together mostly end one after another. Each thread counts those of one block and
// lets them leave together, when a record of another block ends or the thread does: the counter that threads
// share costs as much as all else about a record's end. Without a destructor, because records end even after
// the main thread's destructors have run.
struct Leaving {
  RecordPool::Block* block;
  uint32_t count;

  void TurnTo(RecordPool::Block* next);
};
constinit thread_local Leaving leaving{};

void Leaving::TurnTo(RecordPool::Block* next) {
  struct AtEnd {
    ~AtEnd() { leaving.TurnTo(nullptr); }
  };
  thread_local AtEnd atEnd;
  if (block) block->Leave(count);
  *this = {next, 0};
}

struct InBlock {
  RecordPool::Block* block;
  void* Take(size_t size) {
    ++block->records;
    return std::exchange(block->free, block->free + (size + 7) / 8 * 8);
  }
  void Return([[maybe_unused]] void* memory, [[maybe_unused]] size_t size) {
    ASAN_POISON_MEMORY_REGION(memory, size);
    if (leaving.block != block) leaving.TurnTo(block);
    ++leaving.count;
  }
  bool operator==(const InBlock&) const = default;
};

// What std::allocate_shared puts beside a record, and more.
constexpr size_t besideRecord = 64;

}  // namespace

std::shared_ptr<void> RecordPool::New(const Description& schema) {
  size_t size = schema.size + besideRecord;
  if (size > Block::size / 8) return Schema::New(schema);
  if (!block || !block->HasRoomFor(size)) {
    EndBlock();
    block = new (::operator new(Block::size)) Block();
  }
  return NewIn(InBlock{block}, schema);
}

void RecordPool::EndBlock() {
  if (block) block->Leave(Block::open - block->records);
}

std::string NameOf(const Enumeration& enumeration, int32_t value) {
  for (const Enumeration::Member& member : enumeration.members)
    if (member.value == value) return std::string(member.name);
  return std::to_string(value);
}

}  // namespace Schema
