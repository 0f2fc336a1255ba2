#include "presentation/scene/scenerenderinfo.h"

#include "battle/fighter/moves/effects.h"
#include "battle/flow/gameinfo.h"
#include "core/timemanager.h"
#include "data/dungeons/rows.h"
#include "platform/stage/set.h"
#include "presentation/camera/protectcameraclip.h"
#include "presentation/scene/storm.h"

DESCRIBE(M::Battle::Scene::SceneRenderInfo, isUnderWater)

namespace M::Battle::Scene {

namespace {

/// Returns the name of the scenery whose light and sky are used in elite and hard stages, or null for ordinary stages.
const char* AirOf(int32_t copyType)
{
    return copyType == Base_copy::TYPE_ELITE ? "Night" : copyType == Base_copy::TYPE_HARD ? "Storm" : nullptr;
}

}

/// Sets light and weather. Elite stages are fought at night, and hard ones in a storm.
void SceneRenderInfo::OnStart()
{
    if (!object->Find<Cameras::SeenWalls>())
        object->Add<Cameras::SeenWalls>();
    if (const char* name = GameInfo::fightSType ? AirOf(GameInfo::fightSType->fightStartType->copyType) : nullptr)
        air_ = stage::MakeScenery(stage::sceneries.Get(name)).air;
    const Ref<stage::Set> set = object->Find<stage::Set>();
    if (set && !isUnderWater && GameInfo::fightSType && GameInfo::fightSType->fightStartType->copyType == Base_copy::TYPE_HARD
        && !stage::MakeScenery(stage::sceneries.Get(set->scenery)).air.indoors)
        storm_ = object->Add<Storm>();
    if (set)
        set->weather = [self = Ref<SceneRenderInfo>(*this), before = set->weather](stage::Air& air) {
            if (self && self->air_ && !air.indoors)
                air = *self->air_;
            if (self && self->storm_)
                self->storm_->Flash(air);
            if (before)
                before(air);
            if (self)
                air.tint = self->colour_;
        };
}

void SceneRenderInfo::OnDisable() { colour_ = glm::vec4(0); }

void SceneRenderInfo::SetBackGroundColorTo(const GameObject& owner, const MoveAlterSceneBackGround& change)
{
    if (owner_ && owner_.Get() != &owner)
        return;
    owner_ = const_cast<GameObject&>(owner);
    change_.Stop();
    change_ = Start(Change(New<const MoveAlterSceneBackGround>(change)));
}

/// Fades the colour within `seconds`, but at most `most` seconds.
Routine SceneRenderInfo::Fade(glm::vec4 from, glm::vec4 to, float seconds, bool isUnscaled, float most)
{
    for (float passed = 0; passed < seconds;
        passed += isUnscaled ? M::Common::TimeManager::unscaledDeltaTime() : float(world.clock.Delta())) {
        if (passed >= most)
            co_return;
        colour_ = glm::mix(from, to, passed / seconds);
        co_await NextFrame();
    }
    colour_ = to;
}

/// Fades to another colour, keeps it for a while, and fades it out.
Routine SceneRenderInfo::Change(Ptr<const MoveAlterSceneBackGround> change)
{
    const glm::vec4 goal = change->fadeInToColor;
    co_await Fade(change->fadeInUseFromColor ? change->fadeInFromColor : glm::vec4(glm::vec3(goal), colour_.a), goal,
        change->fadeInTransition, change->fadeInUnScaleTime, change->fadeInDuration);
    const float rest = std::max(0.f, change->fadeInDuration - change->fadeInTransition); // `fadeInDuration` includes the time of the fade
    if (change->fadeInUnScaleTime)
        co_await RealSeconds(rest);
    else
        co_await Seconds(rest);
    owner_ = nullptr;
    co_await Fade(change->fadeOutUseFromColor ? change->fadeOutFromColor : colour_, glm::vec4(glm::vec3(goal), 0),
        change->fadeOutTransition, change->fadeOutUnScaleTime);
}

}
