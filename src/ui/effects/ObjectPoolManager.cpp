/*
 * Clones templates on loan and keeps returned clones for reuse. Lists are found by key, within a
 * panel id or in one shared dictionary, and are made when a caller first brings a template. A list
 * asks ObjectCache for a waiting copy before it clones, and remembers what it lends. Giving back
 * drops the record from that memory, ends the object's timed work, moves it under the hidden root
 * and hands it to the cache, which may later destroy it.
 */
#include "ui/effects/ObjectPoolManager.h"

#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Text.h"
#include "engine/scene/Owners.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object;

using Info = ObjectListCache::Info;
using InfoList = ObjectListCache::InfoList;

namespace {

constinit Engine::Global<int32_t> autoId;

Object& MakeHidden(const char* name) {
  Object& made = Object::Create(name);
  made.SetActive(false);
  made.SetParent(&GameInstance::HideRoot(), false);
  return made;
}

}  // namespace

int32_t ObjectCacheAutoId::AutoId() { return ++*autoId; }

ObjectListCache::ObjectListCache(Object& original)
    : Template(&original),
      _objName(original.name),
      _key(original.name + Engine::ToText(ObjectCacheAutoId::AutoId())) {}

Info ObjectListCache::SpawnObject() {
  // A waiting copy may have been destroyed with its scene; such records are dropped and the next
  // one is asked for.
  while (auto waiting = ObjectCache<ObjectCacheInfo>::Get(_key))
    if (waiting->cache->go) return waiting->cache;
  if (!Template) return nullptr;
  Object& copy = Object::Clone(*Template);
  // Recycling without a key looks the list up by the object's name, so a copy must bear the
  // template's.
  copy.name = _objName;
  return std::make_shared<CacheInfo>(CacheInfo{&copy, {}});
}

Info ObjectListCache::Lend() {
  // Those that went with a scene don't come back.
  std::erase_if(containerSpawn, [](const Info& lent) { return !lent->go; });
  Info info = SpawnObject();
  if (info) containerSpawn.push_back(info);
  return info;
}

Info ObjectListCache::Spawn() {
  // The 31st loan takes back the first. Recycle erases from the very vector that front() refers
  // into, so it gets a pointer of its own.
  if (containerSpawn.size() >= maxContainerCount) Recycle(Info(containerSpawn.front()));
  return Lend();
}

InfoList ObjectListCache::SpawnList(int32_t count) {
  InfoList list;
  // Lend has no limit, so a long list doesn't take back its own first entries. The result is
  // shorter than count when the template is gone and too few copies wait.
  for (int32_t i = 0; i < count; i++)
    if (Info info = Lend()) list.push_back(std::move(info));
  return list;
}

void ObjectListCache::Recycle(const Info& info) {
  // Records are compared by pointer. Giving the same one back twice does nothing the second time,
  // so this path doesn't cache a copy twice.
  if (std::erase(containerSpawn, info)) RecycleObject(info);
}

void ObjectListCache::Recycle(Object* go, std::any obj) {
  Info info = GetCacheInfo(go);
  if (!info) return;
  info->obj = std::move(obj);
  Recycle(info);
}

void ObjectListCache::RecycleList() {
  for (const Info& info : std::exchange(containerSpawn, {})) RecycleObject(info);
}

void ObjectListCache::RecycleObject(const Info& info) {
  if (!info->go) return;
  Engine::EndTimedWork(*info->go);
  info->go->SetParent(&GameInstance::HideRoot(), false);
  // The borrower may keep his record; the next one gets another.
  auto waiting = std::make_shared<CacheInfo>(*info);
  ObjectCache<ObjectCacheInfo>::Recycle(std::make_shared<ObjectCacheInfo>(_key, std::move(waiting)));
}

void ObjectListCache::RecycleObject(Object* go, std::any obj) {
  RecycleObject(std::make_shared<CacheInfo>(CacheInfo{go, std::move(obj)}));
}

Info ObjectListCache::GetCacheInfo(const Object* go) const {
  // Lent records whose object is gone hold null too, and would match a null argument.
  if (!go) return nullptr;
  for (const Info& info : containerSpawn)
    if (info->go == go) return info;
  return nullptr;
}

ObjectListCache* ObjectPoolManager::FindOrMake(Lists& lists, const std::string& key, Object* go) {
  if (auto* found = lists.Find(key)) {
    // A list outlives its template. The next caller's object takes the place of one that is gone;
    // while the old one lives, go is ignored.
    if (!(*found)->Template) (*found)->Template = go;
    return found->get();
  }
  if (!go) return nullptr;
  return lists.Set(key, std::make_unique<ObjectListCache>(*go)).get();
}

ObjectListCache* ObjectPoolManager::GetObjectListCache(int32_t panelId, const std::string& key, Object* go) {
  Lists* lists = _panelObjectListCacheDic.Find(panelId);
  // Looking up alone must not leave an empty entry for the panel, which operator[] would add.
  if (!lists && !go) return nullptr;
  return FindOrMake(lists ? *lists : _panelObjectListCacheDic[panelId], key, go);
}

ObjectListCache& ObjectPoolManager::NeedList(int32_t panelId, const std::string& key, Object* go) {
  if (auto* list = GetObjectListCache(panelId, key, go)) return *list;
  throw std::logic_error("Nothing to copy for " + key + " of panel " + Engine::ToText(panelId));
}

void ObjectPoolManager::Recycle(int32_t panelId, const std::string& key, Object* go, std::any obj) {
  if (auto* list = GetObjectListCache(panelId, key, nullptr)) list->Recycle(go, std::move(obj));
}

void ObjectPoolManager::RecycleList(int32_t panelId, const std::string& key) {
  if (auto* list = GetObjectListCache(panelId, key, nullptr)) list->RecycleList();
}

void ObjectPoolManager::RecyclePanelIdAllCacheObject(int32_t panelId) {
  // The lists themselves stay, so a panel that opens again finds the copies that still wait under
  // the same keys.
  if (Lists* lists = _panelObjectListCacheDic.Find(panelId))
    for (auto& [key, list] : *lists) list->RecycleList();
}

ObjectListCache* ObjectPoolManager::GetObjectListCache(const std::string& key, Object* go) {
  return FindOrMake(_objectListCacheDic, key, go);
}

Info ObjectPoolManager::Spawn(Object* go, const std::string& key) {
  return go ? GetObjectListCache(key.empty() ? go->name : key, go)->Spawn() : nullptr;
}

InfoList ObjectPoolManager::SpawnList(Object* go, int32_t count, const std::string& key) {
  return go ? GetObjectListCache(key.empty() ? go->name : key, go)->SpawnList(count) : InfoList();
}

std::vector<Object*> ObjectPoolManager::SpawnObjList(Object* go, int32_t count, const std::string& key) {
  std::vector<Object*> objects;
  for (const Info& info : SpawnList(go, count, key)) objects.push_back(info->go);
  return objects;
}

void ObjectPoolManager::Recycle(const std::string& key, Object* go, std::any obj) {
  if (!go) return;
  if (auto* list = GetObjectListCache(key.empty() ? go->name : key, nullptr))
    list->Recycle(go, std::move(obj));
}

void ObjectPoolManager::RecycleList(const std::string& key) {
  if (auto* list = GetObjectListCache(key, nullptr)) list->RecycleList();
}

Object& ObjectPoolManager::EmptySceneOjectTemplate() {
  if (!_emptySceneObjectTemplate) _emptySceneObjectTemplate = &MakeHidden(_emptySceneObjectKey);
  return *_emptySceneObjectTemplate;
}

Info ObjectPoolManager::SpawnEmptySceneObject() {
  // Goes through SpawnList because Spawn would take back the oldest of 30. Element 0 exists, since
  // the template has just been made sure of.
  return SpawnList(&EmptySceneOjectTemplate(), 1, _emptySceneObjectKey)[0];
}

Object& ObjectPoolManager::UIFollowObjTemplate() {
  if (!_uiFollowObjTemplate) {
    _uiFollowObjTemplate = &MakeHidden(_uiFollowObjKey);
    _uiFollowObjTemplate->Add<UIFollowTarget>();
  }
  return *_uiFollowObjTemplate;
}

UIFollowTarget& ObjectPoolManager::SpawnUIFollowTarget() {
  Info info = SpawnList(&UIFollowObjTemplate(), 1, _uiFollowObjKey)[0];
  UIFollowTarget& follower = *info->go->Get<UIFollowTarget>();
  // A reused copy keeps its fields, so the former borrower's target has to be cleared.
  follower.target = nullptr;
  follower.gameCamera = UIUtil::MainCamera();
  follower.uiCamera = UIUtil::UICamera();
  return follower;
}

}  // namespace HotFix_Project
