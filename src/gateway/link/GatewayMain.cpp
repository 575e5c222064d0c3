/*
 * Starts the managers of the gateway side in a fixed order and then drives them frame by frame;
 * the flag set near the end of Init keeps the frames idle until then.
 */
#include "gateway/link/GatewayMain.h"

#include "Code/Framework/core/ThreadMgr.h"
#include "engine/base/Global.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/link/OutsideServices.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/LoginStages.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/messages/CspbTypes.h"

namespace ZEZiro {

using GameState::GSSwitchMgr;

namespace {
constinit Engine::Global<bool> s_Initialized;
}

void Main::Init() {
  QVW::ThreadMgr::Init();
  // This and MessageMgr::Init empty their tables, so both must precede whatever registers, such as
  // GameTime::Init; a listener from before would be forgotten.
  Common::EventMgr::Initialize();
  QVW::NetMgr::Init();
  Common::MessageMgr::Init();
  Common::GameServer::Init();
  CspbTypes_struct::Initlize();  // with all tables before it
  Public::PlatformInfo::I().Init();
  Logic::LoginMgr::I().Init();
  QVW::OutsideServices::Init();
  GameTime::Init();
  *s_Initialized = true;
  // Comes last, as the handler of a stage registers with EventMgr as soon as the stage is made.
  GSSwitchMgr::AddStage(std::make_shared<GameState::GSGateway>());
}

bool Main::Inited() { return *s_Initialized; }

void Main::Update() {
  if (!Inited()) return;
  QVW::ThreadMgr::FixedUpdate();
  QVW::NetMgr::FixedUpdate();
  GSSwitchMgr::Update();
  GameTime::Update();
}

void Main::LateUpdate() {
  if (Inited()) GSSwitchMgr::LateUpdate();
}

}  // namespace ZEZiro
