/*
 * Copies what the server tells of an army on the map into a plain record, where missing numbers
 * become 0 and missing texts empty.
 */
#include "features/armies/ArmyRecords.h"

#include "schema/messages/map.h"

namespace HotFix_Project {

using namespace Game::Protocols;

ArmyOtherVO::ArmyOtherVO(const MSceneArmyData& army)
    : id(army.id.value_or("")),
      heroId(army.heroId.value_or("")),
      heroMetaId(army.heroMetaId.value_or(0)),
      ownerId(army.ownerId.value_or(0)),
      startX(army.startX.value_or(0)),
      startY(army.startY.value_or(0)),
      destX(army.destX.value_or(0)),
      destY(army.destY.value_or(0)),
      speed(army.speed.value_or(0)),
      speedUp(army.speedUp.value_or(0)),
      state(army.state.value_or(0)),
      x(army.x.value_or(0)),
      y(army.y.value_or(0)),
      startTime(army.startTime.value_or(0)),
      lastMoveTime(army.lastMoveTime.value_or(0)),
      marchType(army.marchType.value_or(0)) {
  // Without a soldiers part, soldiersMap and delList stay empty.
  if (!army.soldiers) return;
  soldiersMap = army.soldiers->datas;
  delList = army.soldiers->delList;
}
// A message without an army gives the same record as an empty one, so readers meet defaults and no
// null.
ArmyOtherVO::ArmyOtherVO(const GcSceneArmyEnterEyeshot& told)
    : ArmyOtherVO(told.army ? *told.army : MSceneArmyData()) {}

}  // namespace HotFix_Project
