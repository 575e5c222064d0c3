// Languages, words banned from chat, and templates of mails.
#pragma once

#include "config/Table.h"
#include "schema/tables/texts.h"

namespace Game::Meta {

struct MetaLanguage : KeyedTable<MetaLanguage, Columns::MetaLanguage> {};
struct MetaFilterWord : KeyedTable<MetaFilterWord, Columns::MetaFilterWord> {};
struct MetaMail : KeyedTable<MetaMail, Columns::MetaMail> {};

}  // namespace Game::Meta
