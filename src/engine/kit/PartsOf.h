// The table of the parts that a plain struct names. See Bindings.h.
#pragma once

#include <algorithm>
#include <array>
#include <tuple>

#include "engine/kit/Bindings.h"

namespace Engine {

// An Object stands for itself and a component is looked up on it. A null object, or one without
// the component, gives null.
template <class T>
T* PartOn(Object* object) {
  if constexpr (std::is_same_v<T, Object>) {
    return object;
  } else {
    return object ? object->Get<T>() : nullptr;
  }
}

// What a member of such a struct stands for. Others are told by a specialisation of their own.
template <class Member>
struct PartMember;
template <class T>
struct PartMember<Ref<T>> {
  using Part = T;
  static constexpr bool isList = false;
  static constexpr std::span<const Binding> rows{};
  // Only the first object counts; none at all clears the reference, so an old part does not
  // linger.
  static void Assign(Ref<T>& part, std::span<Object* const> objects) {
    part = PartOn<T>(objects.empty() ? nullptr : objects[0]);
  }
};
template <class T>
struct PartMember<std::vector<Ref<T>>> {
  using Part = T;
  static constexpr bool isList = true;
  static constexpr std::span<const Binding> rows{};
  // An object without the part still gets an entry, a null one, so the places in the list match
  // those of the objects found.
  static void Assign(std::vector<Ref<T>>& parts, std::span<Object* const> objects) {
    parts.clear();
    for (Object* object : objects) parts.push_back(PartOn<T>(object));
  }
};

namespace BindingDetails {

// Converts to whatever a member wants. The conversion needs no body, as it is used only inside a
// requires expression.
struct Anything {
  template <class T>
  operator T() const;
};
// Whether Parts can be brace-initialised with as many values as there are indices.
template <class Parts, size_t... i>
constexpr bool Takes(std::index_sequence<i...>) {
  return requires { Parts{(static_cast<void>(i), Anything())...}; };
}
// Tries one value, then two, and so on until they are too many. A struct of three references takes
// 1, 2 and 3 but not 4, so the count is 3.
template <class Parts, size_t count = 1>
constexpr size_t CountParts() {
  if constexpr (!Takes<Parts>(std::make_index_sequence<count>())) {
    return count - 1;
  } else {
    return CountParts<Parts, count + 1>();
  }
}

// Gives a tuple of pointers to the members, in their order. A structured binding needs its names
// written out, so each count has its own PARTS line.
template <class Parts>
constexpr auto Places(Parts& parts) {
  constexpr size_t count = CountParts<std::remove_const_t<Parts>>();
  auto places = [](auto&... part) { return std::tuple(&part...); };
#define PARTS(number, ...)         \
  if constexpr (count == number) { \
    auto& [__VA_ARGS__] = parts;   \
    return places(__VA_ARGS__);    \
  } else
#include "engine/kit/PartsOf.inc"
  // Stands in the last else, so it is reached only when no line had the right count.
  static_assert(count == 0, "A window with more parts than PartsOf.inc has lines");
#undef PARTS
}

template <class Parts>
struct Sample {
  Parts parts;
};
template <class Parts>
extern Sample<Parts> sample;  // never defined: only its members' places are asked for

// Not every compiler takes a member's place itself as an argument.
template <class Part>
struct Address {
  Part* part;
};

// "titleLabel", from "... &sample.parts.titleLabel}" or "... parts.MailParts::titleLabel)}"
template <class Parts, auto place>
constexpr std::string_view CompilersPlace() {
  // With "parts.MailParts::titleLabel)}" the brace goes first, then the bracket, and what follows
  // the last colon is "titleLabel".
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(0, text.rfind('}'));
  if (text.ends_with(')')) text.remove_suffix(1);
  return text.substr(text.find_last_of(".:") + 1);
}
// A view into the function's name has no zero at its end. This copy has one, and lasts as long as
// the table that points to it.
template <class Parts, auto place>
constexpr auto NameOfPlace = [] {
  std::array<char, CompilersPlace<Parts, place>().size() + 1> name{};
  std::ranges::copy(CompilersPlace<Parts, place>(), name.begin());
  return name;
}();

template <class T>
const ComponentType* KindOf() {
  if constexpr (std::is_same_v<T, Object>) {
    return nullptr;
  } else {
    return &ComponentTypeOf<T>();
  }
}

// Makes the row for member i. The member's type picks the PartMember, which knows how to assign to
// it.
template <class Parts, size_t i>
constexpr Binding BindPart() {
  constexpr auto place = std::get<i>(Places(sample<Parts>.parts));
  using Type = std::remove_pointer_t<decltype(place)>;
  using Member = PartMember<std::remove_const_t<Type>>;
  using Part = typename Member::Part;
  return {NameOfPlace<Parts, Address<Type>{place}>.data(),
          Member::isList,
          &KindOf<Part>,
          [](Object& object) { return PartOn<Part>(&object) != nullptr; },
          [](void* parts, std::span<Object* const> objects) {
            // The type is gone from the pointer, so a row may only be used with the struct that it
            // was made for.
            Member::Assign(*std::get<i>(Places(*static_cast<Parts*>(parts))), objects);
          },
          Member::rows};
}

}  // namespace BindingDetails

// One table for each struct, worked out by the compiler, with its rows in the order of the
// members.
template <class Parts>
constexpr auto PartsOf = []<size_t... i>(std::index_sequence<i...>) {
  return std::array<Binding, sizeof...(i)>{BindingDetails::BindPart<Parts, i>()...};
}(std::make_index_sequence<BindingDetails::CountParts<Parts>()>());

template <class Parts>
void BindParts(Parts& parts, const TemplateParts& found) {
  BindParts(&parts, PartsOf<Parts>, found);
}

}  // namespace Engine
