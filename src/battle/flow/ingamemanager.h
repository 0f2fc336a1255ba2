#pragma once

#include "battle/fighter/player.h"

#include "core/fixedmirror.h"
#include "core/messagebus.h"
#include "core/statemachine.h"

class LoadProgressUI;
struct LoadingProgressInfo;

namespace M::Battle {

namespace Cameras {
struct OverrideCameraSettingProperty;
}

/// Runs a battle: its fighters, its clock, and how it begins and ends. It stands in a pack of its own and lives as long as the battle.
///
/// The state INITIALIZE loads the stage through the operations of this class and starts the fight. From then on the manager only
/// answers: to the clock, and to what fighters tell over the message bus.
class InGameManager : public BaseINetSingleton<InGameManager> {
public:
    enum class State : int32_t {
        NONE,
        INITIALIZE,
        STARTGAMECOUNTDOWN,
        LOADNEWSCENE,
        INBATTLE,
        PlayerMoveToIntro,
        START,
        WaitingResurrection,
        GAME_OVER,
        SHOWSKILLUIEFFECT
    };
    using Fighters = std::vector<Ref<Character>>;
    using Players = std::vector<Ref<Player>>;

    /// Loads the manager of that template for the battle that GameInfo tells of, behind the loading screen, which is the manager's
    /// from then on. If there is none, the battle is given up.
    static void LoadBattleScene(const std::string& manager);
    /// The battle that is being loaded can't begin. Who still stands in town stays there; others go back.
    static void GiveUp(const std::string& notice, bool isInTown);

    // The beginning, in this order

    /// Services, rules, clock and start points. The stage stands already.
    virtual void InitBattle();
    virtual Ref<Player> InitPlayer(const std::string& templet, const Ptr<FightRoleVo>& data);
    virtual Ref<Player> InitLieutenantPlayer(const std::string& templet, const Ptr<FightRoleVo>& data);
    virtual Ref<Player> InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai);
    // For fighters that stand in the scene already
    virtual void InitFriend(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai);
    virtual void InitEnemy(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai, bool isInvincible);
    virtual void InitSummoner(Character& master, Character& summoned, const Ptr<FightRoleVo>& data, const std::string& ai);
    virtual void InitCameraPosition();
    /// Finds where the player's side and the camera begin. A battle that moves to its next scene goes on to the next such places.
    virtual void GetSceneInfo(bool nextScene);
    /// The plot of the first wave, which is told before the fight. `onStart` is called when it begins, `onEnd` when all is told, or at
    /// once without any.
    virtual Routine StartWaitPlayPlot(Action<> onStart, Action<> onEnd);
    /// Somebody enters with a move of their own: bars and a name take the place of the interface, which comes back afterwards.
    static void Introduce(Character& fighter, bool isEntering);
    /// Tells the stage's sequences a message. A conversation that one of them begins is heard to its end.
    Routine TellAndListen(std::string message);
    virtual void OnStartBattle() { Start(StartBattle()); }

    // The hero that the player plays

    virtual void SetPlayerController(const Ref<Player>& hero);
    /// False when the hero can't come now.
    virtual bool SubstitutionPlayer(int32_t index);
    /// The main hero hands over to the one that it can call, who takes its life and energy along.
    virtual void SummonPlayer(bool playSubstitution);
    virtual void SummonPlayerImmediate(bool playSubstitution);
    /// The main hero takes over again.
    virtual void SummonMainPlayer(bool playSubstitution);
    virtual void SummonMainPlayerImmediate(bool playSubstitution);
    /// Whom this main hero can call; null without one.
    Ref<Character> GetPlayerPet(const Ref<Character>& hero) const;
    /// Who fights for that hero of `players` now: whoever it has called in its place, or itself. Both share one life.
    Ref<Player> FighterFor(const Ref<Player>& hero) const;
    virtual bool CallLieutenant();
    /// A free place beside somebody.
    virtual void SetSummonPos(
        const BattleStageObject& master, const BattleStageObject& summon, glm::vec3& place, glm::quat& rotation) const;
    int32_t GetPlayerIndex(const Ref<Character>& hero) const;

    /// A skill whose target is out of the picture turns the camera to it.
    void LockCameraTargetOnAttack(CharacterInfo& fighter, Ptr<MoveInfo> move);
    /// During a skill, who stands right before the camera lets the view through.
    void SetNearTransparent(CharacterInfo& fighter, Ptr<MoveInfo> move);

    /// A player's hero who begins to roll can't be hit for a moment.
    virtual void OnRollMoveEnter(CharacterInfo& fighter, Ptr<MoveInfo> move);

    // Time

    /// 0 is no limit.
    virtual void SetGameTime(int32_t seconds);
    /// -1 without a limit.
    float GameTimeRemaining() const { return GameCountDown > 0 ? std::max(0.f, GameCountDown - GameRunTime) : -1; }

    // The end

    /// True from the moment that decides the fight: the last wave is over, no hero is left, the time is up, or a final target fell. The
    /// clock stands from then on, the buttons do nothing, and nothing takes the winners' life. The battle ends a little later, when films
    /// and last moves are over.
    static bool IsDecided() { return IsValid() && (I()->disabledButton || I()->isGameEnd); }
    /// Called when the last wave has ended.
    void OnWavesOver();
    /// The player gives up.
    void FightFailureImmediate();
    /// Leaves nobody but that one.
    static void CleanOtherStageObject(const Ref<BaseClass::StageObject>& stays);
    void CleanPlayer();
    void CleanCharacter(const Character& fighter);
    void SetAllAI(bool isOn) const;
    void SetEnemyAI(bool isOn) const;

    /// False when every hero of the player fell. Some battles count as won even then.
    bool HasStandingHero() const;
    /// Whether the result may celebrate. A siege counts as won also when its time runs out, but then it wasn't held.
    bool HasHeldOut() const;

    /// How the waves stood when the battle ended. The end request needs it when the spawners are long gone.
    struct WavesAtEnd {
        std::string left; // all who were still to come, and what life the others had
        std::map<int32_t, int32_t> status; // by the number of the spawner, see SpawnManager::GetSpawnStatus
    };
    /// Asked for the first time when the battle ends.
    const WavesAtEnd& GetWavesAtEnd();

    // Questions

    /// Where the player's side begins.
    const Ref<Transform>& PlayerInitializeTr() const { return playerStart_; }
    Ref<Character> GetEnemyById(int32_t id) const;
    Ref<Character> GetEnemyByType(int32_t type) const;
    /// What happened to the first fighter of that kind; null without one.
    Ptr<CharacterBattleData> GetBattleData(int32_t id) const;

    std::vector<std::string> playerTemplet; // the heroes' templates
    Ref<Player> player, lastPlayer, mainPlayer, lieutenantPlayer;
    Players players; // the player's heroes, by their buttons
    std::vector<std::pair<Ref<Character>, Ref<Character>>> playerPetDic; // main heroes, and whom each can call
    bool hasSummonPlayer = false;
    Fighters allList, playerTeamList, opponentList, enemyList;
    std::vector<Ptr<CharacterBattleData>> AllBattleData;
    bool disabledButton = false, isGameEnd = false, isTimeEnd = false; // whoever wants to know whether the fight is decided asks IsDecided
    bool isCallLieutenantPlayer = false, isInSubstitution = false;
    bool isReadyStart = false, isReadyStartShowUI = false;
    float GameRunTime = 0, GameShowTime = 0, GameCountDown = 0;
    int32_t totalDamage = 0; // by the played hero
    int32_t theLastBossHP = -999999;
    int32_t bossLifeLost = 0; // what blows took from the boss, even if it healed
    std::string currentSceneName;
    /// The loading screen of this battle: the one chosen for it, or the usual one. Null on a battle server.
    static Ref<LoadProgressUI> LoadingScreen();
    /// Until the battle is over. An empty name stands for the usual one.
    static void SetLoadUI(const std::string& name);
    Ptr<LoadingProgressInfo> loadingBar; // up to 100, while the battle is being loaded
    StateManager<State, InGameManager> states;

    // From the template
    std::string mainPlayerEffect, petPlayerEffect; // where the main hero comes back, and where a called one comes
    int32_t killNumber = 3; // every third victim of one fighter is commented on
    float waitKillTime = 0.6f;
    // The last blow: time slows down, and the camera looks across the line between the two.
    float lastKillFixedMirror = 0.12f; // the speed of time
    float lastKillInToFixedMirrorTime = 0.1f, lastKillFixedMirrorDuration = 0.8f, lastKillOutToFixedMirrorTime = 0.5f;
    float lastKillLineAngle = 70, lastKillMinAngle = -60, lastKillTurnAngle = 40; // degrees
    float lastKillRadius = 6, lastKillPitch = 14; // of the camera
    /// What this battle plays: the stage's own piece, the chapter's, or the usual one.
    std::string Music() const;
    std::string bgm; // without one of the stage's own

protected:
    /// Adds the states, and begins with loading.
    virtual void Initialize();
    virtual Routine StartBattle();
    /// The first steps of each start: music, camera and the hero that the player plays first.
    void BeginBattle();
    /// The fight goes on from here: whoever waited for it to say something appears.
    void OpenFight();
    /// The heroes as they begin, for the battle's report.
    void CheckGameRunBaseInfo();
    /// What sequences of the stage may wait for.
    void Tell(const std::string& message) const;
    /// The interface celebrates the last blow of the battle.
    virtual Routine ShowKillEffect();
    /// Whoever fights the hero who leaves fights the one who comes in its place.
    void AimAtInstead(const Player& before, const Player& now) const;
    /// The hero who comes in place of the present one.
    void TakeOver(const Ref<Player>& hero, bool playSubstitution, const std::string& effect);
    bool MayChangeHero() const;
    /// Conversations call the player by the name and the face of the hero that it plays.
    virtual void UpdatePlayerDialogue(const Player& hero);
    virtual Routine SubstitutionPlayer(Ref<Player> hero, glm::vec3 place, glm::quat rotation, bool playSubstitution);
    virtual Routine FightEndImmediate(bool isWin, bool doClean);
    /// The hero under a template's name, as its player has dressed it.
    Ref<Player> MakeHero(
        const std::string& templet, const Ptr<FightRoleVo>& data, BaseClass::StageObjectTag tag, const std::string& externalAI);
    /// Skills without a button, and those that can't be used.
    virtual void SkillSkillMoveSlot(const FightRoleVo& data, Player& hero);
    /// The last move of the hero is shown to its end, unless it hangs.
    Routine AwaitLastMove();
    /// Whoever of the player's heroes still stands there celebrates, or mourns.
    void ShowOutcome(bool isWin) const;
    /// No more enemies come, and no arrow points to any. Modes end their battles in ways of their own, but all of them call this and
    /// EndScenes: what every end has to do belongs into one of the two.
    static void StopWaves();
    /// Ends a conversation and slow motion, which may outlast the fight. Each end of a battle calls this, as StopWaves.
    void EndScenes() const;
    /// Shows the result over the last picture of the battle. Returns false if nobody listens, as in tests without an interface.
    bool ShowResult(bool isWin) const;
    /// Ends the fight in three frames, for all reasons given until then: this one fell, nobody is left to play, the time is over.
    void Decide(const Ref<BattleStageObject>& fighter, bool isPlayer, bool timeEnd);
    /// True for the player's heroes and for those whom they call.
    bool IsOwnHero(const Ref<Player>& fighter) const;
    /// The next living hero takes the place of the one that fell; without one the battle is lost.
    void HeroIsGone(const Ref<Player>& fallen);
    /// Fighters who think for themselves find their way over whatever stands fixed in the scene of that place.
    static void MakeWalkable(Ref<GameObject> place);
    static void ShowDestroyEffect(const BattleStageObject& fighter);
    Routine BossAppear(Ref<Character> boss);

    Ref<Transform> playerStart_, cameraStart_;
    std::map<uint32_t, int32_t> killerDict_; // victims, by their killer's identity

    // What fighters tell
    virtual void OnCharacterHit(const Message& message);
    virtual void OnHitNumber(const Message& message);
    virtual void OnCombo(const Message& message);
    virtual void OnMoveFirstEnter(const Message& message);
    virtual void OnCharacterDied(const Message& message);
    virtual void OnCharacterStartDied(const Message& message);
    virtual void OnCharacterDestroy(const Message& message);
    virtual void OnSpawnItem(const Message& message);
    /// The last opponent falls: the clock and the buttons stop, and the battle ends when the body is gone.
    void MarkDecided() { disabledButton = true; }

    void OnCreate() override;
    void OnFrame() override;
    void OnStep() override;
    void OnDestroy() override;

private:
    void InitFighter(Character& fighter, const Ptr<FightRoleVo>& data, BaseClass::StageObjectTag tag);
    /// All star missions, as if the battle were won. Without missions there is nothing to miss.
    bool HasPassedMissions() const;
    Routine FightEndCheck();
    void DoDiedFixedMirror(GameObject& owner);
    Routine SlowDown(Ref<GameObject> owner);
    void LookAcross(const GameObject& owner);
    void LookNormally();
    void OnHeroMove(CharacterInfo& hero, Ptr<MoveInfo> move);
    /// The main hero takes the values of the one that it called back, and dies with it.
    void TakeBackValues(const Ref<Player>& called);
    bool ReplaceFallen(const Ref<Player>& fallen);

    std::vector<Ref<Transform>> playerStarts_, cameraStarts_; // of all scenes so far
    size_t section_ = 0;
    bool doEndFixedMirror_ = false;
    std::optional<WavesAtEnd> wavesAtEnd_;
    Ptr<Cameras::OverrideCameraSettingProperty> lastKillCamera_;
    RoutineHandle endCheck_;
    /// What may end the battle. A check that replaces another one also has its reasons.
    struct {
        bool isPlayer = false, timeEnd = false, isFinalTarget = false;
    } endReasons_;
};

/// What the messages about the start hold: the interface shows it and calls `done`. `MESSAGESSHOWTARTGAMEINFO` and `MESSAGESTARTGAME`.
struct StartGameMessage {
    std::string name, condition;
    bool isShown = true;
    Action<> done;
};

/// MESSAGEFIGHTEND: the fight is over, and its result is to be shown.
struct FightEndMessage {
    bool isWin = false;
};

}
