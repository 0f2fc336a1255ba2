#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct User_pet;

/// One way of fighting of a main role.
class RoleTactic : public Box {
public:
    struct Choice {
        bool operator==(const Choice&) const = default;

        int32_t pid = 0, tactic = 0, position = -1;
    };
    void Show(const Base_skill_tactics& tactic, const Choice& what, bool isOpen, bool isChosen);

    Signal<Choice, bool> picked; // and whether it is open

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(choice_, isOpen_); }

    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
    Ref<Widget> chosen, lock;
    Choice choice_;
    bool isOpen_ = false;
};

/// A main role and what it can choose.
class RoleTacticsLine : public Row {
public:
    Ref<CommonCell> cell_icon;
    Ref<Image> img_career;
    Ref<Label> txt_name, txt_fight;
};

/// The tactics of each main role. The one that is chosen when the window closes holds.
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
