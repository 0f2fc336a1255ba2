#pragma once

#include "platform/routine.h"

/// A scene on its way: `co_await load` waits for it. Reads as none when it could not begin.
class SceneLoad {
public:
    struct State {
        bool isDone = false;
        float progress = 0;
        std::string error; // empty, or why there is no scene
    };

    SceneLoad() = default;
    explicit SceneLoad(std::shared_ptr<State> state)
        : state_(std::move(state))
    {
    }

    explicit operator bool() const { return bool(state_); }
    bool isDone() const { return !state_ || state_->isDone; }
    float progress() const { return state_ ? state_->progress : 1; }
    std::string Error() const { return state_ ? state_->error : ""; }

    auto operator co_await() const
    {
        return Until([*this] { return isDone(); });
    }

private:
    std::shared_ptr<State> state_;
};
