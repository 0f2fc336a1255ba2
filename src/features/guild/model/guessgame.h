#pragma once

#include "data/base/port.h"

struct User_gameGuess;

/// The guild's game of dice.
class Port_GuessGame : public Port {
public:
    void Load(const json::value& value);
    /// Returns whether the player has tries left.
    bool IsHasTimes() const;
    void Destroy() override { OnValueChange.RemoveAll(); }

    Signal<Ptr<User_gameGuess>> OnValueChange;
    Ptr<User_gameGuess> userGuess;
};
