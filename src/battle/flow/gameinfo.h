#pragma once

#include "battle/flow/fightrolevo.h"
#include "battle/flow/fightstart.h"

namespace Tidewell {
struct FormationData;
}

struct User_copy;
struct User_copyActivity;
struct User_copyactivity_campaign;
struct User_copyactivity_outcast;
struct User_copyactivity_reward;

namespace M::Battle {

struct GameBattleInfo;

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
    static void LoadBattleScene(Ptr<User_copyactivity_reward> reward, int32_t ft);
    /// Against the heroes that stand under 0 in `netUserPet`.
    static void LoadArenaBattleScene(Ptr<FightStartArena> arena);
    /// A match of the high ladder against the heroes under 2 in `netUserPet`, who are led by the game. Asks the server first.
    static void LoadLadderBattleScene();
    /// The battle in which a new player learns to fight, before there is a role.
    static void LoadOpeningScene();
    /// Starts the battle of the room that this machine is in: under a battle server, or offline against robots. Every member calls it, when
    /// all players are there and their flags "np28" are set. The heroes stand in `netUserPet` by then, under the numbers of their players.
    ///
    /// The room's key "nr1" names the kind: "1v1", "1v1_3P" (three heroes each, in rounds), "3v3", or "PvE" against `boss`. Besides it has
    /// "nr9", the scene (not for "PvE"), and "nr10" and "nr11", the deaths that each camp can bear: 1, 3, 10 or 99999. What the players'
    /// keys hold stands in features/rooms/model/roomplayer.h. `city` goes to the game server at the start of a "3v3".
    static void LoadNetBattleScene(Ptr<Base_teamboss> boss = {}, json::object city = {});
    /// Leaves the room and its battle. Without a `fightReturnVo`, it leads to the screen where such battles begin, or only to the town.
    static void NetCloseBattleScene(bool isToTown = false);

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

    // Fighters. Those of the player's side are known before the battle; enemies are made when they come.

    using Roles = std::vector<Ptr<FightRoleVo>>;
    static Ptr<FightRoleVo> GetRoleFightData(const Ptr<User_pet>& pet, const std::string& roleType, bool firstMainRole);
    /// By its row. The stage may change its attributes, for all its spawners or for one. Null for an unknown one.
    static Ptr<FightRoleVo> GetEnemyFightData(
        int32_t id, int32_t lv, int32_t spawnIndex, const std::string& roleType, const Property* externalPro = nullptr);
    static Ptr<FightRoleVo> GetEnemyFightData(const Tidewell::FormationData& entry, const std::string& roleType);
    /// Whom a hero can call in its own place, as strong as itself. The player's role calls the hero of its star parts, unless that one
    /// fights already; otherwise it is the one whom the caller's row names. Null if there is nobody.
    static Ptr<FightRoleVo> GetCalledFightData(const FightRoleVo& caller);
    static void AddRole(const FightStartTypeVo::Heroes& heroes, Roles& roles, const std::string& roleType);
    static Roles listRole, listLieutenantRole, listEnemy;
    /// What the opening of a stage does to the hero that the player plays first: "e_1001,change_1004,once_1" gives it another weapon
    /// and another shape; with the last word only until the stage has been passed.
    static void SetFrontData(const std::string& data);

    // The heroes of several players, by the player and the place in the team. They outlive the battle.

    using Teams = std::map<int32_t, FightStartTypeVo::Heroes>;
    static Teams netUserPet;
    static std::map<int32_t, Roles> netFightRoleVo; // the same heroes as fighters, in a room battle
    static void SetNetUserPet(int32_t actorNumber, int32_t index, Ptr<User_pet> pet);
    /// The first hero of such a team, or null.
    static Ptr<User_pet> LeaderOf(int32_t actorNumber);

    // What the present battle started with; without one, the defaults of a start.

    static const FightStartTypeVo& Started();
    static std::string ui_Battle() { return Started().ui_Battle; }
    static std::string ui_Pause() { return Started().ui_Pause; }
    static std::string battleData() { return Started().battleData; }
    static std::string battleJsonData() { return Started().jsonData; }
    static std::string battleBgm() { return Started().battleBgm; }
    static int32_t battleTime() { return Started().time; }
    static int32_t dropMode() { return Started().dropMode; }
    static bool onlyWin() { return Started().onlyWin; }
    static bool checkMission() { return Started().checkMission; }
    static bool showMission() { return Started().showMission; }
    static std::string warnTip() { return Started().warnTip; }
    static std::string newEnemysTip() { return Started().newEnemysTip; }
    static int32_t myFight() { return std::max(0, Started().myFight); }
    static int32_t enemyFight() { return std::max(0, Started().enemyFight); }
    static bool hasAutoAi() { return Started().autoAi; }

    // The result

    static bool isWin() { return fightState_ == 1; }
    static void isWin(bool value) { fightState_ = value; }
    /// Whether the battle was lost because somebody died whom the players had to guard.
    static bool isWardLost() { return isWardLost_; }
    static void isWardLost(bool value) { isWardLost_ = value; }
    static bool isFightEnd() { return fightState_ != -1; }
    /// The player has just lost for the first time, which earns a hint.
    static inline bool isFirstLost = false;
    /// Who fought, and how hard. The end request takes it along; some modes have none.
    static Ptr<GameBattleInfo> gameBattleInfo;

    /// Ends the battle and leads back to town, unless another battle follows at once.
    static void CloseBattleScene(bool isReFight);

    /// Whether there is a battle, if only a coming one.
    static bool isLoadFight() { return bool(fightSType); }
    /// With what it started.
    static Ptr<FightStartType> fightSType;
    static FightReturnVo fightReturnVo;
    /// What can be won halfway through this battle.
    static std::vector<std::string> listAwards;
    /// How often each of them was found; empty until the first one.
    static std::vector<int32_t> awardsNum;
    /// Counts one that was found, by its place in `listAwards`.
    static void AddAwardNum(int32_t id);
    /// Counts an enemy whose gold was found, if the battle pays for its type, and returns all gold until now.
    static int32_t AddEnemyGold(int32_t enemyType);
    static int32_t GetTotalAward();
    static int32_t GetTotalAwardNum();

private:
    static void Enter(const Ptr<FightStartTypeVo>& start);
    static void Begin(Ptr<FightStartTypeVo> start);
    static void Forget();
    static void LoadRoomFighters();

    static inline int32_t fightState_ = -1;
    static inline bool isWardLost_ = false;
    static std::map<int32_t, int32_t> awardsNumDic_; // how many, by their type
};

}
