/*
 * Checks how files are replaced, kept private and named, on a real temporary folder. A failed
 * ReplaceFile must leave the old content and nothing beside it. KeepPrivate must tighten what
 * exists already and also hold for files written after it. FileInside must refuse any name that
 * could lead out of its base folder.
 */
#include "engine/base/Files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cerrno>
#include <csignal>

#include "engine/base/PrivateFolder.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

TEST(Files, AFullDiskLeavesTheOldFile) {
  TemporaryFolder folder;
  std::string file = folder / "deep/er/file";
  // The folders deep/er don't exist yet, so ReplaceFile has to make them.
  ASSERT_TRUE(ReplaceFile(file, "old"));
  // A limit on the size of files fails a write half way, as a full disk does.
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // A write beyond the limit raises SIGXFSZ, which by default ends the process. Ignored, it lets
  // the write fail with EFBIG.
  auto handler = std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit sinks. The hard one stays, since without privileges it could not be raised
  // again afterwards.
  rlimit small{1000, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_FALSE(ReplaceFile(file, std::string(5000, 'x')));
  // ReplaceFile's own tidying after the failure must not overwrite errno.
  EXPECT_EQ(errno, EFBIG);
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(AsText(*ReadFile(file)), "old");
  auto entries = std::filesystem::directory_iterator(folder / "deep/er");
  EXPECT_EQ(std::distance(begin(entries), end(entries)), 1);
}

TEST(Files, WhatOpensAnAccountIsForItsOwnerAlone) {
  auto mode = [](const std::string& file) {
    return static_cast<int32_t>(std::filesystem::status(file).permissions());
  };
  TemporaryFolder folder;
  const std::string data = folder / "data", old = data + "/preferences", deep = data + "/names/7";
  std::filesystem::permissions(folder.path, std::filesystem::perms(0755));
  std::filesystem::create_directories(data + "/names");
  for (const std::string& file : {old, deep}) ASSERT_TRUE(ReplaceFile(file, "as it was"));
  // The files have to start out readable by others, or the 0600 below would prove nothing.
  ASSERT_EQ(mode(old), 0644);

  KeepPrivate(data);
  for (const std::string& one : {data, data + "/names"}) EXPECT_EQ(mode(one), 0700) << one;
  // The third argument names a second file that must be there afterwards, as private as the new
  // one. The file deep is not written again, so its mode shows that KeepPrivate reaches what
  // already lies in subfolders.
  ASSERT_TRUE(ReplaceFile(old, "new", old + ".last"));
  for (const std::string& file : {old, old + ".last", deep}) EXPECT_EQ(mode(file), 0600) << file;
}

TEST(Files, NamesFromOutsideStayInside) {
  // Two dots inside a longer name are no step upwards.
  EXPECT_EQ(FileInside("/data", "maps/1..2.bytes"), "/data/maps/1..2.bytes");
  using namespace std::string_literals;
  // The s suffix keeps the zero byte in the last name; as a plain C string it would end there and
  // be the harmless "a". Backslashes count as separators too.
  for (const std::string& wrong : {""s, "/etc/passwd"s, ".."s, "../a"s, "a/../../b"s, "a\\..\\b"s, "a\0b"s})
    EXPECT_FALSE(FileInside("/data", wrong)) << wrong;
}
