#pragma once

#include "features/rooms/model/teamboss.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class TeamBossRoomView;

/// One difficulty of the boss on show.
class TeamBossSelectCell : public UIDataController<TeamBossSelectCellVO> {
public:
    bool inRoomList = false; // it only says which rooms these are

private:
    void UpdateUI() override;

    Ref<Image> rawImgLoadBG;
    Ref<Label> txtTitle, txtOpen, txtFigth, txtNum;
    Ref<Widget> selectObj, lockObj;
    Ref<CellItemList> itemList;
};

/// The choice of a difficulty, and the fights that are left.
class TeamBossSelectView : public Component {
public:
    void updataUI();
    void updateSelect(const Ptr<TeamBossSelectCellVO>& choice);
    void OnPick(int32_t row);
    void OnClickBuy();
    void onClickCareer();
    const Ptr<TeamBossSelectCellVO>& CurrObjVO() const { return currObj; }
    /// The difficulty of that type, or null.
    Ptr<TeamBossSelectCellVO> OfType(int32_t type) const;
    /// Whether the player may go on to the rooms; says why not.
    bool MayEnter();

private:
    void OnCreate() override;
    void OnStart() override { updataUI(); }
    void updateOther();

    Ref<List> list;
    Ref<Label> txtNum, txtInfo;
    Ref<Button> btnBuy;
    std::vector<Ref<Image>> careerImg; // careers that the boss fears
    std::vector<Ptr<TeamBossSelectCellVO>> dataList;
    Ptr<TeamBossSelectCellVO> currObj;
};

/// The team boss: first a difficulty, then the rooms in which teams gather.
class TeamBossV2 : public UIViewController<> {
public:
    void EnterRoom(Ptr<TeamBossSelectCellVO> vo);
    void OutRoom();
    void AutoJoinRoom(const std::string& tagerRoomName, int32_t type);
    void onClickIn();
    void OnClickHelp();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdatteTime();
    void ToRefReshAPI();

    Ref<TeamBossSelectView> viewSelect;
    Ref<TeamBossRoomView> viewRoom;
    int32_t toApiTime = 0;
};
