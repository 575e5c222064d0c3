/*
 * Prints log lines on the console and hands them to listeners, under one lock. Log, LogWarning and
 * LogError all go through Write, which prints only while no capture lives and showing is on, but
 * raises the event either way. A capture counts itself in and listens to that event. Tell shares
 * the lock, so that lines don't mix, but passes by both the switch and the event.
 */
#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>

#include "engine/base/Global.h"

namespace Engine {

namespace {

constinit Global<Event<LogKind, const std::string&>> written;
std::atomic<int> captures = 0;
std::atomic<bool> isShown = true;

// Recursive, because listeners run under the lock and may log themselves. It is never freed, so it
// can still be taken while static objects are being destroyed.
std::recursive_mutex& Lock() {
  static std::recursive_mutex* lock = new std::recursive_mutex;
  return *lock;
}

void Write(LogKind kind, std::string_view text) {
  std::lock_guard guard(Lock());
  if (captures == 0 && isShown) {
    FILE* stream = kind == LogKind::Information ? stdout : stderr;
    const char* mark = kind == LogKind::Error ? "error: " : kind == LogKind::Warning ? "warning: " : "";
    std::fprintf(stream, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
    std::fflush(stream);
  }
  if (written.Exists()) (*written)(kind, std::string(text));
}

}  // namespace

void Tell(std::string_view text) {
  std::lock_guard guard(Lock());
  std::printf("%.*s\n", static_cast<int>(text.size()), text.data());
  std::fflush(stdout);
}

void ShowLog(bool shows) { isShown = shows; }

void Log(std::string_view text) { Write(LogKind::Information, text); }
void LogWarning(std::string_view text) { Write(LogKind::Warning, text); }
void LogError(std::string_view text) { Write(LogKind::Error, text); }

void LogCaughtException(std::string_view where) {
  try {
    // Throws the current exception again to learn its type. Outside a catch block there is none,
    // and this would end the program.
    throw;
  } catch (const std::exception& exception) {
    LogError(std::string(where) + ": " + exception.what());
  } catch (...) {
    LogError(std::string(where) + ": an exception of an unknown kind");
  }
}

Event<LogKind, const std::string&>& LogWritten() { return *written; }

// Other threads may be logging at this moment.
LogCapture::LogCapture() {
  std::lock_guard guard(Lock());
  captures++;
  token = LogWritten().Add([this](LogKind kind, const std::string& text) { lines.push_back({kind, text}); });
}

LogCapture::~LogCapture() {
  // Waits until no other thread is inside Write, which could otherwise still add to the lines of
  // an object that is going away.
  std::lock_guard guard(Lock());
  captures--;
  LogWritten().Remove(token);
}

bool LogCapture::Contains(std::string_view part) const {
  std::lock_guard guard(Lock());
  return std::any_of(lines.begin(), lines.end(),
                     [&](const Line& line) { return line.text.find(part) != std::string::npos; });
}

int LogCapture::Count(LogKind kind) const {
  std::lock_guard guard(Lock());
  return static_cast<int>(
      std::count_if(lines.begin(), lines.end(), [&](const Line& line) { return line.kind == kind; }));
}

}  // namespace Engine
