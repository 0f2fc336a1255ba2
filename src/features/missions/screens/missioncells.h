#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class CellItemList;
class CommonCell;
class Countdown;
class NpcLike;
struct User_mission;
struct User_mission_daily;
struct User_mission_drama;

/// A row with a mission of the story, a side mission, an achievement or a daily mission.
class MissionCellViewPresenter : public Cell {
public:
    void Show(const Any& given) override;

    const Ptr<User_mission>& UserMission() const { return uMission; }
    const Ptr<User_mission_daily>& UserMissionDaily() const { return uMissionDaily; }

    /// Called when the player presses the button: leads to the mission, or claims its award. The list sets this callback.
    std::function<void(const MissionCellViewPresenter& cell)> delegateOnSelected;

private:
    enum class State : uint8_t { Doing, Claimable, Paid, Locked }; // Paid: the award has been claimed

    void UpdateMission();
    void UpdateDaily();
    void ShowState(State state, int32_t progress, int32_t goal);
    void OnClickButton();

    Ref<Button> btn_y, btn_r; // the buttons for claiming the award, and for going to the mission
    Ref<Widget> finish, imgMain, imgAchieve, imgOther, imgDaily;
    Ref<Label> limit, txtType, info, progress;
    Ref<Bar> bar;
    Ref<CellItemList> awardCell;
    Ptr<User_mission> uMission;
    Ptr<User_mission_daily> uMissionDaily;
};

/// The data of a row on the page with side stories. It is the current mission of the main story, or a side story; the other pointer is
/// null.
struct MissionDramaListData {
    Ptr<User_mission> userMission;
    Ptr<User_mission_drama> userMissionDrama;
};

class MissionDramaCell : public Cell {
public:
    void Show(const Any& given) override;

    std::function<void(const MissionDramaListData& row)> delegateOnSelected;

private:
    void UpdateMain();
    void UpdateStory();
    void Redraw();
    void OnClickButton();
    void OnClickCancel();
    void OnCancel();

    Ref<Button> btn_y, btn_r, btnRefuse;
    Ref<Widget> finish, objDrama, ObjRejuse, imgMain, imgOther, words;
    Ref<Label> limit, txtName, info, progress;
    Ref<CellItemList> awardCellU, awardCellD; // if there are two groups of awards to choose from, the second one has a row of its own
    Ref<Widget> objOr;
    Ref<Countdown> timer; // the time until another side story is offered
    Ref<NpcLike> like;
    Ptr<MissionDramaListData> missionDramaListData;
};

/// A small cell with one award and its number in short form, such as "x15K".
class MissionAwardCellViewPresenter : public Column {
public:
    void init(const std::string& award);
    /// Returns a number without fractions, such as "x15K". Large ones are shown in thousands, or in the units of the player's language.
    static std::string Short(int64_t count);

private:
    Ref<CommonCell> cell;
    Ref<Label> num;
};

/// Shows how much an NPC likes the player, as hearts that fill one after the other.
class NpcLike : public Row {
public:
    void SetContent(int32_t npcId);

private:
    std::vector<Ref<Widget>> sliderHeart; // filled hearts, which cover the empty ones
};
