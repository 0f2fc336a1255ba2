#pragma once

#include "battle/flow/ingamemanager.h"
#include "battle/modes/room/netplayerinfo.h"
#include "battle/net/battlekind.h"
#include "battle/net/netroomplayers.h"

namespace M::Battle {

/// Runs a battle that is fought in a room. The same class runs on every machine of the room: on its master, which decides everything (a
/// battle server, or offline the player's own machine), and on those of the players, which show what the master tells.
///
/// Its files: netingamemanager.cpp has the set-up and the players' records; heroes.cpp, clock.cpp, scores.cpp, deaths.cpp, presence.cpp and
/// end.cpp the rest, in the order in which a battle needs it.
class NetInGameManager : public InGameManager {
public:
    using Info = Ptr<NetPlayerInfo>;
    using Numbers = std::vector<int32_t>; // of players

    static constexpr int32_t ViewId = 998;

    /// Null while there is no battle, or another kind of one.
    static Ref<NetInGameManager> I();
    static bool IsValid() { return bool(I()); }

    static inline NetBattleType netBattleType = NetBattleType::PVP1;
    static const RoomBattleKind& Kind() { return RoomBattleKind::Of(netBattleType); }
    /// Reads the type from the room's key "nr1".
    static void GetCurrentNetBattleType();
    /// Loads the manager behind the loading screen of that kind of battle.
    static void LoadBattleScene();

    // The players

    /// Null without a record of that player.
    Info GetNetPlayerInfo(int32_t actorNumber) const;
    int32_t GetNetPlayerInfoCamp(int32_t actorNumber) const;
    Info myNetPlayerInfo() const;
    void SendMyInfoToOtherPlayer(const Ptr<room::Player>& roomnetPlayer, const Players& heroes);
    /// What another player's keys say, until they tell it: they may load for longer, or have told it before this machine began to load.
    void FillInfoOf(const Ptr<room::Player>& other);
    void RumqRPC_AddPlayerInfo(int32_t player, std::string info);
    void RumqRPC_SetNetPlayerInfo(int32_t player, int32_t valueType, room::Value value);
    /// Stays the same until the battle is closed, also for whoever has left the room or lost it.
    static int32_t MyNumber();

    // The heroes. Each machine makes them all, under the numbers that the roster gives them.

    /// The start of a camp has its number at the beginning of its name, and the place in the camp at the end.
    Ref<Transform> GetPlayerInitTr(int32_t playerId) const;
    /// Some bosses fear heroes of certain careers, who get a buff for that. It goes when the hero falls.
    static void HoldDown(Player& hero);
    /// Makes a hero of a player of the room. The hero is inactive.
    Ref<Player> InitNetHero(
        const Ptr<FightRoleVo>& data, const M::Network::NetRoomPlayerInfo& owner, M::Network::NetRoomPlayerInfo::Player& entry);
    void SetPlayerNetUI(const Ptr<room::Player>& player, const Players& heroes);
    /// Only the master's word counts. From a player, on the master, it is a request.
    void RumqRPC_SetPlayerScenodeActive(int32_t viewId, bool active);
    Players HeroesOf(int32_t actorNumber) const;
    void SetOtherPlayerAI(bool isStop) const;
    /// Starts all spawners. Only the master does.
    void OpenAllSpawn() const;
    /// Returns whether this machine steers the hero by AI: a robot's, or offline anybody's but the player's own.
    bool SteersHero(const Player& hero) const;

    void GetSceneInfo(bool nextScene) override;
    void InitCameraPosition() override;
    void SetPlayerController(const Ref<Player>& hero) override;
    void InitBattle() override;
    void OnStartBattle() override { Start(StartBattle()); }

    // Time, rounds and winners

    void SetGameTime(int32_t seconds) override;
    void GameTimeProcess();
    /// The player whose heroes are left alone, 0 when nobody's are, -1 while both sides have some.
    int32_t Get1V1_3P_Winner() const;
    /// Ends a duel in rounds if a side has no living hero left. Returns whether it is over.
    bool EndIfDecided();
    /// Calls everybody to the next round, on the master.
    void CallNextRound(int32_t winner);
    /// Starts the next round. `winner` won the last one; -1 is a draw.
    void RumqRPC_NextRound(int32_t winner);
    /// The room's keys tell how far the rounds have come, so that whoever comes back finds the right one: the number of the last one that
    /// was called, the heroes who had fallen by then, and the number of the one that is fought.
    static constexpr auto CalledRound = "nr20", FallenHeroes = "nr21", FoughtRound = "nr22";

    // Scores

    /// The deaths that a player's camp, or the other one, can still bear.
    int32_t GetSocre(int32_t playerId, bool opCamp) const;
    void SetSocre(int32_t playerId, int32_t score, bool opCamp) const;
    /// The share of a player in the damage that the camp has dealt, 0 to 1.
    float GetHurt(int32_t id) const;
    /// The player who was worth most for this player's camp, or for the others; -1 when nobody was.
    int32_t GetMVP(bool isOp) const;
    /// Returns the most valuable player of each camp.
    Numbers BestOfCamps() const;
    int32_t GetMaxKiller(bool isOp) const;
    Numbers GetMaxHelp(bool isOp) const;
    void RumqRPC_Combo(int32_t viewId, int32_t combo);
    void RumqRPC_ResetCombo(int32_t viewId, int32_t combo);
    void RumqRPC_SetKillInfoUI(int32_t killCount);
    void RumqRPC_SetTeamBossUI(std::vector<std::string> ranking);
    void RumqRPC_OnShowKillerInfo(int32_t killer, int32_t died);
    Routine RumqRPC_BossAppear(int32_t viewId);

    // Deaths and returns

    /// Who has struck that player in the last ten seconds, the latest first.
    Numbers GetDiedHelp(int32_t id) const;
    void RumqRPC_Resurrection(int32_t playerId, int32_t playerViewId);
    /// The hero lives again, with so many percent of its life.
    void RumqRPC_ResurrectionPlayer(int32_t playerId, int32_t playerViewId, float hp);
    /// A fallen player asks to live again. `type` is 1 for free and 2 for money.
    void RumqRPC_ResurrectionPlayer(int32_t viewId, int32_t uid, int32_t playerId, int32_t playerViewId, uint8_t type);
    Routine RumqRPC_ResetNetPlayerIsIncountdown();

    // Coming late or back

    /// What players have missed who come late or back, except for buffered calls and keys. Each part of the battle joins this list with a
    /// function that tells the player; the master calls them all.
    Signal<Ptr<room::Player>> missed;
    /// Goes back into the room after the connection was lost. Several may wait for that at once.
    Routine ReturnToRoom();
    int32_t failedReturns = 0; // in a row
    bool isRoomOver = false; // it is gone, or takes this player no more
    /// Sets a flag of this player and waits until all have set theirs, or for so many seconds. Whoever loses the connection meanwhile comes
    /// back and waits on: the others may still hold up the fight.
    Routine AwaitPlayers(std::string flag, float longest);
    /// Called on a player's machine whenever it begins to follow the fight, and on its return.
    void AskMissed();
    void RumqRPC_TellMissed();
    void RumqRPC_TakeClock(int32_t begun);

    // The end

    /// Ends the battle once. The master tells each player until they have heard it.
    void FightEnd(const Numbers& winners, const Numbers& losers, int32_t endError);
    /// The camp has won or lost. A camp below 0: nobody wins.
    void FightEnd(bool isWin, int32_t camp, int32_t endError);
    void RumqRPC_ReceiveFightEndImmediate(int32_t id);
    Routine RumqRPC_FightEndImmediate(bool isWin, bool sceneDestroy, bool doClean, int32_t endError);
    /// Ends the battle without a result.
    Routine RumqRPC_FightEndImmediate() { return LeaveBattle(); }
    Routine LeaveBattle();

    M::Network::NetRoomPlayers netRoomPlayers; // the roster
    std::vector<Info> netPlayerInfo; // in the order in which they came
    Players otherPlayers; // heroes of all others
    int32_t masterClient = 0; // who led the room when the battle began; 0 when no battle server did
    std::string roomName; // for coming back
    int32_t battleRound = 0;
    int32_t endError = -1; // 1: ended after the master was lost
    int32_t lastKillerID = -1; // of a boss
    int32_t curKillCount = 0;

    // From the template
    int32_t sendRateOnSerialize = 30; // states a second
    int32_t pvpReliveCountdown = 5, pveReLiveCountdown = 15; // seconds until a fallen hero comes back
    int32_t pveReLiveFreeTimes = 2;
    float teamBossUIUpdateInterval = 5;

protected:
    void Initialize() override;
    Routine StartBattle() override;
    Routine FightEndImmediate(bool isWin, bool doClean) override;
    Routine ShowKillEffect() override { co_return; }

    void OnCreate() override;
    void OnFrame() override;
    void OnStep() override;
    void OnPlayerLeft(const Ptr<room::Player>& player) override;
    void OnPlayerEntered(const Ptr<room::Player>& player) override;
    void OnRoomJoined() override;
    void OnRoomLeft() override;
    void OnMasterSwitched(const Ptr<room::Player>& newMaster) override;

    // What fighters tell. Only the master counts.
    void OnCharacterHit(const Message& message) override;
    void OnHitNumber(const Message&) override { }
    void OnCombo(const Message& message) override;
    void OnCharacterDied(const Message& message) override;
    void OnCharacterStartDied(const Message&) override { }
    void OnCharacterDestroy(const Message& message) override;
    void OnSpawnItem(const Message& message) override;

private:
    void TakeInfo(int32_t player, NetPlayerInfo told);
    void ShowStartFailed();
    void BeginAsPlayer();
    void BringInHeroes();
    void CheckRoles() const;
    void PublishPing();

    void OnTimeUp();
    void NextRoundOrEnd();
    bool MayBringIn(const Player& hero, const Ptr<room::Player>& from) const;
    void InitTeamBossUI();
    void UpdateTeamBossUI();

    void OnResetCombo(const Message& message);
    std::vector<Info> Side(bool isOp) const;

    void SetDiedNetInfo(int32_t killerId, int32_t diedId);
    void CheckFightEndOnCharacterDied(const Character& died);
    /// Ends a duel of teams that has nobody left on one side.
    void EndIfFallen(int32_t camp);
    void OnHeroDestroyed(const Ref<Player>& hero);
    void OnEnemyDestroyed(const Ref<Character>& enemy);
    void ShowDiedHelper(const Ref<Player>& hero);
    void Answer(int32_t viewId, int32_t playerId, uint8_t result, const std::string& text) const;

    Routine Dial();
    bool IsHere(int32_t actorNumber);
    bool IsDeserted(int32_t camp);
    void WatchSides();
    void TellLatecomers();
    void TellField(const Ptr<room::Player>& late);
    void TellClock(const Ptr<room::Player>& late);
    void TellCounters(const room::To& whom);
    void TellGameServer(const Numbers& winners);
    void TellEffects(const Ptr<room::Player>& late);

    Routine NetSendFightEnd();
    Routine FreePlayer();

    std::vector<Ref<Transform>> starts_;
    bool isRoundEnd_ = false, isDoFightEnd_ = false;
    bool isTargetLost_ = false; // somebody has died whom the players had to guard
    RoutineHandle returning_;
    double clockAt_ = -1; // the room's time when the battle's clock went on
    int32_t pingSteps_ = 0;
    bool hasTeamBossUI_ = false;
    int32_t teamBossRankType_ = -1;
    double teamBossUITime_ = -1;
    std::map<int32_t, std::map<int32_t, double>> lastHitInfo_; // by who was struck, and by whom: when
    int32_t ownNumber_ = -1;
    std::map<int32_t, double> awaySince_; // by the numbers of players who have lost the connection
    struct Latecomer {
        bool isWaiting = false;
        double toldAt = -1e9;
    };
    std::map<int32_t, Latecomer> latecomers_; // by the numbers of players who asked what they have missed
    std::map<int32_t, int32_t> noticesOf_; // players who left and came back
    std::set<int32_t> pendingRelives_; // players whose paid return is being asked for
    Numbers win_, loss_; // who haven't heard of the end
    int32_t untold_ = 0; // players of whose result the game server hasn't heard yet
};

/// MESSAGESHOWKILLERINFO: who beat whom. Without a killer it was a trap.
struct KillerInfoMessage {
    Ptr<NetPlayerInfo> killer, died;
};

/// MESSAGESHOWRESURRECTIONTIME: seconds since a player's hero fell, and until it comes back.
struct ResurrectionTimeMessage {
    int32_t playerId = 0, diedTime = 0, countdown = 0;
};

}
