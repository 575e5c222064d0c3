/*
 * Counts taps in three stages that must follow each other, and at the end asks whether to wipe the
 * stored preferences and mark the device as started over. All stages share one counter set with
 * one starting time; a tap out of order or too late on the head or a land clears it, and so does
 * either answer.
 */
#include "offline/guide/NewAccountModeUtils.h"

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "offline/save/SimulationDataCenter.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project::VQD {

namespace {

constexpr int32_t mapTaps = 5, headTaps = 5, landTaps = 2;
constexpr double patience = 15;  // seconds from the first tap on the map button

struct Taps {
  // Empty until the first map tap; without it nothing counts as late.
  std::optional<double> start;
  int32_t map = 0, head = 0, land = 0;

  bool IsLate() const { return start && Engine::Time().RealTime() - *start > patience; }
};
constinit Engine::Global<Taps> taps;

void ResetAllCondition() { *taps = {}; }

void SetNewAccountModeConfirm() {
  ResetAllCondition();
  // Else the next thing that the old player does would bring his save back.
  if (const auto& player = SimulationDataCenter::Instance().playerGameData) player->Close();
  GamePrefs::DeleteAll();
  // Must follow DeleteAll, which would remove the mark too.
  GamePrefs::SetBool(NewAccountModeUtils::NewAccountModeKey, true);
  GamePrefs::Save();
  Debug::Log("===============SetNewAccountModeConfirm============");
}
void SetNewAccountModeCancel() {
  ResetAllCondition();
  Debug::Log("===============SetNewAccountModeCancel============");
}

}  // namespace

bool NewAccountModeUtils::NewAccountMode() { return GamePrefs::GetBool(NewAccountModeKey); }

void NewAccountModeUtils::TryReset() {
  if (taps->IsLate()) ResetAllCondition();
}

void NewAccountModeUtils::OptWorldMapBtn() {
  TryReset();
  // Only the first tap sets the time, so further taps don't prolong it.
  if (!taps->start) taps->start = Engine::Time().RealTime();
  taps->map = std::min(taps->map + 1, mapTaps);
}

bool NewAccountModeUtils::OptPlayerHeadBtn() {
  // After four map taps, a tap on the head clears them, and the count begins again at zero.
  if (taps->map < mapTaps || taps->IsLate()) {
    ResetAllCondition();
    return false;
  }
  taps->head = std::min(taps->head + 1, headTaps);
  return true;
}

void NewAccountModeUtils::OptLandBtn() {
  if (taps->head < headTaps || taps->IsLate()) return ResetAllCondition();
  // Only the second tap equals landTaps, so a third can't open another question.
  if (++taps->land != landTaps) return;
  // The start is surely set here: five head taps need five map taps before them.
  Debug::Log("OptLandBtn dTime={0}", Engine::Time().RealTime() - *taps->start);
  ShowDialog<ME_AlertPopup>({.title = "Tips",
                             .content = "Switch New Account!",
                             .okBtn = "CONFIRM",
                             .cancelBtn = "CANCEL",
                             .onOk = SetNewAccountModeConfirm,
                             .onClose = SetNewAccountModeCancel});
}

}  // namespace HotFix_Project::VQD
