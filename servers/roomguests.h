#pragma once

#include "platform/room/hall.h"
#include "servers/game.h"

namespace server {

/// A room that a resident looks for, as one stop on their way.
struct RoomStop {
    std::string room; // its name; empty for any that fits the filter
    std::string filter;
    std::string lobby; // the lobby to which the room must belong; empty for any
    std::string host; // the user who must be in the room, as its keys may be false; empty for anybody
    int32_t places = 0;
    int32_t hesitation = 0; // seconds for which such a room must have existed, so that players can enter it first
    int32_t patience = 30; // seconds after which the resident gives up looking
    std::vector<std::string> team; // the user ids of the resident's team; see RoomTeam
};

/// Returns the name of the lobby where the teams of a guild gather for the guild war.
std::string LobbyOfGuild(int64_t guild);

/// Sends a resident into a room, as if their client looked for it. `stops` is the room where the resident's team gathers, or the one of its
/// fight, or both in this order; then the resident goes from one to the other once no player is left there. Later calls with the same first
/// room change the way of a resident who has come, if the caller is in a room with the resident or has just left it. One resident can be in
/// several rooms at a time, so nobody can keep them from others. If the first stop has no room's name, residents whom the caller has sent
/// that way with another team no longer look for a room. Does nothing for players who aren't residents.
void GoToRoom(Player& resident, const Player& caller, const std::vector<RoomStop>& stops);

/// Called when a player has invited all these players at once: sends the two residents among them whose level is nearest to the caller's
/// into the room after some seconds. While others of them are online, the residents wait longer, so that those can take the places first.
void AnswerCall(Player& caller, Players invited, RoomStop room);

/// The residents in the rooms of a hall. They only sit there: battle servers control their heroes.
class RoomGuests {
public:
    /// The name of the push by which the game server sends a resident here.
    static constexpr std::string_view Call = "rooms";

    explicit RoomGuests(room::Hall& hall)
        : hall_(hall)
    {
    }
    /// Handles the content of such a push.
    void Send(const json::object& call);
    /// Lets all residents act. To be called regularly, with the time in seconds.
    void Update(double now);

private:
    /// What belongs to the room that a resident has asked for or is in, until they leave it.
    struct Visit {
        std::unique_ptr<room::Line> line; // the connection to the room
        std::map<int32_t, std::string> company; // the players in the room, by number
        std::set<int32_t> away; // players who lost their connection and may come back
        bool isInRoom = false, isMaster = false;
        bool isFighting = false; // a battle server has joined the room
        bool isMisled = false; // the stop's host isn't in the room
        double aloneSince = -1; // when the resident was last in company, in seconds
    };
    struct Guest : Visit {
        /// Leaves the room by closing the connection.
        void Leave() { static_cast<Visit&>(*this) = {}; }
        /// Returns the room that the resident looks for or is in.
        const RoomStop& Stop() const { return isAtFight ? *fight : home; }

        std::string user;
        std::string caller; // empty once the caller has called other opponents; then the resident enters no further room
        room::Player me;
        RoomStop home; // the room where the resident's team gathers; opponents, who have none, go straight to the one of the fight
        std::optional<RoomStop> fight; // the room to which the resident follows the team
        bool isAtFight = false; // whether the resident looks for the room of `fight`, or is in it
        // who has been in the team's room with the resident, and when they were last in a room together
        std::map<std::string, double> met;
        bool isRemoved = false; // from a room, by its leader
        /// Times in seconds: when the search for the present stop's room began, since when a fitting one has existed, and when to look
        /// again. -1 means not yet.
        double since = -1, fitsSince = -1, nextTry = 0;
    };

    static std::unique_ptr<Guest> Read(const json::object& call);
    static bool AreForOneTeam(const Guest& one, const Guest& other);
    bool MayLook(std::string_view caller) const;
    void Meet(Guest& guest, const std::string& user) const;
    bool IsOfTeam(const Guest& guest, const std::string& caller) const;
    bool Update(Guest& guest);
    void Hear(Guest& guest);
    void Take(Guest& guest, const room::message::Joined& joined) const;
    void Take(Guest& guest, const room::message::MemberEntered& entered) const;
    static void Take(Guest& guest, const room::message::MemberLeft& left);
    static void Take(Guest& guest, const room::message::NewMaster& next);
    static void Take(Guest& guest, const room::message::Leave&) { guest.isRemoved = true; }
    void Greet(Guest& guest, const room::Player& member) const;
    /// Looks for the room of the present stop, and enters it if it is there. Returns false when the resident gives up.
    bool Look(Guest& guest) const;
    static void MoveOn(Guest& guest);
    static room::message::Join Wish(const Guest& guest);

    room::Hall& hall_;
    std::vector<std::unique_ptr<Guest>> guests_;
    double now_ = 0;
};

}
