#include "ui/common/dialogs/tipexplain.h"

#include "data/activities/planrows.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/equipment/furnaceport.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "platform/ui/list.h"
#include "platform/values/numbers.h"
#include "ui/common/widgets/dialog.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TipExplain, window, txtContent, scroll, OnClickClose)
DESCRIBE(Rule, title, content, close)

namespace {

constexpr int32_t pointExchange = 12; // the id of the explanation that contains placeholders
constexpr float tallest = 430;
constexpr int32_t white = 19032; // the number of the text for the first quality; the others follow

void Replace(std::string& text, const std::string& token, int32_t number)
{
    const std::string written = std::to_string(number);
    for (size_t at = text.find(token); at != text.npos; at = text.find(token, at + written.size()))
        text.replace(at, token.size(), written);
}

}

void TipExplain::UpdateUI()
{
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid=?", "", { Data() });
    if (!row)
        return;
    if (!row->name.empty())
        window->title = row->name;
    txtContent->text = FormatData(M::Language::WithBreaks(row->content), row->eid);
    scroll->h = std::min(txtContent->Wanted().y, tallest);
}

void TipExplain::OnClickClose() { MainController::CloseUI(object->name); }

std::string TipExplain::FormatData(std::string text, int32_t eid)
{
    if (eid != pointExchange)
        return text;
    for (const auto& row : Rows<Base_point_exchange>().All()) {
        Replace(text, fmt::format("#num{}$", row->id), row->num);
        Replace(text, fmt::format("#exchange{}$", row->id), row->exchange);
    }
    return text;
}

void Rule::OnStart()
{
    if (!click)
        click.Add(*this, &Rule::close);
}

void Rule::setContent(const std::string& info)
{
    Shown(true);
    content->text = info;
}

void Rule::setContent(DisplayType type)
{
    const bool isComposing = type == DisplayType::SoulStone || type == DisplayType::Bible;
    title->text = M::Language::DebugGet(isComposing ? 11016 : 11017); // "How combining works", "Rules"
    setContent(isComposing ? createInfo(type) : M::Language::DebugGet(11018)); // "Equipment that nobody wears can be taken apart into…"
}

std::string Rule::createInfo(DisplayType type)
{
    const int32_t kind = int32_t(type) - int32_t(DisplayType::SoulStone); // 0 for hero cards, 1 for tomes
    if (kind != 0 && kind != 1)
        return "";
    // "hero cards", "tomes"
    const std::string word = M::Language::DebugGet(11019 + kind);
    std::string info = M::Language::DebugGet(11021) + "\n"; // "You get the quality that you put in, or the next. The…"
    for (const auto& row : CompositeBLL::getBaseByType(kind)) {
        std::vector<std::string> qualities = row->generate_q_List();
        for (std::string& quality : qualities)
            quality = M::Language::DebugGet(white - 1 + values::ParseInt(quality));
        const std::string outcome = fmt::format("{} {}", fmt::join(qualities, "/"), word);
        info += M::Language::DebugGet(11022, { "", fmt::format("{}%", row->rate), outcome }) + "\n"; // "{0}{1}: {2}"
    }
    // "Which hero comes out is up to chance.", "Tomes keep their class."
    return info + M::Language::DebugGet(11023 + kind);
}
