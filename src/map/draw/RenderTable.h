// The renders of one kind of node, by the node's id: each is shown once, however often it is added.
//
//   renders.Add(land.id, land,
//               [] { return MapObjPool::GetMapObj<LandRender>(MapObjPoolType::TerritoryRender); });
#pragma once

#include "engine/base/OrderedMap.h"
#include "map/draw/MapSceneRenderBase.h"

namespace HotFix_Project {

template <class Key, class Render>
class RenderTable {
 public:
  // Makes the render, or takes it from the pool, and shows the record with it. None when the id is empty or
  // there already, or when `make` gives none.
  template <class Record, class Make>
  Render* Add(const Key& id, Record& record, Make make) {
    if constexpr (std::is_same_v<Key, std::string>)
      if (id.empty()) return nullptr;
    if (renders.Contains(id)) return nullptr;
    Render* render = make();
    if (!render) return nullptr;
    renders.Add(id, render);
    render->Init(record);
    return render;
  }
  void Del(const Key& id) {
    Engine::Ref<Render> render = renders.Get(id);
    renders.Remove(id);
    if (render) render->OnDispose();
  }
  Render* Find(const Key& id) const { return renders.Get(id); }
  bool Contains(const Key& id) const { return renders.Contains(id); }
  int32_t Count() const { return static_cast<int32_t>(renders.Count()); }
  void SwitchShowState() {
    for (auto& [id, render] : renders)
      if (render) render->SwitchShowState();
  }
  void Dispose() {
    auto all = std::move(renders);
    renders = {};
    for (auto& [id, render] : all)
      if (render) render->OnDispose();
  }

  auto begin() const { return renders.begin(); }
  auto end() const { return renders.end(); }

 private:
  Engine::OrderedMap<Key, Engine::Ref<Render>> renders;
};

}  // namespace HotFix_Project
