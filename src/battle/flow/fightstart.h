#pragma once

#include "platform/any.h"
#include "platform/data.h"
#include "platform/orderedmap.h"

#include <vector>

struct Base_teamboss;
struct CopyMission_Vo;
struct User_pet;
class LoadProgressUI;

/// The modes of battle.
enum class FightStartTypeEnum : int32_t {
    None,
    PVE,
    PVP,
    Common,
    Arena,
    BossWorld,
    BossWorldHelp,
    BossGuild,
    Wulin,
    Reward,
    Tower,
    Ladder,
    Rank,
    TeamBoss,
    Guild,
    Campaign,
    Famous,
    Gaiden,
    Maid,
    Bay,
    Mine
};

/// Which panel shows the result.
enum class FightResultWinType : int32_t {
    Common,
    Arena,
    BossWorld,
    BossWorldHelp,
    BossGuild,
    WuLin,
    Reward,
    Tower,
    Ladder,
    Rank,
    TeamBoss,
    Guild,
    Gaiden,
    Famous,
    Campaign
};

/// With what a battle starts: who fights, where and how it is won. Each mode has a class of its own, whose constructor
/// knows the mode's rules and heroes; whoever starts the battle adds what its stage says.
struct FightStartTypeVo {
    using Heroes = std::vector<Ptr<User_pet>>;

    FightStartTypeVo();
    virtual ~FightStartTypeVo() = default;
    virtual FightStartTypeEnum Type() const { return FightStartTypeEnum::None; }

    /// "1" for each star mission that was passed before.
    void SetLastPassMission(const std::vector<std::string>& passed);
    /// Called when the battle knows how many enemies of each type it holds.
    virtual void InitGold(const OrderedMap<int32_t, int32_t>& /*enemiesByType*/) { }
    /// What its loading screen tells of it.
    virtual void ShowOn(LoadProgressUI& /*screen*/) const { }

    /// The template of the battle's manager. Its pack is "battle/" with this name in lower case.
    std::string manager = "InGameManager";
    /// Where the player goes afterwards. Without it that is the town.
    void (*leave)() = nullptr;
    int32_t ft = 0; // the server's number for this battle; the result goes back with it
    int32_t isPass = 0, oldLv = 0;
    std::string name, describeInfo, conditionInfo;

    // Its screens.
    // A mode with another `ui_Battle` adds that template to the usual one.
    std::string loadScreen; // instead of the usual one
    std::string ui_Battle = "InGameUI", ui_Pause = "GameSetting", pauseTitle;
    std::string warnTip, newEnemysTip, killTip;
    FightResultWinType winResultVo = FightResultWinType::Common;

    // Where, and against whom.
    std::string scene, battleData, battleDataSetting, jsonData, frontData, bossBuffs, battleBgm;
    bool isFrenzy = false; // stronger enemies, and twice the gold
    int32_t battleLv = 0, copyType = 0;

    // How it is won, and what for.
    int32_t time = 0; // seconds; 0 is no limit
    bool onlyWin = false; // every end is a victory but the death of what had to be protected
    bool checkMission = false; // only with all star missions
    bool halfAward = false; // some awards are counted while it goes on
    bool showMission = false;
    std::vector<Ptr<CopyMission_Vo>> listStarMission;
    std::vector<bool> lastPassMission;
    int32_t dropMode = 0, gold = 0;
    std::map<int32_t, int32_t> goldTypeDic; // for one enemy, by its type

    // Who fights.
    Heroes pets, lieutenants;
    int32_t myFight = 0, enemyFight = 0;
    bool outFight = false; // the stronger side may grow stronger still
    bool autoAi = false; // heroes may be left to themselves
};

/// Against enemies of the game: by default with the current line-up.
struct FightStartPve : FightStartTypeVo {
    FightStartPve();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::PVE; }

    int32_t fightId = 0; // a stage may have several fights in a row
    Any data; // the player's record of the stage

protected:
    FightStartPve(Heroes pets, Heroes lieutenants);
};

/// A stage of the main or of an activity dungeon.
struct FightStartCommon : FightStartPve {
    FightStartCommon();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Common; }

    bool isAct = false;
    int32_t id = 0, nextPass = 0;
};

/// A stage of a side story.
struct FightStartGaiden : FightStartCommon {
    FightStartGaiden();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Gaiden; }

    std::vector<std::string> fightEndTips;
};

/// Against the team of another player, who isn't there.
struct FightStartArena : FightStartPve {
    FightStartArena();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Arena; }
    void ShowOn(LoadProgressUI& screen) const override;

    int32_t mRank = 0; // of the player on the ladder
};

/// The boss of the day. Every end counts, and what matters is the damage.
struct FightStartBossWorld : FightStartPve {
    FightStartBossWorld();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossWorld; }

    int64_t point = 0;
    int32_t uid = 0, fid = 0; // who fights, and whose boss it is
};

/// The boss of a player who asked for help.
struct FightStartBossWorldHelp : FightStartBossWorld {
    FightStartBossWorldHelp() { winResultVo = FightResultWinType::BossWorldHelp; }
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossWorldHelp; }
};

/// The boss of the player's guild, who keeps his wounds from one fight to the next.
struct FightStartBossGuild : FightStartPve {
    FightStartBossGuild();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossGuild; }
    int32_t bossLife() const;

    int64_t point = 0;
    int32_t rank = 0;
    std::string bossLifeStr; // left of bossLifeMax
    int32_t bossLifeMax = 0;
};

struct FightStartWulin : FightStartPve {
    FightStartWulin();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Wulin; }

    int32_t enterIndex = 0;
};

/// Some bounties at once.
struct FightStartReward : FightStartPve {
    FightStartReward();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Reward; }

    std::string iconUrl, indexStr;
};

/// A floor of the tower, whose line-up has no lieutenant.
struct FightStartTower : FightStartPve {
    FightStartTower();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Tower; }

    bool isBoss = false;
};

/// Against one famous hero, who is as strong as the player's level asks.
struct FightStartFamous : FightStartPve {
    FightStartFamous();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Famous; }

    int32_t cid = 0, pid = 0, pLv = 0; // the challenge, and the hero
};

struct FightStartCampaign : FightStartPve {
    explicit FightStartCampaign(int32_t chapter);
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Campaign; }
    void ShowOn(LoadProgressUI& screen) const override;
    /// Divides the chapter's gold among its enemies: one of type 1 is worth `goldRatio` of type 0.
    void InitGold(const OrderedMap<int32_t, int32_t>& enemiesByType) override;

    int32_t id = 0, chapter = 0, goldTotal = 0;
    int32_t enemiesTotal = 0; // who have gold, in all waves
    float goldRatio = 0;
};

/// A fight for a treasure chest.
struct FightStartBay : FightStartPve {
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Bay; }

    int32_t chestID = 0;
};

struct FightStartMine : FightStartPve {
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Mine; }

    int32_t copyID = 0, index = 0;
};

struct FightStartMonster : FightStartPve {
    FightStartMonster();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::None; }

    int32_t part = 0, cid = 0;
    json::value ratio;
};

/// Against other players. The heroes of all come with the room.
struct FightStartPvp : FightStartTypeVo {
    FightStartPvp();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::PVP; }

    std::string mName, eName;
    int32_t mFight = 0;
    Heroes enemy;
};

struct FightStartLadder : FightStartPvp {
    FightStartLadder();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Ladder; }
    void ShowOn(LoadProgressUI& screen) const override;
};

struct FightStartRank : FightStartPvp {
    FightStartRank() { winResultVo = FightResultWinType::Rank; }
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Rank; }
};

/// Several players against one boss.
struct FightStartTeamBoss : FightStartPvp {
    explicit FightStartTeamBoss(Ptr<Base_teamboss> row);
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::TeamBoss; }

    Ptr<Base_teamboss> base_Teamboss;
};

struct FightStartGuild : FightStartPvp {
    FightStartGuild() { winResultVo = FightResultWinType::Guild; }
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Guild; }
};

struct FightStartMaid : FightStartPvp {
    FightStartMaid() { scene = "Scene_Fight_pk"; }
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Maid; }

    int32_t outNum = 0;
};

/// The data that the present battle was started with. Each mode has its own: `GameInfo::fightSType->fightStartTower()` is null unless the
/// battle is a floor of the tower.
class FightStartType {
public:
    explicit FightStartType(Ptr<FightStartTypeVo> start);

    FightStartTypeEnum type() const { return fightStartType->Type(); }
    bool Is(FightStartTypeEnum mode) const { return type() == mode; }
    bool ISPVE() const { return bool(fightStartType.As<FightStartPve>()); }
    bool ISPVP() const { return bool(fightStartType.As<FightStartPvp>()); }
    bool isCopy() const { return Is(FightStartTypeEnum::Common); }
    bool isArena() const { return Is(FightStartTypeEnum::Arena); }
    bool isBossGuild() const { return Is(FightStartTypeEnum::BossGuild); }
    bool isReward() const { return Is(FightStartTypeEnum::Reward); }
    bool isTower() const { return Is(FightStartTypeEnum::Tower); }
    bool isCampaign() const { return Is(FightStartTypeEnum::Campaign); }
    bool isFamous() const { return Is(FightStartTypeEnum::Famous); }
    bool isGaiden() const { return Is(FightStartTypeEnum::Gaiden); }

    Ptr<FightStartCommon> fightStartCommon() const { return Only<FightStartCommon>(FightStartTypeEnum::Common); }
    Ptr<FightStartArena> fightStartArena() const { return Only<FightStartArena>(FightStartTypeEnum::Arena); }
    Ptr<FightStartBossWorld> fightStartBossWorld() const { return Only<FightStartBossWorld>(FightStartTypeEnum::BossWorld); }
    Ptr<FightStartBossWorldHelp> fightStartBossWorldHelp() const
    {
        return Only<FightStartBossWorldHelp>(FightStartTypeEnum::BossWorldHelp);
    }
    Ptr<FightStartBossGuild> fightStartBossGuild() const { return Only<FightStartBossGuild>(FightStartTypeEnum::BossGuild); }
    Ptr<FightStartWulin> fightStartWulin() const { return Only<FightStartWulin>(FightStartTypeEnum::Wulin); }
    Ptr<FightStartReward> fightStartReward() const { return Only<FightStartReward>(FightStartTypeEnum::Reward); }
    Ptr<FightStartTower> fightStartTower() const { return Only<FightStartTower>(FightStartTypeEnum::Tower); }
    Ptr<FightStartLadder> fightStartLadder() const { return Only<FightStartLadder>(FightStartTypeEnum::Ladder); }
    Ptr<FightStartRank> fightStartRank() const { return Only<FightStartRank>(FightStartTypeEnum::Rank); }
    Ptr<FightStartTeamBoss> fightStartTeamBoss() const { return Only<FightStartTeamBoss>(FightStartTypeEnum::TeamBoss); }
    Ptr<FightStartGuild> fightStartGuild() const { return Only<FightStartGuild>(FightStartTypeEnum::Guild); }
    Ptr<FightStartCampaign> fightStartCampaign() const { return Only<FightStartCampaign>(FightStartTypeEnum::Campaign); }
    Ptr<FightStartFamous> fightStartFamous() const { return Only<FightStartFamous>(FightStartTypeEnum::Famous); }
    Ptr<FightStartGaiden> fightStartGaiden() const { return Only<FightStartGaiden>(FightStartTypeEnum::Gaiden); }
    Ptr<FightStartBay> fightStartBay() const { return Only<FightStartBay>(FightStartTypeEnum::Bay); }

    Ptr<FightStartTypeVo> fightStartType;
    /// Stays after the battle, for the one that follows it.
    static inline Ptr<FightStartTypeVo> fightStartTypeLast;

private:
    template <class T> Ptr<T> Only(FightStartTypeEnum mode) const { return Is(mode) ? fightStartType.As<T>() : nullptr; }
};
