#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>

namespace server {

/// The requests that have come on one connection and haven't been answered yet. The connection's thread adds them, and the servers' thread
/// takes them.
///
/// In town, each step of a player is a message, which goes to many others. So steps aren't queued with the other requests: only the latest
/// one is kept, and nothing else waits for it.
class Requests {
public:
    /// How two messages begin that get no reply: a player's step in the town, and leaving the town. They aren't wrapped with the key.
    /// Nothing after this beginning is parsed on the connections' thread, as all connections would wait meanwhile.
    static constexpr std::string_view step = R"({"A":"W.B","P":)", leaving = R"({"A":"W.L","P":)";

    /// Counts bytes that have arrived, even if they are only a part of a request.
    void Received(size_t bytes) { unanswered_ += bytes; }
    /// Stops counting the bytes of a request that gets no answer.
    void Drop(const std::string& body);
    /// Adds a request. Returns whether no other one was waiting.
    bool Add(std::string body);
    /// Returns false while too many requests, bytes or steps in the town haven't been handled yet. The connection isn't read any
    /// further then.
    bool HasRoom();
    /// Returns how many bytes of unanswered requests are in memory.
    size_t Unanswered() const { return unanswered_; }

    /// Removes the next request and returns it. There must be one.
    std::string Take();
    /// Returns the next request without removing it, or an empty text if it is longer than a login.
    std::string NextIfShort();
    /// Must be called after each answer. Returns whether another request is waiting.
    bool HasMore();
    /// Whether a request is waiting or being answered.
    bool IsServed();
    /// Drops all requests, as the connection has ended.
    void Clear();

    /// Whether this message is a step in the town, and the player isn't about to leave it.
    bool IsStep(const std::string& body) const;
    /// Stores the latest step. Returns whether no other one was waiting.
    bool AddStep(std::string body);
    /// Removes the latest step and returns it, or an empty text if the player has left the town meanwhile.
    std::string TakeStep();

private:
    std::mutex mutex_;
    std::deque<std::string> waiting_;
    size_t bytes_ = 0; // the size of all waiting requests
    bool isServed_ = false;
    std::string step_; // the latest step in the town
    size_t steps_ = 0; // how many steps have come since one was taken
    std::atomic<size_t> leavings_ = 0; // how many waiting requests leave the town
    std::atomic<size_t> unanswered_ = 0;
};

}
