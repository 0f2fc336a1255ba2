#pragma once

#include "platform/any.h"
#include "platform/data.h"
#include "platform/orderedmap.h"

#include <vector>

enum class FormationType : int32_t;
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

/// Selects the panel that shows the result.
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

/// The data that a battle starts with: fighters, stage and conditions for victory. Each mode has its own class, whose constructor sets the
/// rules and heroes of the mode. The caller adds the values of the stage.
struct FightStartTypeVo {
    using Heroes = std::vector<Ptr<User_pet>>;

    FightStartTypeVo();
    virtual ~FightStartTypeVo() = default;
    virtual FightStartTypeEnum Type() const { return FightStartTypeEnum::None; }

    /// Sets which star missions were passed in earlier battles: "1" for each of these.
    void SetLastPassMission(const std::vector<std::string>& passed);
    /// Called when the number of enemies of each type is known.
    virtual void InitGold(const OrderedMap<int32_t, int32_t>& /*enemiesByType*/) { }
    /// Shows information about the battle on its loading screen.
    virtual void ShowOn(LoadProgressUI& /*screen*/) const { }

    /// Template of the battle's manager. The name of its asset pack is "battle/" and this name in lower case.
    std::string manager = "InGameManager";
    /// Called after the battle to open the next screen. If null, the player returns to the town.
    void (*leave)() = nullptr;
    int32_t ft = 0; // the server's id for this battle, which is sent back with the result
    int32_t isPass = 0, oldLv = 0; // isPass: above 0 if the stage was passed before; oldLv: the player's level before the battle
    std::string name, describeInfo, conditionInfo;

    // Its screens.
    // A mode with another `ui_Battle` adds that template to the usual one.
    std::string loadScreen; // name of the loading screen; empty: the usual one
    std::string ui_Battle = "InGameUI", ui_Pause = "GameSetting", pauseTitle;
    std::string warnTip, newEnemysTip, killTip;
    FightResultWinType winResultVo = FightResultWinType::Common;

    // Stage and enemies.
    /// `jsonData` defines the enemies of the waves, `battleDataSetting` factors for their attributes, and `frontData` changes of the
    /// player's hero.
    std::string scene, battleData, battleDataSetting, jsonData, frontData, bossBuffs, battleBgm;
    bool isFrenzy = false; // true: stronger enemies and double gold
    int32_t battleLv = 0, copyType = 0;

    // Conditions for victory, and rewards.
    int32_t time = 0; // time limit in seconds; 0: none
    bool onlyWin = false; // true: every end counts as a victory, except the death of somebody whom the player must protect
    bool checkMission = false; // true: the battle is won only if all star missions are passed
    bool halfAward = false; // true: rewards are already collected during the battle
    bool showMission = false;
    std::vector<Ptr<CopyMission_Vo>> listStarMission;
    std::vector<bool> lastPassMission;
    int32_t dropMode = 0, gold = 0;
    std::map<int32_t, int32_t> goldTypeDic; // gold for one enemy, by its type

    // Fighters.
    Heroes pets, lieutenants;
    int32_t myFight = 0, enemyFight = 0;
    bool outFight = false; // true: the side with more fighting power gets even stronger
    bool autoAi = false; // true: the player may let the heroes fight automatically
};

/// A battle against computer-controlled enemies. By default, the player's usual line-up fights.
struct FightStartPve : FightStartTypeVo {
    FightStartPve();
    /// Makes this line-up the current one, and takes its heroes.
    explicit FightStartPve(FormationType lineUp);
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::PVE; }

    int32_t fightId = 0; // number of the fight, as a stage may consist of several
    Any data; // the player's record for this stage
};

/// A stage of the main dungeon or of an activity.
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

/// A battle against another player's team, which the computer controls.
struct FightStartArena : FightStartPve {
    FightStartArena();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Arena; }
    void ShowOn(LoadProgressUI& screen) const override;

    int32_t mRank = 0; // the player's rank on the ladder
};

/// The boss of the day. The battle can't be lost; only the total damage counts.
struct FightStartBossWorld : FightStartPve {
    FightStartBossWorld();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossWorld; }

    int64_t point = 0;
    int32_t uid = 0, fid = 0; // ids of the player who fights, and of the player to whom the boss belongs
};

/// The boss of another player, who has asked for help.
struct FightStartBossWorldHelp : FightStartBossWorld {
    FightStartBossWorldHelp() { winResultVo = FightResultWinType::BossWorldHelp; }
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossWorldHelp; }
};

/// The boss of the player's guild. It keeps its lost life from one fight to the next.
struct FightStartBossGuild : FightStartPve {
    FightStartBossGuild();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::BossGuild; }
    /// Returns the life that the boss has left from earlier fights, or 0 if none was stored.
    int32_t bossLife() const;

    int64_t point = 0;
    int32_t rank = 0;
    std::string bossLifeStr; // remaining life; the maximum is bossLifeMax
    int32_t bossLifeMax = 0;
};

/// A battle in the contest of masks.
struct FightStartWulin : FightStartPve {
    FightStartWulin();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Wulin; }

    int32_t enterIndex = 0;
};

/// A battle for several bounties at once.
struct FightStartReward : FightStartPve {
    FightStartReward();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Reward; }

    std::string iconUrl, indexStr;
};

/// A floor of the tower. Here the player's line-up has no lieutenant.
struct FightStartTower : FightStartPve {
    FightStartTower();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Tower; }

    bool isBoss = false;
};

/// A battle against a famous hero, whose strength depends on the player's level.
struct FightStartFamous : FightStartPve {
    FightStartFamous();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Famous; }

    int32_t cid = 0, pid = 0, pLv = 0; // ids of the challenge and of the hero
};

struct FightStartCampaign : FightStartPve {
    /// In the first chapter, gold is collected during the battle, and every end counts as a victory, except the death of somebody whom
    /// the player must protect. In the second and third, all star missions must be passed.
    explicit FightStartCampaign(int32_t chapter);
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Campaign; }
    void ShowOn(LoadProgressUI& screen) const override;
    /// Distributes the stage's gold among its enemies. An enemy of type 1 gives `goldRatio` times as much as one of type 0.
    void InitGold(const OrderedMap<int32_t, int32_t>& enemiesByType) override;

    int32_t id = 0, chapter = 0, goldTotal = 0;
    int32_t enemiesTotal = 0; // number of enemies that give gold, in all waves
    float goldRatio = 0;
};

/// A battle for a treasure chest.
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

/// A battle between players. The room provides the heroes of all players.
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

/// Several players fight together against one boss.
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

/// Gives access to the data with which the present battle was started. Each mode has its own function:
/// `GameInfo::fightSType->fightStartTower()` returns null unless the battle is a floor of the tower.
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
    /// The data of the last battle. It is still available after that battle, for one that follows it.
    static inline Ptr<FightStartTypeVo> fightStartTypeLast;

private:
    template <class T> Ptr<T> Only(FightStartTypeEnum mode) const { return Is(mode) ? fightStartType.As<T>() : nullptr; }
};
