/*
 * Declares the columns of the maid tables and turns the attribute text of a level into a Property
 * and into text for players. getProInfo builds on GetProperty, and both use isRole to choose
 * between main role and heroes.
 */
#include "data/maids/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"
#include "data/texts/language.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using namespace tables;

TABLE("base_maid", Base_maid, id, name, preid, nextid, max, openGift, giftNum, spar, highSpar, conSpar, exp, talk1, pic1, talk2, pic2,
    resName)

TABLE("base_maid_exp", Base_maidExp, id, mid, lv, exp, proRole, proPet, talentlv, info)

const Ptr<Property>& Base_maidExp::GetProperty() const
{
    return property_([this] {
        const std::string& text = isRole() ? proRole : proPet;
        return text.empty() ? nullptr : New<Property>(Property::Read(text));
    });
}

std::string Base_maidExp::getProInfo() const
{
    const Ptr<Property>& given = GetProperty();
    if (!given)
        return {};
    std::string text;
    int32_t label = isRole() ? 31066 : 31072; // the name of the first attribute; those of the others follow it
    for (const float value : { given->pAtk, given->hp, given->pDef, given->mAtk, given->crit }) {
        if (value > 0)
            text += fmt::format("{}{}  ", M::Language::Get(label), values::Shown(value));
        // Moves on for skipped values too, so that each value keeps its own name: for the main
        // role, `hp` is 31067 even if `pAtk` is 0. The order of the values above must therefore
        // match that of the texts.
        ++label;
    }
    return text;
}

TABLE("base_maid_other", Base_maidOther, id, speedup, openHigh, openCon)

TABLE("base_maidtalent", Base_maidTalent, id, lv, gold, gift, box, award)
