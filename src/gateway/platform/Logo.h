// Stands in the first scene and connects the client with its platform: it sees to the device's identifiers,
// starts the outside services, asks where the gateway is until somebody knows or an earlier run has known it,
// and then starts the gateway side and takes it through every frame. Where the settings name no gateway, it only
// sees to the identifiers.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace QVW {

enum class EnvironmentType : int32_t { None, Beta, Dev, Gold };

class Logo : public Engine::Component {
 public:
  std::string HOST;  // what the platform's facts name as host; none when empty
  bool backgroundBackAutoConnect = true;

  static EnvironmentType EnvType();  // None before there is one

  // Where the device keeps what identifies it. Together they name its account.
  static constexpr const char* LOGO_KEY_ADID = "player_adid";
  static constexpr const char* LOGO_KEY_ANDROID_ID = "player_android_id";
  static constexpr const char* LOGO_KEY_GUID = "player_guid";
  static constexpr const char* LOGO_KEY_GAID = "google_aid";
  // The stored one, or a new one that is stored from now on. Empty when the device tells none.
  static std::string VarifyGUID();
  static std::string VarifyAndroidID();
  static void VarifyGoogleAID();
  // The advertising id names the account when it is there in time. Whoever names the account by it asks here:
  // an answer that comes later is not taken any more, in no run, or the player would lose the account.
  static std::string VarifyADID();

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void Update() override;
  void LateUpdate() override;
  void OnPause(bool pause) override;

 private:
  static void VarifyIdentifiers();
  static void InitializeSDK();
  static Engine::Routine Boot();
  static void CheckStateTryConnect();
};

}  // namespace QVW
