#include "features/gamemaster/screens/gmmanage.h"

#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/texts/language.h"
#include "features/gamemaster/model/gmdataport.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

using M::Language;

DESCRIBE(GM_Manage, tableView, txtPass, OnPick, OnClickSend)
DESCRIBE(Cell_GM_Manage, txt_content, btnOpen, OnClickOpen)
DESCRIBE(GM_Params, tableView, OnClickEnter)
DESCRIBE(Cell_GM_Params, txt_name, txt_value, OnChangeValue)

namespace {

const bool registered = DataPort::GM.Register();

}

void GM_Manage::OnStart() { tableView->Rows(DataPort::GM->listData()); }
void GM_Manage::OnPick(int32_t row) { selectID = DataPort::GM->listData().at(size_t(row))->id; }

/// Only checks the selection and the password; it has no further effect.
void GM_Manage::OnClickSend()
{
    if (selectID == 0)
        TipPort::ViewSys(Language::DebugGet("选项不能为空")); // no command is chosen
    else if (txtPass->text.empty())
        TipPort::ViewSys(Language::DebugGet("密码不能为空")); // there is no password
    else if (txtPass->text != GlobalData::I()->gmPassword)
        TipPort::ViewSys(Language::DebugGet("密码错误")); // the password is wrong
}

void Cell_GM_Manage::UpdateUI()
{
    txt_content->text = Data()->content;
    btnOpen->Shown(Data()->type == 1); // Commands of other types have no parameters.
    frame = isChosen ? "tabon" : "card";
}

void Cell_GM_Manage::OnClickOpen()
{
    MainController::OpenUI("GM_Params", { .parent = MainController::ContainerFrontTop(), .data = Data() });
}

void GM_Params::UpdateUI()
{
    const auto names = values::Split(Data()->param), old = values::SplitAll(Data()->value);
    params_.clear();
    for (size_t i = 0; i < names.size(); ++i)
        params_.push_back(New<GMParam>(names[i], i < old.size() ? old[i] : "", i < old.size() ? old[i] : ""));
    tableView->Rows(params_);
}

void GM_Params::OnClickEnter()
{
    std::vector<std::string> values;
    for (const auto& param : params_)
        values.push_back(param->value);
    if (std::ranges::count(values, "") > 0)
        return TipPort::ViewSys(Language::DebugGet("参数不能为空")); // a parameter is missing
    Data()->value = values::Join(values);
    TipPort::ViewSys(Language::DebugGet("参数设置成功")); // the parameters are stored
    MainController::CloseUI("GM_Params");
}

void Cell_GM_Params::UpdateUI()
{
    txt_name->text = Data()->name + ":";
    txt_value->text = Data()->value;
    txt_value->hint = Data()->old;
}

void Cell_GM_Params::OnChangeValue() { Data()->value = txt_value->text; }
