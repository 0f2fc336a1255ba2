#pragma once

#include <cstdint>

/// The activities of the hall. Each value is the id of the activity's row in base_activity.
enum class ActivityType : int32_t {
    Recharge = 1, // rewards for buying pearls
    Pay = 2, // rewards for spending pearls
    Bank = 3, // pearls that are deposited, and paid back with interest
    SignWeek = 4, // sign-ins of the player's first week
    SignDays = 5,
    RunDisc = 6,
    OneRMBGet = 7, // the raffle, in which players buy shares of prizes
    Action = 8, // free stamina at the times of meals
    Achieve = 9, // early achievements ("feats")
    Share = 10,
    BuyTimer = 11, // a shop that is open for a limited time
    VipBagDay = 12,
    MoneyBasin = 13, // the pearl basin: pearls that are thrown into it come back as more
    Picture = 18, // the puzzle, whose complete picture brings a hero
    RankList = 19,
};

/// The kinds of plans, which are events that the server runs for some days: `Base_plan::type`.
enum class PlanType : int32_t {
    P1_CostMoney = 1, // rewards for buying pearls
    P2_CostSpar = 2, // rewards for spending pearls
    P3_LoginIn = 3, // rewards for days with a login
    P4_GetPrize = 4, // the raffle, in which players buy shares of prizes
    P5_LimitShop = 5,
    P6_DaySign = 6, // the monthly sign-in
    P7_DayCost = 7, // rewards for the pearls bought on one day
    P8_LuckySpin = 8,
    P9_Logining = 9, // rewards for logins on consecutive days
    P10_Costing = 10, // rewards for the pearls spent on one day
    P11_Bank = 11, // the pearl basin: pearls that are thrown into it come back as more
    P12_Egg = 12, // eggs that are broken for prizes
    P13_SpinGame = 13, // the turn disc, a wheel on which players bet
    P14_AddUpCost = 14, // rewards for days on which the player buys pearls
    P15_AddUpCostDay = 15, // rewards for days on which the player spends pearls
    P16_SevenDay = 16,
    P17_LimitGift = 17,
    P18_SevenDaySmall = 18, // a seven-day event that lasts only three days
    P27_ExchangeActivity = 27,
};
