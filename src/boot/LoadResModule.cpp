/*
 * Reads the config tables and loads in advance what the game wants at hand, reporting both to the
 * loading bar. Events start the tables and the general preload; the tables come first, since the
 * rows of the preload are taken from them. Each row's type picks a loader, which throws when
 * something is missing, and LoadRow turns that into a log line and a count. Both preloads are
 * routines that handle one item and then wait for the next frame, and end in FinishPreload.
 */
#include "boot/LoadResModule.h"

#include "Code/Framework/core/LancherProgress.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "config/HeroTables.h"
#include "config/MetaManager.h"
#include "config/StoryTables.h"
#include "engine/assets/Resources.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Material.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

namespace {

void ReportProgress(LoadingTaskID task, float progress) {
  LancherProgressHandle::Instance().UpdateLoadingTaskProgress(task, progress);
}

void Require(bool isThere, const std::string& path) {
  // The path in the message ends up in the error line that LoadRow writes.
  if (!isThere) throw std::runtime_error(path + " is missing");
}

template <class T>
void Load(const std::string& path) {
  Require(ResourcesManager::LoadResource<T>(path), path);
}

void LoadMap(const std::string& path) {
  auto* map = ResourcesManager::LoadResource<Engine::TextAsset>(path);
  // An empty map counts as missing.
  Require(map && !map->bytes.empty(), path);
  // Moves the bytes out, so the asset no longer holds the map after this line.
  GameData::Instance().MapSceneData->UpdateMapData(std::move(map->bytes));
  Engine::Resources::Unload(map);  // a large one, and nobody else reads it
}

void LoadAtlasInfo(const std::string& path) {
  auto* index = ResourcesManager::LoadResource<Engine::TextAsset>(path);
  Require(index, path);
  UIAtlasSpriteInfoManager::Instance().InitAtlasInfo(index->Text());
  // Only after InitAtlasInfo has gone through the text, which comes from this asset.
  ResourcesManager::Unload(path, index, false);
}

void LoadVideo(const std::string& path) {
  // For a player who is not new the row loads nothing and still counts as done.
  if (GameData::Instance().MarkData->IsNewUser) Load<Engine::Object>(path);
}

void LoadClone(const std::string& path) {
  Require(ResourcesManager::LoadResource<Engine::Referable>(path, true), path);
}

void LoadShaders(const std::string& folder) {
  // The added slash keeps "a/b" from matching "a/bc/x". The first shader that fails ends the
  // folder, which then counts as one missing row.
  for (const std::string& path : Engine::Resources::PathsOfKind("shader"))
    if (path.starts_with(folder + "/")) Load<Engine::Shader>(path);
}

struct PreLoadResType {
  int32_t type;
  void (*load)(const std::string& path);
};
constexpr PreLoadResType preLoadResTypes[] = {
    {1, Load<Engine::Object>},
    {2, Load<Engine::AudioClip>},
    {3, Load<Engine::Material>},
    {4, Load<Engine::Referable>},  // a scene
    {5, LoadMap},
    {6, Load<Engine::Texture>},
    {7, LoadClone},
    {8, LoadAtlasInfo},
    {10, LoadVideo},
    {100, LoadShaders},
};

// False, and an error line, for what cannot be loaded. Other kinds load nothing.
bool LoadRow(const MetaPreLoadRes& row) {
  try {
    // Compares with every entry, so a type listed twice would run both loaders.
    for (const PreLoadResType& known : preLoadResTypes)
      if (known.type == row.ResType) known.load(row.StringValue);
    // A type that is not in the table, such as 9, gets here too and is not counted as missing.
    return true;
  } catch (const std::exception& error) {
    Debug::LogError("Preloading {0}: {1}", row.ID, error.what());
    return false;
  }
}

void FinishPreload() {
  // Set before the report, so that whoever reacts to the full bar finds the mark already true.
  GameData::Instance().MarkData->IsPreLoadResDone = true;
  ReportProgress(LoadingTaskID::PreLoad, 1);
}

Engine::Routine PreLoad() {
  auto rows = MetaPreLoadRes::GetAll();
  size_t missing = 0;
  for (size_t i = 0; i < rows.size(); i++) {
    // What lies in a file is read by other threads first.
    if (const std::string& path = rows[i].StringValue; Engine::Resources::Exists(path)) {
      const auto reading = Engine::Resources::LoadAsync(path);
      while (!reading->done) co_await Engine::NextFrame();
    }
    if (!LoadRow(rows[i])) missing++;
    // Failed rows count as well: four rows report 0.25, 0.5, 0.75 and 1. With no rows the loop is
    // skipped, and with it the division by zero.
    ReportProgress(LoadingTaskID::PreLoad, static_cast<float>(i + 1) / static_cast<float>(rows.size()));
    co_await Engine::NextFrame();
  }
  if (missing > 0) Debug::LogError("{0} of {1} resources could not be preloaded", missing, rows.size());
  // Reached even when rows are missing, so a lost resource does not hold up the start.
  FinishPreload();
}

Engine::Routine PreLoadHeroes() {
  const std::vector<std::string>& paths = MetaHeroItem::GetAllPath();
  if (paths.empty()) co_return;
  for (size_t i = 0; i < paths.size(); i++) {
    ResourcesManager::LoadSceneObject(paths[i]);
    // Counts from 0, so after the last of four heroes the bar stands at 0.75; FinishPreload brings
    // it to 1.
    ReportProgress(LoadingTaskID::PreLoad, static_cast<float>(i) / static_cast<float>(paths.size()));
    co_await Engine::NextFrame();
  }
  FinishPreload();
}

}  // namespace

ListeningTable LoadMetaProcessor::ListenModuleEvents() { return {{this, &LoadMetaProcessor::OnInitMetaRes}}; }

void LoadMetaProcessor::OnInitMetaRes(const ME_InitMeta&) {
  // Loads within the event itself. If it throws, neither the report nor the mark below follows.
  MetaManager::Init("Config");
  ReportProgress(LoadingTaskID::LoadStaticConfig, 1);
  GameData::Instance().MarkData->IsMetaLoadDone = true;
}

ListeningTable PreLoadProcessor::ListenModuleEvents() {
  return {{this, &PreLoadProcessor::OnStartPreLoadRes}};
}

void PreLoadProcessor::OnStartPreLoadRes(const ME_PreLoadRes&) {
  // Runs on RoutineManager and not on LancherRoutine, whose Dispose would stop it together with
  // the launcher.
  RoutineManager::Instance().StartRoutine(PreLoad());
}
void PreLoadProcessor::OnStartHeroPreLoadRes() { RoutineManager::Instance().StartRoutine(PreLoadHeroes()); }

}  // namespace HotFix_Project
