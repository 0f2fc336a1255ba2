#pragma once

#include "platform/any.h"

#include <functional>
#include <string>
#include <vector>

struct User_copy;

/// The modes of battle.
enum class FightStartTypeEnum : int32_t {
    None, PVE, PVP, Common, Arena, BossWorld, BossWorldHelp, BossGuild, Wulin, Reward, Tower, Ladder, Rank, TeamBoss, Guild,
    Campaign, Famous, Gaiden, Maid, Bay, Mine
};

/// With what a stage of the main dungeon starts.
struct FightStartCommon {
    Ptr<User_copy> copy;
    int32_t ft = 0;
};

/// With what a floor of the tower starts.
struct FightStartTower {
    int32_t ft = 0;
    bool isBoss = false;
    std::string jsonData; // the enemies
    std::string name, conditionInfo;
    int32_t time = 0, enemyFight = 0, battleLv = 0;
    std::string battleData, battleDataSetting;
};

/// The battle that is fought, or about to be.
class GameInfo {
public:
    static void LoadBattleScene(Ptr<User_copy> copy, int32_t ft) { Begin(New<FightStartCommon>(FightStartCommon { std::move(copy), ft })); }
    static void LoadBattleScene(Ptr<FightStartTower> start) { Begin(std::move(start)); }
    /// The next floor, straight from the one just won.
    static void NextTower(Ptr<FightStartTower> start) { Begin(std::move(start)); }

    /// Whoever runs battles registers as the one who begins them. Without one, asking for a battle throws.
    static bool BegunBy(std::function<void(Any start)> begin);

    /// What can be won in this battle.
    static inline std::vector<std::string> listAwards;

private:
    static void Begin(Any start);
};
