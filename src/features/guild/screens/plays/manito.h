#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
class Manito_controller;
class RankMark;
struct User_guild_manito;

/// A place for a member who can be worshipped.
class ManitoRole_controller : public Column {
public:
    /// Shows a member, or an empty place if `record` is null.
    void setData(Ptr<User_guild_manito> record, int32_t position);
    /// Shows how the player has worshipped this member: 1 with pearls, 2 with gold. Any other value hides the mark.
    void setStatus(int32_t mark);
    void setChosen(bool isChosen) { fx_select->Shown(isChosen); }
    /// Lets the figure celebrate after a worship.
    void rolePlay();
    /// Shows the effects of a worship for three seconds. A lucky one has stars.
    void effectsShow(bool isLucky);
    /// Shows or hides the figure together with the mark beside it.
    void visbleRole(bool isShown);

    /// Called with the place when the player presses the figure.
    Signal<int32_t> OnClickRole;

private:
    void OnClickInfo();
    void EndEffects();

    Ptr<User_guild_manito> uData;
    int32_t rank = 0;
    Ref<RankMark> img_rank;
    Ref<Label> txt_name, txt_fight;
    Ref<Widget> txt_none, effects, stars, fx_select;
    Ref<Image> statusShow;
    Ref<HeroModel> role;
};

/// The details of the chosen member, with the prices for worshipping.
class ManitoInfo_controller : public Column {
public:
    void setData(Ptr<User_guild_manito> record, int32_t position);
    /// Shows the chosen member with the prices of a worship, or hides the details if no member is chosen.
    void Refresh();
    void OnClickSpar() { Worship(1); }
    void OnClickGold() { Worship(2); }
    /// Asks the shown member to become a friend.
    void OnClickAdd();
    /// Opens the window for sending flowers.
    void OnClickGive();
    void OnClickUserInfo();
    void OnClickClose();

    /// Called after the player has worshipped a member, with that member's place and the server's reply.
    Signal<int32_t, json::object> worshipped;
    /// Called with false when the figures must be hidden for a window, and with true when they can be shown again.
    Signal<bool> figures;

private:
    void ShowGains(const std::vector<Ref<Label>>& counts, const std::vector<Ref<Image>>& icons, std::string_view awards);
    void Worship(int32_t type);

    Ptr<User_guild_manito> uData;
    int32_t rank = 0;
    Ref<RankMark> img_num;
    Ref<Label> txt_name, txt_fight, txt_costSpar, txt_costGold;
    std::vector<Ref<Label>> Txt_sparAward, Txt_goldAward;
    std::vector<Ref<Image>> Img_sparAward, Img_goldAward;
    std::vector<Ref<Button>> buttonManito;
    ClickGuard guard_;
};

/// The worship: each day, members worship the strongest members of their guild and get an award for it.
class Manito_controller : public UIViewController<> {
public:
    /// Explains that a higher VIP level allows more worships, and offers to open the VIP screen.
    void OnClickAdd();
    /// Opens a menu for the player who was the first to worship today.
    void OnClickName();
    /// Opens the window that explains the awards.
    void OnClickShow();
    void OnClickHelp();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    void Ask();
    void updateUI();
    void ShowPlaces();
    void Select(int32_t position);
    void OnWorshipped(int32_t position, const json::object& reply);
    void OpenLucky();
    void manitoShowtime();
    void ShowModels(bool isShown);
    void HideWhile(const std::string& view);

    std::vector<Ref<ManitoRole_controller>> role;
    Ref<ManitoInfo_controller> info;
    Ref<Label> txt_time, txt_times, txt_show;
    std::vector<Ref<Label>> txt_GetGain;
    Ref<Button> btnName;
    Ptr<User_guild_manito> first_manito;
    int32_t curIndex = 0;
    int32_t countedTo_ = 0; // server time at which the members to worship change, while a countdown to it is shown; otherwise 0
    bool wasShown_ = false; // whether the list has been shown
};

/// A window that explains the awards for worshipping and for being worshipped.
class ManitoIns_controller : public UIViewController<> {
private:
    void OnBeforeShow() override;

    std::vector<Ref<Label>> sparAward, goldAward, topGold, topSpar;
    std::vector<Ref<RankMark>> places;
};

/// A window that opens for the first player who worships on a day.
class ManitoLucky_controller : public UIViewController<> {
private:
    void OnAfterShow() override;
};
