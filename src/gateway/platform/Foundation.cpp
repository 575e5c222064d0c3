#include "gateway/platform/Foundation.h"

#include <map>
#include <stdexcept>
#include <utility>

#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/NativeLibrary.h"
#include "engine/scene/Loop.h"

namespace QV {

using Engine::Json;
using Engine::TheDevice;

namespace {

struct Plugin : Engine::NativeLibrary {
  Plugin() : NativeLibrary("qvfoundation") {}
};
constinit Engine::Global<Plugin> plugin;
constinit Engine::Global<AndroidSystem> androidSystem;

struct State {
  bool GlobalDebugLogEnable = false;
  std::map<std::string, bool> ClassDebugLogEnableDict;
  Foundation::GoogleAdvertisingIDResponse sWaitingGoogleAdvertisingIDResponse;
  Foundation::OpenUUIDsResponse sWaitingOpenUUIDsResponse;
  bool mOPenGooglePlayServices = true;
  Engine::Event<const std::string&> respondstoLogEvent, respondstoLogErrorEvent;
};
constinit Engine::Global<State> state;

// By the engine's names of languages. All kinds of Chinese have one code.
constexpr std::pair<std::string_view, const char*> languageCodes[] = {{"Afrikaans", "af"},
                                                                      {"Arabic", "ar"},
                                                                      {"Basque", "eu"},
                                                                      {"Belarusian", "be"},
                                                                      {"Bulgarian", "bg"},
                                                                      {"Catalan", "ca"},
                                                                      {"Chinese", "zh"},
                                                                      {"Czech", "cs"},
                                                                      {"Danish", "da"},
                                                                      {"Dutch", "nl"},
                                                                      {"English", "en"},
                                                                      {"Estonian", "et"},
                                                                      {"Faroese", "fo"},
                                                                      {"Finnish", "fi"},
                                                                      {"French", "fr"},
                                                                      {"German", "de"},
                                                                      {"Greek", "el"},
                                                                      {"Hebrew", "he"},
                                                                      {"Hungarian", "hu"},
                                                                      {"Icelandic", "is"},
                                                                      {"Indonesian", "id"},
                                                                      {"Italian", "it"},
                                                                      {"Japanese", "ja"},
                                                                      {"Korean", "ko"},
                                                                      {"Latvian", "lv"},
                                                                      {"Lithuanian", "lt"},
                                                                      {"Norwegian", "no"},
                                                                      {"Polish", "pl"},
                                                                      {"Portuguese", "pt"},
                                                                      {"Romanian", "ro"},
                                                                      {"Russian", "ru"},
                                                                      {"SerboCroatian", "sh"},
                                                                      {"Slovak", "sk"},
                                                                      {"Slovenian", "sl"},
                                                                      {"Spanish", "es"},
                                                                      {"Swedish", "sv"},
                                                                      {"Thai", "th"},
                                                                      {"Turkish", "tr"},
                                                                      {"Ukrainian", "uk"},
                                                                      {"Vietnamese", "vi"},
                                                                      {"ChineseSimplified", "zh"},
                                                                      {"ChineseTraditional", "zh"}};

// The plugin's texts are bytes, each of which is a character.
std::string TextOf(const char* bytes) {
  std::string text;
  for (; bytes && *bytes; bytes++) Engine::AppendCodePoint(text, static_cast<uint8_t>(*bytes));
  return text;
}

// Called on whatever thread the plugin likes.
void OnOpenUUIDsResponse(const char* list) {
  Engine::PostToMainThread([text = TextOf(list)] {
    auto response = std::exchange(state->sWaitingOpenUUIDsResponse, nullptr);
    if (response) response(Engine::Split(text, ","));
  });
}

template <class Result>
Result Ask(const std::function<Result()>& question) {
  if (!question) throw std::runtime_error("The phone cannot be asked");
  return question();
}
int32_t AskOr(const std::function<int32_t()>& question, int32_t otherwise) {
  try {
    return Ask(question);
  } catch (const std::exception&) {
    return otherwise;
  }
}

}  // namespace

AndroidSystem& TheAndroidSystem() { return *androidSystem; }

bool RequestAdvertisingId(AndroidSystem::AdvertisingIdAnswer answer) {
  const auto& request = androidSystem->requestAdvertisingId;
  return request && request([answer = std::move(answer)](auto id, bool tracking, auto error) {
           Engine::PostToMainThread([=] { answer(id, tracking, error); });
         });
}

std::vector<std::string> Foundation::OpenUUIDs() {
  const char* list = plugin->Call<const char*>("CS_QV_Foundation_OpenUUIDs");
  return list ? Engine::Split(TextOf(list), ",") : std::vector<std::string>();
}

bool Foundation::RequestOpenUUIDs(OpenUUIDsResponse response) {
  if (!response || state->sWaitingOpenUUIDsResponse) return false;
  state->sWaitingOpenUUIDsResponse = std::move(response);
  plugin->Call<int32_t>("CS_QV_Foundation_RequestOpenUUIDs", &OnOpenUUIDsResponse);
  return true;
}

bool Foundation::RequestGoogleAdvertisingID(GoogleAdvertisingIDResponse response) {
  auto& waiting = state->sWaitingGoogleAdvertisingIDResponse;
  if (!response || waiting) return false;
  waiting = std::move(response);
  auto answer = [](const std::string& id, bool, const std::string&) {
    if (auto heard = std::exchange(state->sWaitingGoogleAdvertisingIDResponse, nullptr)) heard(id);
  };
  if (!RequestAdvertisingId(answer)) answer("", false, "");
  return true;
}

std::string Foundation::LocaleCountryCode() {
  return TextOf(plugin->Call<const char*>("CS_QV_Foundation_LocaleCountryCode"));
}

std::string Foundation::LocaleLanguageCode() {
  for (const auto& [language, code] : languageCodes)
    if (language == TheDevice().language) return code;
  return "en";
}

std::string Foundation::PlatformName() {
  switch (TheDevice().platform) {
    case Engine::Platform::Android:
      return "ANDROID";
    case Engine::Platform::IPhone:
      return "IOS";
    case Engine::Platform::MacEditor:
      return "OSXEditor";
    case Engine::Platform::WindowsEditor:
      return "WindowsEditor";
    default:
      return "";
  }
}

std::string Foundation::DeviceInfo() {
  const Engine::Device& device = TheDevice();
  Json info = Json::Object();
  info.Set("model", device.model);
  info.Set("memory", Engine::ToText(device.memoryMegabytes));
  info.Set("os", device.operatingSystem);
  info.Set("CPUCou", Engine::ToText(device.processorCount));
  info.Set("CPUFre", Engine::ToText(device.processorMegahertz));
  info.Set("CPUTyp", device.processorType);
  info.Set("GPUNam", device.graphicsName);
  info.Set("GPUMem", Engine::ToText(device.graphicsMegabytes));
  info.Set("GPUTyp", device.graphicsApi);
  info.Set("network", GetNetworkState());
  return info.Write();
}

std::string Foundation::GetNetworkState() {
  const Engine::Network network = TheDevice().network();
  if (network == Engine::Network::Local) return "WIFI";
  if (network == Engine::Network::None) return "NoNetwork";
  return Engine::ToText(AskOr(androidSystem->phoneNetworkType, -1));
}

std::string Foundation::OSVerison() { return Ask(androidSystem->osRelease); }
std::string Foundation::GetURLScheme() { return Ask(androidSystem->launchAddress); }
int32_t Foundation::GetAndroidStatusBarHeight() { return AskOr(androidSystem->statusBarHeight, 0); }
AndroidScreenAngle Foundation::GetAndroidScreenAngle() {
  return static_cast<AndroidScreenAngle>(AskOr(androidSystem->screenAngle, 0));
}

bool Foundation::IsPlayServicesAvailable() {
  return state->mOPenGooglePlayServices && Ask(androidSystem->playServicesStatus) == 0;
}
void Foundation::ProhibitGooglePlay(bool flag) { state->mOPenGooglePlayServices = !flag; }

bool Foundation::DebugLogEnable(const std::string& className) {
  auto found = state->ClassDebugLogEnableDict.find(className);
  return state->GlobalDebugLogEnable || (found != state->ClassDebugLogEnableDict.end() && found->second);
}

void Foundation::SetDebugLogEnable(const std::string& classNames, bool isJsonString) {
  if (!isJsonString) {
    state->ClassDebugLogEnableDict[classNames] = true;
    return;
  }
  Json switches = Json::Parse(classNames);
  for (const Json::Member& member : switches.Members()) {
    if (member.name == "Global")
      state->GlobalDebugLogEnable = true;
    else if (member.value.GetKind() == Json::Kind::Bool)
      state->ClassDebugLogEnableDict[member.name] = member.value.AsBool();
    else
      Engine::LogWarning("Foundation : " + member.name + " is neither true nor false");
  }
}

void Foundation::QVFoundationRuntimeInit() {
  auto config = Engine::ReadFile(TheDevice().dataFolder + "/FoundationConfig");
  if (!config) return Engine::LogWarning("Foundation : debug config file not exist.");
  if (config->empty()) return Engine::LogWarning("Foundation : debug config file is empty.");
  try {
    SetDebugLogEnable(std::string(Engine::AsText(*config)), true);
  } catch (const std::runtime_error& mistake) {
    Engine::LogWarning(std::string("Foundation : debug config file: ") + mistake.what());
  }
}

void FoundationLogger::Log(const std::string& msg) {
  if (!Foundation::DebugLogEnable("Foundation")) return;
  Engine::Log("Foundation : " + msg);
  QVLogManager::Log("Foundation : " + msg);
}

Engine::Event<const std::string&>& QVLogManager::respondstoLogEvent() { return state->respondstoLogEvent; }
Engine::Event<const std::string&>& QVLogManager::respondstoLogErrorEvent() {
  return state->respondstoLogErrorEvent;
}
void QVLogManager::Log(const std::string& msg) {
  if (Foundation::DebugLogEnable("QVLogManager")) state->respondstoLogEvent(msg);
}
void QVLogManager::LogError(const std::string& msg) {
  if (Foundation::DebugLogEnable("QVLogManager")) state->respondstoLogErrorEvent(msg);
}

}  // namespace QV
