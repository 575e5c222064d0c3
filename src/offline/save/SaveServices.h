// The save's twin at the gateway. The login reads it when the device has none; from then on every change of
// the day goes there from time to time, after pauses and after the link was lost. Each answer brings what the
// gateway holds to be true: it is taken over unless the player has done something meanwhile.
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "engine/scene/Timer.h"

namespace cspb {
struct SyncDataAck;
}

namespace HotFix_Project::VQD {

class SaveServices : public Engine::Referable {
 public:
  static constexpr int32_t syncDataTime = 600;  // seconds

  ~SaveServices() override { Dispose(); }

  // Reads the gateway's copy or sends ours. The callback comes after the answer; when the link is down or
  // breaks meanwhile, after the answer to the same request on the next link.
  void SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck);
  void SyncDataTimer();  // sends the save every ten minutes
  void Save();           // on the device and at the gateway, once there is an island
  void TrySave(bool isCheck);
  void ReconnectSuccess();  // there is a new link
  void SavePlayDataToBILog();
  void Dispose();

 private:
  struct Request {
    bool isRead = false, isCheck = false;
    std::function<void()> callBack;
    int64_t revision = 0;  // of the save when it was sent
  };
  void TryRegister();
  void Send(Request request);
  bool IsReading() const;
  void OnSyncDataAck(const cspb::SyncDataAck& answer);

  bool isRegister = false;
  std::deque<Request> sent;    // that wait for their answers, which come in this order
  std::deque<Request> unsent;  // that wait for a link
  Engine::TimerHandle timerHandle;
};

}  // namespace HotFix_Project::VQD
