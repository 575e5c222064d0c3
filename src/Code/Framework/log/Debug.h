// The client's one log. Each line begins with the place that wrote it:
//
//   Debug::LogWarning("{0} is missing {1}", name, count);      MailProcessor<1>:[OnMailList]40 ...
//
// What the level holds back costs one comparison. Any thread may write.
#pragma once

#include <atomic>
#include <source_location>

#include "Code/Framework/core/Names.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Frame {

// A text with places for arguments, and where it stands in the code.
struct LogFormat {
  template <class T>
  requires std::is_convertible_v<const T&, std::string_view>
  LogFormat(const T& text, std::source_location place = std::source_location::current())
      : text(text), place(place) {}

  std::string_view text;
  std::source_location place;
};

class Debug {
 public:
  // The lowest that is written.
  enum class Level : int32_t { Log = 1, Warning, Exception, Error, None };
  struct MsgModule {
    static constexpr int32_t None = 0, All = 1, Map = 2;
  };

  static inline std::atomic<Level> LogLevel = Level::Log;
  // Received messages are written out in full while this is on, for the chosen module.
  static inline std::atomic<bool> enableLogMsgModule = false;
  static inline std::atomic<int32_t> LogMsgModule = MsgModule::None;

  template <class... Arguments>
  static void Log(const LogFormat& format, const Arguments&... arguments) {
    if (LogLevel <= Level::Log) Write(Engine::LogKind::Information, format, {arguments...});
  }
  template <class... Arguments>
  static void LogWarning(const LogFormat& format, const Arguments&... arguments) {
    if (LogLevel <= Level::Warning) Write(Engine::LogKind::Warning, format, {arguments...});
  }
  template <class... Arguments>
  static void LogError(const LogFormat& format, const Arguments&... arguments) {
    if (LogLevel <= Level::Error) Write(Engine::LogKind::Error, format, {arguments...});
  }
  static void LogException(const std::exception& exception,
                           std::source_location place = std::source_location::current());

 private:
  static void Write(Engine::LogKind kind, const LogFormat& format,
                    std::initializer_list<Engine::FormatArgument> arguments);
};

}  // namespace Frame

namespace HotFix_Project {

using ::Frame::Debug;

}  // namespace HotFix_Project
