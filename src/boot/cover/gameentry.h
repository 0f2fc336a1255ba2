#pragma once

#include "platform/data.h"

/// The last steps from the login into the game, which several screens share.
class GameEntry {
public:
    /// Plays the opening of the story for a player who has no role on this server, and who makes one afterwards. It is a battle, or a film
    /// while the program still loads what a battle needs.
    static void TellOpening();
    /// The battle's code registers here, since this layer lies below it.
    static bool SetOpening(void (*battle)())
    {
        openingBattle_ = battle;
        return true;
    }
    static void MakeRole();

    enum class Came : uint8_t { Back, New };
    /// The town with the main screen.
    static void EnterTown(Came came);
    /// Returns the name of the player's town scene.
    static std::string Town();

    /// What the game server is told about the device at a login.
    static json::object DeviceFacts();

    /// Somebody has just logged in: the main screen shows once what waits for them.
    static inline bool isLand = false;

private:
    static inline void (*openingBattle_)() = nullptr;
};
