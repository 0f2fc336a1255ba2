#include "data/texts/language.h"

#include "core/globaldata.h"
#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "data/base/dbhandle.h"
#include "platform/text/terms.h"
#include "platform/ui/richtext.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

namespace M {

namespace {

/// A row of base_language with its texts in English, simplified and traditional Chinese. These texts have priority over those of
/// text::Terms.
struct Row {
    const std::string& Text() const
    {
        const std::string& spoken = TheWorld().Get<text::Terms>().language;
        return spoken == "zh-TW" && !traditional.empty() ? traditional : spoken.starts_with("zh") && !ch.empty() ? ch : language;
    }

    std::string language, ch, traditional;
};
std::map<std::string, Row, std::less<>> dic;

const std::string& Translation(std::string_view key) { return TheWorld().Get<text::Terms>().Find(key); }

const bool registered = OnFreshStart([] {
    dic.clear();
    Caption::table = [](std::string_view id) { return Language::WithBreaks(Translation(id)); };
});
/// Applies the language that the player chose last time, before the first texts are shown.
const bool isChosen = BeforeFirstScene([] { GlobalData::I()->currentLanguage(); });

}

std::string Language::WithBreaks(std::string text) { return values::WithBreaks(std::move(text)); }

std::string Language::GetSprite(std::string_view key) { return Translation(key); }

void Language::Init()
{
    dic.clear();
    for (const auto& row : DBH().SelectDB<Base_language>("base_language"))
        dic[std::to_string(row->id)] = { row->language, row->ch, "" };
    const sql::Answer all = DBH().SelectDB("base_language");
    const auto id = std::ranges::find(all.columns, "id") - all.columns.begin();
    const auto traditional = std::ranges::find(all.columns, "ch_lang_hant") - all.columns.begin();
    if (size_t(traditional) < all.columns.size()) // older databases have no such column
        for (const json::array& row : all.rows)
            dic[values::TextForm(row.at(id))].traditional = row.at(traditional).as_string();
}

void Language::Destroy() { dic.clear(); }

std::string Language::DebugGet(int32_t key) { return WithBreaks(Translation(std::to_string(key))); }
std::string Language::DebugGet(int32_t key, Arguments args) { return DebugGet(std::to_string(key), args); }

std::string Language::DebugGet(std::string_view key, Arguments args)
{
    try {
        return values::Format(WithBreaks(Translation(key)), args);
    } catch (const std::exception& error) {
        spdlog::error("<color=red>Error LanguageID:{}</color> ({})", key, error.what());
        return {};
    }
}

std::string Language::DebugGet(std::string_view info)
{
    const std::string text = DebugGet(info, { "" });
    return text.empty() ? std::string(info) : text;
}

std::string Language::Get(std::string_view key, const std::vector<std::string>& replaceStrings, char split)
{
    const auto row = dic.find(key);
    const std::string text = WithBreaks(row != dic.end() && !row->second.Text().empty() ? row->second.Text() : Translation(key));
    if (replaceStrings.empty())
        return text;
    const std::vector<std::string> pieces = values::SplitAll(text, split);
    std::string joined = pieces.at(0);
    for (size_t i = 1; i < pieces.size(); ++i)
        joined += (i <= replaceStrings.size() ? replaceStrings[i - 1] : std::string()) + pieces[i];
    return joined;
}

}
