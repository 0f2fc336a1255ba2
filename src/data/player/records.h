#pragma once

#include "platform/signal.h"
#include "data/base/record.h"

/// The player's main record: identity, level, currencies, counters for many features, and the line-ups. There is only one,
/// `DataPort::user->data`. Server replies contain only the fields that have changed.
struct User : Record<User> {
    /// Updates the player's record, and reports which of the watched values have changed.
    void Update(const json::object& row);

    /// Returns the states in `reds` as numbers: 1 for each RedType whose red dot is lit, otherwise 0.
    std::vector<int32_t> ListReds() const;
    /// Returns the number of days since the account was created; the day of its creation is 1.
    int32_t CreateDay() const;

    int32_t uid = 0;
    std::string name;
    int32_t lv = 0, exp = 0, expMax = 0;
    int32_t roleId = 0, town_roleID = 0; // the player's main role, and the hero that walks in the town for the player
    std::string pet, ride, dress, equip; // how the main role looks in the town; its hero record sets them
    std::string avatar;
    int32_t action = 0; // stamina
    int64_t actionTime = 0, coinLeaveTime = 0, timeLogin = 0, createtime = 0;

    int64_t spar = 0, gold = 0, badge = 0; // spar is the premium currency
    int32_t consCoin = 0, consDis = 0, cristal = 0, gift = 0, lively = 0;
    bool isRelicsMsg = false;
    int32_t reiki = 0;
    int32_t teachID = 0; // step of the forced tutorial
    int32_t fight = 0; // fight power that was last reported to the server
    int32_t fightlv = 0, goldenNum = 0, vip = 0, spartotal = 0, totalCharge = 0, numAddAction = 0;
    std::vector<std::string> shareNum;
    int64_t actionDay = 0;
    int32_t honor = 0;

    // Line-ups for different modes of play; all modes without their own use adventureFormation.
    std::string adventureFormation, nanManFormation, teamWarFormation, challengeFormation, rankingFormation;
    std::string rewardFormation, tiantiFormation, towerFormation;
    int32_t killDragonNum = 0, waveNum = 0, shareCity = 0;
    std::vector<std::string> formation;

    int32_t town = 0, tid = 0; // `tid` is the worn title
    bool getFirst = false;
    int32_t oldLv = 0, weakID = 0; // `weakID` is the feature that the optional guide introduces
    bool firstCall = false;
    int32_t skillCount = 0, buySkillTime = 0, skillCountET = 0;
    int32_t maidNum = 0, touchNum = 0, headoffNum = 0, highNum = 0, conNum = 0, buyHeadoff = 0, food = 0;
    std::string skillNum2;
    int32_t skillNum = 0, flower = 0, social = 0, flowerRank = 0;
    std::string reds; // a state for each RedType, such as "0,1,0": whether its red dot is lit
    std::vector<std::string> mid; // the main missions, each as "state|mission"
    int32_t strength = 0, love = 0;
    std::string plv; // levels of personal research
    int32_t gid = 0, hitBoss = 0;
    int32_t soul = 0, soulTime = 0, overSoul = 0, saveSoul = 0;
    std::string actGet; // one number for each meal of the day, which gives free stamina; 0 if it can be eaten now
    int32_t actGetTime = 0, lostTips = 0;
    int32_t flock = 0;
    std::vector<std::string> sevenGet;
    int32_t point = 0, setmid = 0; // `setmid` is the kind of missions (`isMain`) that the player follows, 0 for none
    int32_t wishLv = 0, wishTimes = 0, wishFreeTime = 0;
    std::string haverole;
    int32_t pumpScore = 0, dramaNum = 0;
    std::string pos;
    int32_t godOriginLv = 0, godOriginExp = 0;
    std::vector<std::string> plotid; // ids of the story films that the player has seen
    int32_t thumbs = 0, stagenum = 0, winNum = 0, comNum = 0, creditScore = 0, allwin1 = 0, allwin3 = 0;
    std::string pkid;
    int32_t ticket = 0, chip = 0, rankingIcon = 0;
    bool firstLoginDay = false; // true while the first reply of a day is being loaded
    int32_t ChoFurnNum = 0, exitTime = 0, tower_hpnum = 0, tower_revivalnum = 0;
    std::vector<std::string> chargenum;
    int32_t copy2 = 0;

    // Sent as soon as their value has been read, when later fields of the same row still have their old values.
    Signal<> OnSparChange, OnLvChange, OnRMBNew, OnMissionDailyNew;
    Signal<std::string> onPlvNew;
    // Sent after the whole row has been read.
    Signal<std::vector<int32_t>> OnRedNew;
    Signal<std::string, int32_t> OnActionGetNew;
    Signal<std::vector<std::string>> OnDataChange; // sent last, with the names of the changed fields
};

struct User_extra {
    std::string id;
    int32_t rp = 0;
    std::string chooseFive;
    int32_t sound = 0, scene = 0, scenes = 0, action_buy = 0, active = 0, giftLv = 0, inviteSucNum = 0, cardChangeNum = 0;
    int32_t cardChangeTime = 0, istakeriding = 0;
};
