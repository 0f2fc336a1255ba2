#include "platform/room/lasting.h"

#include "platform/room/hallroom.h"

namespace room {

bool KeptMessages::Add(Kept kept, bool isMasters, bool isWaiting)
{
    const size_t size = kept.message.size();
    if (!isMasters || isWaiting) {
        size_t count = 1, bytes = size;
        for (const Kept& other : kept_) {
            if (other.sender == kept.sender)
                ++count, bytes += other.message.size();
        }
        if (count > MostOfMember || bytes > MostBytesOfMember)
            throw Overstepped("too many buffered calls");
    }
    // The whole room has a limit, too, because a member who enters again gets a new number, and so a new limit.
    const size_t most = isWaiting ? MostBytesOfWaiting * (isMasters ? 2 : 1) : MostBytes;
    if (kept_.size() >= Most || bytes_ + size > most)
        return false;
    bytes_ += size;
    kept_.push_back(std::move(kept));
    return true;
}

void KeptMessages::Remove(const std::function<bool(const Kept&)>& which)
{
    std::erase_if(kept_, which);
    bytes_ = 0;
    for (const Kept& kept : kept_)
        bytes_ += kept.message.size();
}

void UnheardMessages::Add(const std::string& message)
{
    messages_.push_back(message);
    bytes_ += message.size();
}

void UnheardMessages::Confirm(uint32_t heard)
{
    while (!messages_.empty() && heard_ < heard) {
        bytes_ -= messages_.front().size();
        messages_.pop_front();
        ++heard_;
    }
}

}
