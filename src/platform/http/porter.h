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

/// Accepts the connections of a web server on a thread of its own, and hands those over whose request has arrived. An attacker may connect
/// tens of thousands of times a second, and accepting and closing so many would leave the server's thread no time to answer. Requests
/// without the right key don't reach the server's thread either.
class Porter {
public:
    /// The socket `listener` must outlive this object. Requests whose path begins with `folder` are handed over; others are answered with
    /// `refusal`, a JSON text. `hasCome` is called on the porter's thread when a request has arrived and no other one was waiting.
    Porter(int listener, std::string folder, std::string refusal, std::function<void()> hasCome);
    ~Porter();

    /// Returns the sockets of all waiting requests. The caller has to close them.
    std::vector<int> Take();

private:
    struct Client {
        int socket;
        uint32_t host; // the client's IPv4 address
        double since;
    };
    enum class State : uint8_t { Silent, HasAsked, HasNoKey, IsGone }; // IsGone also stands for clients that shall be cut off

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

    const int listener_, poll_, end_; // `end_` is an event that makes the thread end
    const std::string folder_, refusal_;
    const std::function<void()> hasCome_;
    const size_t mostSilent_ = tcp::MostOfAKind(4000);
    std::map<uint64_t, Client> silent_; // connections that have sent no request yet; their numbers increase, so the first is the oldest
    uint64_t next_;
    std::mutex mutex_;
    std::deque<Client> asked_; // waiting requests; the mutex guards these and `waiting_`
    std::map<uint32_t, size_t> waiting_; // the number of waiting requests of each host
    std::thread thread_; // only this thread uses the members that the mutex doesn't guard
};

}
