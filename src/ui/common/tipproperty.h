#pragma once

#include "data/records/property.h"
#include "platform/ui/widgets.h"
#include "ui/framework/uiviewcontroller.h"

struct Base_gem;
struct User_gem;

/// Attributes by name and value. On a screen it can slide out of the way: up or down, as far as its own height.
struct TipPropertyVo {
    Property propData;
};

class TipProperty : public UIDataController<TipPropertyVo> {
public:
    void SetVisible(bool isOut);

private:
    void UpdateUI() override;

    Ref<Column> rows;
};

/// What came of one composition of gems.
struct EquipStoneComposeAnimationVo {
    int32_t result = 0; // 1 success, 0 failure
    Ptr<Base_gem> GetGem;
    std::string award; // given back after a failure
    bool isEquipGem = false, isPetGem = false;
};

class TipStoneComposeGetController : public Box {
public:
    void SetData(const EquipStoneComposeAnimationVo& outcome);
    void OnClickBtnClose() { Shown(false); }

private:
    Ref<Widget> obj_succeed, obj_fail;
    Ref<Label> txt_succeed, txt_fail;
};

/// Asks before gems are used up.
struct TipStoneConfirmVo {
    std::vector<Ptr<User_gem>> gemData;
    std::function<void()> OnConfirm;
};

class TipStoneConfirmController : public UIViewController<TipStoneConfirmVo> {
public:
    void OnClickConfirm();
    void OnClickClose();

private:
    void UpdateUI() override;

    Ref<List> tableView;
};
