#pragma once

#include "platform/component.h"

#include <functional>

/// Renews a screen that stays open when a day begins at the server. One that was hidden then is renewed as soon as it shows again.
/// A screen asks for it once, when it starts:
///
///     EachDay::Call(*this, [screen = Ref<WorldBossController>(*this)] { screen->Ask(); });
class EachDay : public Component {
public:
    static void Call(Component& screen, std::function<void()> renew);

private:
    void OnFrame() override;

    std::function<void()> renew_;
    int32_t day_ = 0; // Singleton::dayZero when the screen was last renewed
};
