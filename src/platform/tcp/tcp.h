#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// Asynchronous TCP connections. One thread does all the work. Callbacks run on that thread, so they must hand their data over
/// to the game's thread. The operations may be called from any thread.
namespace tcp {

struct Events {
    std::function<void()> connected;
    /// Called if the connection couldn't be established.
    std::function<void(const std::string& cause)> failed;
    /// Called with received data. If it returns false, no more data is read until Resume is called. An exception closes the connection like
    /// any other error.
    std::function<bool(std::string_view bytes)> received;
    /// Called when the other side or an error has closed the connection, but not after Close.
    std::function<void()> closed;
};

class Connection {
public:
    virtual ~Connection() = default;

    /// Sends all bytes in order. Does nothing if the connection isn't established.
    virtual void Send(std::string bytes) = 0;
    virtual void Resume() = 0;
    /// Closes the connection after everything that was sent before, or after five seconds if the other side doesn't read it. Callbacks that
    /// have already begun may still run.
    virtual void Close() = 0;
    /// Returns how many bytes the other side hasn't received yet.
    virtual size_t Unsent() const = 0;
    /// Returns whether the connection was open when data was last sent or received.
    virtual bool IsOpen() const = 0;
};

/// Opens a connection within the time `longest`, which begins after the DNS lookup. The connection stays open until it is closed, even if
/// nobody keeps the returned pointer.
std::shared_ptr<Connection> Connect(
    std::string host, uint16_t port, Events events, std::chrono::milliseconds longest = std::chrono::seconds(2));

/// Limits the memory that the system uses for each connection of a listener. Without this, it would keep megabytes for clients that don't
/// read, send too much or have disappeared, even after the program has closed the connection.
void LimitWaste(int listener);

/// Returns how many accepted connections of one kind there may be: `most`, or less if this process may open only few files. Connections
/// count as open files, and saving data needs some, too.
size_t MostOfAKind(size_t most);

/// Returns whether a TCP port is free on the loopback address. While this checks, nobody can connect to the port.
bool IsFree(uint16_t port);

/// Accepts connections from this machine only. Accepted connections stay open when the listener is destroyed.
class Listener {
public:
    using Accept = std::function<Events(std::shared_ptr<Connection>)>;

    /// Port 0 chooses a free port. If the port is in use, throws an error that names it.
    Listener(uint16_t port, Accept accept);
    /// Waits until the port is free again, for a second at most.
    ~Listener();
    uint16_t Port() const;

private:
    struct Door;
    std::shared_ptr<Door> door_;
};

}
