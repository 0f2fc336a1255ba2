#include "data/rooms/invitations.h"

#include "core/above/notices.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/social/port.h"
#include "platform/audio/mixer.h"
#include "platform/room/rooms.h"

namespace {

constexpr double firstRest = 5, longestRest = 600; // seconds

std::string question; // the latest one
double rest = 0, declinedAt = 0; // how long strangers can't ask, and since when
const bool forgets = DataPort::OfAccount([] {
    question.clear();
    rest = declinedAt = 0;
});

/// Begins the time in which strangers can't ask. Each refusal doubles it, up to ten minutes. After a long pause it is short again.
void Rest()
{
    const double now = TheWorld().clock.RealNow();
    rest = rest == 0 || now - declinedAt > rest + longestRest ? firstRest : std::min(2 * rest, longestRest);
    declinedAt = now;
}

bool IsFriend(int32_t uid) { return DataPort::social->IsFriend(std::to_string(uid)); }

}

// Once a match has been found, accepting an invitation would lose it, and the question could cover it. The player may also have blocked the
// caller while the invitation was waiting.
bool Invitations::MayAsk(int32_t caller)
{
    if (DataPort::social->CheckInBlack(std::to_string(caller)))
        return false;
    const Ptr<room::Player> master = TheWorld().Get<Rooms>().Master();
    if (master && master->user == room::BattleServerUser)
        return false;
    const bool isResting = TheWorld().clock.RealNow() < declinedAt + rest && !IsFriend(caller);
    return !isResting && !above::notices->IsAsked(question);
}

bool Invitations::MayReplace(int32_t waiting, int32_t caller) { return IsFriend(caller) || !IsFriend(waiting); }

void Invitations::Ask(const std::string& text, std::function<void()> follow, std::function<void()> declined)
{
    question = text;
    TheWorld().Get<audio::Mixer>().Play("PlayerCalls");
    above::notices->Ask(
        text,
        [follow = std::move(follow)] {
            rest = 0;
            follow();
        },
        [declined = std::move(declined)] {
            Rest();
            if (declined)
                declined();
        });
}
