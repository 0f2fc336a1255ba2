#pragma once

#include "core/action.h"
#include "core/managers.h"

namespace M::Common {

/// Kinds of delayed actions, so that all of one kind can be cancelled together. Any other number can be used as well.
enum class DelayedActionType : int32_t {
    None,
    SlowMo,
    Cinematic,
    CameraOwner,
    FixedMirror,
    BlackEffect,
    HitFixedMirror,
    ChangeSceneColor,
    GameEndCheck
};

/// An action that waits to be called.
struct DelayedAction {
    int32_t type = 0;
    Action<> action;
    float delayedTime = 0;
    bool removed = false;
};

/// Calls actions after some seconds, even if another scene was loaded in the meantime: `DelayActionManager::I()->DelayAction(Action(*this,
/// &Arrow::Hide), 0.5f);`
///
/// Scaled time passes in physics steps, unscaled time in frames. While the game is paused, time passes only for actions that were added
/// with both `unscaledTime` and `withoutGamePause`. If several are due together, the one that was added last is called first.
class DelayActionManager : public BaseISingleton<DelayActionManager> {
public:
    static constexpr int Order = -31999;

    static void CreateDelayActionManager();

    /// Calls the action after that time, or at once for 0 seconds or less.
    void DelayAction(Action<> action, float seconds, bool unscaledTime = false, bool withoutGamePause = false)
    {
        DelayAction(0, std::move(action), seconds, unscaledTime, withoutGamePause);
    }
    void DelayAction(DelayedActionType type, Action<> action, float seconds, bool unscaledTime, bool withoutGamePause = false)
    {
        DelayAction(static_cast<int32_t>(type), std::move(action), seconds, unscaledTime, withoutGamePause);
    }
    /// Calls the action after that time, or at once for 0 seconds or less.
    void DelayAction(int32_t type, Action<> action, float seconds, bool unscaledTime, bool withoutGamePause = false);

    /// Cancels the actions of a kind that wait in game time or, if `unscaledTime` is true, in real time. Those that continue during a pause
    /// aren't cancelled.
    void RemoveDelayAction(DelayedActionType type, bool unscaledTime) { RemoveDelayAction(static_cast<int32_t>(type), unscaledTime); }
    void RemoveDelayAction(int32_t type, bool unscaledTime);
    /// Cancels an action, in whatever kind of time it waits.
    void RemoveDelayAction(const Action<>& action);

private:
    using List = std::vector<Ptr<DelayedAction>>;

    void OnStep() override;
    void OnFrame() override;
    static void Step(List& list, float seconds);
    static void Remove(List& list, const std::function<bool(const DelayedAction&)>& which);

    List delayedActions, delayedUnscaledActions, delayedUnscaledActionsInGamePause;
};

}
