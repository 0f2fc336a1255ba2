#include "servers/game.h"

#include "platform/values/convert.h"

namespace {

/// Redeems a gift code. Upper and lower case aren't distinguished. The news after the login contain the code.
json::object GiveCode(server::Player& player, const json::object& params)
{
    std::string code = values::Text(params.at("cdkey"));
    std::ranges::transform(code, code.begin(), [](char each) { return each >= 'a' && each <= 'z' ? char(each - 'a' + 'A') : each; });
    json::object& used = player.Notes("giftcodes");
    if (code != "WELCOMETIDES")
        throw server::Refusal({ "There is no such code.", "礼包码不存在" });
    if (used.contains(code))
        throw server::Refusal({ "This code was used already.", "该礼包码已使用" });
    used[code] = player.Now();
    player.Mail({ "Your gift code", "你的礼包码" },
        { "Thank you for playing with us. Here is what the code gives.", "感谢你的陪伴，这是礼包码的奖励。" }, "gold:5000,spar:100");
    return {};
}

const server::Answers answers {
    { "Options.getSetInfo", "",
        [](server::Player& player, const json::object&) -> json::object {
            // OptionsTelInfo::SetInfo describes the format of a contact.
            const std::string contacts = server::Say(
                { "Help: |Ask this world's host.|0|0#News: |on our website|", "帮助：|请咨询服主。|0|0#最新消息：|官方网站|" });
            return { { "settingInfo", fmt::format("{}{}|2", contacts, player.Website("news")) },
                { "personaldata", player.Record("user_options").at("personaldata") } };
        } },
    { "Options.setPersonal", "on_off flag",
        [](server::Player& player, const json::object& params) -> json::object {
            player.Record("user_options")["personaldata"] = params.at("on_off").as_bool() ? "1" : "0";
            return {};
        } },
    { "Options.Save", "town flag, fight flag, ui flag, stopAll flag",
        [](server::Player& player, const json::object& params) -> json::object {
            json::object switches;
            for (const char* name : { "town", "fight", "ui", "stopAll" })
                switches[name] = params.at(name).as_bool();
            player.Record("user_options")["setting"] = json::serialize(switches);
            return {};
        } },
    { "Options.clickUrl", "", [](server::Player&, const json::object&) -> json::object { return {}; } },
    { "Gift.getPrize", "cdkey text", GiveCode },
    { "Gift.feedBack", "", [](server::Player&, const json::object&) -> json::object { return {}; } },
};

/// Creates a new player's settings. With `personaldata` 1, other players may see the player's whole profile.
const server::Share options("options", [](server::Player& player) {
    player.Record("user_options") = { { "uid", player.Uid() }, { "setting", "" }, { "personaldata", "1" } };
});

}
