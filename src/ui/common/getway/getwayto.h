#pragma once

#include "data/things/getwayport.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCellData;

/// A place in the list, with its name and a button that leads there. Stages (see getwaystage.h) are grouped behind a row that opens and
/// closes.
class GetWayCellTo : public UIDataController<GetWayToName::GetWayToVo> {
public:
    void onClickTo();
    /// Opens the shop where the player can recharge, which raises the VIP level.
    void onClickToRecharge();

private:
    void UpdateUI() override;
    void TellGuide();

    Ref<Label> txtName;
    Ref<Widget> lockObj;
    Ref<Button> btnJump, btnRecharge;
};

/// A row for a group of stages. A click shows or hides them.
class GetWayCellToCopy : public UIDataController<GetWayToName::GetWayToVo> {
public:
    void onClickShowHide();

private:
    void UpdateUI() override;

    Ref<Label> txtName;
    Ref<Image> arrow;
};

/// A list of the places where one thing can be got. It is in a window of its own, or beside the tip of the thing.
class GetWayTo : public Column {
public:
    // Functions for the list beside a tip. If it exists already, Show only makes it visible.
    static void Show(Ref<GameObject> parent, Any award, bool tipitemOpen = false);
    static bool Activ();
    static void ShowHide(bool isShow);
    static void DestroyObj();

    /// Lists the places where this thing can be got. With `tipitemOpen`, the stages are unfolded.
    void setData(const Any& award, bool tipitemOpen);
    /// Fills the list, with the stages of those groups that are unfolded.
    void reload();

private:
    void OnCreate() override;

    Ref<List> list;
    Ref<Label> txtNone;
    std::vector<Ptr<GetWayToName::GetWayToVo>> places_;
};

/// A window with this list. It is opened by name, with an award text or a record.
class GetWayToView : public UIViewController<> {
public:
    void OnClickClose();

private:
    void OnBeforeShow() override;

    Ref<GetWayTo> ways;
};
