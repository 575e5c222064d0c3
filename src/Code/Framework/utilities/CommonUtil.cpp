/*
 * Formats amounts and times for display, reads lists, table values and versions out of texts, and
 * handles scene objects, meshes and folders. The functions keep no state of their own and need no
 * order of calls. Lists of numbers are read strictly, so one bad entry fails the whole list, while
 * table values fall back to a default. The folder functions work on what stands before the last
 * slash of a path, and emptying a folder passes the same checks as deleting it.
 */
#include "Code/Framework/utilities/CommonUtil.h"

#include <cmath>
#include <filesystem>

#include "Code/Framework/log/Debug.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Mesh.h"
#include "engine/input/Picker.h"
#include "engine/kit/Widget.h"

namespace HotFix_Project {

using Engine::FormatNumber, Engine::ToText;
using ::Frame::Utils::ParseStrictly;
using ::Frame::Utils::SplitParts;

namespace {

// In the largest unit that it fills, with one decimal unless it is as good as whole.
std::string ShortAmount(double amount, const char* belowUnits) {
  // Largest first, because the first unit that is reached wins; with K in front, 2.5 million would
  // show as 2500K.
  constexpr std::pair<double, const char*> units[] = {{1e9, "B"}, {1e6, "M"}, {1e3, "K"}};
  for (const auto& [size, sign] : units) {
    const double shown = amount / size;
    // The size without its sign decides, so -2500 becomes -2.5K.
    if (std::fabs(shown) < 1) continue;
    // A rest below 0.001 is dropped: 3000.4 gives 3.0004 and shows as 3K.
    return FormatNumber(shown, std::fabs(shown - std::trunc(shown)) < 0.001 ? "0" : "0.0") + sign;
  }
  return FormatNumber(amount, belowUnits);
}

std::optional<std::filesystem::path> FolderOf(const std::string& path) {
  // The last part is cut off even if it is a folder: "a/b/" gives "a/b", but "a/b" gives "a". A
  // bare name gives none.
  std::filesystem::path folder = std::filesystem::path(path).parent_path();
  if (folder.empty()) return std::nullopt;
  return folder;
}

// Each vertex faces as the triangles do that meet there.
void AddNormals(Engine::Mesh& mesh) {
  auto place = [&](size_t i) { return mesh.vertices[mesh.triangles[i]].position; };
  mesh.normals.assign(mesh.vertices.size(), Engine::Vector3(0));
  // Indices left over after the last full triple are ignored; the others must lie within the
  // vertices.
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    // Kept at its full length, twice the triangle's area, so that large triangles weigh more in
    // the sum.
    Engine::Vector3 facing = glm::cross(place(i + 1) - place(i), place(i + 2) - place(i));
    for (size_t corner = i; corner < i + 3; corner++) mesh.normals[mesh.triangles[corner]] += facing;
  }
  for (Engine::Vector3& normal : mesh.normals) normal = Engine::Normalized(normal);
}

}  // namespace

std::string CommonUtil::GetResourceString(int64_t amount) {
  return ShortAmount(static_cast<double>(amount), "0");
}
std::string CommonUtil::GetResourceString(double amount) { return ShortAmount(amount, "0.0"); }
std::string CommonUtil::GetDiamondString(int64_t amount) {
  // The pattern has two digit places, so amounts of a single digit take the plain way.
  return amount > -10 && amount < 10 ? ToText(amount) : FormatNumber(amount, "0,0");
}

std::string CommonUtil::FormatFightCapacity(int64_t value) {
  // Negative values of any size also leave here, without a unit.
  if (value < 1000) return ToText(value);
  auto power = static_cast<float>(value);
  // The last unit is m, so 3 billion shows as 3000.00m.
  return value < 1'000'000 ? FormatNumber(power / 1000, "0.00") + "k"
                           : FormatNumber(power / 1'000'000, "0.00") + "m";
}

std::string CommonUtil::ParseTimeToString(int64_t seconds) {
  if (seconds >= ONE_DAY_SECONDS) return "";
  // 3723 seconds hold 1 hour; the remaining 123 hold 2 minutes, and 3 seconds are left: 01:02:03.
  return Engine::Format("{0:00}:{1:00}:{2:00}",
                        {seconds / ONE_HOUR_SECONDS, seconds % ONE_HOUR_SECONDS / ONE_MINUTE_SENONDS,
                         seconds % ONE_MINUTE_SENONDS});
}

std::vector<int32_t> CommonUtil::ConvertStrArr2IntArr(std::span<const std::string> texts) {
  std::vector<int32_t> numbers;
  for (const std::string& text : texts) numbers.push_back(ParseStrictly<int32_t>(text));
  return numbers;
}

std::vector<float> CommonUtil::ConvertStrArr2FloatArr(std::span<const std::string> texts, float ofEmptyOnes) {
  std::vector<float> numbers;
  // An empty text still yields an entry, so results keep the positions of their texts.
  for (const std::string& text : texts)
    numbers.push_back(text.empty() ? ofEmptyOnes : ParseStrictly<float>(text));
  return numbers;
}

std::vector<std::vector<std::string>> CommonUtil::ParseAttributeToList(std::string_view text,
                                                                       char betweenLists, char insideList) {
  std::vector<std::vector<std::string>> lists;
  // Empty lists are dropped but empty parts inside a list stay: with | and a comma, "a,,b||c"
  // gives {a, "", b} and {c}.
  for (const std::string& list : SplitParts(text, betweenLists, true))
    lists.push_back(SplitParts(list, insideList));
  return lists;
}

int32_t CommonUtil::GetNumFromStringEnd(std::string_view text, char divider) {
  // The first divider counts, so everything after it must be one number; without a divider, or
  // with nothing behind it, the result is 0.
  size_t at = text.find(divider);
  return at == text.npos || at + 1 == text.size() ? 0 : ParseStrictly<int32_t>(text.substr(at + 1));
}

std::string CommonUtil::GetStringValue(const AnyMap& table, const std::string& name) {
  const std::any* value = table.Find(name);
  // Only a std::string counts. A number stored as such reads like a missing key, which is why the
  // number readers built on this give their fallback for it.
  const std::string* text = value ? std::any_cast<std::string>(value) : nullptr;
  return text ? *text : "";
}

float CommonUtil::GetPercentToFloatValue(const AnyMap& table, const std::string& name, float fallback) {
  std::string text = GetStringValue(table, name);
  // Signs and spaces go from both ends: " 50 % " leaves "50", which gives 0.5. A text of nothing
  // else has no first position and takes the fallback, which is a fraction already and is not
  // divided.
  size_t first = text.find_first_not_of("% "), last = text.find_last_not_of("% ");
  if (first == text.npos) return fallback;
  std::optional<float> percent = Engine::ParseNumber<float>(text.substr(first, last + 1 - first));
  return percent ? *percent / 100 : fallback;
}

void CommonUtil::ClearChildren(Engine::Object* container) {
  if (!container) return;
  while (container->ChildCount() > 0) {
    Engine::Object* child = container->Children().back();
    // Detaching is what lowers the count and ends the loop, whether or not Destroy takes effect at
    // once.
    child->SetParent(nullptr);
    Engine::Destroy(child);
  }
}

Engine::Vector3 CommonUtil::GetTouchWorldPos() {
  const Engine::HeldTouch& touch = Engine::CurrentTouch();
  // Without a camera the result is the origin, which callers cannot tell from a touch that really
  // points there.
  return touch.pick.camera ? touch.pick.camera->ScreenToWorld({touch.position, 0}) : Engine::Vector3(0);
}

Engine::Mesh& CommonUtil::CreateXYPlaneMesh(float halfWidth, float halfHeight,
                                            std::span<const Engine::Vector3> points,
                                            std::span<const Engine::Vector2> texture,
                                            std::span<const uint32_t> triangles, bool needNormals) {
  const Engine::Vector3 corners[] = {{halfWidth, -halfHeight, 0},
                                     {halfWidth, halfHeight, 0},
                                     {-halfWidth, halfHeight, 0},
                                     {-halfWidth, -halfHeight, 0}};
  // Matches the corners by index; across the texture, the first coordinate grows towards negative
  // x.
  const Engine::Vector2 wholeTexture[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  if (points.empty()) points = corners;
  if (texture.empty()) texture = wholeTexture;
  Engine::Mesh& mesh = Engine::Mesh::Create("ScriptedMesh");
  // Points beyond the given texture coordinates get (0, 0). The spans may refer to the local
  // arrays above, so their content has to be copied before returning.
  for (size_t i = 0; i < points.size(); i++)
    mesh.vertices.push_back({points[i], i < texture.size() ? texture[i] : Engine::Vector2(0)});
  mesh.triangles.assign(triangles.begin(), triangles.end());
  if (needNormals) AddNormals(mesh);
  return mesh;
}

void CommonUtil::CheckDirectory(const std::string& path, bool isReset) {
  std::optional<std::filesystem::path> folder = FolderOf(path);
  if (!folder) return;
  // Gets the path, not the folder: DeleteDirectory cuts off the last part itself, and would
  // otherwise delete one level higher. It must run before the folder is made.
  if (isReset) DeleteDirectory(path);
  std::filesystem::create_directories(*folder);
}

void CommonUtil::DeleteDirectory(const std::string& path) {
  std::optional<std::filesystem::path> folder = FolderOf(path);
  // Checked first because canonical throws for a path that does not exist.
  if (!folder || !std::filesystem::is_directory(*folder)) return;
  // A path without much in front of it must not take everything along.
  std::filesystem::path real = std::filesystem::canonical(*folder), here = std::filesystem::current_path();
  // Compares part by part. With the working directory /games/app/bin, the folder /games/app is
  // used up before any difference, so it contains the working directory and is refused; the
  // working directory itself is refused likewise.
  bool holdsProgram = std::mismatch(real.begin(), real.end(), here.begin(), here.end()).first == real.end();
  if (real == real.root_path() || holdsProgram)
    throw std::invalid_argument("\"" + real.string() + "\" holds more than what may be deleted");
  std::filesystem::remove_all(*folder);
}

std::vector<uint8_t> CommonUtil::ReadStreamingAsset(std::string_view relativePath) {
  std::optional<std::string> file = Engine::FileInside(Engine::TheDevice().streamingFolder, relativePath);
  std::optional<Engine::Bytes> bytes = file ? Engine::ReadFile(*file) : std::nullopt;
  if (!bytes) throw std::runtime_error("There is no file \"" + std::string(relativePath) + "\"");
  // Moved out, since returning the optional's content directly would copy the whole file.
  return std::move(*bytes);
}

int32_t CommonUtil::ParseApkVersionToNumber(std::string_view version) {
  if (std::count(version.begin(), version.end(), '.') != 2) return INT32_MAX;
  std::vector<int64_t> parts = SplitStringToLongArray(version, '.');
  // Each of the last two parts has two decimal places, so versions sort correctly while those
  // parts stay below 100. Adding as doubles lets huge parts saturate instead of overflowing.
  return Engine::SaturateToInt32(static_cast<double>(parts[0]) * 10000 + static_cast<double>(parts[1]) * 100 +
                                 static_cast<double>(parts[2]));
}

int32_t CommonUtil::GetAppVersionNumber(std::string_view version) {
  // Tested here as well, because the parser answers other forms with INT32_MAX and not with an
  // exception. "1.x.3" passes this test, throws in the parser and ends as 0 with a log entry.
  if (std::count(version.begin(), version.end(), '.') != 2) return 0;
  try {
    return ParseApkVersionToNumber(version);
  } catch (const std::exception& exception) {
    Debug::LogException(exception);
    return 0;
  }
}

}  // namespace HotFix_Project
