#pragma once

#include "platform/component.h"

#include <functional>

/// Calls a function for an open screen when a new day begins on the server. If the screen is hidden then, the call follows when it is shown
/// again. Screens register once, when they start:
///
///     EachDay::Call(*this, [screen = Ref<WorldBossController>(*this)] { screen->Ask(); });
class EachDay : public Component {
public:
    static void Call(Component& screen, std::function<void()> renew);

private:
    void OnFrame() override;

    std::function<void()> renew_;
    int32_t day_ = 0; // value of Singleton::dayZero at the last call
};
