#pragma once

#include "features/dungeons/screens/copychaptermap.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct CopyMission_Vo;
struct User_copyActivity;

// Panels with information about a stage, without a button for its fight. They can be used in any template.

/// Returns the missions of a stage as text, with a line for each and a star before completed ones.
std::string StarMissions(const std::vector<Ptr<CopyMission_Vo>>& missions, const std::vector<std::string>& status);
std::string StarMissions(const Base_copy& row, const Ptr<User_copy>& record);
/// Returns the name of the picture for a star on the map.
std::string StarPicture(bool isWon);

/// Shows the name and the picture (in `icon`) of the first enemy in a stage's list. If there is none, both are empty. `title` replaces the
/// name for some stages.
void ShowFirstEnemy(std::string_view enemies, Label& name, Widget& icon, Ref<CommonCell>& cell, const std::string& title = "");

/// Information about a stage of the main story. If the data is null, it is the stage of the current fight.
class CopyFightInfo : public UIDataController<CopySelectChapterVO> {
private:
    void OnStart() override;
    void UpdateUI() override;

    Ref<Label> txtCopyName, txtNameEmy, txtMissions, text_Fight_number, text_reward_exp, text_reward_gold;
    Ref<CellItemList> itemView;
    Ref<CommonCell> cellEmy;
};

/// Information about a stage of an activity. If `tells` is true, it shows a story instead of the recommended power.
class ReadyFightInfo : public UIDataController<User_copyActivity> {
public:
    bool tells = false;

private:
    void UpdateUI() override;

    Ref<Label> txt_story, txt_action, txt_lv;
    Ref<CellItemList> cellItemList;
};
