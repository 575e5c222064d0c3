/*
 * Turns the "name=path" texts of a template into named references to objects, looks them up by
 * name, and hands them to a window's struct through its table of bindings. The two field kinds
 * read and copy the entries, and the lists of TemplateParts hold them. BindParts and CheckTemplate
 * ask the same lookups, so the check judges the very objects that binding would assign.
 */
#include "engine/kit/Bindings.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Engine {

namespace {

// "name=PATH"
std::pair<std::string, std::string> ReadPart(std::string_view text) {
  // Only the first '=' divides, so a path may contain more of them. Spaces around both halves are
  // dropped: "ok = Widget/Ok" gives "ok" and "Widget/Ok".
  size_t equals = text.find('=');
  if (equals == text.npos) throw std::runtime_error("\"" + std::string(text) + "\" is not name=path");
  return {std::string(Trim(text.substr(0, equals))), std::string(Trim(text.substr(equals + 1)))};
}

Object* FindObject(const FieldSource& source, std::string_view path) {
  Object* object = source.FindObject(Trim(path));
  // A path that leads nowhere stops the reading here instead of leaving a null part behind.
  if (!object) throw std::runtime_error("There is no object \"" + std::string(Trim(path)) + "\"");
  return object;
}

// A reference to nothing stays null and is not looked up in the mapping.
Object* Copied(const FieldMapping& mapping, const Ref<Object>& original) {
  return original ? static_cast<Object*>(mapping.Copied(original)) : nullptr;
}

// Neither kind holds an asset, so the callback has nothing to be called with.
void VisitNothing(const Field&, void (*)(Asset*, void*), void*) {}

constexpr FieldKind singleKind{
    [](const Field& field, std::string_view text, const FieldSource& source) {
      auto [name, path] = ReadPart(text);
      *static_cast<TemplateParts::SingleData*>(field.value) = {name, FindObject(source, path)};
    },
    [](const Field& to, const Field& from, const FieldMapping& mapping) {
      auto& source = *static_cast<const TemplateParts::SingleData*>(from.value);
      *static_cast<TemplateParts::SingleData*>(to.value) = {source.name, Copied(mapping, source.obj)};
    },
    VisitNothing};

constexpr FieldKind multipleKind{[](const Field& field, std::string_view text, const FieldSource& source) {
                                   auto& data = *static_cast<TemplateParts::MultipleData*>(field.value);
                                   auto [name, paths] = ReadPart(text);
                                   // Earlier content is replaced, not added to, before the paths
                                   // are resolved one by one in their written order.
                                   data = {name, {}};
                                   for (const std::string& path : Split(paths, ",", true))
                                     data.objs.push_back(FindObject(source, path));
                                 },
                                 [](const Field& to, const Field& from, const FieldMapping& mapping) {
                                   auto& source =
                                       *static_cast<const TemplateParts::MultipleData*>(from.value);
                                   auto& data = *static_cast<TemplateParts::MultipleData*>(to.value);
                                   data = {source.name, {}};
                                   // Null entries are copied as null, so count and order stay
                                   // those of the source.
                                   for (const Ref<Object>& object : source.objs)
                                     data.objs.push_back(Copied(mapping, object));
                                 },
                                 VisitNothing};

template <class Data>
const Data* Find(const std::vector<Data>& list, std::string_view name, int32_t index) {
  // The index is only a hint, taken when the entry there really bears the name. Otherwise, and for
  // -1, the first entry of that name wins. The result points into the list and holds only until
  // that changes.
  if (index >= 0 && static_cast<size_t>(index) < list.size() && list[index].name == name) return &list[index];
  auto found = std::ranges::find(list, name, &Data::name);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

template <>
const FieldKind& FieldKindOf<TemplateParts::SingleData>() {
  return singleKind;
}
template <>
const FieldKind& FieldKindOf<TemplateParts::MultipleData>() {
  return multipleKind;
}

// Null stands for both cases: no entry of this name, and an entry without an object.
Object* TemplateParts::GetSingleData(std::string_view name, int32_t index) const {
  const SingleData* found = Find(singleDataList, name, index);
  return found ? found->obj.Get() : nullptr;
}

// If the entry at the index is empty, the first one of the name is used instead. The result may
// contain null objects.
std::vector<Object*> TemplateParts::GetMultipleData(std::string_view name, int32_t index) const {
  const MultipleData* found = Find(multipleDataList, name, index);
  // A list without objects counts as missing; its name may stand again further on.
  if (!found || found->objs.empty()) found = Find(multipleDataList, name, -1);
  if (!found) return {};
  return {found->objs.begin(), found->objs.end()};
}

void TemplateParts::Describe(Fields& fields) {
  fields("singles", singleDataList);
  fields("multiples", multipleDataList);
}

void BindParts(void* window, std::span<const Binding> bindings, const TemplateParts& parts) {
  for (const Binding& binding : bindings) {
    // A single part always arrives as a list of one, null if it is missing, while a missing list
    // arrives empty. The vector lives only for this call, so assign must not keep the span.
    binding.assign(window, binding.isList ? parts.GetMultipleData(binding.name)
                                          : std::vector{parts.GetSingleData(binding.name)});
  }
}

std::vector<std::string> CheckTemplate(const Object& root, std::span<const Binding> bindings) {
  const TemplateParts* parts = root.Get<TemplateParts>();
  if (!parts) return {root.name + " has no list of its parts"};
  std::vector<std::string> mistakes;
  auto check = [&](const Binding& binding, const auto& list, const std::vector<Object*>& objects) {
    std::string name = "\"" + std::string(binding.name) + "\" ";
    // The list itself is searched, because the lookups answer alike for a missing name and for one
    // without an object, which deserve different lines.
    if (std::ranges::find(list, std::string_view(binding.name),
                          &std::remove_cvref_t<decltype(list)>::value_type::name) == list.end()) {
      mistakes.push_back(name + "is missing");
      return;
    }
    for (Object* object : objects) {
      if (!object) {
        mistakes.push_back(name + "names no object");
      } else if (!binding.fits(*object)) {
        // Each unfit object gets its own line: two of three stars without the component make two.
        // A binding without a kind must fit every object, since kind is called here
        // unconditionally.
        mistakes.push_back(name + "has no " + binding.kind()->name + " on " + object->Path());
      }
    }
  };
  for (const Binding& binding : bindings) {
    if (binding.isList) {
      check(binding, parts->multipleDataList, parts->GetMultipleData(binding.name));
    } else {
      check(binding, parts->singleDataList, {parts->GetSingleData(binding.name)});
    }
  }
  return mistakes;
}

}  // namespace Engine
