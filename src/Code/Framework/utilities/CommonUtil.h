// Amounts and times as the screens show them, lists and tables from configuration texts, and a few things
// that many features do with scene objects, files and versions. Strict and lenient reading: see Parsing.h.
#pragma once

#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/scene/SceneObjectUtils.h"
#include "Code/Framework/texts/Parsing.h"
#include "Code/Framework/texts/StringUtils.h"
#include "Code/Framework/utilities/CollectionExtensions.h"

namespace Engine {
class Mesh;
}

namespace HotFix_Project {

struct CommonUtil {
  static constexpr char commaSeparator = ::Frame::Utils::commaSeparator;
  static constexpr char lineSeparator = ::Frame::Utils::lineSeparator;
  static constexpr int32_t ONE_DAY_SECONDS = 86400, ONE_HOUR_SECONDS = 3600, ONE_MINUTE_SENONDS = 60;

  // Amounts

  static std::string GetUnsignedShortIntString(uint16_t value) { return Engine::ToText(value); }
  static std::string GetResourceString(int64_t amount);  // "999", "1.5K", "2.5M", "3B"
  static std::string GetResourceString(double amount);   // the same, and "5.0" below a thousand
  static std::string GetDiamondString(int64_t amount);   // "1,000"
  static std::string GetLevelString(int32_t level) { return "LV " + Engine::ToText(level); }
  static std::string FormatFightCapacity(int64_t value);  // "1.23k", "2.50m"
  static std::string GetRomanNumber(int32_t number) { return StringUtils::GetRomanNumber(number); }

  // Times

  static std::string ParseTimeToString(int64_t seconds);  // "01:02:03"; nothing from a day on
  static std::string ParseTechTimeToString(int64_t seconds) { return ParseTimeToString(seconds); }
  static std::string ParseItemTimeToString(int64_t) { return ""; }  // items show no time

  // Lists, strict

  static std::vector<std::string> SplitString(std::string_view text, char separator) {
    return ::Frame::Utils::SplitParts(text, separator);
  }
  static std::vector<uint8_t> SplitStringToByteArray(std::string_view text, char separator) {
    return ::Frame::Utils::SplitStrictly<uint8_t>(text, separator);
  }
  static std::vector<int32_t> SplitStringToIntArray(std::string_view text, char separator) {
    return ::Frame::Utils::SplitStrictly<int32_t>(text, separator);
  }
  static std::vector<float> SplitStringToFloatArray(std::string_view text, char separator) {
    return ::Frame::Utils::SplitStrictly<float>(text, separator);
  }
  static std::vector<int64_t> SplitStringToLongArray(std::string_view text, char separator) {
    return ::Frame::Utils::SplitStrictly<int64_t>(text, separator);
  }
  static std::set<int32_t> SplitStringToIntSet(std::string_view text, char separator) {
    std::vector<int32_t> numbers = SplitStringToIntArray(text, separator);
    return {numbers.begin(), numbers.end()};
  }
  static std::vector<int32_t> ConvertStrArr2IntArr(std::span<const std::string> texts);
  static std::vector<float> ConvertStrArr2FloatArr(std::span<const std::string> texts, float ofEmptyOnes);
  static Engine::Vector2 SplitStringToVector2(std::string_view text, char separator) {
    return ::Frame::Utils::SplitToVector<Engine::Vector2>(text, separator);
  }
  static Engine::Vector3 SplitStringToVector3(std::string_view text, char separator) {
    return ::Frame::Utils::SplitToVector<Engine::Vector3>(text, separator);
  }
  static Engine::Vector4 SplitStringToVector4(std::string_view text, char separator) {
    return ::Frame::Utils::SplitToVector<Engine::Vector4>(text, separator);
  }
  // "1,10|2,20": ParseToDictionary<int32_t, float>(text, lineSeparator, commaSeparator)
  template <class Key = std::string, class Value = std::string>
  static Engine::OrderedMap<Key, Value> ParseToDictionary(std::string_view text, char betweenPairs,
                                                          char insidePair) {
    return ::Frame::Utils::ParsePairs<Key, Value>(text, betweenPairs, insidePair);
  }
  static std::vector<std::vector<std::string>> ParseAttributeToList(std::string_view text, char betweenLists,
                                                                    char insideList);
  static int32_t GetNumFromStringEnd(std::string_view text, char divider);  // 12 of "item_12"

  // Values of a table whose values are texts; what is missing, no text or no number gives the fallback.

  static std::string GetStringValue(const AnyMap& table, const std::string& name);
  template <class T>
  static T GetNumberValue(const AnyMap& table, const std::string& name, std::type_identity_t<T> fallback) {
    return ::Frame::Utils::ParseOr<T>(GetStringValue(table, name), fallback);
  }
  static int32_t GetIntValue(const AnyMap& table, const std::string& name, int32_t fallback) {
    return GetNumberValue<int32_t>(table, name, fallback);
  }
  static int32_t GetIntValue(const AnyMap& table, const std::string& name, int32_t minimum, int32_t maximum,
                             int32_t fallback) {
    return std::clamp(GetIntValue(table, name, fallback), minimum, maximum);
  }
  static uint8_t GetByteValue(const AnyMap& table, const std::string& name) {
    return GetNumberValue<uint8_t>(table, name, 0);
  }
  static int32_t GetShortValue(const AnyMap& table, const std::string& name) {
    return GetNumberValue<int16_t>(table, name, -1);
  }
  static int64_t GetLongValue(const AnyMap& table, const std::string& name) {
    return GetNumberValue<int64_t>(table, name, -1);
  }
  static double GetDoubleValue(const AnyMap& table, const std::string& name) {
    return GetNumberValue<double>(table, name, 0);
  }
  static float GetFloatValue(const AnyMap& table, const std::string& name, float fallback) {
    return GetNumberValue<float>(table, name, fallback);
  }
  static float GetPercentToFloatValue(const AnyMap& table, const std::string& name,
                                      float fallback);  // "50 %"
  static bool GetBoolValue(const AnyMap& table, const std::string& name, bool fallback) {
    return Engine::ParseBool(GetStringValue(table, name)).value_or(fallback);
  }

  // Scene objects

  static void ResetTransform(Engine::Object& object) { object.ResetPose(); }
  static void SetParentToCurrentPosition(Engine::Object& object, Engine::Object& parent) {
    SceneObjectUtils::SetParentToCurrentPos(&object, &parent);
  }
  static Engine::Object* GetChildByName(const Engine::Object& container, std::string_view name,
                                        bool recursive) {
    return SceneObjectUtils::FindChildByName(&container, name, recursive);
  }
  // On the object or the nearest one above it.
  template <class T>
  static T* FindInParent(const Engine::Object& object) {
    return object.GetAbove<T>();
  }
  static std::string GetSceneObjectFullPath(const Engine::Object& object) { return object.Path(); }
  static void ClearChildren(Engine::Object* container);
  // Where the touch that is being handled points, as the camera sees it through which it came.
  static Engine::Vector3 GetTouchWorldPos();
  // A rectangle about the origin, or the points that are given.
  static constexpr uint32_t DEFAULT_TRIANGLES[] = {0, 1, 2, 0, 2, 3},
                            DEFAULT_INVERT_TRIANGLES[] = {0, 3, 2, 0, 2, 1};
  static Engine::Mesh& CreateXYPlaneMesh(float halfWidth, float halfHeight,
                                         std::span<const Engine::Vector3> points = {},
                                         std::span<const Engine::Vector2> texture = {},
                                         std::span<const uint32_t> triangles = DEFAULT_TRIANGLES,
                                         bool needNormals = false);

  // Files: of the folder that a path leads into

  static void CheckDirectory(const std::string& path, bool isReset);  // makes it, empty when asked
  static void DeleteDirectory(const std::string& path);               // with all that is in it
  static std::vector<uint8_t> ReadStreamingAsset(std::string_view relativePath);

  // Versions: 10203 for "1.2.3"

  static int32_t ParseApkVersionToNumber(std::string_view version);  // the largest number for other forms
  static int32_t GetAppVersionNumber(std::string_view version);      // 0 for them
};

}  // namespace HotFix_Project
