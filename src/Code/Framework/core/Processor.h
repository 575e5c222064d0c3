// The controller of one feature. It names what it listens to once; each method's parameter tells the class of
// module event or game-server message:
//
//   ListeningTable MailProcessor::ListenModuleEvents() {
//     return {{this, &MailProcessor::OnOpenMail},         void OnOpenMail(const ME_OpenMail&)
//             {this, &MailProcessor::OnMailList},         void OnMailList(const GcMailList&)
//             {this, &MailProcessor::OnMailRead},         void OnMailRead(const GcMailRead&, const CgMailRead*)
//             {this, &MailProcessor::OnTaken},            void OnTaken(const GcMailGetAttachment*), see below
//             {this, &MailProcessor::OnReadRefused},      void OnReadRefused(const BizReqError&, const CgMailRead&)
//             On<GcMailNotice>(this, &MailProcessor::Refresh),      void Refresh(), or with a const BizMsg&
//     };
//   }
//
// A server leaves a reply's body out when there is nothing to tell. Who asks for a reference is passed over then; who
// asks for a pointer gets none.
//
// A processor is made by its module, has no constructor of its own to write, and lives as long as the module.
#pragma once

#include <memory>
#include <vector>

#include "Code/Framework/core/ModuleEvent.h"
#include "net/BizMsg.h"

namespace Game::Protocols {
struct BizReqError;
}

namespace HotFix_Project::Frame {

class Module;

// One class of module event or game-server message, and who hears it.
class Listener {
 public:
  int32_t key = 0;  // of a module event, or
  std::function<void(const Notification&)> onEvent;
  int32_t messageId = 0;  // of a message
  Game::Net::MsgHandlerCallback onMessage;

  template <class P, class Base, class T>
  Listener(P* processor, void (Base::*method)(const T&))
      : Listener(std::type_identity<T>(), [=](const T& heard) { (processor->*method)(heard); }) {}

  template <class P, class Base, class T>
  Listener(P* processor, void (Base::*method)(const T*))
      : Listener(std::type_identity<T>(), [=](const Game::Net::Msg::BizMsg& message) {
          (processor->*method)(BodyOf<T>(message).get());
        }) {}

  // A reply with the request that it answers; none when the server tells it unasked.
  template <class P, class Base, class T, class Request>
  Listener(P* processor, void (Base::*method)(const T&, const Request*))
      : Listener(std::type_identity<T>(), [=](const Game::Net::Msg::BizMsg& message) {
          if (auto body = BodyOf<T>(message))
            (processor->*method)(*body, message.Request.template As<Request>().get());
        }) {}
  template <class P, class Base, class T, class Request>
  Listener(P* processor, void (Base::*method)(const T*, const Request*))
      : Listener(std::type_identity<T>(), [=](const Game::Net::Msg::BizMsg& message) {
          (processor->*method)(BodyOf<T>(message).get(), message.Request.template As<Request>().get());
        }) {}

  // A refusal, only of requests of that class.
  template <class P, class Base, class T, class Request>
  Listener(P* processor, void (Base::*method)(const T&, const Request&))
      : Listener(std::type_identity<T>(), [=](const Game::Net::Msg::BizMsg& message) {
          static_assert(std::is_same_v<T, Game::Protocols::BizReqError>,
                        "A reply may come without a request");
          auto request = message.Request.template As<Request>();
          auto refusal = message.Body.template As<T>();
          if (request && refusal) (processor->*method)(*refusal, *request);
        }) {}

  template <class T, class Call>
  Listener(std::type_identity<T>, Call call) {
    using Game::Net::Msg::BizMsg;
    if constexpr (std::is_base_of_v<ModuleEvent, T>) {
      key = ClassKey<T>();
      onEvent = [call](const Notification& notification) {
        auto event = std::any_cast<const T*>(&notification.body);
        if (!event) return;
        if constexpr (std::is_invocable_v<Call, const T&>) {
          call(**event);
        } else {
          call();
        }
      };
    } else {
      messageId = T::schema.id;
      onMessage = [call](const BizMsg& message) {
        if constexpr (std::is_invocable_v<Call, const BizMsg&>) {
          call(message);
        } else if constexpr (std::is_invocable_v<Call, const T&>) {
          if (auto body = BodyOf<T>(message)) call(*body);
        } else {
          call();
        }
      };
    }
  }

 private:
  // One without fields has nothing that could be missing.
  template <class T>
  static std::shared_ptr<T> BodyOf(const Game::Net::Msg::BizMsg& message) {
    auto body = message.Body.template As<T>();
    return body || !T::schema.fields.empty() ? body : Schema::New<T>();
  }
};

using ListeningTable = std::vector<Listener>;

// For what the method does not tell by itself. It may take the event or message, a BizMsg or nothing.
template <class T, class Call>
Listener On(Call call) {
  return Listener(std::type_identity<T>(), std::move(call));
}
template <class T, class P, class Base, class... Argument>
Listener On(P* processor, void (Base::*method)(Argument...)) {
  return On<T>([=](Argument... heard) { (processor->*method)(heard...); });
}

class Processor {
 public:
  Module* module = nullptr;  // the owner, there from OnInit on
  bool isVisiable = true;

  Processor() = default;
  Processor(const Processor&) = delete;
  virtual ~Processor();

  virtual void OnInit() {}
  virtual void OnRegister() {}
  virtual void OnRemove() {}
  virtual ListeningTable ListenModuleEvents() { return {}; }

  void RegisterEvents();
  // A further module event. Of two handlers for one class the later one is called, once for each.
  void RegisterEvent(Listener listener);
  void RemoveEvents();

  const std::string& OwnerKey() const { return ownerKey; }  // the full name of its class

 protected:
  // What a base class of processors does when one is made, after the constructors.
  virtual void Initialize() { OnInit(); }

 private:
  friend class Module;
  void ReceivedModuleEventHandle(const Notification& notification);
  void RemoveMessageHandlers();

  std::string ownerKey;
  std::unordered_map<int32_t, std::function<void(const Notification&)>> eventDic;
  std::vector<std::pair<int32_t, Game::Net::MsgHandlerCallback>> messageHandlers;
};

}  // namespace HotFix_Project::Frame

namespace HotFix_Project {

using Frame::Listener;
using Frame::ListeningTable;
using Frame::On;
using Frame::Processor;

}  // namespace HotFix_Project
