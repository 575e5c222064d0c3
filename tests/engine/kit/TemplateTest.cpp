/*
 * Checks that a template's named parts are matched with the fields of a struct, and that
 * CheckTemplate puts into words what does not match. BindParts then fills the same struct from the
 * same parts, leaving empty what it could not find.
 */
#include "KitScreen.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/PartsOf.h"

namespace Engine {

struct Buttons {
  Ref<Button> first, second;
  std::vector<Ref<Label>> texts;
};

TEST_F(KitScreen, PartsAreFoundByNameAndWhatIsMissingIsTold) {
  Object& screen = Object::Create("Screen");
  TemplateParts& parts = screen.Add<TemplateParts>();
  Button &ok = Add<Button>("Ok", &screen), &no = Add<Button>("No", &screen);
  Label& text = Add<Label>("Text", &screen);
  // "other" has no field in the struct, and the check below does not complain about it.
  parts.singleDataList = {{"second", &no.object}, {"other", &ok.object}};
  parts.multipleDataList = {{"texts", {&text.object, &ok.object, nullptr}}};
  EXPECT_EQ(CheckTemplate(screen, PartsOf<Buttons>),
            (std::vector<std::string>{"\"first\" is missing", "\"texts\" has no Engine.Label on Screen/Ok",
                                      "\"texts\" names no object"}));
  Buttons window;
  BindParts(window, parts);
  EXPECT_FALSE(window.first);
  EXPECT_EQ(window.second, &no);
  // Entries that can't be bound keep their place in the list, so the indices still agree with the
  // template.
  ASSERT_EQ(window.texts.size(), 3u);
  EXPECT_EQ(window.texts[0], &text);
  EXPECT_FALSE(window.texts[1]);
}

}  // namespace Engine
