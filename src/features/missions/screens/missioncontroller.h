#pragma once

#include "data/missions/missionopenvo.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class DayMissionCell;
class MissionListController;
class TabController;
struct MissionDramaListData;

/// The list with the current mission of the story and the town's side stories.
class MissionDramaController : public List {
public:
    void SetContent();

private:
    void OnCreate() override;
    void Filled(Cell& cell) override;
    void OnSelectedBagTbCell(const MissionDramaListData& row);

    ClickGuard guard_ { 1 };
};

/// The screen with all missions, in several pages. It is opened with a MissionOpenVO, with the key of a page such as "missionDaily", or
/// without data.
class MissionController : public UIViewController<> {
public:
    /// Shows the page with this key: "mission", "missionDaily", "missionAchieve", "missionDrama" or "MissionGetBack".
    void onChange(const std::string& paging);

private:
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnAfterHide() override;
    /// Returns the key of the page to show first: one on which the player can do something now.
    static std::string hasMission();
    void OnTab(int32_t index);
    /// No template of this version binds this handler. It requests a purchase without naming the goods, which the local server refuses.
    void initGetBack();

    Ref<TabController> tabCont;
    Ref<MissionListController> mlc;
    Ref<MissionDramaController> missionDramaController;
    Ref<DayMissionCell> dayMissionObj;
    Ref<Widget> ContMis, ContOther;
    std::string type_curr = "mission";
    int32_t mid_ = 0; // the id of the mission to which the page scrolls
};

/// A button for other screens that opens the daily missions, and shows whether the player can claim an award:
///
///     <Button look="plain" click="onClickBtn"><MissionDayBtn/>...</Button>
class MissionDayBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { updataUI(); }
    void OnEnable() override { updataUI(); }
    void updataUI();
    void onClickBtn();

    Ref<Widget> imgTan, imgWen; // shown if an award can be claimed, and otherwise
};
