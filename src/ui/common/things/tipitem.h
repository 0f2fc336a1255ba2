#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;
struct Base_pet;
struct Base_skill;

/// The part of a tip that only heroes have: their ultimate skill.
class TipItem_BasePet : public Column {
public:
    /// Shows the hero's ultimate skill or, while it is locked, how to get it.
    void SetData(const Ptr<Base_pet>& hero);

private:
    Ref<Image> skillIcon;
    Ref<Label> txtSkillName, txtSkillInfo;
};

/// The tip of a thing: what it is, how many the player has, and where more can be got. It has buttons to compose fragments and to use
/// items.
class TipItem : public UIViewController<> {
public:
    /// Sets how many of a thing a screen requires, such as "i_1220:4". While the player has fewer, the tip of that thing opens together
    /// with the list of places where it can be got. An empty text resets this.
    static void Needs(const std::string& award);

    /// Shows or hides the list of places where the thing can be got.
    void OnClickBtnGet();
    /// Composes the thing of its fragments, or uses the item.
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
