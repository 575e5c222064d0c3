/*
 * Checks that a file is replaced as a whole or not at all, that read errors name their path, and
 * that a joined name cannot lead out of its folder. The tests write in temporary folders, but the
 * size limit and signal handler belong to the whole process, so the test that changes them puts
 * them back.
 */
#include "engine/base/Files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "tests/device/TemporaryFolder.h"

using namespace Engine;

TEST(Files, AreReplacedAsAWhole) {
  TemporaryFolder folder;
  std::string file = folder / "deep/er/file";
  ReplaceFile(file, std::string("old\0old", 7));
  EXPECT_EQ(ReadText(file), std::string("old\0old", 7));
  ReplaceFile(file, "new");
  EXPECT_EQ(ReadBytes(file), (std::vector<uint8_t>{'n', 'e', 'w'}));
  // A temporary file left behind would show up in this list.
  EXPECT_EQ(ListFolder(folder / "deep/er"), std::vector<std::string>{"file"});
}

TEST(Files, AFullDiskLeavesTheOldFile) {
  TemporaryFolder folder;
  ReplaceFile(folder / "file", "old");
  // A limit on the size of files fails a write half way, as a full disk does.
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // Writing past the limit raises SIGXFSZ, which ends the process by default; ignored, it lets the
  // write fail with an error.
  auto handler = std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit is lowered, so it can be raised again afterwards.
  rlimit small{1000, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_THROW(ReplaceFile(folder / "file", std::string(5000, 'x')), std::runtime_error);
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(ReadText(folder / "file"), "old");
  EXPECT_EQ(ListFolder(folder.path), std::vector<std::string>{"file"});
}

TEST(Files, ErrorsNameTheFile) {
  TemporaryFolder folder;
  for (const std::string& file : {folder / "missing", folder.path}) {
    try {
      ReadText(file);
      FAIL() << file;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(file), std::string::npos);
    }
  }
}

TEST(Files, NamesFromOutsideStayInside) {
  EXPECT_EQ(JoinInside("/data", "maps/1..2.bytes"), "/data/maps/1..2.bytes");
  using namespace std::string_literals;
  for (const std::string& wrong :
       {""s, "/etc/passwd"s, ".."s, "../a"s, "a/../../b"s, "a//b"s, "a/"s, "a\\..\\b"s, "a\0b"s})
    EXPECT_THROW(JoinInside("/data", wrong), std::runtime_error) << wrong;
}
