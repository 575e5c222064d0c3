// What the launcher's states and screens share, from the first frame on. The launcher's own object keeps it.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "Code/Framework/core/LancherProgress.h"
#include "Code/Framework/core/StateMachine.h"
#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace HotFix {

class LancherBasePanel;
class LancherContext;
using LancherMachine = ::Frame::Lib::StateMachine<LancherContext>;
using LancherState = ::Frame::Lib::IState<LancherContext>;

struct HollinSvrInfo {
  std::string loginServerUrl;
  int32_t loginServerPort = 10001;
  std::string resServerUrl, resVersion;  // as the settings say
  std::string remark;
  bool needCode = false;
  std::string opChannel;

  HollinSvrInfo();
};

// The resources that came with the program, by their paths without endings.
class LancherGameData {
 public:
  const std::unordered_set<std::string>& LocalRes() const { return localRes; }
  // A path in each line. What stands behind the last line feed is no line; an empty text changes nothing.
  void SetLoadLocalResConfig(std::string_view text);

 private:
  std::unordered_set<std::string> localRes{"Res/UI/Window/RepeatNetPanel"};
};

class LancherContext : public Engine::Referable {
 public:
  std::optional<HollinSvrInfo> serverInfo;  // from the first file on
  std::unique_ptr<LancherGameData> gameData;
  std::string localGameVersion;
  bool needUpdateGame = false;  // the program itself is too old to go on
  std::string serverURL;        // of the login, with the channel
  Engine::Ref<Engine::Object> gameObject;
  ProgressHolder loadingServerConfigProgress, loadingDLLProgress, loadingResourcesConfigPregress;
  LancherMachine* machine = nullptr;
  std::function<void()> callDispose;

  LancherContext();
  ~LancherContext();

  void Init(LancherMachine& machine);
  void ResetAll();  // begins anew, at the logo
  void Dispose();

  // None after Dispose.
  template <class T>
  T* Panel() const {
    for (const auto& panel : lancherUIList)
      if (T* found = dynamic_cast<T*>(panel.get())) return found;
    return nullptr;
  }

 private:
  std::vector<std::unique_ptr<LancherBasePanel>> lancherUIList;
};

}  // namespace HotFix
