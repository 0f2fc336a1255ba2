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
#include <unordered_map>

// What the server is made of. Only its own files include this.

namespace http {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

/// What the server keeps of those who come, wait or have their answer.
struct Server::Gate {
    explicit Gate(asio::io_context& context)
        : acceptor(context)
        , pause(context)
        , next(context)
        , isOpen(context.get_executor())
    {
    }
    tcp::acceptor acceptor;
    std::unique_ptr<Porter> porter; // of the acceptor
    asio::steady_timer pause, next; // until others are let in, and until those who are held have their answers
    std::chrono::steady_clock::time_point mayComeAt {}; // see LetIn
    asio::executor_work_guard<asio::io_context::executor_type> isOpen; // requests may come as long as there is a server
    using Held = std::deque<std::pair<std::shared_ptr<Line>, std::function<void()>>>;
    Held held; // see Hold
    std::unordered_map<uint32_t, size_t> heldOf; // how many of these come from each host
    Held::iterator LatestHeld();
    std::vector<std::pair<std::shared_ptr<Line>, std::chrono::steady_clock::time_point>> answered; // of these, and when
    std::deque<std::shared_ptr<Line>> late; // who hadn't taken all of their answers after a while, the latest first
    bool isForLatest = false;
    std::deque<std::weak_ptr<Line>> lines; // the oldest first
    size_t steps = 0; // how often somebody has come or asked since the last look at all
    const std::shared_ptr<bool> loading = std::make_shared<bool>(); // shared by those who load something long
    const size_t most = ::tcp::MostOfAKind(4000);
};

/// One connection with one request; it keeps itself alive while it has something to do.
class Server::Line : public std::enable_shared_from_this<Line> {
public:
    Line(tcp::socket socket, Server& server)
        : socket_(std::move(socket))
        , timer_(socket_.get_executor())
        , server_(server)
        , serverLives_(server.lives_)
    {
        boost::system::error_code isGone;
        if (const tcp::endpoint place = socket_.remote_endpoint(isGone); !isGone)
            host = place.address().to_v4().to_uint();
    }

    uint32_t host = 0; // the client's address, or that of a tunnel
    std::string payer; // known when the request has come
    bool isNext = false; // was held, and has been chosen
    bool isAnswered = false;
    std::chrono::steady_clock::time_point taken = std::chrono::steady_clock::now(); // when the client last took something

    /// Whether a stranger has asked, and needn't wait among those who download something long.
    bool IsForShortAnswer() const { return !payer.empty() && Budget::AreStrangers(payer) && payer != Budget::downloads; }
    /// Whether the answer is hardly longer than what the connection takes anyway. It needn't wait until the line has room for long ones.
    bool IsForShortestAnswer() const { return payer == Budget::webStrangers || payer == Budget::webAccounts; }
    bool IsOpen() const { return socket_.is_open(); }
    /// How many bytes of what was held before are on their way to the client, or soon will be. What was sent before a cut is so, too.
    size_t UnderWay()
    {
        if (!IsOpen())
            return isCut_ ? firstPart : 0;
        return isAnswered || payer == Budget::downloads ? size_t(Unread()) : firstUnread;
    }
    /// How much of its answer a client may still let come, at any moment.
    size_t Untaken() { return IsOpen() ? size_t(Unread()) : 0; }
    /// Does it when it is the turn of whoever has asked, unless the connection has ended by then.
    void InTurn(std::function<void()> work);
    /// Whether the client has everything that was sent. Then it doesn't need the connection any more.
    bool HasItsAnswer() { return isAnswered && Unread() <= 1; } // the end counts, too
    void End()
    {
        boost::system::error_code ignored;
        socket_.close(ignored);
        timer_.cancel(); // which would keep this one, and its file
        loading_.reset();
    }
    /// The system drops what the client hasn't read.
    void Cut()
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::linger(true, 0), ignored);
        isCut_ = true;
        End();
    }

    /// Whoever sends nothing is cut off.
    void Read()
    {
        LetWait(firstUnread);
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
    static constexpr size_t longestBody = 8 << 10, longestPart = 16 << 10; // thousands may leave theirs unfinished
    /// Thousands of headers may follow a body that comes in parts. No client sends one.
    static inline auto refuseParts
        = [](uint64_t, beast::string_view, boost::system::error_code& error) { error = beast::http::error::bad_chunk; };

    int Unread()
    {
        int unread = 0;
        return ioctl(socket_.native_handle(), SIOCOUTQ, &unread) == 0 ? unread : std::numeric_limits<int>::max();
    }
    /// So much of what is sent may wait until the client reads it. Some ask for thousands of files and read nothing: what they are sent in
    /// vain takes time that others wait for.
    static constexpr size_t firstUnread = 32 << 10, mostUnread = 128 << 10, firstPart = 8 << 10;
    /// What is under way to all who load something long waits at the beginning of the host's line, and all others behind it. So each has
    /// less under way when there are many.
    size_t MostUnderWay()
    {
        constexpr size_t all = 384 << 10, least = 2 << 10;
        loading_ = server_.gate_->loading;
        return std::max(least, all / size_t(loading_.use_count() - 1));
    }
    void LetWait(size_t bytes)
    {
        boost::system::error_code ignored;
        socket_.set_option(asio::socket_base::send_buffer_size(int(bytes)), ignored);
    }
    /// Unless the timer is cancelled before.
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
    void SendOn();
    void SendSlowly(size_t from);
    void Close();

    tcp::socket socket_;
    asio::steady_timer timer_;
    beast::flat_buffer buffer_ { longestPart }; // the parser itself would wait for the end of a line of any length
    beast::http::request_parser<beast::http::string_body> parser_;
    std::string reply_;
    std::ifstream file_;
    size_t left_ = 0; // of the file, to be sent
    bool isCut_ = false;
    std::shared_ptr<bool> loading_; // see Gate
    Server& server_;
    std::weak_ptr<bool> serverLives_;
};

}
