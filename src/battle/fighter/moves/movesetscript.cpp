/*
 * Turns the set of moves of a stance into what a fighter plays: its own move objects, registered
 * clips and button bindings. Initialize finds the components first, since everything else reaches
 * the fighter's data through them, and then loads the starting stance with ChangeMoveStances. That
 * method copies settings, creates the moves, registers their clips and adds the cinematic moves,
 * in this order. The queries at the end look up the resulting lists, and InstantiateMove makes the
 * copy that is actually played.
 */
#include "battle/fighter/moves/movesetscript.h"

#include "battle/actors/stageobject.h"
#include "battle/fighter/characterinfo.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/skillbinding.h"
#include "battle/input/ostrelcontroller.h"

#include "core/log.h"
#include "platform/gameobject.h"

DESCRIBE(M::MoveSetScript)
REMOTE(M::MoveSetScript, RumqRPC_SetAnimationSpeed, Owner, std::string, float)

namespace M {

using Enums::ButtonPress, Enums::CombatStances, Enums::WrapMode;

// Setup

void MoveSetScript::SetComponent()
{
    // Each search runs only while its reference is empty, so repeated calls keep the components
    // already found.
    if (!ctroScript_)
        ctroScript_ = object->Find<ControlsScript>();
    if (!own_)
        own_ = object->Find<BaseClass::StageObject>();
    if (!anmorphControl_)
        anmorphControl_ = object->Find<AnmorphControl>();
    if (!anmorphControl_)
        anmorphControl_ = object->Add<AnmorphControl>();
}

CharacterInfo& MoveSetScript::Info() const { return ctroScript_->Info(); }

void MoveSetScript::Initialize()
{
    SetComponent();
    // With None as the current stance, ChangeMoveStances can't return early, even if the fighter
    // was in its starting stance before.
    Info().currentCombatStance(CombatStances::None);
    ChangeMoveStances(Info().combatStance);
    anmorphControl_->SetMirror(false);
}

void MoveSetScript::ChangeMoveStances(CombatStances newStance)
{
    CharacterInfo& info = Info();
    if (newStance == info.currentCombatStance())
        return;
    const auto found = std::ranges::find(info.moves, newStance, &MoveSetData::combatStance);
    // The fighter then keeps its present moves and stance, as nothing has been changed yet.
    if (found == info.moves.end())
        return;
    const Ptr<MoveSetDataScriptableObj> set = found->runtimeMoveSetData();
    // Points into the set and shares its ownership, so the set lives as long as basicMoves does.
    basicMoves = Ptr<BasicMoves>(set, &set->basicMoves);
    TakeEffects(*set);
    MakeMoves(*set);
    FillMoves();
    // Must come after FillMoves, which clears the animation data before it registers clips.
    MakeCinematics(*set);
    info.currentCombatStance(newStance);
    // The order matters: the search for a move takes the first one that fits the buttons and may
    // start.
    MoveChoice::Sort(moves);
}

/// Copies the settings of the set that apply to the whole fighter.
void MoveSetScript::TakeEffects(const MoveSetDataScriptableObj& set)
{
    CharacterInfo& info = Info();
    info.useHitRecoverBreakerEffect = set.useHitRecoverBreakerEffect;
    info.hitRecoverBreakerEffect = set.hitRecoverBreakerEffect;
    info.overrideFalldownEffect = set.overrideFalldownEffect;
    info.FallDownLowEffect = set.FallDownLowEffect;
    info.FallDownHightEffect = set.FallDownHightEffect;
    info.canUseInGameEvent = set.basicMoves.canUseInGameEvent;
    info.canUseSlowMotionEffect = set.basicMoves.canUseSlowMotionEffect;
    info.canUseAlterSceneBackGround = set.basicMoves.canUseAlterSceneBackGround;
    info.canUseCinematicOptions = set.basicMoves.canUseCinematicOptions;
}

/// Creates the moves of a stance. Those without a clip are stored as disabled, so that the user interface can show that.
void MoveSetScript::MakeMoves(const MoveSetDataScriptableObj& set)
{
    moves.clear();
    withoutClip_.clear();
    for (const MoveInfo& templet : set.attackMoves) {
        // Finds only moves already created in this loop. If the set lists A, B and A, all with
        // clips, the second A is logged and skipped.
        if (GetMove(templet.moveName))
            spdlog::error("two moves of '{}' are named {}; the first one stays", set.name, templet.moveName);
        else if (anmorphControl_->FindClip(templet.animationClip))
            moves.push_back(templet.Allocate());
        else
            withoutClip_.insert(templet.moveName);
    }
    BindSkills(moves, Info().fightRoleVo.get());
}

/// Creates the moves that buttons can't start: entrance, exit, replacing another hero, victory and defeat.
void MoveSetScript::MakeCinematics(const MoveSetDataScriptableObj& set)
{
    const auto make = [&](const Ptr<MoveInfo>& templet, const char* name) -> Ptr<MoveInfo> {
        if (!templet)
            return nullptr;
        const auto made = templet->Allocate();
        // The clip is registered under the same fixed name, so the move's name also identifies its
        // animation, whatever the definition calls it.
        made->moveName = name;
        AttachAnimation(made->animationClip, name, made->animationSpeed, made->wrapMode);
        return made;
    };
    intro = make(set.cinematicIntro, "Intro");
    outro = make(set.cinematicOutro, "Outro");
    substitution = make(set.substitution, "Substitution");
    victory = make(set.victory, "Victory");
    failure = make(set.failure, "Failure");
}

void MoveSetScript::ClearMoveSetScriptData()
{
    // The basic animation ends first, while the data it refers to still exists. The current stance
    // stays recorded, so loading the same stance again takes Initialize, which resets it.
    EndBasicMove();
    ClearLastButtonSequence();
    basicMoveList_.clear();
    invalidMoveHashSet.clear();
    withoutClip_.clear();
    slotDict.clear();
    moves.clear();
    intro = outro = substitution = victory = failure = nullptr;
    basicMoves = nullptr;
}

// Clips

/// Registers a clip under this name. Returns false if there is no such clip for the figure's skeleton.
bool MoveSetScript::AttachAnimation(const std::string& clip, std::string name, float speed, WrapMode wrapMode)
{
    const motion::Clip* found = anmorphControl_->FindClip(clip);
    if (found)
        anmorphControl_->AddClip(*found, std::move(name), speed, wrapMode);
    return found;
}

/// Registers the clips of all moves and the buttons that start them.
void MoveSetScript::FillMoves()
{
    anmorphControl_->DoAwake();
    anmorphControl_->ClearData();
    anmorphControl_->defaultTransitionDuration = Info().blendingTime;
    anmorphControl_->defaultWrapMode = WrapMode::Once;
    // Without an idle clip, no default clip is set here.
    if (const motion::Clip* idle = anmorphControl_->FindClip(basicMoves->idle.clip1))
        anmorphControl_->SetDefaultClip(*idle, "Default", basicMoves->idle.animationSpeed, WrapMode::Loop);
    for (const Ptr<MoveInfo>& move : moves) {
        // Registered under the name of the move, not of the clip, so two moves can use one clip at
        // different speeds.
        AttachAnimation(move->animationClip, move->moveName, move->animationSpeed, move->wrapMode);
        for (const auto* buttons : { &move->buttonSequence, &move->buttonExecution })
            AddInputs(*buttons);
    }
    FillBasicMoves();
}

/// Adds the bindings of the buttons that a move uses. Directions need none, as they come from the axes of the stick.
void MoveSetScript::AddInputs(const std::vector<ButtonPress>& buttons)
{
    for (const ButtonPress button : buttons) {
        // Relies on the enumeration listing the directions first, up to Down.
        if (button <= ButtonPress::Down || button == ButtonPress::RotateLeft || button == ButtonPress::RotateRight)
            continue;
        // Built once and shared by all fighters, which is why each controller below gets a clone.
        static const std::vector<Ptr<InputReferences>> inputs = StandardInputs();
        const auto found = std::ranges::find(inputs, button, [](const auto& input) { return input->engineRelatedButton; });
        if (found != inputs.end())
            ctroScript_->Input()->AddNewInput((*found)->Clone());
    }
}

/// Registers the clips of the basic animations. The idle clip replaces missing ones of falling and landing.
void MoveSetScript::FillBasicMoves()
{
    // Must precede the loop below, which leaves out animations without a first clip. The change
    // goes into the runtime copy of the set, not into the definition.
    for (BasicMoveInfo* basicMove : { &basicMoves->fallStraight, &basicMoves->landing }) {
        if (!basicMove->Exists())
            basicMove->clip1 = basicMoves->idle.clip1;
    }
    basicMoveList_.clear();
    for (BasicMoveInfo* basicMove : basicMoves->All()) {
        // The first clip decides: if it is missing, clips 2 to 6 aren't registered either.
        if (!AttachAnimation(basicMove->clip1, basicMove->name, basicMove->animationSpeed, basicMove->wrapMode))
            continue;
        // These are plain pointers into basicMoves, so the list must be cleared or refilled
        // whenever basicMoves changes.
        basicMoveList_.push_back(basicMove);
        const bool isIdle = basicMove == &basicMoves->idle;
        // Missing clips among these are skipped. Extra idle clips play once, whereas the first
        // keeps its own wrap mode.
        for (int32_t clip = 2; clip <= 6; ++clip) // a basic animation has up to six clips
            AttachAnimation(
                basicMove->ClipOf(clip), basicMove->NameOf(clip), basicMove->animationSpeed, isIdle ? WrapMode::Once : basicMove->wrapMode);
    }
}

// Queries

Ptr<MoveInfo> MoveSetScript::GetMove(std::string_view moveName) const
{
    // Returns the stored definition itself, not a copy, so changes to it affect later plays.
    const auto found = std::ranges::find(moves, moveName, [](const Ptr<MoveInfo>& move) -> std::string_view { return move->moveName; });
    return found == moves.end() ? nullptr : *found;
}

bool MoveSetScript::IsValidMove(std::string_view moveName) const
{
    // Tests only the two lists of excluded names, so a name that no move has counts as valid.
    // Callers that need the move to exist must also look it up.
    return !invalidMoveHashSet.contains(moveName) && !withoutClip_.contains(moveName);
}

int32_t MoveSetScript::GetSlot(const MoveInfo* move) const
{
    // A null move is treated like one without a button and gives -1.
    const auto found = move ? slotDict.find(move->moveName) : slotDict.end();
    return found == slotDict.end() ? -1 : found->second;
}

Ptr<MoveInfo> MoveSetScript::InstantiateMove(const Ptr<MoveInfo>& currentMove, const Ptr<MoveInfo>& move)
{
    if (!move)
        return nullptr;
    // A looping move that is started again goes on with its running copy and so keeps its
    // progress. In all other cases, a fresh copy starts from the definition.
    return currentMove && currentMove->canLoopMove && currentMove->moveName == move->moveName ? currentMove : move->Allocate();
}

}
