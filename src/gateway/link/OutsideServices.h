// What the gateway's side tells the outside services, which stand above it: statistics, push messages, payment.
// services/sdk/OutsideServices.cpp passes it on.
#pragma once

#include <string>

namespace QVW {

struct OutsideServices {
  static void Bootstrap();  // makes them known; none has begun
  static void Start();      // the device is known, the gateway isn't yet
  static void Init();       // with the gateway's managers, whose news they hear from then on

  static void OnToken(const std::string& accessToken);
  static void OnNewAccount();
  static void OnLogin();      // a character plays
  static void OnNameKnown();  // and his name has come

  static std::string AttributionId();  // by which the statistics know this device, or nothing
};

}  // namespace QVW
