#pragma once

#include "platform/any.h"

#include <vector>

struct CopyMission_Vo;
struct User_pet;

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

    int32_t ft = 0; // the server's number for this battle; the result goes back with it
    int32_t isPass = 0, oldLv = 0;
    std::string name, describeInfo, conditionInfo;

    // Its screens.
    std::string ui_Battle = "InGameUI", ui_Pause = "GameSetting", pauseTitle;
    std::string warnTip, newEnemysTip, killTip;
    FightResultWinType winResultVo = FightResultWinType::Common;

    // Where, and against whom.
    std::string scene, battleData, battleDataSetting, jsonData, frontData, bossBuffs, battleBgm;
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

/// A floor of the tower, whose line-up has no lieutenant.
struct FightStartTower : FightStartPve {
    FightStartTower();
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Tower; }

    bool isBoss = false;
};

struct FightStartCampaign : FightStartPve {
    explicit FightStartCampaign(int32_t chapter);
    FightStartTypeEnum Type() const override { return FightStartTypeEnum::Campaign; }

    int32_t id = 0, chapter = 0, goldTotal = 0;
    float goldRatio = 0;
};

/// With what the present battle started, by its mode: `GameInfo::fightSType->fightStartTower()` is none in any other.
class FightStartType {
public:
    explicit FightStartType(Ptr<FightStartTypeVo> start);

    FightStartTypeEnum type() const { return fightStartType->Type(); }
    bool isCopy() const { return type() == FightStartTypeEnum::Common; }
    bool isTower() const { return type() == FightStartTypeEnum::Tower; }
    bool isCampaign() const { return type() == FightStartTypeEnum::Campaign; }
    bool isGaiden() const { return type() == FightStartTypeEnum::Gaiden; }

    Ptr<FightStartCommon> fightStartCommon() const { return Only<FightStartCommon>(isCopy()); }
    Ptr<FightStartTower> fightStartTower() const { return Only<FightStartTower>(isTower()); }
    Ptr<FightStartCampaign> fightStartCampaign() const { return Only<FightStartCampaign>(isCampaign()); }
    Ptr<FightStartGaiden> fightStartGaiden() const { return Only<FightStartGaiden>(isGaiden()); }

    Ptr<FightStartTypeVo> fightStartType;
    /// Stays after the battle, for the one that follows it.
    static inline Ptr<FightStartTypeVo> fightStartTypeLast;

private:
    template <class T> Ptr<T> Only(bool isMode) const { return isMode ? std::dynamic_pointer_cast<T>(fightStartType) : nullptr; }
};
