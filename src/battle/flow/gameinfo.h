#pragma once

#include "data/fights/fightrolevo.h"
#include "data/fights/fightstart.h"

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

/// The screen to open after a battle. An empty name means the main screen.
struct FightReturnVo {
    std::string viewName;
    Any data;
};

/// Starts battles and stores the data of the present one. The caller fills in the requirements of the stage:
///
///     const auto start = New<FightStartTower>(); // the class is the mode
///     start->battleData = floor->battleData;
///     GameInfo::LoadBattleScene(start);
///
/// Does nothing while another battle is running or being loaded. If loading fails, the player stays on the present screen.
class GameInfo {
public:
    static void LoadBattleScene(Ptr<FightStartPve> start);
    static void LoadBattleScene(Ptr<User_copy> copy, int32_t ft);
    static void LoadBattleScene(Ptr<User_copyactivity_campaign> campaign, int32_t ft);
    static void LoadBattleScene(Ptr<User_copyactivity_outcast> outCast, int32_t ft);
    /// Starts a battle for several bounties at once.
    static void LoadBattleScene(Ptr<User_copyactivity_reward> reward, int32_t ft);
    /// Starts an arena battle against the heroes in `netUserPet[0]`.
    static void LoadArenaBattleScene(Ptr<FightStartArena> arena);
    /// Starts a match of the high ladder, after the server has agreed. The computer controls the opponents, who are in `netUserPet[2]`.
    static void LoadLadderBattleScene();
    /// Starts the tutorial battle of a new player, who has no role yet.
    static void LoadOpeningScene();
    /// Starts the battle of the room that this machine is in: on a battle server, or offline against robots. Every member calls it when all
    /// players are there and have set their flag "np28". By then, `netUserPet` must contain the heroes under the numbers of their players.
    ///
    /// The room's property "nr1" is the kind of battle: "1v1", "1v1_3P" (three heroes each, in rounds), "3v3", or "PvE" against `boss`.
    /// "nr9" is the scene (not for "PvE"). "nr10" and "nr11" are the numbers of deaths after which each camp loses: 1, 3, 10 or 99999. The
    /// properties of players are described in data/rooms/roomplayer.h. `city` is sent to the game server at the start of a "3v3".
    static void LoadNetBattleScene(Ptr<Base_teamboss> boss = {}, json::object city = {});
    /// Leaves the room and its battle. Afterwards the screen in `fightReturnVo` opens; by default the one where such battles start or, with
    /// `isToTown`, the town.
    static void NetCloseBattleScene(bool isToTown = false);

    // Start the same battle again, or the next one, without returning to the town.
    static void ReFight(Ptr<FightStartPve> start);
    static void ReFight(Ptr<User_copy> copy, int32_t ft);
    static void ReFight(Ptr<User_copyActivity> copy);
    static void ReFight(Ptr<User_copyactivity_outcast> outCast, int32_t ft);
    /// Starts the next fight of the same stage.
    static void ReFightNext();
    static void NextTower(Ptr<FightStartTower> start);

    /// Creates the data with which a battle in a stage starts. `fightId` is the number of the fight, as a stage may consist of several.
    static Ptr<FightStartCommon> Copy2FightStart(Ptr<User_copy> copy, int32_t fightId);
    static Ptr<FightStartCommon> Copy2FightStart(Ptr<User_copyActivity> copy, int32_t fightId);

    // Data of fighters. That of the player's side is created before the battle, that of enemies when they appear.

    using Roles = std::vector<Ptr<FightRoleVo>>;
    /// Collects the data with which a hero fights: attributes, look and skills.
    static Ptr<FightRoleVo> GetRoleFightData(const Ptr<User_pet>& pet, const std::string& roleType, bool firstMainRole);
    /// Creates the data of an enemy or, if `roleType` isn't "enemy", of a hero from its row in the tables. The stage may change its
    /// attributes, for all spawners or a single one. Returns null for an unknown id.
    static Ptr<FightRoleVo> GetEnemyFightData(
        int32_t id, int32_t lv, int32_t spawnIndex, const std::string& roleType, const Property* externalPro = nullptr);
    static Ptr<FightRoleVo> GetEnemyFightData(const Tidewell::FormationData& entry, const std::string& roleType);
    /// Returns the data of the hero whom another hero can summon to take its place. It gets the attributes of the caller. The player's own
    /// role summons the hero chosen for its star parts, unless that hero fights already; all others summon the one in their row. Null if
    /// there is none.
    static Ptr<FightRoleVo> GetCalledFightData(const FightRoleVo& caller);
    /// Adds the data of these heroes to `roles`, and marks the one whom the player controls first.
    static void AddRole(const FightStartTypeVo::Heroes& heroes, Roles& roles, const std::string& roleType);
    static Roles listRole, listLieutenantRole, listEnemy;
    /// Changes the hero whom the player controls first, as the stage's data says. "e_1001,change_1004,once_1" gives it weapon 1001 and
    /// turns it into hero 1004; `once` limits this to stages that haven't been passed.
    static void SetFrontData(const std::string& data);

    // The heroes of several players, by the number of the player, in the order of the team. They are kept after the battle.

    using Teams = std::map<int32_t, FightStartTypeVo::Heroes>;
    static Teams netUserPet;
    static std::map<int32_t, Roles> netFightRoleVo; // the data of the same heroes as fighters, in a room battle
    /// Sets one hero in the team of a player. `actorNumber` is the player's number in the room.
    static void SetNetUserPet(int32_t actorNumber, int32_t index, Ptr<User_pet> pet);
    /// The first hero of a player's team, or null.
    static Ptr<User_pet> LeaderOf(int32_t actorNumber);

    // The data that the present battle was started with. Without a battle, default values.

    /// Returns the data that the present battle was started with. Without a battle, returns default values.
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
    /// Whether the battle was lost because somebody died whom the players had to protect.
    static bool isWardLost() { return isWardLost_; }
    static void isWardLost(bool value) { isWardLost_ = value; }
    static bool isFightEnd() { return fightState_ != -1; }
    /// True after the player's first defeat, so that a hint is shown.
    static inline bool isFirstLost = false;
    /// The report that is sent with the result. Null in some modes.
    static Ptr<GameBattleInfo> gameBattleInfo;

    /// Removes the battle, and opens the town or the screen of its mode. With `isReFight`, opens no screen, as another battle follows.
    static void CloseBattleScene(bool isReFight);

    /// Whether a battle is running or being loaded.
    static bool isLoadFight() { return bool(fightSType); }
    /// The data that the present battle was started with, or null without a battle.
    static Ptr<FightStartType> fightSType;
    static FightReturnVo fightReturnVo;
    /// The rewards that can be found during this battle.
    static std::vector<std::string> listAwards;
    /// How often each reward was found. Empty until the first one is found.
    static std::vector<int32_t> awardsNum;
    /// Counts a reward that was found. `id` is its index in `listAwards`.
    static void AddAwardNum(int32_t id);
    /// Counts an enemy whose gold the player has found, if this battle gives gold for its type. Returns the total gold.
    static int32_t AddEnemyGold(int32_t enemyType);
    static int32_t GetTotalAward(); // the gold that was found so far
    static int32_t GetTotalAwardNum(); // the number of enemies who gave it

private:
    static void Enter(const Ptr<FightStartTypeVo>& start);
    static void Begin(Ptr<FightStartTypeVo> start);
    static void Forget();
    static void LoadRoomFighters();

    static inline int32_t fightState_ = -1; // -1: no result yet; 0: lost; 1: won
    static inline bool isWardLost_ = false;
    static std::map<int32_t, int32_t> awardsNumDic_; // number of enemies whose gold was found, by type
};

}
