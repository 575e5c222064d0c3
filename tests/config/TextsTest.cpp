// The second set of texts.
#include <gtest/gtest.h>

#include "config/LanguageComponents.h"
#include "config/LocalizationAsset.h"
#include "config/LocalizationMgr.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "tests/ui/panel/BareTemplate.h"
#include "ui/widgets/LanguageItemWindow.h"

namespace QVW::Localization {
namespace {

using Manager = LocalizationMgr;

// The tests reach the manager through static calls, so tables, the chosen language and registered
// functions would carry over into the next test without ResetGlobals. TellTheServersALanguage, for
// one, counts on starting at "EN".
class Texts : public testing::Test {
 protected:
  ~Texts() override { Engine::ResetGlobals(); }
};

TEST_F(Texts, FallBackToTheirKeys) {
  EXPECT_EQ(Manager::Get("hello"), "hello");
  Manager::Load("en") = {{"hello", "Hello"}, {"empty", ""}, {"gain", "You got {0} of {1}"}, {"wrong", "{7}"}};
  Manager::Load("de") = {{"hello", "Hallo"}};
  EXPECT_EQ(Manager::Get("hello"), "Hello");
  EXPECT_EQ(Manager::Get("hello", "de"), "Hallo");
  // An empty text counts as a missing one, so the key comes back.
  EXPECT_EQ(Manager::Get("empty"), "empty");
  EXPECT_EQ(Manager::Format("gain", 3, "gold"), "You got 3 of gold");
  // Both tables have "hello" but only the English one has "gain", so 3 must pick a table other
  // than the English one.
  EXPECT_TRUE(Manager::HasKey("hello", 3));
  EXPECT_FALSE(Manager::HasKey("gain", 3));
  {
    Engine::LogCapture log;
    // {7} asks for an eighth argument where one is given: the caller gets the key instead of an
    // exception, and the log tells why.
    EXPECT_EQ(Manager::Format("wrong", 1), "wrong");
    EXPECT_TRUE(log.Contains("Failed format. key:wrong, args.Length = 1."));
  }
  // From here on keys take the place of texts, so "hello" comes back although "Hello" is loaded.
  Manager::SetShowLCKey(true);
  EXPECT_EQ(Manager::Get("hello"), "hello");
}

TEST_F(Texts, TellTheServersALanguage) {
  EXPECT_EQ(Manager::Language(), "EN");
  Manager::SetLanguageID(13);
  EXPECT_EQ(Manager::Language(), "ZH");
  // 13 still names a language and 14 does not; a number out of range empties the name instead of
  // leaving the last one.
  for (int32_t none : {-1, 14}) {
    Manager::SetLanguageID(none);
    EXPECT_EQ(Manager::Language(), "");
  }
}

TEST_F(Texts, ComeFromDescriptors) {
  Manager::Load("en") = {{"LC_title", "Title"}, {"LC_gain", "{0} and {1}"}};
  struct Case {
    const char *language, *descriptor, *text;  // none: the descriptor itself
  };
  // The language decides how digits are grouped: in threes with commas for "en", in fours with a
  // space for "cn", not at all for "de". With int_unit, 24680 is divided by 1000 to 24.68 and
  // rounded to "24.7 K", while 999 gets no unit but keeps its decimal. In lc an argument with an
  // empty typ empties the whole text, and one argument for the two places of LC_gain gives the
  // descriptor back.
  const Case cases[] = {
      {"en", "LC_title", "Title"},
      {"en", "LC_none", nullptr},
      {"en", "plain words", nullptr},
      {"en", "[1]", nullptr},
      {"en", R"({"typ":"none","val":1})", nullptr},
      {"en", R"({"typ":""})", ""},
      {"en", R"({"typ":"plain","txt":"as it is"})", "as it is"},
      {"en", R"({"typ":"int","val":3600000})", "3,600,000"},
      {"en", R"({"typ":"int","val":-123})", "-123"},
      {"cn", R"({"typ":"int","val":86400000})", "8640 0000"},
      {"de", R"({"typ":"int","val":3600000})", "3600000"},
      {"en", R"({"typ":"int"})", nullptr},
      {"en", R"({"typ":"int_no_comma","val":3600000})", "3600000"},
      {"en", R"({"typ":"float","val":12345.678,"precision":1})", "12,345.7"},
      {"en", R"({"typ":"float","val":12.5,"precision":0})", nullptr},
      {"en", R"({"typ":"float_no_comma","val":98765,"precision":2})", "9.00"},
      {"en", R"({"typ":"float_no_comma","val":98765,"precision":2000000000})", nullptr},
      {"en", R"({"typ":"percent","val":0.256,"precision":1})", "25.6%"},
      {"fr", R"({"typ":"percent","val":0.256,"precision":1})", "25.6"},
      {"en", R"({"typ":"int_unit","val":24680,"precision":1})", "24.7 K"},
      {"en", R"({"typ":"int_unit","val":1000000,"precision":2})", "1.00 M"},
      {"en", R"({"typ":"int_unit","val":1000000000000,"precision":0})", "1 T"},
      {"en", R"({"typ":"int_unit","val":999,"precision":1})", "999.0"},
      {"cn", R"({"typ":"int_unit","val":100000000,"precision":2})", "1.00 亿"},
      {"ar", R"({"typ":"int_unit","val":1000,"precision":0})", nullptr},
      {"en", R"({"typ":"lc","txt":"LC_gain","args":[{"typ":"int","val":1000},{"typ":"plain","txt":"more"}]})",
       "1,000 and more"},
      {"en", R"({"typ":"lc","txt":"LC_gain","args":[{"typ":""}]})", ""},
      {"en", R"({"typ":"lc","txt":"LC_gain","args":[{"typ":"plain","txt":"one"}]})", nullptr},
  };
  for (const Case& each : cases) {
    Manager::SetLocalizationLanguage(each.language);
    EXPECT_EQ(Manager::Parse(each.descriptor), each.text ? each.text : each.descriptor) << each.language;
  }
}

TEST_F(Texts, RememberTheChosenLanguage) {
  Manager::SetLocalizationLanguage("de");
  // Init must keep the language that was chosen before it.
  Manager::Init();
  EXPECT_EQ(Manager::CurrentLanguage(), "de");
  EXPECT_EQ(Manager::GetLanguageFileName("de"), "Assets//Res/i18n/de.tsv");
}

TEST_F(Texts, NameValuesThatOthersGive) {
  Engine::LogCapture log;
  // Both functions raise the same counter, so an answer tells how many calls were made in all.
  // "server" runs once and its first string is kept; "time" runs again at each question, hence 2
  // and then 3.
  int32_t asked = 0;
  Manager::RegisterFunction("server",
                            [&] { return std::vector<std::string>{std::to_string(++asked), "true"}; });
  Manager::RegisterFunction("time", [&] { return std::vector<std::string>{std::to_string(++asked)}; });
  for (int i = 0; i < 2; i++) EXPECT_EQ(Manager::LocalizationParse::GetGlobalValue("server"), "1");
  EXPECT_EQ(Manager::LocalizationParse::GetGlobalValue("time"), "2");
  EXPECT_EQ(Manager::LocalizationParse::GetGlobalValue("time"), "3");
  EXPECT_EQ(Manager::LocalizationParse::GetGlobalValue("nobody"), "nobody");
  EXPECT_THROW(Manager::RegisterFunction("time", [] { return std::vector<std::string>(); }),
               std::logic_error);
  // Unlike a name that is taken, an empty one must not throw.
  Manager::RegisterFunction("", {});
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 2);
}

TEST_F(Texts, ReachTheLabelsThatNameThem) {
  Manager::Load("en") = {{"hello", "Hello"}};
  Engine::Object& object = Engine::Object::Create();
  auto& setter = object.Add<LabelKeySetter>();
  // There are three keys for two labels: the one left over is passed by, and "unknown" leaves its
  // label as it was drawn.
  setter.keys = {"hello", "unknown", "hello"};
  for (const char* name : {"a", "b"}) {
    setter.labels.push_back(&Engine::Object::Create(name, &object).Add<Engine::Label>());
    setter.labels.back()->SetText("as drawn");
  }
  auto& choice = Engine::Object::Create("c", &object).Add<SelectLanguageComponent>();
  choice.languageNameLabel = &choice.object.Add<Engine::Label>();
  choice.language = 2;
  Engine::Loop().RunFrame();
  EXPECT_EQ(setter.labels[0]->Text(), "Hello");
  EXPECT_EQ(setter.labels[1]->Text(), "as drawn");
  EXPECT_STREQ(choice.LanguageKey(), "en");
  EXPECT_EQ(choice.languageNameLabel->Text(), "");
  // The label stays empty until the platform is the Mac editor and another frame has run.
  Engine::TheDevice().platform = Engine::Platform::MacEditor;
  Engine::Loop().RunFrame();
  EXPECT_EQ(choice.languageNameLabel->Text(), "英语");
}

TEST_F(Texts, NameLanguagesInTheSettings) {
  using HotFix_Project::LanguageItemWindow;
  const Engine::Template& cell = HotFix_Project::MakeBareTemplate("Language", LanguageItemWindow::bindings);
  LanguageItemWindow window(&cell.Instantiate());
  ASSERT_TRUE(window.label && window.bG && window.selectBG);
  window.Dispose();
  EXPECT_FALSE(window.go);
}

TEST_F(Texts, AreStoredAsKeysBesideValues) {
  LocalizationAsset asset;
  asset.LocalizationDic.Add("a", "1");
  asset.LocalizationDic.Add("b", "2");
  asset.LocalizationDic.OnBeforeSerialize();
  // This third key has no value. Reading back pairs keys with values and drops what is left over,
  // so the count stays 2.
  asset.LocalizationDic.keys.push_back("c");
  asset.LocalizationDic.OnAfterDeserialize();
  EXPECT_EQ(asset.LocalizationDic.Count(), 2u);
  EXPECT_EQ(asset.LocalizationDic["b"], "2");
}

}  // namespace
}  // namespace QVW::Localization
