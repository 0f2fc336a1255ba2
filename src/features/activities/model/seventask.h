#pragma once

#include "platform/data.h"

#include <string>
#include <string_view>
#include <vector>

struct Base_seven;
struct User_seven;

/// The kinds of pages that need something special (`Base_seven::type`).
enum class SevenPage : int32_t { Recharge = 1, Offer = 29 };

/// How far a seven-day event is.
struct SevenTime {
    int32_t openDay = 0; // the last day that has begun
    bool isOver = false;
};

/// One task of a seven-day event, as its list shows it.
struct ActivityCrazyPanelData {
    enum class Button : uint8_t { None, Claim, Claimed, Recharge, Go, Expired };

    /// Returns the progress and the goal that the player sees. Tasks that are done or not have 0 or 1 of 1, and those that add up
    /// recharges count all pearls that the player ever bought.
    std::pair<int64_t, int64_t> Progress(int64_t spartotal) const;
    Button ButtonNow(const SevenTime& time) const;
    /// Returns whether it belongs to a day that is over, or to an event that is.
    bool IsExpired(const SevenTime& time) const;

    int32_t id = 0, index = 0; // the row, and the place of the task in it
    std::string title, awards, jumpKey; // jumpKey: the view in which the player makes progress
    int32_t status = 0; // 0: not reached, 1: can be claimed, 2: claimed
    int64_t sum = 0, sumMax = 0;
    int32_t days = 0, type = 0, sortId = 0;
    bool isAddUp = false; // recharges of all days add up
};

/// Returns the tasks of a page, those that can be claimed first. Without a record there is no progress.
std::vector<Ptr<ActivityCrazyPanelData>> ReadSevenTasks(const Base_seven& page, const Ptr<User_seven>& record, const SevenTime& time);

/// The discounted thing of a page of the kind SevenPage::Offer.
struct SevenOffer {
    explicit SevenOffer(std::string_view property);

    int32_t newPrice = 0, oldPrice = 0;
    std::string award, title;
    int32_t stock = 0; // for all players; below 1 there is no end of it
    int32_t limit = 0; // for each player
};
