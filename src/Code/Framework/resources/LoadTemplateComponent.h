// Shows one copy of a template below a parent, and gives it back when its owner is done with it. What arrives
// after another path was asked for, or after the end, goes back unseen.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Object.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class LoadTemplateComponent {
 public:
  struct Options {
    bool active = true;
    // Which parts of the pose are set to Pos, Rot and Scale; the others are read from the copy.
    bool updatePos = false, updateRot = false, updateScale = false;
    bool async = true;
  };

  // Called after each load, and when a path is asked for that already shows.
  explicit LoadTemplateComponent(std::function<void()> onLoadResDone = nullptr);
  virtual ~LoadTemplateComponent();
  LoadTemplateComponent(const LoadTemplateComponent&) = delete;

  void LoadTemplate(const std::string& path, Engine::Object* parent, Options options);
  void LoadTemplate(const std::string& path, Engine::Object* parent) { LoadTemplate(path, parent, {}); }
  void UnLoadTemplate();  // forgets the callback too
  virtual void Dispose() { UnLoadTemplate(); }

  Engine::Object* Obj() const { return obj; }  // none while it is loading
  Engine::Object* ParentTran() const { return parent; }

  bool Active() const { return options.active; }
  void SetActive(bool active);
  // Local ones. Set before the load is over, they hold for what it brings.
  Engine::Vector3 Pos() const { return pos; }
  void SetPos(Engine::Vector3 value);
  Engine::Quaternion Rot() const { return rot; }
  void SetRot(Engine::Quaternion value);
  Engine::Vector3 Scale() const { return scale; }
  void SetScale(Engine::Vector3 value);

 protected:
  virtual void ChangeActive(bool) {}
  virtual void UpdateShowInfo();  // puts the copy in its place

 private:
  void LoadTemplateDone(Engine::Object* object);
  void TellDone();
  void ReturnObject();

  std::function<void()> onLoadResDone;
  std::string path;
  Options options;
  Engine::Ref<Engine::Object> obj, parent;
  Engine::Vector3 pos{0}, scale{1};
  Engine::Quaternion rot{1, 0, 0, 0};
  std::shared_ptr<int> request;  // a new one for each load; the old one's answer finds it gone
};

}  // namespace HotFix_Project
