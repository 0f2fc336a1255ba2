#include "servers/requests.h"

#include <utility>

namespace server {

namespace {

constexpr size_t frameHead = 8; // how many bytes precede each request

}

/// Stops counting the bytes of a request that gets no answer.
void Requests::Drop(const std::string& body) { unanswered_ -= frameHead + body.size(); }

/// Adds a request to the queue. Returns whether no other one was waiting.
bool Requests::Add(std::string body)
{
    if (body.starts_with(leaving)) {
        TakeStep(); // the player's last step no longer counts
        ++leavings_;
    }
    const std::scoped_lock lock(mutex_);
    bytes_ += body.size();
    waiting_.push_back(std::move(body));
    return !std::exchange(isServed_, true);
}

/// Returns false while too many requests are waiting. The connection isn't read any further then.
bool Requests::HasRoom()
{
    constexpr size_t most = 16, mostBytes = 64 << 10, mostSteps = 1000;
    const std::scoped_lock lock(mutex_);
    return waiting_.size() < most && bytes_ < mostBytes && steps_ < mostSteps;
}

/// Removes the next request and returns it. There must be one.
std::string Requests::Take()
{
    const std::scoped_lock lock(mutex_);
    std::string body = std::move(waiting_.front());
    waiting_.pop_front();
    bytes_ -= body.size();
    unanswered_ -= frameHead + body.size();
    if (leavings_ > 0 && body.starts_with(leaving))
        --leavings_;
    return body;
}

/// Returns the next request without removing it, or an empty text if it is longer than a login.
std::string Requests::NextIfShort()
{
    constexpr size_t longest = 4 << 10;
    const std::scoped_lock lock(mutex_);
    return !waiting_.empty() && waiting_.front().size() <= longest ? waiting_.front() : "";
}

/// Called after each answer. Returns whether another request is waiting.
bool Requests::HasMore()
{
    const std::scoped_lock lock(mutex_);
    return isServed_ = !waiting_.empty();
}

/// Returns whether a request is waiting or being answered.
bool Requests::IsServed()
{
    const std::scoped_lock lock(mutex_);
    return isServed_;
}

/// Drops all requests, as the connection has ended.
void Requests::Clear()
{
    const std::scoped_lock lock(mutex_);
    waiting_.clear();
    bytes_ = 0;
    step_.clear();
}

/// Returns whether a message is a step in the town, and the player isn't about to leave it.
bool Requests::IsStep(const std::string& body) const { return leavings_ == 0 && body.starts_with(step); }

/// Stores the latest step in the town. Returns whether no other one was waiting.
bool Requests::AddStep(std::string body)
{
    const std::scoped_lock lock(mutex_);
    if (!step_.empty())
        unanswered_ -= frameHead + step_.size();
    ++steps_;
    return std::exchange(step_, std::move(body)).empty();
}

/// Removes the latest step and returns it, or an empty text if the player has left the town meanwhile.
std::string Requests::TakeStep()
{
    const std::scoped_lock lock(mutex_);
    if (!step_.empty())
        unanswered_ -= frameHead + step_.size();
    steps_ = 0;
    return std::exchange(step_, {});
}

}
