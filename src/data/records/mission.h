#pragma once

#include "data/base/record.h"

struct Base_achieve;
struct Base_buyback;
struct Base_mission;
struct Base_mission_daily;
struct Base_mission_drama;
struct Base_npc;

/// A main mission.
struct User_mission : Record<User_mission> {
    Ptr<Base_mission> BaseMission() const;
    /// Handed in to somebody in town.
    bool isTurnNpc() const;
    /// Whom the player has to see now, before or after what it asks for. Null for nobody.
    Ptr<Base_npc> Partner() const;
    /// What there is to do now.
    std::string Info() const;

    int32_t id = 0, uid = 0, mid = 0, progress = 0;
    int32_t status = 0; // not 0: finished
    bool isReceive = false;
};

struct User_mission_daily : Record<User_mission_daily> {
    void Update(const json::object& row);
    Ptr<Base_mission_daily> BaseMissionDaily() const;

    int32_t id = 0, uid = 0, mid = 0, progress = 0;
    int32_t status = 0; // not 0: the prize waits
};

/// The boxes for a lively day: "1" for those opened.
struct User_mission_box : Record<User_mission_box> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> status;
};

/// A branch mission.
struct User_mission_drama : Record<User_mission_drama> {
    Ptr<Base_mission_drama> BaseMissionDrama() const;

    int32_t id = 0, uid = 0, mid = 0, type = 0, progress = 0, status = 0;
    bool prizes = false;
    int32_t num = 0;
    bool isShow = false;
    int32_t ET = 0;
};

/// How somebody in town likes the player.
struct User_npc : Record<User_npc> {
    int32_t id = 0, uid = 0, nid = 0, exp = 0, isshow = 0;
};

struct User_achieve : Record<User_achieve> {
    Ptr<Base_achieve> baseData() const;

    int32_t id = 0, uid = 0, aid = 0, type = 0, progress = 0;
    int32_t status = 0; // 1: the prize waits
};

/// A missed prize that can be bought back.
struct User_buyback : Record<User_buyback> {
    bool overdue() const;
    /// How long ago it was missed, at least 1.
    int32_t Days() const;
    Ptr<Base_buyback> baseData() const;

    int32_t id = 0, uid = 0, bid = 0;
    bool isGet = false;
    int32_t stime = 0, etime = 0, num = 0, max = 0;
};

/// Counters for the conditions of artifacts.
struct User_mission_addup : Record<User_mission_addup> {
    int32_t id = 0, uid = 0, maid = 0, ride = 0, monster = 0, copy = 0;
};

struct User_daily_mission : Record<User_daily_mission> {
    int32_t id = 0, uid = 0, mid = 0, progress = 0, status = 0;
};
