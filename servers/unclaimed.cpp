#include "servers/unclaimed.h"

#include "core/awards.h"
#include "servers/game.h"

void server::SendUnclaimed(Player& player, const Words& source, std::string_view prizes)
{
    if (prizes.empty())
        return;
    player.Mail({ "What you left behind", "未领取的奖励" },
        { "You earned this, but didn't claim it in time:\n{}", "这些奖励你已获得，但未及时领取：\n{}" }, SumAwards(prizes),
        player.Say(source));
}
