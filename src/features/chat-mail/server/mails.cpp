#include "core/awards.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "servers/game.h"
#include "servers/residents.h"

namespace {

using server::Player;
using server::Say;

enum Status : int64_t { Unread, Read, Taken };

bool IsOver(const Player& player, const json::object& mail) { return mail.at("expirationTime").as_int64() < player.Now(); }
bool HasPrizes(const json::object& mail) { return mail.at("status") != Taken && !mail.at("prizes").as_string().empty(); }

/// Returns the mail that the request names by its id. Refuses the request if there is none.
json::object& Find(Player& player, const json::object& params)
{
    for (json::value& mail : player.Mails())
        if (values::TextForm(mail.at("id")) == values::TextForm(params.at("id")))
            return mail.get_object();
    throw server::Refusal({ "This letter is no longer there.", "该邮件已不存在" });
}

/// Gives the player the prizes of a mail. Refuses the request if the mail has expired or contains none.
std::string Claim(Player& player, json::object& mail)
{
    if (IsOver(player, mail) || !HasPrizes(mail))
        throw server::Refusal({ "There is nothing to claim in this letter.", "该邮件没有可领取的奖励" });
    mail["status"] = Taken;
    return player.Give(mail.at("prizes").as_string());
}

json::object ClaimAll(Player& player, const json::object&)
{
    std::vector<std::string> ids, awards;
    for (json::value& mail : player.Mails()) {
        if (IsOver(player, mail.as_object()) || !HasPrizes(mail.as_object()))
            continue;
        ids.push_back(values::TextForm(mail.at("id")));
        awards.push_back(Claim(player, mail.as_object()));
    }
    if (ids.empty())
        throw server::Refusal({ "There is nothing to claim.", "没有可领取的奖励" });
    return { { "ids", values::Join(ids) }, { "addWards", SumAwards(values::Join(awards)) } };
}

/// Deletes one or several mails. Mails with unclaimed prizes are kept.
json::object Delete(Player& player, const json::object& params)
{
    json::array deleted, left;
    const auto ids = values::Split(values::TextForm(params.at("id")));
    for (const json::value& mail : player.Mails()) {
        const bool isMeant = std::ranges::find(ids, values::TextForm(mail.at("id"))) != ids.end();
        const bool isWorthless = IsOver(player, mail.as_object()) || !HasPrizes(mail.as_object());
        (isMeant && isWorthless ? deleted : left).push_back(mail);
    }
    if (deleted.empty())
        throw server::Refusal({ "Claim what is in this letter first.", "请先领取附件" });
    player.Mails() = std::move(left);
    return { { "reason", 1 }, { "deleteMails", std::move(deleted) } };
}

const server::Answers mails {
    { "Mail.MyMails", "", [](Player& player, const json::object&) -> json::object { return { { "list", player.Mails() } }; } },
    { "Mail.ReadingMail", "id number",
        [](Player& player, const json::object& params) -> json::object {
            json::object& mail = Find(player, params);
            if (mail["status"] == Unread)
                mail["status"] = Read;
            return { { "Mail", mail } };
        } },
    { "Mail.GetPrize", "id number",
        [](Player& player, const json::object& params) -> json::object {
            const std::string awards = Claim(player, Find(player, params));
            return { { "reason", 1 }, { "awards", { { "ok", 1 } } }, { "addWards", awards } };
        } },
    { "Mail.OneKeyGetAll", "", ClaimAll },
    // room for 1000 ids, as many as a player has mails
    { "Mail.Delete", "id text 11000", Delete },
};

/// The mails that each player has on the first day.
const server::Share letters("chat-mail.letters", [](Player& player) {
    if (player.IsResident())
        return;
    player.Mail({ "Welcome to the harbour", "欢迎来到灯港" },
        { "The lamps are lit, and there is a bed for you above the sail loft. Here is something for your first few days.\n\nThe harbour "
          "office",
            "灯已点亮，船帆作坊楼上为你留了一张床。这些东西够你用上几天。\n\n港务处" },
        "gold:2000,spar:20");
    if (!player.HasHeadStart())
        return;
    player.Mail({ "Found on the beach", "海滩拾物" },
        { "This washed ashore with your name on it. We dried it as well as we could.", "这是写着你名字的漂流物，我们尽量晾干了。" },
        "gold:5000,i_1012:2");
    player.Mail({ "Choir practice", "合唱排练" },
        { "We sing on the long pier every evening. Bring a lantern, and your friends.\n\n{}",
            "我们每晚都在长堤上唱歌。带上灯笼和朋友一起来吧。\n\n{}" },
        {}, server::NameOf(player, 200'002));
});

}
