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

/// The list of areas, and the details of the chosen one. A player who wasn't ready in time for a team has to wait before searching again.
class TBRobotSelectView : public Component {
public:
    void OnPick(int32_t row);
    /// Returns whether the player can search for a team now. If not, shows the reason.
    bool MayEnter() const;
    /// Starts the waiting time for a player who wasn't ready when the team was.
    void setCodeTime();
    void setBtnShowHide(bool isShown) { btnIn->Shown(isShown); }
    const Ptr<TBRobotSelectCellVO>& Chosen() const { return currObj; }

    int32_t ColdCD = 180; // how long that waiting time is, in seconds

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
    int32_t coldCD = 0; // when the waiting time ends, in seconds of the server's clock
};

/// The screen for fights against a team boss beside robots. The player chooses an area, searches for a team, and has to be ready in time.
class TBRobotFive : public UIViewController<> {
public:
    void onClickIn();
    /// Shows the areas again. `tooLate`: the player wasn't ready in time, and has to wait before the next search.
    void OutRoom(bool tooLate);
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    Ref<TBRobotSelectView> viewSelect;
    Ref<TBRobotPlayer> playersPanel;
};
