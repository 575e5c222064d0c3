/*
 * Opens the plugin at the first lookup and keeps the library and each address found, until the
 * destructor closes it and the addresses become invalid.
 */
#include "engine/device/NativeLibrary.h"

#include <dlfcn.h>

#include <utility>

#include "engine/base/Log.h"
#include "engine/device/Device.h"

namespace Engine {

NativeLibrary::~NativeLibrary() {
  if (library) dlclose(library);
}

void* NativeLibrary::Open() {
  // One attempt only: a failed one is remembered too, even if the folder is set later.
  if (std::exchange(tried, true)) return library;
  const std::string& folder = TheDevice().pluginFolder;
  if (!folder.empty()) library = dlopen((folder + "/lib" + name + ".so").c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!library)
    LogWarning("There is no plugin " + name + (folder.empty() ? "" : std::string(": ") + dlerror()));
  return library;
}

void* NativeLibrary::Find(const char* function) {
  if (!Open()) return nullptr;
  auto [found, isNew] = functions.try_emplace(function);
  if (isNew && !(found->second = dlsym(library, function)))
    LogWarning("The plugin " + name + " has no " + function);
  return found->second;
}

}  // namespace Engine
