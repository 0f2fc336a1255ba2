/*
 * Ties the columns of the shop tables to the fields of their row types, and works out the terms of
 * an offer that is paid with draw points. A RECORD names a reader such as Int or ParsedInt for
 * each group of fields; a TABLE names the database table and its columns. The one calculation is
 * numOrScore, which takes the purchase number from the box port and looks up the terms in `info`.
 */
#include "data/shop/rows.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/table.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "platform/values/lists.h"

RECORD(Base_shop)
{
    REQUIRED(Int, id);
    KEYS(Int, type);
    REQUIRED(Text, award);
    KEYS(Int, price);
    REQUIRED(Text, payType);
    REQUIRED(Int, hot, isShow);
    KEYS(ParsedInt, buylv);
}

RECORD(Base_point_shop)
{
    REQUIRED(Int, id);
    REQUIRED(Text, award);
    REQUIRED(Int, payType, price, hot, isShow);
}

TABLE("base_box_pokedex", Base_box_pokedex, id, award, name, ratio, pitNum, lastNum, rebate)

TABLE("base_box_score_shop", Base_box_score_shop, id, name, award, quality, info)

std::array<int32_t, 2> Base_box_score_shop::numOrScore() const
{
    // Without a record of purchases the terms are those of purchase 1.
    const auto& bought = DataPort::box->boxPointsTW;
    return numOrScore(bought ? bought->num(*this) : 1);
}

// `info` is a text such as "1,5,10|10,12,15|100,90,80": the purchases at which the terms change, and for each the amount and the points.
std::array<int32_t, 2> Base_box_score_shop::numOrScore(int32_t purchase) const
{
    const std::vector<std::string> lists = values::Split(info, '|');
    const std::vector<int32_t> from = values::Numbers(lists.at(0));
    // The last threshold that isn't above the purchase counts, so the thresholds must ascend. With
    // "1,5,10", purchase 5 passes two of them and gets step 1: 12 pieces for 90 points.
    const size_t passed = std::ranges::upper_bound(from, purchase) - from.begin();
    // A purchase below the first threshold gets the first terms; 0 - 1 would wrap around in the
    // unsigned type.
    const size_t step = passed ? passed - 1 : 0;
    return { values::Numbers(lists.at(1)).at(step), values::Numbers(lists.at(2)).at(step) };
}

TABLE("base_box_treasure", Base_box_treasure, type, name, cost, cost_item, quality, preview_ratio, preview_hero)

RECORD(Base_charge)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, picid);
    KEYS(ParsedInt, zoneid, channelid);
    KEYS(TextForm, fpid);
    KEYS(ParsedInt, type);
    KEYS(TextForm, name);
    KEYS(ParsedFloat, price);
    KEYS(ParsedInt, spar);
    KEYS(TextForm, award);
    KEYS(ParsedInt, prize);
    KEYS(TextForm, firtPrize, info);
    KEYS(ParsedInt, isShow, vip, status);
    KEYS(ParsedBool, showPos);
    KEYS(TextForm, currency, symbol, property);
    KEYS(ParsedInt, sort);
}

TABLE("base_charge_ads", Base_charge_ads, id, name, pic, jump, time)

TABLE("base_charge_card_award", Base_charge_card_award, id, type, months, awards)
