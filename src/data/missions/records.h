#pragma once

#include "data/base/record.h"

struct Base_achieve;
struct Base_buyback;
struct Base_mission;
struct Base_mission_daily;
struct Base_mission_drama;
struct Base_npc;

/// The player's progress in a main mission.
struct User_mission : Record<User_mission> {
    Ptr<Base_mission> BaseMission() const;
    /// Returns whether the player must report the finished mission to a character in the town.
    bool isTurnNpc() const;
    /// Returns the character with whom the player has to talk now, to receive the mission or to report it; null if there is none.
    Ptr<Base_npc> Partner() const;
    /// Returns a text that says what the player has to do now.
    std::string Info() const;
    /// Returns whether the player has done the task but not collected the award yet.
    bool IsDone() const { return status == 1; }

    int32_t id = 0, uid = 0, mid = 0, progress = 0;
    int32_t status = 0; // 0 until the task is done, 1 until the award is collected, then 2
    bool isReceive = false; // whether the player has accepted it
};

/// The player's progress in a daily mission.
struct User_mission_daily : Record<User_mission_daily> {
    void Update(const json::object& row);
    Ptr<Base_mission_daily> BaseMissionDaily() const;
    /// Returns whether the player has done the task but not collected the award yet.
    bool IsDone() const { return status == 1; }

    int32_t id = 0, uid = 0, mid = 0, progress = 0;
    int32_t status = 0; // 0 until the prize can be collected
};

/// The boxes for daily missions; "1" marks those that were opened.
struct User_mission_box : Record<User_mission_box> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> status;
};

/// The player's progress in a branch mission.
struct User_mission_drama : Record<User_mission_drama> {
    Ptr<Base_mission_drama> BaseMissionDrama() const;
    /// Returns whether the player has done the task but not collected the award yet.
    bool IsDone() const { return status == 2; }

    int32_t id = 0, uid = 0, mid = 0, type = 0, progress = 0;
    int32_t status = 0; // 0 until the mission is accepted, 1 until the task is done, then 2
    bool prizes = false;
    int32_t num = 0;
    bool isShow = false;
    int32_t ET = 0;
};

/// How much a character in the town likes the player.
struct User_npc : Record<User_npc> {
    int32_t id = 0, uid = 0, nid = 0, exp = 0, isshow = 0;
};

/// The player's progress in an achievement.
struct User_achieve : Record<User_achieve> {
    Ptr<Base_achieve> baseData() const;
    /// Returns whether the player has reached the goal but not collected the award yet.
    bool IsDone() const { return status == 1; }

    int32_t id = 0, uid = 0, aid = 0, type = 0, progress = 0;
    int32_t status = 0; // 1 if the prize can be collected
};

/// A prize that the player missed and can buy back.
struct User_buyback : Record<User_buyback> {
    /// Returns whether it is too late to buy the prize back.
    bool overdue() const;
    /// Returns how many days ago it was missed, at least 1.
    int32_t Days() const;
    Ptr<Base_buyback> baseData() const;

    int32_t id = 0, uid = 0, bid = 0;
    bool isGet = false;
    int32_t stime = 0, etime = 0, num = 0, max = 0;
};

/// Counters for the conditions that unlock artifact slots.
struct User_mission_addup : Record<User_mission_addup> {
    int32_t id = 0, uid = 0, maid = 0, ride = 0, monster = 0, copy = 0;
};

struct User_daily_mission : Record<User_daily_mission> {
    int32_t id = 0, uid = 0, mid = 0, progress = 0, status = 0;
};
