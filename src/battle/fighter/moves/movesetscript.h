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

/// How a basic move is played. Whatever is left out follows from the move itself.
struct BasicPlay {
    enum class Speed : int32_t { Keep, Set, SetNormalized };

    std::string clipName; // one of the move's clips
    std::optional<float> blendingTime;
    bool replay = true; // from the beginning, if it plays already
    std::optional<bool> hideHitBoxes;
    Speed autoSpeed = Speed::Keep;
    float speed = 1;
};

/// A fighter's moves: those of its present stance, which of them follows from the buttons, and the clips of all of them.
///
/// It stands on the fighter beside its controller, which asks it in each physics step. `moves` are the stance's own copies;
/// what a caller is given to play is a copy of those.
class MoveSetScript : public Component {
public:
    // Set-up

    void Initialize();
    void SetComponent();
    /// Nothing happens for the stance that it has, and for one without moves. Cooldowns belong to a stance and stay.
    void ChangeMoveStances(Enums::CombatStances newStance);
    void ClearMoveSetScriptData();

    // Which moves there are

    /// Null when there is none of that name.
    Ptr<MoveInfo> GetMove(std::string_view moveName) const;
    bool HasMove(std::string_view moveName) const { return bool(GetMove(moveName)); }
    /// Whether nobody has disabled it.
    bool IsValidMove(std::string_view moveName) const;
    bool IsValidMove(const MoveInfo* move) const { return move && IsValidMove(move->moveName); }
    /// The button that shows it, or -1.
    int32_t GetSlot(const MoveInfo* move) const;
    // Fresh copies, or null.
    Ptr<MoveInfo> GetIntro() const { return InstantiateMove(nullptr, intro); }
    Ptr<MoveInfo> GetOutro() const { return InstantiateMove(nullptr, outro); }
    Ptr<MoveInfo> GetSubstitution() const { return InstantiateMove(nullptr, substitution); }
    Ptr<MoveInfo> GetVictory() const { return InstantiateMove(nullptr, victory); }
    Ptr<MoveInfo> GetFailure() const { return InstantiateMove(nullptr, failure); }
    /// A copy to play; but a move that may loop, asked for while it runs, is the running one.
    static Ptr<MoveInfo> InstantiateMove(const Ptr<MoveInfo>& currentMove, const Ptr<MoveInfo>& move);

    // Which move starts now

    /// The move that these buttons start, or null. `charge` tells for how many seconds they were held.
    Ptr<MoveInfo> GetMove(const std::vector<Enums::ButtonPress>& buttonPress, float charge, const Ptr<MoveInfo>& currentMove,
        MoveChoice::Input inputState, bool forceExecution = false);
    /// The same for a button that went down a moment ago and started nothing then. It counts as one press.
    Ptr<MoveInfo> GetMoveAgain(Enums::ButtonPress button, const Ptr<MoveInfo>& currentMove) const;
    /// The move that follows a running one by itself, or null.
    Ptr<MoveInfo> GetNextMove(const Ptr<MoveInfo>& currentMove) const;
    void ClearLastButtonSequence();

    /// Whether it may start now, without any buttons. The opponent may be null.
    bool ValidateMoveExecution(const MoveInfo* move, const Ref<BaseClass::StageObject>& opponent) const;
    /// The same for fighters that think for themselves: a link counts from its first frame on, also one that waits for a hit.
    bool ValidateMoveExecutionAI(const MoveInfo* move, const Ref<BaseClass::StageObject>& opponent) const;

    bool ValidateMoveStances(
        const PlayerConditions& conditions, const BaseClass::StageObject& object, bool bypassCrouchStance = false) const;
    bool ValidadeBasicMove(const PlayerConditions& conditions, const BaseClass::StageObject& object) const;
    bool ValidadeConditionRequiredMoveInfo(const PlayerConditions& conditions, CharacterInfo* cInfo) const;

    /// Among links that are open now.
    bool SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, bool ignoreConditions = false) const;
    /// Among links whose window, or the time shortly before it, holds the frame.
    bool SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, int32_t currentFrame) const;
    bool SearchMove(std::string_view moveName, const std::vector<std::string>& moves) const;

    bool HasEnoughGauge(const MoveInfo* move) const;
    bool HasEnoughCD(std::string_view moveName) const;
    bool HasEnoughTimes(std::string_view moveName) const;
    /// Whether the battle's settings block, or parry, with this button.
    static bool CompareBlockButtons(Enums::ButtonPress button);
    static bool CompareParryButtons(Enums::ButtonPress button);

    // Basic moves

    /// Null when the fighter has no clip for it.
    BasicMoveInfo* GetBasicAnimationInfo(Enums::BasicMoveReference reference) const;
    /// One without a clip plays nothing.
    void PlayBasicMove(const BasicMoveInfo& basicMove, const BasicPlay& how = {});
    void PlayBasicMove(Enums::BasicMoveReference reference, const BasicPlay& how = {});
    bool IsBasicMovePlaying(const BasicMoveInfo& basicMove) const;
    /// Whether it is the name of one of the move's clips.
    static bool IsInBasicMoveInfo(const BasicMoveInfo& basicMove, std::string_view clipName);
    /// The name of that clip of the move, or of its first when it has no such clip.
    static std::string GetAnimationString(const BasicMoveInfo& basicMove, int32_t clipNum);
    /// The same for the number at the end of another clip's name.
    static std::string GetAnimationString(const BasicMoveInfo& basicMove, std::string_view currentAnimation);
    /// Casts what belongs to the frames of the basic move that plays. Comes in each physics step.
    void UpdateCurrentBasicMove();

    // Clips

    AnmorphControl& anmorphControl() const { return *anmorphControl_; }
    bool IsAnimationPlaying(std::string_view animationName) const;
    bool AnimationExists(std::string_view animationName) const;
    float GetAnimationLengh(std::string_view animationName) const;
    /// Where a move's clip begins so that it is in that frame.
    static float GetAnimationNormalizedTime(int32_t animFrame, const MoveInfo* move);
    void PlayAnimation(std::string_view animationName, float blendingTime, float normalizedTime);
    void SetAnimationSpeed(float speed);
    void SetAnimationSpeed(std::string_view animationName, float speed);
    void SetAnimationNormalizedSpeed(std::string_view animationName, float normalizedSpeed);
    void RestoreAnimationSpeed();
    /// A call of the room.
    void RumqRPC_SetAnimationSpeed(std::string animationName, float speed) { SetAnimationSpeed(animationName, speed); }

    Ptr<BasicMoves> basicMoves; // null before there is a stance
    std::vector<Ptr<MoveInfo>> moves; // the first that fits the buttons starts
    Ptr<MoveInfo> intro, outro, substitution, victory, failure;
    int32_t totalAirMoves = 0; // since the fighter left the ground
    float overrideNextBlendingValue = -1; // of the next basic move; -1 is none
    std::set<std::string, std::less<>> invalidMoveHashSet; // disabled moves
    std::map<std::string, int32_t, std::less<>> slotDict; // skill buttons by move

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
    std::vector<ButtonSequenceRecord> lastButtonPresses_; // the oldest first
    double lastTimePress_ = 0;
    std::set<std::string, std::less<>> withoutClip_; // moves of this stance that can't be played
    std::vector<BasicMoveInfo*> basicMoveList_; // those of `basicMoves` that have a clip

    // The basic move that plays
    std::optional<BasicMoveInfo> currentPlayBasicMove_;
    std::string currentPlayBasicMoveClipName_;
    bool isCurrentPlayBasicMoveInState_ = false;
    int32_t currentPlayBasicMoveTimesPlayed_ = 0;
};

}
