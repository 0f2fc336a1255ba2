/*
 * Turns short texts from a tour into the data objects that common windows expect. Each function
 * takes one string, such as an award list, a level or a price, fills in fixed values for the rest
 * and returns the object as an Any. The constants at the end tie every function to the word by
 * which a tour names it.
 */
#include "core/above/tipdialogvo.h"
#include "data/base/rows.h"
#include "data/gems-items/gemrecords.h"
#include "data/texts/language.h"
#include "data/unlocks/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "testing/tourwords.h"
#include "ui/common/awards/getawardeff.h"
#include "ui/common/awards/tipawardsdrop.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/getway/tipgoto.h"
#include "ui/common/things/tipitembag.h"
#include "ui/common/things/tipproperty.h"
#include "ui/common/widgets/tipnumber.h"

// Data with which tours open common windows that features open in many places.

namespace {

Any Cost(const std::string& awards)
{
    return New<TipItemBagVO>(
        TipItemBagVO { .award = awards, .info = "Use it up?", .strBtnBack = "Back", .strBtnEnterTip = "It mostly succeeds." });
}

Any Drop(const std::string& awards)
{
    const auto drop = New<TipAwardsDropVO>();
    drop->awards = awards;
    return drop;
}

Any Count(const std::string& thing)
{
    const auto count = New<TipSelectNumVO>();
    // The window wants a thing with an amount, so "i_1001" becomes "i_1001:1". The choice then
    // starts at 1 and ends at 5.
    count->itemObj = thing + ":1";
    count->currNum = 1;
    count->maxNum = 5;
    return count;
}

Any News(const std::string& text)
{
    const auto news = New<TipGotoData>();
    news->info = text;
    news->closeTime = 8;
    return news;
}

Any Function(const std::string& level)
{
    const auto opened = New<TipOpenFuncVO>();
    // Takes the first row in table order whose level is at least the one given, so the exact level
    // need not exist. If there is none, the list stays empty.
    if (const auto row = Rows<Base_openFunc>().First([&](const auto& each) { return each.lv >= values::ParseInt(level); }))
        opened->list.push_back(row);
    return opened;
}

Any Gems(const std::string& ids)
{
    const auto question = New<TipStoneConfirmVo>();
    // Each id in the text becomes a gem of its own, all with the same second value.
    for (const std::string& id : values::Split(ids))
        question->gemData.push_back(New<User_gem>(values::ParseInt(id), 3));
    return question;
}

Any Price(const std::string& pearls)
{
    return New<TipDialogVo>(TipDialogVo { .content = M::Language::DebugGet(19088, { M::Language::DebugGet("dungeons/boss") }),
        .isAnswer = true,
        .type = TipDialogVoType::RICH,
        .enterContent = "Buy",
        .icon = "spar",
        .num = pearls,
        .isShowToggle = true,
        .toggleStr = M::Language::DebugGet(12009) });
}

// These are built at program start, so a new kind needs no more than another entry here.
const tour::Kind gems("gems", Gems), prices("price", Price), costs("cost", Cost), drops("drop", Drop), counts("count", Count),
    news("news", News), functions("function", Function),
    shows("show", [](const std::string& award) -> Any { return GetAwardEffVo::Of(award); });

}
