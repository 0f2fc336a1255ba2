#pragma once

#include "platform/component.h"

/// Leads a player who accepted an invitation into a team's room. It opens the team boss's screen, which joins the room as soon as
/// its lobby is there, and goes when the player is in a room, or after ten seconds.
class autoJoinPk : public Component {
public:
    /// Follows an invitation, whatever screens are open. Returns false if the player can't fight that boss yet, and has been told so.
    static bool Follow(const std::string& room, int32_t type);

    /// The way has led into the room, or the player can't join it. The same invitation can be accepted again.
    static void End();

    /// Opens the screen. `Stype` is the boss's difficulty.
    void Join(const std::string& roomname, int32_t Stype);
    /// Goes on like Join when the screen is open already.
    void JoinV2(const std::string& roomname, int32_t Stype);

    /// The room that waits for the player.
    static inline std::string TagetRoomName;
    /// Emitted for each invitation, with room and difficulty.
    static Signal<std::string, int32_t>& invited();

private:
    void OnFrame() override;

    double WaitTime = 0;
};
