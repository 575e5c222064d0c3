/*
 * Offers debug commands, each a row of one table that is indexed by GMCommandTypeEnum. The panel
 * shows a row with a button and its inputs for two of them; a click gathers the texts of the
 * inputs and passes them to CreateGMCommand. That function either runs the command here or sends
 * it to the game server as one line of text. It can also be called without the panel, and then
 * reaches the other commands too.
 */
#include "boot/console/GMModule.h"

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/resources/ResourcesLoadingRecord.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/Containers.h"
#include "engine/kit/InputField.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/save/SaveUtils.h"
#include "schema/messages/debug.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// What runs here, with the first input as a number; or else what the game server is told, before the inputs.
struct Command {
  const char* label;
  void (*run)(int64_t value);
  // Read only when run is null; a command that runs here leaves it empty.
  const char* serverWords = "";
};

template <int32_t type>
void SwitchCamera(int64_t) {
  MapDebugUtils::SwitchMapCameraState(type);
}
// The action is a template argument, so each Do<...> is a plain function of its own that fits the
// pointer in Command and drops the number.
template <void (*action)()>
void Do(int64_t) {
  action();
}
void SaveLoadRecord() { ::Frame::ResourcesLoadingRecord::Instance().SaveResLoadRecord(); }

// In the order of GMCommandTypeEnum.
constexpr Command commands[] = {{"地图相机开关", SwitchCamera<0>},
                                {"开关地图相机_allowHDR", SwitchCamera<1>},
                                {"开关地图相机_allowMSAA", SwitchCamera<2>},
                                {"开关地图相机_OcclusionCulling", SwitchCamera<3>},
                                {"开关地图相机_Bloom", SwitchCamera<4>},
                                {"开关地图相机_Vision", SwitchCamera<5>},
                                {"城市开关", Do<MapDebugUtils::SwitchMapCityState>},
                                {"地图地表开关", Do<MapDebugUtils::SwitchMapGroundState>},
                                {"领地开关", Do<MapDebugUtils::SwitchMapTerritoryState>},
                                {"关闭MainUI", Do<MapDebugUtils::SwitchMainState>},
                                {"货币", nullptr, "#money"},
                                {"物品", nullptr, "#item"},
                                {"官职激活", nullptr, "#official "},
                                {"官职体力恢复", nullptr, "##official stamina"},
                                {"刷新事件", nullptr, "##event refresh"},
                                {"占领地块", nullptr, "##land occupy"},
                                {"城市升级(累加)", nullptr, "#building"},
                                {"返回所有军队", nullptr, "##setout back"},
                                {"存储资源加载记录", Do<SaveLoadRecord>},
                                {"添加联盟贡献", nullptr, "##alliance addDkp"},
                                {"攻击城市", nullptr, "##alliance attack"},
                                {"侦察邮件", nullptr, "##mail recon"},
                                {"添加联盟活跃度", nullptr, "##alliance costStamina"},
                                {"充值", nullptr, "##alliance rechange"},
                                {"设置金币", VQD::SaveUtils::GMGold},
                                {"设置体力", [](int64_t energy) {
                                   VQD::SaveUtils::GMBody(SaturateToInt32(static_cast<double>(energy)));
                                 }}};

struct GMViewModel {
  GMCommandTypeEnum commandType;
  std::vector<std::string> parameterList;  // an input for each, with this title
};

struct GMItemParts {
  Ref<Label> title;
  Ref<InputField> input;  // the first one, and the pattern of all others
  Ref<UITextImageScaleComponent> btn;
  Ref<Table> table;
};

struct GMItemDataWindow : RowOf<GMItemParts, GMViewModel> {
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    // Added here and not in Show, which can come again with another model: a second handler would
    // run the command twice for one click.
    if (btn) TouchEvents::Of(btn->object).Click.Add({this, &GMItemDataWindow::Run});
  }

 protected:
  void Show(GMViewModel& model) override {
    const char* label = commands[static_cast<size_t>(model.commandType)].label;
    title->SetText(label);
    btn->label->SetText(label);
    // Without parameters the first input is hidden rather than destroyed, as it is still the
    // pattern for clones.
    input->object.SetActive(!model.parameterList.empty());
    for (size_t i = 0; i < model.parameterList.size(); i++) ShowInput(i, model.parameterList[i]);
    if (table) table->Reposition();
  }

 private:
  void ShowInput(size_t place, const std::string& name) {
    // Inputs are made when first needed and kept for the next Show. With two parameters, place 0
    // takes the input that the template has, and place 1 clones it into the table; showing two
    // again only changes the titles. Places come in rising order, so a missing one is always the
    // next.
    if (place == inputList.size()) {
      Object& own = place == 0 ? input->object : Object::Clone(input->object, &table->object);
      inputList.push_back(own.Get<InputField>());
    }
    Object* heading = inputList[place]->object.FindChild("Title");
    if (Label* label = heading ? heading->Get<Label>() : nullptr) label->SetText(name);
  }
  void Run(Object&) {
    std::vector<std::string> texts;
    for (const auto& one : inputList) texts.push_back(one->Value());
    // There is nothing to run while the row has no record.
    if (ItemRecord()) CreateGMCommand(ItemRecord()->commandType, texts);
  }

  std::vector<Ref<InputField>> inputList;
};

struct GMParts {
  RowsOf<GMItemDataWindow, UITableListComponent> uiTableList;
  Ref<Object> closeBtn;
};

class GMPanel : public UIPanel<PanelID::GMPanel, WindowOf<GMParts>> {
  void AddEvent() override { OnClick(window->closeBtn, &GMPanel::HidePanel); }
  bool OnBackKey() override {
    HidePanel();
    return true;
  }
  void UpdatePanelData() override {
    std::vector<Datum> rows;
    for (GMCommandTypeEnum command : {GMCommandTypeEnum::GM_SET_GOLD, GMCommandTypeEnum::GM_SET_BODY})
      rows.push_back(Datum::Of(GMViewModel{command, {commands[static_cast<size_t>(command)].label}}));
    window->uiTableList->SetDataList(std::make_shared<std::vector<Datum>>(std::move(rows)));
  }
};

class GMProcessor : public UIProcessor<GMPanel> {};

}  // namespace

void CreateGMCommand(GMCommandTypeEnum type, std::span<const std::string> inputs) {
  // The type is used as the index without a check, so a new enum value needs its row at the same
  // place in the table.
  const Command& command = commands[static_cast<size_t>(type)];
  // Only the first input counts here: "250" gives 250, while no input, or one that does not parse,
  // gives 0.
  if (command.run) return command.run(inputs.empty() ? 0 : ParseInt64(inputs[0]).value_or(0));
  Game::Protocols::CgDebugCmd request;
  request.cmd = command.serverWords;
  // Each input follows after a space, in order: "#money" with "1" and "500" becomes "#money 1
  // 500".
  for (const std::string& input : inputs) request.cmd += " " + input;
  Log("  cmd " + request.cmd);
  NetManager::Instance().Send(request);
}

ProcessorList GMModule::ListProcessors() { return New<GMProcessor>(); }

}  // namespace HotFix_Project
