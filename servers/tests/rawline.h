#pragma once

#include "platform/tcp/tcp.h"

#include <boost/asio.hpp>

#include <sys/resource.h>

#include <array>
#include <filesystem>
#include <future>

// Helpers for tests that send the servers anything that a modified client might send.

/// A connection that can send any bytes.
class RawLine {
public:
    explicit RawLine(uint16_t port) { socket_.connect({ boost::asio::ip::address_v4::loopback(), port }); }
    RawLine& Send(std::string_view bytes)
    {
        boost::system::error_code ignored; // such as when the server has closed the connection
        boost::asio::write(socket_, boost::asio::buffer(bytes), ignored);
        return *this;
    }
    /// Whether anything has come that wasn't read yet.
    bool HasHeard() const { return socket_.available() > 0; }
    std::string Beginning(size_t size)
    {
        std::string heard(size, ' ');
        boost::system::error_code cut;
        boost::asio::read(socket_, boost::asio::buffer(heard), cut);
        return heard;
    }
    /// Reads all bytes that have come. Returns whether the server has left the connection open.
    bool IsOpen()
    {
        std::array<char, 4096> read;
        boost::system::error_code error;
        socket_.non_blocking(true);
        while (!error)
            socket_.read_some(boost::asio::buffer(read), error);
        return error == boost::asio::error::would_block;
    }

private:
    static inline boost::asio::io_context context_; // shared, as each context keeps files open, of which some machines allow few
    boost::asio::ip::tcp::socket socket_ { context_ };
};

/// Waits until the network's thread has read everything that was sent, however busy the machine is: opens a hundred connections one after
/// the other, each of which waits for that thread.
inline void Arrive()
{
    const tcp::Listener door(0, [](const auto& line) { return tcp::Events { .closed = [line] { line->Close(); } }; });
    for (int i = 0; i < 100; ++i) {
        std::promise<void> isThere;
        const auto end = [&] { isThere.set_value(); };
        const tcp::Events events { .connected = end, .failed = [end](const std::string&) { end(); } }; // when no files are left
        const auto line = tcp::Connect("127.0.0.1", door.Port(), events, std::chrono::minutes(1));
        isThere.get_future().wait();
        line->Close();
    }
}

/// Sets how many files this process may open. Returns how many it could open before.
inline rlim_t AllowFiles(rlim_t most)
{
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    const rlim_t before = std::exchange(files.rlim_cur, std::min(most, files.rlim_max));
    setrlimit(RLIMIT_NOFILE, &files);
    return before;
}

/// Returns how many files this process has open, among them all connections.
inline ptrdiff_t OpenFiles() { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); }
