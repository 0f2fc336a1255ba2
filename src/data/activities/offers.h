#pragma once

#include <cstdint>
#include <string>

/// One of the day's free stamina gifts, in the form that its screen shows.
struct UserActionGet {
    int32_t id = 0, status = 0, actionNum = 0;
    std::string titleStr;
    int32_t repickSpar = 0; // price for collecting the gift after its time, in pearls
    std::string award;
};
struct UserActivityAction : UserActionGet { };

/// One of the deposits that the bank offers.
struct UserActivityBank {
    int32_t id = 0, status = 0;
    float earningsPercent = 0.1f;
    int32_t deposit = 0, award = 0;
};
