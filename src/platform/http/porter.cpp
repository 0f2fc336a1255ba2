#include "platform/http/porter.h"

#include "platform/machinetime.h"

#include <fmt/format.h>

#include <netinet/in.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <string_view>
#include <utility>

namespace http {

namespace {

constexpr uint64_t listenerNumber = 0, endNumber = 1, firstNumber = 2;
constexpr double patience = 30; // seconds within which a client must send its request

/// Closes a connection with a TCP reset, so that the client notices it at once and can send its request again.
void Cut(int socket)
{
    const linger atOnce { 1, 0 };
    ::setsockopt(socket, SOL_SOCKET, SO_LINGER, &atOnce, sizeof(atOnce));
    ::close(socket);
}

}

Porter::Porter(int listener, std::string folder, std::string refusal, std::function<void()> hasCome)
    : listener_(listener)
    , poll_(::epoll_create1(EPOLL_CLOEXEC))
    , end_(::eventfd(0, EFD_CLOEXEC))
    , folder_(std::move(folder))
    , refusal_(fmt::format("HTTP/1.1 200 OK\r\nContent-Type: application/json\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
          refusal.size(), refusal))
    , hasCome_(std::move(hasCome))
    , next_(firstNumber)
{
    Watch(listener_, listenerNumber, EPOLLIN);
    Watch(end_, endNumber, EPOLLIN);
    thread_ = std::thread([this] { Run(); });
}

Porter::~Porter()
{
    ::eventfd_write(end_, 1);
    thread_.join();
    for (const auto& [number, silent] : silent_)
        ::close(silent.socket);
    for (const Client& client : asked_)
        ::close(client.socket);
    ::close(poll_);
    ::close(end_);
}

std::vector<int> Porter::Take()
{
    const std::scoped_lock lock(mutex_);
    std::vector<int> sockets;
    for (const Client& client : asked_)
        sockets.push_back(client.socket);
    asked_.clear();
    waiting_.clear();
    return sockets;
}

/// Runs on the porter's own thread: accepts connections, waits for their requests, and cuts those that send none.
void Porter::Run()
{
    constexpr int aSecond = 1000;
    std::array<epoll_event, 128> events;
    for (;;) {
        const int count = ::epoll_wait(poll_, events.data(), int(events.size()), aSecond);
        for (int i = 0; i < count; ++i) {
            const uint64_t number = events[size_t(i)].data.u64;
            if (number == endNumber)
                return;
            number == listenerNumber ? Accept() : Look(number);
        }
        CutSilent();
    }
}

/// Accepts new connections, but only some at once, so that those in between are looked at, too.
void Porter::Accept()
{
    constexpr int most = 100;
    for (int i = 0; i < most; ++i) {
        sockaddr_in from {};
        socklen_t size = sizeof(from);
        const int socket = ::accept4(listener_, reinterpret_cast<sockaddr*>(&from), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket >= 0) {
            Add({ socket, from.sin_addr.s_addr, MachineTime() });
            continue;
        }
        if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM)
            std::this_thread::sleep_for(std::chrono::milliseconds(100)); // too many sockets are open, so trying again at once would fail
        return;
    }
}

/// Waits for the request of a new connection, unless it has arrived already.
void Porter::Add(const Client& client)
{
    if (const State state = StateOf(client.socket); state != State::Silent)
        return Settle(client, state);
    silent_[next_] = client;
    Watch(client.socket, next_++, EPOLLIN | EPOLLET);
}

/// Called when a connection has sent something or was closed.
void Porter::Look(uint64_t number)
{
    const auto found = silent_.find(number);
    const State state = found == silent_.end() ? State::Silent : StateOf(found->second.socket);
    if (state == State::Silent)
        return;
    const Client client = found->second;
    silent_.erase(found);
    ::epoll_ctl(poll_, EPOLL_CTL_DEL, client.socket, nullptr);
    Settle(client, state);
}

/// Hands over, refuses or cuts a connection, depending on its state.
void Porter::Settle(const Client& client, State state)
{
    if (state == State::HasAsked)
        PassOn(client);
    else if (state == State::HasNoKey)
        Refuse(client.socket);
    else
        Cut(client.socket);
}

/// Answers a request without a valid key. It reads the request first, because closing a socket with unread data would discard the answer.
void Porter::Refuse(int socket) const
{
    std::array<char, 16 << 10> ignored;
    ::recv(socket, ignored.data(), ignored.size(), MSG_DONTWAIT);
    ::send(socket, refusal_.data(), refusal_.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    ::close(socket);
}

/// Cuts connections that haven't sent a request in time, and the oldest ones if there are too many.
void Porter::CutSilent()
{
    const double now = MachineTime();
    while (!silent_.empty() && (silent_.size() > mostSilent_ || silent_.begin()->second.since < now - patience)) {
        Cut(silent_.begin()->second.socket);
        silent_.erase(silent_.begin());
    }
}

/// Adds a client to those whose requests wait for the server's thread.
void Porter::PassOn(const Client& client)
{
    constexpr size_t mostAsked = 200;
    std::unique_lock lock(mutex_);
    const bool isFirst = asked_.empty();
    asked_.push_back(client);
    ++waiting_[client.host];
    const int dropped = asked_.size() > mostAsked ? DropOneOfMost() : -1;
    lock.unlock();
    if (dropped >= 0)
        Cut(dropped);
    if (isFirst)
        hasCome_();
}

/// Makes room when more requests wait than can be answered: removes the latest request of the host that has sent most of them, and returns
/// its socket. Clients then send the request again. If all of them share one address, as behind a tunnel, each try has the same chance.
int Porter::DropOneOfMost()
{
    const auto most = std::ranges::max_element(waiting_, {}, [](const auto& each) { return each.second; });
    const auto latest = std::ranges::find(asked_.rbegin(), asked_.rend(), most->first, &Client::host);
    const int socket = latest->socket;
    asked_.erase(std::next(latest).base());
    --most->second;
    return socket;
}

/// Checks whether the whole header of a request has arrived, without removing it from the socket. Browsers send a dozen lines; clients that
/// send far more are cut off.
Porter::State Porter::StateOf(int socket) const
{
    constexpr ptrdiff_t mostLines = 60;
    std::array<char, 8192> read; // the longest header that the parser accepts
    const ssize_t size = ::recv(socket, read.data(), read.size(), MSG_PEEK | MSG_DONTWAIT);
    if (size < 0 && (errno == EAGAIN || errno == EINTR))
        return State::Silent;
    if (size <= 0)
        return State::IsGone;
    const std::string_view text(read.data(), size_t(size));
    const size_t end = text.find("\r\n\r\n");
    if (std::ranges::count(text.substr(0, end), '\n') > mostLines || (end == text.npos && text.size() == read.size()))
        return State::IsGone;
    if (end == text.npos)
        return State::Silent;
    const size_t path = text.find(' ') + 1; // "GET /KEY/news HTTP/1.1"
    return text.substr(path).starts_with(folder_) ? State::HasAsked : State::HasNoKey;
}

/// Lets epoll report these events of a socket under this number.
void Porter::Watch(int socket, uint64_t number, uint32_t events) const
{
    epoll_event event {};
    event.events = events;
    event.data.u64 = number;
    ::epoll_ctl(poll_, EPOLL_CTL_ADD, socket, &event);
}

}
