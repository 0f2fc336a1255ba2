#include "servers/link.h"

#include "core/log.h"
#include "net/codec/frames.h"

#include <boost/asio.hpp>

namespace server {

/// What answers and connections share; it belongs to the thread of the context.
struct Link::Room {
    Link& link;
    Handler handler;
    std::set<std::shared_ptr<Visitor>> visitors;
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
        const auto visitor = std::make_shared<Visitor>(std::move(connection));
        boost::asio::post(*context, [room, visitor] {
            if (const auto there = room.lock(); there && there->link.listener_)
                there->visitors.insert(visitor);
            else
                visitor->connection->Close(); // came while the server shut
        });
        const auto coder = std::make_shared<JsonCoder>();
        return tcp::Events {
            .received =
                [context, room, visitor, coder](std::string_view bytes) {
                    coder->ByteDecoder(bytes, [&](json::object body) {
                        boost::asio::post(*context, [room, visitor, body = std::move(body)] { Answer(room, visitor, body); });
                    });
                    return true;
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

void Link::Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Visitor>& visitor, const json::object& body)
{
    const auto there = room.lock();
    if (!there || there->link.isSilent)
        return;
    try {
        const WireRequest request = WireRequest::Read(body);
        json::object reply = there->link.Changed(there->handler(*visitor, request));
        if (const json::value* signature = request.parameters.if_contains("sig"))
            there->link.Send(*visitor, WriteFrame(WireMessage(signature->as_string(), std::move(reply))));
    } catch (const std::exception& error) {
        spdlog::error("a local server could not read a request: {}", error.what());
        visitor->connection->Close();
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
    std::erase_if(room_->visitors, [&](const std::shared_ptr<Visitor>& other) {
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
