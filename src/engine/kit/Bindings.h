// The parts of a template that a window works with. A plain struct names each of them once:
//
//   struct MailParts {
//     Ref<Label> titleLabel;
//     Ref<Button> sendButton;
//     std::vector<Ref<SpriteWidget>> stars;
//   };
//
// PartsOf<MailParts> is the table that follows from it (PartsOf.h). It binds a window to a template, and tells
// what a template lacks.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

struct Binding {
  const char* name;
  bool isList;                     // of parts
  const ComponentType* (*kind)();  // none: the object itself
  bool (*fits)(Object& object);    // it carries what the window wants
  // Gives the struct its parts; those of another kind become none.
  void (*assign)(void* parts, std::span<Object* const> objects);
  std::span<const Binding> rows;  // of a list: the parts of each of its rows, where the window names them
};

// A template's own list of the objects in it that matter. It stands on the template's root, and templates
// write it as  singles="okButton=Widget/Ok; titleLabel=Widget/Title" multiples="stars=Widget/S1,Widget/S2".
class TemplateParts : public Component {
 public:
  struct SingleData {
    std::string name;
    Ref<Object> obj;
  };
  struct MultipleData {
    std::string name;
    std::vector<Ref<Object>> objs;
  };
  std::vector<SingleData> singleDataList;
  std::vector<MultipleData> multipleDataList;

  // None when there is no part of this name. The position in the list only decides between several.
  Object* GetSingleData(std::string_view name, int32_t index = -1) const;
  std::vector<Object*> GetMultipleData(std::string_view name, int32_t index = -1) const;

  void Describe(Fields& fields) override;
};

void BindParts(void* window, std::span<const Binding> bindings, const TemplateParts& parts);

// A line for each binding that a template does not satisfy.
std::vector<std::string> CheckTemplate(const Object& root, std::span<const Binding> bindings);

template <>
const FieldKind& FieldKindOf<TemplateParts::SingleData>();
template <>
const FieldKind& FieldKindOf<TemplateParts::MultipleData>();

}  // namespace Engine
