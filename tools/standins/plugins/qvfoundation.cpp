// Stands in for the plugin that tells what identifies a device. A test may say what it answers.
#include <cstdio>
#include <string>

namespace {

std::string identifiers;

// The machine's own number, spelt so that it tells nothing else.
std::string OfThisMachine() {
  char text[64] = "";
  if (FILE* file = std::fopen("/etc/machine-id", "r")) {
    if (!std::fgets(text, sizeof text, file)) text[0] = 0;
    std::fclose(file);
  }
  char id[17];
  std::snprintf(id, sizeof id, "%016zx", std::hash<std::string>()(text));
  return id;
}

}  // namespace

extern "C" {

void StandIn_SetOpenUUIDs(const char* list) { identifiers = list; }

const char* CS_QV_Foundation_OpenUUIDs() {
  if (identifiers.empty()) identifiers = OfThisMachine();
  return identifiers.c_str();
}
int CS_QV_Foundation_RequestOpenUUIDs(void (*answer)(const char*)) {
  answer(CS_QV_Foundation_OpenUUIDs());
  return 1;
}
const char* CS_QV_Foundation_LocaleCountryCode() { return "US"; }
const char* CS_QV_Foundation_LocaleLanguageCode() { return "en"; }
const char* CS_QV_Foundation_GetNetWorkStates() { return "WIFI"; }
}
