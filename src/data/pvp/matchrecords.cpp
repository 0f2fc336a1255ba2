#include "data/pvp/matchrecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/pvp/rows.h"

RECORD(User_pk_match)
{
    REQUIRED(ParsedInt, id, uid);
    REQUIRED(TextForm, win, totalnum, exp);
}

namespace {

/// Returns the number from the pair "career:number" for this career, or 0.
int32_t NumberOf(const std::vector<std::string>& pairs, int32_t career)
{
    const std::string wanted = std::to_string(career);
    for (const std::string& pair : pairs) {
        if (values::Entry(pair, 0, ':') == wanted) {
            const std::string_view number = values::Entry(pair, 1, ':');
            return number.empty() ? 0 : values::ParseInt(number);
        }
    }
    return 0;
}

}

void User_pk_match::Update(const json::object& row)
{
    Fill(row);
    arrWin = values::Split(win);
    arrTotalNum = values::Split(totalnum);
    arrExp = values::Split(exp);
}

int32_t User_pk_match::GetWin(int32_t career) const { return NumberOf(arrWin, career); }
int32_t User_pk_match::GetTotalNum(int32_t career) const { return NumberOf(arrTotalNum, career); }
int32_t User_pk_match::GetExp(int32_t career) const { return NumberOf(arrExp, career); }

std::vector<Ptr<Base_pk_match_exp>> User_pk_match::listBase()
{
    std::vector<Ptr<Base_pk_match_exp>> levels = Rows<Base_pk_match_exp>().All();
    std::ranges::stable_sort(levels, {}, [](const auto& level) { return level->lv; });
    return levels;
}

Ptr<Base_pk_match_exp> User_pk_match::CurrBaseByCareer(int32_t career) const
{
    const int32_t reached = GetExp(career);
    Ptr<Base_pk_match_exp> current;
    for (const auto& level : listBase()) {
        if (!current || level->exp <= reached)
            current = level;
    }
    return current;
}

ExpInfo User_pk_match::GetExpInfo(int32_t cur)
{
    const auto levels = listBase();
    auto next = std::ranges::find_if(levels, [&](const auto& level) { return level->exp > cur; });
    if (next == levels.end())
        next = std::ranges::find_if(levels, [&](const auto& level) { return level->exp >= cur; });
    if (next == levels.end())
        return {};
    const int32_t lv = (*next)->lv - 1;
    const auto reached = std::ranges::find_if(levels, [&](const auto& level) { return level->lv == lv; });
    return { lv, (*next)->exp, cur - (reached == levels.end() ? 0 : (*reached)->exp) };
}
