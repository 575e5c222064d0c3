// A map whose entries keep the order in which they came: a vector of them, with a hash index once there are more
// than a few. Adding moves entries, so hold no reference to one meanwhile, and add none during a walk. Removing
// moves none, also during a walk.
//
//   for (auto& [id, hero] : heroes) ...      if (auto* hero = heroes.Find(id)) ...
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

// Not to be guessed from outside: a peer can't choose keys that all collide.
uint64_t HashOf(std::string_view key);
uint64_t HashOf(uint64_t key);
template <class Key>
requires(!std::is_convertible_v<const Key&, std::string_view>)
uint64_t HashOf(const Key& key) {
  return HashOf(static_cast<uint64_t>(std::hash<Key>()(key)));
}

// Where the entries of one map are, by hash, and which places are empty since a removal.
class MapIndex {
 public:
  // The place of the entry that `same` accepts, or -1.
  template <class Same>
  int64_t Find(uint64_t hash, Same same) const {
    for (size_t slot = hash & mask; slots[slot]; slot = (slot + 1) & mask) {
      if (uint32_t place = slots[slot] - 1; same(place)) return place;
    }
    return -1;
  }
  bool HasRoomFor(size_t entries) const { return entries * 3 <= slots.size() * 2; }
  void Resize(size_t entries);
  void Add(uint64_t hash, size_t place) {
    size_t slot = hash & mask;
    while (slots[slot] && !IsRemoved(slots[slot] - 1)) slot = (slot + 1) & mask;
    slots[slot] = static_cast<uint32_t>(place + 1);
  }

  // False when `same` accepts an entry with this hash that is there already.
  template <class Same>
  bool AddNew(uint64_t hash, size_t place, Same same) {
    size_t slot = hash & mask;
    for (; slots[slot]; slot = (slot + 1) & mask) {
      if (same(slots[slot] - 1)) return false;
    }
    slots[slot] = static_cast<uint32_t>(place + 1);
    return true;
  }

  // A removed entry keeps its slot until another takes it; its place matches no key.
  void Remove(size_t place);
  bool IsRemoved(size_t place) const { return place < removed.size() && removed[place]; }
  size_t removedCount = 0;

 private:
  std::vector<uint32_t> slots;  // place + 1, or 0
  std::vector<bool> removed;
  size_t mask = 0;
};

// For what was filled by a guess of how much comes. Only once for each list: done again and again, it would
// copy everything each time.
template <class List>
void GiveBackRest(List& list) {
  if (list.capacity() > list.size() + list.size() / 4) list.shrink_to_fit();
}

template <class Key, class Value>
class OrderedMap {
 public:
  struct Entry {
    Key key{};
    Value value{};
  };

  template <class Owner, class Item>
  class Walker {
   public:
    using value_type = Entry;
    using difference_type = ptrdiff_t;
    Walker() = default;
    explicit Walker(Owner* map) : map(map) { SkipRemoved(); }
    Item& operator*() const { return map->entries[place]; }
    Item* operator->() const { return &map->entries[place]; }
    Walker& operator++() {
      ++place;
      SkipRemoved();
      return *this;
    }
    Walker operator++(int) {
      Walker old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Walker& other) const { return place == other.place; }
    bool operator==(std::default_sentinel_t) const { return place >= map->entries.size(); }

   private:
    void SkipRemoved() {
      if (!map->index) return;
      while (place < map->entries.size() && map->index->IsRemoved(place)) ++place;
    }
    Owner* map = nullptr;
    size_t place = 0;
  };
  using iterator = Walker<OrderedMap, Entry>;
  using const_iterator = Walker<const OrderedMap, const Entry>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> from) {
    for (const Entry& entry : from) Add(entry.key, entry.value);
  }
  OrderedMap(OrderedMap&&) = default;
  OrderedMap& operator=(OrderedMap&&) = default;
  OrderedMap(const OrderedMap& other)
      : entries(other.entries), index(other.index ? std::make_unique<MapIndex>(*other.index) : nullptr) {}
  OrderedMap& operator=(const OrderedMap& other) { return *this = OrderedMap(other); }

  // Throws when the key is there already.
  Value& Add(const Key& key, Value value) {
    if (Contains(key)) throw std::logic_error("An entry with the same key exists already");
    return Append(key, std::move(value));
  }
  // Replaces the value of a key that is there, in its old place.
  Value& Set(const Key& key, Value value) {
    Value* held = Find(key);
    if (!held) return Append(key, std::move(value));
    *held = std::move(value);
    return *held;
  }
  Value& operator[](const Key& key) {
    Value* held = Find(key);
    return held ? *held : Append(key, Value());
  }
  const Value* Find(const Key& key) const {
    int64_t place = PlaceOf(key);
    return place < 0 ? nullptr : &entries[place].value;
  }
  Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  // The value, or an empty one.
  Value Get(const Key& key) const {
    const Value* held = Find(key);
    return held ? *held : Value();
  }
  // Throws when there is none.
  const Value& At(const Key& key) const {
    const Value* held = Find(key);
    if (!held) throw std::out_of_range("The key is not in the map");
    return *held;
  }
  bool Contains(const Key& key) const { return PlaceOf(key) >= 0; }
  bool Remove(const Key& key) {
    int64_t place = PlaceOf(key);
    if (place < 0) return false;
    if (!index) Reindex();
    index->Remove(place);
    entries[place].value = Value();
    return true;
  }
  void Clear() {
    entries.clear();
    index = nullptr;
  }
  // The newest entry, or none.
  const Entry* Last() const {
    for (size_t place = entries.size(); place > 0; --place)
      if (!index || !index->IsRemoved(place - 1)) return &entries[place - 1];
    return nullptr;
  }
  size_t Count() const { return entries.size() - (index ? index->removedCount : 0); }
  bool Empty() const { return Count() == 0; }

  iterator begin() { return iterator(this); }
  const_iterator begin() const { return const_iterator(this); }
  std::default_sentinel_t end() const { return {}; }

  // For decoders: a new entry, and a look at its key once that has been read. False on a key that was there
  // already; the map is then good for nothing but Clear.
  void Reserve(size_t count) {
    entries.reserve(count);
    if (count > mostWithoutIndex) Reindex(count);
  }
  bool HasMemory() const { return entries.capacity() > 0; }
  Entry& AddUnchecked() { return entries.emplace_back(); }
  bool CheckLast() {
    if (!HasRoomFor(entries.size())) {
      Entry last = std::move(entries.back());
      entries.pop_back();
      Reindex();
      entries.push_back(std::move(last));
    }
    const Key& key = entries.back().key;
    size_t place = entries.size() - 1;
    if (index) return index->AddNew(HashOf(key), place, [&](size_t other) { return IsAt(other, key); });
    return PlaceOf(key) == static_cast<int64_t>(place);
  }
  void GiveBackRest() {
    if (!entries.empty()) Engine::GiveBackRest(entries);
  }

 private:
  static constexpr size_t mostWithoutIndex = 8;

  bool HasRoomFor(size_t count) const { return index ? index->HasRoomFor(count) : count <= mostWithoutIndex; }
  bool IsAt(size_t place, const Key& key) const {
    return entries[place].key == key && !index->IsRemoved(place);
  }
  int64_t PlaceOf(const Key& key) const {
    if (index) return index->Find(HashOf(key), [&](size_t place) { return IsAt(place, key); });
    for (size_t place = 0; place < entries.size(); ++place) {
      if (entries[place].key == key) return static_cast<int64_t>(place);
    }
    return -1;
  }
  Value& Append(const Key& key, Value value) {
    bool hasRoom = HasRoomFor(entries.size() + 1);
    entries.push_back({key, std::move(value)});
    if (index && hasRoom) index->Add(HashOf(key), entries.size() - 1);
    if (!hasRoom) Reindex();
    return entries.back().value;
  }
  // Closes the gaps that removals left and indexes what there is. The entries' capacity says nothing about how many
  // are expected: it has grown with the gaps, and a map in which entries come and go would grow for ever.
  void Reindex(size_t expected = mostWithoutIndex) {
    if (index && index->removedCount) {
      size_t kept = 0;
      for (size_t place = 0; place < entries.size(); ++place) {
        if (!index->IsRemoved(place) && kept++ != place) entries[kept - 1] = std::move(entries[place]);
      }
      entries.erase(entries.begin() + static_cast<ptrdiff_t>(kept), entries.end());
    }
    index = std::make_unique<MapIndex>();
    index->Resize(std::max(entries.size() + 1, expected));
    for (size_t place = 0; place < entries.size(); ++place) index->Add(HashOf(entries[place].key), place);
  }

  std::vector<Entry> entries;
  std::unique_ptr<MapIndex> index;
};

}  // namespace Engine
