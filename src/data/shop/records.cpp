#include "data/shop/records.h"

#include "data/base/keys.h"
#include "data/player/secondsleft.h"
#include "data/shop/rows.h"

RECORD(User_box)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(SecondsLeft, oneET);
    KEYS(ParsedBool, isGetFirstPrize);
    KEYS(Int, num);
    KEYS(SecondsLeft, equipOneET);
    KEYS(Int, equipNum);
    KEYS(SecondsLeft, pokedexET);
}

RECORD(User_box_pump)
{
    KEYS(ParsedInt, id, uid);
    KEYS(SecondsLeft, oneET);
    KEYS(ParsedBool, isGetFirstPrize);
    KEYS(ParsedInt, num, redNum, limitnum, limitRedNum);
}

RECORD(User_box_show)
{
    KEYS(Int, id);
    KEYS(ParsedInt, type);
    KEYS(TextForm, time, pid);
}

RECORD(User_box_points)
{
    KEYS(ParsedInt, id, uid);
    KEYS(TextForm, opid, rpid);
}

RECORD(User_box_points_shop)
{
    KEYS(ParsedInt, id, uid);
    KEYS(TextForm, otime, rtime, opid, rpid);
}

RECORD(User_box_free) { REQUIRED(ParsedInt, id, uid, st, num); }

RECORD(User_charge_card)
{
    REQUIRED(Int, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(Bool, isBuy);
    REQUIRED(ParsedLong, buyTime);
    REQUIRED(Bool, isGet);
    REQUIRED(Int, daysNum);
    REQUIRED(Bool, isBuyExtreme, isGetExtreme);
    REQUIRED(ParsedLong, buyExtremeTime, todayLogin);
    KEYS(ParsedInt, mcard_num);
}

RECORD(User_charge_gift)
{
    KEYS(Int, uid);
    KEYS(TextForm, title, name);
    KEYS(Int, statue, sort);
    KEYS(ParsedFloat, price, priceOrg);
    KEYS(Int, timeEnd);
    KEYS(TextForm, awards);
    KEYS(Int, gid);
    KEYS(TextForm, pic);
    KEYS(Int, spar, ggid);
    KEYS(TextForm, symbol);
    KEYS(Int, type);
    KEYS(TextForm, giftProperty, property, fpid, cost);
    KEYS(ParsedInt, payType);
}

RECORD(User_shop)
{
    REQUIRED(Int, id);
    REQUIRED(Text, uid);
    REQUIRED(Int, serverTime);
}

int32_t User_box_points::num(const Base_box_score_shop& row) const
{
    const std::string wanted = std::to_string(row.id);
    for (const std::string* list : { &rpid, &opid }) {
        for (const std::string& entry : values::Split(*list)) {
            const std::string_view count = values::Entry(entry, 1, ':');
            if (values::Entry(entry, 0, ':') == wanted)
                return count.empty() ? 1 : values::ParseInt(count) + 1;
        }
    }
    return 1;
}

void User_charge_card::Update(const json::object& row)
{
    mcard_num = 0; // default for rows without this field
    Fill(row);
}

void User_charge_gift::Update(const json::object& row)
{
    UpdateData();
    Fill(row);
}

const json::value& User_charge_gift::GiftProperty()
{
    boost::system::error_code error;
    if (!giftProperty_)
        giftProperty_ = json::parse(giftProperty, error);
    return *giftProperty_;
}

RECORD(User_vip)
{
    REQUIRED(Long, id);
    REQUIRED(ParsedInt, uid);
    REQUIRED(List, isGet);
    KEYS(List, buy_gift);
    REQUIRED(Bool, dailyGet);
}
