#pragma once

#include "servers/accounts.h"
#include "servers/gameserver.h"

#include <chrono>

namespace server {

/// Tells which accounts count together where something runs short, such as the thread that answers everybody. One person may have made
/// hundreds, but only so many a day. So those that were made one after the other are a group, and there are twice as many in each as in
/// the one before.
///
/// Friends may come as late as all these. Somebody who was there early has accepted them, though: so the first friends of each early
/// account count apart. Nobody who is already there has to share with them, and they bring nobody along themselves. An early account of
/// whoever has made hundreds brings no more of them than any other. And the host can invite anybody, by giving the account a password.
class Groups {
public:
    Groups(const Accounts& accounts, const Game& game)
        : accounts_(accounts)
        , game_(game)
    {
    }

    /// Returns the name of an account's group. It begins with a number that grows with the time at which these accounts were made; for
    /// friends it is that of the early ones. It may be another group a minute after somebody has found or left a friend.
    std::string Of(std::string_view player);

private:
    using Clock = std::chrono::steady_clock;

    std::string ByNumber(std::string_view player) const;
    void FindFriends();

    const Accounts& accounts_;
    const Game& game_;
    std::map<std::string, std::string, std::less<>> friends_; // of early accounts: their groups
    std::optional<Clock::time_point> found_;
};

}
