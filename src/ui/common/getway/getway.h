#pragma once

#include "data/ports/port.h"
#include "platform/data.h"
#include "platform/orderedmap.h"

struct Base_copyactivity_campaign;
struct Base_copyactivity_outcast;
struct Base_getway;
struct Base_point_shop;

/// Where the player can get things, and how to get there.
namespace GetWayToName {

enum class GoToType : int32_t {
    Shop = 1,
    Vip,
    Copy,
    ActivityCopy,
    LadderShop,
    Sign7,
    CardHero,
    CardEquip,
    Maid,
    LadderCompetition,
    TeamBoss,
    HeroContents,
    GuildEnemyList,
    Gulf,
    Monster,
    MonsterChange,
    CardPokedex,
    GuildShop,
    GuildFight,
    WorldBoss,
    Ladder,
    CopySword,
    CopyCampaign,
    Famous,
    RankingShop,
    RewardOrder,
    Mission,
    Tower
};

/// One place where a thing can be got.
class GetWayToVo {
public:
    explicit GetWayToVo(GoToType kind, int32_t copyID = -1)
        : gotoType(kind)
        , copyID(copyID)
    {
    }

    std::string Name() const;
    std::string viewName() const;
    bool IsStage() const { return gotoType == GoToType::Copy || gotoType == GoToType::CopySword || gotoType == GoToType::CopyCampaign; }

    GoToType gotoType;
    int32_t copyID; // of a stage
    int32_t copyType = 1; // main, elite or hard
    bool isOpen = false; // the player has this stage
    Ptr<Base_getway> baseData;
    std::string name; // empty: that of the row
    Ptr<Base_copyactivity_outcast> basSword;
    Ptr<Base_copyactivity_campaign> basCampaign;
    int32_t vipLv = 0;

    // For the window: a group of stages, or the VIP levels that give it.
    std::vector<Ptr<GetWayToVo>> copyList;
    bool isOpenList = true;
    std::vector<int32_t> vipLvs;
};

/// Knows the places of every thing, by its award key ("i_1001"). The server's shops and the tables fill it when a reply
/// says so.
class GetWayPortV2 : public Port {
public:
    /// By kind, in the order in which the kinds came. A kind may have no place of its own: then it is known to exist.
    using Ways = OrderedMap<GoToType, std::vector<Ptr<GetWayToVo>>>;

    void Load(const json::object& reply);
    void LoadPointShop(const json::value& list);
    void LoadData(const std::string& awards, GoToType kind, Ptr<GetWayToVo> place = {});
    void SetVo(const std::string& key, GoToType kind, Ptr<GetWayToVo> place = {});

    /// Returns where a thing, or an award such as "i_1001:5", can be had. Null when nowhere.
    const Ways* GetData(const std::string& key);
    bool IsHaveWay(const std::string& key) { return GetData(key); }
    /// Whether a tip may offer to lead there: not from everywhere.
    bool ShowGetWayBtn(const std::string& award);
    /// Whether it comes from a stage that the player can enter, or has passed with three stars.
    bool GetDataOpenCopy(const std::string& key) const { return HasCopy(key, 0); }
    bool GetOpenCopy3Star(const std::string& key) const { return HasCopy(key, 3); }

    static Ptr<Base_getway> GetBaseWay(std::string_view viewname, std::string_view data = "");
    /// Removes what is for other careers, such as "e_100:1-2".
    static std::string filterEquip(const std::string& awards);
    Ptr<Base_point_shop> GetPointShop(const std::string& award) const;
    std::vector<Ptr<Base_point_shop>> GetPointShopShow() const;

    // More places, for whoever wants them besides.
    void LoadCardData();
    void LoadVipData();
    void LoadGuildFightData();
    void LoadSignData(const json::array& list);

    /// Goes there. What is in the way, or closed, is said to the player.
    void ToSys(const Ptr<GetWayToVo>& place);
    /// Closes the tips that led there.
    static void CloseTip();

private:
    void LoadShop(const json::object& reply, std::string_view key, GoToType kind, std::string_view tab);
    void LoadStages();
    void LoadChallenges();
    void LoadRewards();
    bool HasCopy(const std::string& key, int32_t stars) const;

    OrderedMap<std::string, Ways> data_;
    std::vector<Ptr<Base_point_shop>> pointShopArray_;
};

}
