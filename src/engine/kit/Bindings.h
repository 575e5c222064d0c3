// The parts of a template that a window works with. A plain struct names each of them once:
//
//   struct MailParts {
//     Ref<Label> titleLabel;
//     Ref<Button> sendButton;
//     std::vector<Ref<SpriteWidget>> stars;
//   };
//
// PartsOf<MailParts> is the table that follows from it (PartsOf.h). It binds a window to a template, tells
// what a template lacks, and makes a plain template for a screen that nobody has drawn yet. Names say what a
// part is there: buttons stand below, a closeButton in the corner, an okLabel on the okButton, a titleLabel
// on top.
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

// A screen, a dialog in its middle, or a line of a list.
enum class TemplateShape : int32_t { Screen, Dialog, Row };
// `partsType` is TemplateParts or a class derived from it.
Template& MakeTemplate(const std::string& name, TemplateShape shape, std::span<const Binding> bindings,
                       const ComponentType& partsType = ComponentTypeOf<TemplateParts>());

// Where such a template puts a part.
enum class Place : int32_t { Body, Title, Close, List, Tabs, Actions, Within };
Place PlaceOf(const Binding& binding);

// How made templates show a kind of component that the kit does not know: turns an empty object into one,
// with a widget on it that tells its size.
using PartMaker = void (*)(Object& object, std::string_view caption);
void RegisterPartMaker(const ComponentType& kind, PartMaker maker, Place usual = Place::Body);

template <>
const FieldKind& FieldKindOf<TemplateParts::SingleData>();
template <>
const FieldKind& FieldKindOf<TemplateParts::MultipleData>();

}  // namespace Engine
