// The engine's log: plain lines without prefix or filter. The game's own log writes here through its sinks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"

namespace Engine {

enum class LogKind : int32_t { Information, Warning, Error };

void Log(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
// What is being handled in a catch block, as an error line: "where: what the exception says".
void LogCaughtException(std::string_view where);

// For the person at the terminal: where things are, what failed, how to go on. It is no part of the log.
void Tell(std::string_view text);
// Whether the log's own lines appear there, too. Until somebody says otherwise they do.
void ShowLog(bool shows);

// Every line, as it is written; raised on the thread that logs, one line at a time.
Event<LogKind, const std::string&>& LogWritten();

// Collects what is logged while it lives, and keeps it off the console: for tests that expect an error.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  bool Contains(std::string_view part) const;
  int Count(LogKind kind) const;

  struct Line {
    LogKind kind;
    std::string text;
  };
  std::vector<Line> lines;

 private:
  Token token;
};

}  // namespace Engine
