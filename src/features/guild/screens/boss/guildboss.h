#pragma once

#include "data/guild/guildjump.h"
#include "platform/ui/widgets.h"
#include "ui/framework/lists/datalistcontroller.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class GuildBossHurtRank;
class HeroModel;
class TabController;
struct Base_prize_rank;
struct User_guild_boss;
struct User_pet;

/// A member who has cheered today, and the hero that is shown for this member.
struct InspireData {
    explicit InspireData(const json::object& entry);

    std::string name;
    Ptr<User_pet> userPet;
};

/// One of the places for members who have cheered. Each of them raises the guild's bonus against the boss.
class GuildBossCheer : public Column {
public:
    /// Shows a member, or a free place if `cheer` is null.
    void Show(const InspireData* cheer);

private:
    Ref<HeroModel> heroModel;
    Ref<Label> txtName;
    Ref<Widget> objRole;
};

/// A row in the ranking of damage. The leader and the elders can remind members who haven't fought yet.
class GuildBossHurtCell : public UIDataController<User_guild_boss> {
private:
    void UpdateUI() override;
    void OnClickRemind();

    Ref<Image> rankImg;
    Ref<Widget> rankImg1;
    Ref<Label> txtRankNum, txtName, txtGuild, txtHurtScore;
    Ref<Button> btnRemind;
};

/// The guild's current boss: the members who have cheered, the rankings of damage to it, and the button that starts the fight.
class GuildBossController : public UIViewController<> {
public:
    /// Requests the ranking of the members (tab 0) or of the guilds (tab 1).
    void OnClickSelectTab(int32_t tab);
    void OnClickOpenInspire();
    void OnClickCloseInspire();
    /// Cheers for the guild, which costs pearls and gives all members a bonus against the boss.
    void OnClickInspire();
    /// Opens the list of prizes. The heroes of this screen are hidden meanwhile.
    void OnClickPrize();
    void OnClickExplain();
    void OnClickFight();
    /// Opens the preparation of the fight.
    void OnClickReady();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void Ask();
    void ShowCheers(bool isShown);
    void CheckDay();
    void callBack(const json::object& reply);
    void UpdateInspire(const json::object& reply);
    void MemberRank();
    void GuildRank();
    void ShowRanking(int32_t title, int32_t own, const std::string& name, const std::string& place, const std::string& score);

    Ref<TabController> tabs;
    Ref<Label> txtFightNum, txtTitleName, txtNameRank, txtMyRank, txtMyRankNum, txtMyScore, txtGuildScience, txtInspire;
    Ref<List> guildBossHurtRank;
    Ref<Widget> objHero, objTipe;
    std::vector<Ref<GuildBossCheer>> cheers;
    Ref<Label> txtTipInspire, txtTipInspireNext, txtTipInspireNum, txtTipInspireSpar;
    Ref<Button> btnInspire, btnFight;
    int32_t selectTab = -1, day_ = 0; // day_: the day of the last request, to notice midnight
    std::vector<InspireData> listInspireData;
};

/// The prize for a range of places.
class GuildBossPrizeRankCell : public UIDataController<Base_prize_rank> {
private:
    void UpdateUI() override;

    Ref<Label> txtName;
    Ref<CellItemList> awards;
};

/// The prizes for the places in both rankings. The argument contains the places of the player and of the guild.
class GuildBossPrizeRank : public UIViewController<GuildBossRanks> {
public:
    /// Shows the prizes for the places of members (tab 0) or of guilds (tab 1).
    void OnClickSelectTab(int32_t tab);

private:
    void UpdateUI() override;

    Ref<TabController> tabs;
    Ref<List> list;
    Ref<Label> txtInfo;
    int32_t selectTab = -1;
};
