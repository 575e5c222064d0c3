// The parts of a template that a window works with. A part has the name of its member:
//
//   struct MailWindow {
//     Ref<Label> titleLabel;
//     Ref<Button> sendButton;
//     static constexpr auto bindings = Bind<&MailWindow::titleLabel, &MailWindow::sendButton>();
//   };
//
// While nobody has drawn the template, it is made from this table. Then a part may say where it goes and what
// stands on it:
//
//   static constexpr Binding bindings[] = {
//       Bind<&AlertWindow::okButton>(Place::Actions, "OK"),
//       Bind<&AlertWindow::okLabel>(Place::Within, "okButton"),
//       Bind<&AlertWindow::stars>(Place::Body, "", 5),
//   };
//
// The table binds a window to a template, tells what a template lacks, and makes a plain template for a
// screen that nobody has drawn yet.
#pragma once

#include <array>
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
  Tabs,  // above the list
  Actions,
  Within,  // the label of another part, which the caption names
  Hidden,
  Usual  // of its kind and name: buttons below, lists on their own, a titleLabel on top
};

struct Binding {
  const char* name;
  int32_t position;  // in the template's list, where several parts there have this name; else -1
  Place place;
  const char* caption;             // what a made template says there; empty: the name in words
  int32_t count;                   // of a list of parts; 0: a single one
  const ComponentType* (*kind)();  // none: the object itself
  bool (*fits)(Object& object);    // it carries what the window wants
  // Gives the window its parts; those of another kind become none.
  void (*assign)(void* window, std::span<Object* const> objects);
  bool isOptional = false;

  // For a part that a template may do without.
  constexpr Binding Optional() const {
    Binding other = *this;
    other.isOptional = true;
    return other;
  }
  // For a part that isn't called as its member is, or that shares its name with others.
  constexpr Binding Named(const char* partName, int32_t place = -1) const {
    Binding other = *this;
    other.name = partName;
    other.position = place;
    return other;
  }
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
template <class Window>
void BindParts(Window& window, const TemplateParts& parts) {
  void* named = &window;
  if constexpr (requires { typename Window::PlainParts; })  // they stand in a struct of their own (PartsOf.h)
    named = static_cast<typename Window::PlainParts*>(&window);
  BindParts(named, Window::bindings, parts);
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

// "okButton" for &AlertWindow::okButton, with a null character behind it.
template <auto member>
constexpr std::string_view CompilersName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("member = "));
  text = text.substr(0, text.find_first_of(";]"));
  return text.substr(text.rfind(':') + 1);
}
template <auto member>
constexpr auto NameOfMember = [] {
  std::array<char, CompilersName<member>().size() + 1> name{};
  std::ranges::copy(CompilersName<member>(), name.begin());
  return name;
}();

}  // namespace BindingDetails

template <auto member>
constexpr Binding Bind(Place place = Place::Usual, const char* caption = "", int32_t count = 3) {
  using Member = BindingDetails::Member<decltype(member)>;
  return {BindingDetails::NameOfMember<member>.data(),
          -1,
          place,
          caption,
          Member::isList ? count : 0,
          &BindingDetails::KindOf<typename Member::Part>,
          [](Object& object) { return BindingDetails::PartOf<typename Member::Part>(&object) != nullptr; },
          [](void* window, std::span<Object* const> objects) {
            Member::Assign(*static_cast<typename Member::Owner*>(window), member, objects);
          }};
}
template <auto first, auto second, auto... more>
constexpr std::array<Binding, 2 + sizeof...(more)> Bind() {
  return {Bind<first>(), Bind<second>(), Bind<more>()...};
}

}  // namespace Engine
