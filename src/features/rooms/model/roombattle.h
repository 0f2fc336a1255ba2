#pragma once

#include "platform/component.h"
#include "platform/data.h"

struct Base_teamboss;

/// How a full room comes to its battle.
namespace RoomBattle {

/// Raised when the battle server has set the room up and calls its players.
Signal<>& OnServerCall();
/// Returns whether the player is in a room, which another page would end. If so, tells the player to leave it first.
bool KeepsPlayer();
/// The battle server's call goes to a fixed number; from now on it reaches this client.
void ListenToServer();
/// Begins the battle of the present room: against `boss`, or between guilds, whose names and city go to the game server. `begun`
/// becomes true unless that refuses.
Routine Load(Ptr<Base_teamboss> boss, json::object guilds, Ptr<bool> begun);

}
