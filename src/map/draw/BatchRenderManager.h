// What the map draws many of at once, and which is no object of the scene: each batch shows itself in every frame
// in which it is active. It registers when it is made, and reads as none once it has gone.
//
//   BatchRenderManager::Instance().AddBathRender(this);
#pragma once

#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Ref.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"

namespace HotFix_Project {

class IBatchRender : public Engine::Referable {
 public:
  virtual bool IsActive() const = 0;
  virtual bool IsSupportGPUInstance() const = 0;
  virtual void OnGPUInstanceRender() = 0;  // where the device has a way for copies of one mesh
  virtual void OnNormalRender() = 0;
};

// Copies of one mesh.
class BaseBatchRender : public IBatchRender {
 public:
  int32_t BatchCount = 0;

  bool IsActive() const override { return true; }
  virtual int32_t Layer() const { return 0; }
  virtual const std::vector<Engine::Matrix>& BatchMatrix4x4() const = 0;  // where they are
  virtual const Engine::PropertyBlock* BatchMatBlock() const = 0;         // of all copies, or none
  bool IsSupportGPUInstance() const override { return false; }
  void OnGPUInstanceRender() override;
  void OnNormalRender() override;
  virtual const Engine::PropertyBlock* GetObjMatBlock(int32_t /*index*/) const { return nullptr; }  // of one

 protected:
  Engine::Ref<Engine::Mesh> mesh;
  Engine::Ref<Engine::Material> mat;

 private:
  void Show(int32_t index, const Engine::PropertyBlock* values) const;
};

class BatchRenderManager : public Singleton<BatchRenderManager> {
 public:
  ~BatchRenderManager() override { Clear(); }
  void AddBathRender(IBatchRender* batch);  // none is ignored
  void Clear();

 private:
  void OnLateUpdate();
  std::vector<Engine::Ref<IBatchRender>> _list;
};

}  // namespace HotFix_Project
