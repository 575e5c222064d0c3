/*
 * Keeps the player's state and the facts about the device. Incoming data first loses its unknown
 * rows; then it either becomes the state or is merged into it, and listeners get the resulting
 * events. ReplacePlayerData prepares a whole state so that the same merge also removes what is
 * gone. InitPlayerGameInfo fills in the device's values and then hooks the state up to the
 * network.
 */
#include "model/PlayerGameInfo.h"

#include <algorithm>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/NetManager.h"
#include "engine/device/Device.h"
#include "model/DiffEventHandler.h"
#include "model/EmptyPlayer.h"
#include "model/KnownRows.h"
#include "model/ModelsExtend.h"
#include "schema/records.h"

namespace HotFix_Project {
namespace {

constexpr std::pair<std::string_view, std::string_view> CountryCodes[] = {
    {"Afrikaans", "ZA"},
    {"Arabic", "SA"},
    {"Basque", "ES"},
    {"Belarusian", "BY"},
    {"Bulgarian", "BG"},
    {"Catalan", "ES"},
    {"Chinese", "CN"},
    {"Czech", "CZ"},
    {"Danish", "DK"},
    {"Dutch", "NL"},
    {"English", "US"},
    {"Estonian", "EE"},
    {"Faroese", "FO"},
    {"Finnish", "FI"},
    {"French", "FR"},
    {"German", "DE"},
    {"Greek", "GR"},
    {"Hebrew", "IL"},
    {"Hungarian", "HU"},
    {"Icelandic", "IS"},
    {"Indonesian", "ID"},
    {"Italian", "IT"},
    {"Japanese", "JP"},
    {"Korean", "KR"},
    {"Latvian", "LV"},
    {"Lithuanian", "LT"},
    {"Norwegian", "NO"},
    {"Polish", "PL"},
    {"Portuguese", "PT"},
    {"Romanian", "RO"},
    {"Russian", "RU"},
    {"SerboCroatian", "RS"},
    {"Slovak", "SK"},
    {"Slovenian", "SI"},
    {"Spanish", "ES"},
    {"Swedish", "SE"},
    {"Thai", "TH"},
    {"Turkish", "TR"},
    {"Ukrainian", "UA"},
    {"Vietnamese", "VN"},
    {"ChineseSimplified", "CN"},
    {"ChineseTraditional", "HK"},
    {"Unknown", "US"},
};

}  // namespace

void PlayerGameInfo::UpdatePlayerData(std::shared_ptr<Game::Protocols::MPlayerData> data) {
  using namespace Game::Protocols;
  if (!data) return;
  // Must come before the merge, as rows without a kind are judged by what the state held until
  // now.
  LeaveOutUnknownRows(*data, playerData.get());
  if (!playerData) {
    // The first state is taken without events, so listeners hear nothing of it.
    ModelsExtend::CompleteMaps(data.get(), MPlayerData::schema);
    playerData = std::move(data);
    return;
  }
  // The merge is finished before the first listener is called, so listeners see the new state as a
  // whole.
  DiffEventHandler::HandleDiffEvents(ModelsExtend::SyncDiff(*playerData, *data));
}

void PlayerGameInfo::ReplacePlayerData(std::shared_ptr<Game::Protocols::MPlayerData> data) {
  using namespace Game::Protocols;
  if (data && playerData) {
    // NameRemoved makes a heroModule where there is none and lists all held heroes as removed.
    // Putting the pointer back undoes that, and the heroes stay. If the server did send the
    // module, it is the same object, and its deletions still count.
    const auto heroes = data->heroModule;
    ModelsExtend::NameRemoved(data.get(), playerData.get(), MPlayerData::schema);
    data->heroModule = heroes;  // a server may tell of them only after the login
  }
  UpdatePlayerData(std::move(data));
  // Done after the merge, so the empty parts make no events. Without data and without a state
  // there is still nothing to fill.
  if (playerData) AddEmptyParts(*playerData);
}

void PlayerGameInfo::InitPlayerGameInfo() {
  InitDeviceId();
  InitCountry();
  InitChannel();
  NetManager::Instance().UpdatePlayerData = [this](auto data) { UpdatePlayerData(std::move(data)); };
}

void PlayerGameInfo::InitDeviceId() {
  deviceId = GamePrefs::GetString("deviceId");
  // A stored id wins over the device's own, so the id stays the same between starts once it is
  // saved.
  if (!deviceId.empty()) return;
  deviceId = Engine::TheDevice().uniqueId;
  GamePrefs::SetString("deviceId", deviceId);
}

void PlayerGameInfo::InitCountry() { systemCountry = GetCountryCode(Engine::TheDevice().language); }

void PlayerGameInfo::InitChannel() {
  channel = GamePrefs::GetString("channel");
  isOpenDot = Frame::Entrance::platformManager->isUseDot;
}

void PlayerGameInfo::InitGamePlatform() { platformId = GamePlatformTypeEnum::PLATFORM_ENGINE_EDITOR; }

std::string_view PlayerGameInfo::GetCountryCode(std::string_view language) {
  auto found = std::ranges::find(CountryCodes, language, [](const auto& row) { return row.first; });
  // "German" gives "DE"; a name without a row gives "US", as the row "Unknown" does.
  return found == std::end(CountryCodes) ? "US" : found->second;
}

// The next record that arrives is then a first one again: it becomes the state, without events.
void PlayerGameInfo::Dispose() { playerData = nullptr; }

}  // namespace HotFix_Project
