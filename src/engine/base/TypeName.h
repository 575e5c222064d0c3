// Class names as text, taken from the compiler: for logs, errors and keys that never leave the process.
// What is hashed, sent or stored is spelled out where it is used instead.
#pragma once

#include <string>
#include <string_view>
#include <typeindex>

namespace Engine {

// "HotFix_Project.Frame.GameFrame"
std::string DottedName(std::string_view compilerName);
std::string NameOf(std::type_index type);

template <class T>
const std::string& FullName() {
  static const std::string name = NameOf(typeid(T));
  return name;
}

// "GameFrame"
template <class T>
const std::string& ShortName() {
  static const std::string name = FullName<T>().substr(FullName<T>().rfind('.') + 1);
  return name;
}

}  // namespace Engine
