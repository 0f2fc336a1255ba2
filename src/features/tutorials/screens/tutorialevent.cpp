#include "battle/actors/battlestageobject.h"
#include "battle/actors/things/areas.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/modes/opening/lessons.h"
#include "features/tutorials/screens/battlelessons.h"
#include "platform/world.h"

namespace M::Battle {

/// Ends the lesson with this number in the current battle, and returns whether that was possible. In the opening battle, the lesson may not
/// have begun yet.
static bool EndLesson(World& world, int32_t step)
{
    if (const Ref<TutorialController_XinShou> first = world.Find<TutorialController_XinShou>()) {
        first->SetStepComplete(step);
        return true;
    }
    const Ref<TutorialController> lessons = world.Find<TutorialController>();
    if (!lessons || lessons->CurrentStep() != step)
        return false;
    lessons->SetStepComplete(step);
    return lessons->CurrentStep() != step;
}

/// Ends a lesson when a wave of enemies begins or is defeated, even if the player hasn't done what the lesson explains. The component
/// belongs to the event list of a spawner: `<Object id="EventList"><M.Battle.TutorialEvent step="1" onEnd="true"/></Object>`.
class TutorialEvent : public BattleStageObject {
public:
    void OnSpawnBegin() override { onEvent(onBegin); }
    void OnSpawnEnd() override { onEvent(onEnd); }

    int32_t step = 0;
    float waitTime = 0; // seconds
    bool onBegin = false, onEnd = false;
    bool autoDestory = false; // whether the object is destroyed together with the lesson

private:
    void onEvent(bool reacts)
    {
        if (reacts && !isComplete)
            Later(waitTime, "enter");
    }

    /// Ends the lesson. If another one is running, the next wave tries again.
    void enter()
    {
        isComplete = EndLesson(world, step);
        if (isComplete && autoDestory)
            object->Destroy();
    }

    bool isComplete = false;
};

/// Ends a lesson when the player's hero enters this area, whose size its collider defines: `<Object position="0,0,2"><bodies.Collider
/// shape="box 3 2 3" matter="Volume"/><M.Battle.TutorialTrigger step="1"/></Object>`.
class TutorialTrigger : public Area {
public:
    int32_t step = 0;
    bool autoDestory = false; // whether the object is destroyed together with the lesson

private:
    void OnEnter(BaseClass::StageObject& who) override
    {
        if (isComplete || !InGameManager::IsValid() || &who != InGameManager::I()->player.Get())
            return;
        isComplete = EndLesson(world, step);
        if (isComplete && autoDestory)
            object->Destroy();
    }

    bool isComplete = false;
};

}

DESCRIBE(M::Battle::TutorialEvent, step, waitTime, onBegin, onEnd, autoDestory, enter)
DESCRIBE(M::Battle::TutorialTrigger, step, autoDestory)
