#pragma once

#include "data/guild/guildjump.h"
#include "ui/framework/lists/datalistcontroller.h"

class CostRow;
class TabController;
struct Base_guild_science;

/// Plays the effect for something learned on a picture. It replaces an earlier one, since several glows on top of each other would be a
/// white spot.
void ShowLearned(Widget& picture);

/// The guild's progress in one field of research ("science").
struct GuildScienceCellVo {
    int32_t sid = 0, progress = 0, lv = 0;
};

/// The list of the guild's fields of research ("sciences"). Members donate to raise their levels.
class GuildScienceListController : public TableViewList<GuildScienceCellVo> {
public:
    /// Donates to one of the guild's fields of research, if the guild's level allows the next step and the player can pay.
    void OnClickBtnContribute(int32_t sid);

private:
    void OnStart() override;
    void OnDataInit();
    void BaseInitData();
    void SetUserData();
    void AskAgain();
    void Celebrate(int32_t sid);
};

/// A field of research with its effect, the progress to its next level, and a button to donate.
class GuildScienceCell : public UIDataController<GuildScienceCellVo> {
public:
    void UpdateUI() override;
    /// Plays the effect for a donation.
    void Flash();

private:
    void ShowNext(const Base_guild_science& row);
    std::string ValueAt(const Base_guild_science& row, int32_t lv) const;
    void OnClickBtnAddContribute();

    Ref<Image> imgPicture;
    Ref<Widget> imgFrame, contProgress, contCost, objFull, effects;
    Ref<Label> txtName, txtLv, txtInfo, txtNext, txtCondition;
    Ref<Bar> slider;
    Ref<CostRow> cost;
    Ref<Button> btnDonate;
};

/// The screen of the guild's fields of research, with a second page for the player's personal researches.
class GuildScienceLibraryController : public UIViewController<> {
public:
    static Ref<GuildScienceLibraryController> Instance();
    /// Updates the numbers of guild coins and of strength that the player has.
    void UpdateCost();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnBeforeHide() override;
    void SwitchPage(int32_t page);
    void OnClickBtnOpenLog();

    Ref<TabController> tabs;
    Ref<Label> txtConsCoin, txtStrength;
    Ref<Widget> contConsCoin, contStrength;
};
