#pragma once

#include "data/base/port.h"
#include "platform/data.h"
#include "platform/orderedmap.h"

struct Base_copyactivity_campaign;
struct Base_copyactivity_outcast;
struct Base_getway;
struct Base_point_shop;

/// The kinds of places where the player can get things.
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

/// One place where the player can get a certain thing.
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
    int32_t copyID; // the id of a stage
    int32_t copyType = 1; // of a stage: main, elite or hard
    bool isOpen = false; // whether the player can enter the stage
    Ptr<Base_getway> baseData;
    std::string name; // if empty, the name of the row in baseData is used
    Ptr<Base_copyactivity_outcast> basSword;
    Ptr<Base_copyactivity_campaign> basCampaign;
    int32_t vipLv = 0;

    // Only for rows of the window: a group of stages, or the VIP levels that give the thing.
    std::vector<Ptr<GetWayToVo>> copyList;
    bool isOpenList = true;
    std::vector<int32_t> vipLvs;
};

/// Stores where each thing can be got, by its award key ("i_1001"). The places come from the server's shops and from tables, and are loaded
/// with a reply of the server.
class GetWayPortV2 : public Port {
public:
    /// Places by their kind, in the order in which the kinds were added. The list of a kind may be empty: then only the kind is known.
    using Ways = OrderedMap<GoToType, std::vector<Ptr<GetWayToVo>>>;

    void Load(const json::object& reply);
    void LoadPointShop(const json::value& list);
    /// Adds a place for each of these awards, except those that have no list of places.
    void LoadData(const std::string& awards, GoToType kind, Ptr<GetWayToVo> place = {});
    /// Adds a place where a thing can be got. If `place` is null, only its kind is noted.
    void SetVo(const std::string& key, GoToType kind, Ptr<GetWayToVo> place = {});

    /// Returns the places where a thing, or an award such as "i_1001:5", can be got, or null when there are none.
    const Ways* GetData(const std::string& key);
    bool IsHaveWay(const std::string& key) { return GetData(key); }
    /// Whether a thing's tip may show a button that leads to its places. That depends on the screens that are open now.
    bool ShowGetWayBtn(const std::string& award);
    /// Whether the thing can be got in a stage that the player can enter or, for the second function, has won with three stars.
    bool GetDataOpenCopy(const std::string& key) const { return HasCopy(key, 0); }
    bool GetOpenCopy3Star(const std::string& key) const { return HasCopy(key, 3); }

    /// Returns the table row of the place with this screen whose data contains the text `data`, or null.
    static Ptr<Base_getway> GetBaseWay(std::string_view viewname, std::string_view data = "");
    /// Removes awards that are only for other careers, such as "e_100:1-2".
    static std::string filterEquip(const std::string& awards);
    /// Returns the offer of the point shop with exactly this award, or null.
    Ptr<Base_point_shop> GetPointShop(const std::string& award) const;
    std::vector<Ptr<Base_point_shop>> GetPointShopShow() const;

    // These functions add more places. Nothing calls them at present.
    void LoadCardData();
    void LoadVipData();
    void LoadGuildFightData();
    void LoadSignData(const json::array& list);

    /// Opens the screen of a place. If that isn't possible, a notice says why.
    void ToSys(const Ptr<GetWayToVo>& place);
    /// Closes the tips from which the player has gone to a place.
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
