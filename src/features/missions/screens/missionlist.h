#pragma once

#include "platform/ui/list.h"
#include "ui/common/widgets/clickguard.h"

class MissionCellViewPresenter;
struct User_mission;
struct User_mission_daily;

enum class MissionPaging : int32_t { Story, Achievements, Daily };

/// The missions of one page. Those with an award to claim come first: `<MissionListController id="mlc" cell="MissionCell"/>`
class MissionListController : public List {
public:
    /// Shows the missions of this page, and scrolls to the one with the id `mid`.
    void Open(MissionPaging paging, int32_t mid = 0);
    /// Updates the list. If it contains other missions than before, scrolls to the first one with an award to claim.
    void reset();

    MissionPaging curPaging = MissionPaging::Story;

    /// Sorts missions: finished ones come first, and those for which the player's level is too low come last.
    static void sortMissionFunc(std::vector<Ptr<User_mission>>& missions);
    /// Sorts daily missions: those with an award to claim come first, finished ones last.
    static void sortMissionDailyFunc(std::vector<Ptr<User_mission_daily>>& missions);

private:
    void OnCreate() override;
    void OnChange();
    void FillRows();
    void Filled(Cell& cell) override;
    void OnSelectedBagTbCell(const MissionCellViewPresenter& cell);
    static std::vector<Ptr<User_mission>> GetMissions(int32_t type);
    static std::vector<Ptr<User_mission_daily>> GetMissionDaily();

    ClickGuard guard_ { 1 };
};
