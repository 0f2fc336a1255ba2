#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>

namespace server {

/// What has come on one connection and wasn't answered yet. The connection's thread adds to it, the servers' thread takes from it.
///
/// In town, each step of a player is a message, and many hear of it. So steps don't stand in the line of the other requests: only the
/// latest one counts, and nothing else waits for it.
class Requests {
public:
    /// How the town's messages begin that nobody waits for. They go unwrapped, and no more of them is read while all connections wait.
    static constexpr std::string_view step = R"({"A":"W.B","P":)", leaving = R"({"A":"W.L","P":)";

    /// Counts bytes that have arrived, even if they are only a part of a request.
    void Received(size_t bytes) { unanswered_ += bytes; }
    /// Stops counting a request that gets no answer.
    void Drop(const std::string& body);
    /// Returns whether nothing waited before.
    bool Add(std::string body);
    /// False while there is too much: what else is sent stays on the line.
    bool HasRoom();
    /// How many bytes are kept.
    size_t Unanswered() const { return unanswered_; }

    /// Removes the next one and returns it. There must be one.
    std::string Take();
    /// Returns the next one if it is as short as a login, and leaves it there.
    std::string NextIfShort();
    /// To be asked after an answer: returns whether another one waits.
    bool HasMore();
    bool IsServed();
    /// Drops all requests, as the connection has ended.
    void Clear();

    /// Whether this is a step of somebody who isn't about to leave the town.
    bool IsStep(const std::string& body) const;
    /// Returns whether no step waited before.
    bool AddStep(std::string body);
    /// Returns nothing if the player has left the town meanwhile.
    std::string TakeStep();

private:
    std::mutex mutex_;
    std::deque<std::string> waiting_;
    size_t bytes_ = 0; // of those
    bool isServed_ = false;
    std::string step_; // the latest
    size_t steps_ = 0; // that have come since one was taken
    std::atomic<size_t> leavings_ = 0; // that wait
    std::atomic<size_t> unanswered_ = 0;
};

}
