#pragma once

#include "platform/ui/list.h"
#include "ui/common/widgets/clickguard.h"

class MissionAwardCellViewPresenter;
struct User_mission;
struct User_mission_daily;
struct User_mission_drama;

/// One row of the main screen's list. Exactly one of the records is there.
struct MissionMainListData {
    enum class Type : int32_t { Current, Drama, Side, Daily, Achievement };

    Type type = Type::Current;
    Ptr<User_mission> userMission {};
    Ptr<User_mission_daily> userMissionDaily {};
    Ptr<User_mission_drama> userMissionDrama {};

    int32_t status() const;
    int32_t mid() const;
};

class MissionMainListCell : public Cell {
public:
    void Show(const Any& given) override;
    const Ptr<MissionMainListData>& Data() const { return data; }

    std::function<void(const MissionMainListData& row)> onClickMission;
    std::function<void(const std::string& text)> onTip; // how far it is, or an empty text

private:
    void UpDataUI();
    void ShowMission(int32_t title, const char* colour);
    void ShowDaily();
    void ShowStory();
    /// Shows whether a mission has to be taken or done first, or can be handed in.
    bool GetStatus(bool isTaken, bool isDone, int32_t lv);
    void OnClickMission();
    void ClickMission();
    void OnOver();
    void OnOut();

    Ref<Label> txtName, txtInfo, txtTime;
    Ref<Widget> tan, wen, objTipMain;
    Ref<MissionAwardCellViewPresenter> award; // the best of what waits
    Ptr<MissionMainListData> data;
    std::string tip_; // how far it is
    std::string noOpenInfo; // why the mission can't be done yet
};

/// What there is to do, on the main screen: the mission of the story first, then what waits.
class MissionMainListController : public List {
public:
    void UpdateList();
    /// Shows a line beside a row, or takes it away.
    void SetTip(bool isShown, const std::string& text, const Ref<Widget>& row);

private:
    void OnCreate() override;
    void OnChange();
    void Filled(Cell& cell) override;
    void OnClickMission(const MissionMainListData& row);
    void Act(const Ptr<User_mission>& mission);

    ClickGuard guard_ { 1 };
    Ref<Label> tip_;
};
