#pragma once

#include "platform/routine.h"

/// A scene that is being loaded; `co_await load` waits for it. Converts to false if the load couldn't begin.
class SceneLoad {
public:
    struct State {
        bool isDone = false;
        float progress = 0;
        std::string error; // the reason if the load has failed, or else empty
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
