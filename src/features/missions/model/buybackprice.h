#pragma once

#include <cstdint>

struct Base_buyback;

/// Returns the price of a missed award that can still be bought `num` of `max` times. For some awards, the price rises with each purchase.
int32_t BuyBackPrice(const Base_buyback& row, int32_t num, int32_t max);
