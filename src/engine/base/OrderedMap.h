// A map whose entries keep the order in which they came. Entries never move in memory, so one may be held
// while others are added, and removing one during a walk is safe for all but that one.
#pragma once

#include <list>
#include <stdexcept>
#include <unordered_map>
#include <utility>

namespace Engine {

template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<const Key, Value>;
  using Entries = std::list<Entry>;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> from) {
    for (const Entry& entry : from) Add(entry.first, entry.second);
  }
  OrderedMap(const OrderedMap& other) { *this = other; }
  OrderedMap(OrderedMap&&) = default;
  OrderedMap& operator=(OrderedMap&&) = default;
  OrderedMap& operator=(const OrderedMap& other) {
    if (this == &other) return *this;
    Clear();
    for (const Entry& entry : other) Add(entry.first, entry.second);
    return *this;
  }

  // Throws when the key is there already.
  Value& Add(const Key& key, Value value) {
    if (index.contains(key)) throw std::logic_error("An entry with the same key exists already");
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
  Value* Find(const Key& key) {
    auto found = index.find(key);
    return found == index.end() ? nullptr : &found->second->second;
  }
  const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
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
  bool Contains(const Key& key) const { return index.contains(key); }
  bool Remove(const Key& key) {
    auto found = index.find(key);
    if (found == index.end()) return false;
    auto entry = found->second;
    index.erase(found);
    entries.erase(entry);
    return true;
  }
  void Clear() {
    index.clear();
    entries.clear();
  }
  size_t Count() const { return entries.size(); }
  bool Empty() const { return entries.empty(); }

  iterator begin() { return entries.begin(); }
  iterator end() { return entries.end(); }
  const_iterator begin() const { return entries.begin(); }
  const_iterator end() const { return entries.end(); }

 private:
  Value& Append(const Key& key, Value value) {
    entries.emplace_back(key, std::move(value));
    auto entry = std::prev(entries.end());
    index.emplace(key, entry);
    return entry->second;
  }

  Entries entries;
  std::unordered_map<Key, iterator> index;
};

}  // namespace Engine
