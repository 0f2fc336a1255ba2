#pragma once

#include "platform/commons.h"
#include "platform/room/hallroom.h"

namespace room {

class Filter;

/// Returns who makes room when too many haven't logged in, or null: the oldest who hasn't said a word. Those who have greeted only wait for
/// an answer, so there is more room for them.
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

/// What a room server does, without a socket or a clock: it lets clients in, finds rooms for them, and passes on what the
/// members of a room tell each other. The same class serves a client that plays offline.
class Hall {
public:
    /// Says who a client is, at once or later: calls `answer` with the proven identity, or with an empty user id and the reason.
    using Answer = std::function<void(const Identity& who, const std::string& why)>;
    using Admit = std::function<void(const message::Hello& hello, Answer answer)>;

    static constexpr double GreetingLimit = 5;
    static constexpr size_t MostGreeting = 2 << 10; // some twenty times the usual one
    static constexpr size_t MostInTurn = 100; // messages of one client in an update; the rest waits for the next one
    static constexpr size_t MostMessage = 256 << 10, MostUnsent = 4 << 20, MostName = 128, MostFilter = 256;

    /// Without `admit` everybody is who they say they are.
    explicit Hall(Admit admit = nullptr)
        : admit_(std::move(admit))
    {
    }

    void Enter(std::unique_ptr<Line> line);
    /// The same for a guest of this machine's own, who needs no greeting.
    void Enter(std::unique_ptr<Line> line, const std::string& user);
    /// Takes what came in and answers it. The time in seconds may begin anywhere.
    void Update(double now);
    /// Some still wait for what they have sent: the next update should follow at once.
    bool IsBusy() const { return isBusy_; }

    /// Ends the connections of this user.
    void Expel(const std::string& user);

    /// From now on a battle server may enter this room, once, if it brings the code before that time.
    void Expect(const std::string& spawnCode, const std::string& room, double until) { expected_[spawnCode] = { room, until }; }
    int32_t waitingRoom = 0; // of its rooms; see HallRoom
    HallRoom::IsDecided isDecided; // the same
    static constexpr std::string_view SpawnCode = "spawnCode"; // the key of a login that holds it

    /// Null when there is no such room.
    const HallRoom* Find(const std::string& room) const;
    /// Whether this user could enter such a room now.
    bool HasPlace(const std::string& user, const message::Join& join) const;
    /// How many clients were cut off because of what they sent.
    uint64_t CutOff() const { return cutOff_; }

private:
    void ServeAll();
    double Serve(Guest& guest);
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
    /// What the guests of a lobby see of a room.
    struct News {
        Lobby lobby;
        Listing listing;
        double since;
    };

    /// A user who has left a match before its end.
    struct Deserter {
        double last = -std::numeric_limits<double>::infinity(); // when that was
        double until = last, pause = 2; // seconds
    };

    Admit admit_;
    std::map<std::string, Deserter> deserters_;
    std::map<std::string, Expected> expected_; // battle servers, by their codes
    Budget budget_;
    Commons line_ { 8 }; // of the host's machine; in a minute, honest players have a hundred KB sent at most
    Commons thread_ { 1 }; // of which honest players take some hundredths of a second in a minute
    Commons lists_ { 4 }; // what lobbies are told
    std::map<uint64_t, News> news_; // the latest of each room, in their order
    uint64_t lastNews_ = 0;
    size_t told_ = 0; // bytes
    std::vector<std::shared_ptr<Guest>> guests_;
    OrderedMap<std::string, std::unique_ptr<HallRoom>> rooms_;
    size_t next_ = 0; // of the guests who don't fight
    bool isBusy_ = false;
    size_t turn_ = 0; // of the rooms that players are spread over
    double now_ = 0;
    uint64_t cutOff_ = 0;
};

}
