// A plugin: a library of plain C functions in the device's plugin folder, opened when the first one is
// called. What is missing is logged once, and calls of it do nothing.
//
//   constinit Global<NativeLibrary> ...      library.Call<const char*>("CS_QV_Foundation_OpenUUIDs")
#pragma once

#include <map>
#include <string>

namespace Engine {

class NativeLibrary {
 public:
  explicit NativeLibrary(std::string name) : name(std::move(name)) {}
  ~NativeLibrary();
  NativeLibrary(const NativeLibrary&) = delete;

  // The argument's types are the function's own. Without it, the result is zero.
  template <class Result = void, class... Arguments>
  Result Call(const char* function, Arguments... arguments) {
    auto* address = reinterpret_cast<Result (*)(Arguments...)>(Find(function));
    return address ? address(arguments...) : Result();
  }
  void* Find(const char* function);

 private:
  void* Open();

  std::string name;
  void* library = nullptr;
  bool tried = false;
  std::map<std::string, void*, std::less<>> functions;
};

}  // namespace Engine
