#include "core/delayedactions.h"

#include "core/timemanager.h"

DESCRIBE(M::Common::DelayActionManager)

namespace M::Common {

namespace {

const bool registered = BeforeFirstScene(DelayActionManager::CreateDelayActionManager);

}

void DelayActionManager::CreateDelayActionManager() { KeepOnLoad(*CreateInstance(/*dontDestroyOnLoad=*/true)->object); }

void DelayActionManager::DelayAction(int32_t type, Action<> action, float seconds, bool unscaledTime, bool withoutGamePause)
{
    if (seconds <= 0)
        return action();
    List& list = !unscaledTime ? delayedActions : withoutGamePause ? delayedUnscaledActionsInGamePause : delayedUnscaledActions;
    list.push_back(New<DelayedAction>(type, std::move(action), seconds));
}

void DelayActionManager::RemoveDelayAction(int32_t type, bool unscaledTime)
{
    Remove(unscaledTime ? delayedUnscaledActions : delayedActions, [&](const DelayedAction& each) { return each.type == type; });
}

void DelayActionManager::RemoveDelayAction(const Action<>& action)
{
    for (List* list : { &delayedActions, &delayedUnscaledActions, &delayedUnscaledActionsInGamePause })
        Remove(*list, [&](const DelayedAction& each) { return each.action == action; });
}

void DelayActionManager::OnStep()
{
    if (!TimeManager::GamePause())
        Step(delayedActions, world.clock.StepLength());
}

void DelayActionManager::OnFrame()
{
    Step(delayedUnscaledActionsInGamePause, world.clock.RealDelta());
    if (!TimeManager::GamePause())
        Step(delayedUnscaledActions, TimeManager::unscaledDeltaTime());
}

/// Calls the actions that are due, those first that were added last. They may add and cancel others in the same list: new ones wait for the
/// next step, and cancelled ones aren't called.
void DelayActionManager::Step(List& list, float seconds)
{
    const List now = list;
    for (auto each = now.rbegin(); each != now.rend(); ++each) {
        DelayedAction& due = **each;
        if (due.removed || (due.delayedTime -= seconds) > 0)
            continue;
        due.removed = true;
        Guard(nullptr, "delayed action", [&] { due.action(); });
    }
    std::erase_if(list, [](const auto& each) { return each->removed; });
}

/// Marks actions as cancelled. `Step` removes them from the list.
void DelayActionManager::Remove(List& list, const std::function<bool(const DelayedAction&)>& which)
{
    for (const auto& each : list)
        each->removed |= which(*each);
}

}
