#pragma once

#include "core/action.h"

#include <boost/json.hpp>

namespace json = boost::json;

enum class GameEventType : int32_t { spar, gold, action, fight };

/// Sends events when a value of the player has changed.
class GlobalEvent {
public:
    void AddEvent(GameEventType type, Action<const json::value&> action);
    void RemoveEvent(GameEventType type, const Action<const json::value&>& action);
    void SendEvent(GameEventType type, const json::value& data);

private:
    Event<const json::value&>* Find(GameEventType type);

    std::array<Event<const json::value&>, 4> events_;
};
