#pragma once

#include "platform/component.h"
#include "platform/data.h"

struct Base_teamboss;

/// The steps that lead from a full room to its battle.
namespace RoomBattle {

/// Returns the signal that is emitted when the battle server has prepared the room and calls the players to the battle.
Signal<>& OnServerCall();
/// Returns whether the player is in a room and would lose it by opening another page. If so, shows a message that the player has to leave
/// the room first.
bool KeepsPlayer();
/// Registers this client for the battle server's call, which goes to a view with a fixed number.
void ListenToServer();
/// Loads the battle of the current room: against `boss`, or between guilds, whose names and city `guilds` passes to the game server. Sets
/// `begun` to true unless the game server refuses.
Routine Load(Ptr<Base_teamboss> boss, json::object guilds, Ptr<bool> begun);

}
