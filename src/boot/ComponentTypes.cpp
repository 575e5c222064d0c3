/*
 * Ties component names to their C++ classes, some directly and the others through the registering
 * functions of their own folders. Client.cpp calls it after the engine has started and just before
 * the first scene is loaded, because that scene may already name these components. When a page is
 * shown instead of the game, it is not called.
 */
#include "boot/ComponentTypes.h"

#include "Code/Framework/scene/ComponentTypes.h"
#include "boot/GameLogic.h"
#include "boot/LancherWindows.h"
#include "boot/Launcher.h"
#include "config/ComponentTypes.h"
#include "features/chat/ChatContentGrid.h"
#include "gateway/platform/Logo.h"
#include "map/draw/ComponentTypes.h"
#include "offline/ComponentTypes.h"
#include "services/ads/HouseVideos.h"
#include "ui/effects/ComponentTypes.h"
#include "ui/legacy/ComponentTypes.h"
#include "ui/lists/ComponentTypes.h"
#include "ui/panel/ComponentTypes.h"
#include "ui/widgets/ComponentTypes.h"

namespace HotFix_Project {

void RegisterGameTypes() {
  Frame::RegisterFrameworkTypes();
  // The qualifier matters: HotFix_Project::Main is another type, with static functions only.
  Engine::RegisterComponent<HotFix::Main>("Main");
  Engine::RegisterComponent<HotFix::GameLogic>("GameLogic");
  Engine::RegisterComponent<QVW::Logo>("Logo");
  Engine::RegisterComponent<ChatContentGrid>("ChatContentGrid");
  HotFix::RegisterLancherTypes();
  Engine::RegisterComponent<VQD::HouseVideo>("HouseVideo");
  RegisterConfigTypes();
  RegisterEffectTypes();
  Legacy::RegisterLegacyTypes();
  RegisterListTypes();
  RegisterMapDrawTypes();
  RegisterOfflineTypes();
  RegisterPanelTypes();
  RegisterWidgetTypes();
}

}  // namespace HotFix_Project
