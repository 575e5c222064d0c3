/*
 * Collects the changes of a merge as events and writes their paths as text. Events start with
 * paths relative to the record being merged: one step for a field, two for a map entry. When an
 * inner merge is done, MergeSubEvents puts the outer step in front of each of its paths and
 * appends its events, so paths grow from the innermost record outwards.
 */
#include "model/DiffEvents.h"

#include <iterator>

#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace Game::Protocols {

size_t PathElement::Hash::operator()(const PathElement& element) const {
  struct Visitor {
    uint64_t operator()(const FieldPlace& field) const {
      return std::hash<const void*>()(field.record) + static_cast<uint64_t>(field.place);
    }
    // An int32_t key lands here too, so 5 hashes alike in both widths; the comparison still tells
    // them apart.
    uint64_t operator()(int64_t key) const { return Engine::HashOf(key); }
    uint64_t operator()(const std::string& key) const { return Engine::HashOf(key); }
  };
  return std::visit(Visitor(), element.value);
}

std::string PathElement::ToText() const {
  struct Visitor {
    std::string operator()(const FieldPlace& field) const {
      return std::string(field.record->names[static_cast<size_t>(field.place)]);
    }
    std::string operator()(int64_t key) const { return Engine::ToText(key); }
    std::string operator()(const std::string& key) const { return key; }
  };
  return std::visit(Visitor(), value);
}

std::string ToText(const Path& path) {
  std::string text;
  for (const PathElement& element : path) text += (text.empty() ? "" : ".") + element.ToText();
  return text;
}

EventValue EventValue::ListOf(const std::shared_ptr<void>& container, const Schema::Description& schema) {
  EventValue list;
  // A container that isn't there gives none, which a listener can tell from an empty list.
  if (!container) return list;
  const Schema::Field& datas = schema.fields[0];
  // The pointer leads to the list inside the container but shares ownership of the container, so
  // the list outlives its replacement in the state.
  list.value =
      List{std::shared_ptr<void>(container, static_cast<char*>(container.get()) + datas.offset), &datas};
  return list;
}

void DiffEvents::AddEvent(PathElement hierarchy, DiffType diffType, EventParam param) {
  Events.push_back({{std::move(hierarchy)}, diffType, std::move(param)});
}

void DiffEvents::AddSubEvent(PathElement hierarchy, PathElement subHierarchy, DiffType diffType,
                             EventParam param) {
  Events.push_back({{std::move(hierarchy), std::move(subHierarchy)}, diffType, std::move(param)});
}

void DiffEvents::HierarchyUp(const PathElement& hierarchy) {
  for (DiffEvent& event : Events) event.Hierarchys.insert(event.Hierarchys.begin(), hierarchy);
}

void DiffEvents::MergeSubEvents(const PathElement& hierarchy, DiffEvents events) {
  events.HierarchyUp(hierarchy);
  std::move(events.Events.begin(), events.Events.end(), std::back_inserter(Events));
}

}  // namespace Game::Protocols
