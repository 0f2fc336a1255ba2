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
    /// The connection couldn't be established.
    std::function<void(const std::string& cause)> failed;
    /// Received data. If it returns false, no more data is read until Resume is called. An exception closes the connection like
    /// any other error.
    std::function<bool(std::string_view bytes)> received;
    /// The other side or an error has closed the connection. Not called after Close.
    std::function<void()> closed;
};

class Connection {
public:
    virtual ~Connection() = default;

    /// Sends all bytes in order. Does nothing if the connection isn't established.
    virtual void Send(std::string bytes) = 0;
    virtual void Resume() = 0;
    /// Closes the connection after everything that was sent before, or after five seconds if the other side doesn't read it. Callbacks that
    /// are already on their way may still be called.
    virtual void Close() = 0;
    /// Returns how many bytes wait because the other side doesn't read.
    virtual size_t Unsent() const = 0;
    /// Returns whether the connection was open when data was last sent or received.
    virtual bool IsOpen() const = 0;
};

/// Opens a connection. The time limit begins after the DNS lookup. The connection lives until it is closed, even if nobody holds a
/// pointer to it.
std::shared_ptr<Connection> Connect(
    std::string host, uint16_t port, Events events, std::chrono::milliseconds longest = std::chrono::seconds(2));

/// Sets what the system does for all connections of a listener whose other side doesn't read, sends more than anybody asks for, or is gone
/// without a word: it would keep megabytes for each, also after the program has closed it.
void LimitWaste(int listener);

/// How many accepted connections of one kind there may be, up to `most`. Each takes some of the memory, and one of the files that this
/// process may open. Some machines allow few, and whatever is saved needs one, too.
size_t MostOfAKind(size_t most);

/// Whether a listener could have the port. Nobody can connect to it meanwhile.
bool IsFree(uint16_t port);

/// Accepts connections from this machine only, until it is destroyed. Accepted connections stay open.
class Listener {
public:
    using Accept = std::function<Events(std::shared_ptr<Connection>)>;

    /// Port 0 chooses a free port. A port that is in use throws an error that names it.
    Listener(uint16_t port, Accept accept);
    ~Listener();
    uint16_t Port() const;

private:
    struct Door;
    std::shared_ptr<Door> door_;
};

}
