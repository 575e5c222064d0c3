// What the client can load by name. The content build writes one folder with a catalogue; a name such as
// "Res/Prefabs/UI/Notice/NoticePanel" leads to a file and its kind. Names never leave that folder.
//
// A synchronous load answers at once. An asynchronous one never completes in the frame in which it starts.
// What is missing or broken gives none and one clear error line.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

namespace Engine {

class Object;

// A text or bytes, as a file has them.
class TextAsset : public Asset {
 public:
  std::vector<uint8_t> bytes;
  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
};

// An object tree to make copies of.
class Template : public Asset {
 public:
  Ref<Object> original;  // asleep
  Object& Instantiate(Object* parent = nullptr) const;
};

// An operation under way: asked once a frame, or awaited in a routine by WaitWhile.
template <class T>
struct Loading {
  bool done = false;
  float progress = 0;
  Ref<T> result;
  std::string error;  // empty when all went well
};

namespace Resources {

// The folder that the content build wrote; names are looked up in its catalogue.
void SetFolder(std::string folder);
const std::string& Folder();

bool Exists(std::string_view path);
Asset* LoadAny(std::string_view path);  // with or without its ending
template <class T>
T* Load(std::string_view path) {
  return dynamic_cast<T*>(LoadAny(path));
}
std::shared_ptr<Loading<Asset>> LoadAsync(std::string_view path);
void Unload(Asset* asset);
// Ends every asset that no component refers to and nobody has pinned.
void Sweep();
void Pin(Asset& asset);
void Unpin(Asset& asset);

}  // namespace Resources

// Replaces the scene by the named one; objects kept across scenes stay, timers are cancelled.
bool LoadScene(std::string_view path);
std::shared_ptr<Loading<Object>> LoadSceneAsync(std::string_view path);

}  // namespace Engine
