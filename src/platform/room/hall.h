#pragma once

#include "platform/commons.h"
#include "platform/room/hallroom.h"

namespace room {

class Filter;

/// Returns the connection to close when there are too many without a login, or null. First the oldest connection that hasn't sent a
/// greeting goes. Those with a greeting only wait for an answer, so more of them are allowed.
template <class Visitor>
std::shared_ptr<Visitor> Surplus(const std::vector<std::shared_ptr<Visitor>>& visitors, const auto& isStranger)
{
    constexpr size_t mostGreeted = 1000;
    std::vector<std::shared_ptr<Visitor>> silent, greeted;
    for (const auto& visitor : visitors)
        if (isStranger(visitor))
            (visitor->isGreeted ? greeted : silent).push_back(visitor);
    if (silent.size() > Budget::MostConnections(Budget::strangers))
        return silent.front();
    return greeted.size() > mostGreeted ? greeted.front() : nullptr;
}

/// The logic of a room server, without sockets or clocks: it lets clients in, finds rooms for them, and forwards messages between the
/// members of a room. The client uses the same class when it plays offline.
class Hall {
public:
    /// Checks the login of a client, and calls `answer`, at once or later, with the client's proven identity. If the login is refused, the
    /// identity has an empty user id, and `why` is the reason.
    using Answer = std::function<void(const Identity& who, const std::string& why)>;
    using Admit = std::function<void(const message::Hello& hello, Answer answer)>;

    static constexpr double GreetingLimit = 5; // seconds within which a client must be logged in
    static constexpr size_t MostGreeting = 2 << 10; // bytes; a usual greeting has about a hundred
    static constexpr size_t MostInTurn = 100; // the most messages of one client that an update handles; the others wait for the next update
    static constexpr size_t MostMessage = 256 << 10, MostUnsent = 4 << 20, MostName = 128, MostFilter = 256;

    /// If `admit` is null, clients aren't checked: their user ids are taken as they send them.
    explicit Hall(Admit admit = nullptr)
        : admit_(std::move(admit))
    {
    }

    /// Adds a client. If there are too many without a login, closes the connection of one of them.
    void Enter(std::unique_ptr<Line> line);
    /// Adds a client of this process, which needs no greeting.
    void Enter(std::unique_ptr<Line> line, const std::string& user);
    /// Handles all messages that have arrived. `now` is in seconds on any clock.
    void Update(double now);
    /// Returns whether the last update ran out of time, for one guest or for all, so that messages may be left. Then Update should be
    /// called again at once.
    bool IsBusy() const { return isBusy_; }

    /// Closes the connections of a user, except those within this process.
    void Expel(const std::string& user);

    /// Allows a battle server to enter this room once, if it sends `spawnCode` before the time `until`.
    void Expect(const std::string& spawnCode, const std::string& room, double until) { expected_[spawnCode] = { room, until }; }
    int32_t waitingRoom = 0; // passed to each new room; see HallRoom::waitingRoom
    HallRoom::MayLeave mayLeave; // passed to each new room
    std::function<bool(const Lobby&)> isForMatch; // returns whether a lobby's rooms are for matches; if it is null, none are
    double (*threadTime)() = ThreadTime; // measures what each guest's messages cost; tests set a clock that doesn't depend on the machine
    static constexpr std::string_view SpawnCode = "spawnCode"; // the login's key that contains the code of a battle server

    /// Returns the room of that name, or null.
    const HallRoom* Find(const std::string& room) const;
    /// Returns whether a client within this process, with this user id, could enter a room that fits `join` now.
    bool HasPlace(const std::string& user, const message::Join& join) const;
    /// Returns how many connections were closed because of what the client had sent.
    uint64_t CutOff() const { return cutOff_; }

private:
    void ServeAll();
    bool IsLimited(const Guest& guest) const;
    bool TakesTurns(const Guest& guest) const;
    double Serve(Guest& guest);
    double Handle(Guest& guest, const std::string& message);
    void Take(Guest& guest, const std::string& message);
    void Take(Guest& guest, const message::Ping& ping);
    void Take(Guest& guest, const message::EnterLobby& enter);
    void Take(Guest& guest, const message::LeaveLobby& leave);
    void Take(Guest& guest, const message::Join& join);
    void Take(Guest& guest, const message::Leave& leave);
    void Pay(const Guest& guest, size_t bytes);
    bool AsksTooMuch(const Guest& guest) const;
    void Charge(const Guest& guest, Commons& line, size_t before);
    void ChargeTime(const Guest& guest, Commons& thread, double seconds);
    void CheckLine(Guest& guest) const;
    void LimitMemory();
    void GreetServer(Guest& guest, const message::Hello& hello);
    void Greet(Guest& guest, const message::Hello& hello);
    void LetIn(Guest& guest, const Identity& who, const std::string& why);
    Refusal Objection(const Guest& guest, const HallRoom* room, const message::Join& join) const;
    HallRoom* Choose(const Guest& guest, const message::Join& join);
    bool Fits(const HallRoom& room, const std::string& user, const message::Join& join, const Filter& filter) const;
    void NoteDeserter(const std::string& user, HallRoom::Desertion desertion);
    bool IsDeserter(const std::string& user) const;
    bool IsAmongEquals(const HallRoom& room, const std::string& user) const;
    HallRoom& Make(const Guest& guest, Room room, uint32_t names);
    void Part(Guest& guest);
    void NoteNews();
    void TellLobbies();
    void TellNews(Guest& guest);
    message::RoomList NewsFor(const Guest& guest) const;

    struct Expected {
        std::string room;
        double until;
    };
    /// The latest state of a room that lobbies are told about.
    struct News {
        Lobby lobby;
        Listing listing;
        double since;
    };

    /// A user who has left a match before its end.
    struct Deserter {
        double last = -std::numeric_limits<double>::infinity(); // when the user last left a match early
        double until = last, pause = 2; // until when the user meets only deserters, and how many seconds that lasted
    };

    Admit admit_;
    std::map<std::string, Deserter> deserters_;
    std::map<std::string, Expected> expected_; // battle servers that may enter a room, by their spawn codes
    Budget budget_;
    Commons bandwidth_ { 8 }; // use of the host's bandwidth; honest players need a hundred KB a minute at most
    Commons thread_ { 1 }; // use of this thread; honest players need some hundredths of a second a minute
    Commons lists_ { 4 }; // use of bandwidth and time for the room lists
    std::map<uint64_t, News> news_; // the latest change of each room, by increasing numbers
    uint64_t lastNews_ = 0;
    size_t sentBytes_ = 0; // bytes sent to all guests but those of the host
    std::vector<std::shared_ptr<Guest>> guests_;
    OrderedMap<std::string, std::unique_ptr<HallRoom>> rooms_;
    size_t next_ = 0; // index of the guest with whom ServeAll continues
    bool isBusy_ = false;
    size_t turn_ = 0; // counter by which searches are spread over the rooms that fit
    double now_ = 0;
    uint64_t cutOff_ = 0;
};

}
