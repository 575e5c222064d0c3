// A component's fields, as templates and scene files fill them and as cloning copies them. A component names
// them once:
//
//   void Describe(Fields& fields) override {
//     fields("speed", speed);  fields("target", target);  fields("kind", kind, {"none", "slow", "fast"});
//   }
//
// Fields may be numbers, booleans, texts, vectors, colours, rectangles, enumerations with their names, and
// Refs to objects, components and assets; and std::vectors of these.
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace Engine {

class Object;
class Component;
class Asset;

// What filling a field from text may ask for.
class FieldSource {
 public:
  virtual ~FieldSource() = default;
  virtual Object* FindObject(std::string_view path) const = 0;  // none when there is no such object
  // The one of that name that passes the test: a picture is a texture and a sprite.
  virtual Asset* FindAsset(std::string_view path, bool (*fits)(const Asset&)) const = 0;
};

// For what can refer to nothing.
class NoReferences : public FieldSource {
 public:
  Object* FindObject(std::string_view) const override { return nullptr; }
  Asset* FindAsset(std::string_view, bool (*)(const Asset&)) const override { return nullptr; }
};

// Tells where an original's inner references lead in its copy; references to the outside stay as they are.
class FieldMapping {
 public:
  virtual ~FieldMapping() = default;
  virtual Referable* Copied(Referable* original) const = 0;
};

struct Field;

struct FieldKind {
  // Throws std::runtime_error when the text does not fit.
  void (*read)(const Field& field, std::string_view text, const FieldSource& source);
  void (*copy)(const Field& to, const Field& from, const FieldMapping& mapping);
  // Calls back for each asset that the field refers to.
  void (*visitAssets)(const Field& field, void (*visit)(Asset* asset, void* context), void* context);
};

struct Field {
  const char* name;
  const FieldKind* kind;
  void* value;
  std::vector<const char*> names;  // of an enumeration's values
  int32_t firstValue = 0;          // that of the first name
};

template <class T>
const FieldKind& FieldKindOf();  // Fields.cpp has the plain kinds

class Fields {
 public:
  template <class T>
  void operator()(const char* name, T& value) {
    all.push_back({name, &KindFor<T>(), &value, {}});
  }
  template <class E>
  requires std::is_enum_v<E>
  void operator()(const char* name, E& value, std::initializer_list<const char*> names, E firstValue = E{}) {
    static_assert(sizeof(E) == sizeof(int32_t), "enumerations are int32_t");
    all.push_back({name, &EnumerationKind(), &value, names, static_cast<int32_t>(firstValue)});
  }

  const Field* Find(std::string_view name) const;

  std::vector<Field> all;

 private:
  static const FieldKind& EnumerationKind();
  template <class T>
  struct Kind;
  template <class T>
  static const FieldKind& KindFor() {
    return Kind<T>::Get();
  }
};

namespace FieldDetails {

Object* ObjectFor(const FieldSource& source, std::string_view path);
Asset* AssetFor(const FieldSource& source, std::string_view path, bool (*fits)(const Asset&));
[[noreturn]] void ThrowNoSuch(const char* what, std::string_view path, std::type_index type);
template <class T>
T* ComponentOf(Object* object);  // Object.h

// Resolved late, when T is complete.
template <class T>
T* Resolve(std::string_view path, const FieldSource& source) {
  if (path.empty()) return nullptr;
  T* found = nullptr;
  if constexpr (std::is_base_of_v<Asset, T>) {
    Asset* asset =
        AssetFor(source, path, [](const Asset& asset) { return dynamic_cast<const T*>(&asset) != nullptr; });
    found = dynamic_cast<T*>(asset);
  } else if constexpr (std::is_same_v<T, Object>) {
    found = ObjectFor(source, path);
  } else {
    found = ComponentOf<T>(ObjectFor(source, path));
  }
  if (!found) ThrowNoSuch(std::is_base_of_v<Asset, T> ? "asset" : "object", path, typeid(T));
  return found;
}

std::vector<std::string> ListItems(std::string_view text);  // separated by ';'

}  // namespace FieldDetails

template <class T>
struct Fields::Kind {
  static const FieldKind& Get() { return FieldKindOf<T>(); }
};

template <class T>
struct Fields::Kind<Ref<T>> {
  static const FieldKind& Get() {
    static constexpr FieldKind kind = {
        [](const Field& field, std::string_view text, const FieldSource& source) {
          *static_cast<Ref<T>*>(field.value) = FieldDetails::Resolve<T>(text, source);
        },
        [](const Field& to, const Field& from, const FieldMapping& mapping) {
          T* original = static_cast<Ref<T>*>(from.value)->Get();
          *static_cast<Ref<T>*>(to.value) = static_cast<T*>(original ? mapping.Copied(original) : nullptr);
        },
        [](const Field& field, void (*visit)(Asset*, void*), void* context) {
          if constexpr (std::is_base_of_v<Asset, T>) {
            if (T* asset = static_cast<Ref<T>*>(field.value)->Get()) visit(asset, context);
          }
        }};
    return kind;
  }
};

template <class T>
struct Fields::Kind<std::vector<T>> {
  static const FieldKind& Get() {
    static constexpr FieldKind kind = {
        [](const Field& field, std::string_view text, const FieldSource& source) {
          auto& list = *static_cast<std::vector<T>*>(field.value);
          list.clear();
          for (const std::string& item : FieldDetails::ListItems(text)) {
            T value{};
            Kind<T>::Get().read({field.name, nullptr, &value, {}}, item, source);
            list.push_back(std::move(value));
          }
        },
        [](const Field& to, const Field& from, const FieldMapping& mapping) {
          auto& source = *static_cast<std::vector<T>*>(from.value);
          auto& list = *static_cast<std::vector<T>*>(to.value);
          list.assign(source.size(), T{});
          for (size_t i = 0; i < source.size(); i++)
            Kind<T>::Get().copy({to.name, nullptr, &list[i], {}}, {from.name, nullptr, &source[i], {}},
                                mapping);
        },
        [](const Field& field, void (*visit)(Asset*, void*), void* context) {
          for (T& item : *static_cast<std::vector<T>*>(field.value))
            Kind<T>::Get().visitAssets({field.name, nullptr, &item, {}}, visit, context);
        }};
    return kind;
  }
};

}  // namespace Engine
