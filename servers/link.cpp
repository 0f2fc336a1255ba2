#include "servers/link.h"

#include "core/log.h"
#include "net/codec/frames.h"

#include <boost/asio.hpp>

#include <deque>
#include <mutex>

namespace server {

namespace {

constexpr uint32_t longestRequest = 256 << 10;
constexpr size_t mostWaiting = 16; // requests of one connection; what else it sends stays on the line
constexpr size_t mostStrangers = 100, mostUnsent = 32 << 20;
constexpr double patience = 60; // seconds for a stranger to log in
constexpr double requestsASecond = 60, mostAtOnce = 300;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

}

/// A visitor's connection, with the requests that have come and not been answered yet.
struct Link::Line : Visitor {
    Line(std::shared_ptr<tcp::Connection> connection, boost::asio::io_context& context)
        : Visitor { std::move(connection), "", false, Now() }
        , pause(context)
    {
    }

    /// Returns whether nothing waited before.
    bool Add(json::object body)
    {
        const std::scoped_lock lock(mutex);
        waiting.push_back(std::move(body));
        return !std::exchange(isServed, true);
    }
    bool HasRoom()
    {
        const std::scoped_lock lock(mutex);
        return waiting.size() < mostWaiting;
    }
    json::object First()
    {
        const std::scoped_lock lock(mutex);
        json::object body = std::move(waiting.front());
        waiting.pop_front();
        return body;
    }
    bool HasMore()
    {
        const std::scoped_lock lock(mutex);
        return isServed = !waiting.empty();
    }
    /// Seconds until the next request may be answered.
    double Wait()
    {
        const double now = Now();
        credit = std::min(mostAtOnce, credit + (now - std::exchange(last, now)) * requestsASecond);
        return credit >= 1 ? 0 : 1 / requestsASecond;
    }

    std::mutex mutex;
    std::deque<json::object> waiting;
    bool isServed = false;
    boost::asio::steady_timer pause;
    double credit = mostAtOnce, last = Now();
};

/// What answers and connections share; it belongs to the thread of the context.
struct Link::Room {
    Link& link;
    Handler handler;
    std::set<std::shared_ptr<Line>> visitors;
    bool isGuarded = false;
    std::vector<std::pair<Visitor, std::string>> heldBack;
    std::string overtaken;
};

Link::Link(std::shared_ptr<boost::asio::io_context> context, Handler handler, uint16_t port)
    : room_(std::make_shared<Room>(*this, std::move(handler)))
    , context_(std::move(context))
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
        const auto visitor = std::make_shared<Line>(std::move(connection), *context);
        boost::asio::post(*context, [room, visitor] {
            if (const auto there = room.lock(); there && there->link.listener_)
                there->visitors.insert(visitor);
            else
                visitor->connection->Close(); // came while the server shut
        });
        const auto coder = std::make_shared<JsonCoder>(longestRequest);
        return tcp::Events {
            .received =
                [context, room, visitor, coder](std::string_view bytes) {
                    coder->ByteDecoder(bytes, [&](json::object body) {
                        if (visitor->Add(std::move(body)))
                            boost::asio::post(*context, [context, room, visitor] { Serve(context, room, visitor); });
                    });
                    return visitor->HasRoom();
                },
            .closed =
                [context, room, visitor] {
                    boost::asio::post(*context, [room, visitor] {
                        if (const auto there = room.lock(); there && there->visitors.erase(visitor))
                            there->link.TellLeft(visitor->account);
                    });
                },
        };
    });
    port_ = listener_->Port();
}

/// Who came just now is told, too.
void Link::Shut()
{
    listener_.reset();
    context_->restart();
    context_->poll();
    Break();
}

void Link::Guard()
{
    room_->isGuarded = true;
    std::vector<std::shared_ptr<Line>> strangers;
    for (const auto& visitor : std::set(room_->visitors)) {
        if (visitor->connection->Unsent() > mostUnsent)
            Cut(visitor);
        else if (!visitor->isKnown)
            strangers.push_back(visitor);
    }
    std::ranges::sort(strangers, std::greater(), [](const auto& stranger) { return stranger->since; });
    for (size_t i = 0; i < strangers.size(); ++i)
        if (i >= mostStrangers || Now() - strangers[i]->since > patience)
            Cut(strangers[i]);
}

void Link::Cut(const std::shared_ptr<Line>& line) const
{
    line->connection->Close();
    if (room_->visitors.erase(line))
        TellLeft(line->account);
}

/// Answers one request, and goes to the end of the queue for the next one.
void Link::Serve(
    const std::shared_ptr<boost::asio::io_context>& context, const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line)
{
    const auto there = room.lock();
    if (const double wait = there && there->isGuarded ? line->Wait() : 0; wait > 0) {
        line->pause.expires_after(std::chrono::microseconds(int64_t(wait * 1e6)));
        return line->pause.async_wait([=](const boost::system::error_code&) { Serve(context, room, line); });
    }
    line->credit -= 1;
    Answer(room, line, line->First());
    if (line->HasMore())
        boost::asio::post(*context, [=] { Serve(context, room, line); });
    else
        line->connection->Resume();
}

void Link::Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line, const json::object& body)
{
    const auto there = room.lock();
    if (!there || there->link.isSilent)
        return;
    try {
        const WireRequest request = WireRequest::Read(body);
        json::object reply = there->link.Changed(there->handler(*line, request));
        if (const json::value* signature = request.parameters.if_contains("sig"))
            there->link.Send(*line, WriteFrame(WireMessage(signature->as_string(), std::move(reply))));
    } catch (const std::exception& error) {
        spdlog::error("a local server could not read a request: {}", error.what());
        there->link.Cut(line);
    }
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

void Link::Displace(const Visitor& visitor, std::string_view name, const json::object& content) const
{
    const std::string frame = WriteFrame(WireMessage(name, content));
    std::erase_if(room_->visitors, [&](const std::shared_ptr<Line>& other) {
        if (other.get() == &visitor || other->account != visitor.account)
            return false;
        other->connection->Send(frame);
        other->connection->Close();
        return true;
    });
}

void Link::Transmit(const std::string& account, const std::string& frames) const
{
    for (const auto& visitor : room_->visitors)
        if (visitor->account == account)
            Send(*visitor, frames);
}

void Link::Send(const Visitor& visitor, std::string frame) const
{
    frame.insert(0, garbage);
    if (holdsBack)
        room_->heldBack.emplace_back(visitor, std::move(frame));
    else
        Transmit(visitor, std::move(frame));
}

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

void Link::LetGo()
{
    holdsBack = false;
    for (auto& [visitor, frame] : std::exchange(room_->heldBack, {}))
        Transmit(visitor, std::move(frame));
}

void Link::Break()
{
    for (const auto& visitor : std::exchange(room_->visitors, {})) {
        visitor->connection->Close();
        TellLeft(visitor->account);
    }
}

void Link::TellLeft(const std::string& account) const
{
    const bool isStillHere = std::ranges::any_of(room_->visitors, [&](const auto& visitor) { return visitor->account == account; });
    if (left && !account.empty() && !isStillHere)
        left(account);
}

}
