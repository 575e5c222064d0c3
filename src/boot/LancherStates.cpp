/*
 * Carries the launcher from the logo to the start of the game code. The loading states do their
 * work on entry and ask the machine for the next state themselves, once their file or routine is
 * finished, so the order of the steps lies in these calls and not in a list. What one step finds
 * out is handed on through the shared context: the server addresses must be parsed before
 * UpdateResState builds its address from serverInfo. A finished step marks its task as complete
 * for the loading bar before it moves on.
 */
#include "boot/LancherStates.h"

#include "Code/Framework/resources/AssetManager.h"
#include "Code/Framework/resources/PathUtils.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/GameLogic.h"
#include "boot/LancherPanels.h"
#include "boot/LancherRoutine.h"
#include "boot/LancherUtils.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Http.h"

namespace HotFix {

namespace {

void Complete(LoadingTaskID task) { LancherProgressHandle::Instance().UpdateLoadingTaskProgress(task, 1); }

void TellFailure(const std::exception& error) {
  Engine::Tell(std::string("The game's data could not be loaded: ") + error.what());
}

// The player can always begin anew, whatever goes wrong up to the moment when the game runs.
Engine::Routine StartResources(LancherMachine* machine, std::string address) {
  // The try spans the waits as well, so something thrown after a resume in a later frame still
  // leads to LoadErrorState.
  try {
    Engine::Routine starting = ::Frame::Res::AssetManager::Initialize(address);
    co_await std::move(starting);
    co_await Engine::EndOfFrame();
    Complete(LoadingTaskID::UpdateRes);
    co_await Engine::EndOfFrame();
    ::Frame::Localization::LocalizationManager::Init();
    machine->ChangeState<ResolveDLLState>();
  } catch (const std::exception& error) {
    Engine::LogError(error.what());
    TellFailure(error);
    machine->ChangeState<LoadErrorState>();
  }
}

}  // namespace

// Only shows the panel; the step to the next state is not taken here.
void ShowLogoState::OnEnter() { context->Panel<LancherLogoPanel>()->Show(); }

void LoadLocalConfigState::OnEnter() {
  // Waits at most 3 seconds. Parsing happens inside Transform, so a file that arrives but cannot
  // be parsed ends in the same Catch as one that does not arrive.
  LancherLoadUtils::Load(LancherPathUtils::GetWebStreamingPath(LancherPathConst::ConfigPath), 3)
      .Transform([this](const LancherLoadData& file) {
        ParseWebPrepareServerPath(file);
        return file;
      })
      .Catch([this](const std::exception_ptr& error) {
        machine->ChangeState<LoadErrorState>();
        try {
          std::rethrow_exception(error);
        } catch (const std::exception& exception) {
          TellFailure(exception);
          // Throws on instead of returning, so that the failure does not count as handled and Done
          // does not lead on to LoadServerConfigState.
          throw;
        }
      })
      .Done([this] {
        Complete(LoadingTaskID::LoadLocalConfig);
        machine->ChangeState<LoadServerConfigState>();
      });
}

void LoadLocalConfigState::ParseWebPrepareServerPath(const LancherLoadData& file) {
  std::string text = Engine::ToValidUtf8(Engine::AsText(file.bytes));
  if (text.empty()) throw std::runtime_error("读取Config文件出错!");
  std::vector<std::string> fields = Engine::Split(text, ";");
  // Fields after the fourth are ignored; fewer than four are an error, as the channel needs three
  // of them.
  if (fields.size() < 4) throw std::runtime_error("读取配置文件的数据不完整");
  if (!context->serverInfo) context->serverInfo.emplace();
  // Cuts the first field at ChannelConfigUrlConst: "A/hollin/client-config" gives "A", and a field
  // without that part stays whole.
  context->serverInfo->loginServerUrl = LancherPathUtils::GetLoginServerUrl(fields[0]);
  std::string channel = fields[1] + "-" + fields[2] + "-" + fields[3];
  // "A;1;2;3" becomes "A?op_channel=1-2-3". Trim takes off a line end that the last field brings
  // along from the file.
  context->serverURL =
      Engine::UnescapeFromAddress(fields[0]) + "?op_channel=" + std::string(Engine::Trim(channel));
}

void LoadServerConfigState::OnEnter() {
  // Loads nothing: it resets two stored settings, completes its task and moves on in the same
  // call.
  LancherPrefs::SetInt(LancherPrefsConst::Need_Code, 0);
  LancherPrefs::SetString(LancherPrefsConst::Channel, "");
  Complete(LoadingTaskID::LoadServerConfig);
  machine->ChangeState<LoadResConfigState>();
}

void LoadResConfigState::OnEnter() {
  // This file may be missing: after a failure or 10 seconds without an answer, Catch goes on to
  // UpdateResState just as Done does, only without a local resource table.
  LancherLoadUtils::Load(LancherPathUtils::GetWebStreamingPath(LancherPathConst::ResourceConfigPath), 10,
                         context->loadingResourcesConfigPregress)
      .Done([this](const LancherLoadData& file) {
        if (!context->gameData) context->gameData = std::make_unique<LancherGameData>();
        context->gameData->SetLoadLocalResConfig(Engine::AsText(file.bytes));
        ::Frame::Res::ResourcesManager::AddOriginalResReference(context->gameData->LocalRes());
        Complete(LoadingTaskID::LoadResConfig);
        machine->ChangeState<UpdateResState>();
      })
      .Catch([this](const std::exception_ptr&) { machine->ChangeState<UpdateResState>(); });
}

void UpdateResState::OnEnter() {
  Engine::LogError("  start load res ");
  // Nothing stands between the first two parts, so resServerUrl has to bring its own slash: "S/"
  // and "5" give "S/5/", then the platform's name and a slash.
  std::string address =
      Engine::Format("{0}{1}/{2}/", {context->serverInfo->resServerUrl, context->serverInfo->resVersion,
                                     ::Frame::Utils::PathUtils::GetPlatformName()});
  Engine::LogWarning(address);
  // The routine keeps a bare pointer to the machine. It runs on the launcher's component so that
  // Main::Dispose can stop it before the machine is taken down.
  LancherRoutine::Instance().StartRoutine(StartResources(machine, address));
}

void ResolveDLLState::OnEnter() { GameLogic::GetInst()->InitGameLogic(context); }

void LoadErrorState::OnEnter() {
  // NetSlow is the kind that lets the player begin anew; NetErrorState below takes the one that
  // ends the program.
  context->Panel<LancherNetErrorPanel>()->ShowWithType(LancherErrorType::NetSlow);
}
void NetErrorState::OnEnter() {
  context->Panel<LancherNetErrorPanel>()->ShowWithType(LancherErrorType::NetError);
}
void PhoneErrorState::OnEnter() { context->Panel<LancherPhoneErrorPanel>()->Show(); }
void ShowNoticeState::OnEnter() {
  context->Panel<LancherNoticePanel>()->ShowType(LancherNoticeShowType::Notice);
}

// Has to run before the first ChangeState. The order of these lines is not the order in which the
// states follow each other.
void AddLancherStates(LancherMachine& machine) {
  machine.AddState(std::make_shared<ShowLogoState>());
  machine.AddState(std::make_shared<EnterGameState>());
  machine.AddState(std::make_shared<NetErrorState>());
  machine.AddState(std::make_shared<PhoneErrorState>());
  machine.AddState(std::make_shared<LoadLocalConfigState>());
  machine.AddState(std::make_shared<LoadServerConfigState>());
  machine.AddState(std::make_shared<LoadResConfigState>());
  machine.AddState(std::make_shared<UpdateResState>());
  machine.AddState(std::make_shared<ResolveDLLState>());
  machine.AddState(std::make_shared<ShowNoticeState>());
  machine.AddState(std::make_shared<LoadErrorState>());
}

}  // namespace HotFix
