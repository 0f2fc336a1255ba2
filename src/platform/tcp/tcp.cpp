#include "platform/tcp/tcp.h"

#include <boost/asio.hpp>
#include <fmt/format.h>

#include <linux/sockios.h>
#include <netinet/tcp.h>
#include <sys/ioctl.h>
#include <sys/resource.h>

#include <array>
#include <atomic>
#include <deque>
#include <future>
#include <stdexcept>
#include <thread>

namespace tcp {

namespace asio = boost::asio;
using asio::ip::tcp;
using Error = boost::system::error_code;

namespace {

/// The thread that runs all connections. Its queue is never deleted, because connections may still be closed while the program ends.
class Network {
public:
    static asio::io_context& Queue()
    {
        static Network network;
        return network.queue_;
    }

private:
    Network()
        : thread_([this] { queue_.run(); })
    {
    }
    ~Network()
    {
        queue_.stop();
        thread_.join();
    }

    asio::io_context& queue_ = *new asio::io_context(1);
    asio::executor_work_guard<asio::io_context::executor_type> work_ { queue_.get_executor() };
    std::thread thread_;
};

/// Makes the system end a connection if the other side hasn't acknowledged anything for so long. The other side may have disappeared, as
/// when a phone changes its address; by default, the system would go on trying for a quarter of an hour.
void SetPatience(int socket, std::chrono::milliseconds longest)
{
    const auto time = static_cast<unsigned>(longest.count());
    ::setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &time, sizeof(time));
}

/// A connection. Only the network thread may use its members, except the atomic ones.
class Stream : public Connection, public std::enable_shared_from_this<Stream> {
public:
    Stream() = default;
    explicit Stream(tcp::socket socket)
        : socket_(std::move(socket))
    {
    }

    // Looks up the host and connects to it.
    void Open(const std::string& host, uint16_t port, Events events, std::chrono::milliseconds longest)
    {
        events_ = std::move(events);
        resolver_.async_resolve(host, std::to_string(port), [self = shared_from_this(), longest](Error error, const auto& places) {
            if (error || self->ended_)
                return self->Fail(error.message());
            if (longest <= std::chrono::milliseconds(0))
                return self->Fail("there was no time");
            self->limit_.expires_after(longest); // starts after the DNS lookup, which may be slow
            self->limit_.async_wait([self](Error error) {
                if (!error && !self->open_)
                    self->Fail("nobody answered in time");
            });
            asio::async_connect(self->socket_, places, [self](Error error, const tcp::endpoint&) { self->Connected(error); });
        });
    }

    // Begins to read from a client that a listener has accepted.
    void Begin(Events events)
    {
        events_ = std::move(events);
        open_ = true;
        handle_ = socket_.native_handle();
        socket_.set_option(tcp::no_delay(true), ignored_);
        Read();
    }

    void Send(std::string bytes) override
    {
        unsent_ += bytes.size();
        asio::post(Network::Queue(), [self = shared_from_this(), bytes = std::move(bytes)]() mutable {
            if (!self->open_ || self->closing_ || bytes.empty()) {
                self->unsent_ -= bytes.size();
                return;
            }
            self->out_.push_back(std::move(bytes));
            if (self->out_.size() == 1)
                self->Write();
        });
    }

    // Reads on after the callback for received data has returned false.
    void Resume() override
    {
        asio::post(Network::Queue(), [self = shared_from_this()] {
            if (self->open_ && std::exchange(self->paused_, false))
                self->Read();
        });
    }

    // Closes the connection when everything is sent, or after five seconds.
    void Close() override
    {
        asio::post(Network::Queue(), [self = shared_from_this()] {
            self->closing_ = true;
            if (self->out_.empty() || self->ended_)
                return void(self->End());
            self->limit_.expires_after(std::chrono::seconds(5));
            self->limit_.async_wait([self](Error error) {
                if (!error)
                    self->End();
            });
        });
    }

    /// Also counts the bytes in the system's send buffer.
    size_t Unsent() const override
    {
        int kept = 0;
        return unsent_ + (ioctl(handle_, SIOCOUTQ, &kept) == 0 ? size_t(kept) : 0);
    }

    bool IsOpen() const override { return open_; }

private:
    // Called when the connection is established, or when that has failed.
    void Connected(Error error)
    {
        if (ended_)
            return;
        if (error)
            return Fail(error.message());
        if (limit_.expiry() <= std::chrono::steady_clock::now()) // the time is over, but the timer's handler hasn't run yet
            return Fail("nobody answered in time");
        limit_.cancel();
        open_ = true;
        socket_.set_option(tcp::no_delay(true), ignored_);
        SetPatience(socket_.native_handle(), std::chrono::seconds(8));
        if (events_.connected)
            events_.connected();
        Read();
    }

    void Fail(const std::string& cause)
    {
        if (ended_)
            return;
        const Events events = End();
        if (events.failed)
            events.failed(cause);
    }

    void Read()
    {
        socket_.async_read_some(asio::buffer(in_), [self = shared_from_this()](Error error, size_t length) {
            if (self->ended_)
                return;
            if (error)
                return self->Lost();
            self->Take({ self->in_.data(), length });
        });
    }

    // Passes received data to the callback, and reads on unless that returns false.
    void Take(std::string_view bytes)
    {
        try {
            paused_ = !closing_ && events_.received && !events_.received(bytes);
        } catch (...) {
            return Lost(); // the callback has already logged the exception
        }
        if (!paused_)
            Read();
    }

    // Sends the first of the waiting texts, and then the others.
    void Write()
    {
        asio::async_write(socket_, asio::buffer(out_.front()), [self = shared_from_this()](Error error, size_t) {
            if (self->ended_)
                return;
            if (error)
                return self->Lost();
            self->unsent_ -= self->out_.front().size();
            self->out_.pop_front();
            if (!self->out_.empty())
                self->Write();
            else if (self->closing_)
                self->End();
        });
    }

    // Closes the connection after an error, and reports that unless Close was called before.
    void Lost()
    {
        const bool isMine = closing_;
        const Events events = End();
        if (!isMine && events.closed)
            events.closed();
    }

    /// Closes the socket. Returns the callbacks, so that the caller can call one of them before all are released.
    Events End()
    {
        ended_ = true;
        open_ = false;
        handle_ = -1;
        limit_.cancel();
        resolver_.cancel();
        socket_.shutdown(tcp::socket::shutdown_both, ignored_);
        socket_.close(ignored_);
        return std::exchange(events_, {});
    }

    tcp::socket socket_ { Network::Queue() };
    tcp::resolver resolver_ { Network::Queue() };
    asio::steady_timer limit_ { Network::Queue() };
    Events events_;
    std::deque<std::string> out_; // texts that are being sent or wait for it
    std::array<char, 16384> in_;
    std::atomic<bool> open_ = false;
    std::atomic<size_t> unsent_ = 0;
    std::atomic<int> handle_ = -1; // set for accepted connections only; atomic, because Unsent uses it on other threads
    bool closing_ = false, paused_ = false, ended_ = false;
    Error ignored_;
};

}

std::shared_ptr<Connection> Connect(std::string host, uint16_t port, Events events, std::chrono::milliseconds longest)
{
    const auto stream = std::make_shared<Stream>();
    asio::post(Network::Queue(),
        [=, host = std::move(host), events = std::move(events)]() mutable { stream->Open(host, port, std::move(events), longest); });
    return stream;
}

void LimitWaste(int listener)
{
    constexpr int unread = 128 << 10, more = 16 << 10; // sizes in bytes of the system's send and receive buffers for each client
    ::setsockopt(listener, SOL_SOCKET, SO_SNDBUF, &unread, sizeof(unread));
    ::setsockopt(listener, SOL_SOCKET, SO_RCVBUF, &more, sizeof(more));
    SetPatience(listener, std::chrono::minutes(1));
}

size_t MostOfAKind(size_t most)
{
    constexpr size_t kinds = 10; // ten kinds of connections share the limit of open files; some connections need a second file
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    return std::min<size_t>(most, files.rlim_cur / kinds);
}

bool IsFree(uint16_t port)
{
    asio::io_context nobody;
    tcp::acceptor door(nobody);
    Error error;
    door.open(tcp::v4(), error);
    if (!error)
        door.set_option(tcp::acceptor::reuse_address(true), error);
    if (!error)
        door.bind({ asio::ip::address_v4::loopback(), port }, error);
    return !error;
}

/// The listening socket. It keeps itself alive through its pending callbacks.
struct Listener::Door : std::enable_shared_from_this<Door> {
    // Waits for the next client.
    void Wait()
    {
        acceptor.async_accept([self = shared_from_this()](Error error, tcp::socket socket) {
            if (!self->acceptor.is_open())
                return;
            if (error)
                return self->WaitForRoom();
            self->Take(std::move(socket));
            self->TakeOthers();
            self->Wait();
        });
    }

    void Take(tcp::socket socket) const
    {
        const auto stream = std::make_shared<Stream>(std::move(socket));
        stream->Begin(accept(stream));
    }

    /// Accepts all waiting clients at once. Otherwise, in a crowd, the last one would have to wait until the messages of the others are
    /// handled.
    void TakeOthers()
    {
        constexpr int most = 100;
        for (int i = 0; i < most; ++i) {
            Error isNobody;
            tcp::socket socket(Network::Queue());
            acceptor.accept(socket, isNobody);
            if (isNobody)
                return;
            Take(std::move(socket));
        }
    }

    /// Pauses after a failure. The process may have too many open files, and trying again at once would fail, too.
    void WaitForRoom()
    {
        pause.expires_after(std::chrono::milliseconds(100));
        pause.async_wait([self = shared_from_this()](Error) {
            if (self->acceptor.is_open())
                self->Wait();
        });
    }

    tcp::acceptor acceptor { Network::Queue() };
    asio::steady_timer pause { Network::Queue() };
    Accept accept;
    uint16_t port = 0;
};

Listener::Listener(uint16_t port, Accept accept)
    : door_(std::make_shared<Door>())
{
    try {
        door_->acceptor = tcp::acceptor(Network::Queue(), { asio::ip::address_v4::loopback(), port });
        door_->acceptor.non_blocking(true);
        LimitWaste(door_->acceptor.native_handle());
    } catch (const boost::system::system_error& error) {
        throw std::runtime_error(fmt::format("port {} cannot be used: {}", port, error.code().message()));
    }
    door_->accept = std::move(accept);
    door_->port = door_->acceptor.local_endpoint().port();
    asio::post(Network::Queue(), [door = door_] { door->Wait(); });
}

// The wait has a limit because the network thread may have stopped already when the program ends.
Listener::~Listener()
{
    const auto closed = std::make_shared<std::promise<void>>();
    asio::post(Network::Queue(), [door = door_, closed] {
        Error ignored;
        door->acceptor.close(ignored);
        closed->set_value();
    });
    closed->get_future().wait_for(std::chrono::seconds(1));
}

uint16_t Listener::Port() const { return door_->port; }

}
