// Push messages by the library that also counts events.
#pragma once

#include "services/push/SDKPush.h"

namespace QVW {

// Keeps the handlers in two events that exist from the start, so they can be added before Init;
// they hear only what arrives afterwards.
class FirebasePushProxy : public Push::Proxy {
 public:
  FirebasePushProxy() : Proxy(SDKPush::Mode::FM) {}
  void Init(const SDKPush::InitCallBack& cb, const std::string&, const std::string&, bool) override;
  void AddTokenReceived(const SDKPush::OnTokenReceived& handler) override { TokenReceivedFM.Add(handler); }
  void RemoveTokenReceived(const SDKPush::OnTokenReceived& handler) override {
    TokenReceivedFM.Remove(handler);
  }
  void AddMessageReceived(const SDKPush::OnMessageReceived& handler) override {
    MessageReceivedFM.Add(handler);
  }
  void RemoveMessageReceived(const SDKPush::OnMessageReceived& handler) override {
    MessageReceivedFM.Remove(handler);
  }

 private:
  // Called by Init only when isReady has just turned true.
  void Listen();

  // While true, Init answers OK without a new check; a failed check clears it.
  bool isReady = false;
  Engine::Event<const PushTokenReceivedEventArgs&> TokenReceivedFM;
  Engine::Event<const PushMessageReceivedEventArgs&> MessageReceivedFM;
};

}  // namespace QVW
