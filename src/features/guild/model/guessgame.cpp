#include "features/guild/model/guessgame.h"

#include "data/base/loads.h"
#include "data/guild/personalrecords.h"

static const bool registered = DataPort::guessGame.Register() && Loads("user_craps", DataPort::guessGame, &Port_GuessGame::Load);

void Port_GuessGame::Load(const json::value& value)
{
    Refresh(userGuess, value);
    OnValueChange(userGuess);
}

bool Port_GuessGame::IsHasTimes() const { return userGuess && userGuess->GetLeastCount() > 0; }
