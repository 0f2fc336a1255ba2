#include "link.h"

#include "core/log.h"
#include "net/codec/frames.h"

#include <boost/asio.hpp>

namespace server {

/// What answers and connections share; it belongs to the thread of the context.
struct Link::Room {
    Link& link;
    Handler handler;
    std::set<std::shared_ptr<Visitor>> visitors;
};

void Link::Visitor::Send(std::string_view signature, json::object content) const
{
    connection->Send(WriteFrame(WireMessage(signature, std::move(content))));
}

Link::Link(std::shared_ptr<boost::asio::io_context> context, Handler handler, uint16_t port)
    : room_(std::make_shared<Room>(*this, std::move(handler)))
    , listener_(port, [context, room = std::weak_ptr(room_)](std::shared_ptr<tcp::Connection> connection) {
        const auto visitor = std::make_shared<Visitor>(std::move(connection));
        boost::asio::post(*context, [room, visitor] {
            if (const auto there = room.lock())
                there->visitors.insert(visitor);
        });
        const auto coder = std::make_shared<JsonCoder>();
        return tcp::Events {
            .received = [context, room, visitor, coder](std::string_view bytes) {
                coder->ByteDecoder(bytes, [&](json::object body) {
                    boost::asio::post(*context, [room, visitor, body = std::move(body)] { Answer(room, visitor, body); });
                });
                return true;
            },
            .closed = [context, room, visitor] {
                boost::asio::post(*context, [room, visitor] {
                    if (const auto there = room.lock())
                        there->visitors.erase(visitor);
                });
            },
        };
    })
{
}

Link::~Link() { Break(); }

void Link::Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Visitor>& visitor, const json::object& body)
{
    const auto there = room.lock();
    if (!there || there->link.isSilent)
        return;
    try {
        const WireRequest request = WireRequest::Read(body);
        json::object reply = there->handler(*visitor, request);
        if (const json::value* signature = request.parameters.if_contains("sig"))
            visitor->Send(signature->as_string(), std::move(reply));
    } catch (const std::exception& error) {
        spdlog::error("a local server could not read a request: {}", error.what());
        visitor->connection->Close();
    }
}

void Link::Push(const std::string& account, std::string_view name, const json::object& content) const
{
    for (const auto& visitor : room_->visitors)
        if (visitor->account == account)
            visitor->Send(name, content);
}

void Link::Break()
{
    for (const auto& visitor : std::exchange(room_->visitors, {}))
        visitor->connection->Close();
}

}
