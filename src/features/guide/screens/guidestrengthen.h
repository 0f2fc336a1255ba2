#pragma once

#include "features/guide/model/guidenodes.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Tells the player how strong they are for their level, and where to get stronger: areas on the left, some with parts,
/// and on the right the advice of the chosen one.
class GuideStrengthenController : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void OnDestroy() override;
    void ShowPower();
    void ShowAreas();
    void ShowAdvice();
    void OnPickNode(int32_t row);

    GuideNodes nodes_ { {} };
    Ptr<Base_guide_node> area_, part_; // the chosen ones; areas without parts have none

    std::vector<std::string> img_rank; // pictures by grade
    Ref<Label> txt_fight, txt_lv, txt_myFight;
    Ref<Image> img_curRank;
    Ref<List> tableViewSelect, tableViewGoTo, tableViewProgress;
};

/// A line on the left: an area, or below the open one a part of it.
struct GuideLine {
    Ptr<Base_guide_node> node;
    bool isChosen = false, hasParts = false;
};

class GuideStrengthenOpenCell : public UIDataController<GuideLine> {
private:
    void UpdateUI() override;

    Ref<Widget> indent, background;
    Ref<Label> txt_info;
    Ref<Image> arrow;
};

/// Advice with a way to go.
class GuideStrengthenGoToCell : public UIDataController<Base_guide_node> {
private:
    void UpdateUI() override;
    void OnClickGoTo();

    Ref<Label> txt_name, txt_info;
    Ref<Image> img_icon;
    Ref<Button> btn_wayTo;
};

/// How far the player has come in one aspect.
class GuideStrengthenProgressCell : public UIDataController<Base_guide_node> {
private:
    void UpdateUI() override;
    void OnClickGoTo();

    Ref<Label> txt_name, txt_progress;
    Ref<Image> img_icon, img_progress;
    Ref<Bar> slider;
    std::vector<std::string> spr_progress; // pictures by grade
};
