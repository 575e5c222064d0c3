/*
 * Finds the one reason that best explains why no soldier can march, and turns it into a short
 * reason and a sentence of help from the text table.
 */
#include "offline/island/AttackAdvice.h"

#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "offline/actors/SActorController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

namespace {

AttackAdvice Tell(std::string_view what, int32_t number) {
  // Both texts hang on one stem: "allOut" reads allOutReason and allOutHelp, and each is given the
  // same number.
  auto text = [&](const char* part) {
    return Engine::FormatLeniently(MetaDemo_Key::GetStrByKey(Engine::Format("{0}{1}", {what, part})),
                                   {number});
  };
  return {.reason = text("Reason"), .help = text("Help")};
}

}  // namespace

AttackAdvice AttackAdvice::WhyNobodyMarches() {
  const SMapManager& island = SMapManager::Instance();
  const int32_t most = SGameConfig::maxMarchSoldierCount, healing = MetaDemo_Setting::Inst()->soldierHealTime;
  if (island.armyCtrl->MarchCount() >= most) return Tell("allOut", most);
  bool isAnybodyHealed = false;
  for (const auto& [uid, soldier] : island.actorCtrl->AllPlayerSoldier()) {
    if (!soldier) continue;
    // Being treated is only noted, since one wounded soldier whom nobody treats decides the answer
    // at once, wherever he stands in the list.
    if (soldier->IsTreatmenting())
      isAnybodyHealed = true;
    else if (soldier->NeedsTreatment())
      return Tell("allHurt", healing);
  }
  return isAnybodyHealed ? Tell("allHealed", healing) : Tell("allComing", 0);
}

}  // namespace HotFix_Project::VQD
