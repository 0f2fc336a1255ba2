#pragma once

#include "data/team-boss/teambosses.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class TeamBossRoomView;

/// One difficulty of the current boss.
class TeamBossSelectCell : public UIDataController<TeamBossSelectCellVO> {
public:
    bool inRoomList = false; // The cell stands beside the list of rooms and only shows their difficulty.

private:
    void UpdateUI() override;

    Ref<Image> rawImgLoadBG;
    Ref<Label> txtTitle, txtOpen, txtFigth, txtNum;
    Ref<Widget> selectObj, lockObj;
    Ref<CellItemList> itemList;
};

/// The list of difficulties, and how many fights are left.
class TeamBossSelectView : public Component {
public:
    /// Updates the difficulties, and keeps the chosen one if possible.
    void updataUI();
    /// Selects a difficulty.
    void updateSelect(const Ptr<TeamBossSelectCellVO>& choice);
    /// Selects a difficulty that was tapped, even if the player's level is too low to fight there.
    void OnPick(int32_t row);
    void OnClickBuy();
    /// Shows a message with the careers that are strong against the boss.
    void onClickCareer();
    const Ptr<TeamBossSelectCellVO>& CurrObjVO() const { return currObj; }
    /// Returns the row for that type of difficulty, or null.
    Ptr<TeamBossSelectCellVO> OfType(int32_t type) const;
    /// Returns whether the player may go on to the rooms. If not, shows the reason, or offers more attempts.
    bool MayEnter();

private:
    void OnCreate() override;
    void OnStart() override { updataUI(); }
    void updateOther();

    Ref<List> list;
    Ref<Label> txtNum, txtInfo;
    Ref<Button> btnBuy;
    std::vector<Ref<Image>> careerImg; // the careers that are strong against the boss
    std::vector<Ptr<TeamBossSelectCellVO>> dataList;
    Ptr<TeamBossSelectCellVO> currObj;
};

/// The screen for fights of teams against a boss. The player chooses a difficulty first, and then a room in which a team gathers.
class TeamBossV2 : public UIViewController<> {
public:
    /// Shows the rooms for a boss in place of the difficulties.
    void EnterRoom(Ptr<TeamBossSelectCellVO> vo);
    /// Leaves the list of rooms, and shows the difficulties again.
    void OutRoom();
    /// Enters the room of an invitation that the player accepts while the screen is open. `type` is the difficulty.
    void AutoJoinRoom(const std::string& tagerRoomName, int32_t type);
    void onClickIn();
    void OnClickHelp();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdatteTime();
    void ToRefReshAPI();
    void ShowBoss();

    Ref<TeamBossSelectView> viewSelect;
    Ref<TeamBossRoomView> viewRoom;
    int32_t toApiTime = 0;
};
