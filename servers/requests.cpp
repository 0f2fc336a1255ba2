#include "servers/requests.h"

#include <utility>

namespace server {

namespace {

constexpr size_t frameHead = 8; // how many bytes precede each request

}

void Requests::Drop(const std::string& body) { unanswered_ -= frameHead + body.size(); }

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

bool Requests::HasRoom()
{
    constexpr size_t most = 16, mostBytes = 64 << 10, mostSteps = 1000;
    const std::scoped_lock lock(mutex_);
    return waiting_.size() < most && bytes_ < mostBytes && steps_ < mostSteps;
}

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

std::string Requests::NextIfShort()
{
    constexpr size_t longest = 4 << 10;
    const std::scoped_lock lock(mutex_);
    return !waiting_.empty() && waiting_.front().size() <= longest ? waiting_.front() : "";
}

bool Requests::HasMore()
{
    const std::scoped_lock lock(mutex_);
    return isServed_ = !waiting_.empty();
}

bool Requests::IsServed()
{
    const std::scoped_lock lock(mutex_);
    return isServed_;
}

void Requests::Clear()
{
    const std::scoped_lock lock(mutex_);
    waiting_.clear();
    bytes_ = 0;
    step_.clear();
}

bool Requests::IsStep(const std::string& body) const { return leavings_ == 0 && body.starts_with(step); }

bool Requests::AddStep(std::string body)
{
    const std::scoped_lock lock(mutex_);
    if (!step_.empty())
        unanswered_ -= frameHead + step_.size();
    ++steps_;
    return std::exchange(step_, std::move(body)).empty();
}

std::string Requests::TakeStep()
{
    const std::scoped_lock lock(mutex_);
    if (!step_.empty())
        unanswered_ -= frameHead + step_.size();
    steps_ = 0;
    return std::exchange(step_, {});
}

}
