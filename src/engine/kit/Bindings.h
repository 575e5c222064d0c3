// The parts of a template that a window works with, named once in a table:
//
//   struct AlertWindow {
//     Ref<Button> okButton;
//     Ref<Label> titleLabel, contentLabel, okLabel;
//     std::vector<Ref<SpriteWidget>> stars;
//     static constexpr Binding bindings[] = {
//         Bind<&AlertWindow::okButton>("okButton", 0, Place::Actions, "OK"),
//         Bind<&AlertWindow::titleLabel>("titleLabel", 1, Place::Title, "Notice"),
//         Bind<&AlertWindow::contentLabel>("contentLabel", 2),
//         Bind<&AlertWindow::okLabel>("okLabel", 3, Place::Within, "okButton"),
//         Bind<&AlertWindow::stars>("stars", 0, Place::Body, "", 5),
//     };
//   };
//
// The table binds a window to a template, tells what a template lacks, and makes a plain template for a
// screen that nobody has drawn yet.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

// Where a part goes in a template that is made from the table.
enum class Place : int32_t {
  Body,
  Title,
  Close,
  List,
  Side,
  Actions,
  Within,  // the label of another part, which the caption names
  Hidden,
  Usual  // of its kind and name: buttons below, lists on their own, a titleLabel on top
};

struct Binding {
  const char* name;
  int32_t position;  // in the template's list of single or multiple parts; -1: by name alone
  Place place;
  const char* caption;             // what a made template says there; empty: the name in words
  int32_t count;                   // of a list of parts; 0: a single one
  const ComponentType* (*kind)();  // none: the object itself
  bool (*fits)(Object& object);    // it carries what the window wants
  // Gives the window its parts; those of another kind become none.
  void (*assign)(void* window, std::span<Object* const> objects);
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

  // A position inside the list wins over the name. None when there is no such part.
  Object* GetSingleData(std::string_view name, int32_t index = -1) const;
  std::vector<Object*> GetMultipleData(std::string_view name, int32_t index = -1) const;

  void Describe(Fields& fields) override;
};

void BindParts(void* window, std::span<const Binding> bindings, const TemplateParts& parts);
template <class Window>
void BindParts(Window& window, const TemplateParts& parts) {
  BindParts(static_cast<void*>(&window), Window::bindings, parts);
}

// A line for each binding that a template does not satisfy.
std::vector<std::string> CheckTemplate(const Object& root, std::span<const Binding> bindings);

// A screen, a dialog in its middle, or a line of a list.
enum class TemplateShape : int32_t { Screen, Dialog, Row };
// `partsType` is TemplateParts or a class derived from it.
Template& MakeTemplate(const std::string& name, TemplateShape shape, std::span<const Binding> bindings,
                       const ComponentType& partsType = ComponentTypeOf<TemplateParts>());

// How made templates show a kind of component that the kit does not know: turns an empty object into one,
// with a widget on it that tells its size.
using PartMaker = void (*)(Object& object, std::string_view caption);
void RegisterPartMaker(const ComponentType& kind, PartMaker maker, Place usual = Place::Body);

template <>
const FieldKind& FieldKindOf<TemplateParts::SingleData>();
template <>
const FieldKind& FieldKindOf<TemplateParts::MultipleData>();

namespace BindingDetails {

template <class T>
const ComponentType* KindOf() {
  if constexpr (std::is_same_v<T, Object>) {
    return nullptr;
  } else {
    return &ComponentTypeOf<T>();
  }
}
template <class T>
T* PartOf(Object* object) {
  if constexpr (std::is_same_v<T, Object>) {
    return object;
  } else {
    return object ? object->Get<T>() : nullptr;
  }
}

template <class T>
struct Member;
template <class Window, class T>
struct Member<Ref<T> Window::*> {
  using Owner = Window;
  using Part = T;
  static constexpr bool isList = false;
  static void Assign(Window& window, Ref<T> Window::*member, std::span<Object* const> objects) {
    window.*member = PartOf<T>(objects.empty() ? nullptr : objects[0]);
  }
};
template <class Window, class T>
struct Member<std::vector<Ref<T>> Window::*> {
  using Owner = Window;
  using Part = T;
  static constexpr bool isList = true;
  static void Assign(Window& window, std::vector<Ref<T>> Window::*member, std::span<Object* const> objects) {
    (window.*member).clear();
    for (Object* object : objects) (window.*member).push_back(PartOf<T>(object));
  }
};

}  // namespace BindingDetails

template <auto member>
constexpr Binding Bind(const char* name, int32_t position = -1, Place place = Place::Usual,
                       const char* caption = "", int32_t count = 3) {
  using Member = BindingDetails::Member<decltype(member)>;
  return {name,
          position,
          place,
          caption,
          Member::isList ? count : 0,
          &BindingDetails::KindOf<typename Member::Part>,
          [](Object& object) { return BindingDetails::PartOf<typename Member::Part>(&object) != nullptr; },
          [](void* window, std::span<Object* const> objects) {
            Member::Assign(*static_cast<typename Member::Owner*>(window), member, objects);
          }};
}

}  // namespace Engine
