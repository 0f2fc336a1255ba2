#pragma once

#include "features/guild/screens/columnsort.h"
#include "ui/framework/lists/datalistcontroller.h"

class Guild_ApplyInfo;
class Guild_Create;
class Guild_IconCell;
struct Base_guild;
struct User_guild;
struct User_guild_member;

/// One row of the list of guilds.
struct Guild_ListCellVO {
    Ptr<User_guild> data;
    bool isSelect = false;
};

/// The list of all guilds, for players without a guild. They can search for a guild, apply to it, or found one.
class Guild_List : public DataListController<Guild_ListCellVO> {
public:
    /// Returns the open list, or null.
    static Ref<Guild_List> instance();

    /// Updates the list after the player's applications have changed.
    void ReloadAll();
    /// Redraws the guild that was found by a search, if it is shown.
    void reloadSearchData();
    /// Requests the list again after the server has refused an application, since guilds may have been filled, dissolved or changed by
    /// others.
    void AskAgain();
    /// Closes the list, such as when the player has joined a guild.
    void OnClickClose();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;
    void Build();
    void AskForMore();
    void SortById();
    void Select(const Ptr<Guild_ListCellVO>& row);
    void OnPick(int32_t index);
    void ShowFound(const json::object& guild);
    void ShowSearch(bool isShown);
    void UpdateColdTime();

    void OnClickCreate();
    void OnClickAllApply();
    void OnClickSearch();
    void onClickSearchClear();
    void onChangeText();
    void OnClickBtnIdSort();
    void OnClickSort(int32_t column);

    Ref<Input> txtID;
    Ref<Label> txt_ColdTime;
    Ref<Widget> timeObj, contList, contSearch, btnSearchClear;
    Ref<Guild_ApplyInfo> guildInfo;
    Ref<TableView> viewSearch;
    Ref<Guild_Create> _Guild_Create;
    std::vector<Ref<Image>> addsubimg;

    ColumnSort sort_;
    Ptr<User_guild_member> userm;
    Ptr<Guild_ListCellVO> currSelect, currSelectOld;
    static constexpr int32_t firstPage = 48;
    int32_t nextIndex = firstPage; // when this row becomes visible, more guilds are requested
    // clicktime: server time of the last search; sortindex: 0 or 1 if the list is sorted by the guilds' numbers, upwards or downwards, else
    // -1
    int32_t clicktime = 0, sortindex = -1;
};

/// One guild of the list.
class Guild_ListCell : public UIDataController<Guild_ListCellVO> {
public:
    void UpdateUI() override;

private:
    void OnClickApply();

    Ref<Label> txt_id, txt_name, txt_num, txt_info, txt_ephor, txt_lv;
    Ref<Button> btn_Apply;
    Ref<Guild_IconCell> icoCell;
    Ref<Widget> isApplyObj;
    Ptr<User_guild> vo;
    Ptr<Base_guild> baseGuild;
};

/// Details of the chosen guild, with a button to apply.
class Guild_ApplyInfo : public Column {
public:
    void setData(Ptr<User_guild> guild);

private:
    void updataUI();
    void OnClickApply();

    Ref<Label> txtName, txtLv, txtID, txtInfo;
    Ref<Bar> slide;
    Ref<Button> btnApply;
    Ref<Guild_IconCell> img_icon;
    Ptr<User_guild> data;
    Ptr<Base_guild> baseData;
};
