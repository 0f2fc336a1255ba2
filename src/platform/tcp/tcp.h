#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// Connections that never make the game wait: one thread of their own does all the work. What they tell is told
/// there, and must be handed over to the game's thread. Their operations may be called from any thread.
namespace tcp {

struct Events {
    std::function<void()> connected;
    /// It never stood.
    std::function<void(const std::string& cause)> failed;
    /// False: no more until Resume. Throwing ends the connection like any other error.
    std::function<bool(std::string_view bytes)> received;
    /// The other side or an error ended it. Not told after Close.
    std::function<void()> closed;
};

class Connection {
public:
    virtual ~Connection() = default;

    /// All bytes, in order. Nothing happens when the connection doesn't stand.
    virtual void Send(std::string bytes) = 0;
    virtual void Resume() = 0;
    /// After what was sent before. Events that are under way may still come.
    virtual void Close() = 0;
    /// As of the last bytes that came or went.
    virtual bool IsOpen() const = 0;
};

/// Finding the host counts too. The connection lives until it ends, also when nobody holds it.
std::shared_ptr<Connection> Connect(
    std::string host, uint16_t port, Events events, std::chrono::milliseconds longest = std::chrono::seconds(2));

/// Takes connections from this machine alone, until it is destroyed; those it took live on.
class Listener {
public:
    using Accept = std::function<Events(std::shared_ptr<Connection>)>;

    /// Port 0 takes a free one. A taken port throws and names it.
    Listener(uint16_t port, Accept accept);
    ~Listener();
    uint16_t Port() const;

private:
    struct Door;
    std::shared_ptr<Door> door_;
};

}
