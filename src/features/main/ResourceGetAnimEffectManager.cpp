/*
 * Turns a list of rewards into sounds, a counting number and swarms of icons that fly to the
 * resource bar. The bar has to hand over its targets first, since without a coin icon nothing
 * plays. Each reward goes by its currency: gold and diamonds send a swarm, honour points just
 * count up on a label set separately. Counting animations are kept by currency and used again
 * until Clear. When one ends it sends ME_RefreshResource, upon which the resource bar writes the
 * actual amounts.
 */
#include "features/main/ResourceGetAnimEffectManager.h"

#include <algorithm>
#include <limits>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/scene/GameInstance.h"
#include "features/resources/CurrencyGameData.h"
#include "features/rewards/RewardInfo.h"
#include "map/camera/FollowCameraDynamicPosMonitor.h"
#include "map/data/MapSelfGameData.h"
#include "model/GameData.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/effects/AddResourceAnim.h"
#include "ui/effects/AnimEffectManager.h"
#include "ui/effects/UITargetPosMonitor.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using enum GameCurrencyEnum;

namespace {

// Three resources that play one after the other leave after 0.2, 0.7 and 1.2 seconds.
constexpr float firstDelay = 0.2f, nextDelay = 0.5f;
constexpr int32_t pieces = 20;  // of a swarm on the map; half of them on the interface
constexpr int32_t manyPieces = 30;
constexpr int64_t manyDiamonds = 5000;

}  // namespace

// Constructor and destructor are defined here because the header just declares AddResourceAnim,
// and the map of unique_ptr needs the full type to destroy its entries.
ResourceGetAnimEffectManager::ResourceGetAnimEffectManager() = default;
ResourceGetAnimEffectManager::~ResourceGetAnimEffectManager() = default;

void ResourceGetAnimEffectManager::PlayResourceGetAnim(
    const std::vector<std::shared_ptr<BaseRewardInfo>>& list, const Gain& gain) {
  float delay = firstDelay;
  for (const auto& reward : list) {
    // Rewards of another kind, null entries and counts of zero are passed over.
    auto* resource = dynamic_cast<const ResourceRewardInfo*>(reward.get());
    if (!resource || resource->Count == 0) continue;
    // The delay grows just for what has played, so a currency without effect leaves no gap between
    // the swarms.
    if (PlayResourceGetAnim(resource->ResourceType, resource->Count, delay, gain)) delay += nextDelay;
  }
}

bool ResourceGetAnimEffectManager::PlayResourceGetAnim(GameCurrencyEnum currency, int64_t count, float delay,
                                                       const Gain& gain) {
  if (!_resBarWindow.coinIcon) return false;
  switch (currency) {
    case HONORPOINT:
      GameSounds::Play(AudioConst::GET_GOLD);
      // The number counts on the label from SetOtherShowEffect. Without one the sound still plays,
      // and true is returned all the same.
      ShowAddResAnim(currency, _otherShowEffect, GameData::Instance().MapSelfData->OldHonorPoint, count,
                     gain.receivedReward);
      return true;
    case CURRENCY_GIVE_GOLD:
      GameSounds::Play(AudioConst::GET_DIAMOND);
      PlayGetResAnim(currency, *_resBarWindow.diamondIcon, count, delay, gain);
      return true;
    case CURRENCY_DOLLAR:
      GameSounds::Play(AudioConst::GET_GOLD);
      // Nobody knows whether the purse holds it already. If not it will say so itself: it never shows what isn't there.
      if (gain.receivedReward)
        ShowAddResAnim(currency, _resBarWindow.coinValue,
                       GameData::Instance().CurrencyData->GetCurrencyCount(currency), count, true);
      PlayGetResAnim(currency, *_resBarWindow.coinIcon, count, delay, gain);
      return true;
    default:
      return false;
  }
}

void ResourceGetAnimEffectManager::ShowAddResAnim(GameCurrencyEnum currency, Engine::Label* label,
                                                  int64_t held, int64_t change, bool receivedReward) {
  if (!label) return;
  // One animation for each currency, bound to the label of its first use. A label passed later has
  // no effect until Clear has dropped the entry.
  auto& anim = _addResAnimDic[currency];
  if (!anim) {
    anim = std::make_unique<AddResourceAnim>(*label);
    anim->onEnd = [] { GameFrame::DispatchEvent(ME_RefreshResource()); };
  }
  // The amount held includes the gain already, so with 500 held and a gain of 100 it counts from
  // 400 to 500.
  if (receivedReward) return anim->ShowAnim(held - change, held);
  // The gain is still to come, so 500 held and 100 gained count from 500 to 600. The gain is
  // capped at what still fits, so that the sum can't overflow for an amount of zero or more.
  anim->ShowAnim(held, held + std::min(change, std::numeric_limits<int64_t>::max() - held));
}

void ResourceGetAnimEffectManager::UpdateAddResAnim(GameCurrencyEnum currency, int64_t num) {
  auto anim = _addResAnimDic.find(currency);
  if (anim != _addResAnimDic.end()) anim->second->UpdateShowNum(num);
}

void ResourceGetAnimEffectManager::Clear() { _addResAnimDic.clear(); }

void ResourceGetAnimEffectManager::PlayGetResAnim(GameCurrencyEnum currency, Engine::Object& target,
                                                  int64_t count, float delay, const Gain& gain) {
  bool isMuch = currency == CURRENCY_GIVE_GOLD && count >= manyDiamonds;
  // On the map a swarm has 20 pieces whatever the count. On the interface it has 10, or 30 from
  // 5000 diamonds on.
  int32_t number = !gain.isUI ? pieces : isMuch ? manyPieces : pieces / 2;
  // Shared, because the monitor of the flight keeps the same config whose objects are flown.
  auto config = std::make_shared<ResourceTemplateConfig>(number);
  config->Init(static_cast<int32_t>(currency), gain.isUI, false);
  const char* flash = AnimEffectConst::ANIM_EFFECT_RESOURCE_ADD_EFFECT_PATH;
  BaseAnimEffectInfo play{.objList = config->ObjList(), .startPos = gain.startPos, .time = 1};
  if (gain.isUI) {
    play.targetPos = UIUtil::GetUIRootPosition(target);
    // Icons of the interface stay where they are, so the target is worked out once, flattened to z
    // = 0.
    play.targetPos.z = 0;
    play.monitor =
        std::make_shared<UITargetPosMonitor>(std::vector<TemplateConfigPtr>{config}, &target, flash);
    AnimEffectManager::Instance().PlayFlyToPosAnimEffect(std::move(play),
                                                         {.radius = 80 * gain.scale,
                                                          .height = 40 * gain.scale,
                                                          .randomHeight = 100 * gain.scale,
                                                          .spawnSpeed = 35,
                                                          .rootTran = &GameInstance::UIPoolTran(),
                                                          .useLocal = true,
                                                          .delay = delay});
    return;
  }
  // From the map the target depends on the camera, which may move during the flight. The monitor
  // therefore gives the first position here and newer ones through targetPosFunc, whose copy of
  // the pointer keeps it alive.
  auto monitor = std::make_shared<FollowCameraDynamicPosMonitor>(
      std::vector<TemplateConfigPtr>{config}, &target, UIUtil::MainCamera(), UIUtil::UICamera(), flash);
  play.targetPos = monitor->UpdateTargetPos();
  play.monitor = monitor;
  AnimEffectManager::Instance().PlayFlyToPosAnimEffect(
      std::move(play), {.radius = 0.75f * gain.scale,
                        .height = 1 * gain.scale,
                        .randomHeight = 0.4f * gain.scale,
                        .spawnSpeed = 10,
                        .targetPosFunc = [monitor] { return monitor->UpdateTargetPos(); },
                        .delay = delay});
}

}  // namespace HotFix_Project
