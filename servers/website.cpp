#include "servers/website.h"

#include "core/globaldata.h"
#include "servers/game.h"
#include "servers/speaking.h"
#include "servers/traditional.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>

namespace server {

namespace {

struct Text {
    const char *title, *body;
};

struct Article {
    std::string_view path;
    Text english, chinese;
};

constexpr std::array articles {
    Article { "/", { "Lanterntide", R"(<p>Walk the harbour, gather a crew and sail after the lanterns.</p>
<ul><li><a href="news">News</a></li><li><a href="community">Community</a></li><li><a href="agreement">Terms of service</a></li></ul>)" },
        { "Lanterntide", R"(<p>漫步灯港，集结伙伴，追随灯火启航。</p>
<ul><li><a href="news/zh">最新消息</a></li><li><a href="community/zh">玩家社区</a></li><li><a href="agreement/zh">服务条款</a></li></ul>)" } },
    Article { "/agreement", { "Terms of service", R"(<h2>Your account</h2>
<p>An account belongs to one person. Choose a password that you use nowhere else, and tell it to nobody; we never ask for it.</p>
<h2>Playing together</h2>
<p>Be kind. Insults, fraud and programs that play for you may end in a ban.</p>
<h2>Purchases</h2>
<p>Pearls and everything bought with them can only be used in the game. They can't be exchanged for money.</p>
<h2>Your data</h2>
<p>We keep your account name, what you do in the game, and the e-mail address and phone number that you give us to recover your password.
We pass none of it on. Ask this world's host if you want it deleted.</p>)" },
        { "服务条款", R"(<h2>账号</h2>
<p>每个账号仅供一人使用。请设置一个别处没有用过的密码，不要告诉任何人；我们绝不会向你索要密码。</p>
<h2>文明游戏</h2>
<p>请友善待人。辱骂、欺诈以及使用外挂或脚本可能导致封号。</p>
<h2>购买</h2>
<p>明珠和用明珠购买的物品只能在游戏中使用，不能兑换为现金。</p>
<h2>个人信息</h2>
<p>我们保存你的账号名、游戏记录，以及你为找回密码而提供的邮箱和手机号码，不会提供给他人。如需删除，请联系服主。</p>)" } },
    Article { "/news", { "News", R"(<h2>The Lantern Festival begins</h2>
<p>Tonight a thousand lanterns drift out to sea. Check in each day for a gift from the lamplighters.</p>
<h2>A gift for you</h2>
<p>Open the settings, choose "Gift code" and enter WELCOMETIDES.</p>)" },
        { "最新消息", R"(<h2>灯节开幕</h2>
<p>今夜，千盏明灯将漂向大海。每天签到，点灯人都会送你礼物。</p>
<h2>送你一份礼物</h2>
<p>打开设置，选择“礼包码”，输入WELCOMETIDES。</p>)" } },
    Article { "/community", { "Community", R"(<p>New captains ask, old ones answer:</p>
<ul><li>Roll out of the way of a blow, then strike back.</li><li>Flame beats wind, wind beats lantern light.</li>
<li>Join a guild: its members help each other every day.</li></ul>)" },
        { "玩家社区", R"(<p>新船长提问，老船长解答：</p>
<ul><li>翻滚躲开攻击，再伺机反击。</li><li>火克风，风克灯。</li><li>加入公会，成员每天互相帮助。</li></ul>)" } },
    Article { "/update",
        { "A different version",
            R"(<p>The host of this world and all visitors need the same version of the game. It doesn't update itself.</p>
<ul><li>Visitors ask the host for the version that runs there.</li>
<li>The host closes all windows of the game and starts it again: then the servers run the new version, too.</li></ul>)" },
        { "版本不同", R"(<p>服主与所有来访玩家需要相同版本的游戏。游戏不会自动更新。</p>
<ul><li>来访玩家请向服主索取正在运行的版本。</li><li>服主关闭所有游戏窗口后重新启动，服务器也会变为新版本。</li></ul>)" } },
};

std::string Html(const Text& text, std::string_view language)
{
    constexpr const char* style = "body{max-width:40em;margin:3em auto;padding:0 1em;font:18px/1.6 sans-serif;color:#234}h1,h2{color:#175}";
    return fmt::format(
        R"(<!doctype html><html lang="{}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{}</title><style>{}</style><h1>{}</h1>{}</html>)",
        language, text.title, style, text.title, text.body);
}

}

http::Answer Page(std::string_view path)
{
    constexpr std::string_view chineseEnding = "/zh", traditionalEnding = "/zh-TW";
    if (path.ends_with(traditionalEnding)) {
        path.remove_suffix(traditionalEnding.size());
        http::Answer page = Page(std::string(path).append(chineseEnding));
        static std::map<std::string, std::string, std::less<>> known; // converted pages, since anybody may request them again and again
        std::string& body = known[page.body];
        if (body.empty())
            body = boost::replace_all_copy(Traditional(page.body), "zh\"", "zh-TW\""); // the language of the page and of its links
        page.body = body;
        return page;
    }
    const bool isChinese = path.ends_with(chineseEnding);
    if (isChinese)
        path.remove_suffix(chineseEnding.size());
    const auto found = std::ranges::find(articles, path.empty() ? "/" : path, &Article::path);
    if (found == articles.end())
        return { 404, "" };
    return { 200, isChinese ? Html(found->chinese, "zh") : Html(found->english, "en"), "text/html; charset=utf-8" };
}

std::string PageEnding() { return Speaking::Present() == int32_t(GlobalData::LanguageType::zh_TW) ? "/zh-TW" : Say({ "", "/zh" }); }

}
