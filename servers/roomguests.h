#pragma once

#include "platform/room/hall.h"
#include "servers/game.h"

namespace server {

/// A room that a resident waits for.
struct RoomStop {
    std::string room; // its name; empty for any that fits the filter
    std::string filter;
    std::string lobby; // where the room must be; empty for any
    std::string host; // who must be there, as the keys of rooms may lie; empty for anybody
    int32_t places = 0;
    int32_t hesitation = 0; // seconds for which such a room must have been there, so that players may come first
    int32_t patience = 30; // seconds after which the resident gives up
    std::vector<std::string> team; // the user ids of whom the resident fights with; see RoomTeam
};

/// Where the teams of a guild gather for the war.
std::string LobbyOfGuild(int64_t guild);

/// Sends a resident into a room, as if a client of theirs looked for it. Once no player is left there, the resident moves on to the next
/// stop, and after the last one back to the first. Whoever already sits with players in a room that the same caller has named stays there,
/// and only takes over stops that begin with the same room, from players who are in a room with the resident or have just left it.
/// Residents come to each caller, even while they sit in another one's room: nobody can keep them from others. Players go by themselves:
/// for them this does nothing.
void GoToRoom(Player& resident, const Player& caller, const std::vector<RoomStop>& stops);

/// The residents in the rooms of a hall. They do nothing there: battle servers steer their heroes.
class RoomGuests {
public:
    /// The name of the push by which the game server sends a resident here.
    static constexpr std::string_view Errand = "rooms";

    explicit RoomGuests(room::Hall& hall)
        : hall_(hall)
    {
    }
    /// Takes the content of such a push.
    void Send(const json::object& errand);
    void Update(double now);

private:
    struct Guest {
        std::string user, caller;
        room::Player me;
        std::vector<RoomStop> stops;
        size_t stop = 0;
        std::unique_ptr<room::Line> line;
        std::map<int32_t, std::string> company; // the players in the room, by number
        std::map<std::string, double> met; // who has been in the first stop's room with the resident, and when they last sat together
        bool isInRoom = false, isMaster = false;
        bool isFighting = false; // a battle server has come
        bool isRemoved = false; // from the room
        bool isMisled = false; // into a room without the stop's host
        std::set<int32_t> away; // players who may come back
        double since = -1, fitsSince = -1, aloneSince = -1, nextTry = 0;
    };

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
    /// False when the resident gives up.
    bool Look(Guest& guest) const;
    static void MoveOn(Guest& guest);
    static room::message::Join Wish(const Guest& guest);

    room::Hall& hall_;
    std::vector<std::unique_ptr<Guest>> guests_;
    double now_ = 0;
};

}
