// The parts that a struct names, without a second list of them. See Bindings.h.
#pragma once

#include <tuple>

#include "engine/kit/Bindings.h"

namespace Engine {
namespace BindingDetails {

struct Anything {
  template <class T>
  operator T() const;
};
template <class Parts, size_t... i>
constexpr bool Takes(std::index_sequence<i...>) {
  return requires { Parts{(static_cast<void>(i), Anything())...}; };
}
template <class Parts, size_t count = 1>
constexpr size_t CountParts() {
  if constexpr (!Takes<Parts>(std::make_index_sequence<count>())) {
    return count - 1;
  } else {
    return CountParts<Parts, count + 1>();
  }
}

template <class Parts>
constexpr auto Places(Parts& parts) {
  constexpr size_t count = CountParts<std::remove_const_t<Parts>>();
  auto places = [](auto&... part) { return std::tuple(&part...); };
#define PARTS(number, ...)              \
  if constexpr (count == number) {      \
    auto& [__VA_ARGS__] = parts;        \
    return places(__VA_ARGS__);         \
  } else
#include "engine/kit/PartsOf.inc"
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
struct PlaceOf {
  Part* part;
};

// "titleLabel", from "... &sample.parts.titleLabel}" or "... parts.MailParts::titleLabel)}"
template <class Parts, auto place>
constexpr std::string_view CompilersPlace() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(0, text.rfind('}'));
  if (text.ends_with(')')) text.remove_suffix(1);
  return text.substr(text.find_last_of(".:") + 1);
}
template <class Parts, auto place>
constexpr auto NameOfPlace = [] {
  std::array<char, CompilersPlace<Parts, place>().size() + 1> name{};
  std::ranges::copy(CompilersPlace<Parts, place>(), name.begin());
  return name;
}();

template <class Parts, size_t i>
constexpr Binding BindPart() {
  constexpr auto place = std::get<i>(Places(sample<Parts>.parts));
  using Type = std::remove_pointer_t<decltype(place)>;
  using Kind = Member<std::remove_const_t<Type> Parts::*>;
  using Part = typename Kind::Part;
  return {NameOfPlace<Parts, PlaceOf<Type>{place}>.data(),
          -1,
          Place::Usual,
          "",
          Kind::isList ? 3 : 0,
          &KindOf<Part>,
          [](Object& object) { return PartOf<Part>(&object) != nullptr; },
          [](void* parts, std::span<Object* const> objects) {
            auto& part = *std::get<i>(Places(*static_cast<Parts*>(parts)));
            if constexpr (Kind::isList) {
              part.clear();
              for (Object* object : objects) part.push_back(PartOf<Part>(object));
            } else {
              part = PartOf<Part>(objects.empty() ? nullptr : objects[0]);
            }
          }};
}

}  // namespace BindingDetails

template <class Parts>
constexpr auto PartsOf = []<size_t... i>(std::index_sequence<i...>) {
  return std::array{BindingDetails::BindPart<Parts, i>()...};
}(std::make_index_sequence<BindingDetails::CountParts<Parts>()>());

}  // namespace Engine
