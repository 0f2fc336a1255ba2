#include "net/netchannel.h"

#include "core/log.h"
#include "net/codec/frames.h"

#include <deque>
#include <mutex>

namespace {

/// Returns a message about the connection itself, in the form of a server's message.
json::object LocalEvent(int32_t kind, bool state)
{
    return { { "0", kind }, { "1", state ? R"({"state":true})" : R"({"state":false})" }, { "2", 0 }, { "id", 0 } };
}

/// Returns whether a message has the number of a connection event. Only this class may create these; a server's message with such a number
/// is dropped.
bool IsEventOfConnection(const json::object& body)
{
    const json::value* kind = body.if_contains("0");
    const int64_t* number = kind ? kind->if_int64() : nullptr;
    return number && *number >= MsgCmd::CMD_NET_CONNECT && *number <= MsgCmd::CMD_NET_ERROR;
}

}

/// The queue of messages from the network thread to the game's thread. Only the newest connection may add to it.
struct NetChannel::Incoming {
    struct Message {
        json::object body;
        uint64_t from;
        size_t size = 0; // number of bytes received for this message
    };

    /// Adds a message. Returns false if the queue is full, because the game can't keep up.
    bool Put(uint64_t from, json::object body, size_t size = 0)
    {
        const std::lock_guard lock(mutex);
        if (from != newest)
            return true; // an older connection, whose messages are dropped
        messages.push_back({ std::move(body), from, size });
        bytes += size;
        return !(isFull = messages.size() >= MostWaiting || bytes >= MostBytesWaiting);
    }

    /// Adds the event that a connection has ended, once for each connection.
    void End(uint64_t from, bool byMe)
    {
        const std::lock_guard lock(mutex);
        if (from == newest)
            messages.push_back({ LocalEvent(MsgCmd::CMD_NET_DISCONNECT, byMe), from });
        newest = from == newest ? 0 : newest;
    }

    std::optional<Message> Take()
    {
        const std::lock_guard lock(mutex);
        if (messages.empty())
            return std::nullopt;
        Message first = std::move(messages.front());
        messages.pop_front();
        bytes -= first.size;
        return first;
    }

    std::mutex mutex;
    std::deque<Message> messages;
    uint64_t newest = 0;
    size_t bytes = 0;
    bool isFull = false;
};

NetChannel::NetChannel()
    : incoming_(std::make_shared<Incoming>())
{
}

NetChannel::~NetChannel()
{
    if (connection_)
        connection_->Close();
}

void NetChannel::Connect(const std::string& host, uint16_t port)
{
    if (isConnecting_)
        return;
    Disconnect();
    {
        const std::lock_guard lock(incoming_->mutex);
        incoming_->newest = ++number_;
    }
    isConnecting_ = true;
    connection_ = tcp::Connect(host, port, EventsOf(number_));
}

/// Returns the callbacks of a connection, which run on the network thread. Each connection has its own decoder.
tcp::Events NetChannel::EventsOf(uint64_t number) const
{
    return {
        .connected = [incoming = incoming_, number] { incoming->Put(number, LocalEvent(MsgCmd::CMD_NET_CONNECT, /*state=*/true)); },
        .failed =
            [incoming = incoming_, number](const std::string& cause) {
                spdlog::warn("No server to connect: {}", cause);
                incoming->Put(number, LocalEvent(MsgCmd::CMD_NET_ERROR, /*state=*/false));
            },
        .received =
            [incoming = incoming_, number, coder = std::make_shared<JsonCoder>(), size = size_t(0)](std::string_view bytes) mutable {
                bool hasRoom = true;
                size += bytes.size();
                try {
                    coder->ByteDecoder(bytes, [&](json::object body) {
                        if (!IsEventOfConnection(body))
                            hasRoom = incoming->Put(number, std::move(body), std::exchange(size, 0));
                    });
                } catch (const BrokenStream& error) {
                    spdlog::error("The server doesn't speak this game's language: {}", error.what());
                    throw;
                }
                return hasRoom;
            },
        .closed =
            [incoming = incoming_, number] {
                spdlog::info("Server disconnect");
                incoming->End(number, /*byMe=*/false);
            },
    };
}

void NetChannel::Disconnect()
{
    if (!connection_)
        return;
    const bool stood = connection_->IsOpen(), isKnown = !std::exchange(isConnecting_, false);
    std::exchange(connection_, nullptr)->Close();
    if (stood && isKnown)
        incoming_->End(number_, /*byMe=*/true);
    const std::lock_guard lock(incoming_->mutex);
    incoming_->newest = 0; // drops what the old connection may still receive
    if (!isKnown) // drops the result of the attempt to connect; otherwise it would be taken for that of the next attempt
        std::erase_if(incoming_->messages, [&](const auto& message) { return message.from == number_; });
}

void NetChannel::Send(std::string frame)
{
    if (connected())
        connection_->Send(std::move(frame));
}

void NetChannel::update(const std::function<void(json::object)>& dispatch)
{
    while (auto message = incoming_->Take()) {
        if (message->from == number_)
            isConnecting_ = false; // the first message is the event that it is connected or has failed
        dispatch(std::move(message->body));
    }
    const std::lock_guard lock(incoming_->mutex);
    if (std::exchange(incoming_->isFull, false) && connection_)
        connection_->Resume();
}
