/*
 * Sends the game's messages and sees each request through to its end. Put writes the message's id
 * and body, hands them to the NetworkManager and enters the request in requests. HandleDataMsg
 * decodes what comes in, lets the player's state take in its changes, and finds the request that a
 * response belongs to. End then tells the handlers of the message id first and the request's own
 * hearers after them. Refusals made here, for silence or a lost link, go the same way as the
 * server's. Init must run before packets can be handled.
 */
#include "Code/Framework/core/NetManager.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/LateAnswer.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/log/DebugMsgExtend.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Clock.h"
#include "engine/base/GlobalValue.h"
#include "engine/base/Round.h"
#include "engine/input/Picker.h"
#include "net/MsgIds.h"
#include "net/MsgParsers.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/CodedOutputStream.h"
#include "schema/RecordJson.h"
#include "schema/messages/envelopes.h"

// Goes by the id alone, so refusals made by Refused count like those from the server.
bool Game::Net::Msg::BizMsg::IsRefusal() const { return Type == Game::Protocols::BizReqError::schema.id; }

namespace HotFix_Project {

using Game::Net::Answered;
using Game::Net::MsgHandlerCallback;
using Game::Net::NetworkManager;
using Game::Net::Msg::BizMsg;
using Game::Net::Msg::DataMsg;
using Game::Protocols::BizReqError;
using Game::Protocols::BizReqFill;
using Game::Protocols::BizResponse;
using Game::Protocols::NotifyDiff;
namespace MsgIds = Game::Protocols::MsgIds;
namespace MsgParsers = Game::Protocols::MsgParsers;

namespace {

constexpr float patience = 20;  // seconds for an answer

// What was done all the same comes with it.
BizMsg Refused(std::shared_ptr<Game::Protocols::MPlayerData> changes = nullptr) {
  return {.Type = BizReqError::schema.id, .Body = BizReqError{.playerDiffData = std::move(changes)}};
}
// True for a refusal with neither a text nor changes, as Refused() makes it.
bool TellsNothing(const BizMsg& answer) {
  auto refusal = answer.Body.As<BizReqError>();
  return refusal && refusal->desc.empty() && !refusal->playerDiffData;
}

constinit Engine::GlobalValue<bool> isAnswerLost{false};

// Who has touched something sees after a moment that he was heard.
Answered TellWhileLate() {
  constexpr float moment = 0.8f;
  struct Wait {
    Engine::Vector2 touched;
    bool isTold = false, isOver = false;
  };
  // The place is taken now, at the sending: by the time the delay is over the finger may be
  // elsewhere.
  auto wait = std::make_shared<Wait>(Engine::CurrentTouch().position);
  ::Frame::Tools::Tick::AddDelayCallback(
      [wait] {
        // An answer after 0.3 seconds raises no event at all. One after 3 seconds raises two: the
        // first at 0.8, the second at 3 with isAwaited false.
        if (!wait->isOver) GameFrame::DispatchEvent(ME_LateAnswer{.touched = wait->touched});
        wait->isTold = !wait->isOver;
      },
      moment);
  return [wait](const BizMsg&) {
    wait->isOver = true;
    // Resets isTold, because this may run twice for one request: when it is given up, and again
    // when the answer comes after all.
    if (std::exchange(wait->isTold, false))
      GameFrame::DispatchEvent(ME_LateAnswer{.touched = wait->touched, .isAwaited = false});
  };
}

}  // namespace

bool TakeLostAnswer() {
  const bool isLost = isAnswerLost;
  isAnswerLost = false;
  return isLost;
}

void NetManager::Init() {
  if (std::exchange(isReady, true)) return;
  MsgIds::Init();
  NetworkManager& network = NetworkManager::Instance();
  network.Init([this](int32_t state, const std::string& message) {
    // Before the event, so that its listeners already find in TakeLostAnswer whether an order was
    // lost.
    if (state != Game::Net::NetConst::NET_CONNECT_STATE_CONNECTED) EndRequests();
    GameFrame::DispatchEvent(ME_NetConnectStateChange{.connectState = state, .msg = message});
  });
  network.RegisterHandler({this, &NetManager::HandleDataMsg});
}

// A new link brings no answers to what was asked over the old one.
void NetManager::Connect(const std::string& ip, int32_t port) {
  EndRequests();
  NetworkManager::Instance().Connect(ip, port);
}
void NetManager::ReConnect(const std::string& ip, int32_t port) {
  EndRequests();
  NetworkManager::Instance().Reconnect(ip, port);
}

bool NetManager::Send(const IMessage& msg) { return Put(msg); }
bool NetManager::Send(int32_t msgId, const IMessage& msg) { return Put(msgId, msg); }

// None: it isn't sent.
OpenRequests::Request* NetManager::Put(const IMessage& msg) {
  if (!msg) {
    Debug::LogError(" 发送消息数据失败  msg ");
    return nullptr;
  }
  const int32_t msgId = MsgIds::GetMsgId(*msg.Description());
  // A class without an id gives 0, and nothing is sent.
  return msgId ? Put(msgId, msg) : nullptr;
}

OpenRequests::Request* NetManager::Put(int32_t msgId, const IMessage& msg) {
  if (msgId < 1 || !msg) {
    Debug::LogError(" 发送消息数据失败 msgId {0}  msg {1}", msgId, msg ? Schema::ToText(msg) : "");
    return nullptr;
  }
  CodedOutputStream body;
  uint8_t id[sizeof msgId];
  // The id leads in four bytes, highest first: 1001 goes out as 00 00 03 E9. Decode reads incoming
  // packets in the same layout.
  Net::WriteBig32(id, msgId);
  body.WriteRawBytes(id);
  msg.Encode(body);
  NetworkManager& network = NetworkManager::Instance();
  // A failed sending returns here, before a timer is started or a request entered.
  if (!network.Send(msgId, body.Bytes())) return nullptr;
  // Read right after Send, so that it is this message's number and not a later one's.
  const int32_t number = network.LastRequest();
  // A server that is there and says nothing may not hold a button for ever.
  ::Frame::Tools::Tick::AddDelayCallback(
      [number] {
        // The timer isn't stopped by an answer, so it carries only the number: GiveUp does nothing
        // if that request is no longer open. The manager itself may also be gone by then.
        if (Exists()) Instance().GiveUp(number);
      },
      patience);
  // Points into requests, so callers use it at once and don't keep it.
  return &requests.Add(number, {msgId, msg});
}

OpenRequests::Request* NetManager::PutOrTell(const IMessage& msg, Answered answered) {
  OpenRequests::Request* request = Put(msg);
  if (!request) {
    TellTrouble("请检查网络后,重试");
    return nullptr;
  }
  // First in the list, so the sign of waiting is gone before the asker's own hearer runs.
  request->hearers.push_back(TellWhileLate());
  if (answered) request->hearers.push_back(std::move(answered));
  return request;
}

bool NetManager::SendQuestion(const IMessage& msg, Answered answered) {
  // isOrder stays false: a lost link doesn't count as a lost order, and GiveUp drops the hearers,
  // so they don't hear a late answer.
  return PutOrTell(msg, std::move(answered));
}
bool NetManager::SendOrTell(const IMessage& msg, Answered answered) {
  OpenRequests::Request* request = PutOrTell(msg, std::move(answered));
  // Makes EndRequests remember a lost answer, and GiveUp keep the hearers for a late one.
  if (request) request->isOrder = true;
  return request;
}

void NetManager::RegisterMsgHandler(int32_t msgId, MsgHandlerCallback handler) {
  handlers[msgId].Add(std::move(handler));
}
void NetManager::UnRegisterMsgHandler(int32_t msgId, const MsgHandlerCallback& handler) {
  handlers[msgId].Remove(handler);
}

void NetManager::HandleDataMsg(const DataMsg& packet) {
  std::optional<BizMsg> message;
  try {
    message = Decode(packet);
  } catch (const std::exception& exception) {
    Debug::LogError("消息解析出错：=============================={0}=================", exception.what());
    // What can't be read counts as a refusal, so an unreadable response can still end a request.
    message = Refused();
  }
  if (!message) return;
  if (packet.PacketType != Game::Net::Msg::PacketType::RESPONSE) return Tell(*message);
  if (message->IsRefusal()) {
    // Only queued here, as its number may not tell whose it is. EndRefused ends the request once
    // that is settled.
    requests.TakeRefusal(*message, packet.MessageId);
  } else if (auto request = requests.TakeAnswered(message->Type, packet.MessageId)) {
    End(*request, *message);
  } else {
    // A reply that no open request fits still reaches the handlers of its id.
    Tell(*message);
  }
  // Also after a good answer, since that may settle an older refusal. With two requests waiting
  // and one refusal unclaimed, nothing is known; when one of them is answered, the refusal belongs
  // to the other.
  EndRefused();
}

// A server may have no data for it, or say what can't be read.
void NetManager::EndRefused() {
  while (auto refused = requests.NextRefused()) {
    const auto& [request, message] = *refused;
    End(request, message);
    // Speaks up only where the refusal brought neither text nor changes. Requests from plain Send
    // have no hearers and end quietly, and one given up has had its notice.
    if (!request.isGivenUp && !request.hearers.empty() && TellsNothing(message))
      TellTrouble("nothingCameBack");
  }
}

void NetManager::GiveUp(int32_t number) {
  auto request = requests.GiveUp(number);
  if (!request) return;
  // This is a copy from before the request was marked as given up, so End does tell its hearers.
  // The marked one stays in requests to meet a late answer.
  End(*request, Refused());
  if (!request->hearers.empty()) TellTrouble("serverSilent");
}

// A screen that has asked for several things is told once.
void NetManager::TellTrouble(const char* key) {
  // The view is kept in lastTrouble, so the key must outlive the call, as a literal does. The same
  // key at the same time is shown once; another key, or a later time, shows again.
  const std::pair trouble{std::string_view(key), Engine::Time().unscaledNow};
  if (ShowErrorNotice && std::exchange(lastTrouble, trouble) != trouble)
    ShowErrorNotice(LocalizationManager::GetContent(key));
}

// A screen may send its next request while it hears of this one's end.
void NetManager::EndRequests() {
  // TakeAll empties requests before anyone is told, so what a hearer sends now is entered afresh
  // and not ended in this loop.
  for (const OpenRequests::Request& request : requests.TakeAll()) {
    if (request.isOrder) isAnswerLost = true;
    End(request, Refused());
  }
}

void NetManager::End(const OpenRequests::Request& request, BizMsg answer) {
  if (request.isGivenUp && answer.IsRefusal()) return;  // as it was told
  // Lets handlers and hearers see what was asked.
  answer.Request = request.message;
  Tell(answer);
  for (const Answered& hear : request.hearers) {
    // Caught one by one: a hearer that throws doesn't keep the next from hearing.
    try {
      hear(answer);
    } catch (const std::exception& exception) {
      Debug::LogError("{0} 消息回调逻辑出错：=============================={1}", answer.Type,
                      exception.what());
    }
  }
}

void NetManager::Tell(const BizMsg& message) {
  if (Debug::enableLogMsgModule && Debug::LogMsgModule == Debug::MsgModule::All)
    DebugMsgExtend::PrintRecivedMsgProperties(message.Body, Debug::MsgModule::All, message.Type);
  auto found = handlers.find(message.Type);
  if (found == handlers.end()) return;
  // Nothing thrown by a handler leaves here, so End goes on to the request's hearers.
  try {
    found->second(message);
  } catch (const std::exception& exception) {
    Debug::LogError("{0} 消息回调逻辑出错：=============================={1}", message.Type,
                    exception.what());
  }
}

// Answers and news of the player's state come in envelopes. What is left for the handlers is the reply
// inside, or a message that the server sent by itself.
std::optional<BizMsg> NetManager::Decode(const DataMsg& packet) {
  Net::BigReader reader(packet.Data);
  int32_t id = reader.Int();
  IMessage message = MsgParsers::ParseMsg(id, reader.Rest());
  // A screen that fails over its news costs nobody else the reply.
  auto apply = [this](const auto& envelope) {
    if (!envelope->playerDiffData || !UpdatePlayerData) return;
    try {
      UpdatePlayerData(envelope->playerDiffData);
    } catch (const std::exception& exception) {
      Debug::LogError("A listener to the player's state failed: {0}", exception.what());
    }
  };
  if (auto response = message.As<BizResponse>()) {
    BizMsg reply{.Type = response->msgType};
    Engine::Round round;
    // An exception from the parsing is held until round.End, so the changes of the player's state
    // are taken in even if the reply is unreadable. Then it reaches HandleDataMsg, which makes a
    // refusal of it.
    round.Call([&] {
      if (response->msgData) reply.Body = MsgParsers::ParseMsg(response->msgType, *response->msgData);
    });
    apply(response);
    round.End();  // a reply that can't be read has nothing to tell its handlers
    // An envelope with message type 0 holds no reply. It ends its request as a refusal that
    // carries the changes, if there are any.
    return reply.Type ? reply : Refused(response->playerDiffData);
  }
  if (auto error = message.As<BizReqError>()) {
    Debug::LogError(" 服务器返回错误提示信息 {0}  desc {1}", error->code, error->desc);
    apply(error);
    // The server may send a code without words; then the notice shows a text made from the code.
    if (error->desc.empty()) error->desc = LocalizationManager::GetContent("serverRefuses", error->code);
    if (ShowErrorNotice) ShowErrorNotice(error->desc);
    return BizMsg{.Type = id, .Body = message};
  }
  if (auto fill = message.As<BizReqFill>()) {
    Debug::LogError(" 消息数据请求错误，服务器没有对应的消息数据返回 ");
    apply(fill);
    return Refused(fill->playerDiffData);
  }
  if (auto notify = message.As<NotifyDiff>()) {
    apply(notify);
    // News of the state is complete once it is applied: no handler is called and no request ends.
    return std::nullopt;
  }
  return BizMsg{.Type = id, .Body = message};
}

}  // namespace HotFix_Project
