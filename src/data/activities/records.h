#pragma once

#include "data/base/record.h"

struct Base_activityShop;

/// The sum that the player has recharged (`aid` 1) or spent (`aid` 2), and the rewards that were already collected for it.
struct User_activity : Record<User_activity> {
    /// Returns whether the reward for this sum was collected.
    bool isGet(int32_t sumID) const;

    int32_t id = 0, uid = 0, aid = 0;
    std::string gets;
    int32_t sum = 0;
};

/// The free stamina in the activity hall, and whether it was collected in each time window.
struct User_activityAction : Record<User_activityAction> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> status;
    int32_t lastTime = 0;
};

/// The player's deposits in the bank activity: one for a night (`once…`), and one that pays an award on each day.
struct User_activityBank : Record<User_activityBank> {
    int32_t id = 0, uid = 0, onceDeposit = 0, onceAward = 0, deposit = 0, income = 0;
    std::vector<std::string> awards, status; // one entry for each day
    int32_t firstTime = 0;
    bool isReturn = false;
};

struct User_activityShop : Record<User_activityShop> {
    /// Finds the table row for `aid`. Must be called again after `aid` has changed.
    void SetBaseData();

    int32_t id = 0, uid = 0, aid = 0, cur = 0; // `cur` counts how often the player has bought it
    Ptr<Base_activityShop> baseData;
};

/// One prize of which players buy shares.
struct User_activitySnatch : Record<User_activitySnatch> {
    int32_t snid = 0, period = 0, num = 0;
    std::string buyUids;
};

struct User_activitySnatchLog : Record<User_activitySnatchLog> {
    int32_t id = 0, uid = 0;
    std::string name;
    int32_t period = 0, snid = 0, num = 0;
    std::string content;
    bool isOpen = false, isGet = false;
};

struct User_activityTreasure : Record<User_activityTreasure> {
    int32_t id = 0, uid = 0, num = 0, ET = 0;
    int32_t ETNow = 0; // seconds left; the port updates them every second
};

struct User_activityTreasureLog : Record<User_activityTreasureLog> {
    int32_t id = 0, uid = 0;
    std::string name;
    int32_t time = 0;
    std::string content;
};

/// The free stamina of the day, and whether it was collected in each time window.
struct User_actionGet : Record<User_actionGet> {
    /// Reads both values from the player's own record, where they are fields with these names.
    void Load(std::string_view actGet, int32_t actGetTime);

    int32_t id = 0, uid = 0;
    std::vector<std::string> status;
    int32_t lastTime = 0;
};

struct User_puzzle : Record<User_puzzle> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> status; // one entry for each piece: "0" missing, "1" can be collected, else already collected
    int32_t isGet = 0;
    std::vector<std::string> cur;
};

struct User_wish : Record<User_wish> {
    int32_t id = 0, uid = 0, wid = 0, wishET = 0;
};

enum class ActivityRankListType : int32_t { Fight, GuildBoss, Flower };

/// The player's rewards in the ranking activity of new servers.
struct User_newRank : Record<User_newRank> {
    /// Returns 0 if the prize of that ranking can still be collected.
    int32_t GetStatus(int32_t index) const;
    int32_t GetStatus(ActivityRankListType type) const { return GetStatus(static_cast<int32_t>(type)); }

    int32_t id = 0, uid = 0;
    std::string type, status;
    int32_t datetime = 0;
};

/// Whether the player has chosen "Skip the news next time" in the window of activity notices (`isAuto` is 1 then).
struct User_noticeAct : Record<User_noticeAct> {
    int32_t uid = 0, isAuto = 0, datetime = 0;
};
