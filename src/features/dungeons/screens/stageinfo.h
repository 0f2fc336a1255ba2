#pragma once

#include "features/dungeons/screens/copychaptermap.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct CopyMission_Vo;
struct User_copyActivity;

// Panels that tell of a stage without offering its fight. Any template can carry them.

/// The missions of a stage, a line each, with a star before those that are done.
std::string StarMissions(const std::vector<Ptr<CopyMission_Vo>>& missions, const std::vector<std::string>& status);
std::string StarMissions(const Base_copy& row, const Ptr<User_copy>& record);
/// The picture of a star on a map.
std::string StarPicture(bool isWon);

/// Shows the first of a stage's enemies, by its name and its picture in `icon`. Both are empty when there is none. Some stages have a
/// title of their own for it.
void ShowFirstEnemy(std::string_view enemies, Label& name, Widget& icon, Ref<CommonCell>& cell, const std::string& title = "");

/// A stage of the main story. Without data it is the one that is being fought.
class CopyFightInfo : public UIDataController<CopySelectChapterVO> {
private:
    void OnStart() override;
    void UpdateUI() override;

    Ref<Label> txtCopyName, txtNameEmy, txtMissions, text_Fight_number, text_reward_exp, text_reward_gold;
    Ref<CellItemList> itemView;
    Ref<CommonCell> cellEmy;
};

/// A stage of an activity. `story` is for templates that tell a tale instead of the recommended power.
class ReadyFightInfo : public UIDataController<User_copyActivity> {
public:
    bool tells = false;

private:
    void UpdateUI() override;

    Ref<Label> txt_story, txt_action, txt_lv;
    Ref<CellItemList> cellItemList;
};
