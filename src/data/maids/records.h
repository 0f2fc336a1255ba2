#pragma once

#include "data/base/record.h"

struct Base_maid;
struct User_pet;

/// A maid of the player.
struct User_maid : Record<User_maid> {
    Ptr<Base_maid> baseData() const;

    int32_t id = 0, uid = 0, mid = 0, lv = 0, exp = 0, goldlv = 0, giftlv = 0, boxlv = 0;
    bool train = false;
    int32_t ET = 0; // when her journey ends, in server seconds; 0 if she is at home
    int32_t status = 0, fightST = 0, ouid = 0;
    std::string opponent;
};

/// One stage of a maid's journey, with its rewards.
struct User_maidTravel : Record<User_maidTravel> {
    int32_t id = 0, uid = 0, num = 0;
    std::string allaward, award, name, snatch;
    bool status = false;
};

struct User_maidSnatchLog : Record<User_maidSnatchLog> {
    int32_t id = 0, uid = 0;
    std::string name;
    int32_t ouid = 0, num = 0;
    std::string award;
    int32_t time = 0;
};

/// A piece of land on a farm.
struct User_farm : Record<User_farm> {
    int32_t id = 0, uid = 0, farmid = 0, seedid = 0, matureET = 0; // `seedid` 0 means that nothing grows on the land
    std::string waterids;
};

/// Another player's maid on a journey, who can be robbed.
struct User_maidOut : Record<User_maidOut> {
    /// Loads the heroes that protect her, from one object or an array. Heroes that can't be read or that the table doesn't show are
    /// left out.
    void LoadPet(const json::value& rows);
    const std::vector<Ptr<User_pet>>& getPets() const { return queue; }

    std::string name;
    int32_t lv = 0, fight = 0;
    std::vector<Ptr<User_pet>> queue;
};

struct User_maidSnatch : Record<User_maidSnatch> {
    int32_t id = 0, uid = 0, ouid = 0;
    std::string name;
    int32_t num = 0;
    std::string award;
    int32_t fightST = 0;
};

struct User_train {
    int32_t id = 0, pid = 0, intimacyLv = 0, isTraining = 0, startTime = 0, trainET = 0;
};

struct User_trade {
    std::string uid;
    int32_t cd = 0, time = 0, num = 0;
    std::string players;
};
