#include "servers/unclaimed.h"

#include "core/awards.h"
#include "servers/game.h"

void server::SendUnclaimed(Player& player, std::string_view source, std::string_view prizes)
{
    if (prizes.empty())
        return;
    const std::string content = Say({ "You earned this, but didn't claim it in time:", "这些奖励你已获得，但未及时领取：" });
    player.Mail(Say({ "What you left behind", "未领取的奖励" }), fmt::format("{}\n{}", content, source), SumAwards(prizes));
}
