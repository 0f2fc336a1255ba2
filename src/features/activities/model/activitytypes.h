#pragma once

#include <cstdint>

/// The activities of the hall. Each value is the id of the activity's row in base_activity.
enum class ActivityType : int32_t {
    Recharge = 1,
    Pay = 2,
    Bank = 3,
    SignWeek = 4,
    SignDays = 5,
    RunDisc = 6,
    OneRMBGet = 7,
    Action = 8,
    Achieve = 9,
    Share = 10,
    BuyTimer = 11,
    VipBagDay = 12,
    MoneyBasin = 13,
    Picture = 18,
    RankList = 19,
};

/// The kinds of plans, which are events that the server runs for some days: `Base_plan::type`.
enum class PlanType : int32_t {
    P1_CostMoney = 1,
    P2_CostSpar = 2,
    P3_LoginIn = 3,
    P4_GetPrize = 4,
    P5_LimitShop = 5,
    P6_DaySign = 6,
    P7_DayCost = 7,
    P8_LuckySpin = 8,
    P9_Logining = 9,
    P10_Costing = 10,
    P11_Bank = 11,
    P12_Egg = 12,
    P13_SpinGame = 13,
    P14_AddUpCost = 14,
    P15_AddUpCostDay = 15,
    P16_SevenDay = 16,
    P17_LimitGift = 17,
    P18_SevenDaySmall = 18,
    P27_ExchangeActivity = 27,
};
