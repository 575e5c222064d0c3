// The texts of the English game that a test needs, through their bytes.
//
//   ContentFolder folder;
//   UseTexts(folder, {{"public556", "{0} an hour"}});
#pragma once

#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/ByteArray.h"
#include "tests/engine/assets/ContentFolder.h"

inline void UseTexts(ContentFolder& folder,
                     std::initializer_list<std::pair<std::string_view, std::string_view>> table) {
  ::Frame::Localization::ByteArray texts;
  auto write = [&](std::string_view text) {
    texts.WriteInt(static_cast<int32_t>(text.size()));
    texts.WriteBytes(Engine::AsBytes(text));
  };
  texts.WriteInt(1);
  write("English");
  texts.WriteInt(static_cast<int32_t>(table.size()));
  for (const auto& [key, text] : table) {
    write(key);
    write(text);
  }
  folder.Add("text", "Res/Texts/English", Engine::AsText(texts.Bytes())).Use();
  ::Frame::Localization::LocalizationManager::SetCurrentLanguage("English");
}
