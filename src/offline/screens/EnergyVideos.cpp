/*
 * Offers a video in return for energy. Ask puts the question, Play compares the counts from Tell
 * and starts the video, and OnRewardAdPlaySuccess pays out. The count goes up together with the
 * reward, not when the video starts, so one that fails uses up nothing.
 */
#include "offline/screens/EnergyVideos.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "offline/SCommonUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/ads/AppLovinAds.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Key, Game::Meta::MetaDemo_Setting;

namespace {

// What a film brings now. Who has more than the refill gives keeps it.
int32_t Gain(int32_t energy) {
  const MetaDemo_Setting& setting = *MetaDemo_Setting::Inst();
  // With initialEnergy at 30 and adAddEnergy at 10, a player with 25 gets 5, one with 12 gets 10,
  // and one with 40 gets 0 and not -10.
  return std::clamp(setting.initialEnergy - energy, 0, setting.adAddEnergy);
}

void OnRewardAdPlaySuccess() {
  Debug::Log("===========OnRewardAdPlaySuccess===============");
  const auto& save = SimulationDataCenter::Instance().playerGameData;
  if (!save) return;
  const int32_t gain = Gain(save->GetCurEnergy());
  SaveUtils::AddAdPlayCount();
  SaveUtils::SaveActionPoint(save->GetCurEnergy() + gain);  // the main screen shows both
  NoticeUtils::ShowSimpleNotice(Engine::Format(MetaDemo_Key::GetStrByKey("tipsEnergyRecover"), {gain}));
}

void Play() {
  const VideoOffer offer = EnergyVideos::Tell();
  // With a limit of 5, four seen videos still allow the fifth, and after that only the notice
  // comes.
  if (offer.seen >= offer.limit)
    return NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey("tipAdRecover001"));
  Debug::Log("===========OnClickAdBtn===============");
  AppLovinAds& videos = AppLovinAds::Instance();
  // Set before the two ways part, so the listener is in place whether the event comes from the
  // editor's shortcut or from a real video.
  videos.RegisterAdListener(&OnRewardAdPlaySuccess);
  // In an editor every video counts as watched.
  if (Engine::TheDevice().IsEditor()) return videos.onAppLovinEventReceived("REWARDAPPROVEDINFO");
  videos.Play([] { NoticeUtils::ShowSimpleNotice(MetaDemo_Key::GetStrByKey("tipsAdFailed")); });
}

}  // namespace

VideoOffer EnergyVideos::Tell() {
  const auto& save = SimulationDataCenter::Instance().playerGameData;
  // Without a save the count reads as 0, so callers needn't check for one.
  return {.seen = save ? save->playerCacheData.adPlayCount : 0,
          .limit = MetaDemo_Setting::Inst()->adAddCountLimit};
}

void EnergyVideos::Ask() {
  SCommonUtils::Alert(MetaDemo_Key::GetStrByKey("tipsWatchAds"), "", &Play, nullptr);
}

}  // namespace HotFix_Project::VQD
