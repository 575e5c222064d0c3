/*
 * Makes readable class names by demangling what the compiler gives and writing each "::" as a dot.
 */
#include "engine/base/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Engine {

std::string DottedName(std::string_view compilerName) {
  std::string name;
  for (size_t i = 0; i < compilerName.size(); i++) {
    if (compilerName.substr(i, 2) == "::") {
      name += '.';
      i++;
    } else {
      name += compilerName[i];
    }
  }
  return name;
}

std::string NameOf(std::type_index type) {
  int status = 0;
  // __cxa_demangle allocates with malloc, hence std::free. If it fails, the mangled name is used.
  std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                               std::free);
  return DottedName(status == 0 ? plain.get() : type.name());
}

}  // namespace Engine
