// The game code's messages: sends them by class, and hands what the game server sends to the handlers of its
// message id. The player's state has taken in a reply's changes before its handlers run.
//
// Every request ends: by its reply, or by a BizReqError, which the server sends to refuse it and the client
// makes when the connection ends first, or nothing has come for 20 seconds.
#pragma once

#include <functional>
#include <optional>
#include <unordered_map>

#include "Code/Framework/core/OpenRequests.h"
#include "Code/Framework/core/Singleton.h"

namespace Game::Protocols {
struct MPlayerData;
}

namespace Game::Net::Msg {

struct DataMsg;

}  // namespace Game::Net::Msg

namespace HotFix_Project {

class NetManager : public Singleton<NetManager> {
 public:
  // Before any module registers its handlers; once is enough.
  void Init();

  void Connect(const std::string& ip, int32_t port);
  void ReConnect(const std::string& ip, int32_t port);

  // What the client says by itself. False, and the message is dropped, while there is no established connection.
  bool Send(const IMessage& msg);
  bool Send(int32_t msgId, const IMessage& msg);
  // What the player wants: each touch sends, whatever waits for its answer. Who touches without a connection is told and
  // gets false, and so is he who hears nothing for long. The one who sends may hear how it ended, after all handlers; and
  // once more when the answer comes after that.
  bool SendOrTell(const IMessage& msg, Game::Net::Answered answered = {});
  // As SendOrTell, for a screen that shows what comes back, and asks again over a new link: no order of the player's is lost
  // with the old one. Panels have BaseUIPanel::Ask for it.
  bool SendQuestion(const IMessage& msg, Game::Net::Answered answered = {});

  // Handlers are called in this order; registered twice, a handler is called twice.
  void RegisterMsgHandler(int32_t msgId, Game::Net::MsgHandlerCallback handler);
  void UnRegisterMsgHandler(int32_t msgId, const Game::Net::MsgHandlerCallback& handler);

  // Who takes in the changes of the player's state, and who shows the server's error texts.
  std::function<void(std::shared_ptr<Game::Protocols::MPlayerData>)> UpdatePlayerData;
  std::function<void(const std::string&)> ShowErrorNotice;

 private:
  void HandleDataMsg(const Game::Net::Msg::DataMsg& packet);
  std::optional<Game::Net::Msg::BizMsg> Decode(const Game::Net::Msg::DataMsg& packet);
  OpenRequests::Request* Put(const IMessage& msg);
  OpenRequests::Request* Put(int32_t msgId, const IMessage& msg);
  OpenRequests::Request* PutOrTell(const IMessage& msg, Game::Net::Answered answered);
  void GiveUp(int32_t number);
  void EndRefused();
  void EndRequests();
  void End(const OpenRequests::Request& request, Game::Net::Msg::BizMsg answer);
  void Tell(const Game::Net::Msg::BizMsg& message);
  void TellTrouble(const char* key);

  bool isReady = false;
  std::unordered_map<int32_t, Engine::Event<const Game::Net::Msg::BizMsg&>> handlers;
  OpenRequests requests;
  std::pair<std::string_view, double> lastTrouble;  // its text's key, and when
};

}  // namespace HotFix_Project
