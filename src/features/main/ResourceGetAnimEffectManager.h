// Plays how gained resources reach the resource bar: for each a sound and a number that counts up at once,
// and a swarm of coins or diamonds that flies to its icon, one swarm after the other.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "config/RewardKinds.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

class AddResourceAnim;
class BaseRewardInfo;

class ResourceGetAnimEffectManager : public Singleton<ResourceGetAnimEffectManager> {
 public:
  // Where resources fly to, and the number that counts. The resource bar gives them when it has its window;
  // before that nothing plays.
  struct Targets {
    Engine::Ref<Engine::Object> diamondIcon, coinIcon;
    Engine::Ref<Engine::Label> coinValue;
  };
  struct Gain {
    Engine::Vector3 startPos{0};
    bool isUI = true;             // from a place of the interface, else of the map
    bool receivedReward = false;  // the amounts have it in already
    float scale = 1;              // of the swarm
  };

  ResourceGetAnimEffectManager();
  ~ResourceGetAnimEffectManager() override;

  void UpdateResourceBarInfo(Targets targets) { _resBarWindow = std::move(targets); }
  void SetOtherShowEffect(Engine::Label* label) { _otherShowEffect = label; }  // counts honour points

  // Only the resources of the list count.
  void PlayResourceGetAnim(const std::vector<std::shared_ptr<BaseRewardInfo>>& list, const Gain& gain);
  // False for a currency that has no effect. The swarm leaves after so many seconds.
  bool PlayResourceGetAnim(GameCurrencyEnum currency, int64_t count, float delay, const Gain& gain);
  void UpdateAddResAnim(GameCurrencyEnum currency, int64_t num);  // of a number that counts already
  void Clear();

 private:
  void ShowAddResAnim(GameCurrencyEnum currency, Engine::Label* label, int64_t held, int64_t change,
                      bool receivedReward);
  void PlayGetResAnim(GameCurrencyEnum currency, Engine::Object& target, int64_t count, float delay,
                      const Gain& gain);

  Targets _resBarWindow;
  Engine::Ref<Engine::Label> _otherShowEffect;
  std::map<GameCurrencyEnum, std::unique_ptr<AddResourceAnim>> _addResAnimDic;
};

}  // namespace HotFix_Project
