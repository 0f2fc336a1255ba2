#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"

class MissionAwardCellViewPresenter;
struct User_mission;
struct User_mission_daily;
struct User_mission_drama;

/// The data of a row in the main screen's list of missions. Exactly one of the pointers isn't null.
struct MissionMainListData {
    enum class Type : int32_t { Current, Drama, Side, Daily, Achievement };

    Type type = Type::Current;
    Ptr<User_mission> userMission {};
    Ptr<User_mission_daily> userMissionDaily {};
    Ptr<User_mission_drama> userMissionDrama {};

    /// Returns 1 if the award can be collected.
    int32_t status() const;
    int32_t mid() const;
};

class MissionMainListCell : public Cell {
public:
    void Show(const Any& given) override;
    const Ptr<MissionMainListData>& Data() const { return data; }

    std::function<void(const MissionMainListData& row)> onClickMission;
    std::function<void(const std::string& text)> onTip; // called with the mission's progress as text, or with an empty text to hide it

private:
    void UpDataUI();
    void ShowMission(int32_t title, const char* colour);
    void ShowDaily();
    void ShowStory();
    /// Shows whether the mission can be handed in, or has to be accepted or done first. Returns true if it can be handed in. The mark of a
    /// mission that hasn't been accepted is grey while the player's level is below `lv`.
    bool GetStatus(bool isTaken, bool isDone, int32_t lv);
    void OnClickMission();
    void ClickMission();
    void OnOver();
    void OnOut();

    Ref<Label> txtName, txtInfo, txtTime;
    Ref<Widget> tan, wen, objTipMain; // `tan` and `wen`: the marks of an unfinished and a finished mission
    Ref<MissionAwardCellViewPresenter> award; // the most valuable award that the player can claim
    Ptr<MissionMainListData> data;
    std::string tip_; // the mission's progress as text
    std::string noOpenInfo; // the reason why the mission can't be done yet
};

/// The main screen's list of things to do. The current mission of the story comes first, then missions with an award to claim. The town
/// lies behind it, so its scroll bar shows only while the player scrolls.
class MissionMainListController : public List {
public:
    void UpdateList();
    /// Shows or hides a line of text next to a row.
    void SetTip(bool isShown, const std::string& text, const Ref<Widget>& row);

private:
    void OnCreate() override;
    bool TakesDrag(glm::vec2 way) const override;
    void PaintOver(theme::Painter& painter) override;
    void OnChange();
    void Filled(Cell& cell) override;
    void OnClickMission(const MissionMainListData& row);
    void Act(const Ptr<User_mission>& mission);

    ClickGuard guard_ { 1 };
    Ref<Label> tip_;
    float offset_ = 0, longest_ = 0; // as they were last drawn
    double movedAt_ = -1e9; // the time when the list has last moved
};
