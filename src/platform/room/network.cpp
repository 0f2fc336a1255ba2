#include "platform/room/network.h"

#include "platform/guard.h"
#include "platform/quic/server.h"

#include <boost/asio.hpp>
#include <fmt/format.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <future>
#include <mutex>
#include <thread>

namespace room {

namespace asio = boost::asio;
using asio::ip::udp;
using Error = boost::system::error_code;

namespace {

constexpr int BufferSize = 1 << 20; // bytes of a socket's buffer, since many packets may arrive while the thread does other work

quic::Time Now() { return static_cast<quic::Time>(std::chrono::steady_clock::now().time_since_epoch().count()); }

std::chrono::steady_clock::time_point AsTime(quic::Time time)
{
    return std::chrono::steady_clock::time_point(std::chrono::nanoseconds(std::min<quic::Time>(time, INT64_MAX)));
}

quic::Address AsAddress(const udp::endpoint& endpoint)
{
    quic::Address address;
    address.size = static_cast<uint32_t>(endpoint.size());
    std::memcpy(address.bytes.data(), endpoint.data(), std::min(endpoint.size(), address.bytes.size()));
    return address;
}

/// Opens a UDP socket that doesn't block.
udp::socket Open(asio::io_context& queue, const udp::endpoint& at)
{
    udp::socket socket(queue, at);
    socket.non_blocking(true);
    Error ignored;
    socket.set_option(asio::socket_base::receive_buffer_size(BufferSize), ignored);
    socket.set_option(asio::socket_base::send_buffer_size(BufferSize), ignored);
    return socket;
}

/// Buffers for sending or receiving many packets with a single system call.
struct Packets {
    static constexpr size_t Most = 32;

    Packets()
    {
        for (size_t i = 0; i < Most; ++i) {
            parts[i] = { bytes[i].data(), bytes[i].size() };
            heads[i].msg_hdr = { addresses[i].bytes.data(), 0, &parts[i], 1, nullptr, 0, 0 };
        }
    }

    std::array<std::array<char, 2048>, Most> bytes;
    std::array<quic::Address, Most> addresses; // the address that each packet comes from or goes to
    std::array<iovec, Most> parts;
    std::array<mmsghdr, Most> heads {};
};

/// Reads all packets that have arrived, up to a limit, and calls `take` for each. Calls `refused` if the system reports that nobody listens
/// at the other address.
template <class Take>
void ReadAll(udp::socket& socket, const quic::Address& local, Take&& take, const std::function<void()>& refused = nullptr)
{
    constexpr size_t most = 5000;
    Packets packets;
    quic::Path path { local, {} };
    for (size_t left = most / Packets::Most; left > 0; --left) {
        for (mmsghdr& head : packets.heads)
            head.msg_hdr.msg_namelen = path.remote.bytes.size();
        const int count = recvmmsg(socket.native_handle(), packets.heads.data(), Packets::Most, MSG_DONTWAIT, nullptr);
        if (count < 0 && (errno == EAGAIN || errno == EBADF))
            return;
        if (count < 0 && errno == ECONNREFUSED && refused)
            refused();
        for (int i = 0; i < count; ++i) { // after an error, `count` is -1; the error only concerns an earlier packet that was sent
            path.remote = packets.addresses[i];
            path.remote.size = packets.heads[i].msg_hdr.msg_namelen;
            take(path, std::string_view(packets.bytes[i].data(), packets.heads[i].msg_len));
        }
        if (count > 0 && size_t(count) < Packets::Most)
            return;
    }
}

/// Collects packets and sends them with few system calls. Packets that don't fit into the socket's buffer are lost, like any UDP packet.
class Sender {
public:
    explicit Sender(udp::socket& socket)
        : socket_(socket)
    {
    }
    ~Sender() { Flush(); }

    void operator()(const quic::Path& path, std::string_view packet)
    {
        packets_.addresses[count_] = path.remote;
        packets_.heads[count_].msg_hdr.msg_namelen = path.remote.size;
        packets_.parts[count_].iov_len = packet.copy(packets_.bytes[count_].data(), packets_.bytes[count_].size());
        if (++count_ == Packets::Most)
            Flush();
    }
    void Flush()
    {
        for (size_t sent = 0; sent < count_;)
            sent += size_t(std::max(1, sendmmsg(socket_.native_handle(), &packets_.heads[sent], unsigned(count_ - sent), MSG_NOSIGNAL)));
        count_ = 0;
    }

private:
    Packets packets_;
    udp::socket& socket_;
    size_t count_ = 0;
};

/// Returns the queue of the thread that runs the connections of all clients.
asio::io_context& Network()
{
    struct Thread {
        /// Gives the connections up to a second to close before the program ends.
        ~Thread()
        {
            work.reset();
            if (ended.get_future().wait_for(std::chrono::seconds(1)) != std::future_status::ready)
                queue.stop();
            thread.join();
        }
        asio::io_context& queue = *new asio::io_context(1); // never deleted, because connections may still use it while the program ends
        asio::executor_work_guard<asio::io_context::executor_type> work { queue.get_executor() };
        std::promise<void> ended;
        std::thread thread { [this] {
            queue.run();
            ended.set_value();
        } };
    };
    static Thread network;
    return network.queue;
}

/// A client's connection. The network thread owns it; the game's thread may only use the public members that the mutex guards, and the
/// atomic ones.
class Call : public std::enable_shared_from_this<Call> {
public:
    // Looks up the server's addresses, and tries them one after the other.
    void Dial(const ServerAddress& server)
    {
        resolver_.async_resolve(server.host, std::to_string(server.port),
            [self = shared_from_this(), certificate = server.certificate, pass = server.pass](Error error, const auto& places) {
                self->certificate_ = certificate;
                self->pass_ = pass;
                if (!error)
                    self->places_.assign(places.begin(), places.end());
                self->TryNext();
            });
    }

    /// Sends what the game has put into `outgoing`, and passes on what has arrived.
    void Turn()
    {
        if (!connection_)
            return;
        TakeOutgoing();
        if (connection_->Due() <= Now()) {
            Sender sender(socket_);
            connection_->Turn(Now(), std::ref(sender));
        }
        HandOver();
        if (connection_->IsOver())
            return IsTrying() ? TryNext() : End();
        timer_.expires_at(AsTime(std::min(connection_->Due(), Now() + quic::Second)));
        timer_.async_wait([self = shared_from_this()](Error error) {
            if (error)
                return;
            if (self->IsTrying() && Now() > self->begunAt_ + LongestSilence)
                return self->TryNext();
            self->MoveIfSilent();
            self->Turn();
        });
    }

    struct Outgoing {
        std::optional<int32_t> key; // the key for SendLatest; empty for a message that is sent in order
        std::string message;
    };
    std::mutex mutex;
    std::vector<Outgoing> outgoing;
    std::deque<std::string> incoming;
    std::atomic<bool> isOpen = true, isClosing = false;
    std::atomic<size_t> unsent = 0;

private:
    static constexpr quic::Time LongestSilence = quic::Second;

    /// Returns whether the server hasn't answered yet and has more addresses to try. A host name may have several addresses of which only
    /// one works.
    bool IsTrying() const { return !places_.empty() && !connection_->IsUp(); }

    // Connects to the next address of the server, or ends the connection if none is left.
    void TryNext()
    {
        while (!places_.empty()) {
            server_ = places_.front();
            places_.pop_front();
            if (!NewSocket())
                continue;
            begunAt_ = Now();
            connection_ = quic::ConnectTo({ AsAddress(socket_.local_endpoint()), AsAddress(server_) }, certificate_, Now(), pass_);
            Listen();
            return Turn();
        }
        End();
    }

    /// Replaces the socket. Returns false and keeps the old one if that fails, as when there is no network.
    bool NewSocket()
    {
        try {
            udp::socket opened = Open(Network(), udp::endpoint(server_.protocol(), 0));
            Error ignored;
            opened.connect(server_, ignored); // so that the system reports if nobody listens there
            socket_ = std::move(opened);
        } catch (const boost::system::system_error&) {
            return false;
        }
        lastHeard_ = Now();
        return true;
    }

    // Reads packets whenever some arrive at the current socket.
    void Listen()
    {
        socket_.async_wait(udp::socket::wait_read, [self = shared_from_this()](Error error) {
            if (error || self->connection_->IsOver())
                return;
            bool isRefused = false;
            const auto take = [&](const quic::Path& path, std::string_view packet) {
                self->connection_->Read(path, packet, Now());
                self->lastHeard_ = Now();
            };
            ReadAll(self->socket_, {}, take, [&] { isRefused = !self->connection_->IsUp(); });
            if (isRefused)
                return self->TryNext();
            self->Turn();
            self->Listen();
        });
    }

    /// Continues with a new socket if nothing has arrived from the server for a while. The network may have changed, as when a phone leaves
    /// its Wi-Fi.
    void MoveIfSilent()
    {
        if (!connection_->IsUp() || connection_->Unsent() == 0 || Now() - lastHeard_ < quic::Connection::MovePause)
            return;
        if (!NewSocket())
            return;
        Listen();
        connection_->Move(Now());
    }

    /// Passes the game's messages to the connection once its handshake is complete. Until then they stay in `outgoing`, because another
    /// address of the server may have to be tried.
    void TakeOutgoing()
    {
        const std::lock_guard lock(mutex);
        for (Outgoing& next : connection_->IsUp() ? std::exchange(outgoing, {}) : std::vector<Outgoing>()) {
            if (next.key)
                connection_->SendLatest(*next.key, std::move(next.message));
            else
                connection_->Send(std::move(next.message));
        }
        unsent = connection_->Unsent();
        if (isClosing)
            connection_->Close(Now());
    }

    // Passes the received messages to the game's thread.
    void HandOver()
    {
        auto received = connection_->TakeReceived();
        if (received.empty())
            return;
        const std::lock_guard lock(mutex);
        std::ranges::move(received, std::back_inserter(incoming));
    }

    void End()
    {
        isOpen = false;
        timer_.cancel();
        Error ignored;
        socket_.close(ignored);
    }

    udp::resolver resolver_ { Network() };
    udp::socket socket_ { Network() };
    asio::steady_timer timer_ { Network() };
    std::deque<udp::endpoint> places_; // addresses of the server that haven't been tried yet
    std::string certificate_, pass_;
    udp::endpoint server_;
    std::unique_ptr<quic::Connection> connection_;
    quic::Time begunAt_ = 0, lastHeard_ = 0;
};

/// The game's end of a connection, which a Call runs on the network thread.
class DialledLine : public Line {
public:
    explicit DialledLine(const ServerAddress& server)
    {
        asio::post(Network(), [call = call_, server] { call->Dial(server); });
    }
    ~DialledLine() override { DialledLine::Close(); }

    void Send(std::string message) override { Put({ {}, std::move(message) }); }
    void SendLatest(int32_t key, std::string message) override { Put({ key, std::move(message) }); }
    void Flush() override
    {
        if (std::exchange(hasNews_, false))
            asio::post(Network(), [call = call_] { call->Turn(); });
    }
    std::optional<std::string> Receive() override
    {
        if (received_.empty()) {
            const std::lock_guard lock(call_->mutex);
            received_.swap(call_->incoming);
        }
        if (received_.empty())
            return std::nullopt;
        std::optional<std::string> message = std::move(received_.front());
        received_.pop_front();
        return message;
    }
    bool IsOpen() const override { return call_->isOpen; }
    void Close() override
    {
        call_->isClosing = hasNews_ = true;
        Flush();
    }
    size_t Unsent() const override { return call_->unsent; }

private:
    void Put(Call::Outgoing next)
    {
        const std::lock_guard lock(call_->mutex);
        call_->outgoing.push_back(std::move(next));
        hasNews_ = true;
    }

    std::shared_ptr<Call> call_ = std::make_shared<Call>();
    std::deque<std::string> received_;
    bool hasNews_ = false;
};

/// The server's end of a connection. It is used on the thread that runs the connection.
class AcceptedLine : public Line {
public:
    explicit AcceptedLine(std::shared_ptr<quic::Connection> connection)
        : connection_(std::move(connection))
    {
    }
    ~AcceptedLine() override { AcceptedLine::Close(); }

    void Send(std::string message) override { connection_->Send(std::move(message)); }
    void SendLatest(int32_t key, std::string message) override { connection_->SendLatest(key, std::move(message)); }
    std::optional<std::string> Receive() override
    {
        if (next_ == received_.size()) {
            received_ = connection_->TakeReceived();
            next_ = 0;
        }
        if (received_.empty())
            return std::nullopt;
        return std::move(received_[next_++]);
    }
    bool IsOpen() const override { return !isClosed_ && !connection_->IsOver(); }
    void Close() override
    {
        isClosed_ = true;
        connection_->Close(Now());
    }
    size_t Unsent() const override { return connection_->Unsent(); }
    size_t Unfinished() const override { return connection_->Unfinished(); }

private:
    std::shared_ptr<quic::Connection> connection_;
    std::vector<std::string> received_;
    size_t next_ = 0; // index of the next message in `received_`
    bool isClosed_ = false;
};

}

std::unique_ptr<Line> Dial(const ServerAddress& server) { return std::make_unique<DialledLine>(server); }

/// What the ports of a loop share. Battles send many small packets, each of which may wake the thread, so Run uses ppoll directly, with as
/// few system calls as possible.
struct Loop::Queue {
    Queue()
    {
        if (wake < 0)
            throw std::runtime_error(fmt::format("a room server cannot wait: {}", std::strerror(errno)));
    }
    ~Queue() { close(wake); }

    asio::io_context io { 1 }; // needed to create sockets, but its event loop never runs
    const int wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    std::vector<Port::Socket*> ports;
};

struct Port::Socket {
    Socket(Loop::Queue& queue, const quic::Identity& identity, const udp::endpoint& at)
        : queue(queue)
        , server(identity)
        , socket(Open(queue.io, at))
        , local(AsAddress(socket.local_endpoint()))
    {
        queue.ports.push_back(this);
    }
    ~Socket()
    {
        Sender sender(socket);
        server.End(Now(), std::ref(sender));
        std::erase(queue.ports, this);
    }

    void Read()
    {
        Sender sender(socket);
        const quic::SendPacket send = std::ref(sender);
        const auto take = [&](const auto& path, std::string_view packet) { server.Read(path, packet, Now(), send); };
        Guard(nullptr, "a room server's port", [&] { ReadAll(socket, local, take); });
    }

    Loop::Queue& queue;
    quic::Server server;
    udp::socket socket;
    const quic::Address local;
};

Loop::Loop()
    : queue_(std::make_unique<Queue>())
{
}

Loop::~Loop() = default;
void Loop::Wake() { eventfd_write(queue_->wake, 1); }

void Loop::Run(double seconds, const std::function<void()>& work)
{
    const quic::Time now = Now();
    quic::Time due = now + static_cast<quic::Time>(seconds * quic::Second);
    std::vector<pollfd> awaited { { queue_->wake, POLLIN, 0 } };
    for (Port::Socket* port : queue_->ports) {
        due = std::min(due, port->server.Due());
        awaited.push_back({ port->socket.native_handle(), POLLIN, 0 });
    }
    const quic::Time wait = due - std::min(due, now);
    const timespec longest { static_cast<time_t>(wait / quic::Second), static_cast<long>(wait % quic::Second) };
    if (ppoll(awaited.data(), awaited.size(), &longest, nullptr) > 0) {
        if (eventfd_t ignored = 0; awaited[0].revents)
            eventfd_read(queue_->wake, &ignored);
        for (size_t i = 1; i < awaited.size(); ++i)
            if (awaited[i].revents)
                queue_->ports[i - 1]->Read();
    }
    work();
    for (Port::Socket* port : queue_->ports) {
        Sender sender(port->socket);
        port->server.Turn(Now(), std::ref(sender));
    }
}

bool IsFree(uint16_t port)
{
    asio::io_context nobody;
    udp::socket socket(nobody, udp::v4());
    Error error;
    socket.bind({ asio::ip::address_v4::loopback(), port }, error);
    return !error;
}

Port::Port(Loop& loop, const quic::Identity& identity, const std::string& address, uint16_t port, Accept accept)
{
    try {
        socket_ = std::make_unique<Socket>(*loop.queue_, identity, udp::endpoint(asio::ip::make_address(address), port));
    } catch (const boost::system::system_error& error) {
        throw std::runtime_error(fmt::format("port {} cannot be used: {}", port, error.code().message()));
    }
    socket_->server.accepted = [accept = std::move(accept)](const auto& connection) { accept(std::make_unique<AcceptedLine>(connection)); };
}

Port::~Port() = default;
uint16_t Port::Number() const { return socket_->socket.local_endpoint().port(); }

}
