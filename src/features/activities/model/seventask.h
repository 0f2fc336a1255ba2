#pragma once

#include "platform/data.h"

#include <string>
#include <string_view>
#include <vector>

struct Base_seven;
struct User_seven;

/// The kinds of pages (`Base_seven::type`) that are handled differently from the others.
enum class SevenPage : int32_t { Recharge = 1, Offer = 29 };

/// How many days of a seven-day event have begun, and whether it has ended.
struct SevenTime {
    int32_t openDay = 0; // the last day that has begun
    bool isOver = false;
};

/// One task of a seven-day event, as its list shows it.
struct ActivityCrazyPanelData {
    enum class Button : uint8_t { None, Claim, Claimed, Recharge, Go, Expired };

    /// Returns the progress and the goal that the player sees. Tasks without a count show 0 or 1 of 1. Tasks that add up recharges show all
    /// pearls that the player ever bought, which the caller passes as `spartotal`.
    std::pair<int64_t, int64_t> Progress(int64_t spartotal) const;
    Button ButtonNow(const SevenTime& time) const;
    /// Returns whether the task can no longer be done, because its day or the whole event is over.
    bool IsExpired(const SevenTime& time) const;

    int32_t id = 0, index = 0; // id: the row in base_seven; index: the place of the task in that row
    std::string title, awards, jumpKey; // jumpKey: the view in which the player makes progress
    int32_t jumpPage = 0; // the page of that view, or 0 for the first one
    int32_t status = 0; // 0: not reached, 1: can be claimed, 2: claimed
    int64_t sum = 0, sumMax = 0;
    int32_t days = 0, type = 0, sortId = 0;
    bool isAddUp = false; // whether the recharges of all days count together
};

/// Returns the tasks of a page, those with a prize to claim first. If `record` is null, all progress is 0.
std::vector<Ptr<ActivityCrazyPanelData>> ReadSevenTasks(const Base_seven& page, const Ptr<User_seven>& record, const SevenTime& time);

/// The reduced article on a page of the kind SevenPage::Offer.
struct SevenOffer {
    explicit SevenOffer(std::string_view property);

    int32_t newPrice = 0, oldPrice = 0;
    std::string award, title;
    int32_t stock = 0; // for all players together; below 1 it is unlimited
    int32_t limit = 0; // the number that each player may buy
};
