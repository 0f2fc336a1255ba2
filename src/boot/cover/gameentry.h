#pragma once

#include "platform/data.h"

/// The last steps from the login into the game, which several screens use.
class GameEntry {
public:
    /// Plays the opening of the story for a player without a role on this server, who then creates one. It is a battle, or a film if the
    /// assets for battles aren't loaded yet.
    static void TellOpening();
    /// Opens the scene in which the player creates a role.
    static void MakeRole();

    enum class Came : uint8_t { Back, New };
    /// Opens the town with the main screen. The town's story begins if the player hasn't seen it.
    static void EnterTown(Came came);
    /// Returns the name of the player's town scene.
    static std::string Town();

    /// Returns the data about the device that the game server gets at a login.
    static json::object DeviceFacts();

    /// Whether the player has just logged in, so that the main screen shows its pop-ups once.
    static inline bool isLand = false;
};
