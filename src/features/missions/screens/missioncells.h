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

/// One mission of the story, a side mission, an achievement or a daily mission.
class MissionCellViewPresenter : public Cell {
public:
    void Show(const Any& given) override;

    const Ptr<User_mission>& UserMission() const { return uMission; }
    const Ptr<User_mission_daily>& UserMissionDaily() const { return uMissionDaily; }

    /// Goes to the mission, or collects its award. The list sets it.
    std::function<void(const MissionCellViewPresenter& cell)> delegateOnSelected;

private:
    enum class State : uint8_t { Doing, Claimable, Paid, Locked };

    void UpdateMission();
    void UpdateDaily();
    void ShowState(State state, int32_t progress, int32_t goal);
    void OnClickButton();

    Ref<Button> btn_y, btn_r; // collect, and go there
    Ref<Widget> finish, imgMain, imgAchieve, imgOther, imgDaily;
    Ref<Label> limit, txtType, info, progress;
    Ref<Bar> bar;
    Ref<CellItemList> awardCell;
    Ptr<User_mission> uMission;
    Ptr<User_mission_daily> uMissionDaily;
};

/// A row of the page with the town's stories: the mission of the main story, or one of the others.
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
    Ref<CellItemList> awardCellU, awardCellD; // with two awards to choose from, the second has its own row
    Ref<Widget> objOr;
    Ref<Countdown> timer; // until another story is offered
    Ref<NpcLike> like;
    Ptr<MissionDramaListData> missionDramaListData;
};

/// One award, small, with a short number: "x15K".
class MissionAwardCellViewPresenter : public Column {
public:
    void init(const std::string& award);
    /// Writes a number without fractions, the large ones in thousands or as the player's language counts.
    static std::string Short(int64_t count);

private:
    Ref<CommonCell> cell;
    Ref<Label> num;
};

/// How much somebody in town likes the player, in hearts that fill one after the other.
class NpcLike : public Row {
public:
    void SetContent(int32_t npcId);

private:
    std::vector<Ref<Widget>> sliderHeart; // filled hearts over empty ones
};
