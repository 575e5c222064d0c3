#include "boot/ModuleList.h"

#include "boot/LoadResModule.h"
#include "boot/Pending.h"
#include "features/main/MainUIModule.h"
#include "features/main/ResourceBarModule.h"
#include "gateway/login/LoginModule.h"
#include "gateway/login/ReconnectModule.h"
#include "map/InputModule.h"
#include "map/MapLandInfoModule.h"
#include "map/MapModule.h"
#include "map/SceneModule.h"
#include "offline/CityHallLevelUpModule.h"
#include "offline/FirstSynthesisModule.h"
#include "offline/GuideStoryModule.h"
#include "offline/WorldMapUIModule.h"
#include "services/GMModule.h"

namespace HotFix_Project {

namespace {

template <int number>
class PendingDialog : public PendingProcessor {};
template <int number>
class DialogModule : public Module {
  ProcessorList ListProcessors() override { return New<PendingDialog<number>>(); }
};
using NoticeModule = DialogModule<0>;
using AlertModule = DialogModule<1>;
using WaitingModule = DialogModule<2>;
using ConfirmModule = DialogModule<3>;
using TipsModule = DialogModule<4>;

}  // namespace

Modules ModuleList::ListModules() {
  return New<LoadResModule, SceneModule, InputModule, MapModule, LoginModule, NoticeModule, ResourceBarModule,
             AlertModule, WaitingModule, ConfirmModule, MainUIModule, ReconnectModule, TipsModule,
             VQD::CityHallLevelUpModule, VQD::FirstSynthesisModule, VQD::GuideStoryModule,
             VQD::WorldMapUIModule, GMModule, MapLandInfoModule>();
}

}  // namespace HotFix_Project
