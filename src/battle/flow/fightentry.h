#pragma once

#include "data/heroes/formationvo.h"

/// Starts a battle from a mode's screen. First the line-up screen opens; its fight button calls `fight`, which sends the mode's request.
/// Nothing happens if another battle is already starting, or if the mode's screen has been closed.
class FightEntry {
public:
    /// `cost` is the price that the line-up screen shows beside the button, such as "action:6".
    static void Open(FormationType type, const Ref<Component>& screen, std::function<void()> fight, const std::string& cost = "");
    /// Returns the number by which the server identifies the fight, or 0 if the reply has none.
    static int32_t Ticket(const json::object& reply);
};
