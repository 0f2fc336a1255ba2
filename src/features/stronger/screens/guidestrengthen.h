#pragma once

#include "features/stronger/model/guidenodes.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The screen that shows how strong the player is for the current level, and how to become stronger. On the left are the areas, some of
/// which have parts; on the right is the advice of the chosen one.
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
    Ptr<Base_guide_node> area_, part_; // the chosen area and part; `part_` is null for areas without parts

    std::vector<std::string> img_rank; // the pictures of the grades
    Ref<Label> txt_fight, txt_lv, txt_myFight;
    Ref<Image> img_curRank;
    Ref<List> tableViewSelect, tableViewGoTo, tableViewProgress;
};

/// A row on the left: an area, or a part of the open area.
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

/// A row with advice, and a button that leads to the place where the player can follow it.
class GuideStrengthenGoToCell : public UIDataController<Base_guide_node> {
private:
    void UpdateUI() override;
    void OnClickGoTo();

    Ref<Label> txt_name, txt_info;
    Ref<Image> img_icon;
    Ref<Button> btn_wayTo;
};

/// A row with the player's progress in one aspect.
class GuideStrengthenProgressCell : public UIDataController<Base_guide_node> {
private:
    void UpdateUI() override;
    void OnClickGoTo();

    Ref<Label> txt_name, txt_progress;
    Ref<Image> img_icon, img_progress;
    Ref<Bar> slider;
    std::vector<std::string> spr_progress; // the pictures of the grades
};
