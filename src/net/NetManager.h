// The game code's messages: sends them by class, and hands what the game server sends to the handlers of its
// message id. The player's state has taken in a reply's changes before its handlers run.
//
// Every request ends: by its reply, or by a BizReqError that names it, which the server sends to refuse it
// and the client makes when the connection ends first.
#pragma once

#include <functional>
#include <map>
#include <unordered_map>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Event.h"
#include "schema/IMessage.h"

namespace Game::Protocols {
struct MPlayerData;
}

namespace Game::Net::Msg {

struct DataMsg;

struct BizMsg {
  int32_t Type = 0;  // the message id
  IMessage Body;     // none for a message that is not in the table, or a reply without one
  IMessage Request;  // what it answers; none for what the server tells by itself
};

}  // namespace Game::Net::Msg

namespace Game::Net {

using MsgHandlerCallback = Engine::Callback<const Msg::BizMsg&>;

}  // namespace Game::Net

namespace HotFix_Project {

class NetManager : public Singleton<NetManager> {
 public:
  // Before any module registers its handlers; once is enough.
  void Init();

  void Connect(const std::string& ip, int32_t port);
  void ReConnect(const std::string& ip, int32_t port);

  // False, and the message is dropped, while there is no established connection.
  bool Send(const IMessage& msg);
  bool Send(int32_t msgId, const IMessage& msg);
  // For a button: who taps without a connection is told, and a request that a server leaves without an answer
  // for 20 seconds ends as refused.
  bool SendOrTell(const IMessage& msg);
  // The same for what has a price, or can be wanted only once: dropped while a request of the same kind waits
  // for its answer, so that nobody pays twice.
  bool SendOnce(const IMessage& msg);

  // Handlers are called in this order; registered twice, a handler is called twice.
  void RegisterMsgHandler(int32_t msgId, Game::Net::MsgHandlerCallback handler);
  void UnRegisterMsgHandler(int32_t msgId, const Game::Net::MsgHandlerCallback& handler);

  // Who takes in the changes of the player's state, and who shows the server's error texts.
  std::function<void(std::shared_ptr<Game::Protocols::MPlayerData>)> UpdatePlayerData;
  std::function<void(const std::string&)> ShowErrorNotice;

 private:
  void HandleDataMsg(const Game::Net::Msg::DataMsg& packet);
  std::optional<Game::Net::Msg::BizMsg> Decode(const Game::Net::Msg::DataMsg& packet);
  void Tell(const Game::Net::Msg::BizMsg& message);
  void EndRequests();

  bool isReady = false;
  std::unordered_map<int32_t, std::vector<Game::Net::MsgHandlerCallback>> handlers;
  std::map<int32_t, IMessage> requests;  // without an answer yet, by their numbers
};

}  // namespace HotFix_Project
