// A folder of a test's own, gone with it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

class TemporaryFolder {
 public:
  const std::string path = Make();

  ~TemporaryFolder() {
    // With an error code remove_all reports failures without throwing; an exception leaving a
    // destructor would end the program.
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
  std::string operator/(const std::string& name) const { return path + "/" + name; }

 private:
  static std::string Make() {
    std::string name = std::filesystem::temp_directory_path() / "client-test-XXXXXX";
    // mkdtemp creates the folder under a unique name, open to its owner only, and writes that name
    // over the X's in place.
    if (!mkdtemp(name.data())) throw std::runtime_error("No temporary folder");
    return name;
  }
};
