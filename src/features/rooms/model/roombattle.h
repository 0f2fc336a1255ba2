#pragma once

#include "platform/any.h"
#include "platform/component.h"

/// How a full room comes to its battle.
namespace RoomBattle {

/// Raised when the battle server has set the room up and calls its players.
Signal<>& OnServerCall();
/// The battle server's call goes to a fixed number; from now on it reaches this client.
void ListenToServer();
/// Begins the battle of the present room. `data` says what its mode needs besides. `begun` becomes true unless the game server
/// refuses.
Routine Load(Any data, Ptr<bool> begun);

}
