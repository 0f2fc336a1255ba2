/*
 * Refreshes the player's record from "user_craps" data, then signals it; until a record exists, no
 * times count as left.
 */
#include "data/ports/guessgame.h"

#include "data/records/manito.h"
#include "data/ports/loads.h"

static const bool registered = DataPort::guessGame.Register() && Loads("user_craps", DataPort::guessGame, &Port_GuessGame::Load);

void Port_GuessGame::Load(const json::value& value)
{
    Refresh(userGuess, value);
    OnValueChange(userGuess);
}

bool Port_GuessGame::IsHasTimes() const { return userGuess && userGuess->GetLeastCount() > 0; }
