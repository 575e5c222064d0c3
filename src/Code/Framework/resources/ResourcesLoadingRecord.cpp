/*
 * Turns the record into text, one path a line; the counts are kept but not written.
 */
#include "Code/Framework/resources/ResourcesLoadingRecord.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"

namespace Frame {

std::string ResourcesLoadingRecord::GetResLoadRecord() const {
  std::string text;
  for (const auto& [path, count] : loads) text += path + "\n";
  return text;
}

void ResourcesLoadingRecord::SaveResLoadRecord() const {
  std::string file = Engine::TheDevice().streamingFolder + "/ResLoadRecord.txt";
  // A failed write throws, so the log line below appears only after success.
  if (!Engine::ReplaceFile(file, GetResLoadRecord())) throw std::runtime_error("Cannot write " + file);
  Debug::Log("资源加载记录存储完成");
}

}  // namespace Frame
