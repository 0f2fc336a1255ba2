#include "platform/room/hallroom.h"

#include "platform/room/hall.h"
#include "platform/room/remote.h"
#include "platform/room/view.h"

// A room, as the server sees it: who its members are, and what they may send to each other. A view is the id of a networked object. Lasting
// messages are also kept for members who enter later or have lost their connection.

namespace room {

namespace {

/// Replaces the values of keys that a client has sent by the values that the server knows to be true.
void Correct(Keys& said, const Keys& known)
{
    for (auto& [key, value] : said)
        if (const Value* truth = known.Find(key))
            value = *truth;
}

/// Returns how many bytes a key and its value take in a message.
size_t SizeOf(const std::string& key, const Value& value) { return (Writer() & key & value).bytes.size(); }

/// Adds keys to a table. Returns false and changes nothing if it would get too large. The size of the whole table is computed only when it
/// grows, since players may set keys two hundred times a second.
bool Merge(Keys& to, const Keys& keys, size_t mostKeys, size_t most)
{
    size_t before = 0, after = 0, count = to.size();
    for (const auto& [key, value] : keys) {
        const Value* known = to.Find(key);
        before += known ? SizeOf(key, *known) : 0;
        after += SizeOf(key, value);
        count += !known;
    }
    if ((count > to.size() && count > mostKeys) || (after > before && (Writer() & to).bytes.size() + after - before > most))
        return false;
    for (const auto& [key, value] : keys)
        to[key] = value;
    return true;
}

/// Throws if the arguments of a remote call don't have the types of its parameters.
void CheckArguments(const RemoteCall& call, std::string_view arguments)
{
    Reader from(arguments);
    for (const Kind kind : call.parameters)
        from.Take(kind);
    from.ExpectEnd();
}

}

void HallRoom::CheckKeys(const Guest& guest, const Keys& keys)
{
    if (keys.size() > MostFor(guest, MostKeys) || (Writer() & keys).bytes.size() > MostFor(guest, MostRoomKeys))
        throw Overstepped("too many keys");
}

Options HallRoom::Allowed(Options options, uint8_t places)
{
    if (options.places == 0 || options.places > MostMembers)
        options.places = places;
    std::vector<std::string> listed;
    for (const std::string& key : options.listed)
        if (listed.size() < MostListed && key.size() <= Hall::MostName && std::ranges::find(listed, key) == listed.end())
            listed.push_back(key);
    options.listed = std::move(listed);
    options.keepsAway = std::clamp(options.keepsAway, 0, LongestKept);
    options.keepsEmpty = std::clamp(options.keepsEmpty, 0, LongestKept);
    return options;
}

// Users whom the master has removed have to wait; otherwise they could keep the place from others.
Refusal HallRoom::Check(const std::string& user, const std::vector<std::string>& expected) const
{
    if (const auto sent = sentAway_.find(user); sent != sentAway_.end() && now_ < sent->second.until)
        return Refusal::Closed;
    // If a player has left after the battle server was called, the battle server has to wait until the room is full again.
    if (user == BattleServerUser && IsForMatch() && seats_.size() + 1 < room_.options.places)
        return Refusal::NotNow;
    std::vector<std::string_view> places; // views instead of copies, because a search checks hundreds of rooms
    for (const auto& [other, place] : expected_) {
        if (now_ < place.until)
            places.push_back(other);
    }
    for (const Seat& seat : seats_) {
        if (seat.member.user == user)
            return Refusal::None; // the user is a member already, and returns
        places.push_back(seat.member.user);
    }
    if (IsTeams() && !leader_.empty()) // the leader's place is kept, because the team may be returning from a search
        places.push_back(leader_);
    if (!room_.options.isOpen && user != BattleServerUser) // a battle server also enters rooms that a player has closed
        return Refusal::Closed;
    places.push_back(user);
    places.insert(places.end(), expected.begin(), expected.end());
    std::ranges::sort(places);
    places.erase(std::ranges::unique(places).begin(), places.end());
    return places.size() > room_.options.places ? Refusal::Full : Refusal::None;
}

void HallRoom::Enter(Guest& guest, const message::Join& join, bool isNew)
{
    if (const Seat* taken = FindUser(guest.user); taken && taken->guest) {
        Guest& earlier = *taken->guest;
        Leave(earlier, /*comesBack=*/true);
        earlier.Tell(message::Leave { true });
    }
    Seat* seat = FindUser(guest.user);
    const bool returns = join.returns && seat;
    if (returns)
        seat->unheard.Confirm(join.heard);
    if (!seat) {
        seat = &seats_.emplace_back();
        seat->member.number = ++lastNumber_;
        seat->member.user = guest.user;
        Expect(join.expected, seat->member, isNew);
    }
    seat->member.name = join.me.name;
    seat->member.isAway = false;
    Keys keys = join.me.keys;
    for (const std::string& key : seat->fixed)
        keys.Remove(key);
    seat->known = guest.known;
    for (const auto& [key, value] : guest.known)
        keys[key] = value;
    if (!Merge(seat->member.keys, keys, MostFor(guest, MostKeys), MostFor(guest, MostMemberKeys)))
        throw Overstepped("too many keys");
    seat->guest = &guest;
    seat->hasSetOut = seat->isSentAway = false;
    seat->desertion = Desertion::None;
    guest.room = this;
    guest.number = seat->member.number;
    if (guest.user == BattleServerUser) {
        ForgetLeaders();
        room_.options.isOpen &= isNew; // closed for further players, who could otherwise choose their side after seeing the others
    }
    const int32_t before = std::exchange(room_.master, Heir()); // set before Welcome, which sends it to the new member
    Welcome(*seat, isNew, returns);
    TellAll(message::MemberEntered { seat->member }, &guest);
    if (room_.master != before)
        TellAll(message::NewMaster { room_.master }, &guest);
    Change();
}

/// Returns the number of the connected member who leads the room: the battle server, or else the team's leader, or else whoever leads it
/// already, or else the first one.
int32_t HallRoom::Heir() const
{
    const auto claim = [this](const Seat& seat) {
        const Player& who = seat.member;
        return std::tuple(seat.guest != nullptr, who.user == BattleServerUser, IsLeader(who.user), who.number == room_.master);
    };
    return std::ranges::max_element(seats_, {}, claim)->member.number;
}

/// Reserves places for the users that a newcomer expects: for the battle server without a limit, for players for a short time. Each user
/// can do the latter only once, or a cheat could fill the room for ever.
void HallRoom::Expect(const std::vector<std::string>& users, const Player& keeper, bool isNew)
{
    const bool isFirst = keepers_.insert(keeper.user).second;
    for (const std::string& user : users) {
        const bool isServer = user == BattleServerUser;
        if (!isServer && !isFirst)
            continue;
        if (Expected& place = expected_[user]; place.until <= now_)
            place = { isNew ? 0 : keeper.number, isServer ? std::numeric_limits<double>::infinity() : now_ + LongestExpected };
    }
}

/// Called when a battle server enters. Nothing that a player has arranged as the room's master may influence the battle. So all views
/// belong to their creators again, and all stored calls and objects are deleted.
void HallRoom::ForgetLeaders()
{
    hadServer_ = true;
    serverCame_ = now_;
    owners_.clear();
    kept_ = {};
    for (Seat& seat : seats_)
        seat.unheard.Confirm(UINT32_MAX); // the calls from before are not sent again
}

/// Sends the room's state to a member who enters. Returning members only get the lasting messages that they have missed, others get all
/// that the room keeps.
void HallRoom::Welcome(Seat& seat, bool isNew, bool returns)
{
    Guest& guest = *seat.guest;
    if (!returns)
        seat.unheard = {};
    message::Joined joined { room_, {}, guest.number, isNew, seat.unheard.Heard() };
    for (const Seat& each : seats_)
        joined.members.push_back(each.member);
    guest.Tell(joined);
    for (const auto& [view, member] : owners_)
        guest.Tell(message::GiveView { view, member });
    if (returns)
        std::ranges::for_each(seat.unheard.All(), [&guest](const std::string& message) { guest.Send(message); });
    else
        std::ranges::for_each(kept_.All(), [&seat](const auto& kept) { TellForGood(seat, kept.message); });
}

/// Sends a lasting message and keeps it until the member confirms it. If the connection was lost, the member gets it on returning.
void HallRoom::TellForGood(Seat& seat, const std::string& message)
{
    if (seat.guest)
        seat.guest->Send(message);
    if (!seat.guest || !seat.guest->isLocal)
        seat.unheard.Add(message);
}

/// Sends a lasting message to all members, including those who are away.
void HallRoom::TellAllForGood(const std::string& message, const Guest* except)
{
    for (Seat& seat : seats_) {
        if (!except || seat.guest != except)
            TellForGood(seat, message);
    }
}

void HallRoom::Leave(Guest& guest, bool comesBack)
{
    const int32_t number = std::exchange(guest.number, 0);
    guest.room = nullptr;
    Seat& seat = *Find(number);
    comesBack &= room_.options.keepsAway > 0;
    seat.desertion = DesertionOf(seat);
    seat.guest = nullptr;
    seat.awaySince = now_;
    seat.member.isAway = true;
    if (!comesBack)
        Drop(number);
    TellAll(message::MemberLeft { number, comesBack });
    if (IsDeserted())
        emptySince_ = now_;
    else if (number == room_.master)
        Lead(Heir());
    Change();
}

void HallRoom::SetOut(Guest& guest)
{
    Find(guest.number)->hasSetOut = IsTeams() && room_.options.keepsEmpty > 0;
    Leave(guest, /*comesBack=*/true);
}

void HallRoom::GiveUp(const std::string& user, bool looksForMatch)
{
    Seat* seat = FindUser(user);
    if (!seat || seat->guest)
        return;
    if (!seat->hasSetOut || !looksForMatch)
        return Remove(seat->member.number);
    for (const Seat& other : seats_)
        if (other.guest && other.guest->isLocal)
            other.guest->Tell(
                message::MemberLeft { seat->member.number, /*comesBack=*/false }); // informs the server's own bots, which follow the team
}

/// Removes a member who is away and whose place isn't kept any longer.
void HallRoom::Remove(int32_t number)
{
    if (Find(number)->member.user == leader_)
        leader_.clear();
    Drop(number);
    TellAll(message::MemberLeft { number, /*comesBack=*/false });
    Change();
}

// Players whom the battle server has removed are deserters only if they had been given a side, because then they were removed for having
// sent no hero. Otherwise there was just one player too many.
void HallRoom::Drop(int32_t number)
{
    if (const Seat* leaver = Find(number);
        leaver && leaver->desertion != Desertion::None && (!leaver->isSentAway || !leaver->fixed.empty()))
        deserters_.emplace_back(leaver->member.user, leaver->desertion);
    std::erase_if(seats_, [&](const Seat& seat) { return seat.member.number == number; });
    std::erase_if(owners_, [&](const auto& owned) { return owned.second == number; });
    std::erase_if(expected_, [&](const auto& expected) { return expected.second.by == number; });
    if (room_.options.forgetsLeavers)
        kept_.Remove([&](const auto& kept) { return kept.sender == number; });
}

/// Returns whether leaving now is desertion. It isn't if the battle server has failed, the battle is decided, or no other player is there.
/// In the first seconds the room's result is ignored, because a player may have written it before the battle.
HallRoom::Desertion HallRoom::DesertionOf(const Seat& leaver) const
{
    constexpr double justNow = 10;
    const auto stays = [&leaver](const Seat& seat) {
        return &seat != &leaver && seat.guest && !seat.guest->isLocal && seat.member.user != BattleServerUser;
    };
    if (!IsForMatch() || !IsFighting() || leaver.member.user == BattleServerUser || std::ranges::none_of(seats_, stays))
        return Desertion::None;
    if (now_ - serverCame_ < justNow)
        return Desertion::AtOnce;
    return mayLeave_ && mayLeave_(*this, leaver.member.number) ? Desertion::None : Desertion::Later;
}

std::vector<std::pair<std::string, HallRoom::Desertion>> HallRoom::TakeDeserters()
{
    while (IsOver() && !seats_.empty()) // nobody can return into a room that is over
        Drop(seats_.back().member.number);
    return std::exchange(deserters_, {});
}

void HallRoom::Update(double now)
{
    now_ = now;
    const auto isLost = [&](const Seat& seat) {
        const int32_t kept = seat.hasSetOut ? room_.options.keepsEmpty : room_.options.keepsAway;
        return !seat.guest && (now - seat.awaySince > kept / 1000.0 || seat.unheard.AreTooMany());
    };
    for (auto lost = std::ranges::find_if(seats_, isLost); lost != seats_.end(); lost = std::ranges::find_if(seats_, isLost))
        Remove(lost->member.number);
    NoteLeader();
    PassLeadOn();
}

/// Notes who leads a team. Members who look for a match keep their seats, see SetOut. A leader who has left for good may return and lead
/// again for as long as an empty room is kept.
void HallRoom::NoteLeader()
{
    const Seat* seat = FindUser(leader_);
    if (seat && seat->guest)
        leaderSeen_ = now_;
    else if (leader_.empty() || (!seat && now_ - leaderSeen_ >= room_.options.keepsEmpty / 1000.0))
        leader_ = MasterUser();
}

/// Makes somebody else the master if a full or closed room has waited too long for its match: the master may be a cheat who calls no battle
/// server. The newest member is next, as a cheat's other accounts may have come first.
void HallRoom::PassLeadOn()
{
    constexpr double patience = 10;
    const Options& options = room_.options;
    const bool isForMatch = IsForMatch() && !hadServer_;
    // one place is kept for the battle server
    const bool isShut = !options.isOpen || !options.isVisible || seats_.size() + 1 >= options.places;
    // players of the server's own can't call a battle server
    const auto isHere = [](const Seat& seat) { return seat.guest && !seat.guest->isLocal; };
    if (!isForMatch || !isShut || std::ranges::count_if(seats_, isHere) < 2)
        waitsSince_ = now_;
    if (now_ - waitsSince_ < patience)
        return;
    waitsSince_ = now_;
    const auto leader
        = std::find_if(seats_.rbegin(), seats_.rend(), [this](const Seat& seat) { return seat.member.number == room_.master; });
    auto next = std::find_if(leader == seats_.rend() ? leader : leader + 1, seats_.rend(), isHere);
    if (next == seats_.rend())
        next = std::find_if(seats_.rbegin(), seats_.rend(), isHere);
    room_.options.isOpen = room_.options.isVisible = true; // searches only find open and visible rooms
    TellAll(message::SetOptions { room_.options });
    Lead(next->member.number);
    Change();
}

bool HallRoom::IsDeserted() const
{
    return std::ranges::none_of(seats_, [](const Seat& seat) { return seat.guest; });
}

void HallRoom::Close()
{
    room_.options.keepsEmpty = 0;
    Change();
}

bool HallRoom::IsOver() const { return IsDeserted() && now_ - emptySince_ >= room_.options.keepsEmpty / 1000.0; }

const Listing& HallRoom::List() const
{
    if (listing_)
        return *listing_;
    wasShown_ |= room_.options.isVisible;
    listing_ = { room_.name, static_cast<uint8_t>(seats_.size()), room_.options.places, room_.options.isOpen, room_.options.isVisible,
        /*isGone=*/false, {} };
    if (!wasShown_) {
        listing_->name.clear();
        return *listing_;
    }
    Writer size;
    for (const std::string& key : room_.options.listed) {
        const Value* value = room_.keys.Find(key);
        if (!value)
            continue;
        if ((size & key & *value).bytes.size() > MostListedKeys)
            break;
        listing_->keys[key] = *value;
    }
    return *listing_;
}

std::string HallRoom::MasterUser() const
{
    const auto found = std::ranges::find(seats_, room_.master, [](const Seat& seat) { return seat.member.number; });
    return found == seats_.end() || !found->guest ? "" : found->member.user;
}

std::set<std::string> HallRoom::Users() const
{
    std::set<std::string> users;
    for (const Seat& seat : seats_)
        users.insert(seat.member.user);
    return users;
}

bool HallRoom::HasInvited() const
{
    return std::ranges::any_of(seats_, [](const Seat& seat) { return seat.guest && seat.guest->isInvited; });
}

/// Sends a client the true values of keys that it wasn't allowed to set. This happens when it doesn't know yet that it isn't the master any
/// more.
void HallRoom::TellKeys(Guest& from, const message::SetKeys& message, const Keys& known)
{
    Keys correct;
    for (const auto& [key, value] : message.keys) {
        const Value* now = known.Find(key);
        correct[key] = now ? *now : Value();
    }
    from.Tell(message::SetKeys { message.member, correct, from.number, message.number });
}

// Players can't change those of their own keys that the battle server has set, except flags, which show who is ready. A player who is the
// master can't set the keys of others, which name their heroes. After a battle server was in the room, such a master can't set the room's
// keys either, which name the winners.
void HallRoom::Take(Guest& from, const message::SetKeys& message)
{
    Seat* seat = message.member ? Find(message.member) : nullptr;
    const bool isOwn = message.member == from.number;
    const bool isServer = from.user == BattleServerUser;
    const bool isAllowed = (IsMaster(from) && (isServer || (message.member == 0 && !hadServer_)))
        || (seat && isOwn && std::ranges::none_of(message.keys, [seat](const auto& key) { return seat->fixed.contains(key.first); }));
    if (message.member && !seat)
        return;
    if (!Allow(isAllowed))
        return TellKeys(from, message, seat ? seat->member.keys : room_.keys);
    for (const auto& [key, value] : message.keys) {
        if (seat && isServer && !value.Is<bool>())
            seat->fixed.insert(key);
    }
    Keys keys = message.keys;
    if (seat)
        Correct(keys, seat->known);
    if (!Merge(seat ? seat->member.keys : room_.keys, keys, MostFor(from, MostKeys), MostFor(from, seat ? MostMemberKeys : MostRoomKeys))) {
        if (isOwn)
            throw Overstepped("too many keys");
        // the table is full, which may be the fault of others, so the client isn't cut off
        return TellKeys(from, message, seat ? seat->member.keys : room_.keys);
    }
    TellAll(message::SetKeys { message.member, std::move(keys), from.number, message.number });
    if (!seat)
        Change();
}

void HallRoom::Take(Guest& from, const message::SetOptions& message)
{
    if (!Allow(IsMaster(from) && (!IsTeams() || IsLeader(from.user))))
        return from.Tell(message::SetOptions { room_.options }); // a former master must learn the true options
    const Options before = room_.options;
    room_.options = Allowed(message.options, before.places);
    if (from.user != BattleServerUser) {
        room_.options.places = before.places; // players can't change the number of places, because the other members rely on it
        room_.options.keepsAway = before.keepsAway; // nor can they change how long places are kept
        room_.options.keepsEmpty = before.keepsEmpty;
    }
    if (from.user != BattleServerUser && hadServer_)
        room_.options.isOpen = false; // a new player would enter in the middle of a battle or after it
    TellAll(message::SetOptions { room_.options });
    Change();
}

void HallRoom::Take(Guest& from, const message::NewMaster& message)
{
    const Seat* next = Find(message.member);
    const bool takes = from.user == BattleServerUser && message.member == from.number;
    if (!Allow(takes || IsMaster(from)) || !next || !next->guest || message.member == room_.master)
        return;
    if (IsLeader(from.user))
        leader_ = next->member.user;
    Lead(message.member);
}

// While a team looks for a match, somebody else may be the master of its room. That player can't remove the members who are searching. In
// rooms for matches, players can remove only members who are away; otherwise a cheat could open such rooms and send everybody away who
// comes.
void HallRoom::Take(Guest& from, const message::RemoveMember& message)
{
    Seat* seat = Find(message.member);
    const bool isProtected = seat && (IsLeader(seat->member.user) || (seat->hasSetOut && !IsLeader(from.user)));
    const bool isInMatch = seat && seat->guest && IsForMatch() && from.user != BattleServerUser;
    if (!Allow(IsMaster(from) && !isProtected && !isInMatch) || !seat)
        return;
    if (seat->guest || IsTeams()) { // in rooms for matches, a disconnected member may come back at once
        SentAway& sent = sentAway_[seat->member.user];
        sent.until = now_ + (sent.pause *= 10); // the time for which the user can't enter grows with each removal
    }
    seat->isSentAway = true;
    if (!seat->guest)
        return Remove(message.member);
    Guest& removed = *seat->guest;
    Leave(removed, /*comesBack=*/false);
    removed.Tell(message::Leave { false });
}

void HallRoom::Take(Guest& from, message::Call message)
{
    const RemoteCall* call = RemoteCall::Find(message.number);
    if (!call)
        throw Unreadable("a call has no handler");
    CheckArguments(*call, message.arguments);
    const bool isAllowed = call->sender == Sender::Anyone || (call->sender == Sender::Master && MayDecide(from, message.view))
        || (call->sender == Sender::Owner && OwnerOf(message.view) == from.number);
    if (!Allow(isAllowed))
        return;
    const int32_t to = message.whom == To::Master ? room_.master : message.member;
    const bool isForOne = message.whom == To::Master || message.whom == To::One;
    const Guest* except = message.whom == To::AllViaServer ? nullptr : &from;
    message.member = from.number;
    // Only a buffered call reaches members who are away or enter later. One that isn't stored for the latter still reaches the former,
    // unless a player leads the room: a cheat could have any amount kept for them.
    message.isBuffered = message.isBuffered
        && (kept_.Add({ from.number, message.view, Pack(message) }, IsMaster(from), IsLedByPlayer()) || !IsLedByPlayer());
    if (!message.isBuffered && !isForOne)
        return TellAll(message, except);
    const std::string packed = Pack(message);
    Seat* seat = isForOne ? Find(to) : nullptr;
    if (!isForOne)
        TellAllForGood(packed, except);
    else if (seat && message.isBuffered)
        TellForGood(*seat, packed);
    else if (seat && seat->guest)
        seat->guest->Send(packed);
}

void HallRoom::Take(Guest& from, message::State message)
{
    if (!Allow(OwnerOf(message.view) == from.number))
        return;
    message.sender = from.number;
    if (message.isOrdered) {
        if (Seat* master = Find(room_.master); master && master->guest && master->guest != &from)
            master->guest->Tell(message);
        return;
    }
    const std::string packed = Pack(message);
    for (const Seat& seat : seats_) {
        if (seat.guest && seat.guest != &from)
            seat.guest->SendLatest(message.view, packed);
    }
}

void HallRoom::Take(Guest& from, const message::GiveView& message)
{
    if (!Allow(MayMake(from)) || !Find(message.member))
        return;
    owners_[message.view] = message.member;
    if (owners_.size() > (from.user == BattleServerUser ? KeptMessages::Most : KeptMessages::MostOfMember))
        throw Overstepped("too many objects are given away"); // limited, because each new member is sent the whole list
    TellAll(message);
}

void HallRoom::Take(Guest& from, const message::AskForView& message)
{
    if (Seat* owner = Find(OwnerOf(message.view)); owner && owner->guest)
        owner->guest->Tell(message::AskForView { message.view, from.number });
}

void HallRoom::Take(Guest& from, const message::Make& message)
{
    if (!Allow(MayMake(from)))
        return;
    const std::string packed = Pack(message);
    // the object belongs to the room, so it stays when its creator leaves
    kept_.Add({ .sender = 0, .view = message.view, .message = packed }, /*isMasters=*/true, /*isWaiting=*/false);
    TellAllForGood(packed, &from);
}

void HallRoom::Take(Guest& from, const message::Unmake& message)
{
    if (!Allow(MayMake(from)))
        return;
    kept_.Remove([&](const auto& kept) { return kept.view >= message.view && kept.view < message.view + message.views; });
    TellAllForGood(Pack(message), &from);
}

/// Sends a message to all connected members but `except`.
template <class Message>
void HallRoom::TellAll(const Message& message, const Guest* except)
{
    const std::string packed = Pack(message);
    for (const Seat& seat : seats_) {
        if (seat.guest && seat.guest != except)
            seat.guest->Send(packed);
    }
}

HallRoom::Seat* HallRoom::Find(int32_t number)
{
    const auto found = std::ranges::find(seats_, number, [](const Seat& seat) { return seat.member.number; });
    return found == seats_.end() ? nullptr : &*found;
}

HallRoom::Seat* HallRoom::FindUser(const std::string& user)
{
    const auto found = std::ranges::find(seats_, user, [](const Seat& seat) { return seat.member.user; });
    return found == seats_.end() ? nullptr : &*found;
}

/// Returns the member who owns a view: the one to whom it was given, or else its creator. The master owns the views of the room and of
/// members who have left.
int32_t HallRoom::OwnerOf(int32_t view)
{
    const auto given = owners_.find(view);
    const int32_t owner = given == owners_.end() ? view / ViewsPerMember : given->second;
    return owner != 0 && Find(owner) ? owner : room_.master;
}

/// Makes a member the master.
void HallRoom::Lead(int32_t number)
{
    room_.master = number;
    TellAll(message::NewMaster { number });
}

}
