#include "battle/actors/battlestageobject.h"
#include "battle/actors/things/areas.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/modes/opening/lessons.h"
#include "features/tutorials/screens/battlelessons.h"
#include "platform/world.h"

namespace M::Battle {

/// Ends the lesson of that number, and returns whether it did. Those of the first battle may still be to come.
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

/// Ends a lesson when a wave of enemies begins or is over, whatever the player has learned. It stands in the list of a spawner:
/// `<Object id="EventList"><M.Battle.TutorialEvent step="1" onEnd="true"/></Object>`.
class TutorialEvent : public BattleStageObject {
public:
    void OnSpawnBegin() override { onEvent(onBegin); }
    void OnSpawnEnd() override { onEvent(onEnd); }

    int32_t step = 0;
    float waitTime = 0; // seconds
    bool onBegin = false, onEnd = false;
    bool autoDestory = false; // its object goes with the lesson

private:
    void onEvent(bool isHeard)
    {
        if (isHeard && !isComplete)
            Later(waitTime, "enter");
    }

    /// If another lesson is running, the next wave may still end this one.
    void enter()
    {
        isComplete = EndLesson(world, step);
        if (isComplete && autoDestory)
            object->Destroy();
    }

    bool isComplete = false;
};

/// Ends a lesson when the hero whom the player steers comes to this place. Its collider says how large it is:
/// `<Object position="0,0,2"><bodies.Collider shape="box 3 2 3" matter="Volume"/><M.Battle.TutorialTrigger step="1"/></Object>`.
class TutorialTrigger : public Area {
public:
    int32_t step = 0;
    bool autoDestory = false; // its object goes with the lesson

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
