#include "servers/unclaimed.h"

#include "core/awards.h"
#include "servers/game.h"

namespace server {

namespace {

/// Returns the letter of this second, which nobody has read yet, or null.
json::object* SentNow(Player& player, const std::string& title)
{
    if (player.Notes("unclaimed")["at"] != player.Now())
        return nullptr;
    json::array& mails = player.Mails();
    for (size_t i = mails.size(); i-- > 0;)
        if (mails[i].at("title") == json::value(title))
            return mails[i].at("status") == 0 ? &mails[i].get_object() : nullptr;
    return nullptr;
}

}

void SendUnclaimed(Player& player, std::string_view source, std::string_view prizes)
{
    if (prizes.empty())
        return;
    const std::string title = Say({ "What you left behind", "未领取的奖励" });
    if (json::object* letter = SentNow(player, title)) {
        letter->at("content") = fmt::format("{}\n{}", letter->at("content").as_string().c_str(), source);
        letter->at("prizes") = SumAwards(fmt::format("{},{}", letter->at("prizes").as_string().c_str(), prizes));
        return;
    }
    const std::string content = Say({ "You earned this, but didn't claim it in time:", "这些奖励你已获得，但未及时领取：" });
    player.Mail(title, fmt::format("{}\n{}", content, source), SumAwards(prizes));
    player.Notes("unclaimed")["at"] = player.Now();
}

}
