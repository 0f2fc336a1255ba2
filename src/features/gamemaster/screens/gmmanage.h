#pragma once

#include "data/texts/rows.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The list of the game masters' commands, for developers. The button to send a command only checks the selection and the password; it has
/// no further effect.
class GM_Manage : public UIViewController<> {
private:
    void OnStart() override;
    void OnPick(int32_t row);
    void OnClickSend();

    Ref<List> tableView;
    Ref<Input> txtPass;
    int32_t selectID = 0;
};

class Cell_GM_Manage : public UIDataController<Base_GMData> {
private:
    void UpdateUI() override;
    void OnClickOpen();

    Ref<Label> txt_content;
    Ref<Button> btnOpen;
};

/// The window with the parameters of a command.
class GM_Params : public UIViewController<Base_GMData> {
private:
    void UpdateUI() override;
    void OnClickEnter();

    Ref<List> tableView;
    std::vector<Ptr<struct GMParam>> params_;
};

struct GMParam {
    std::string name, old, value;
};

class Cell_GM_Params : public UIDataController<GMParam> {
private:
    void UpdateUI() override;
    void OnChangeValue();

    Ref<Label> txt_name;
    Ref<Input> txt_value;
};
