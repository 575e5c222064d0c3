/*
 * Passes connection requests on to the NetworkManager singleton and keeps the handlers of each
 * message id in one map, which registering and unregistering change.
 */
#include "net/NetManager.h"

#include "engine/base/Global.h"
#include "net/gameserver/NetworkManager.h"

namespace HotFix_Project {

using Game::Net::MsgHandlerCallback;
using Game::Net::NetworkManager;

namespace {
constinit Engine::Global<NetManager> theNetManager;
}

NetManager& NetManager::Instance() { return *theNetManager; }

void NetManager::Connect(const std::string& ip, int32_t port) {
  NetworkManager::Instance().Connect(ip, port);
}
void NetManager::ReConnect(const std::string& ip, int32_t port) {
  NetworkManager::Instance().Reconnect(ip, port);
}

void NetManager::RegisterMsgHandler(int32_t msgId, MsgHandlerCallback handler) {
  // The first handler of an id creates its entry.
  handlers[msgId].Add(std::move(handler));
}

void NetManager::UnRegisterMsgHandler(int32_t msgId, const MsgHandlerCallback& handler) {
  // Looked up with find, since operator[] would create an entry for an unknown id.
  auto found = handlers.find(msgId);
  if (found == handlers.end()) return;
  found->second.Remove(handler);
  if (found->second.Empty()) handlers.erase(found);
}

}  // namespace HotFix_Project
