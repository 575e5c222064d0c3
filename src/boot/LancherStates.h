// The steps of the launcher, each a state that leads to the next one:
//
//   ShowLogo - LoadLocalConfig - LoadServerConfig - LoadResConfig - UpdateRes - ResolveDLL, which starts the
//   game code and stays. What fails on the way leads to LoadError, from where the player begins anew.
//
// NetError, PhoneError and ShowNotice, which leads to EnterGame, wait for somebody who needs them.
#pragma once

#include "boot/LancherContext.h"

namespace HotFix {

struct LancherLoadData;

class ShowLogoState : public LancherState {
  void OnEnter() override;
};

class LoadLocalConfigState : public LancherState {
  void OnEnter() override;
  // "address;part;part;part": where the login is, and the channel. Throws for anything else.
  void ParseWebPrepareServerPath(const LancherLoadData& file);
};

class LoadServerConfigState : public LancherState {
  void OnEnter() override;
};

class LoadResConfigState : public LancherState {
  void OnEnter() override;
};

class UpdateResState : public LancherState {
  void OnEnter() override;
};

class ResolveDLLState : public LancherState {
  void OnEnter() override;
};

class LoadErrorState : public LancherState {
  void OnEnter() override;
};

class NetErrorState : public LancherState {
  void OnEnter() override;
};

class PhoneErrorState : public LancherState {
  void OnEnter() override;
};

class ShowNoticeState : public LancherState {
  void OnEnter() override;
};

class EnterGameState : public LancherState {};

void AddLancherStates(LancherMachine& machine);

}  // namespace HotFix
