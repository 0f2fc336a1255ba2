#include "servers/link.h"

#include "core/log.h"
#include "net/codec/frames.h"
#include "platform/guard.h"
#include "platform/machinetime.h"
#include "platform/values/utf8.h"
#include "servers/requests.h"
#include "servers/speaking.h"
#include "servers/world.h"

#include <boost/asio.hpp>

#include <map>
#include <ranges>

namespace server {

namespace {

constexpr uint32_t longestRequest = 256 << 10;
constexpr size_t mostUnsent = 4 << 20; // some sixty times the longest answer
constexpr double patience = 60; // seconds that a client has for its login

/// Returns whether all texts in a JSON value, including the names of members, are well formed and free of control characters.
bool IsText(const json::value& value)
{
    if (const json::string* text = value.if_string())
        return values::IsText(*text);
    if (const json::array* list = value.if_array())
        return std::ranges::all_of(*list, IsText);
    const json::object* object = value.if_object();
    return !object
        || std::ranges::all_of(*object, [](const auto& member) { return values::IsText(member.key()) && IsText(member.value()); });
}

/// Returns whether a request is valid UTF-8, and its name and signature are short enough, as both are stored and sent back.
bool IsReadable(const WireRequest& request)
{
    constexpr size_t longest = 200;
    const json::value* signature = request.parameters.if_contains("sig");
    return request.name.size() <= longest && values::IsText(request.name) && IsText(request.parameters)
        && (!signature || (signature->is_string() && signature->get_string().size() <= longest));
}

}

/// A client's connection, with the requests that haven't been answered yet.
struct Link::Line : Visitor {
    explicit Line(std::shared_ptr<tcp::Connection> connection)
        // without an account; false: no new login is required
        : Visitor { std::move(connection), "", std::string(Budget::strangers), false, MachineTime() }
    {
    }

    /// Closes the connection and drops the requests that still wait for their turn, as there may be thousands.
    void End()
    {
        isGone = true;
        connection->Close();
        requests.Clear();
    }
    /// Returns how many bytes this connection takes in the servers' memory, including its own cost.
    size_t Keeps() const { return (16 << 10) + connection->Unsent() + requests.Unanswered(); }
    /// Updates the average of `Keeps`, which says more than a single value, as a long answer is soon gone if the client reads it. To be
    /// called ten times a second.
    void NoteKept() { kept += (double(Keeps()) - kept) * 0.002; }

    Requests requests;
    double kept = 0; // the average of `Keeps`
    // `hasKey`: a message that is wrapped with the world's key has come. `isKnown`: the client has logged in.
    std::atomic<bool> isGone = false, hasKey = false, isKnown = false;
};

/// Data that answers and connections share. Only the thread of the context may use it.
struct Link::Room {
    Link& link;
    Payer payer;
    Handler handler;
    std::vector<std::shared_ptr<Line>> visitors; // the oldest first
    size_t strangers = 0; // how many connections without a login have ever been opened
    std::vector<std::pair<Visitor, std::string>> heldBack; // see Faults::holdsBack
    std::string overtaken; // a push that is sent after the next one; see Faults::reorders
};

Link::Link(std::shared_ptr<boost::asio::io_context> context, Turns& turns, Payer payer, Handler handler, uint16_t port)
    : room_(std::make_shared<Room>(*this, std::move(payer), std::move(handler)))
    , context_(std::move(context))
    , turns_(turns)
    , port_(port)
{
    Open();
}

Link::~Link()
{
    left = nullptr;
    Break();
}

void Link::Open()
{
    listener_.emplace(port_, [context = context_, room = std::weak_ptr(room_)](std::shared_ptr<tcp::Connection> connection) {
        const auto visitor = std::make_shared<Line>(std::move(connection));
        boost::asio::post(*context, [room, visitor] {
            const auto there = room.lock();
            if (!there || !there->link.listener_)
                return visitor->connection->Close(); // it was opened while the server was closing
            there->visitors.push_back(visitor);
            there->link.MakeRoom(visitor->payer);
        });
        const auto frames = std::make_shared<FrameReader>(longestRequest, FrameReader::Noise::Refused);
        return tcp::Events {
            .received =
                [context, room, visitor, frames](std::string_view bytes) {
                    visitor->requests.Received(bytes.size());
                    frames->Read(bytes, [&](std::string body) {
                        // The first message may be a step in the town, which isn't wrapped with the world's key.
                        if (!visitor->hasKey && !(visitor->hasKey = MsgCoder::HasKey(body)))
                            visitor->requests.Drop(body);
                        else if (visitor->isKnown && visitor->requests.IsStep(body)) {
                            if (visitor->requests.AddStep(std::move(body)))
                                boost::asio::post(*context, [room, visitor] { AwaitStep(room, visitor); });
                        } else if (visitor->requests.Add(std::move(body)))
                            boost::asio::post(*context, [room, visitor] { Await(room, visitor); });
                    });
                    return visitor->requests.HasRoom();
                },
            .closed =
                [context, room, visitor] {
                    visitor->isGone = true;
                    boost::asio::post(*context, [room, visitor] {
                        if (const auto there = room.lock())
                            there->link.Cut(visitor);
                    });
                },
        };
    });
    port_ = listener_->Port();
}

// Runs the waiting callbacks first, so that a connection which has just come is closed, too.
void Link::Shut()
{
    listener_.reset();
    context_->restart();
    context_->poll();
    Break();
}

void Link::Guard() const
{
    for (const auto& visitor : std::vector(room_->visitors))
        if (visitor->connection->Unsent() > mostUnsent
            || ((visitor->payer == Budget::strangers || visitor->mustLogIn) && MachineTime() - visitor->since > patience))
            Cut(visitor);
    LimitMemory();
}

/// Closes connections while all of them together take too much memory, with answers that clients don't read and requests that they don't
/// finish. Begins with the payer (an account) whose connections have taken the most, and closes all of these. Each stranger counts
/// separately.
void Link::LimitMemory() const
{
    size_t all = 0;
    for (const auto& visitor : room_->visitors) {
        visitor->NoteKept();
        all += visitor->Keeps();
    }
    if (all <= mostKept)
        return;
    using Payer = std::pair<std::string, const Line*>;
    const auto payerOf
        = [](const auto& visitor) { return Payer(visitor->payer, visitor->payer == Budget::strangers ? visitor.get() : nullptr); };
    std::map<Payer, double> kept;
    for (const auto& visitor : room_->visitors)
        kept[payerOf(visitor)] += visitor->kept;
    while (all > mostKept && !kept.empty()) {
        const auto worst = std::ranges::max_element(kept, {}, [](const auto& each) { return each.second; });
        for (const auto& visitor : std::vector(room_->visitors))
            if (payerOf(visitor) == worst->first) {
                all -= std::min(all, visitor->Keeps());
                Cut(visitor);
            }
        kept.erase(worst);
    }
}

/// When an account has too many connections, closes the oldest of those without a waiting request, or else the oldest of all.
void Link::MakeRoom(std::string payer) const
{
    if (payer == Budget::strangers)
        return MakeRoomForStrangers();
    const auto isPayers = [&](const auto& visitor) { return visitor->payer == payer; };
    const auto isSilent = [&](const auto& visitor) { return isPayers(visitor) && !visitor->requests.IsServed(); };
    for (auto count = size_t(std::ranges::count_if(room_->visitors, isPayers)); count > Budget::MostConnections(payer); --count) {
        const auto silent = std::ranges::find_if(room_->visitors, isSilent);
        Cut(std::shared_ptr(silent == room_->visitors.end() ? *std::ranges::find_if(room_->visitors, isPayers) : *silent));
    }
}

/// Closes the oldest connections without a login when there are too many, unless one has sent a login that still waits to be read. Clients
/// on slow devices need a moment to send a message with the world's key, while an attacker may connect thousands of times. So the limit is
/// higher for connections that haven't sent one yet.
void Link::MakeRoomForStrangers() const
{
    constexpr size_t pause = 20;
    if (++room_->strangers % pause != 0)
        return; // checking all connections takes longer than anything else that a new one causes, so it isn't done each time
    const size_t mostSilent = tcp::MostOfAKind(1000);
    size_t silent = 0, others = 0;
    std::vector<std::shared_ptr<Line>> surplus;
    for (size_t i = room_->visitors.size(); i-- > 0;) {
        const std::shared_ptr<Line>& visitor = room_->visitors[i];
        if (visitor->payer == Budget::strangers
            && (visitor->hasKey ? ++others > Budget::MostConnections(Budget::strangers) : ++silent > mostSilent))
            surplus.push_back(visitor);
    }
    for (const auto& visitor : surplus) {
        Recognise(visitor);
        if (visitor->payer != Budget::strangers)
            continue;
        visitor->End();
    }
    std::erase_if(room_->visitors, [](const auto& visitor) { return visitor->isGone && visitor->account.empty(); });
}

bool Link::Become(Visitor& visitor, const std::string& account) const
{
    const std::string before = std::exchange(visitor.account, account);
    if (before == account)
        return false;
    TellLeft(before);
    return true;
}

bool Link::IsPlayedElsewhere(const Visitor& visitor, const std::string& account, int64_t login) const
{
    return std::ranges::any_of(room_->visitors, [&](const std::shared_ptr<Line>& other) {
        return other.get() != &visitor && other->account == account && !other->mustLogIn && other->login > login;
    });
}

// A connection where a login of another account was refused meanwhile counts, too: the first account is still playing there.
void Link::RequireLogin(std::string_view payer) const
{
    for (const auto& visitor : room_->visitors)
        if (visitor->payer == payer || Zones::OwnerOf(visitor->account) == payer) {
            visitor->mustLogIn = true;
            visitor->since = MachineTime();
        }
}

/// Closes a connection, and reports that its account has left.
void Link::Cut(const std::shared_ptr<Line>& line) const
{
    line->End();
    if (std::erase(room_->visitors, line) > 0)
        TellLeft(line->account);
}

/// Queues a connection's next request among those of its payer, the account whose limits the requests use up. Those of all connections
/// without a login share one queue.
void Link::Await(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line)
{
    const auto there = room.lock();
    if (!there || line->isGone)
        return;
    there->link.Recognise(line);
    there->link.turns_.Add(line->payer, [room, line] { return Serve(room, line); });
}

/// Queues a step in the town. Steps come many times a second and only the latest counts, so they don't hold up the other requests of the
/// connection.
void Link::AwaitStep(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line)
{
    const auto there = room.lock();
    if (!there || line->isGone)
        return;
    there->link.turns_.Add(line->payer, [room, line] {
        const std::string body = line->requests.TakeStep();
        const bool isAwaited = !body.empty() && !line->isGone;
        if (isAwaited)
            Answer(room, line, body);
        if (line->requests.HasRoom())
            line->connection->Resume();
        return isAwaited;
    });
}

/// Finds out which account a stranger's next request belongs to, if it is as short as a login.
void Link::Recognise(const std::shared_ptr<Line>& line) const
{
    const std::string next = line->payer == Budget::strangers ? line->requests.NextIfShort() : "";
    try {
        if (!next.empty())
            NotePayer(line, WireRequest::Read(next));
    } catch (const std::exception&) { // `Serve` reads the request again, and logs the error
    }
}

/// Notes which account's limits the requests of a connection use up, once a request tells it.
void Link::NotePayer(const std::shared_ptr<Line>& line, const WireRequest& request) const
{
    std::string payer = room_->payer(request);
    if (payer == Budget::strangers || payer == line->payer)
        return;
    line->payer = std::move(payer);
    MakeRoom(line->payer);
}

/// Answers one request, and queues the next one for another turn. Returns false if the connection has ended.
bool Link::Serve(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line)
{
    if (line->isGone)
        return false;
    Answer(room, line, line->requests.Take());
    line->isKnown = !line->account.empty();
    if (line->requests.HasMore())
        Await(room, line);
    else
        line->connection->Resume();
    return true;
}

/// Answers a request. If it can't be decoded, the connection is closed; if its texts are invalid, the request is refused.
void Link::Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line, const std::string& body)
{
    const auto there = room.lock();
    if (!there || there->link.isSilent)
        return;
    WireRequest request;
    try {
        request = WireRequest::Read(body);
    } catch (const std::exception& error) {
        spdlog::error("a local server could not read a request: {}", error.what());
        return there->link.Cut(line);
    }
    there->link.NotePayer(line, request);
    if (line->isGone)
        return; // it was closed to make room for newer connections
    json::object reply;
    try {
        // Clients repeat a request after a lost connection, but not after a refusal.
        reply = IsReadable(request) ? there->handler(*line, request) : json::object { { "err1", "This request can't be read." } };
    } catch (const std::exception& error) {
        spdlog::error("a local server failed to answer {}: {}", request.name, error.what());
        const Speaking language(request.parameters);
        reply = { { "err", fmt::format(fmt::runtime(Say({ "{} can't be answered.", "无法处理请求{}" })), request.name) } };
    }
    const json::value* signature = request.parameters.if_contains("sig");
    if (!signature || !signature->is_string())
        return;
    std::string frame = WriteFrame(WireMessage(signature->get_string(), there->link.Changed(std::move(reply))));
    there->link.turns_.Sends(frame.size());
    there->link.Send(*line, std::move(frame));
}

void Link::Push(const std::string& account, std::string_view name, const json::object& content) const
{
    std::string frame = WriteFrame(WireMessage(name, Changed(content)));
    if (reorders && room_->overtaken.empty()) {
        room_->overtaken = std::move(frame);
        return;
    }
    Transmit(account, frame + std::exchange(room_->overtaken, {}));
}

namespace {

/// Returns whether two connections belong to the same client, which has lost one of them. Clients without a number can't be told apart.
bool IsSameClient(const Link::Visitor& one, const Link::Visitor& other)
{
    return one.login != 0 && one.login == other.login && one.account == other.account;
}

}

void Link::Displace(const Visitor& visitor, std::string_view name, const json::object& content) const
{
    const std::string frame = WriteFrame(WireMessage(name, content));
    std::erase_if(room_->visitors, [&](const std::shared_ptr<Line>& other) {
        if (other.get() == &visitor || other->account != visitor.account || IsSameClient(*other, visitor))
            return false;
        other->connection->Send(frame);
        other->End();
        return true;
    });
}

// After a silence, what was sent on an earlier connection may arrive later than what was sent on this one. So the times of the requests
// tell which connections are earlier, not the order of arrival.
void Link::TakeOver(const Visitor& visitor) const
{
    std::erase_if(room_->visitors, [&](const std::shared_ptr<Line>& other) {
        const bool isGivenUp = other->asked < visitor.asked && IsSameClient(*other, visitor);
        if (isGivenUp)
            other->End();
        return isGivenUp;
    });
}

void Link::Transmit(const std::string& account, const std::string& frames) const
{
    for (const auto& visitor : room_->visitors)
        if (visitor->account == account && !visitor->mustLogIn) {
            turns_.Sends(frames.size()); // one player's step in the town may go to many others
            Send(*visitor, frames);
        }
}

/// Sends a frame, or keeps it until `SendHeldBack` if tests have set `holdsBack`.
void Link::Send(const Visitor& visitor, std::string frame) const
{
    frame.insert(0, garbage);
    if (holdsBack)
        room_->heldBack.emplace_back(visitor, std::move(frame));
    else
        Transmit(visitor, std::move(frame));
}

/// Sends a frame. Tests can have it break off (`cutAfter`) or arrive byte by byte (`dribbles`).
void Link::Transmit(const Visitor& visitor, std::string frame) const
{
    const bool isCut = room_->link.cutAfter >= 0 && frame.size() >= static_cast<size_t>(cutAfter);
    if (isCut)
        frame.resize(cutAfter);
    if (cutAfter >= 0)
        room_->link.cutAfter -= static_cast<int32_t>(frame.size());
    for (size_t i = 0, part = dribbles ? 1 : frame.size(); i < frame.size(); i += part)
        visitor.connection->Send(frame.substr(i, part));
    if (isCut) {
        room_->link.cutAfter = -1;
        visitor.connection->Close();
    }
}

void Link::SendHeldBack()
{
    holdsBack = false;
    for (auto& [visitor, frame] : std::exchange(room_->heldBack, {}))
        Transmit(visitor, std::move(frame));
}

void Link::Break()
{
    for (const auto& visitor : std::exchange(room_->visitors, {})) {
        visitor->End();
        TellLeft(visitor->account);
    }
}

/// Reports that an account has left, unless another connection is playing as the same account.
void Link::TellLeft(const std::string& account) const
{
    const bool isStillHere = std::ranges::any_of(room_->visitors, [&](const auto& visitor) { return visitor->account == account; });
    if (left && !account.empty() && !isStillHere)
        ::Guard(nullptr, "leaving", [&] { left(account); }); // this may throw when the player can't be read or saved
}

}
