// Things that several users share by a key. Whoever needs one installs it, and uninstalls it when done; half
// a minute after the last user has gone it is destroyed. Each kind of thing has a registry of its own.
#pragma once

#include <memory>
#include <string>

#include "Code/Framework/core/Names.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Loop.h"

namespace HotFix_Project {

class IShare {
 public:
  int32_t count = 0;  // of users
  double time = 0;    // game time when the last one left

  virtual ~IShare() = default;
  virtual void Destroy() = 0;
};

template <class T>
class ObjectShare {
 public:
  static float& destroyDelay() { return state->destroyDelay; }  // seconds of game time

  static bool HasShareData(const std::string& key) { return state->shareDataDic.Contains(key); }
  static void AddShareData(const std::string& key, std::shared_ptr<T> data) {
    if (HasShareData(key)) throw std::logic_error("error:key为" + key + "的数据已存在");
    data->time = Engine::Time().now;
    state->shareDataDic.Add(key, std::move(data));
  }
  // One more user; none when there is no such thing.
  static std::shared_ptr<T> InstallShareData(const std::string& key) {
    std::shared_ptr<T> data = state->shareDataDic.Get(key);
    if (data) data->count++;
    return data;
  }
  static void UnInstallShareData(const std::string& key) {
    std::shared_ptr<T> data = state->shareDataDic.Get(key);
    if (!data) return;
    if (data->count == 0) throw std::logic_error("error:不应该");
    if (--data->count == 0) data->time = Engine::Time().now;
  }

 private:
  struct State {
    Engine::OrderedMap<std::string, std::shared_ptr<T>> shareDataDic;
    float destroyDelay = 30;
    int32_t frames = 0;

    State() { Engine::Loop().Add(Engine::Stage::UpdateList, {this, &State::Sweep}); }

    void Sweep() {
      constexpr int32_t CHECK_UPDATE_FRAME = 700;
      if (++frames < CHECK_UPDATE_FRAME) return;
      frames = 0;
      auto all = shareDataDic;  // what is destroyed may change the registry
      for (auto& [key, data] : all) {
        if (data->count > 0 || Engine::Time().now - data->time <= destroyDelay) continue;
        shareDataDic.Remove(key);
        data->Destroy();
      }
    }
  };

  static constinit inline Engine::Global<State> state;
};

}  // namespace HotFix_Project
