// The game code's messages: sends them by class, and hands what the game server sends to the handlers of its
// message id. The player's state has taken in a reply's changes before its handlers run.
//
// Every request ends: by its reply, or by a BizReqError, which the server sends to refuse it and the client
// makes when the connection ends first, or nothing has come for 20 seconds.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "net/BizMsg.h"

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

  // False, and the message is dropped, while there is no established connection.
  bool Send(const IMessage& msg);
  bool Send(int32_t msgId, const IMessage& msg);
  // For a button: who taps without a connection is told, and gets false. The one who asks may hear how it
  // ended, after all handlers.
  bool SendOrTell(const IMessage& msg, Game::Net::Answered answered = {});
  // The same for what has a price, or can be wanted only once: the same request is not sent again while it
  // waits for its answer, which then ends both. Another member, count or thing is another request.
  bool SendOnce(const IMessage& msg, Game::Net::Answered answered = {});
  // The same for a screen that shows what comes back, and asks anew over a new link: no order of the player's is
  // lost with the old one.
  bool SendQuestion(const IMessage& msg, Game::Net::Answered answered = {});
  // Whether this very request waits for its answer. Then its end can be heard, too.
  bool IsWaiting(const IMessage& msg, Game::Net::Answered answered = {});

  // Handlers are called in this order; registered twice, a handler is called twice.
  void RegisterMsgHandler(int32_t msgId, Game::Net::MsgHandlerCallback handler);
  void UnRegisterMsgHandler(int32_t msgId, const Game::Net::MsgHandlerCallback& handler);

  // Who takes in the changes of the player's state, and who shows the server's error texts.
  std::function<void(std::shared_ptr<Game::Protocols::MPlayerData>)> UpdatePlayerData;
  std::function<void(const std::string&)> ShowErrorNotice;

 private:
  struct Asked {
    int32_t msgId;
    IMessage message;
    std::vector<Game::Net::Answered> answered = {};
    bool isGivenUp = false;  // it counts as refused, but its answer may still come
    bool isQuestion = false;
  };
  using Requests = std::map<int32_t, Asked>;  // by their numbers, the oldest first

  void HandleDataMsg(const Game::Net::Msg::DataMsg& packet);
  std::optional<Game::Net::Msg::BizMsg> Decode(const Game::Net::Msg::DataMsg& packet);
  Requests::iterator RequestOf(int32_t replyId, int32_t number);
  Requests::iterator OldestWaiting();
  Requests::iterator Waiting(const IMessage& msg);
  void TakeRefusal(const Game::Net::Msg::BizMsg& refusal, int32_t number);
  void SettleRefusals();
  void Refuse(Asked request, const Game::Net::Msg::BizMsg& refusal);
  void GiveUp(int32_t number);
  void End(Asked request, Game::Net::Msg::BizMsg answer);
  void EndRequests();
  void Tell(const Game::Net::Msg::BizMsg& message);

  bool isReady = false;
  std::unordered_map<int32_t, std::vector<Game::Net::MsgHandlerCallback>> handlers;
  Requests requests;  // without an answer yet
  // Whether the answers of this connection carry the numbers of their requests. Nobody promises that: a
  // server may as well count its answers.
  bool areNumbersOurs = true;
  bool isInOrder = true;                          // whether they came in the order of their requests
  std::vector<Game::Net::Msg::BizMsg> unclaimed;  // refusals of some request up to the one below
  int32_t newestUnclaimed = 0;
};

}  // namespace HotFix_Project
