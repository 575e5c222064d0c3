// The client's link to a gateway that a test answers for: its managers, and their share of each frame.
#pragma once

#include "Code/Framework/core/ThreadMgr.h"
#include "engine/scene/Loop.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/messages/CspbTypes.h"
#include "net/ServerConfig.h"
#include "net/gateway/NetConnector.h"
#include "tests/net/Links.h"
#include "tools/standins/Gateway.h"

inline void StartGatewayLink(const StandIns::Gateway& gateway) {
  HotFix_Project::TheServerConfig().gatewayPublicKey = gateway.PublicKey();
  QVW::NetMgr::Init();
  QVW::ThreadMgr::Init();
  Engine::Loop().Add(Engine::Stage::PostedResults, [] {
    QVW::NetMgr::FixedUpdate();
    QVW::ThreadMgr::FixedUpdate();
  });
  CspbTypes_struct::Initlize();
  Common::EventMgr::Initialize();
  Common::MessageMgr::Init();
  Common::GameServer::Init();
}
