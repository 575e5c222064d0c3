// Steps that several stages of the login share.
#pragma once

#include <functional>

#include "net/gateway/NetConnector.h"
#include "schema/IMessage.h"

struct GSStateUtil {
  // To the address that the entrance named. When that leads nowhere, the entrance is asked again, for the
  // next time.
  static void DoConnectGate(std::function<void(QVW::SocketError)> callback);
  // The last requests once more, for a link that was lost.
  static void DoReconnectAuth();
  static void DoReconnectLogin();

  // Sends what the current stage waits to have answered, and tells the player when there is no link.
  static void Ask(const IMessage& request);
  static void OnLinkLost();

  // The login cannot go on by itself. LoginMgr::trouble says why; ME_LoginTrouble tells the screens.
  static void TellTrouble(const char* text);
  // The current stage again. All from the connection on, when the link or the account's token is gone, or
  // nobody has answered over that link.
  static void TryAgain();
};
