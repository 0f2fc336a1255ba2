#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct User_pet;

/// A tactic that a main role can use.
class RoleTactic : public Box {
public:
    struct Choice {
        bool operator==(const Choice&) const = default;

        int32_t pid = 0, tactic = 0, position = -1;
    };
    void Show(const Base_skill_tactics& tactic, const Choice& what, bool isOpen, bool isChosen);

    Signal<Choice, bool> picked; // called with the pressed tactic and whether it is unlocked

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(choice_, isOpen_); }

    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
    Ref<Widget> chosen, lock;
    Choice choice_;
    bool isOpen_ = false;
};

/// A row with a main role and its tactics.
class RoleTacticsLine : public Row {
public:
    Ref<CommonCell> cell_icon;
    Ref<Image> img_career;
    Ref<Label> txt_name, txt_fight;
};

/// The window in which the player chooses a tactic for each main role. The choice is saved when the window closes.
class ChangeRoleTacticsController : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override { ShowRoles(); }
    void ShowRoles();
    void Pick(const RoleTactic::Choice& choice, bool isOpen);
    void OnBackKey() override { OnClickBtnClose(); }
    void OnClickBtnClose();

    Ref<Widget> trans_Container;
    RoleTactic::Choice chosen_, before_;
};
