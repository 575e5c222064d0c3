// What an effect carries across the screen: one small thing, such as an icon with a number, or several copies
// of it. It is loaded and filled by Init, and given back when the effect is over, by the effect's monitor.
//
//   auto coins = std::make_shared<ResourceTemplateConfig>(10);
//   coins->Init(Currency::Dollar, true, false);                  coins->ObjList()
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class UIAtlasSpriteWrapper;

class BaseTemplateConfig {
 public:
  using ObjectList = std::vector<Engine::Ref<Engine::Object>>;

  explicit BaseTemplateConfig(int32_t count = 1) : _count(std::max(count, 1)) {}
  virtual ~BaseTemplateConfig() { Dispose(); }
  BaseTemplateConfig(const BaseTemplateConfig&) = delete;

  Engine::Object* Obj() const { return _templateObj; }
  // The thing itself, or so many pooled copies of it as it was before it was filled. Copies go back to the
  // pool on their own.
  const ObjectList& ObjList() const { return _objList; }

  void LoadObj(const std::string& path);
  void UnLoadObj();
  void Dispose();

 protected:
  using Fill = std::function<void(Engine::Object& copy)>;
  void InitShowInfo(const std::string& path, const Fill& initObjInfo = nullptr);
  // Sizes that are not above 0 leave the widget's own.
  void ShowSprite(Engine::SpriteWidget* sprite, const std::string& image, int32_t width, int32_t height);

 private:
  int32_t _count;
  std::string _templatePath;
  Engine::Ref<Engine::Object> _templateObj;
  ObjectList _objList;
  std::shared_ptr<UIAtlasSpriteWrapper> _spriteWrapper;
};

using TemplateConfigPtr = std::shared_ptr<BaseTemplateConfig>;

class TextTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr const char *NORMAL_PATH = "Res/Prefabs/UI/Common/Component/LabelTemplate.prefab",
                              *BOLD_PATH = "Res/Prefabs/UI/Common/Component/BoldLabelTemplate.prefab";
  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(const std::string& str, bool isUseBoldFont, int32_t fontSize, Engine::Color color,
            Engine::Label::TextEffect effect, Engine::Color effectColor, Engine::Vector2 effectDis);
};

class TextImageTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Prefabs/UI/Common/Component/LabelSpriteTemplate.prefab";
  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(const std::string& str, const std::string& image, Engine::Color color);
};

class IconTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Prefabs/UI/Common/Component/IconTemplate.prefab";
  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(const std::string& image, int32_t width = -1, int32_t height = -1);
};

class IconRightTextTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Prefabs/UI/Common/Component/IconRightLabelTemplate.prefab";
  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(const std::string& image, const std::string& str, Engine::Color color, int32_t width = -1,
            int32_t height = -1) {
    InitFrom(PATH, image, str, color, width, height);
  }

 protected:
  void InitFrom(const char* path, const std::string& image, const std::string& str, Engine::Color color,
                int32_t width, int32_t height);
};

class FloatUpAnfFlyToSceneTemplateConfig : public IconRightTextTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Prefabs/UI/Common/Component/FloatUpAndFlyToSceneTemplate.prefab";
  using IconRightTextTemplateConfig::IconRightTextTemplateConfig;
  void Init(const std::string& image, const std::string& str, Engine::Color color, int32_t width = -1,
            int32_t height = -1) {
    InitFrom(PATH, image, str, color, width, height);
  }
};

class IconBottomTextTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr const char* PATH = "Res/Prefabs/UI/Common/Component/IconBottomLabelTemplate.prefab";
  using BaseTemplateConfig::BaseTemplateConfig;
  // Without a size the picture has its own.
  void Init(const std::string& image, const std::string& str, int32_t width = -1, int32_t height = -1);
};

// Pieces of a currency, for the interface or for the map; or the flash with which they burst out.
class ResourceTemplateConfig : public BaseTemplateConfig {
 public:
  static constexpr int32_t CURRENCY_GIVE_GOLD = 1, CURRENCY_DOLLAR = 10;  // the others have no pieces

  using BaseTemplateConfig::BaseTemplateConfig;
  void Init(int32_t currency, bool isUI, bool isBurst);
};

}  // namespace HotFix_Project
