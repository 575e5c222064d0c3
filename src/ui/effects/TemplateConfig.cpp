/*
 * Loads the prefab an effect carries and fills it with text, pictures and colours, or makes pooled
 * copies of it. Each Init picks a path and a fill function and passes both to InitShowInfo, which
 * loads first and fills afterwards. The loaded object is kept until another path is asked for or
 * the config is disposed of, so a repeated Init with the same path only fills it again.
 */
#include "ui/effects/TemplateConfig.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/kit/Tweener.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"

namespace HotFix_Project {

using namespace Engine;

void BaseTemplateConfig::InitShowInfo(const std::string& path, const Fill& initObjInfo) {
  LoadObj(path);
  // With a count of 10 the fill never runs, and the ten copies look as the prefab does.
  if (_count == 1 && _templateObj && initObjInfo) initObjInfo(*_templateObj);
}

void BaseTemplateConfig::LoadObj(const std::string& path) {
  // The same path keeps the object and the list as they are.
  if (path == _templatePath) return;
  UnLoadObj();
  _templatePath = path;
  _templateObj = ResourcesManager::LoadSceneObject(path, true);
  _objList.clear();
  // After a failed load the list stays empty, and so nothing is filled.
  if (!_templateObj) return;
  _templateObj->name = path;  // by which its copies find their pool
  _templateObj->SetActive(false);
  // The template waits under the hidden root.
  _templateObj->SetParent(&GameInstance::HideRoot(), false);
  if (_count == 1) {
    _objList.push_back(_templateObj);
  } else {
    for (Object* copy : ObjectPoolManager::Instance().SpawnObjList(_templateObj, _count))
      _objList.push_back(copy);
  }
}

void BaseTemplateConfig::UnLoadObj() {
  // The wrapper was made for a sprite of this object, so it goes first. The path is cleared only
  // after Unload has used it, and clearing it lets LoadObj load the same path again.
  _spriteWrapper = nullptr;
  if (_templateObj) ResourcesManager::Unload(_templatePath, _templateObj, true);
  _templateObj = nullptr;
  _templatePath.clear();
}

void BaseTemplateConfig::Dispose() {
  UnLoadObj();
  // A config used again after this holds a single thing, which Init then fills.
  _count = 1;
  _objList.clear();
}

void BaseTemplateConfig::ShowSprite(SpriteWidget* sprite, const std::string& image, int32_t width,
                                    int32_t height) {
  if (!sprite) return;
  if (width > 0) sprite->SetWidth(width);
  if (height > 0) sprite->SetHeight(height);
  sprite->SetSpriteName(image);
  // No sprite after the name was set means that the widget's own atlas lacks it. The wrapper is
  // made at the first such miss and kept until the object is unloaded.
  if (sprite->GetSprite()) return;
  // Another atlas has it.
  if (!_spriteWrapper) _spriteWrapper = std::make_shared<UIAtlasSpriteWrapper>(sprite);
  _spriteWrapper->SetSpriteName(image);
}

namespace {

void ShowText(Label* label, const std::string& text, Color color) {
  if (!label) return;
  label->SetText(text);
  label->SetColor(color);
}

}  // namespace

void TextTemplateConfig::Init(const std::string& str, bool isUseBoldFont, int32_t fontSize, Color color,
                              Label::TextEffect effect, Color effectColor, Vector2 effectDis) {
  // The font comes with the prefab, so going from normal to bold loads another object, while a new
  // size or colour doesn't.
  InitShowInfo(isUseBoldFont ? BOLD_PATH : NORMAL_PATH, [&](Object& copy) {
    Label* label = copy.Get<Label>();
    if (!label) return;
    ShowText(label, str, color);
    label->SetFontSize(fontSize);
    label->SetEffectStyle(effect);
    label->SetEffectColor(effectColor);
    label->SetEffectDistance(effectDis);
  });
}

void TextImageTemplateConfig::Init(const std::string& str, const std::string& image, Color color) {
  InitShowInfo(PATH, [&](Object& copy) {
    ShowSprite(copy.GetBelow<SpriteWidget>(true), image, -1, -1);
    ShowText(copy.GetBelow<Label>(true), str, color);
  });
}

void IconTemplateConfig::Init(const std::string& image, int32_t width, int32_t height) {
  InitShowInfo(PATH, [&](Object& copy) {
    auto* sprite = copy.Get<SpriteWidget>();
    ShowSprite(sprite, image, width, height);
    // The object may be the one from an earlier Init, and a fade may have left it clear or still
    // be running on it.
    if (sprite) sprite->SetAlpha(1);
    if (auto* fade = copy.Get<AlphaTweener>()) fade->SetEnabled(false);
  });
}

void IconRightTextTemplateConfig::InitFrom(const char* path, const std::string& image, const std::string& str,
                                           Color color, int32_t width, int32_t height) {
  // The path is a parameter because two configs share this fill and differ only in their prefab.
  InitShowInfo(path, [&](Object& copy) {
    ShowSprite(copy.Get<SpriteWidget>(), image, width, height);
    ShowText(copy.GetBelow<Label>(true), str, color);
  });
}

void IconBottomTextTemplateConfig::Init(const std::string& image, const std::string& str, int32_t width,
                                        int32_t height) {
  InitShowInfo(PATH, [&](Object& copy) {
    auto* sprite = copy.Get<SpriteWidget>();
    ShowSprite(sprite, image, width, height);
    // Only when neither size is given: with a width of 40 and no height, the width becomes 40 and
    // the height stays the widget's.
    if (sprite && width <= 0 && height <= 0) sprite->MakePixelPerfect();
    if (Label* label = copy.GetBelow<Label>(true)) label->SetText(str);
  });
}

void ResourceTemplateConfig::Init(int32_t currency, bool isUI, bool isBurst) {
  // The burst looks the same for each currency, so it is decided first. A currency that matches
  // neither case below loads nothing and leaves what was loaded before.
  if (isBurst) return InitShowInfo("Res/Templates/Effects/UI/ui_money03.template");
  if (currency == CURRENCY_GIVE_GOLD)
    InitShowInfo(isUI ? "Res/Templates/Effects/UI/ZuanShiDropUI.template"
                      : "Res/Templates/WorldMap/Drops/ZuanShiDrop.template");
  if (currency == CURRENCY_DOLLAR)
    InitShowInfo(isUI ? "Res/Templates/Effects/UI/ui_money02.template"
                      : "Res/Templates/WorldMap/Drops/JinBiDrop.template");
}

}  // namespace HotFix_Project
