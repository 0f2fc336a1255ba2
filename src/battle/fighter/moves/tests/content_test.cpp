#include "battle/fighter/moves/movesetdata.h"

#include "platform/motion/clip.h"
#include "platform/stage/lights.h"
#include "testing/game.h"

using namespace M;

namespace {

/// Returns whether an effect is a mark that announces an attack: red light on the ground at the beginning of a move.
bool IsMark(const MoveParticleEffect& effect, const stage::EffectPlan& shown)
{
    const auto isRed = [](const Keep<stage::Light>& light) { return light->color.r > 2 * std::max(light->color.g, light->color.b); };
    return effect.particleEffect.stickGround && effect.castingFrame <= 3 && std::ranges::any_of(shown.lights, isRed);
}

}

/// All sets of moves must be complete: clips exist and last as long as their moves, and moves only refer to others in the same set.
TEST_F(GameTest, EverySetOfMovesIsWhole)
{
    ASSERT_GE(moveSets.All().size(), 10u);
    for (const auto& [name, set] : moveSets.All()) {
        const bool isBeast = set->basicMoves.getHitAir.clip1 == "launched" && !set->basicMoves.blockEnabled;
        const auto clipOf = [&](const std::string& clip) { return motion::clips.Find((isBeast ? "beast." : "") + clip); };
        BasicMoves basic = set->basicMoves;
        for (const BasicMoveInfo* move : basic.All()) {
            for (int32_t clip = 1; clip <= 6; ++clip)
                EXPECT_TRUE(move->ClipOf(clip).empty() || clipOf(move->ClipOf(clip)))
                    << name << " " << move->name << " " << move->ClipOf(clip);
        }
        EXPECT_TRUE(basic.idle.Exists() && basic.standUp.Exists() && basic.diedFromStanding.Exists()) << name;

        std::vector<MoveInfo> moves = set->attackMoves;
        for (const auto& cinematic : { set->cinematicIntro, set->substitution, set->victory, set->failure }) {
            if (cinematic)
                moves.push_back(*cinematic);
        }
        const auto has = [&](const std::string& other) { return std::ranges::find(moves, other, &MoveInfo::moveName) != moves.end(); };
        for (const MoveInfo& move : moves) {
            const motion::Clip* clip = clipOf(move.animationClip);
            ASSERT_TRUE(clip) << name << " " << move.moveName << " " << move.animationClip;
            if (move.moveName != "Victory" && move.moveName != "Failure") // these poses stay until the battle closes
                EXPECT_LE(move.totalFrames, clip->seconds * 30 / std::abs(move.animationSpeed) + 0.01f)
                    << name << " " << move.moveName << " never ends";
            for (const MoveParticleEffect& effect : move.particleEffects) {
                const stage::EffectPlan* shown = stage::effects.Find(effect.particleEffect.templet);
                EXPECT_TRUE(!shown || !shown->isLoop || effect.particleEffect.duration > 0)
                    << name << " " << move.moveName << " leaves " << effect.particleEffect.templet << " for ever";
                EXPECT_FALSE(shown && IsMark(effect, *shown) && effect.endFrame < 0)
                    << name << " " << move.moveName << " leaves " << effect.particleEffect.templet << " there when the blow is broken off";
            }
            for (const std::string& previous : move.previousMoves)
                EXPECT_TRUE(has(previous)) << name << " " << move.moveName << " follows " << previous;
        }
    }
}
