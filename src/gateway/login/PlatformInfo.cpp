/*
 * Puts together the device's login id and keeps the access token alive. The id is built on first
 * request from device ids and a stored suffix, then kept until CreatNewUDID clears it. Successful
 * login and renewal answers both lead to TakeToken, which publishes the token and starts a named
 * routine that sleeps until expiry. That routine asks for the next token, whose answer starts the
 * cycle again.
 */
#include "gateway/login/PlatformInfo.h"

#include <algorithm>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/RoutineMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/link/OutsideServices.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/platform/Logo.h"
#include "gateway/platform/PlatformUtils.h"

namespace Public {

using namespace cspb;
using Common::EventMgr, Common::MessageMgr, Common::TEventType;
using Engine::Format, Engine::Log;
using HotFix_Project::GamePrefs;

namespace {

constexpr const char* PPF_UDIDSuffix = "udid_suffix_key";
constexpr const char* gameMark = "@0077";  // ends every login id of this game

// The login data is read after the wait, so the request carries the account that is logged in at
// that moment, not the one from when the timer began.
Engine::Routine AskForNewToken(float seconds) {
  co_await Engine::Seconds(seconds);
  const Logic::CurrentLoginData& login = Logic::LoginMgr::I().loginData;
  MessageMgr::Send(
      UpdateTokenReq{.userType = login.logintype, .userName = login.passport, .password = login.password});
}

}  // namespace

void PlatformInfo::Init() {
  MessageMgr::RegisterMsg<PlatformNtf>(this, [this](const auto& data) { OnPlatformNtf(data); });
  MessageMgr::RegisterMsg<AuthAck>(this, [this](const auto& data) { OnAuthAck(*data); });
  MessageMgr::RegisterMsg<UpdateTokenAck>(this, [this](const auto& data) { OnUpdateTokenAck(*data); });
}

// The login id

std::string PlatformInfo::GetUDID() {
  if (!m_UDID.empty()) return m_UDID;
  std::string advertisingId = GetADID();
  // Example: Android id a1, no advertising id, GUID g7 and suffix _2 give a1$g7_2@0077; with
  // advertising id x9 they give a1@x9_2@0077.
  m_UDID = GetAndroidID() + (advertisingId.empty() ? "$" + GetGUID() : "@" + advertisingId) +
           GetUdidSuffix() + gameMark;
  Log("PlatformInfo.GetUDID UDID = " + m_UDID);
  return m_UDID;
}

void PlatformInfo::SetUDID(const std::string& udid) {
  // Outside new-account mode and the editor the call has no effect and says nothing.
  if (GamePrefs::GetBool("NewAccountModeKey") || Engine::TheDevice().IsEditor()) SetUDIDIinternal(udid);
}

void PlatformInfo::SetUDIDIinternal(const std::string& udid) {
  // An id that already holds the mark is taken unchanged, so a finished id does not get suffix and
  // mark twice. With suffix _2, bob becomes bob_2@0077.
  m_UDID = udid.find(gameMark) == udid.npos ? udid + GetUdidSuffix() + gameMark : udid;
  Log(Format("SetUDID m_UDID={0}", {m_UDID}));
}

void PlatformInfo::CreatNewUDID(const std::string& suffix) {
  GamePrefs::SetString(PPF_UDIDSuffix, suffix);
  GamePrefs::Save();
  // Emptying the kept id makes the next GetUDID build one with the suffix just stored.
  m_UDID.clear();
}

std::string PlatformInfo::GetUdidMd5() { return QVW::NetUtils::GetMd5(GetUDID()); }
std::string PlatformInfo::GetUdidSuffix() { return GamePrefs::GetString(PPF_UDIDSuffix); }
std::string PlatformInfo::GetAndroidID() { return QVW::Logo::VarifyAndroidID(); }
std::string PlatformInfo::GetADID() { return QVW::Logo::VarifyADID(); }
std::string PlatformInfo::GetGUID() { return QVW::Logo::VarifyGUID(); }
std::string PlatformInfo::GetGAID() { return GamePrefs::GetString(QVW::Logo::LOGO_KEY_GAID); }

// The access token

void PlatformInfo::OnAuthAck(const AuthAck& data) {
  if (data.errCode != ErrCode::ErrCodeSuccess) return;
  accountID = data.accountID;
  TakeToken(data.accessToken, data.expireTs);
}

void PlatformInfo::OnUpdateTokenAck(const UpdateTokenAck& data) {
  if (data.errCode != ErrCode::ErrCodeSuccess)
    return Engine::LogError("PlatformInfo : Update accessToken fail!!!errorCode is : " +
                            Schema::NameOf(data.errCode));
  // A success without a token leaves the present token and expiry in place.
  if (!data.accessToken.empty()) TakeToken(data.accessToken, data.expireTs);
}

void PlatformInfo::TakeToken(const std::string& token, int64_t expiry) {
  accessToken = token;
  QVW::OutsideServices::OnToken(token);
  expireTs = expiry;
  // Fired after accessToken is set, so a listener that reads the field finds the new token.
  EventMgr::FireEvent(TEventType::UpdateAccessToken, {token});
  Log(Format("PlatformInfo : expireTs : {0}", {expireTs}));
  Log(Format("PlatformInfo : Time : {0}", {GameTime::Time()}));
  AwaitExpiry();
}

void PlatformInfo::AwaitExpiry() {
  // expireTs is in seconds and the game time in milliseconds: 1000 against 940000 leaves 60
  // seconds. A time already past gives 0, and the request goes out without delay.
  const double seconds = static_cast<double>(expireTs) - static_cast<double>(GameTime::Time()) / 1000;
  updateTokenInterval = static_cast<float>(std::max(0.0, seconds));
  Log(Format("StartUpdateACToken:{0}", {updateTokenInterval}));
  constexpr const char* routine = "StartTickUpdateToken";
  // The older wait is stopped first, so that one renewal is pending and not one for each token or
  // clock change.
  QVW::RoutineMgr::StopRoutine(routine);
  QVW::RoutineMgr::StartRoutine(AskForNewToken(updateTokenInterval), routine);
}

void PlatformInfo::OnServerTimeKnown() {
  // Before the first token expireTs is 0 and there is nothing to wait for. Otherwise the wait is
  // reckoned anew with the clock as it now stands.
  if (expireTs > 0) AwaitExpiry();
}

// The platform's services

void PlatformInfo::OnPlatformNtf(const std::shared_ptr<PlatformNtf>& data) {
  chatAccount = data->chatAccount;
  chatPassword = data->chatPassword;
  chatURL = data->chatURL;
  clientID = data->clientID;
  gameID = data->gameID;
  payToken = data->payToken;
  payURL = data->payURL;
  transURL = data->transURL;
  fileURL = data->FileURL;
  EventMgr::FireEvent(TEventType::PlatformNtf, {IMessage(data)});
}

}  // namespace Public
