// What the platform knows of this login: the device's login id, the access token and its renewal, and the
// addresses and credentials of the platform's services.
#pragma once

#include <memory>
#include <string>

#include "gateway/link/Ins.h"

namespace cspb {
struct AuthAck;
struct PlatformNtf;
struct UpdateTokenAck;
}  // namespace cspb

namespace Public {

class PlatformInfo : public THelper::Ins<PlatformInfo> {
 public:
  std::string accessToken;
  int64_t accountID = 0;
  std::string chatAccount, chatPassword, chatURL;
  std::string clientID, gameID;
  std::string payToken, payURL;
  std::string transURL, fileURL;
  std::string Host;
  float updateTokenInterval = 60;  // seconds until the token is renewed

  void Init();  // begins to hear the gateway

  // Names the device's anonymous account. Put together once a run, from parts that are stored on the device.
  std::string GetUDID();
  void SetUDID(const std::string& udid);  // only where new accounts are tried out
  void SetUDIDIinternal(const std::string& udid);
  void CreatNewUDID(const std::string& suffix);  // from now on another account
  std::string GetUdidMd5();

  static std::string GetUdidSuffix();
  static std::string GetAndroidID();
  static std::string GetADID();
  static std::string GetGUID();
  static std::string GetGAID();

  // The server's clock has become known: the token's end is now a time to wait for.
  void OnServerTimeKnown();

 private:
  void OnAuthAck(const cspb::AuthAck& data);
  void OnUpdateTokenAck(const cspb::UpdateTokenAck& data);
  void OnPlatformNtf(const std::shared_ptr<cspb::PlatformNtf>& data);
  void TakeToken(const std::string& token, int64_t expiry);
  void AwaitExpiry();

  std::string m_UDID;
  int64_t expireTs = 0;  // of the access token, in seconds since 1970
};

}  // namespace Public
