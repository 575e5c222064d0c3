/*
 * Merges a diff into the held state by walking the fields that the schema describes, and records
 * an event for each change. SyncDiff visits the fields of the diff with FieldMerge, which reaches
 * the held field at the same offset and calls SyncDiff again for nested records. For a state told
 * whole, NameRemoved must run first: it turns missing map entries into deletions that SyncDiff
 * then carries out. CompleteMaps fills map entries without a record in whatever is taken over
 * whole.
 */
#include "model/ModelsExtend.h"

#include "schema/Visit.h"

namespace Game::Protocols::ModelsExtend {
namespace {

using Schema::Container;
using Schema::Description;
using Schema::Field;

void* ValueOf(void* record, const Field& field) { return static_cast<char*>(record) + field.offset; }

// One field of a record that is taken over.
struct MapCompletion {
  // For a map field this describes the entry, whose second field is the value.
  const Description* record;  // of the field, where it holds any

  void operator()(std::shared_ptr<void>& held) const {
    if (held) CompleteMaps(held.get(), *record);
  }
  void operator()(std::vector<std::shared_ptr<void>>& list) const {
    for (std::shared_ptr<void>& element : list) (*this)(element);
  }
  template <class Key>
  void operator()(Engine::OrderedMap<Key, std::shared_ptr<void>>& map) const {
    const Description& value = *record->fields[1].record;
    for (auto& entry : map) {
      if (!entry.value) entry.value = Schema::New(value);
      CompleteMaps(entry.value.get(), value);
    }
  }
  template <class T>
  void operator()(const T&) const {}
};

// One field of a state record, called with the diff's value.
struct FieldMerge {
  void* originData;
  const Field& field;
  PathElement place;
  DiffEvents& events;

  template <class T>
  requires std::is_constructible_v<EventValue, T>
  void operator()(const std::optional<T>& changed) {
    // An empty optional means that the diff doesn't mention the field. A present one makes an
    // event even if it equals the held value.
    if (!changed) return;
    auto& held = *static_cast<std::optional<T>*>(ValueOf(originData, field));
    EventValue old = held ? EventValue(*held) : EventValue();
    held = changed;
    events.AddEvent(place, DiffType::Update, EventParam::Values(old, *changed));
  }

  void operator()(const std::shared_ptr<void>& changed) {
    if (!changed) return;
    auto& held = *static_cast<std::shared_ptr<void>*>(ValueOf(originData, field));
    const Description& record = *field.record;
    // These two cases take the diff's record as it is, so its maps must be complete first. Maps
    // that are merged get this entry by entry in MergeEntry.
    if (!held || record.container == Container::List) CompleteMaps(changed.get(), record);
    if (record.container == Container::List) {
      // A list is replaced whole, not merged by element. The old list is wrapped before the
      // assignment, which keeps it alive for the event.
      EventValue old = EventValue::ListOf(held, record);
      held = changed;
      events.AddEvent(place, DiffType::Update, EventParam::Values(old, EventValue::ListOf(held, record)));
    } else if (!held) {
      // The state now shares this record with the diff. The event is an Update with no old value,
      // not an Add.
      held = changed;
      events.AddEvent(place, DiffType::Update, EventParam::Values({}, IMessage(held, record)));
    } else if (record.container == Container::Map) {
      MergeMap(held.get(), changed.get());
    } else {
      events.MergeSubEvents(place, SyncDiff(held.get(), changed.get(), record));
    }
  }

  template <class T>
  void operator()(const T&) {
    throw std::logic_error("Only records of the player's state can be merged");
  }

  // A container has its entries in the first field and the keys to delete in the second. Deletions
  // come last, so a key named in both is set and then removed, with an event for each.
  void MergeMap(void* container, void* changedContainer) {
    const Field &datas = field.record->fields[0], &delList = field.record->fields[1];
    const Description& entry = *datas.record;
    Schema::VisitMap(ValueOf(container, datas), entry, [&](auto& held) {
      // Both containers have the same description, so the type found for the held map fits the
      // changed one too.
      auto& changed = *static_cast<std::decay_t<decltype(held)>*>(ValueOf(changedContainer, datas));
      for (auto& [key, value] : changed) MergeEntry(held, key, value, entry.fields[1].record);
      RemoveEntries(held, ValueOf(changedContainer, delList), entry.fields[1].record);
    });
  }

  // For maps of plain values. The old value is copied out before Set overwrites it.
  template <class Key, class Value>
  void MergeEntry(Engine::OrderedMap<Key, Value>& map, const Key& key, const Value& value,
                  const Description*) {
    const Value* held = map.Find(key);
    EventValue old = held ? EventValue(*held) : EventValue();
    DiffType diffType = held ? DiffType::Update : DiffType::Add;
    map.Set(key, value);
    events.AddSubEvent(place, key, diffType, EventParam::KeyAndValues(key, old, value));
  }

  // For maps of records. A new entry is taken over whole with one Add event; a held one is merged
  // in place, so that pointers to it stay valid.
  template <class Key>
  void MergeEntry(Engine::OrderedMap<Key, std::shared_ptr<void>>& map, const Key& key,
                  std::shared_ptr<void>& value, const Description* record) {
    if (!value) value = Schema::New(*record);
    std::shared_ptr<void>* held = map.Find(key);
    if (!held) {
      CompleteMaps(value.get(), *record);
      map.Add(key, value);
      events.AddSubEvent(place, key, DiffType::Add,
                         EventParam::KeyAndValues(key, {}, IMessage(value, *record)));
      return;
    }
    if (!*held) *held = Schema::New(*record);
    DiffEvents inner = SyncDiff(held->get(), value.get(), *record);
    // Paths grow in two steps: a change of "level" in entry 7 of heroMap becomes "7.level" here,
    // and "heroMap.7.level" on the next line.
    inner.HierarchyUp(key);
    events.MergeSubEvents(place, std::move(inner));
    // After the events of its fields the entry gets one of its own, even if no field changed. Old
    // and new value are the same merged record; the previous values are only in the field events.
    IMessage merged(*held, *record);
    events.AddSubEvent(place, key, DiffType::Update, EventParam::KeyAndValues(key, merged, merged));
  }

  template <class Key, class Value>
  void RemoveEntries(Engine::OrderedMap<Key, Value>& map, const void* delList, const Description* record) {
    for (const Key& key : *static_cast<const std::vector<Key>*>(delList)) {
      const Value* held = map.Find(key);
      // A key that isn't held, or is named a second time, makes no event.
      if (!held) continue;
      // Taken before Remove, as held points into the map. For a record the event shares ownership,
      // so listeners can still read it.
      EventValue old = ToEventValue(*held, record);
      map.Remove(key);
      events.AddSubEvent(place, key, DiffType::Del, EventParam::KeyAndValues(key, old, {}));
    }
  }

  template <class T>
  static EventValue ToEventValue(const T& value, const Description*) {
    return value;
  }
  static EventValue ToEventValue(const std::shared_ptr<void>& value, const Description* record) {
    return IMessage(value, *record);
  }
};

// One field of a whole state, beside the state that is held. A map or module that is left out has no entries.
struct Removals {
  const void* heldRecord;
  const Field& field;

  void operator()(std::shared_ptr<void>& told) const {
    const auto& held = *static_cast<const std::shared_ptr<void>*>(ValueOf(heldRecord, field));
    const Description& record = *field.record;
    // Lists are replaced whole by the merge, so they need no deletions. One that is left out stays
    // as it is held.
    if (!held || record.container == Container::List) return;
    // A part that is left out is made here so that its delList can take the keys. With entries 1
    // and 2 held and the map left out, both are named as removed.
    if (!told) told = Schema::New(record);
    if (record.container != Container::Map) return NameRemoved(told.get(), held.get(), record);
    const Field &datas = record.fields[0], &delList = record.fields[1];
    const Description* value = datas.record->fields[1].record;
    Schema::VisitMap(ValueOf(told.get(), datas), *datas.record, [&](auto& now) {
      using Map = std::decay_t<decltype(now)>;
      CompareMaps(now, *static_cast<const Map*>(ValueOf(held.get(), datas)), ValueOf(told.get(), delList),
                  value);
    });
  }
  template <class T>
  void operator()(const T&) const {}

  static const void* ValueOf(const void* record, const Field& field) {
    return static_cast<const char*>(record) + field.offset;
  }
  static void* ValueOf(void* record, const Field& field) { return static_cast<char*>(record) + field.offset; }

  template <class Key, class Value>
  static void CompareMaps(Engine::OrderedMap<Key, Value>& now, const Engine::OrderedMap<Key, Value>& before,
                          void* delList, const Description* record) {
    for (const auto& [key, held] : before) {
      Value* told = now.Find(key);
      if (!told) static_cast<std::vector<Key>*>(delList)->push_back(key);
      // An entry on both sides is compared further down, as its record may hold maps too, such as
      // the items of a bag.
      if constexpr (std::is_same_v<Value, std::shared_ptr<void>>)
        if (told && held) {
          if (!*told) *told = Schema::New(*record);
          NameRemoved(told->get(), held.get(), *record);
        }
    }
  }
};

}  // namespace

// Writes only to the whole state; the held one is just read. A mere diff must not come here, since
// every entry it doesn't mention would be named as removed.
void NameRemoved(void* whole, const void* state, const Description& record) {
  for (const Field& field : record.fields) Schema::VisitField(whole, field, Removals{state, field});
}

void CompleteMaps(void* record, const Description& description) {
  for (const Field& field : description.fields)
    if (field.Type() == Schema::Type::Record || field.Shape() == Schema::Shape::Map)
      Schema::VisitField(record, field, MapCompletion{field.record});
}

// Events come in the order of the description's fields, with paths that start at this record.
DiffEvents SyncDiff(void* originData, void* diffData, const Description& record) {
  DiffEvents events;
  for (size_t i = 0; i < record.fields.size(); ++i) {
    const Field& field = record.fields[i];
    Schema::VisitField(diffData, field,
                       FieldMerge{originData, field, {record, static_cast<int32_t>(i)}, events});
  }
  return events;
}

}  // namespace Game::Protocols::ModelsExtend
