#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;
struct Base_pet;
struct Base_skill;

/// The part of the tip that heroes have more: their ultimate skill.
class TipItem_BasePet : public Column {
public:
    void SetData(const Ptr<Base_pet>& hero);

private:
    Ref<Image> skillIcon;
    Ref<Label> txtSkillName, txtSkillInfo;
};

/// Tells what a thing is, how many there are, and where more can be got. Pieces are put together here, and items used.
class TipItem : public UIViewController<> {
public:
    /// Sets how many of a thing a screen asks for, such as "i_1220:4". While the player has fewer, the tip of that thing opens with the
    /// ways to get it. An empty text ends it.
    static void Needs(const std::string& award);

    void OnClickBtnGet();
    void onClickHeCheng();
    void OnClickClose();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void ShowWays(bool isAutoGetWay);
    void OnDestroy() override;

    Any data_;
    Ref<CommonCell> cell;
    Ref<Label> txtName, txtNum, txtInfo1, txtInfo;
    Ref<TipItem_BasePet> tipBasePet;
    Ref<Button> btn_getWay, btn_HeCheng;
    Ref<Row> buttons;
    Ref<Box> getWayParent;
};
