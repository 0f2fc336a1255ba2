#pragma once

#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movechoice.h"
#include "battle/fighter/moves/movesetdata.h"

#include "platform/component.h"

#include <optional>
#include <set>

namespace M {

class ControlsScript;

namespace BaseClass {
class StageObject;
}

/// How to play a basic animation. Values that aren't set are taken from the animation.
struct BasicPlay {
    enum class Speed : int32_t { Keep, Set, SetNormalized };

    std::string clipName; // name of one of the animation's clips
    std::optional<float> blendingTime;
    bool replay = true; // true: starts again if it is already playing
    std::optional<bool> hideHitBoxes;
    Speed autoSpeed = Speed::Keep;
    float speed = 1;
};

/// The moves of a fighter in its present stance. Determines which move the buttons start, and plays the clips. It belongs to the fighter's
/// ControlsScript, which calls it in each physics step. `moves` contains the definitions; each play of a move uses a copy.
class MoveSetScript : public Component {
public:
    // Setup

    /// Loads the moves of the stance in which the fighter begins.
    void Initialize();
    /// Finds or creates the components that this one works with.
    void SetComponent();
    /// Changes the stance. Does nothing if the fighter is in that stance already, or has no moves for it. Each stance keeps its own
    /// cooldowns.
    void ChangeMoveStances(Enums::CombatStances newStance);
    void ClearMoveSetScriptData();

    // Queries

    /// Returns the move with this name, or null.
    Ptr<MoveInfo> GetMove(std::string_view moveName) const;
    bool HasMove(std::string_view moveName) const { return bool(GetMove(moveName)); }
    /// Whether the move hasn't been disabled and has a clip.
    bool IsValidMove(std::string_view moveName) const;
    bool IsValidMove(const MoveInfo* move) const { return move && IsValidMove(move->moveName); }
    /// The number of the skill button for this move, or -1.
    int32_t GetSlot(const MoveInfo* move) const;
    // Each call returns a new copy of the move, or null.
    Ptr<MoveInfo> GetIntro() const { return InstantiateMove(nullptr, intro); }
    Ptr<MoveInfo> GetOutro() const { return InstantiateMove(nullptr, outro); }
    Ptr<MoveInfo> GetSubstitution() const { return InstantiateMove(nullptr, substitution); }
    Ptr<MoveInfo> GetVictory() const { return InstantiateMove(nullptr, victory); }
    Ptr<MoveInfo> GetFailure() const { return InstantiateMove(nullptr, failure); }
    /// Returns a copy of the move for one play. If the same move is running and can loop, returns the running one.
    static Ptr<MoveInfo> InstantiateMove(const Ptr<MoveInfo>& currentMove, const Ptr<MoveInfo>& move);

    // Starting moves

    /// Returns the move that these buttons start now, or null. `charge` is the number of seconds for which they were held.
    Ptr<MoveInfo> GetMove(const std::vector<Enums::ButtonPress>& buttonPress, float charge, const Ptr<MoveInfo>& currentMove,
        MoveChoice::Input inputState, bool forceExecution = false);
    /// Tries again with a button that was pressed earlier and couldn't start a move then. The press isn't added to the history again.
    Ptr<MoveInfo> GetMoveAgain(Enums::ButtonPress button, const Ptr<MoveInfo>& currentMove) const;
    /// Returns the move that follows the running one without a button, or null.
    Ptr<MoveInfo> GetNextMove(const Ptr<MoveInfo>& currentMove) const;
    void ClearLastButtonSequence();

    /// Whether the move could start now, regardless of buttons. `opponent` may be null.
    bool ValidateMoveExecution(const MoveInfo* move, const Ref<BaseClass::StageObject>& opponent) const;
    /// Whether a behaviour tree may start the move now. A link then counts during all of its frames and shortly before them, even if it
    /// still waits for a hit.
    bool ValidateMoveExecutionAI(const MoveInfo* move, const Ref<BaseClass::StageObject>& opponent) const;

    /// Whether the fighter is in one of the states that the conditions list, such as standing or jumping, if they list any. With
    /// `bypassCrouchStance`, standing counts as each of them.
    bool ValidateMoveStances(
        const PlayerConditions& conditions, const BaseClass::StageObject& object, bool bypassCrouchStance = false) const;
    /// Whether the fighter plays one of the basic animations that the conditions list, if they list any.
    bool ValidadeBasicMove(const PlayerConditions& conditions, const BaseClass::StageObject& object) const;
    /// Whether the conditions for the fighter's other moves are met, such as that one was used shortly before.
    bool ValidadeConditionRequiredMoveInfo(const PlayerConditions& conditions, CharacterInfo* cInfo) const;

    /// Whether an open link leads to the move. With `ignoreConditions`, only links count that free it from its conditions.
    bool SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, bool ignoreConditions = false) const;
    /// Whether a link leads to the move and is open in `currentFrame`. If the link allows earlier presses, it counts as open shortly before
    /// its frames, too.
    bool SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, int32_t currentFrame) const;
    /// Whether the names contain the move, and it isn't disabled.
    bool SearchMove(std::string_view moveName, const std::vector<std::string>& moves) const;

    bool HasEnoughGauge(const MoveInfo* move) const;
    bool HasEnoughCD(std::string_view moveName) const;
    /// Whether a stored use of the move is left.
    bool HasEnoughTimes(std::string_view moveName) const;
    /// Whether the battle's rules assign blocking, or parrying, to this button.
    static bool CompareBlockButtons(Enums::ButtonPress button);
    static bool CompareParryButtons(Enums::ButtonPress button);

    // Basic animations, such as walking and falling

    /// Null if the fighter has no clip for this animation.
    BasicMoveInfo* GetBasicAnimationInfo(Enums::BasicMoveReference reference) const;
    /// Plays a basic animation. Does nothing if it has no clip.
    void PlayBasicMove(const BasicMoveInfo& basicMove, const BasicPlay& how = {});
    void PlayBasicMove(Enums::BasicMoveReference reference, const BasicPlay& how = {});
    bool IsBasicMovePlaying(const BasicMoveInfo& basicMove) const;
    /// Whether this is the name of one of the animation's clips.
    static bool IsInBasicMoveInfo(const BasicMoveInfo& basicMove, std::string_view clipName);
    /// Returns the name of the animation's clip with this number, or of its first clip if it doesn't exist.
    static std::string GetAnimationString(const BasicMoveInfo& basicMove, int32_t clipNum);
    /// Returns the name of the animation's clip that has the same number as another clip, such as 2 for "idle_2".
    static std::string GetAnimationString(const BasicMoveInfo& basicMove, std::string_view currentAnimation);
    /// Starts the sounds and effects of the basic animation that belong to its present frame. Called in each physics step.
    void UpdateCurrentBasicMove();

    // Clips

    AnmorphControl& anmorphControl() const { return *anmorphControl_; }
    bool IsAnimationPlaying(std::string_view animationName) const;
    bool AnimationExists(std::string_view animationName) const;
    float GetAnimationLengh(std::string_view animationName) const;
    /// Converts a frame of a move to a position in its clip from 0 to 1.
    static float GetAnimationNormalizedTime(int32_t animFrame, const MoveInfo* move);
    void PlayAnimation(std::string_view animationName, float blendingTime, float normalizedTime);
    void SetAnimationSpeed(float speed);
    void SetAnimationSpeed(std::string_view animationName, float speed);
    void SetAnimationNormalizedSpeed(std::string_view animationName, float normalizedSpeed);
    void RestoreAnimationSpeed();
    /// Handler of a call from the machine that controls the fighter.
    void RumqRPC_SetAnimationSpeed(std::string animationName, float speed) { SetAnimationSpeed(animationName, speed); }

    Ptr<BasicMoves> basicMoves; // null before a stance has been set
    std::vector<Ptr<MoveInfo>> moves; // in the order in which they are tried
    Ptr<MoveInfo> intro, outro, substitution, victory, failure;
    int32_t totalAirMoves = 0; // number of moves since the fighter left the ground
    float overrideNextBlendingValue = -1; // blending time for the next basic animation; -1: its own
    std::set<std::string, std::less<>> invalidMoveHashSet; // names of disabled moves
    std::map<std::string, int32_t, std::less<>> slotDict; // numbers of the skill buttons, by the names of the moves

private:
    CharacterInfo& Info() const;

    void TakeEffects(const MoveSetDataScriptableObj& set);
    void MakeMoves(const MoveSetDataScriptableObj& set);
    void MakeCinematics(const MoveSetDataScriptableObj& set);
    void FillMoves();
    void FillBasicMoves();
    bool AttachAnimation(const std::string& clip, std::string name, float speed, Enums::WrapMode wrapMode);
    void AddInputs(const std::vector<Enums::ButtonPress>& buttons);

    using Fits = bool(const MoveInfo&, const std::vector<ButtonSequenceRecord>&, MoveChoice::Input);
    Ptr<MoveInfo> FirstMove(const std::vector<Enums::ButtonPress>& buttonPress, const Ptr<MoveInfo>& currentMove,
        MoveChoice::Input inputState, Fits& fits, bool forceExecution) const;
    void Record(Enums::ButtonPress button, float charge, MoveChoice::Input inputState);
    bool MayStart(const MoveInfo& move, const MoveInfo* currentMove) const;
    bool MayFollow(const MoveInfo& move, const MoveInfo* currentMove, bool forceExecution) const;
    bool CanBeAskedFor(const MoveInfo* move, const Ref<BaseClass::StageObject>& opponent) const;
    bool IsAffordable(const MoveInfo& move) const;
    bool Follows(const MoveInfo& move, const MoveInfo* currentMove) const;
    bool MeetsConditions(const MoveInfo& move, const Ref<BaseClass::StageObject>& target, bool bypassCrouchStance) const;

    static int32_t GetAnimationClipNum(std::string_view clipName);
    float TakeBlendingTime(const BasicMoveInfo& basicMove);
    void Track(const BasicMoveInfo& basicMove, std::string clipName);
    void EndBasicMove();
    void StopSounds(BasicMoveInfo& basicMove) const;
    void BeginPass(BasicMoveInfo& basicMove, const AnimationData& playing) const;
    void OpenWindows(const BasicMoveInfo& basicMove) const;
    void CastEffects(BasicMoveInfo& basicMove) const;

    Ref<ControlsScript> ctroScript_;
    Ref<BaseClass::StageObject> own_; // the fighter itself
    Ref<AnmorphControl> anmorphControl_;
    std::vector<ButtonSequenceRecord> lastButtonPresses_; // history of pressed buttons, oldest first
    double lastTimePress_ = 0;
    std::set<std::string, std::less<>> withoutClip_; // names of moves that can't be played, as their clip is missing
    std::vector<BasicMoveInfo*> basicMoveList_; // the animations in `basicMoves` that have a clip

    // The current basic animation
    std::optional<BasicMoveInfo> currentPlayBasicMove_;
    std::string currentPlayBasicMoveClipName_;
    bool isCurrentPlayBasicMoveInState_ = false;
    int32_t currentPlayBasicMoveTimesPlayed_ = 0;
};

}
