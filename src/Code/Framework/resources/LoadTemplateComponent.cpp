/*
 * Holds one copy of a template and the pose it should have. LoadTemplate gives back the old copy
 * and asks for the new one; LoadTemplateDone places it through UpdateShowInfo and then calls back.
 * The request token ties an asynchronous answer to the load that asked for it.
 */
#include "Code/Framework/resources/LoadTemplateComponent.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"

namespace HotFix_Project {

using Engine::Object;

LoadTemplateComponent::LoadTemplateComponent(std::function<void()> onLoadResDone)
    : onLoadResDone(std::move(onLoadResDone)) {}
LoadTemplateComponent::~LoadTemplateComponent() { UnLoadTemplate(); }

void LoadTemplateComponent::LoadTemplate(const std::string& newPath, Object* newParent, Options newOptions) {
  if (newPath.empty()) return;
  // While that path is still loading nothing happens here, as the callback follows anyway; the new
  // parent and options are not taken over.
  if (newPath == path) {
    if (obj) TellDone();
    return;
  }
  ReturnObject();
  path = newPath;
  parent = newParent;
  options = newOptions;
  request = std::make_shared<int>();
  if (!options.async) return LoadTemplateDone(ResourcesManager::LoadSceneObject(path, true));
  ResourcesManager::LoadSceneObjectAsync(
      path,
      [this, newPath, request = std::weak_ptr<int>(request)](Object* object) {
        // Must come before any use of this, which may be destroyed by now. It unloads by newPath,
        // since path may name another template.
        if (request.expired()) return ResourcesManager::Unload(newPath, object, true);
        LoadTemplateDone(object);
      },
      true);
}

void LoadTemplateComponent::LoadTemplateDone(Object* object) {
  if (!object) return Debug::LogError(" obj is null path " + path);
  obj = object;
  UpdateShowInfo();
  TellDone();
}

void LoadTemplateComponent::TellDone() {
  auto done = onLoadResDone;  // it may drop this loader
  if (done) done();
}

void LoadTemplateComponent::UpdateShowInfo() {
  if (parent) obj->SetParent(parent, false);
  if (options.updatePos) obj->SetLocalPosition(pos);
  if (options.updateRot) obj->SetLocalRotation(rot);
  if (options.updateScale) obj->SetLocalScale(scale);
  // Read back so that parts not set from here show the template's own values.
  pos = obj->LocalPosition();
  rot = obj->LocalRotation();
  scale = obj->LocalScale();
  obj->SetActive(options.active);
}

void LoadTemplateComponent::ReturnObject() {
  // Dropping the token makes the answer to a load under way go back unseen.
  request = nullptr;
  ResourcesManager::Unload(path, obj, true);
  obj = nullptr;
  path.clear();
}

void LoadTemplateComponent::UnLoadTemplate() {
  ReturnObject();
  onLoadResDone = nullptr;
}

void LoadTemplateComponent::SetActive(bool active) {
  if (active == options.active) return;
  options.active = active;
  // Called while loading too, when there is no copy yet; UpdateShowInfo applies options.active
  // later.
  ChangeActive(active);
  if (obj) obj->SetActive(active);
}

void LoadTemplateComponent::SetPos(Engine::Vector3 value) {
  pos = value;
  // Lets UpdateShowInfo place a copy still on its way; LoadTemplate replaces the options, and this
  // flag with them.
  options.updatePos = true;
  if (obj) obj->SetLocalPosition(value);
}
void LoadTemplateComponent::SetRot(Engine::Quaternion value) {
  rot = value;
  options.updateRot = true;
  if (obj) obj->SetLocalRotation(value);
}
void LoadTemplateComponent::SetScale(Engine::Vector3 value) {
  scale = value;
  options.updateScale = true;
  if (obj) obj->SetLocalScale(value);
}

}  // namespace HotFix_Project
