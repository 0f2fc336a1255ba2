#include "servers/speaking.h"

#include "core/globaldata.h"
#include "core/theworld.h"
#include "platform/text/terms.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/traditional.h"

namespace server {

Speaking::Speaking(const json::object& params)
    : Speaking(NamedIn(params))
{
}

int32_t Speaking::NamedIn(const json::object& params)
try {
    return values::IntIn(params, "lang", -1);
} catch (const std::exception&) { // a wrong value must not keep a request from being answered
    return -1;
}

Speaking::Speaking(int32_t language)
{
    using Language = GlobalData::LanguageType;
    if (!HasWorld() || language < int32_t(Language::zh_CN) || language > int32_t(Language::vi))
        return;
    terms_ = &TheWorld().Get<text::Terms>();
    before_ = std::exchange(terms_->language, GlobalData::CodeOf(Language(language)));
}

Speaking::Speaking(const Player& player)
    : Speaking(player.Language())
{
}

Speaking::~Speaking()
{
    if (terms_)
        terms_->language = before_;
}

int32_t Speaking::Present()
{
    using Language = GlobalData::LanguageType;
    for (auto each = int32_t(Language::zh_CN); HasWorld() && each <= int32_t(Language::vi); ++each)
        if (GlobalData::CodeOf(Language(each)) == TheWorld().Get<text::Terms>().language)
            return each;
    return -1;
}

std::string Say(const Words& words)
{
    const std::string_view language = HasWorld() ? std::string_view(TheWorld().Get<text::Terms>().language) : "";
    return language == "zh-TW" ? Traditional(words.zh) : language.starts_with("zh") ? words.zh : words.en;
}

Refusal::Refusal(const Words& text, const char* key)
    : runtime_error(Say(text))
    , key(key)
{
}

}
