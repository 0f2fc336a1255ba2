#include "battle/actors/battlestageobject.h"
#include "features/tutorials/screens/battlelessons.h"
#include "platform/world.h"

namespace M::Battle {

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
        const Ref<TutorialController> lessons = world.Find<TutorialController>();
        if (!lessons || lessons->CurrentStep() != step)
            return;
        lessons->SetStepComplete(step);
        isComplete = lessons->CurrentStep() != step;
        if (isComplete && autoDestory)
            object->Destroy();
    }

    bool isComplete = false;
};

}

DESCRIBE(M::Battle::TutorialEvent, step, waitTime, onBegin, onEnd, autoDestory, enter)
