#include "servers/groups.h"

#include "platform/guard.h"
#include "servers/world.h"

#include <bit>

namespace server {

std::string Groups::Of(std::string_view player)
{
    if (accounts_.IsInvited(player))
        return "0 invited";
    constexpr std::chrono::minutes pause(1);
    if (const auto now = Clock::now(); !found_ || now > *found_ + pause) {
        found_ = now;
        Guard(nullptr, "the search for early players' friends", [this] { FindFriends(); }); // whoever asks is answered all the same
    }
    const auto found = friends_.find(player);
    return found == friends_.end() ? ByNumber(player) : found->second;
}

std::string Groups::ByNumber(std::string_view player) const { return std::to_string(std::bit_width(accounts_.NumberOf(player))); }

/// Some accept whoever asks. So friends of the same guild count first, and then the earliest ones, whose place nobody takes who comes
/// later. Those whom somebody else has brought along already leave theirs to others.
void Groups::FindFriends()
{
    constexpr size_t early = 31, most = 5;
    friends_.clear();
    for (const std::string& player : accounts_.First(early)) {
        const std::string group = ByNumber(player) + " friends";
        size_t left = most;
        for (const std::string& each : Zones::AllOf(player))
            for (const std::string& account : game_.FriendsOf(each)) {
                const std::string known(Zones::OwnerOf(account));
                if (left > 0 && accounts_.NumberOf(known) > early && friends_.try_emplace(known, group).second)
                    --left;
            }
    }
}

}
