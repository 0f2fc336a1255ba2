#pragma once

#include "platform/http/porter.h"
#include "platform/http/server.h"
#include "platform/tcp/tcp.h"
#include "platform/turns.h"

#include <boost/asio.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include <sys/ioctl.h>
#include <linux/sockios.h>

#include <deque>
#include <fstream>
#include <limits>

// The internal classes of the HTTP server. Only the server's own files include this header.

namespace http {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

/// The server's sockets and connections.
struct Server::Gate {
    explicit Gate(asio::io_context& context)
        : acceptor(context)
        , pause(context)
        , isOpen(context.get_executor())
    {
    }
    tcp::acceptor acceptor;
    std::unique_ptr<Porter> porter; // accepts connections on a thread of its own
    asio::steady_timer pause; // delays LetIn until `mayComeAt`
    std::chrono::steady_clock::time_point mayComeAt {}; // when LetIn may accept the next requests
    asio::executor_work_guard<asio::io_context::executor_type> isOpen; // keeps the context running as long as there is a server
    std::deque<std::weak_ptr<Line>> lines; // the oldest first
    size_t steps = 0; // new connections and requests since MakeRoom last looked at all connections
    const size_t mostAnswered = ::tcp::MostOfAKind(4000); // how many answered connections without an account may stay open
};

/// One connection, which serves one request. It keeps itself alive through its pending callbacks.
class Server::Line : public std::enable_shared_from_this<Line> {
public:
    Line(tcp::socket socket, Server& server)
        : socket_(std::move(socket))
        , timer_(socket_.get_executor())
        , server_(server)
        , serverLives_(server.lives_)
    {
    }

    std::string payer; // the account that the request is from; set when the request has been read
    bool isAnswered = false;

    /// Queues `work` until it is this client's turn. It is dropped if the connection has ended by then.
    void InTurn(Turns* turns, std::function<void()> work);
    /// Returns whether the client has received everything, so that the connection can be closed.
    bool HasItsAnswer() { return isAnswered && Unread() <= 1; } // the FIN packet counts as one byte
    void End()
    {
        boost::system::error_code ignored;
        socket_.close(ignored);
        timer_.cancel(); // the timer's callback would keep this object and its open file alive
    }
    /// Resets the connection, so that the system drops what the client hasn't read.
    void Cut()
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::linger(true, 0), ignored);
        End();
    }

    /// Reads the request. If it isn't complete after 30 seconds, the connection is cut.
    void Read()
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::send_buffer_size(mostUnread), ignored);
        parser_.body_limit(longestBody);
        parser_.on_chunk_header(refuseParts);
        CutAfter(std::chrono::seconds(30));
        beast::http::async_read(socket_, buffer_, parser_, [self = shared_from_this()](boost::system::error_code error, size_t) {
            self->timer_.cancel();
            if (!error && !self->serverLives_.expired())
                self->Reply();
        });
    }

private:
    // small, because thousands of incomplete requests may be in memory
    static constexpr size_t longestBody = 8 << 10, longestPart = 16 << 10;
    /// Refuses chunked bodies, because these may end with thousands of headers. The game's clients send none.
    static inline auto refuseParts
        = [](uint64_t, beast::string_view, boost::system::error_code& error) { error = beast::http::error::bad_chunk; };

    int Unread()
    {
        int unread = 0;
        return ioctl(socket_.native_handle(), SIOCOUTQ, &unread) == 0 ? unread : std::numeric_limits<int>::max();
    }
    /// The size of the system's send buffer. It is small, because a client may request thousands of files without reading any, and filling
    /// these buffers would take time from others.
    static constexpr int mostUnread = 32 << 10;
    /// Cuts the connection after this time, unless the timer is cancelled before.
    void CutAfter(std::chrono::seconds patience)
    {
        timer_.expires_after(patience);
        timer_.async_wait([self = shared_from_this()](boost::system::error_code stopped) {
            if (!stopped)
                self->Cut();
        });
    }
    void Reply();
    void Reply(const Query& query, Fault fault);
    Answer AnswerOf(const Query& query, Fault fault) const;
    void Damage(Answer& answer, Fault fault) const;
    std::string Written(const Answer& answer, std::string_view more) const;
    bool CutToRange(Answer& answer, std::string& more);
    void Send(Fault fault);
    void SendSlowly(size_t from);
    void Close();

    tcp::socket socket_;
    asio::steady_timer timer_;
    beast::flat_buffer buffer_ { longestPart }; // limits the length of a header line, which the parser doesn't do
    beast::http::request_parser<beast::http::string_body> parser_;
    std::string reply_;
    std::ifstream file_;
    size_t left_ = 0; // bytes of the file that are still to be sent
    Server& server_;
    std::weak_ptr<bool> serverLives_;
};

}
