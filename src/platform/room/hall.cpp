#include "platform/room/hall.h"

#include "platform/room/filter.h"
#include "platform/room/remote.h"

#include "platform/guid.h"
#include "platform/machinetime.h"

#include <array>

// The logic of a room server, which is called the hall: it lets clients in, finds rooms for them, and tells those in a lobby which rooms
// there are. Its guests are the clients that are connected to it.

namespace room {

namespace {

constexpr int MostDeserted = 4; // how many empty rooms are kept for one user's return
constexpr double bytesASecond = 512 << 10; // bytes a second that the hall sends for all players together

/// Throws if a name is too long. Long names have no use and would only fill the memory.
void CheckName(const std::string& name)
{
    if (name.size() > Hall::MostName)
        throw Overstepped("a name is too long");
}

/// Returns whether a player would join a room of another lobby, as with an outdated invitation. Each lobby has its own kind of battle.
bool IsElsewhere(const HallRoom& room, const message::Join& join)
{
    return !join.room.lobby.name.empty() && join.room.lobby != room.Data().lobby;
}

/// Returns whether a player who returns to a battle would get another room of the same name. After a restart of the servers, anybody could
/// open such a room and decide the battle there.
bool IsAnother(const HallRoom& room, const Guest& guest, const message::Join& join)
{
    return join.returns && !room.HadServer() && !room.Users().contains(guest.user);
}

/// Returns whether clients can list the rooms of a lobby. In other lobbies they find rooms by filters only.
bool HasList(const Lobby& lobby) { return lobby.type == Lobby::Listed; }

}

void Hall::Enter(std::unique_ptr<Line> line)
{
    const auto guest = std::make_shared<Guest>(sentBytes_);
    guest->line = std::move(line);
    guests_.push_back(guest);
    if (const auto surplus = Surplus(guests_, [](const auto& other) { return other->user.empty() && other->line->IsOpen(); }))
        surplus->HangUp();
}

void Hall::Enter(std::unique_ptr<Line> line, const std::string& user)
{
    Enter(std::move(line));
    guests_.back()->isGreeted = guests_.back()->isLocal = true;
    LetIn(*guests_.back(), { user }, "");
}

void Hall::Update(double now)
{
    now_ = now;
    for (auto& [name, room] : rooms_)
        room->Update(now);
    ServeAll();
    LimitMemory();
    std::erase_if(guests_, [&](const auto& guest) { return !guest->line->IsOpen() && (Part(*guest), true); });
    TellLobbies();
    for (size_t i = rooms_.size(); i-- > 0;) { // from the back, because rooms are removed
        const auto& [name, room] = *(rooms_.begin() + i);
        for (const auto& [user, desertion] : room->TakeDeserters())
            NoteDeserter(user, desertion);
        if (room->IsOver())
            rooms_.Remove(std::string(name));
    }
}

/// Serves guests who are in a battle, or may be returning to one, in each update. All others share a few milliseconds: they are served in
/// turn, and the next update goes on where this one has stopped.
void Hall::ServeAll()
{
    constexpr double moment = 0.005;
    std::set<std::string> fighters; // members of battles, including disconnected ones; only filled while guests wait for their turn
    for (const auto& [name, room] : rooms_)
        if (isBusy_ && room->IsFighting())
            fighters.merge(room->Users());
    const auto isFirst = [&](const Guest& guest) {
        const bool comesBack = guest.user.empty() || (!guest.room && fighters.contains(guest.user));
        return comesBack || !TakesTurns(guest);
    };
    for (size_t i = 0; i < guests_.size(); ++i)
        if (isFirst(*guests_[i]))
            Serve(*std::shared_ptr(guests_[i]));
    isBusy_ = false;
    double spent = 0;
    size_t left = guests_.size();
    for (; left > 0 && spent < moment; --left, ++next_) {
        next_ = next_ < guests_.size() ? next_ : 0;
        if (!isFirst(*guests_[next_]))
            spent += Serve(*std::shared_ptr(guests_[next_]));
    }
    isBusy_ |= left > 0;
    next_ = left > 0 ? next_ : 0;
}

/// Returns whether a guest may use only a share of this thread's time. Battle servers and clients within this process may use any amount.
/// So may everybody in a hall that checks no logins, because only tests let other clients into one.
bool Hall::IsLimited(const Guest& guest) const { return admit_ && guest.Payer() != Budget::host; }

/// Returns whether a guest shares a few milliseconds of each update with others, and may be cut off for taking too much of this thread's
/// time. Players in a battle don't: there are few battles, and the thread may be busy because of hundreds of cheats.
bool Hall::TakesTurns(const Guest& guest) const { return IsLimited(guest) && !(guest.room && guest.room->IsFighting()); }

/// Handles a guest's messages, and returns how many seconds that took. An error only ends this guest's connection.
double Hall::Serve(Guest& guest)
{
    constexpr double longest = 0.001; // seconds after which the next guest is served
    if (guest.since < 0)
        guest.since = now_; // the first update after Enter, which doesn't know the time
    double spent = 0;
    try {
        for (size_t left = IsLimited(guest) ? MostInTurn : SIZE_MAX; left > 0 && !guest.isOut; --left) {
            const auto message = guest.line->Receive();
            if (!message)
                break;
            spent += Handle(guest, *message);
            CheckLine(guest);
            if (TakesTurns(guest) && spent > longest) {
                isBusy_ = true;
                break;
            }
        }
        CheckLine(guest);
    } catch (const std::exception& error) {
        ++cutOff_;
        guest.Tell(message::Refused { error.what() });
        guest.HangUp();
    }
    return spent;
}

/// Handles a message, charges its sender for what that costs, and returns how many seconds it took.
double Hall::Handle(Guest& guest, const std::string& message)
{
    const size_t before = sentBytes_;
    // ThreadTime is more exact, but its system call takes about as long as handling a battle's message.
    double (*const time)() = TakesTurns(guest) ? threadTime : MachineTime;
    const double begun = time();
    Take(guest, message);
    const double seconds = time() - begun;
    Charge(guest, bandwidth_, before);
    if (TakesTurns(guest))
        ChargeTime(guest, thread_, seconds);
    return seconds;
}

/// Throws if a connection has to be closed, because the client sends no greeting or doesn't read its messages.
void Hall::CheckLine(Guest& guest) const
{
    if (guest.user.empty() && now_ - guest.since > GreetingLimit)
        throw Overstepped("no greeting");
    if (guest.line->Unsent() > MostUnsent)
        throw Overstepped("it doesn't read");
    if (guest.room && guest.room->IsBehind(guest))
        throw Overstepped("it doesn't say what it has got");
}

/// Hangs up on the guests with the most unread and unfinished messages while these fill too much memory. A hundred accounts of one person
/// could do that within hours.
void Hall::LimitMemory()
{
    constexpr size_t most = 256 << 20;
    const auto kept = [](const auto& guest) {
        return guest->isOut || guest->Payer() == Budget::host ? 0 : guest->line->Unsent() + guest->line->Unfinished();
    };
    size_t all = 0;
    for (const auto& guest : guests_)
        all += kept(guest);
    while (all > most) {
        const auto worst = std::ranges::max_element(guests_, {}, kept);
        all -= kept(*worst);
        (*worst)->HangUp();
    }
}

void Hall::Expel(const std::string& user)
{
    for (const auto& guest : guests_)
        if (guest->user == user && !guest->isLocal)
            guest->HangUp();
}

/// Handles one message. Those for a room are dropped if the guest is in none, as after being removed from it.
void Hall::Take(Guest& guest, const std::string& bytes)
{
    using namespace message;
    Pay(guest, bytes.size());
    if (guest.user.empty())
        return Unpack<Hello>(Reader(bytes), [&](const Hello& hello) { Greet(guest, hello); });
    Unpack<Ping, EnterLobby, LeaveLobby, message::Join, Leave, SetKeys, SetOptions, NewMaster, RemoveMember, Call, State, GiveView,
        AskForView, message::Make, Unmake>(Reader(bytes), [&](auto message) {
        if constexpr (requires { Take(guest, message); })
            Take(guest, message);
        else if (guest.room)
            guest.room->Take(guest, std::move(message));
    });
}

/// Answers a ping, which also says how many of the room's lasting messages have arrived.
void Hall::Take(Guest& guest, const message::Ping& ping)
{
    if (guest.room)
        guest.room->Confirm(guest, ping.heard);
    guest.Tell(message::Ping { ping.sent, now_ });
}

void Hall::Take(Guest& guest, const message::EnterLobby& enter)
{
    CheckName(enter.lobby.name);
    guest.lobby = enter.lobby;
    guest.isInLobby = true;
    guest.heard = 0; // so the whole room list is sent
    guest.Tell(enter);
}

void Hall::Take(Guest& guest, const message::LeaveLobby& leave)
{
    guest.isInLobby = false;
    guest.Tell(leave);
}

void Hall::Take(Guest& guest, const message::Leave& leave)
{
    if (guest.room)
        leave.comesBack ? guest.room->SetOut(guest) : guest.room->Leave(guest, /*comesBack=*/false);
    guest.Tell(leave);
}

/// Charges a message to its sender's budget. Guests who aren't known yet may only send a short greeting.
void Hall::Pay(const Guest& guest, size_t bytes)
{
    if (bytes > (guest.user.empty() ? MostGreeting : MostMessage))
        throw Overstepped("a message is too long");
    if (!guest.user.empty()
        && (!budget_.Pay(guest.Payer(), Budget::Messages, now_) || !budget_.Pay(guest.Payer(), Budget::Bytes, now_, double(bytes))))
        throw Overstepped("it sends too much");
    if (AsksTooMuch(guest))
        throw Overstepped("it asks for too much");
}

/// Whether a guest's earlier messages have used up its share of the host's line or of this thread, which carry all battles. Even a short
/// message can have a long answer, or make the hall look through all rooms.
bool Hall::AsksTooMuch(const Guest& guest) const
{
    return bandwidth_.Wait(guest.Payer(), now_) > 0 || (TakesTurns(guest) && thread_.Wait(guest.Payer(), now_) > 0);
}

/// Charges a guest for what the hall has sent because of its message. `before` is the value that `sentBytes_` had before.
void Hall::Charge(const Guest& guest, Commons& line, size_t before)
{
    if (sentBytes_ > before && !guest.user.empty() && guest.Payer() != Budget::host)
        line.Take(guest.Payer(), now_, double(sentBytes_ - before) / bytesASecond);
}

/// Charges a guest for this thread's time: twice the measured seconds, since other work follows, such as encryption.
void Hall::ChargeTime(const Guest& guest, Commons& thread, double seconds)
{
    if (IsLimited(guest) && !guest.user.empty())
        thread.Take(guest.Payer(), now_, 2 * seconds);
}

/// Checks a client's greeting. The client is let in once `admit_` has confirmed the login.
void Hall::Greet(Guest& guest, const message::Hello& hello)
{
    if (std::exchange(guest.isGreeted, true))
        throw Unreadable("a second greeting");
    if (hello.build != RemoteCall::Checksum())
        return LetIn(guest, { "" }, "this game has another version than the server");
    if (!admit_)
        return LetIn(guest, { hello.user.empty() ? NewGuid() : hello.user }, "");
    if (hello.user == BattleServerUser)
        return GreetServer(guest, hello);
    const auto found = std::ranges::find(guests_, &guest, [](const auto& other) { return other.get(); });
    admit_(hello, [this, weak = std::weak_ptr(*found)](const Identity& who, const std::string& why) {
        if (const auto waiting = weak.lock(); waiting && waiting->user.empty())
            LetIn(*waiting, who, why);
    });
}

/// Lets a battle server in if one is expected with this code.
void Hall::GreetServer(Guest& guest, const message::Hello& hello)
{
    const Value* code = hello.login.Find(std::string(SpawnCode));
    const auto expected = expected_.extract(code ? code->As(std::string()) : "");
    if (expected.empty() || expected.mapped().until < now_)
        return LetIn(guest, { "" }, "no battle server is expected with this code");
    guest.onlyRoom = expected.mapped().room;
    LetIn(guest, { hello.user }, "");
}

/// Lets a client in, or refuses it if `who` has no user id. A user's second connection replaces the first one, which may be broken without
/// anybody having noticed. Battle servers, which all have the same user id, and connections within this process replace none.
void Hall::LetIn(Guest& guest, const Identity& who, const std::string& why)
{
    const std::string& user = who.user;
    if (user.empty()) {
        guest.Tell(message::Refused { why });
        return guest.HangUp();
    }
    for (const auto& other : guests_) {
        if (other->user == user && user != BattleServerUser && !guest.isLocal) {
            Part(*other);
            other->HangUp();
        }
    }
    guest.user = user;
    guest.isInvited = who.isInvited;
    guest.known = who.known;
    guest.Tell(message::Welcome { user });
}

/// Handles a request to join a named room, to create one, or to find any that suits.
void Hall::Take(Guest& guest, const message::Join& join)
{
    using message::How;
    CheckName(join.room.name);
    CheckName(join.me.name);
    CheckName(join.room.lobby.name);
    for (const std::string& user : join.expected)
        CheckName(user);
    if (join.filter.size() > MostFilter || join.expected.size() > HallRoom::MostMembers)
        throw Overstepped("it asks for too much");
    if (!guest.onlyRoom.empty() && (join.how != How::Join || join.room.name != guest.onlyRoom))
        throw Overstepped("a battle server may enter its own room only");
    // joining is limited, because it sends a message to all members, and the whole state to the new one
    if (!budget_.Pay(guest.Payer(), Budget::Joins, now_))
        return guest.Tell(message::JoinFailed { join.how, Refusal::NotNow });
    if (guest.room)
        guest.room->Leave(guest, /*comesBack=*/false);
    const auto* known = rooms_.Find(join.room.name);
    HallRoom* room = join.how == How::Any ? Choose(guest, join) : known ? known->get() : nullptr;
    if (const Refusal why = Objection(guest, room, join); why != Refusal::None)
        return guest.Tell(message::JoinFailed { join.how, why });
    const bool looksForMatch = !HasList(room ? room->Data().lobby : join.room.lobby);
    for (const auto& [name, other] : rooms_) {
        if (other.get() != room && guest.Payer() != Budget::host) // the host's own guests may be in several rooms at once
            other->GiveUp(guest.user, looksForMatch);
    }
    (room ? *room : Make(guest, join.room, join.names)).Enter(guest, join, /*isNew=*/!room);
    guest.isInLobby = false;
}

/// Returns why a guest's request for a room is refused, or Refusal::None. `room` is the one that the guest has named or that the search has
/// found, or null if there is none. `Fits` must test each reason that can concern a search, too.
Refusal Hall::Objection(const Guest& guest, const HallRoom* room, const message::Join& join) const
{
    using message::How;
    if (!room && (join.how == How::Create || join.how == How::JoinOrCreate))
        return Refusal::None;
    if (!room)
        return join.how == How::Any ? Refusal::NoMatch : Refusal::NoSuchRoom;
    if (join.how == How::Create)
        return Refusal::NameTaken;
    if (const Refusal why = room->Check(guest.user, join.expected); why != Refusal::None)
        return why;
    if (room->names != join.names && !guest.isLocal) // guests within this process have no list of names to compare
        return Refusal::OtherNames;
    const bool isNewHere = guest.Payer() != Budget::host && !room->Users().contains(guest.user);
    if (isNewHere && (IsElsewhere(*room, join) || !IsAmongEquals(*room, guest.user)))
        return Refusal::NoMatch;
    return IsAnother(*room, guest, join) ? Refusal::NoSuchRoom : Refusal::None;
}

/// Stores that a user has left a match early. For a while, such deserters only meet each other in matches: first for twenty seconds, then
/// ten times longer each time. Otherwise a dozen accounts that join matches and leave at once could keep others from ever playing. Leaving
/// after the first seconds counts only if it happens often, and never for longer than twenty seconds, because honest players give up
/// fights, too.
///
/// The hall relies only on what it has observed itself, because a client may lie about others.
void Hall::NoteDeserter(const std::string& user, HallRoom::Desertion desertion)
{
    constexpr double shortest = 20, longest = 6000, often = 600; // seconds
    std::erase_if(deserters_, [this](const auto& known) { return now_ > std::max(known.second.last, known.second.until) + longest; });
    Deserter& deserter = deserters_[user];
    const bool isOften = now_ - std::exchange(deserter.last, now_) < often;
    if (desertion == HallRoom::Desertion::Later) {
        if (isOften)
            deserter.until = std::max(deserter.until, now_ + shortest);
        return;
    }
    deserter.pause = std::min(10 * deserter.pause, longest);
    deserter.until = now_ + deserter.pause;
}

bool Hall::IsDeserter(const std::string& user) const
{
    const auto known = deserters_.find(user);
    return known != deserters_.end() && now_ < known->second.until;
}

/// Returns whether a user may join this room: in matches, deserters only meet deserters, and other players only others.
bool Hall::IsAmongEquals(const HallRoom& room, const std::string& user) const
{
    return !room.IsForMatch() || deserters_.empty()
        || IsDeserter(user) == std::ranges::any_of(room.Users(), [this](const std::string& other) { return IsDeserter(other); });
}

/// Whether a room fits a search. One without anybody in it never does, because a player would wait there in vain.
///
/// `Objection` tests the chosen room once more. Each reason to refuse a player belongs here, too: otherwise a search chooses a room that
/// refuses the player, instead of the next one.
bool Hall::Fits(const HallRoom& room, const std::string& user, const message::Join& join, const Filter& filter) const
{
    if (room.Data().lobby != join.room.lobby || room.IsDeserted() || room.HasSentAway(user))
        return false; // tested before the filter, because List may take long
    const Listing& listing = room.List();
    const uint8_t places = join.room.options.places;
    return listing.isOpen && listing.isVisible && (places == 0 || places == listing.places) && filter.Fits(listing.keys)
        && (room.names == join.names || join.names == 0) && room.Check(user, join.expected) == Refusal::None && IsAmongEquals(room, user);
}

// Only clients within this process ask this. If they name a room, nothing but HallRoom::Check can refuse them there (see Objection).
bool Hall::HasPlace(const std::string& user, const message::Join& join) const
{
    if (join.how != message::How::Any) {
        const HallRoom* room = Find(join.room.name);
        return room && room->Check(user, join.expected) == Refusal::None;
    }
    const Filter filter(join.filter);
    return std::ranges::any_of(rooms_, [&](const auto& entry) { return Fits(*entry.second, user, join, filter); });
}

/// Returns a room that fits a search, or null. These rooms are chosen in turn. But a search that keeps a place for the battle server gets
/// the fullest one, because a match only begins when its room is full.
HallRoom* Hall::Choose(const Guest& guest, const message::Join& join)
{
    const Filter filter(join.filter);
    const bool fillsUp = std::ranges::find(join.expected, BattleServerUser) != join.expected.end();
    HallRoom* chosen = nullptr;
    const size_t first = turn_;
    for (size_t i = 0; i < rooms_.size() && (!chosen || fillsUp); ++i) {
        const size_t at = (first + i) % rooms_.size();
        HallRoom& room = *(rooms_.begin() + std::ptrdiff_t(at))->second;
        if (!Fits(room, guest.user, join, filter) || (chosen && room.List().members <= chosen->List().members))
            continue;
        chosen = &room;
        turn_ = (at + 1) % rooms_.size();
    }
    return chosen;
}

/// Makes a room. If the same user has left too many rooms empty, the oldest of these are closed instead of being kept for a while.
HallRoom& Hall::Make(const Guest& guest, Room room, uint32_t names)
{
    int deserted = 0;
    for (size_t i = rooms_.size(); i-- > 0;) {
        HallRoom& earlier = *(rooms_.begin() + std::ptrdiff_t(i))->second;
        if (earlier.maker == guest.user && earlier.IsDeserted() && ++deserted >= MostDeserted)
            earlier.Close();
    }
    // the name is an argument of the battle server's program, which would take a "-" for an option
    if (room.name.empty() || room.name.starts_with('-'))
        room.name = NewGuid();
    room.options = HallRoom::Allowed(room.options, HallRoom::MostMembers);
    HallRoom::CheckKeys(guest, room.keys);
    const bool isMatch = isForMatch && isForMatch(room.lobby);
    auto& made = rooms_[room.name];
    made = std::make_unique<HallRoom>(std::move(room), guest.user, names, waitingRoom, isMatch, mayLeave, now_);
    return *made;
}

/// Takes a guest out of the room, but keeps the place for a while, as when the connection was lost.
void Hall::Part(Guest& guest)
{
    if (guest.room)
        guest.room->Leave(guest, /*comesBack=*/true);
}

/// Notes which rooms have changed, for the lists that lobbies show.
void Hall::NoteNews()
{
    constexpr double longest = 300; // seconds for which a closed room is still reported to lobbies
    for (const auto& [name, room] : rooms_) {
        if (!room->TakeNews() || !HasList(room->Data().lobby))
            continue;
        Listing listing = room->List();
        listing.isGone = room->IsDeserted();
        news_.erase(std::exchange(room->news, ++lastNews_));
        news_[lastNews_] = { room->Data().lobby, std::move(listing), now_ };
    }
    std::erase_if(news_, [this](const auto& each) { return each.second.listing.isGone && now_ - each.second.since > longest; });
}

/// Sends the changes of room lists to the guests in lobbies. If there is too much to send, those who have waited longest come first.
void Hall::TellLobbies()
{
    NoteNews();
    std::vector<std::pair<double, Guest*>> waiting;
    for (const auto& guest : guests_)
        if (guest->isInLobby && HasList(guest->lobby) && guest->heard != lastNews_)
            waiting.emplace_back(lists_.Last(guest->Payer()), guest.get());
    std::ranges::stable_sort(waiting, {}, [](const auto& each) { return each.first; });
    for (const auto& [last, guest] : waiting)
        if (lists_.Wait(guest->Payer(), now_) == 0)
            TellNews(*guest);
}

/// Sends a guest the changes of the room list. The guest is charged for the bytes and the time, because a client may enter the lobby again
/// and again.
void Hall::TellNews(Guest& guest)
{
    const double begun = threadTime();
    const size_t before = sentBytes_;
    if (const message::RoomList list = NewsFor(guest); !list.rooms.empty())
        guest.Tell(list);
    guest.heard = lastNews_;
    Charge(guest, lists_, before);
    ChargeTime(guest, lists_, threadTime() - begun);
}

/// Returns the latest changes of the room list, as many as fit into a message. The latest rooms are preferred, because somebody is most
/// likely still waiting there.
message::RoomList Hall::NewsFor(const Guest& guest) const
{
    message::RoomList list;
    Writer size;
    for (auto each = news_.rbegin(); each != news_.rend() && each->first > guest.heard; ++each) {
        const auto& [lobby, listing, since] = each->second;
        if (lobby != guest.lobby || (listing.isGone && guest.heard == 0))
            continue;
        if ((size & listing).bytes.size() > MostMessage / 2)
            break;
        list.rooms.push_back(listing);
    }
    std::ranges::reverse(list.rooms);
    return list;
}

const HallRoom* Hall::Find(const std::string& room) const
{
    const auto* found = rooms_.Find(room);
    return found ? found->get() : nullptr;
}

}
