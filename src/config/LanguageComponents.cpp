/*
 * Puts texts on labels when a screen starts, and turns the number of a language into its key or
 * name. The setter asks LocalizationManager first and LocalizationMgr second. The selector reads a
 * fixed list and touches its label only in an editor.
 */
#include "config/LanguageComponents.h"

#include "Code/Framework/texts/Localization.h"
#include "config/LocalizationMgr.h"
#include "engine/device/Device.h"

namespace QVW::Localization {

void LabelKeySetter::Describe(Engine::Fields& fields) {
  fields("keys", keys);
  fields("labels", labels);
}

void LabelKeySetter::OnStart() {
  using ::Frame::Localization::LocalizationManager;
  // If the lists differ in length, the surplus of the longer one is ignored.
  for (size_t i = 0; i < std::min(keys.size(), labels.size()); i++) {
    if (!labels[i]) continue;
    // A key that neither source knows leaves the label as it was.
    if (LocalizationManager::HasContent(keys[i])) {
      labels[i]->SetText(LocalizationManager::GetContent(keys[i]));
    } else if (LocalizationMgr::HasKeyByStrIndex(keys[i])) {
      labels[i]->SetText(LocalizationMgr::Get(keys[i]));
    }
  }
}

namespace {

struct SelectableLanguage {
  const char *name, *key;
};
// Components store a position in this list, so inserting or reordering entries would change the
// language that existing screens mean.
constexpr SelectableLanguage languages[] = {
    {"全部语言", "all"},    {"中文", "zh"},     {"英语", "en"},       {"德语", "de"},
    {"西班牙语", "es"},     {"法语", "fr"},     {"日语", "ja"},       {"荷兰语", "nl"},
    {"意大利语", "it"},     {"韩语", "kr"},     {"葡萄牙语", "pt"},   {"丹麦语", "da"},
    {"芬兰语", "fi"},       {"挪威语", "nb"},   {"瑞典语", "sv"},     {"俄语", "ru"},
    {"波兰语", "pl"},       {"土耳其语", "tr"}, {"乌克兰语", "uk"},   {"克罗地亚语", "hr"},
    {"捷克语", "cs"},       {"希腊语", "el"},   {"希伯来语", "he"},   {"罗马尼亚语", "ro"},
    {"斯洛伐克语", "sk"},   {"泰语", "th"},     {"印度尼西亚", "id"}, {"马来语", "ms"},
    {"加泰罗尼亚语", "ca"}, {"匈牙利语", "hu"}, {"越南语", "vi"},     {"阿拉伯语", "ar"},
};

const SelectableLanguage& At(int32_t language) {
  // Numbers outside the list fall back to entry 0, "all".
  bool exists = language >= 0 && language < static_cast<int32_t>(std::size(languages));
  return languages[exists ? language : 0];
}

}  // namespace

const char* SelectLanguageComponent::LanguageKey() const { return At(language).key; }

void SelectLanguageComponent::Describe(Engine::Fields& fields) {
  fields("language", language);
  fields("selectToggle", selectToggle);
  fields("languageNameLabel", languageNameLabel);
}

void SelectLanguageComponent::Update() {
  // lastLanguage starts at 0, so the label is first written once the number differs from that.
  if (!Engine::TheDevice().IsEditor() || language == lastLanguage) return;
  if (!selectToggle) selectToggle = object.GetBelow<Engine::Toggle>();
  if (!languageNameLabel) languageNameLabel = object.GetBelow<Engine::Label>();
  if (languageNameLabel) languageNameLabel->SetText(At(language).name);
  lastLanguage = language;
}

}  // namespace QVW::Localization
