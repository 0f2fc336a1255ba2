/*
 * Coroutines that wait and then call the given function, once or until it returns true.
 */
#include "core/scene/kilnpartextends.h"

#include "core/theworld.h"

namespace Game::Utils::Extends {

Routine KilnpartExtends::Delay(float time, Action action)
{
    if (!action)
        co_return;
    co_await Seconds(time);
    action();
}

Routine KilnpartExtends::Loop(float min_t, float max_t, Func func)
{
    if (!func)
        co_return;
    // Draws a new wait before each call: limits 1 and 3 with a share of 0.25 give 1.5 seconds.
    do
        co_await Seconds(min_t + (max_t - min_t) * TheWorld().random.Share());
    while (!func());
}

Routine KilnpartExtends::FrameEnd(Action action)
{
    if (!action)
        co_return;
    co_await EndOfFrame();
    action();
}

Routine KilnpartExtends::LoopFrame(Action action)
{
    // A null action must stay null here, because a lambda around it would pass the check in
    // LoopFrameBreak and throw when called.
    return LoopFrameBreak(action ? Func([action] { return action(), false; }) : nullptr);
}

Routine KilnpartExtends::LoopFrameBreak(Func func)
{
    if (!func)
        co_return;
    do
        co_await NextFrame();
    while (!func());
}

}
