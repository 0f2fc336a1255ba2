#pragma once

#include "platform/tcp/tcp.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace http {

/// Accepts the connections of a web server on a thread of its own, and passes on those whose request has come. Somebody may connect tens of
/// thousands of times a second. On the thread that answers requests, accepting and closing so many would leave no time for anything else.
/// Requests without the right key don't get there either.
class Porter {
public:
    /// The listening socket must outlive this. Only requests whose paths begin with `folder` are passed on; others get `refusal`, a JSON
    /// text. `hasCome` is called on the other thread when a request has come and no other one waits.
    Porter(int listener, std::string folder, std::string refusal, std::function<void()> hasCome);
    ~Porter();

    /// Returns the sockets of all requests that wait. The caller has to close them.
    std::vector<int> Take();

private:
    struct Client {
        int socket;
        uint32_t host; // its address
        double since;
    };
    enum class State : uint8_t { Silent, HasAsked, HasNoKey, IsGone }; // IsGone also means that the client is to be cut off

    void Run();
    void Accept();
    void Add(const Client& client);
    void Look(uint64_t number);
    void CutSilent();
    void Settle(const Client& client, State state);
    void PassOn(const Client& client);
    int DropOneOfMost();
    State StateOf(int socket) const;
    void Refuse(int socket) const;
    void Watch(int socket, uint64_t number, uint32_t events) const;

    const int listener_, poll_, end_; // `end_` becomes readable when the thread shall end
    const std::string folder_, refusal_;
    const std::function<void()> hasCome_;
    const size_t mostSilent_ = tcp::MostOfAKind(4000);
    std::map<uint64_t, Client> silent_; // by a number that grows, so the oldest are first
    uint64_t next_;
    std::mutex mutex_;
    std::deque<Client> asked_; // guarded by the mutex, like `waiting_`
    std::map<uint32_t, size_t> waiting_; // the number of these requests from each host
    std::thread thread_; // uses everything that the mutex doesn't guard
};

}
