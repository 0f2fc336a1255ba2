#pragma once

#include "platform/component.h"

/// Takes a player who accepted an invitation into the room of a team that fights a boss. It opens the team boss's screen, which joins the
/// room as soon as the room server's lobby is reached. The component destroys itself when the player is in a room, or after ten seconds.
class autoJoinPk : public Component {
public:
    /// Accepts an invitation, whatever screens are open. Returns false, after a message to the player, if the player's level is too low for
    /// that boss.
    static bool Follow(const std::string& room, int32_t type);

    /// Ends the search for the room, because the player has entered it or can't join it. The same invitation can be accepted again.
    static void End();

    /// Opens the team boss's screen, which then joins the room. `Stype` is the boss's difficulty.
    void Join(const std::string& roomname, int32_t Stype);
    /// Does the same as Join when the team boss's screen is open already.
    void JoinV2(const std::string& roomname, int32_t Stype);

    /// The name of the room to which the player was invited.
    static inline std::string TagetRoomName;
    /// Emitted when an invitation is accepted while the team boss's screen is open, with the room's name and the boss's difficulty.
    static Signal<std::string, int32_t>& invited();

private:
    void OnFrame() override;

    double WaitTime = 0;
};
