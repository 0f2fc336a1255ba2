#pragma once

#include "battle/flow/ingamemanager.h"
#include "battle/modes/room/netplayerinfo.h"
#include "battle/net/battlekind.h"
#include "battle/net/netroomplayers.h"

#include <array>

namespace M::Battle {

/// Manages a battle in a room. It runs on all machines of the room. The master decides everything; it is a battle server or, offline, the
/// player's own machine. The players' machines show what the master sends. netingamemanager.cpp implements the setup and the players'
/// records; heroes.cpp, clock.cpp, scores.cpp, deaths.cpp, presence.cpp and end.cpp implement the rest.
class NetInGameManager : public InGameManager {
public:
    using Info = Ptr<NetPlayerInfo>;
    using Numbers = std::vector<int32_t>; // numbers of players in the room

    static constexpr int32_t ViewId = 998;

    /// The manager of the present battle. Null without a battle, or if the battle isn't in a room.
    static Ref<NetInGameManager> I();
    static bool IsValid() { return bool(I()); }

    static inline NetBattleType netBattleType = NetBattleType::PVP1;
    static const RoomBattleKind& Kind() { return RoomBattleKind::Of(netBattleType); }
    /// Sets netBattleType from the room's property "nr1".
    static void GetCurrentNetBattleType();
    /// Shows the loading screen for this kind of battle and loads the manager.
    static void LoadBattleScene();

    // Players

    /// The record of the player with this number, or null.
    Info GetNetPlayerInfo(int32_t actorNumber) const;
    int32_t GetNetPlayerInfoCamp(int32_t actorNumber) const;
    Info myNetPlayerInfo() const;
    /// Sends the record of a player to all machines. Does nothing for a battle server, which has none.
    void SendMyInfoToOtherPlayer(const Ptr<room::Player>& roomnetPlayer, const Players& heroes);
    /// Creates the record of another player from that player's properties, unless there is one. It is created again when that player's
    /// machine sends its own, whose content isn't trusted. Of the records that other machines send, only those of the battle server's
    /// robots are read.
    void FillInfoOf(const Ptr<room::Player>& other);
    /// Adds the record that a player's machine has sent.
    void RumqRPC_AddPlayerInfo(int32_t player, std::string info);
    /// Remote call: sets one value of a player's record, such as the number of kills.
    void RumqRPC_SetNetPlayerInfo(int32_t player, int32_t valueType, room::Value value);
    /// The number of this machine's player. It stays valid until the battle is closed, even if the player has left the room or lost the
    /// connection.
    static int32_t MyNumber();

    // Heroes. Each machine creates all of them, with the view ids of the roster.

    /// The start point of a player. The names of start points begin with the number of the camp and end with the position in it.
    Ref<Transform> GetPlayerInitTr(int32_t playerId) const;
    /// Gives a hero more damage by a buff if the boss of this battle fears the hero's career. The buff is lost when the hero dies.
    static void HoldDown(Player& hero);
    /// Creates a hero for a player of the room, and adds it to the own heroes, the allies or the opponents. The hero is inactive at
    /// first.
    Ref<Player> InitNetHero(
        const Ptr<FightRoleVo>& data, const M::Network::NetRoomPlayerInfo& owner, M::Network::NetRoomPlayerInfo::Player& entry);
    /// Informs the user interfaces of all players which heroes belong to this player.
    void SetPlayerNetUI(const Ptr<room::Player>& player, const Players& heroes);
    /// Brings a hero onto the field or removes it, if the master calls this. If a player calls it on the master, it is a request to bring
    /// the hero in.
    void RumqRPC_SetPlayerScenodeActive(int32_t viewId, bool active);
    Players HeroesOf(int32_t actorNumber) const;
    /// Stops or restarts the behaviour trees of the other players' heroes.
    void SetOtherPlayerAI(bool isStop) const;
    /// Starts all spawners. Does nothing on machines other than the master.
    void OpenAllSpawn() const;
    /// Whether this machine controls the hero by a behaviour tree. The master does so for robots and, offline, for all heroes except the
    /// player's own.
    bool SteersHero(const Player& hero) const;

    void GetSceneInfo(bool nextScene) override;
    void InitCameraPosition() override;
    void SetPlayerController(const Ref<Player>& hero) override;
    void InitBattle() override;
    void OnStartBattle() override { Start(StartBattle()); }

    // Time, rounds and winners

    void SetGameTime(int32_t seconds) override;
    /// Updates the battle's clock.
    void GameTimeProcess();
    /// The player who has the only living heroes left. 0 if no hero is alive, -1 if both sides still have some.
    int32_t Get1V1_3P_Winner() const;
    /// Starts the next round. `winner` is the player who has won the last one, or -1 after a draw.
    void RumqRPC_NextRound(int32_t winner);
    /// Properties of the room with the state of the rounds, so that players who reconnect enter the right one: the number of the last round
    /// that was called, the heroes who were dead at that time, and the number of the round that is being fought.
    static constexpr auto CalledRound = "nr20", FallenHeroes = "nr21", FoughtRound = "nr22";

    // Scores

    /// How many more deaths the player's camp, or the other one, can have before it loses.
    int32_t GetSocre(int32_t playerId, bool ofOpponents) const;
    void SetSocre(int32_t playerId, int32_t score, bool ofOpponents) const;
    /// The player's share of the camp's damage, from 0 to 1.
    float GetHurt(int32_t id) const;
    /// The player who has dealt the most damage in this player's camp, or in the other one; -1 if there was none.
    int32_t GetMVP(bool ofOpponents) const;
    /// The most valuable player of each camp, or -1.
    Numbers BestOfCamps() const;
    int32_t GetMaxKiller(bool ofOpponents) const;
    /// Returns the players of one side with the most assists; several if they are equal.
    Numbers GetMaxHelp(bool ofOpponents) const;
    /// Remote call: shows how many hits the combo of this player's hero has.
    void RumqRPC_Combo(int32_t viewId, int32_t combo);
    /// Remote call: shows that the combo of this player's hero has ended. A single hit isn't shown.
    void RumqRPC_ResetCombo(int32_t viewId, int32_t combo);
    /// Remote call: shows how many enemies the players have killed together.
    void RumqRPC_SetKillInfoUI(int32_t killCount);
    /// Remote call: shows the ranking of the players in a battle against a boss.
    void RumqRPC_SetTeamBossUI(std::vector<std::string> ranking);
    void RumqRPC_OnShowKillerInfo(int32_t killer, int32_t died);
    /// Remote call: plays the entrance of a boss on this machine.
    Routine RumqRPC_BossAppear(int32_t viewId);

    // Deaths and revivals

    /// The players who have hit this player in the last ten seconds, latest first.
    Numbers GetDiedHelp(int32_t id) const;
    /// Remote call: starts the countdown after which the fallen hero returns.
    void RumqRPC_Resurrection(int32_t playerId, int32_t playerViewId);
    /// Revives a hero with `hp` percent of its life.
    void RumqRPC_ResurrectionPlayer(int32_t playerId, int32_t playerViewId, float hp);
    /// A player's request to revive a dead hero. `type` is 1 for a free revival and 2 for a paid one. Accepted only in battles against
    /// a boss, for the sender's own dead hero, and one at a time.
    void RumqRPC_ResurrectionPlayer(int32_t viewId, int32_t uid, int32_t playerId, int32_t playerViewId, uint8_t type);
    /// Called when a round has begun. Resets the flags with which all players wait for each other, so that they can be used for the
    /// next round.
    Routine RumqRPC_ResetNetPlayerIsIncountdown();

    // Players who join late or reconnect

    /// Called on the master for each player who has joined late or reconnected. Parts of the battle add functions that send the player what
    /// was missed. Buffered calls and properties arrive without this.
    Signal<Ptr<room::Player>> missed;
    /// Tries to return to the room after the connection was lost. Several callers can wait for it at once.
    Routine ReturnToRoom();
    int32_t failedReturns = 0; // number of failed attempts in a row
    bool isRoomOver = false; // true: the room no longer exists, or doesn't accept this player any more
    /// Sets a flag of this player and waits until all players have set theirs, at most for `longest` seconds. If the connection is lost
    /// meanwhile, reconnects and continues to wait, as the others may still be waiting, too.
    Routine AwaitPlayers(std::string flag, float longest);
    /// Called when this machine has loaded the stage, in which the room's objects can be created.
    void StageMade();
    /// Requests the present state of the battle from the master. Called on a player's machine when it starts to follow the fight, and after
    /// it has reconnected.
    void RequestBattleState();
    /// Remote call: a player requests the present state of the battle.
    void RumqRPC_TellMissed();
    /// Sets the battle's clock. `begun` is the time at which it started, in milliseconds of the room's clock.
    void RumqRPC_TakeClock(int32_t begun);

    // The end

    /// Ends the battle; further calls do nothing. The master repeats the message until each player has confirmed it.
    void FightEnd(const Numbers& winners, const Numbers& losers, int32_t endError);
    /// Ends the battle with a victory or defeat of this camp. If `camp` is negative, nobody wins.
    void FightEnd(bool isWin, int32_t camp, int32_t endError);
    /// Called by a player who has received the end of the battle, or who gives up before it. The master removes a player who gives up
    /// from the room.
    void RumqRPC_ReceiveFightEndImmediate(int32_t id);
    /// Ends the battle on a player's machine. `sceneDestroy` has no effect; for `doClean`, see InGameManager::FightEndImmediate.
    Routine RumqRPC_FightEndImmediate(bool isWin, bool sceneDestroy, bool doClean, int32_t endError);
    /// Ends the battle without a result.
    Routine RumqRPC_FightEndImmediate() { return LeaveBattle(); }
    Routine LeaveBattle();

    M::Network::NetRoomPlayers netRoomPlayers; // the roster: all players with their camps and heroes
    std::vector<Info> netPlayerInfo; // in the order in which the records arrived
    Players otherPlayers; // the heroes of all other players
    int32_t masterClient = 0; // number of the room's master, if that is a battle server or the battle is offline; otherwise 0
    std::string roomName; // needed to reconnect
    int32_t battleRound = 0;
    int32_t endError = -1; // the reason for the end: 1 if all players of a side have left, otherwise -1
    int32_t lastKillerID = -1; // the player who has killed the boss
    int32_t curKillCount = 0;

    // Set by the template
    int32_t sendRateOnSerialize = 30; // how often the states of fighters are sent, per second
    // seconds until a dead hero is revived, in battles between players and against a boss
    int32_t pvpReliveCountdown = 5, pveReLiveCountdown = 15;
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
    void OnPlayerProperties(const Ptr<room::Player>&, const room::Keys&) override { HearRoom(); }

    // Handlers of messages from fighters. Only the master evaluates them.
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
    std::array<Ref<Player>, 2> Fighting() const;
    void WatchRound();
    void EndRoundByTime();
    void EndRound(const Ref<Player>& best);
    void CallNextRound(int32_t winner);
    bool MayBringIn(const Player& hero, const Ptr<room::Player>& from) const;
    void InitTeamBossUI();
    void UpdateTeamBossUI();

    bool IsCounting() const;
    void OnResetCombo(const Message& message);
    std::vector<Info> Side(bool ofOpponents) const;

    void SetDiedNetInfo(int32_t killerId, int32_t diedId);
    void CheckFightEndOnCharacterDied(const Character& died);
    /// Ends a duel if all heroes of this camp are dead.
    void EndIfFallen(int32_t camp);
    void OnHeroDestroyed(const Ref<Player>& hero);
    void OnEnemyDestroyed(const Ref<Character>& enemy);
    void ShowDiedHelper(const Ref<Player>& hero);
    void Answer(int32_t viewId, int32_t playerId, uint8_t result, const std::string& text) const;

    void HearRoom() const;
    Routine Dial();
    bool IsHere(int32_t actorNumber);
    bool IsDeserted(int32_t camp);
    void WatchSides();
    void SendToLatecomers();
    void SendField(const Ptr<room::Player>& late);
    void SendClock(const Ptr<room::Player>& late);
    void SendCounters(const room::To& whom);
    void ReportToGameServer(const Numbers& winners);
    void SendEffects(const Ptr<room::Player>& late);

    Routine NetSendFightEnd();
    Routine FreePlayer();

    std::vector<Ref<Transform>> starts_;
    bool isRoundEnd_ = false;
    /// Whether this machine, as the master, has decided the battle. `isGameEnd` is also true on a machine whose player has given up or has
    /// been told the end.
    bool isDoFightEnd_ = false;
    bool isTargetLost_ = false; // true: somebody has died whom the players had to protect
    bool hasStage_ = false;
    RoutineHandle returning_;
    double clockAt_ = -1; // the room's time at the last update of the battle's clock
    int32_t pingSteps_ = 0;
    bool hasTeamBossUI_ = false;
    int32_t teamBossRankType_ = -1;
    double teamBossUITime_ = -1;
    int32_t ownNumber_ = -1;
    /// What this machine notes of a player. Times are those of the real clock.
    struct Notes {
        std::map<int32_t, double> hitBy; // time of the last hit by each other player
        double awaySince = -1; // time at which the loss of the player's connection was noticed; -1 while there is one
        bool isLate = false; // true: the player has requested the present state of the battle
        double toldAt = -1e9; // time at which the state was last sent
        int32_t notices = 0; // number of notices that the player has left or come back
        bool isPaying = false; // true: the game server hasn't confirmed a paid revival yet
    };
    std::map<int32_t, Notes> notes_; // by the player's number
    Numbers win_, loss_; // winners and losers who haven't confirmed the end yet
};

/// MESSAGESHOWKILLERINFO: a hero has died. Without a killer, it was a trap.
struct KillerInfoMessage {
    Ptr<NetPlayerInfo> killer, died;
};

/// MESSAGESHOWRESURRECTIONTIME: seconds since a player's hero has died, and until it is revived.
struct ResurrectionTimeMessage {
    int32_t playerId = 0, diedTime = 0, countdown = 0;
};

}
