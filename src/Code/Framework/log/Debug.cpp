/*
 * Puts together the lines of the log: a prefix from the caller's source location and the thread's
 * number, then the text, sent to the engine's log by kind. The level is checked before Write is
 * reached, so nothing is put together for a line that is held back.
 */
#include "Code/Framework/log/Debug.h"

#include "engine/base/TypeName.h"
#include "net/Log.h"

namespace Frame {

namespace {

// Threads are numbered as they come to write; the main thread is the first.
int32_t ThreadNumber() {
  static std::atomic<int32_t> last = 0;
  // Set when a thread first gets here and kept for its lifetime; the atomic count keeps two
  // threads from getting the same number.
  thread_local const int32_t number = ++last;
  return number;
}

// "Pool" of "src/Code/Framework/Pool.cpp"
std::string_view FileName(std::string_view path) {
  // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole name stays.
  path.remove_prefix(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}

// "Init" of "void Frame::Pool::Init(int)"
std::string_view MethodName(std::string_view signature) {
  signature = signature.substr(0, signature.find('('));
  // The parameters are cut off first, as their types may hold blanks and colons too.
  return signature.substr(signature.find_last_of(" :*&") + 1);
}

std::string Prefix(const std::source_location& place) {
  std::string text(FileName(place.file_name()));
  text += '<';
  text += Engine::ToText(ThreadNumber());
  text += ">:[";
  text += MethodName(place.function_name());
  text += ']';
  text += Engine::ToText(place.line());
  return text += ' ';
}

void WriteLine(Engine::LogKind kind, const std::string& line) {
  switch (kind) {
    case Engine::LogKind::Information:
      return Engine::Log(line);
    case Engine::LogKind::Warning:
      return Engine::LogWarning(line);
    case Engine::LogKind::Error:
      return Engine::LogError(line);
  }
}

}  // namespace

void Debug::Write(Engine::LogKind kind, const LogFormat& format,
                  std::initializer_list<Engine::FormatArgument> arguments) {
  // A text without arguments may hold braces of its own.
  WriteLine(kind, Prefix(format.place) + (arguments.size() ? Engine::FormatLeniently(format.text, arguments)
                                                           : std::string(format.text)));
}

void Debug::LogException(const std::exception& exception, std::source_location place) {
  // Exception ranks below Error, so a level of Error holds exceptions back although they are
  // written as errors.
  if (LogLevel <= Level::Exception)
    Engine::LogError(Prefix(place) + Engine::NameOf(typeid(exception)) + ": " + exception.what());
}

}  // namespace Frame

// Passes the place on, so that the line names the caller and not this function.
void Net::LogError(std::string_view text, std::source_location place) {
  Frame::Debug::LogError(Frame::LogFormat(text, place));
}
