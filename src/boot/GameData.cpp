/*
 * Builds and takes down the data objects of the game's features, which the rest of the game
 * reaches through one GameData. The objects exist as soon as the constructor returns, so readers
 * need no check for a missing one. Construction follows the order in which the class declares its
 * members, not the order of the list below.
 */
#include "model/GameData.h"

#include "features/alliance/AllianceGameData.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/buildings/BuildingGameData.h"
#include "features/chat/ChatGameData.h"
#include "features/guide/GuideGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/mail/MailGameData.h"
#include "features/officials/OfficialGameData.h"
#include "features/profile/LordInfoGameData.h"
#include "features/resources/CurrencyGameData.h"
#include "features/resources/PropertyGameData.h"
#include "features/resources/RoleGameData.h"
#include "features/world/ReconGameData.h"
#include "map/data/MapBigCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "services/pay/PayGameData.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

// NoticeData is the exception in this list: it takes the address of what TheNoticeData() gives,
// while the others get a new object from make_unique.
GameData::GameData()
    : AllianceData(std::make_unique<AllianceGameData>()),
      ArmyData(std::make_unique<ArmyGameData>()),
      BagData(std::make_unique<BagGameData>()),
      BuildingData(std::make_unique<BuildingGameData>()),
      ChatData(std::make_unique<ChatGameData>()),
      CurrencyData(std::make_unique<CurrencyGameData>()),
      GuideData(std::make_unique<GuideGameData>()),
      HeroData(std::make_unique<HeroGameData>()),
      LordInfoData(std::make_unique<LordInfoGameData>()),
      MailData(std::make_unique<MailGameData>()),
      MapBigData(std::make_unique<MapBigCityData>()),
      MapSceneData(std::make_unique<MapSceneGameData>()),
      MapSelfData(std::make_unique<MapSelfGameData>()),
      MarkData(std::make_unique<MarkGameData>()),
      NoticeData(&TheNoticeData()),
      OfficialData(std::make_unique<OfficialGameData>()),
      PayData(std::make_unique<PayGameData>()),
      PropertyData(std::make_unique<PropertyGameData>()),
      ReconData(std::make_unique<ReconGameData>()),
      RoleData(std::make_unique<RoleGameData>()),
      SoldierData(std::make_unique<SoldierGameData>()) {}

// Defined here because a unique_ptr can only delete a complete type, and this is where the feature
// headers are included.
GameData::~GameData() = default;

}  // namespace HotFix_Project
