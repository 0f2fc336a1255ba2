#pragma once

#include "features/missions/model/missionopenvo.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class DayMissionCell;
class MissionListController;
class TabController;
struct MissionDramaListData;

/// The story's mission and the small stories of the town.
class MissionDramaController : public List {
public:
    void SetContent();

private:
    void OnCreate() override;
    void Filled(Cell& cell) override;
    void OnSelectedBagTbCell(const MissionDramaListData& row);

    ClickGuard guard_ { 1 };
};

/// All missions, page by page. It opens with a MissionOpenVO, with the key of a page such as "missionDaily", or with nothing.
class MissionController : public UIViewController<> {
public:
    /// Switches to the page of that key: "mission", "missionDaily", "missionAchieve", "missionDrama" or "MissionGetBack".
    void onChange(const std::string& paging);

private:
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnAfterHide() override;
    /// Returns the page to begin with: where something can be done now.
    static std::string hasMission();
    void OnTab(int32_t index);
    /// Asks for the offers of an activity. A template may bind it.
    void initGetBack();

    Ref<TabController> tabCont;
    Ref<MissionListController> mlc;
    Ref<MissionDramaController> missionDramaController;
    Ref<DayMissionCell> dayMissionObj;
    Ref<Widget> ContMis, ContOther;
    std::string type_curr = "mission";
    int32_t mid_ = 0; // to bring into view
};

/// A button for other screens, which shows whether the award of a daily mission waits: `<Button look="plain" click="onClickBtn">
/// <MissionDayBtn/>...</Button>`
class MissionDayBtn : public Component {
private:
    void OnCreate() override;
    void OnStart() override { updataUI(); }
    void OnEnable() override { updataUI(); }
    void updataUI();
    void onClickBtn();

    Ref<Widget> imgTan, imgWen; // something waits, or nothing
};
