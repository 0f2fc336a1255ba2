#pragma once

#include "features/guild/model/guildjump.h"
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

/// A member who has cheered the guild on today, with the hero that stands for them.
struct InspireData {
    explicit InspireData(const json::object& entry);

    std::string name;
    Ptr<User_pet> userPet;
};

/// The place of one who cheers.
class GuildBossCheer : public Column {
public:
    /// Null for a place that is still free.
    void Show(const InspireData* cheer);

private:
    Ref<HeroModel> heroModel;
    Ref<Label> txtName;
    Ref<Widget> objRole;
};

/// A row of the damage ranking. Officers can remind members who haven't fought.
class GuildBossHurtCell : public UIDataController<User_guild_boss> {
private:
    void UpdateUI() override;
    void OnClickRemind();

    Ref<Image> rankImg;
    Ref<Widget> rankImg1;
    Ref<Label> txtRankNum, txtName, txtGuild, txtHurtScore;
    Ref<Button> btnRemind;
};

/// The guild's boss of the present: who has cheered, who has hurt it most, and the way into the fight.
class GuildBossController : public UIViewController<> {
public:
    void OnClickSelectTab(int32_t tab);
    void OnClickOpenInspire();
    void OnClickCloseInspire();
    void OnClickInspire();
    void OnClickPrize();
    void OnClickExplain();
    void OnClickFight();
    void OnClickReady();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void Ask();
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
    int32_t selectTab = -1, day_ = 0; // the day is that of its last question
    std::vector<InspireData> listInspireData;
};

/// What one band of places earns.
class GuildBossPrizeRankCell : public UIDataController<Base_prize_rank> {
private:
    void UpdateUI() override;

    Ref<Label> txtName;
    Ref<CellItemList> awards;
};

/// The prizes of both rankings. It opens with what is known of the own places.
class GuildBossPrizeRank : public UIViewController<GuildBossRanks> {
public:
    void OnClickSelectTab(int32_t tab);

private:
    void UpdateUI() override;

    Ref<TabController> tabs;
    Ref<List> list;
    Ref<Label> txtInfo;
    int32_t selectTab = -1;
};
