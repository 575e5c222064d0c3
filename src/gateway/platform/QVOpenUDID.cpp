#include "gateway/platform/QVOpenUDID.h"

#include <cerrno>
#include <cstring>

#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Preferences.h"
#include "gateway/platform/Foundation.h"
#include "gateway/platform/Logo.h"

namespace QV {

using QVW::Logo;

namespace {

struct State {
  bool ADIDFinish = false;  // the advertising id is known, or nobody waits for it
};
constinit Engine::Global<State> state;

void AskForAdvertisingId(const QVOpenUDID::GetADIDCallback& cb) {
  bool asked = RequestAdvertisingId([cb](const std::string& id, bool tracking, const std::string& error) {
    FoundationLogger::Log(
        Engine::Format("advertisingId = {0}, trackingEnabled = {1}, error = {2}", {id, tracking, error}));
    state->ADIDFinish = true;
    if (error.empty()) {
      Engine::ThePreferences().SetText(Logo::LOGO_KEY_ADID, id);
      Engine::ThePreferences().Save();
    }
    if (cb) cb(error.empty(), id);
  });
  if (asked) return;
  state->ADIDFinish = true;
  if (cb) cb(false, "");
}

std::string UdidFile() {
  std::string folder = GameFileUtilAndroid::GetAndroidExternalStoragePath();
  if (folder.empty()) return "";
  return folder + "/MORVITH-QV-STORAGE/" + Engine::TheDevice().productName + "/MORVITH-QV-NEWUDIDs";
}

std::string StoredUdid() {
  std::string udid = Engine::ThePreferences().GetText(QVOpenUDID::QVR_UDID);
  if (udid.empty()) udid = GameFileUtilAndroid::ReadFile(UdidFile());
  std::erase_if(udid, [](char letter) { return letter == '\n' || letter == '\r'; });
  return udid;
}

}  // namespace

void QVOpenUDID::Init(bool judgetADID, GetADIDCallback cb) {
  state->ADIDFinish = !judgetADID;
  std::string adid = Engine::ThePreferences().GetText(Logo::LOGO_KEY_ADID);
  if (adid.empty()) {
    AskForAdvertisingId(cb);
  } else {
    state->ADIDFinish = true;
    if (cb) cb(true, adid);
  }
  Logo::VarifyGoogleAID();
  Logo::VarifyAndroidID();
  Logo::VarifyGUID();
}

std::string QVOpenUDID::GetUDID() {
  if (!state->ADIDFinish) Engine::LogError("error,get adid not complish in GetADID");
  std::string udid = StoredUdid();
  if (udid.empty()) {
    std::string adid = Engine::ThePreferences().GetText(Logo::LOGO_KEY_ADID);
    udid = Logo::VarifyAndroidID() + (adid.empty() ? "$" + Logo::VarifyGUID() : "@" + adid);
  }
  GameFileUtilAndroid::WriteFile(UdidFile(), udid);
  Engine::ThePreferences().SetText(QVR_UDID, udid);
  Engine::ThePreferences().Save();
  FoundationLogger::Log("PlatformInfo.GetUDID UDID = " + udid);
  return udid;
}

std::string GameFileUtilAndroid::GetAndroidExternalStoragePath() {
  const AndroidSystem& phone = TheAndroidSystem();
  bool may = !phone.mayWriteStorage || phone.mayWriteStorage() ||
             (phone.askToWriteStorage && phone.askToWriteStorage());
  return may ? Engine::TheDevice().externalFolder : "";
}

std::string GameFileUtilAndroid::ReadFile(const std::string& fileName) {
  auto bytes = fileName.empty() ? std::nullopt : Engine::ReadFile(fileName);
  return bytes ? std::string(Engine::AsText(*bytes)) : "";
}

bool GameFileUtilAndroid::WriteFile(const std::string& fileName, const std::string& line) {
  if (fileName.empty()) return false;
  if (Engine::ReplaceFile(fileName, line + "\n")) return true;
  Engine::LogError("FileUtil.WriteFile: " + std::string(std::strerror(errno)));
  return false;
}

}  // namespace QV
