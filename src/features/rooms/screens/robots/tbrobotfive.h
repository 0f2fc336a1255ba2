#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class TBRobotPlayer;
struct Base_teamboss_robot;

/// One of the areas in which robots fight beside the player.
struct TBRobotSelectCellVO {
    Ptr<Base_teamboss_robot> vo;
    bool isSelect = false;
};

class TBRobotSelectCell : public UIDataController<TBRobotSelectCellVO> {
private:
    void UpdateUI() override;
    /// Moves the row to `x` with an animation.
    void tweenTo(int32_t x);

    Ref<Image> loadBG;
    Ref<Label> textName, textTip;
    Ref<Widget> selectEff;
};

/// The areas, and what the chosen one is like. Whoever keeps a team waiting has to wait before the next one.
class TBRobotSelectView : public Component {
public:
    void OnPick(int32_t row);
    /// Whether a team can be looked for now; says why not.
    bool MayEnter() const;
    /// The player let the others wait.
    void setCodeTime();
    void setBtnShowHide(bool isShown) { btnIn->Shown(isShown); }
    const Ptr<TBRobotSelectCellVO>& Chosen() const { return currObj; }

    int32_t ColdCD = 180; // seconds

private:
    void OnCreate() override;
    void OnStart() override;
    void updateSelect(const Ptr<TBRobotSelectCellVO>& choice);
    void updateTime();

    Ref<Label> txtTitle, txtInfo, txtColdTip;
    Ref<CellItemList> listCell;
    Ref<List> list;
    Ref<Button> btnIn;
    std::vector<Ptr<TBRobotSelectCellVO>> dataList;
    Ptr<TBRobotSelectCellVO> currObj;
    int32_t coldCD = 0; // the server's second in which the waiting ends
};

/// A team boss beside robots: choose an area, wait for the team, and be ready in time.
class TBRobotFive : public UIViewController<> {
public:
    void onClickIn();
    /// Back to the areas. `tooLate`: the player wasn't ready in time.
    void OutRoom(bool tooLate);
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    Ref<TBRobotSelectView> viewSelect;
    Ref<TBRobotPlayer> playersPanel;
};
