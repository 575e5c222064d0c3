// Lends copies of interface templates and takes them back for reuse: to a panel, which gives back all it
// borrowed when it closes, or to anyone by the template's name.
//
//   auto row = ObjectPoolManager::Instance().Spawn(panelId, "row", template);     row->go, row->obj
//   ObjectPoolManager::Instance().Recycle(panelId, "row", row->go, row->obj);
//
// A borrower places the copy and switches it on. A copy that waits for the next borrower lies under the
// hidden root, keeps its texts and fields, and has no timer, tween or routine left.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "engine/base/OrderedMap.h"
#include "ui/effects/ObjectCache.h"

namespace HotFix_Project {

// A copy that waits in the shared cache, under the key of the list that lent it.
class ObjectCacheInfo final : public ICache {
 public:
  std::shared_ptr<CacheInfo> cache;

  ObjectCacheInfo(std::string key, std::shared_ptr<CacheInfo> cache)
      : cache(std::move(cache)), _key(std::move(key)) {}
  bool IsStrong() const override { return false; }
  std::string Key() const override { return _key; }
  void Destroy() override { cache->Destroy(); }

 private:
  std::string _key;
};

// Tells lists apart whose templates have the same name.
struct ObjectCacheAutoId {
  static int32_t AutoId();
};

// The copies of one template.
class ObjectListCache {
 public:
  using Info = std::shared_ptr<CacheInfo>;
  using InfoList = std::vector<Info>;

  Engine::Ref<Engine::Object> Template;

  explicit ObjectListCache(Engine::Object& original);

  // Takes back the oldest one first when too many are lent; whoever has that one isn't told.
  Info Spawn();
  template <class T>
  Info Spawn(T*& component) {
    Info info = Lend();
    component = info ? info->go->template Get<T>() : nullptr;
    return info;
  }
  InfoList SpawnList(int32_t count);
  template <class T>
  InfoList SpawnList(int32_t count, std::vector<T*>& components) {
    InfoList list = SpawnList(count);
    components.clear();
    for (const Info& info : list) components.push_back(info->go->template Get<T>());
    return list;
  }
  // One that the list doesn't remember. None when the template is gone and no copy waits.
  Info SpawnObject();

  // Only what the list has lent: anything else is left alone.
  void Recycle(const Info& info);
  void Recycle(Engine::Object* go, std::any obj);
  void RecycleList();
  void RecycleObject(const Info& info);
  void RecycleObject(Engine::Object* go, std::any obj);
  Info GetCacheInfo(const Engine::Object* go) const;

 private:
  Info Lend();

  static constexpr size_t maxContainerCount = 30;
  std::string _objName, _key;
  InfoList containerSpawn;  // lent, oldest first
};

class UIFollowTarget;

class ObjectPoolManager : public Singleton<ObjectPoolManager> {
 public:
  using Info = ObjectListCache::Info;
  using InfoList = ObjectListCache::InfoList;

  // What a panel borrows, by a key of its own

  Info Spawn(int32_t panelId, const std::string& key, Engine::Object* go) {
    return NeedList(panelId, key, go).Spawn();
  }
  template <class T>
  Info Spawn(int32_t panelId, const std::string& key, Engine::Object* go, T*& behaviour) {
    return NeedList(panelId, key, go).Spawn(behaviour);
  }
  InfoList SpawnList(int32_t panelId, const std::string& key, Engine::Object* go, int32_t count) {
    return NeedList(panelId, key, go).SpawnList(count);
  }
  template <class T>
  InfoList SpawnList(int32_t panelId, const std::string& key, Engine::Object* go, int32_t count,
                     std::vector<T*>& listBehaviour) {
    return NeedList(panelId, key, go).SpawnList(count, listBehaviour);
  }
  void Recycle(int32_t panelId, const std::string& key, Engine::Object* go, std::any obj = {});
  void RecycleList(int32_t panelId, const std::string& key);
  void RecyclePanelIdAllCacheObject(int32_t panelId);
  // None when there is neither a list nor a template for one.
  ObjectListCache* GetObjectListCache(int32_t panelId, const std::string& key, Engine::Object* go);

  // What anyone borrows. No key means the template's name, which every copy has too.

  Info Spawn(Engine::Object* go, const std::string& key = "");
  InfoList SpawnList(Engine::Object* go, int32_t count, const std::string& key = "");
  std::vector<Engine::Object*> SpawnObjList(Engine::Object* go, int32_t count, const std::string& key = "");
  void Recycle(const std::string& key, Engine::Object* go, std::any obj = {});
  void RecycleList(const std::string& key);
  ObjectListCache* GetObjectListCache(const std::string& key, Engine::Object* go);

  // Objects by which effects carry others: empty ones, and ones that keep over something in the world.
  // However many are lent, none is taken back before its effect is over.

  Engine::Object& EmptySceneOjectTemplate();
  Info SpawnEmptySceneObject();
  void RecycleEmptySceneObject(Engine::Object* go) { Recycle(_emptySceneObjectKey, go); }
  Engine::Object& UIFollowObjTemplate();
  UIFollowTarget& SpawnUIFollowTarget();  // with its cameras, and no target yet
  void RecycleUIFollowTarget(Engine::Object* go) { Recycle(_uiFollowObjKey, go); }

  void SetMaxSize(int32_t size) { ObjectCache<ObjectCacheInfo>::maxSize() = size; }
  void SetDestroyDelay(int32_t seconds) { ObjectCache<ObjectCacheInfo>::delayDestroyTime() = seconds; }

 private:
  using Lists = Engine::OrderedMap<std::string, std::unique_ptr<ObjectListCache>>;
  static ObjectListCache* FindOrMake(Lists& lists, const std::string& key, Engine::Object* go);
  ObjectListCache& NeedList(int32_t panelId, const std::string& key, Engine::Object* go);

  static constexpr const char *_emptySceneObjectKey = "EmptySceneObject", *_uiFollowObjKey = "UIFollowRoot";

  Engine::OrderedMap<int32_t, Lists> _panelObjectListCacheDic;
  Lists _objectListCacheDic;
  Engine::Ref<Engine::Object> _emptySceneObjectTemplate, _uiFollowObjTemplate;
};

}  // namespace HotFix_Project
