// A game server to develop and test against. It speaks the client's protocol over loopback on a thread of its
// own; what it answers is up to whoever started it.
//
//   GameServer server;
//   server.Answer<CgItemUse>([](const CgItemUse&) { return GameServer::Reply{GcItemUse{...}, changes}; });
//   server.Push(NotifyDiff{...});
//   server.SetFaults({.cutAfter = 1000});
//   NetManager::Instance().Connect("127.0.0.1", server.Port());
//
// It has two manners, and a client has to do with either. The obliging one repeats the number of each request
// in its answer, at once and in order. The wilful one counts what it sends, and gives its answers late and in
// another order; its world (Manner.h) tells more than was asked, and less. MANNER=wilful before a test or
// ./run lets it be like that.
#pragma once

#include <map>
#include <optional>
#include <set>

#include "net/gameserver/Packets.h"
#include "schema/IMessage.h"
#include "tools/standins/Wire.h"

namespace Game::Protocols {
struct MPlayerData;
}

namespace StandIns {

class GameServer {
 public:
  enum class Manner : int32_t { Obliging, Wilful };

  struct Request {
    int32_t number = 0;
    int32_t opCode = 0;
    Net::Bytes body;  // of every message: its id, then its encoding
  };

  // A connection with its session. Only used on the server's thread.
  struct Client {
    void Answer(const Request& request, int32_t opCode, Net::ByteView body);
    void Push(int32_t opCode, Net::ByteView body);

    std::shared_ptr<Wire> wire;
    std::string sessionId;
    std::shared_ptr<Game::Net::Crypto::AESKeyConfig> dataKey;  // none before the handshake
    int32_t copies = 1;                                        // of each answer
    std::shared_ptr<int32_t> sent;                             // messages, counted by a wilful server

   private:
    void SendPacket(Net::Bytes frame);
  };
  using RequestHandler = std::function<void(Client&, const Request&)>;

  explicit GameServer(int32_t port = 0, Manner manner = UsualManner());
  ~GameServer();
  // From now on nobody is answered, and nothing happens any more: what its answers work with may go.
  void End();
  int32_t Port() const { return listener->Port(); }
  const Manner manner;
  static Manner UsualManner();

  // A reply, and the changes of the player's state that come with it. A BizReqError refuses the request.
  struct Reply {
    IMessage message;
    std::shared_ptr<Game::Protocols::MPlayerData> changes;
  };
  template <Schema::Described T>
  void Answer(std::function<Reply(const T&)> answer) {
    Answer(T::schema,
           [answer = std::move(answer)](const IMessage& request) { return answer(*request.As<T>()); });
  }
  void Answer(const Schema::Description& request, std::function<Reply(const IMessage&)> answer);
  // As it was answered at first, when others have been tried.
  void AnswerAsBefore(const Schema::Description& request);
  // What is said to every request in place of its own answer, until nothing takes its place. None: nothing is.
  using Substitute = std::function<std::optional<Reply>(const Request&)>;
  void AnswerAll(Substitute answer);
  // While it holds, requests wait; then they are answered, as a bad road or a tired server would.
  enum class Release : int32_t { InOrder, Backwards, Twice, Never };
  void HoldAnswers(bool hold, Release release = Release::InOrder);
  int32_t HeldCount();  // of requests that wait
  // Returns when it has heard all that has been sent to it, and done what is due.
  void CatchUp();
  // On the server's thread, unless the server has ended by then. By the game's clock, which a test moves.
  void Later(double seconds, std::function<void()> action);
  // There, too, and returns when it is done.
  void Run(const std::function<void()>& action) { loop.Run(action); }
  // For all other requests, as they come.
  void OnRequest(RequestHandler handler);
  // For the connections to come.
  void SetFaults(Faults faults);
  // To all who have a session, or to those that a rule picks by their session's id.
  using Pick = std::function<bool(const std::string& sessionId)>;
  void Push(const IMessage& message, const Pick& pick = {});
  void Push(int32_t opCode, Net::Bytes body, const Pick& pick = {});
  // Whose request is being answered. Only for handlers.
  const std::string& Asking() const { return asking; }
  void CutAll();
  int32_t ClientCount();

 private:
  void Accept(Net::TcpSocket socket);
  size_t TakeFrames(Client& client, Net::ByteView received);
  void HandleFrame(Client& client, const Game::Net::Msg::NetMsg& frame);
  void Establish(Client& client, const std::string& sessionId);
  void HandleRequest(Client& client, Net::ByteView sealed);
  void AnswerWaiting(Release release);
  void LookAtClock();
  void DoWhatIsDue();
  void AnswerRequest(Client& client, const Request& request);
  void SendReply(Client& client, const Request& request, const Reply& reply) const;

  std::map<int32_t, std::function<Reply(const IMessage&)>> answers, firstAnswers;
  Substitute substitute;
  std::string asking;
  bool isHolding = false, hasEnded = false;
  std::vector<std::pair<Client, Request>> waiting;
  std::multimap<double, std::function<void()>> plans;  // by the time when they are due
  bool looksAtClock = false;
  RequestHandler onRequest;
  Faults faults;
  std::set<std::shared_ptr<Client>> clients;
  std::map<std::string, Net::RsaKey> sessions;               // by id, the client's public key
  Net::SocketLoop loop{Net::SocketLoop::Runs::OnOwnThread};  // its thread ends before all that it works with
  std::unique_ptr<Net::TcpListener> listener;
};

}  // namespace StandIns
