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

/// Manages a battle: its fighters, its clock, its beginning and its end. It is loaded from an asset pack and destroyed after the battle.
/// Its state INITIALIZE loads the stage and starts the fight. After that, the manager reacts to the clock and to messages from fighters.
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

    /// Loads the manager with this template for the battle in GameInfo. Shows the loading screen, whose progress the manager then
    /// continues. If the template doesn't exist, the battle is cancelled.
    static void LoadBattleScene(const std::string& manager);
    /// Cancels a battle that can't be loaded, and shows a notice. Players who are still in the town stay there; others return to it.
    static void GiveUp(const std::string& notice, bool isInTown);

    // Setup, in the order of the calls

    /// Creates the battle's services, and reads rules, clock and start points. The stage must be loaded already.
    virtual void InitBattle();
    /// Creates one of the player's heroes, and the one whom this hero can summon to take its place.
    virtual Ref<Player> InitPlayer(const std::string& templet, const Ptr<FightRoleVo>& data);
    /// Creates the player's lieutenant. It stays hidden until the player calls it.
    virtual Ref<Player> InitLieutenantPlayer(const std::string& templet, const Ptr<FightRoleVo>& data);
    /// Creates a hero of another player, whom the computer controls with the behaviour tree `ai`.
    virtual Ref<Player> InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai);
    // For fighters that are already in the scene
    virtual void InitFriend(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai);
    virtual void InitEnemy(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai, bool isInvincible);
    virtual void InitSummoner(Character& master, Character& summoned, const Ptr<FightRoleVo>& data, const std::string& ai);
    /// Moves the camera to its start point, from where it looks at that of the player's side.
    virtual void InitCameraPosition();
    /// Finds the start points of the player's side and of the camera. With `nextScene`, those of the next scene that the battle moves to.
    virtual void GetSceneInfo(bool nextScene);
    /// Plays the plot of the first wave before the fight. `onStart` is called when the plot begins, and `onEnd` when it has ended or if
    /// there is none.
    virtual Routine StartWaitPlayPlot(Action<> onStart, Action<> onEnd);
    /// Shows cinema bars and the fighter's name instead of the user interface during its entrance. Called again with false at its end.
    static void Introduce(Character& fighter, bool isEntering);
    /// Sends a message to the stage's stories. If that starts a dialogue, waits until it has ended.
    Routine TellAndListen(std::string message);
    virtual void OnStartBattle() { Start(StartBattle()); }

    // The hero whom the player controls

    /// Gives the player control over this hero, whom the camera then follows.
    virtual void SetPlayerController(const Ref<Player>& hero);
    /// Changes to the hero with this index in `players`. Returns false if that isn't possible now.
    virtual bool SubstitutionPlayer(int32_t index);
    /// Replaces the main hero by the one whom it can summon, if the pause after the last change is over. That hero takes over its life
    /// and energy.
    virtual void SummonPlayer(bool playSubstitution);
    /// The same without that pause. Both heroes must be alive, and the main hero needs rage.
    virtual void SummonPlayerImmediate(bool playSubstitution);
    /// Brings the main hero back, if the pause after the last change is over.
    virtual void SummonMainPlayer(bool playSubstitution);
    /// The same without that pause. Both heroes must be alive, and the main hero needs rage.
    virtual void SummonMainPlayerImmediate(bool playSubstitution);
    /// Returns the hero whom a main hero can summon, or null. Null as a parameter stands for the present main hero.
    Ref<Character> GetPlayerPet(const Ref<Character>& hero) const;
    /// The fighter on the field for a hero of `players`: the one that it has summoned in its place, or the hero itself. Both share one
    /// life.
    Ref<Player> FighterFor(const Ref<Player>& hero) const;
    /// Brings the lieutenant into the battle, and returns whether that was possible. It is possible only once.
    virtual bool CallLieutenant();
    /// Finds a free position beside a fighter for somebody whom it summons.
    virtual void SetSummonPos(
        const BattleStageObject& master, const BattleStageObject& summon, glm::vec3& place, glm::quat& rotation) const;
    /// Returns the hero's index in `players`, or -1. Null stands for the hero whom the player controls.
    int32_t GetPlayerIndex(const Ref<Character>& hero) const;

    /// Turns the camera to the target of a skill if it is outside of the picture.
    void LockCameraTargetOnAttack(CharacterInfo& fighter, Ptr<MoveInfo> move);
    /// During a skill, makes fighters transparent who stand close to the camera.
    void SetNearTransparent(CharacterInfo& fighter, Ptr<MoveInfo> move);

    /// Makes a player's hero invincible for a moment when it begins to roll.
    virtual void OnRollMoveEnter(CharacterInfo& fighter, Ptr<MoveInfo> move);

    // Time

    /// Starts the clock from 0 for a battle or its next round, and marks it as undecided. `seconds` is the time limit; 0 means none.
    virtual void SetGameTime(int32_t seconds);
    /// The remaining seconds, or -1 without a time limit.
    float GameTimeRemaining() const { return GameCountDown > 0 ? std::max(0.f, GameCountDown - GameRunTime) : -1; }

    // The end

    /// Whether the fight is decided: the last wave is over, no hero is left, the time is up, or somebody has died whose death loses the
    /// battle. From then on, the clock stands still, buttons do nothing and the winners lose no life. The battle ends a little later, after
    /// films and last moves.
    static bool IsDecided() { return IsValid() && (I()->disabledButton || I()->isGameEnd); }
    /// Called when all waves are over. Ends the battle, unless it takes place in a room or a dead enemy is still falling.
    void OnWavesOver();
    /// Ends the battle as a defeat because the player gives up.
    void FightFailureImmediate();
    /// Disables all traps, and all fighters except `stays`.
    static void CleanOtherStageObject(const Ref<BaseClass::StageObject>& stays);
    /// Removes all fighters from the lists of the battle, and the player's hero from the scene.
    void CleanPlayer();
    /// Removes a fighter from the lists of the battle.
    void CleanCharacter(const Character& fighter);
    void SetAllAI(bool isOn) const;
    void SetEnemyAI(bool isOn) const;

    /// Whether any hero of the player is alive. Always true unless every end of the battle counts as a victory.
    bool HasStandingHero() const;
    /// Whether the result screen may celebrate. A siege also counts as won when its time runs out, but then this is false.
    bool HasHeldOut() const;

    /// The state of all waves at the end of the battle. It is stored because the end request needs it after the spawners have been removed.
    struct WavesAtEnd {
        std::string left; // JSON with the enemies who were left, and the remaining life of the wounded
        std::map<int32_t, int32_t> status; // by spawnIndex; see SpawnManager::GetSpawnStatus
    };
    /// Returns that state. The first call stores it, so it must come at the end of the battle, before the waves are closed.
    const WavesAtEnd& GetWavesAtEnd();

    // Queries

    /// The start point of the player's side.
    const Ref<Transform>& PlayerInitializeTr() const { return playerStart_; }
    /// Returns the enemy with this id, or null if it isn't on the field.
    Ref<Character> GetEnemyById(int32_t id) const;
    /// Returns the first enemy of this type on the field, or null.
    Ref<Character> GetEnemyByType(int32_t type) const;
    /// The statistics of the first fighter with this id, or null.
    Ptr<CharacterBattleData> GetBattleData(int32_t id) const;

    std::vector<std::string> playerTemplet; // the heroes' templates
    Ref<Player> player, lastPlayer, mainPlayer, lieutenantPlayer;
    Players players; // the player's heroes, in the order of their buttons
    std::vector<std::pair<Ref<Character>, Ref<Character>>> playerPetDic; // main heroes, each with the hero whom it can summon
    bool hasSummonPlayer = false;
    Fighters allList, playerTeamList, opponentList, enemyList;
    std::vector<Ptr<CharacterBattleData>> AllBattleData;
    /// disabledButton: the fight is decided; use IsDecided to test that. isGameEnd: its end has begun, or the player leaves.
    /// isTimeEnd: the time limit is reached.
    bool disabledButton = false, isGameEnd = false, isTimeEnd = false;
    bool isCallLieutenantPlayer = false, isInSubstitution = false;
    /// isReadyStart: the loading screen may close. isReadyStartShowUI: the interface appears with that, and not only after an entrance.
    bool isReadyStart = false, isReadyStartShowUI = false;
    float GameRunTime = 0, GameShowTime = 0, GameCountDown = 0;
    int32_t totalDamage = 0; // damage dealt by the player's hero
    int32_t theLastBossHP = -999999;
    int32_t bossLifeLost = 0; // sum of the boss's losses; healing doesn't reduce it
    std::string currentSceneName;
    /// The loading screen that was chosen for this battle, or the usual one. Null on a battle server.
    static Ref<LoadProgressUI> LoadingScreen();
    /// Chooses the loading screen for this battle. An empty name means the usual one.
    static void SetLoadUI(const std::string& name);
    Ptr<LoadingProgressInfo> loadingBar; // progress of loading, up to 100
    StateManager<State, InGameManager> states;

    // Set by the template
    std::string mainPlayerEffect, petPlayerEffect; // effects at the return of the main hero, and at the arrival of a summoned one
    int32_t killNumber = 3; // a fighter's every third kill is followed by a comment
    float waitKillTime = 0.6f;
    // The last kill is shown in slow motion, and from the side.
    float lastKillFixedMirror = 0.12f; // speed of time
    float lastKillInToFixedMirrorTime = 0.1f, lastKillFixedMirrorDuration = 0.8f, lastKillOutToFixedMirrorTime = 0.5f;
    float lastKillLineAngle = -70, lastKillMinAngle = -90, lastKillTurnAngle = 140; // degrees
    float lastKillRadius = 6, lastKillPitch = 14; // distance and pitch of the camera
    /// The name of this battle's music: that of the stage, that of the chapter, or the usual one.
    std::string Music() const;
    std::string bgm; // music for stages without their own

protected:
    /// Adds the states and starts loading.
    virtual void Initialize();
    virtual Routine StartBattle();
    /// Starts the music, and sets up the camera and the player's first hero.
    void BeginBattle();
    /// Starts the normal course of the battle, and shows objects that were hidden until now.
    void OpenFight();
    /// Records the values of the heroes at the beginning for the battle's report.
    void CheckGameRunBaseInfo();
    /// Sends a message that the stage's stories may wait for.
    void Tell(const std::string& message) const;
    /// Shows an effect on the screen for the last kill of the battle.
    virtual Routine ShowKillEffect();
    /// Makes all fighters who target the old hero target the new one.
    void AimAtInstead(const Player& before, const Player& now) const;
    /// Replaces the present hero by another one, who takes over its life and energy.
    void TakeOver(const Ref<Player>& hero, bool playSubstitution, const std::string& effect);
    bool MayChangeHero() const;
    /// Sets the name and face that dialogues use for the player to those of this hero.
    virtual void UpdatePlayerDialogue(const Player& hero);
    virtual Routine SubstitutionPlayer(Ref<Player> hero, glm::vec3 place, glm::quat rotation, bool playSubstitution);
    /// Ends the battle and shows its result. In spite of its name, `doClean` means that the waves were already stopped and the field was
    /// cleared, so that this isn't done again.
    virtual Routine FightEndImmediate(bool isWin, bool doClean);
    /// Creates a hero from a template at the start position, with the equipment and looks that its player has chosen. It stays hidden
    /// until it is activated. Returns null if there is no such template or no start position.
    Ref<Player> MakeHero(
        const std::string& templet, const Ptr<FightRoleVo>& data, BaseClass::StageObjectTag tag, const std::string& externalAI);
    /// Assigns the hero's skills to buttons, and disables the moves of those that can't be used.
    virtual void SkillSkillMoveSlot(const FightRoleVo& data, Player& hero);
    /// Waits until the hero's current move has ended. Gives up if its frame doesn't change any more.
    Routine AwaitLastMove();
    /// Plays the victory or defeat animation of all heroes who are alive and on the field. If there are none, the camera shows the last
    /// hero instead.
    void ShowOutcome(bool isWin) const;
    /// Stops the spawners and hides the arrows. Each mode ends its battles in its own way, but must call this function and EndScenes. What
    /// every end of a battle needs belongs in one of these two.
    static void StopWaves();
    /// Ends dialogues and slow motion, which could otherwise last longer than the battle.
    void EndScenes() const;
    /// Requests the result panel. Returns false if nobody listens, as in tests without a user interface.
    bool ShowResult(bool isWin) const;
    /// Marks the fight as decided, and ends the battle some frames later, when running dialogues are over. `isPlayer` means that the player
    /// has lost, unless the mode has other rules for victory, and `timeEnd` that the time is up. `fighter` matters only if it is one whose
    /// death loses the battle. Reasons from several calls are collected.
    void Decide(const Ref<BattleStageObject>& fighter, bool isPlayer, bool timeEnd);
    /// Whether this is one of the player's heroes, or one whom they can summon.
    bool IsOwnHero(const Ref<Player>& fighter) const;
    /// Called when a hero of the player has died. The next living hero replaces it; without one, the battle is lost.
    void HeroIsGone(const Ref<Player>& fallen);
    /// Creates the navigation mesh for the scene that contains this object.
    static void MakeWalkable(Ref<GameObject> place);
    static void ShowDestroyEffect(const BattleStageObject& fighter);
    Routine BossAppear(Ref<Character> boss);

    Ref<Transform> playerStart_, cameraStart_;
    std::map<uint32_t, int32_t> killerDict_; // number of kills by the killer's object id

    // Handlers of messages from fighters
    virtual void OnCharacterHit(const Message& message);
    virtual void OnHitNumber(const Message& message);
    virtual void OnCombo(const Message& message);
    virtual void OnMoveFirstEnter(const Message& message);
    virtual void OnCharacterDied(const Message& message);
    virtual void OnCharacterStartDied(const Message& message);
    virtual void OnCharacterDestroy(const Message& message);
    virtual void OnSpawnItem(const Message& message);
    /// Called when the fight is decided. Stops clock and buttons; the battle itself ends when the last body has been removed.
    void MarkDecided() { disabledButton = true; }

    void OnCreate() override;
    void OnFrame() override;
    void OnStep() override;
    void OnDestroy() override;

private:
    void InitFighter(Character& fighter, const Ptr<FightRoleVo>& data, BaseClass::StageObjectTag tag);
    /// Whether all star missions would be passed with a victory. True for battles without missions.
    bool HasPassedMissions() const;
    Routine FightEndCheck();
    void DoDiedFixedMirror(GameObject& owner);
    Routine SlowDown(Ref<GameObject> owner);
    void LookAcross(const GameObject& owner);
    void LookNormally();
    /// Removes a fallen enemy from the field. The last one lies there until the words about the deciding blow have faded.
    Routine RemoveFallen(Ref<BattleStageObject> fallen);
    void OnHeroMove(CharacterInfo& hero, Ptr<MoveInfo> move);
    /// Copies life, energy, rage and death from a summoned hero back to its main hero.
    void TakeBackValues(const Ref<Player>& called);
    bool ReplaceFallen(const Ref<Player>& fallen);

    std::vector<Ref<Transform>> playerStarts_, cameraStarts_; // start points of all scenes so far
    size_t section_ = 0;
    bool doEndFixedMirror_ = false;
    Ref<BattleStageObject> lastFallen_; // whose death was shown as the last kill
    RoutineHandle killEffect_; // shows the words about it
    std::optional<WavesAtEnd> wavesAtEnd_;
    Ptr<Cameras::OverrideCameraSettingProperty> lastKillCamera_;
    RoutineHandle endCheck_;
    /// The reasons that were passed to Decide and haven't been handled yet.
    struct {
        bool isPlayer = false, timeEnd = false, isFinalTarget = false;
    } endReasons_;
};

/// Data of the messages MESSAGESSHOWTARTGAMEINFO and MESSAGESTARTGAME. The user interface shows the text and then calls `done`.
struct StartGameMessage {
    std::string name, condition;
    bool isShown = true;
    Action<> done;
};

/// MESSAGEFIGHTEND: requests the panel with the result of the battle.
struct FightEndMessage {
    bool isWin = false;
};

}
