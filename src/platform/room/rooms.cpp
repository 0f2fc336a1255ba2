#include "platform/room/rooms.h"

#include "platform/guid.h"
#include "platform/room/hall.h"
#include "platform/underway.h"
#include "platform/world.h"

// The client's side of the room service: its connection to the hall (the room server), and the room that the player is in.

using namespace room;

namespace {

constexpr double AnswerLimit = 10, PingEvery = 1;
constexpr double LongestDeaf = 15; // seconds without an answer to a ping after which a connection counts as lost, even if it seems open

}

Rooms::Rooms(World& world)
    : world_(world)
{
    world.phases.input.Add([this] { Update(); });
    world.phases.drawing.Add([this] { EndFrame(); });
}

void Rooms::Connect(std::unique_ptr<Line> line, const Login& login)
{
    Lose("another connection is made");
    line_ = std::move(line);
    standing_ = Standing::Connecting;
    answerDue_ = world_.clock.RealNow() + AnswerLimit;
    me_->user = login.user;
    Send(message::Hello { RemoteCall::Checksum(), login.user, login.proof });
}

Rooms::~Rooms()
{
    if (!IsOffline())
        Leave(Leaving::ForGood);
}

void Rooms::PlayOffline()
{
    if (IsOffline())
        return;
    Leave(Leaving::ForGood);
    Lose("offline mode begins");
    auto [mine, halls] = ShortLine();
    hall_ = std::make_unique<Hall>();
    hall_->Enter(std::move(halls), me_->user.empty() ? NewGuid() : me_->user);
    line_ = std::move(mine);
    Pump();
}

void Rooms::Disconnect(Leaving how)
{
    if (!IsOffline())
        Leave(how);
    Lose("disconnected");
}

/// Ends the connection. Running requests are answered with Refusal::NoAnswer.
void Rooms::Lose(const std::string& why)
{
    const bool wasUp = standing_ != Standing::Away;
    if (line_)
        line_->Close();
    line_ = nullptr;
    hall_ = nullptr;
    standing_ = Standing::Away;
    isInLobby_ = false;
    LeaveRoom();
    Answer(joining_, Refusal::NoAnswer);
    Answer(enteringLobby_, Refusal::NoAnswer);
    if (wasUp)
        Tell(&RoomListener::OnDisconnected, why);
    RunEvents();
}

/// Forgets the room and its members. Keys of this player that the server hasn't confirmed are sent again with the next request for a room.
void Rooms::LeaveRoom()
{
    for (const auto& [key, number] : unconfirmed_) {
        if (key.first == me_->number)
            unsaid_.insert(key.second);
    }
    room_ = {};
    members_.clear();
    owners_.clear();
    unconfirmed_.clear();
    me_->number = -1;
    isLeaving_ = false;
}

bool Rooms::IsMaster() const { return IsInRoom() ? room_.master == me_->number : IsOffline(); }

void Rooms::Send(std::string message)
{
    if (line_)
        line_->Send(std::move(message));
    if (IsOffline())
        Pump();
}

/// Lets the offline hall handle all messages, and takes its answers. So in offline mode, requests are answered before the function returns
/// that has sent them.
void Rooms::Pump()
{
    hall_->Update(world_.clock.RealNow());
    while (const auto message = line_ ? line_->Receive() : std::nullopt)
        Take(*message);
    RunEvents();
}

/// Calls `tell` for each listener that is enabled.
void Rooms::ForListeners(const std::function<void(RoomListener&)>& tell)
{
    std::erase_if(listeners_, [](const auto& listener) { return !listener; });
    for (const Ref<RoomListener>& listener : std::vector(listeners_)) {
        if (listener && listener->Enabled() && listener->object->ActiveInScene())
            Guard(listener.Get(), "event of the room service", [&] { tell(*listener); });
    }
}

/// Marks unanswered requests, so that tests, which run the game faster than real time, wait for the answers.
void Rooms::MarkUnderway()
{
    const bool isAwaiting = !IsOffline() && (standing_ == Standing::Connecting || joining_ || enteringLobby_ || isLeaving_);
    if (!isAwaiting)
        underway_ = nullptr;
    else if (!underway_)
        underway_ = world_.Get<Underway>().Mark();
}

/// Runs all events in order. Events that their handlers cause are appended and run afterwards, not inside the handler.
void Rooms::RunEvents()
{
    if (std::exchange(isTelling_, true))
        return;
    while (!events_.empty()) {
        const auto event = std::move(events_.front());
        events_.pop_front();
        event();
    }
    isTelling_ = false;
}

/// Handles the messages that have arrived, and gives the connection up if the server doesn't answer any more.
void Rooms::Update()
{
    if (!line_)
        return;
    if (IsOffline())
        return Pump();
    while (!pauses_.Any() && line_) {
        const auto message = line_->Receive();
        if (!message)
            break;
        Take(*message);
        RunEvents();
    }
    const double now = world_.clock.RealNow();
    pausedAt_ = pauses_.Any() ? now : pausedAt_;
    if (line_ && !pauses_.Any() && !line_->IsOpen())
        return Lose("the connection was lost");
    if ((standing_ == Standing::Connecting || joining_ || enteringLobby_) && now > answerDue_ && !pauses_.Any())
        return Lose("the room server doesn't answer");
    if (IsConnected() && askedAt_ > 0 && now - askedAt_ > LongestDeaf && !pauses_.Any())
        return Lose("the room server isn't heard any more");
    if (IsConnected() && now >= nextPing_) {
        nextPing_ = now + PingEvery;
        askedAt_ = askedAt_ > 0 ? askedAt_ : now;
        Send(message::Ping { now, 0, heard_ });
    }
}

Request Rooms::JoinLobby(const room::Lobby& lobby)
{
    Answer(enteringLobby_, Refusal::NotNow);
    const Request request = enteringLobby_ = New<room::Answer>();
    answerDue_ = world_.clock.RealNow() + AnswerLimit;
    if (IsConnected() && !IsInRoom())
        Send(message::EnterLobby { lobby });
    else
        Answer(enteringLobby_, Refusal::NotNow);
    return request;
}

void Rooms::LeaveLobby()
{
    if (isInLobby_)
        Send(message::LeaveLobby());
}

Request Rooms::Join(const std::string& name, std::vector<std::string> expected)
{
    return Ask({ message::How::Join, { name, lobby_ }, *me_, std::move(expected) });
}

Request Rooms::Return(const std::string& name)
{
    message::Join join { message::How::Join, { name, lobby_ }, *me_ };
    join.me.keys = {};
    for (const auto& [key, value] : me_->keys) {
        if (unsaid_.contains(key)) // only keys that were set since the connection was lost; of the others, the room may have newer values
            join.me.keys[key] = value;
    }
    join.returns = true;
    return Ask(std::move(join));
}

Request Rooms::JoinAny(const Wanted& wanted)
{
    return Ask({ message::How::Any, { "", wanted.lobby.value_or(lobby_), { wanted.places } }, *me_, wanted.expected, wanted.filter });
}

Request Rooms::Create(const std::string& name, const Plan& plan)
{
    return Ask({ message::How::Create, { name, plan.lobby.value_or(lobby_), plan.options, plan.keys }, *me_, plan.expected });
}

Request Rooms::JoinOrCreate(const std::string& name, const Plan& plan)
{
    return Ask({ message::How::JoinOrCreate, { name, plan.lobby.value_or(lobby_), plan.options, plan.keys }, *me_, plan.expected });
}

/// Sends a request for a room. Refuses it at once if there is no connection or another room.
Request Rooms::Ask(message::Join join)
{
    join.names = sharedNames.Checksum();
    join.heard = heard_ = join.returns ? heard_ : 0;
    const Request request = New<room::Answer>();
    if (standing_ != Standing::Ready) {
        *request = { /*isOver=*/true, Refusal::NotNow };
        return request;
    }
    joining_ = request;
    said_ = join.me.keys;
    standing_ = Standing::Joining;
    answerDue_ = world_.clock.RealNow() + AnswerLimit;
    Send(join);
    return request;
}

/// Ends a request with this result, if there is one.
void Rooms::Answer(Request& request, Refusal why)
{
    if (const Request answered = std::exchange(request, nullptr))
        *answered = { /*isOver=*/true, why };
}

bool Rooms::Leave(Leaving how)
{
    if (standing_ < Standing::Joining)
        return false;
    if (!std::exchange(isLeaving_, true))
        Send(message::Leave { how == Leaving::ToComeBack });
    return true;
}

Ptr<Player> Rooms::Find(int32_t number) const
{
    const auto found = std::ranges::find(members_, number, [](const auto& member) { return member->number; });
    return found == members_.end() ? nullptr : *found;
}

bool Rooms::Has(std::string_view user) const
{
    return std::ranges::any_of(members_, [user](const auto& member) { return member->user == user && !member->isAway; });
}

bool Rooms::HasPlaceFor(std::string_view user, size_t kept) const
{
    return IsInRoom() && !IsOffline() && !Has(user) && members_.size() + kept < room_.options.places;
}

void Rooms::SetRoom(const Keys& keys)
{
    if (!IsMaster() || !IsInRoom())
        throw std::logic_error("only the master sets a room's keys");
    for (const auto& [key, value] : keys) {
        room_.keys[key] = value;
        unconfirmed_[{ 0, key }] = lastSet_ + 1;
    }
    Send(message::SetKeys { 0, keys, me_->number, ++lastSet_ });
}

void Rooms::SetPlayer(const Ptr<Player>& player, const Keys& keys)
{
    if (player != me_ && !IsMaster())
        throw std::logic_error("only the master sets another player's keys");
    for (const auto& [key, value] : keys)
        player->keys[key] = value;
    for (const auto& [key, value] : keys) {
        if (player == me_ && !IsInRoom())
            unsaid_.insert(key);
    }
    if (!IsInRoom())
        return; // the next request for a room will contain the keys
    for (const auto& [key, value] : keys)
        unconfirmed_[{ player->number, key }] = lastSet_ + 1;
    Send(message::SetKeys { player->number, keys, me_->number, ++lastSet_ });
}

void Rooms::SetOptions(const Options& options) { Send(message::SetOptions { room_.options = options }); }
void Rooms::SetMaster(const Player& member) { Send(message::NewMaster { member.number }); }
void Rooms::Remove(const Player& member) { Send(message::RemoveMember { member.number }); }

bool Rooms::AddLocal(const Ptr<Player>& player)
{
    if (!IsInRoom() || Find(player->number))
        return false;
    members_.insert(std::ranges::upper_bound(members_, player->number, {}, [](const auto& member) { return member->number; }), player);
    return true;
}

void Rooms::DropLocal(int32_t number)
{
    std::erase_if(members_, [&](const auto& member) { return member->number == number && member != me_; });
}

double Rooms::Time() const { return world_.clock.RealNow() + ahead_; }

int32_t Rooms::RoundTrip() const
{
    const double waited = askedAt_ > 0 && !pauses_.Any() ? world_.clock.RealNow() - askedAt_ : 0;
    return static_cast<int32_t>(std::max(roundTrip_, waited) * 1000);
}

/// Reads a message and passes it to the overload for its type. An unreadable message ends the connection.
void Rooms::Take(const std::string& bytes)
{
    const auto read = [&] {
        using namespace message;
        Unpack<Welcome, Refused, Ping, EnterLobby, message::LeaveLobby, RoomList, JoinFailed, Joined, message::Leave, MemberEntered,
            MemberLeft, NewMaster, SetKeys, message::SetOptions, message::Call, State, GiveView, AskForView, message::Make,
            message::Unmake>(Reader(bytes, &members_), [this](const auto& message) {
            heard_ += IsLasting(message);
            Take(message);
        });
    };
    if (!Guard(nullptr, "message from the room server", read))
        Lose("the room server sent something unreadable");
}

/// The server has accepted the login.
void Rooms::Take(const message::Welcome& message)
{
    me_->user = message.user;
    standing_ = Standing::Ready;
    nextPing_ = askedAt_ = 0;
    Tell(&RoomListener::OnServerReached);
}

/// The server has refused the login, or closes the connection because of what this client has sent.
void Rooms::Take(const message::Refused& message)
{
    if (standing_ == Standing::Connecting)
        Tell(&RoomListener::OnRefused, message.why);
    Lose(message.why);
}

/// Estimates how far the hall's clock is ahead. Only the quickest answers count, because they are the most exact; the limit for them rises
/// slowly. If the result differs by more than the delay explains, one of the machines was suspended, and the new value counts at once.
void Rooms::Take(const message::Ping& message)
{
    askedAt_ = 0;
    const double now = world_.clock.RealNow(), took = now - message.sent, ahead = message.hallTime + took / 2 - now;
    const bool isFirst = roundTrip_ == 0, hasSlept = std::abs(ahead - ahead_) > took + quickest_;
    if (isFirst || message.sent > pausedAt_) // otherwise the answer may have waited for the end of a pause
        roundTrip_ = isFirst ? took : roundTrip_ + (took - roundTrip_) / 8;
    if (isFirst || hasSlept || took <= quickest_)
        ahead_ = ahead;
    quickest_ = isFirst ? took : std::min(took, quickest_ * 1.05);
}

void Rooms::Take(const message::EnterLobby& message)
{
    lobby_ = message.lobby;
    isInLobby_ = true;
    Answer(enteringLobby_, Refusal::None);
    Tell(&RoomListener::OnLobbyJoined);
}

void Rooms::Take(const message::LeaveLobby&)
{
    isInLobby_ = false;
    Tell(&RoomListener::OnLobbyLeft);
}

void Rooms::Take(const message::RoomList& message) { Tell(&RoomListener::OnRoomList, message.rooms); }

/// The server has refused a request for a room.
void Rooms::Take(const message::JoinFailed& message)
{
    Answer(joining_, message.why);
    if (isLeaving_)
        return; // the player has cancelled the search
    standing_ = Standing::Ready;
    if (message.why == Refusal::OtherNames)
        Tell(&RoomListener::OnRefused, std::string("the room's players have other content"));
    switch (message.how) {
    case message::How::Any: return Tell(&RoomListener::OnJoinAnyFailed, message.why);
    case message::How::Create: return Tell(&RoomListener::OnCreateFailed, message.why);
    default: return Tell(&RoomListener::OnJoinFailed, message.why);
    }
}

/// Called when the server has let this player into a room.
void Rooms::Take(const message::Joined& message)
{
    if (isLeaving_)
        return Answer(joining_, Refusal::NotNow);
    Keys later; // keys that were set after the request for the room was sent
    for (const std::string& key : std::exchange(unsaid_, {})) {
        if (const Value* said = said_.Find(key); !said || *said != me_->keys.At(key))
            later[key] = me_->keys.At(key);
    }
    room_ = message.room;
    heard_ = message.heard;
    standing_ = Standing::InRoom;
    isInLobby_ = false;
    members_.clear();
    for (const Player& member : message.members) {
        const bool isMe = member.number == message.me;
        members_.push_back(isMe ? me_ : New<Player>());
        *members_.back() = member;
        members_.back()->isMe = isMe;
    }
    if (!later.empty())
        SetPlayer(later);
    Answer(joining_, Refusal::None);
    if (message.isNew)
        Tell(&RoomListener::OnRoomCreated);
    Tell(&RoomListener::OnRoomJoined);
}

/// The hall confirms that the client has left its room. Now the client can look for another room, as after connecting, so listeners get
/// OnServerReached again.
void Rooms::Take(const message::Leave&)
{
    const bool wasInRoom = IsInRoom();
    if (!wasInRoom && !isLeaving_)
        return;
    standing_ = Standing::Ready;
    LeaveRoom();
    if (wasInRoom)
        Tell(&RoomListener::OnRoomLeft);
    Tell(&RoomListener::OnServerReached);
}

/// Adds a member who enters, or updates one who returns, who keeps its number and its Player record. Keys that this client has set and that
/// aren't confirmed yet keep their values.
void Rooms::Take(const message::MemberEntered& message)
{
    Ptr<Player> member = Find(message.member.number);
    if (!member)
        AddLocal(member = New<Player>(message.member));
    Player entered = message.member;
    for (const auto& [key, number] : unconfirmed_) {
        if (key.first == member->number)
            entered.keys[key.second] = member->keys.At(key.second);
    }
    *member = std::move(entered);
    Tell(&RoomListener::OnPlayerEntered, member);
}

/// A member has left, or has lost the connection and may come back.
void Rooms::Take(const message::MemberLeft& message)
{
    const Ptr<Player> member = Find(message.member);
    if (!member)
        return;
    member->isAway = message.comesBack;
    if (!message.comesBack) {
        std::erase(members_, member);
        std::erase_if(owners_, [&](const auto& owned) { return owned.second == member->number; });
    }
    Tell(&RoomListener::OnPlayerLeft, member);
}

/// Notes the new master of the room. If it is a battle server, all views belong to their creators again; see HallRoom::ForgetLeaders.
void Rooms::Take(const message::NewMaster& message)
{
    room_.master = message.member;
    if (Master() && Master()->user == BattleServerUser)
        owners_.clear();
    Tell(&RoomListener::OnMasterSwitched, Master());
}

/// Takes over changed keys. It skips keys that this client has set itself until the hall has confirmed them, because those values are
/// newer.
void Rooms::Take(const message::SetKeys& message)
{
    const Ptr<Player> member = message.member ? Find(message.member) : nullptr;
    if (message.member && !member)
        return;
    for (const auto& [key, value] : message.keys) {
        const auto mine = unconfirmed_.find({ message.member, key });
        const bool isAnswer = mine != unconfirmed_.end() && message.sender == me_->number && message.number == mine->second;
        if (mine != unconfirmed_.end() && !isAnswer)
            continue;
        // also for confirmations, because the hall may have refused the value that was set here
        (member ? member->keys : room_.keys)[key] = value;
        if (isAnswer)
            unconfirmed_.erase(mine);
    }
    if (member)
        Tell(&RoomListener::OnPlayerProperties, member, message.keys);
    else
        Tell(&RoomListener::OnRoomProperties, message.keys);
}
