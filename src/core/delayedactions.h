#pragma once

#include "core/action.h"
#include "core/managers.h"

namespace M::Common {

/// Kinds of delayed actions, by which they are cancelled. Any other number may serve as well.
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

struct DelayedAction {
    int32_t type = 0;
    Action<> action;
    float delayedTime = 0;
    bool removed = false;
};

/// Calls actions after some seconds, whatever scene is loaded then:
/// `DelayActionManager::I()->DelayAction(Action(*this, &Arrow::Hide), 0.5f);`
///
/// Scaled time goes by physics steps, unscaled time by frames. In a pause only those go on that were ordered
/// with `unscaledTime` and `withoutGamePause`. Of those due together the last one ordered comes first.
class DelayActionManager : public BaseISingleton<DelayActionManager> {
public:
    static constexpr int Order = -31999;

    static void CreateDelayActionManager();

    /// 0 seconds or less call it at once.
    void DelayAction(Action<> action, float seconds, bool unscaledTime = false, bool withoutGamePause = false)
    {
        DelayAction(0, std::move(action), seconds, unscaledTime, withoutGamePause);
    }
    void DelayAction(DelayedActionType type, Action<> action, float seconds, bool unscaledTime, bool withoutGamePause = false)
    {
        DelayAction(static_cast<int32_t>(type), std::move(action), seconds, unscaledTime, withoutGamePause);
    }
    void DelayAction(int32_t type, Action<> action, float seconds, bool unscaledTime, bool withoutGamePause = false);

    /// Takes back the actions of a kind; those that go on in a pause stay.
    void RemoveDelayAction(DelayedActionType type, bool unscaledTime) { RemoveDelayAction(static_cast<int32_t>(type), unscaledTime); }
    void RemoveDelayAction(int32_t type, bool unscaledTime);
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
