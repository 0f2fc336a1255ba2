#pragma once

#include "features/heroes/model/formationvo.h"

/// The way from a mode's screen into its battle. The line-up comes first; its fight button then runs `fight`, which sends the mode's
/// request. None of that happens while a battle is beginning already, or after the screen has gone.
class FightEntry {
public:
    /// `cost` is what the line-up shows beside the button, such as "action:6".
    static void Open(FormationType type, const Ref<Component>& screen, std::function<void()> fight, const std::string& cost = "");
    /// The number under which the server knows a fight; 0 when its answer has none.
    static int32_t Ticket(const json::object& reply);
};
