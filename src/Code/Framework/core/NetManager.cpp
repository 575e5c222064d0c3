#include "Code/Framework/core/NetManager.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/LateAnswer.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/log/DebugMsgExtend.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/GlobalValue.h"
#include "engine/base/Round.h"
#include "engine/input/TouchRouter.h"
#include "engine/scene/Object.h"
#include "net/MsgIds.h"
#include "net/MsgParsers.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/CodedOutputStream.h"
#include "schema/RecordJson.h"
#include "schema/messages.h"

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
  auto wait = std::make_shared<Wait>(Engine::CurrentTouch().position);
  ::Frame::Tools::Tick::AddDelayCallback(
      [wait] {
        if (!wait->isOver) GameFrame::DispatchEvent(ME_LateAnswer{.touched = wait->touched});
        wait->isTold = !wait->isOver;
      },
      moment);
  return [wait](const BizMsg&) {
    wait->isOver = true;
    if (wait->isTold) GameFrame::DispatchEvent(ME_LateAnswer{.touched = wait->touched, .isAwaited = false});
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

bool NetManager::Send(const IMessage& msg) {
  if (!msg) {
    Debug::LogError(" 发送消息数据失败  msg ");
    return false;
  }
  int32_t msgId = MsgIds::GetMsgId(*msg.Description());
  return msgId && Send(msgId, msg);
}

bool NetManager::Send(int32_t msgId, const IMessage& msg) {
  if (msgId < 1 || !msg) {
    Debug::LogError(" 发送消息数据失败 msgId {0}  msg {1}", msgId, msg ? Schema::ToText(msg) : "");
    return false;
  }
  CodedOutputStream body;
  uint8_t id[sizeof msgId];
  Net::WriteBig32(id, msgId);
  body.WriteRawBytes(id);
  msg.Encode(body);
  NetworkManager& network = NetworkManager::Instance();
  if (!network.Send(msgId, body.Bytes())) return false;
  const int32_t number = network.LastRequest();
  requests[number] = {msgId, msg};
  // A server that is there and says nothing may not hold a button for ever.
  ::Frame::Tools::Tick::AddDelayCallback(
      [number] {
        if (Exists()) Instance().GiveUp(number);
      },
      patience);
  return true;
}

bool NetManager::SendOrTell(const IMessage& msg, Answered answered) {
  if (!Send(msg)) {
    if (ShowErrorNotice) ShowErrorNotice(LocalizationManager::GetContent("请检查网络后,重试"));
    return false;
  }
  std::vector<Answered>& hearers = requests[NetworkManager::Instance().LastRequest()].answered;
  hearers.push_back(TellWhileLate());
  if (answered) hearers.push_back(std::move(answered));
  return true;
}

// Once it is done, the button asks for the next one: of two quick taps the second isn't meant for that.
bool NetManager::SendOnce(const IMessage& msg, Answered answered) {
  auto hear = [answered = std::move(answered),
               button = Engine::CurrentTouch().pick.object](const BizMsg& answer) {
    if (button && !answer.IsRefusal()) Engine::TheTouchRouter().MeansAnew(*button);
    if (answered) answered(answer);
  };
  return IsWaiting(msg, hear) || SendOrTell(msg, hear);
}

bool NetManager::SendQuestion(const IMessage& msg, Answered answered) {
  if (!SendOnce(msg, std::move(answered))) return false;
  Waiting(msg)->second.isQuestion = true;
  return true;
}

NetManager::Requests::iterator NetManager::Waiting(const IMessage& msg) {
  return std::ranges::find_if(requests, [&](const auto& request) {
    return !request.second.isGivenUp && Schema::Equal(request.second.message, msg);
  });
}

bool NetManager::IsWaiting(const IMessage& msg, Answered answered) {
  auto same = Waiting(msg);
  if (same == requests.end()) return false;
  if (answered) same->second.answered.push_back(std::move(answered));
  return true;
}

void NetManager::RegisterMsgHandler(int32_t msgId, MsgHandlerCallback handler) {
  handlers[msgId].push_back(std::move(handler));
}

void NetManager::UnRegisterMsgHandler(int32_t msgId, const MsgHandlerCallback& handler) {
  std::vector<MsgHandlerCallback>& all = handlers[msgId];
  auto last = std::find(all.rbegin(), all.rend(), handler);
  if (last != all.rend()) all.erase(std::prev(last.base()));
}

void NetManager::HandleDataMsg(const DataMsg& packet) {
  std::optional<BizMsg> message;
  try {
    message = Decode(packet);
  } catch (const std::exception& exception) {
    Debug::LogError("消息解析出错：=============================={0}=================", exception.what());
    message = Refused();
  }
  if (!message) return;
  if (packet.PacketType != Game::Net::Msg::PacketType::RESPONSE) return Tell(*message);
  if (message->IsRefusal()) return TakeRefusal(*message, packet.MessageId);
  auto request = RequestOf(message->Type, packet.MessageId);
  if (request == requests.end()) return Tell(*message);
  isInOrder = isInOrder && request == OldestWaiting();
  End(std::move(requests.extract(request).mapped()), *message);
  SettleRefusals();
}

// A reply's id is the one after its request's. Among several of them its number tells, or else their order.
NetManager::Requests::iterator NetManager::RequestOf(int32_t replyId, int32_t number) {
  auto isMeant = [=](const auto& request) { return request.second.msgId + 1 == replyId; };
  auto named = requests.find(number);
  const bool isNamed = named != requests.end() && isMeant(*named);
  if (isNamed && areNumbersOurs) return named;
  auto oldest = std::ranges::find_if(
      requests, [&](const auto& request) { return isMeant(request) && !request.second.isGivenUp; });
  if (oldest == requests.end()) oldest = std::ranges::find_if(requests, isMeant);
  if (oldest != requests.end() && !isNamed) areNumbersOurs = false;
  return oldest;
}

NetManager::Requests::iterator NetManager::OldestWaiting() {
  return std::ranges::find_if(requests, [](const auto& request) { return !request.second.isGivenUp; });
}

// A refusal names no reply. Where its number tells nothing, the order does; and where there is none, it is
// known whose it is when all others of its time have their answers.
void NetManager::TakeRefusal(const BizMsg& refusal, int32_t number) {
  auto request = areNumbersOurs ? requests.find(number) : requests.end();
  areNumbersOurs = request != requests.end();
  if (!areNumbersOurs && isInOrder) request = OldestWaiting();
  if (request != requests.end()) return Refuse(std::move(requests.extract(request).mapped()), refusal);
  unclaimed.push_back(refusal);
  newestUnclaimed = NetworkManager::Instance().LastRequest();
  SettleRefusals();
}

void NetManager::SettleRefusals() {
  auto isMeant = [last = newestUnclaimed](const auto& request) {
    return request.first <= last && !request.second.isGivenUp;
  };
  if (std::ranges::count_if(requests, isMeant) > std::ssize(unclaimed)) return;
  for (const BizMsg& refusal : std::exchange(unclaimed, {})) {
    auto request = std::ranges::find_if(requests, isMeant);
    if (request == requests.end()) return;
    Refuse(std::move(requests.extract(request).mapped()), refusal);
  }
}

// A server may have no data for it, or say what can't be read.
void NetManager::Refuse(Asked request, const BizMsg& refusal) {
  const bool isMissed = !request.answered.empty() && TellsNothing(refusal);
  End(std::move(request), refusal);
  if (isMissed && ShowErrorNotice) ShowErrorNotice(LocalizationManager::GetContent("nothingCameBack"));
}

void NetManager::GiveUp(int32_t number) {
  auto silent = requests.find(number);
  if (silent == requests.end() || std::exchange(silent->second.isGivenUp, true)) return;
  if (!unclaimed.empty()) unclaimed.pop_back();  // most likely it was this one
  Asked request{silent->second.msgId, silent->second.message, std::exchange(silent->second.answered, {})};
  const bool isMissed = !request.answered.empty();  // by whoever has touched something
  End(std::move(request), Refused());
  if (isMissed && ShowErrorNotice) ShowErrorNotice(LocalizationManager::GetContent("serverSilent"));
}

// A screen may send its next request while it hears of this one's end.
void NetManager::EndRequests() {
  unclaimed.clear();
  areNumbersOurs = isInOrder = true;
  for (auto& [number, request] : std::exchange(requests, {})) {
    if (!request.answered.empty() && !request.isQuestion) isAnswerLost = true;
    End(std::move(request), Refused());
  }
}

void NetManager::End(Asked request, BizMsg answer) {
  if (request.isGivenUp && answer.IsRefusal()) return;  // as it was told
  answer.Request = request.message;
  Tell(answer);
  for (const Answered& hear : request.answered) {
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
  for (const MsgHandlerCallback& handler : std::vector(found->second)) {
    try {
      handler(message);
    } catch (const std::exception& exception) {
      Debug::LogError("{0} 消息回调逻辑出错：=============================={1}", message.Type,
                      exception.what());
    }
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
    round.Call([&] {
      if (response->msgData) reply.Body = MsgParsers::ParseMsg(response->msgType, *response->msgData);
    });
    apply(response);
    round.End();  // a reply that can't be read has nothing to tell its handlers
    return reply.Type ? reply : Refused(response->playerDiffData);
  }
  if (auto error = message.As<BizReqError>()) {
    Debug::LogError(" 服务器返回错误提示信息 {0}  desc {1}", error->code, error->desc);
    apply(error);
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
    return std::nullopt;
  }
  return BizMsg{.Type = id, .Body = message};
}

}  // namespace HotFix_Project
