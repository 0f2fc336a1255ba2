#pragma once

#include "battle/flow/fightstart.h"

struct User_copy;
struct User_copyActivity;
struct User_copyactivity_campaign;
struct User_copyactivity_outcast;

namespace M::Battle {

/// Where the player goes after a battle. Without a view it is the main screen.
struct FightReturnVo {
    std::string viewName;
    Any data;
};

/// The battle that is fought, or about to be. Whoever starts one says what its stage demands:
///
///     const auto start = New<FightStartTower>(); // the class is the mode
///     start->battleData = floor->battleData;
///     GameInfo::LoadBattleScene(start);
///
/// While one is loaded, no other begins. If it can't be loaded, the player stays where they are.
class GameInfo {
public:
    static void LoadBattleScene(Ptr<FightStartPve> start);
    static void LoadBattleScene(Ptr<User_copy> copy, int32_t ft);
    static void LoadBattleScene(Ptr<User_copyactivity_campaign> campaign, int32_t ft);
    static void LoadBattleScene(Ptr<User_copyactivity_outcast> outCast, int32_t ft);

    // The same battle again, or the next one, without going to town in between.
    static void ReFight(Ptr<FightStartPve> start);
    static void ReFight(Ptr<User_copy> copy, int32_t ft);
    static void ReFight(Ptr<User_copyActivity> copy);
    static void ReFight(Ptr<User_copyactivity_outcast> outCast, int32_t ft);
    /// The next fight of the same stage.
    static void ReFightNext();
    static void NextTower(Ptr<FightStartTower> start);

    static Ptr<FightStartCommon> Copy2FightStart(Ptr<User_copy> copy, int32_t fightId);
    static Ptr<FightStartCommon> Copy2FightStart(Ptr<User_copyActivity> copy, int32_t fightId);

    /// Ends the battle and leads back to town, unless another battle follows at once.
    static void CloseBattleScene(bool isReFight);

    /// Whether there is a battle, if only a coming one.
    static bool isLoadFight() { return bool(fightSType); }
    /// With what it started.
    static inline Ptr<FightStartType> fightSType;
    static inline FightReturnVo fightReturnVo;
    /// What can be won halfway through this battle.
    static inline std::vector<std::string> listAwards;
};

}
